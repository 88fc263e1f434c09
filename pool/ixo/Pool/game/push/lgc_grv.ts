import type { Ixo } from '../ixo.ts'
import { PushLogic } from './pushLogic.ts'

/** Rules of the gravity stages; no ball is the next target. */
class lgcGrv extends PushLogic {
  readonly name = 'lgcGrv'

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
