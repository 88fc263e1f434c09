import type { Camera, TouchBox, V3 } from '#host/scene/types.ts'
import type { Ball } from '../../game/rules/types.ts'
import {
  above,
  azimuthTo,
  distanceAt,
  HAND_GLIDE,
  MOD_JUMP,
  MOD_STD,
  pivot,
  START_DISTANCE,
  START_ELEVATION,
  TOP_ELEVATION,
} from './camera.ts'
import { firstAzimuth } from './firstAim.ts'
import { logFirstUse } from './game.ts'
import { NEXT_PLACE_TIP, type Tips } from './tips.ts'
import type { AimBox } from './types.ts'
import { AimView } from './view.ts'

/** How flat the view may become, and how steeply a jump shot may be played. */
const LOWEST = 0.45
export const STEEPEST_JUMP = 1.2
/** At the beginning of a turn the camera's height counts from the cue ball, not from the point above it. */
const START_LOW = 5
/** A finger that has tilted the view by so much has led it from where it was at rest to its own rule. */
const JOIN = 0.4

/** What a finger on the table does to the aim and to a cue ball in hand. */
export abstract class AimHand extends AimView {
  uiBox!: AimBox
  tips!: Tips
  viewCam!: Camera
  touchBox!: TouchBox

  /** The stroke of this turn has been played. */
  isShooted: 0 | 1 = 0
  /** This game has had a stroke. */
  isGameShooted: 0 | 1 = 0

  penDown: 0 | 1 = 0
  /** The finger's place and the camera's angles when it came down. */
  penDownX = 0
  penDownY = 0
  penDownCamZ = 0
  penDownCamY = 0
  penDownTime = 0
  /** How far the view was then from the one that a finger gives: nothing jumps when it begins to turn. */
  #rest = { tgt: [0, 0, 0], distance: 0, low: 0 }

  /** How far the aim turns when the finger has gone `dx`, radians. */
  protected abstract turnOf(dx: number): number

  // ----------------------------------------------------------------------------------------------- the aim

