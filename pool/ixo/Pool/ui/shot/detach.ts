import type { Ixo } from '../../game/ixo.ts'

/** The table takes no touches, and reports neither aim nor motion to anybody. */
export function detachTable({ gameEnv: { stage, aimObj, simFeild } }: Ixo) {
  const touches = stage.getTouchBox()
  touches.setOnPenEvent(null)
  touches.setOnGndEvent(null)
  touches.setOnRayEvent(null)
  aimObj.setColideCallback(null)
  simFeild.setObjMotionOverallCallback(null)
}
