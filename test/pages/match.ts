/**
 * A match on this device from its start to the result. `&kind=9Ball` or `Snk` plays another game, `&ai=0` with two people,
 * `&won` and `&lost` show the result at once.
 */
import type { Page } from '../../host/types.ts'
import type { Ixo } from '../../pool/ixo/Pool/game/ixo.ts'
import type { StartVO } from '../../pool/ixo/Pool/game/neighbours.ts'
import type { uiPoolGame } from '../../pool/ixo/Pool/ui/uiPoolGame.ts'
import * as edition from '../../pool/qev_kestrom.ts'

declare module '../../host/types.ts' {
  interface Page {
    /** Of the page "match". */
    match: { start(kind?: string, startVO?: StartVO): void; screen(): uiPoolGame; ixo(): Ixo }
  }
}

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  const query = new URLSearchParams(typeof location === 'object' ? location.search : '')
  const screen = () => appEnv.getTopAppUI() as uiPoolGame
  page.match = {
    start: (kind = '8Ball', startVO = { rule: { aimAid: 2, ai: 2 } }) =>
      appEnv.openGame(`${kind}_Offline`, startVO),
    screen,
    ixo: () => screen().ixo,
  }
  // In place of the menus.
  appEnv.showFirstUI = () => {
    const ai = Number(query.get('ai') ?? 2)
    page.match.start(query.get('kind') ?? '8Ball', { rule: { aimAid: 2, ai, codeName: 'difnormal' } })
  }
}
