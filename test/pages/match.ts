/**
 * A match on this device, from its start to the result. `&kind=9Ball` plays another game, `&ai=0` is for two people.
 */

import type { Page } from '#host/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { StartVO } from '#pool/ixo/Pool/game/screen.ts'
import type { uiPoolGame } from '#pool/ixo/Pool/ui/match/uiPoolGame.ts'
import * as edition from '#pool/qev_kestrom.ts'
import { openGame } from '#pool/ui/app/games.ts'

declare module '#host/types.ts' {
  interface Page {
    /** Of the page "match". */
    match: { start(kind: string, startVO: StartVO): void; screen(): uiPoolGame; ixo(): Ixo }
  }
}

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  const screen = () => appEnv.getTopAppUI() as uiPoolGame
  page.match = {
    start: (kind, startVO) => openGame(appEnv, `${kind}_Offline`, startVO, 'uiGameUIClass'),
    screen,
    ixo: () => screen().ixo,
  }
  // In place of the menus. Tests start their own matches.
  appEnv.showFirstUI = () => {
    if (typeof location !== 'object') return
    const query = new URLSearchParams(location.search)
    const rule = { aimAid: 2, ai: Number(query.get('ai') ?? 2), codeName: 'difnormal' }
    page.match.start(query.get('kind') ?? '8Ball', { rule })
  }
}
