import type { Ixo } from '../../game/ixo.ts'

/** Disconnects the table: it no longer reacts to touches, and its events have no listeners. */
export function detachTable({ gameEnv: { stage, aimObj, simFeild } }: Ixo) {
  const touches = stage.getTouchBox()
  touches.setOnPenEvent(null)
  touches.setOnGndEvent(null)
  touches.setOnRayEvent(null)
  aimObj.setColideCallback(null)
  simFeild.setObjMotionOverallCallback(null)
}
