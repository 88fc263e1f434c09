/*
 * Adds a racked opening and a limit on target balls to the shared push rules, then registers them
 * as `lgcTap`.
 */
import type { TQZRandom } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import { rackCoinTable } from '../rules/racks.ts'
import { PushLogic } from './pushLogic.ts'

const APEX = 57

/** Rules of the tap stages. */
class lgcTap extends PushLogic {
  readonly name = 'lgcTap'

  protected override rack(random: TQZRandom) {
    for (const { ball, x, y } of rackCoinTable(random, APEX).balls)
      this.ballSet.putBall(ball, [x, y, this.ballRadius])
    // While this is set, `earnedPoints` gives no combination points.
    this.breakShot = 1
  }
  override getTgtDropBalls() {
    // Targets 3, 9 and 12 become 3 and 9.
    return super.getTgtDropBalls().filter(ball => ball <= 9)
  }
}

export default (ixo: Ixo) => ixo.addLogic('lgcTap', new lgcTap(ixo))

declare module '../ixo.ts' {
  interface Ixo {
    lgcTap: lgcTap
  }
}
