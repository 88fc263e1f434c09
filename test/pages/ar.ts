/** A game in AR, from its prompt on: 8-ball against the computer, or with `&stage` a coin table with one easy pot. */

import type { Page } from '#host/types.ts'
import { quickAR } from '#pool/ixo/Pool/dlc/quick/starts.ts'
import type { CoinStage } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import * as edition from '#pool/qev_kestrom.ts'

const at = (x: number, y: number) => ({ pos: [x, y, 0.55] })
/** From the table's right side, the ball lies straight before the middle pocket. */
export const onePot = (): CoinStage => ({
  codeName: 'test',
  isAR: 1,
  showCoin: 1,
  checkWin: () => 1,
  rule: { aimAid: 2, balls: [at(50, 50), at(50, 55)], coins: [at(50, 52)] },
})

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  appEnv.showFirstUI = () => {
    if (new URLSearchParams(location.search).has('stage')) appEnv.openGame('Vov_Story_AR', onePot())
    else appEnv.openGame('8Ball_AR', quickAR())
  }
}
