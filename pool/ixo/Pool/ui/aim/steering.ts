import type { Ball } from '../../game/rules/types.ts'
import type { Aiming } from './aiming.ts'
import { above, azimuthTo, distanceAt, MOD_JUMP, pivot, START_ELEVATION, TOP_ELEVATION } from './camera.ts'

/** Lowest elevation of the camera, and the highest for a jump shot; radians. */
export const LOWEST = 0.45
export const STEEPEST_JUMP = 1.2
/** How much the camera is lowered at the start of a turn, in table units. */
const START_LOW = 5
/** Change of elevation during which the camera moves from its position at the press to its usual orbit; radians. */
const BLEND = 0.4
/** Largest distance between a tap and a ball that it aims at, in HUD units. */
const TAP_RANGE = 100

/** Turns the aim and tilts the camera as the player drags or taps. */
export class Steering {
  /** Angles of the camera when the finger came down. */
  penDownCamZ = 0
  penDownCamY = 0
  /** The camera's distance from its usual orbit at the press. It keeps the view from jumping when a drag begins. */
  #offset = { tgt: [0, 0, 0], distance: 0, low: 0 }

  constructor(readonly aim: Aiming) {}

  /** Moves the camera to where a turn begins, behind the present aim. */
  lookFromStart(distance: number) {
    const { aim } = this
    aim.camAngleY = START_ELEVATION
    aim.camDist = distance
    aim.camLow = START_LOW
    aim.camTgt = above(aim.cueBall.getPos())
    aim.followAim()
    aim.updateCam()
    aim.resetAim()
  }
  /** Moves the camera behind the aim, at this elevation. */
  tilt(elevation: number) {
    const { aim } = this
    aim.camAngleY = elevation
    aim.camDist = distanceAt(elevation, this.#isJump)
    aim.camLow = 0
    aim.camTgt = this.#pivot
    aim.followAim()
  }
  get #isJump() {
    return this.aim.camMode === MOD_JUMP
  }
  get #pivot() {
    const { cueBall, camAngleY } = this.aim
    return this.#isJump ? above(cueBall.getPos()) : pivot(cueBall.getPos(), camAngleY)
  }

  startDrag() {
    const { aim } = this
    const pivot = this.#pivot
    this.penDownCamZ = aim.camAngleZ
    this.penDownCamY = aim.camAngleY
    this.#offset = {
      tgt: aim.camTgt.map((n, i) => n - pivot[i]),
      distance: aim.camDist - distanceAt(aim.camAngleY, this.#isJump),
      low: aim.camLow,
    }
  }
  /** Turns the aim by how far the finger has moved since the press, and with `tilt` also raises or lowers the camera. */
  adjustTouchAim(dx: number, dy: number, tilt: 0 | 1) {
    const { aim } = this
    if (aim.isShooted) return
    const top = this.#isJump ? STEEPEST_JUMP : TOP_ELEVATION
    aim.camAngleZ = this.penDownCamZ - aim.angleOfDrag(dx)
    this.tilt(tilt ? Math.min(Math.max(this.penDownCamY + dy / 800, LOWEST), top) : aim.camAngleY)
    const { tgt, distance, low } = this.#offset
    const share = Math.max(1 - Math.abs(aim.camAngleY - this.penDownCamY) / BLEND, 0)
    aim.camTgt = aim.camTgt.map((n, i) => n + share * tgt[i])
    aim.camDist += share * distance
    aim.camLow = share * low
    aim.followAim()
    aim.resetAim()
    aim.reportAim()
    aim.updateCam()
  }
  /** Aims at the ball under a tap. Returns false when there is none. */
  tapToAim(x: number, y: number): boolean {
    const { aim } = this
    let best: { ball: Ball; distance: number; off: number } | null = null
    for (const ball of aim.logic.balls.slice(1)) {
      if (!ball?.getPos || ball.dropped) continue
      const { dx, dy, unit } = aim.offsetOnScreen(ball.getPos(), x, y)
      const distance = Math.hypot(dx, dy)
      if (distance < (best?.distance ?? TAP_RANGE))
        best = { ball, distance, off: Math.max(Math.abs(dx), Math.abs(dy)) * unit }
    }
    if (!best || best.off >= 1.5 * aim.ballRadius) return false
    aim.camAngleZ = azimuthTo(aim.cueBall.getPos(), best.ball.getPos())
    aim.followAim()
    aim.resetAim()
    aim.updateCam()
    return true
  }
  /** Called when the finger has lifted. Sends the final aim, since the opponent may not have got all moves before it. */
  settle() {
    const { aim } = this
    aim.reportAim('fx', 1)
    aim.tips.aimed()
  }
}
