import type { Placed, V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { LOSE_LINE } from '../../game/puzzles/fieldLogic.ts'
import type { TopBar } from '../../game/puzzles/shooter/game_env_puz.ts'
import { Hit, isPiece, LAUNCHER } from '../../game/puzzles/shooter/lgc_puz.ts'
import { LINE_COLOR } from '../aim/aimLine.ts'
import { FieldState, Touch } from './fieldState.ts'

const AHEAD: V3 = [-1, 0, 0]
const AIM_LENGTH = 50
/** How far the cue is pulled back to be out of sight. */
const NO_CUE = 50
/** Length of the line that shows a bounce. */
const BOUNCE_LENGTH = 4

/** The state of the ball shooter. The player aims with a finger on the table, and shoots by lifting it. */
class stPuzGame extends FieldState {
  readonly name = 'stPuzGame'
  aimDit = AHEAD
  penDown = false
  #aimTimer: Handle = 0

  protected get logic() {
    return this.ixo.lgcPuz
  }
  get #aimObj() {
    return this.ixo.gameEnv.aimObj
  }

  override enter() {
    super.enter()
    this.logic.puzUI = this
    if (this.editor) return
    this.#aimObj.setColideCallback(obj => this.OnTestRayEvent(obj))
    this.#aimObj.setCuePullPos(NO_CUE, 1)
    this.ixo.gameEnv.simFeild.setObjColideCallback(this.OnObjColide, this)
    // The field moves all the time, so the aim line is drawn again at each tick.
    this.#aimTimer = this.ixo.page.tqz.setInterval(0, this.#showAim, this)
    this.#arm()
  }
  override leave() {
    super.leave()
    this.ixo.page.tqz.clearTimeout(this.#aimTimer)
    this.penDown = false
    this.#aimObj.setDisplay(0)
    this.#aimObj.setColideCallback(null)
    this.ixo.gameEnv.simFeild.setObjColideCallback(null)
  }
  override OnBallPutInMap() {
    super.OnBallPutInMap()
    this.#arm()
  }

  // --------------------------------------------------------------------------------------------------- aiming

  #arm() {
    if (!this.penDown) this.aimDit = AHEAD
    this.#aimObj.setDisplay(1)
    this.#showAim()
  }
  #showAim() {
    if (!this.#aimObj.getDisplay()) return
    this.logic.aimBall?.gostOff()
    this.#aimObj.setAim(LAUNCHER, this.aimDit, AIM_LENGTH, 0, 1)
  }
  /** Draws the path after the first bounce. Further ones are not shown. */
  OnTestRayEvent(obj: TopBar) {
    const tool = this.#aimObj
    tool.setSegColor(LINE_COLOR)
    if (!obj.wall) return
    const [dx, dy] = tool.getTestDit()
    const normal = tool.getColideNormal()
    const twice = 2 * (dx * normal[0] + dy * normal[1])
    const bounce = [dx - twice * normal[0], dy - twice * normal[1], 0].map(v => v * BOUNCE_LENGTH)
    this.logic.aimBall?.setGost(obj, tool.getColidePos(), bounce, [0, 0, 0], normal)
  }

  /** Aims at the touched point if it is beyond the line at which the game is lost. Otherwise the last aim stays. */
  OnGndTouch(msg: number, x: number, y: number) {
    const { logic } = this
    if (!logic.aimBall || logic.runBall) return
    if (msg === Touch.press) this.penDown = x < LOSE_LINE
    if (!this.penDown) return
    if (msg > Touch.move) this.penDown = false
    if (msg === Touch.release) {
      logic.aimBall.gostOff()
      this.#aimObj.setDisplay(0)
      logic.shootBall(this.aimDit)
    } else if (this.penDown && x < LOSE_LINE) {
      const [dx, dy] = [x - LAUNCHER[0], y - LAUNCHER[1]]
      const length = Math.hypot(dx, dy)
      this.aimDit = [dx / length, dy / length, 0]
      this.#showAim()
    }
  }

  /** The ball in flight is always the first of the two. */
  OnObjColide(fired: Placed, other: TopBar) {
    this.logic.cldLog(kindOf(fired, other), fired, other)
  }
}

function kindOf(fired: Placed, other: TopBar) {
  if (isPiece(other) && other.trigger) return Hit.target
  if (isPiece(fired) && fired.laser) return other.wall || other.topLine ? Hit.laserWall : Hit.laserBall
  return other.wall || other.floor ? Hit.wall : Hit.ball
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stPuzGame: stPuzGame
  }
}
export default (ixo: Ixo) => ixo.addState('stPuzGame', new stPuzGame(ixo))
