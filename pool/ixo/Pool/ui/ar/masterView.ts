import type { AimTurn } from '../aim/aimTurn.ts'
import { MOD_MASTER } from '../aim/camera.ts'
import { MasterUse } from '../aim/masterUse.ts'

/** HUD units of drag for one radian. */
const FINE_TURN = 3750
/** Presses this near the foot of the page belong to the controls. */
const CONTROLS_H = 460

/**
 * The master view of AR aiming: an inset from behind the object ball, in which the aim stands still and a finger turns it
 * finely. The AR controls have no button for it.
 */
export class MasterView {
  readonly use = new MasterUse()
  #press: { x: number; angZ: number } | null = null

  constructor(readonly aim: AimTurn) {}

  get #view() {
    return this.aim.gameEnv.stage.getExView(1)
  }

  /** False without a target ball, a use or the gems. */
  open(): boolean {
    const { aim, use } = this
    const { ixo, dataGame, logic } = aim
    if (!aim.tgtBall || !use.offer(aim.rule, dataGame, logic).open) return false
    if (!use.pays(dataGame)) {
      ixo.appEnv.tell(ixo.txtLib.大师没宝石, ixo.txtLib.大师没宝石Info)
      return false
    }
    aim.screen.startVO.OnUseMaster?.()
    use.use(dataGame, logic)
    aim.report({ op: 'aimMode', type: aim.usedMaster ? 'fx' : 'key', mode: 'Master' }, 1)
    aim.usedMaster = 1
    ixo.playAudio('Master')
    this.#view?.setActive(1)
    this.#view?.bind2GraphicImg(ixo.imgMasterCam ?? null)
    ixo.boxMasterCam?.fadeIn(30, 1)
    const [x, y, z] = aim.tgtBall.getPos()
    const [dx, dy] = aim.tgtBallDit
    const eye = [x - 15 * dx, y - 15 * dy, z + 8]
    this.#view?.getCamera().placeAtAndViewAt(eye, [x + 10 * dx, y + 10 * dy, z], [0, 0, 1])
    return true
  }
  close() {
    this.#view?.setActive(0)
    this.aim.ixo.boxMasterCam?.fadeOut(10, 1)
  }

  /** Outside this view a drag is left to the host, which looks around. */
  OnPenEvent(msg: number, x: number, y: number): 0 | 1 {
    const { aim } = this
    const { scrH, uiBottomGap } = aim.ixo.cssLib
    if (msg === 0 && aim.camMode === MOD_MASTER && y < scrH - CONTROLS_H - uiBottomGap)
      this.#press = { x, angZ: aim.camAngleZ }
    else if (msg !== 1) this.#press = null
    else if (this.#press) {
      aim.camAngleZ = this.#press.angZ - (x - this.#press.x) / FINE_TURN
      aim.resetAim()
    }
    return this.#press ? 1 : 0
  }
}
