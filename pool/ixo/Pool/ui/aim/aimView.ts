import type { Item } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { MoveVO } from '../../game/moves.ts'
import type { Ball, GostVO } from '../../game/rules/types.ts'
import { showContact } from './aimLine.ts'
import {
  above,
  aimDirection,
  type CamMode,
  MOD_JUMP,
  MOD_MASTER,
  MOD_STD,
  moveCamera,
  orbit,
} from './camera.ts'
import { type Placing, placeCueBall, placeLimits, randomCueSpot } from './placing.ts'
import type { AimEnterVO } from './types.ts'

/** Lengths of the aim line. */
const FLAT_LINE = 50
const RISING_LINE = 3

/** Base of the states that show an aim, the player's or a replayed one: the aim line, and the camera that looks along it. */
export abstract class AimView {
  readonly MOD_STD = MOD_STD
  readonly MOD_MASTER = MOD_MASTER
  readonly MOD_JUMP = MOD_JUMP

  camMode: CamMode = MOD_STD
  camTgt: V3 = [50, 50, 0]
  camPos: V3 = [40, 50, 20]
  /** From the pivot to the camera, radians. The aim runs the opposite way. */
  camAngleZ = 0
  /** Elevation of the camera, and of a raised cue. */
  camAngleY = 0
  camDist = 20
  /** How much lower than that the camera stands. */
  camLow = 0
  /** Moves the camera aside, and not the aim. */
  camZDelta = 0
  aimDit: V3 = [1, 0, 0]

  /** The first ball on the aim line that may be struck, where it lies, and the direction in which it will run. */
  tgtBall: Ball | null = null
  tgtBallDit: V3 = [0, 0]
  runBallObj: Ball | null = null
  runBallPos: V3 = [0, 0, 0]
  /** What the aim line shows; the stroke takes it along. */
  gostVO: GostVO | null = null
  /** A jump aim shows the way of the object ball too. */
  readonly showsJumpPath: boolean = false
  /** The master view has been used: the line shows more. */
  usedMaster: 0 | 1 = 0

  /** Where the cue ball may be placed. */
  readonly placing: Placing = { ...placeLimits({}), moved: false }

  constructor(readonly ixo: Ixo) {}

  get page() {
    return this.ixo.page
  }
  get appEnv() {
    return this.ixo.appEnv
  }
  get gameEnv() {
    return this.ixo.gameEnv
  }
  /** The online match; null offline. */
  get dataGame() {
    return this.ixo.data.game
  }
  get logic() {
    return this.ixo.gameLogic
  }
  get screen() {
    return this.ixo.uiGameUI
  }
  get rule() {
    return this.screen.startVO.rule ?? null
  }
  get cueBall() {
    return this.logic.cueBall
  }
  get ballRadius() {
    return this.logic.ballRadius
  }

  /** The raised cue on the spin button turns with the camera. */
  abstract readonly uiBox: Item & { jumpMark: Item }
  /** The aim line has hit a legal ball, or (null) something else. */
  protected targetChanged(_ball: Ball | null) {}
  /** Sends a move to the other player. */
  report(_move: MoveVO, _noMerge?: 0 | 1) {}

  // ---------------------------------------------------------------------------------------------- camera

  /** Hands the camera's place to the stage, which glides there unless `now` is set. */
  updateCam(now?: 0 | 1) {
    moveCamera(this.gameEnv.stage, this.camPos, this.camTgt, now)
    this.uiBox.jumpMark
      .findObjById<{ setCurValue(value: V3): void }>('AdRot')
      ?.setCurValue([0, 0, this.camAngleY])
  }
  /** Places the camera behind the aim, around the point at which it looks. */
  followAim(elevation = this.camAngleY) {
    const [x, y, z] = this.camTgt
    const azimuth = this.camAngleZ + this.camZDelta
    this.camPos = orbit([x, y, z - this.camLow], this.camDist, azimuth, elevation)
  }
  /** Behind the cue ball, perhaps at an elevation that is not the aim's. */
  lookAtCue(elevation?: number) {
    this.camTgt = above(this.cueBall.getPos())
    this.camLow = 0
    this.followAim(elevation)
  }
  /** At the cue ball itself, while it is in the hand. */
  lookAtPlacing() {
    this.camAngleY = 1
    this.camDist = 30
    this.camTgt = this.cueBall.getPos()
    this.camLow = 0
    this.followAim()
    this.updateCam()
  }
  /** Behind the object ball, along its path. */
  lookAlongTarget() {
    if (!this.tgtBall) return
    const [x, y, z] = this.tgtBall.getPos()
    const [dx, dy] = this.tgtBallDit
    this.camPos = [x - 15 * dx, y - 15 * dy, z + 12]
    this.camTgt = [x + 10 * dx, y + 10 * dy, z]
  }

  // --------------------------------------------------------------------------------------------- aim line

  /** Draws the line from where the cue ball lies, and finds what it meets. */
  resetAim() {
    const jump = this.camMode === MOD_JUMP
    this.pointAim(aimDirection(this.camAngleZ, jump ? this.camAngleY : 0), jump)
    if (this.camMode === MOD_MASTER) this.lookAlongTarget()
  }
  protected pointAim(direction: V3, jump: boolean) {
    const { aimObj } = this.gameEnv
    this.hideContact()
    this.runBallObj = null
    this.aimDit = direction
    aimObj.setAimMode(jump ? 1 : 0)
    aimObj.setAim(this.cueBall.getPos(), direction, jump ? RISING_LINE : FLAT_LINE, 0, 1)
  }
  /** Share of the speed that the object ball is shown to take, by how full it is hit. */
  speedShare(fullness: number) {
    return fullness >= 0.5 ? this.fullHitShare(fullness) : fullness ** (0.8 + 0.4 * fullness)
  }
  protected fullHitShare(fullness: number) {
    return Math.sqrt(fullness)
  }
  hideContact() {
    this.cueBall.gostOff()
    this.gostVO = null
  }
  /** The aim tool has hit something: runs within `resetAim`. */
  OnTestRayEvent(hit: Placed) {
    this.targetChanged(showContact(this, hit))
  }

  // --------------------------------------------------------------------------------------------- cue ball

  /**
   * Places the cue ball there, or as near as it may lie; 0 when it may not. `move`: a step of a drag. `placeEnd`: it stays
   * there. `pickUp`: the game places it.
   */
  checkCuePos(pos: V3, move: 0 | 1, placeEnd: 0 | 1, pickUp: 0 | 1): 0 | 1 {
    const { placing } = this
    const spot = placeCueBall(this.logic, placing, pos, !!pickUp)
    if (!spot) return 0
    const type = move && placing.moved ? 'fx' : 'key'
    this.report({ op: 'cuePos', type, pos: spot, pickUp, placeEnd })
    placing.moved = true
    return 1
  }

  /** Takes over the turn's limits, and brings back a cue ball that is off the table. */
  protected startPlacing(vo: AimEnterVO) {
    Object.assign(this.placing, placeLimits(vo))
    if (vo.pickUp) this.pickUpCue()
  }
  /** Puts the cue ball on a random free spot. */
  protected pickUpCue() {
    const { cueBall } = this
    cueBall.startPlace()
    this.checkCuePos(randomCueSpot(this.logic, this.placing), 0, 1, 1)
    cueBall.endPlace()
  }
}
