/*
 * Plays a stroke through the inherited shooting state, after hiding the aim and setting
 * hintHitBall to -1. With no cue swing to wait for, moveCue reports the hit at once, and the
 * stroke's sound doesn't depend on its strength.
 */
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { ShootVO } from '../aim/types.ts'
import { STRONG, stShootRun } from '../shot/stShootRun.ts'

/** Plays a lesson's stroke. The cue is not shown, and the inset shows only pockets. */
class stDemoRun extends stShootRun {
  override readonly name = 'stDemoRun'

  override enter(before: GameState | null, shootVO: ShootVO) {
    const { gameEnv } = this.ixo
    gameEnv.aimObj.setDisplay(0)
    gameEnv.hintHitBall = -1
    super.enter(before, shootVO)
  }
  protected override strokeSound(): [sound: number, volume: number] {
    return [STRONG, 256]
  }
  protected override moveCue(onHit: () => void) {
    onHit()
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stDemoRun: stDemoRun
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoRun', new stDemoRun(ixo))
