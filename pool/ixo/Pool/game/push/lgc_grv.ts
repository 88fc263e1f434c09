import type { Ixo } from '../ixo.ts'
import { onTable } from '../rules/types.ts'
import { PushLogic } from './pushLogic.ts'

/** Rules of the gravity stages; no ball is the next target. */
class lgcGrv extends PushLogic {
  readonly name = 'lgcGrv'

  /** Releases the balls, which were put down at rest. Uncalled. */
  activeBalls() {
    for (const ball of this.balls.filter(onTable)) ball.setSimStop(0)
  }

  override getTgtBalls() {
    return []
  }
  override getTgtHitBalls() {
    return []
  }
  override getTgtDropBalls() {
    return []
  }
}

export default (ixo: Ixo) => ixo.addLogic('lgcGrv', new lgcGrv(ixo))

declare module '../ixo.ts' {
  interface Ixo {
    lgcGrv: lgcGrv
  }
}