  /** The view and the aim with which a turn begins. */
  resetCam() {
    this.camMode = MOD_STD
    this.camZDelta = this.usedMaster = 0
    this.tgtBall = null
    this.camAngleZ = firstAzimuth(this, !!this.isGameShooted)
    this.#lookFromStart(START_DISTANCE)
  }
  #lookFromStart(distance: number) {
    this.camAngleY = START_ELEVATION
    this.camDist = distance
    this.camLow = START_LOW
    this.camTgt = above(this.cueBall.getPos())
    this.followAim()
    this.updateCam()
    this.resetAim()
  }
  /** Looks down as steeply as that, behind the aim. */
  protected tilt(elevation: number) {
    this.camAngleY = elevation
    this.camDist = distanceAt(elevation, this.camMode === MOD_JUMP)
    this.camLow = 0
    this.camTgt = this.#pivot
    this.followAim()
  }
  get #pivot() {
    const cue = this.cueBall.getPos()
    return this.camMode === MOD_JUMP ? above(cue) : pivot(cue, this.camAngleY, this.camAngleZ)
  }
  /** Turns the aim and, with `tilt`, the view by the finger's way since it came down. */
  adjustTouchAim(dx: number, dy: number, tilt: 0 | 1) {
    if (this.isShooted || !this.penDown) return
    const top = this.camMode === MOD_JUMP ? STEEPEST_JUMP : TOP_ELEVATION
    this.camAngleZ = this.penDownCamZ - this.turnOf(dx)
    this.tilt(tilt ? Math.min(Math.max(this.penDownCamY + dy / 800, LOWEST), top) : this.camAngleY)
    const { tgt, distance, low } = this.#rest
    const share = Math.max(1 - Math.abs(this.camAngleY - this.penDownCamY) / JOIN, 0)
    this.camTgt = this.camTgt.map((n, i) => n + share * tgt[i])
    this.camDist += share * distance
    this.camLow = share * low
    this.followAim()
    this.resetAim()
    this.reportAim()
    this.updateCam()
  }
  protected reportAim(type: 'key' | 'fx' = 'fx', noMerge?: 0 | 1) {
    const { camAngleZ: angZ, camAngleY: angY, camDist: dist } = this
    this.report({ op: 'cueAim', type, showFX: 1, cuePos: this.cueBall.getPos(), angZ, angY, dist }, noMerge)
  }

  /** Aims straight at the ball under a short tap; false when there is none. */
  protected tapToAim(x: number, y: number): boolean {
    const { logic, viewCam, ballRadius } = this
    const [w, h] = this.appEnv.scrSize
    let best: { ball: Ball; way: number; off: number } | null = null
    for (const ball of logic.balls.slice(1)) {
      if (!ball?.getPos || ball.dropped) continue
      const point = ball.getPos()
      const unit = viewCam.space2Screen(point)
      const [dx, dy] = [point[0] * w - x, point[1] * h - y]
      const way = Math.hypot(dx, dy)
      if (way < 100 && way < (best?.way ?? 100))
        best = { ball, way, off: Math.max(Math.abs(dx), Math.abs(dy)) * unit }
    }
    if (!best || best.off >= 1.5 * ballRadius) return false
    this.camAngleZ = azimuthTo(this.cueBall.getPos(), best.ball.getPos())
    this.followAim()
    this.resetAim()
    this.updateCam()
    return true
  }

  // ------------------------------------------------------------------------------------------------ touches

  protected startTouch(x: number, y: number) {
    this.gameEnv.stage.setCamSpring(HAND_GLIDE)
    this.penDown = 1
    this.penDownX = x
    this.penDownY = y
    this.penDownCamZ = this.camAngleZ
    this.penDownCamY = this.camAngleY
    this.penDownTime = this.page.tqz.now()
    const pivot = this.#pivot
    this.#rest = {
      tgt: this.camTgt.map((n, i) => n - pivot[i]),
      distance: this.camDist - distanceAt(this.camAngleY, this.camMode === MOD_JUMP),
      low: this.camLow,
    }
    this.tips.hidePlaceTip()
    this.screen.hideTopbox?.()
    this.logic.hideCoin?.()
  }
  protected endTouch() {
    this.penDown = 0
    this.screen.showTopbox?.()
    this.logic.unhideCoin?.()
  }
  /** The other player gets the final aim, whatever came before. */
  protected settleAim() {
    this.reportAim('fx', 1)
    this.tips.placeTipIn(NEXT_PLACE_TIP)
    this.tips.aimed()
  }
  /** Does the finger lie within so many table units of an object, on both axes? */
  protected isNear(pos: V3, x: number, y: number, units: number) {
    const [w, h] = this.appEnv.scrSize
    const point = [...pos]
    const unit = this.viewCam.space2Screen(point)
    return Math.abs(point[0] * w - x) * unit < units && Math.abs(point[1] * h - y) * unit < units
  }

  // ------------------------------------------------------------------------------------------- ball in hand

  protected startPlacing() {
    const { cueBall, placing } = this
    placing.from = cueBall.getPos()
    placing.moved = false
    this.lookAtPlacing()
    this.gameEnv.aimObj.setDisplay(0)
    this.hideContact()
    cueBall.startPlace()
    logFirstUse(this.ixo, { touch: 2 })
  }
  /** The ball goes twice as far as the finger. */
  protected movePlacing(dx: number, dy: number) {
    const { cueBall, placing, camAngleZ, gameEnv } = this
    if (!placing.moved && Math.abs(dx) < 10 && Math.abs(dy) < 10) return
    const unit = 2 * this.viewCam.space2Screen(cueBall.getPos())
    const [cos, sin] = [Math.cos(camAngleZ) * unit, Math.sin(camAngleZ) * unit]
    const [x, y, z] = placing.from
    if (!this.checkCuePos([x + dy * cos - dx * sin, y + dx * cos + dy * sin, z], 1, 0, 0)) return
    gameEnv.placeCueObj.setPos(cueBall.getPos())
    this.lookAtPlacing()
    this.tips.endPlaceTip()
  }
  protected endPlacing() {
    const { cueBall, placing, gameEnv } = this
    if (placing.moved) {
      this.checkCuePos(cueBall.getPos(), 0, 1, 0)
      gameEnv.placeCueObj.setPos(cueBall.getPos())
    }
    cueBall.endPlace()
    gameEnv.aimObj.setDisplay(1)
    this.#lookFromStart(distanceAt(START_ELEVATION))
  }
}
