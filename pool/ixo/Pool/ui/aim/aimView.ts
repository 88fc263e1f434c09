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

/** Length of the aim line on the table, and for a jump shot; table units. */
const FLAT_LINE = 50
const RISING_LINE = 3

/**
 * Base of the states that show an aim, whether the player's own or a replayed one. It draws the aim line, and moves the
 * camera that looks along it.
 */
export abstract class AimView {
  readonly MOD_STD = MOD_STD
  readonly MOD_MASTER = MOD_MASTER
  readonly MOD_JUMP = MOD_JUMP

  camMode: CamMode = MOD_STD
  camTgt: V3 = [50, 50, 0]
  camPos: V3 = [40, 50, 20]
  /** Direction from the point at which the camera looks to the camera, radians. The aim points the opposite way. */
  camAngleZ = 0
  /** Elevation of the camera, radians. In a jump shot it is also that of the cue. */
  camAngleY = 0
  camDist = 20
  /** How far the camera is lowered, in table units. */
  camLow = 0
  /** Turns the camera to one side without turning the aim, radians. */
  camZDelta = 0
  aimDit: V3 = [1, 0, 0]

  /**
   * The first ball on the aim line, if it may be hit, and the direction in which it will run. `runBallObj` and
   * `runBallPos` are the ball for the inset view and its position.
   */
  tgtBall: Ball | null = null
  tgtBallDit: V3 = [0, 0]
  runBallObj: Ball | null = null
  runBallPos: V3 = [0, 0, 0]
  /** What the aim line shows. It is part of the stroke that is sent. */
  gostVO: GostVO | null = null
  /** Whether the aim line of a jump shot also shows the path of the object ball. */
  readonly showsJumpPath: boolean = false
  /** The master view was used in this turn, so the aim line shows more. */
  usedMaster: 0 | 1 = 0

  /** Limits for placing the cue ball. */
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

  /** The controls. `jumpMark` is the raised cue on the spin button, which turns with the camera. */
  abstract readonly uiBox: Item & { jumpMark: Item }
  /** Called when the aim line hits something: a ball that may be hit, or null for anything else. */
  protected targetChanged(_ball: Ball | null) {}
  /** Sends a move to the opponent. A replayed aim sends nothing. */
  report(_move: MoveVO, _noMerge?: 0 | 1) {}

  // ---------------------------------------------------------------------------------------------- camera

  /** Passes the camera's new position to the stage. The camera glides there, or jumps with `now`. */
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
  /** Puts the camera behind the cue ball. `elevation` is for a view that is higher or lower than the aim. */
  lookAtCue(elevation?: number) {
    this.camTgt = above(this.cueBall.getPos())
    this.camLow = 0
    this.followAim(elevation)
  }
  /** Looks at the cue ball while the player can place it. */
  lookAtPlacing() {
    this.camAngleY = 1
    this.camDist = 30
    this.camTgt = this.cueBall.getPos()
    this.camLow = 0
    this.followAim()
    this.updateCam()
  }
  /** Puts the camera behind the object ball, looking along its path. */
  lookAlongTarget() {
    if (!this.tgtBall) return
    const [x, y, z] = this.tgtBall.getPos()
    const [dx, dy] = this.tgtBallDit
    this.camPos = [x - 15 * dx, y - 15 * dy, z + 12]
    this.camTgt = [x + 10 * dx, y + 10 * dy, z]
  }

  // --------------------------------------------------------------------------------------------- aim line

  /** Draws the aim line from the position of the cue ball, and finds what it hits. */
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
  /**
   * Share of the speed that the aim line shows for the object ball. `fullness`: 1 for a full hit, 0 for the thinnest
   * cut.
   */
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
  /** Called during `resetAim` when the aim line hits something. */
  OnTestRayEvent(hit: Placed) {
    this.targetChanged(showContact(this, hit))
  }

  // --------------------------------------------------------------------------------------------- cue ball

  /**
   * Puts the cue ball on `pos` or the nearest free spot. Returns 0 if there is none. `move`: the player is dragging it.
   * `placeEnd`: it stays there. `pickUp`: the game places it, not the player.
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

  /** Sets where the cue ball may be placed in this turn. If it is off the table, it comes back. */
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
