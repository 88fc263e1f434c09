/*
 * Gives the rules their measures, random numbers and default answers, and passes calls about balls
 * and coins on to `ballSet`, which holds them. A concrete game overrides the hooks it needs; the
 * others keep plain defaults, several of them empty methods. The scene is reached through `ixo` at
 * each access, while `page` and `appEnv` are copied once in the constructor.
 */
import type { Placed, Quat, V3 } from '#host/scene/types.ts'
import type { Page, TQZRandom } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../ixo.ts'
import type { BallSet } from './balls.ts'
import { Log } from './log.ts'
import type { UndoPoint } from './matchHooks.ts'
import { randomFraction } from './racks.ts'
import {
  type AimedStroke,
  type AimTarget,
  clampToLimits,
  type PlaceLimits,
  type TablePoint,
} from './shotHooks.ts'
import type { Bages, ContactKind, LayoutVO } from './types.ts'

/** The part of `Logic` that knows no turns: the table's measures, access to its balls, and the defaults of the hooks. */
export abstract class LogicBase {
  /** Number of balls, with the cue ball. */
  abstract readonly ballNum: number
  /**
   * A subclass field is filled only after this constructor has returned, so the constructor must
   * not touch the balls.
   */
  protected abstract readonly ballSet: BallSet
  readonly page: Page
  readonly appEnv: AppEnv

  /**
   * Slightly more than two radii (1.10), so balls set this far apart do not touch.
   */
  readonly ballSize: number = 1.11
  readonly ballRadius: number = 0.55
  /** The area in which balls may be placed at random. */
  readonly tabX = 34.58
  readonly tabY = 42.58
  /**
   * Measured from `tabX` and `tabY`, the area ends at 65.42 and 57.42, which puts its centre at
   * 50, 50.
   */
  readonly tabW = 30.84
  readonly tabH = 14.84
  /** `random` returns multiples of 1 / `randomSteps`. */
  protected readonly randomSteps: number = 32768
  randObj: TQZRandom | null = null

  /** Kinds of records in a shot's log. */
  readonly log_shtCue = Log.stroke
  /**
   * The codes written as plain numbers have no entry in `Log`.
   */
  readonly log_plcCue = 1
  readonly log_plcBall = 2
  readonly log_cldBvW = Log.cushion
  readonly log_cldBvB = Log.ball
  readonly log_cldBvH = Log.pocket
  readonly log_cldBvF = Log.floor
  readonly log_aimAimDit = 7
  readonly log_aimHitPos = 8
  readonly log_cldBvC = Log.coin
  readonly log_cldBvS = Log.shield

  constructor(readonly ixo: Ixo) {
    this.page = ixo.page
    this.appEnv = ixo.appEnv
  }

  get gameEnv() {
    return this.ixo.gameEnv
  }
  get stage() {
    return this.gameEnv.stage
  }
  random(): number {
    // Used only while no round has set a generator; the fixed seed then gives the same sequence on
    // each run.
    this.randObj ??= new this.page.tqz.TQZRandom(1977)
    return randomFraction(this.randObj, this.randomSteps)
  }

  // --------------------------------------------------------------------------------------------------- balls

  get balls() {
    return this.ballSet.balls
  }
  get coins() {
    return this.ballSet.coins
  }
  get cueBall() {
    return this.ballSet.cueBall
  }
  /** Position of a ball in the scene's `objs`. */
  defOf(ball: number) {
    // The cue ball, number 0, is entry 6, and ball 15 is entry 21.
    return ball + 6
  }
  clearBalls() {
    this.ballSet.clearBalls()
  }
  reflectPos(pos: V3, cushion: number) {
    return this.ballSet.reflectPos(pos, cushion)
  }
  addEditBall(ball: number, x: number, y: number, rot?: Quat | null) {
    return this.ballSet.addEditBall(ball, x, y, rot)
  }
  delEditBall(ball: number) {
    this.ballSet.delEditBall(ball)
  }
  addEditCoin(coin: number, x: number, y: number) {
    return this.ballSet.addEditCoin(coin, x, y)
  }
  delEditCoin(coin: number) {
    this.ballSet.delEditCoin(coin)
  }
  saveStateToVO(vo: LayoutVO) {
    this.ballSet.saveStateToVO(vo)
  }
  loadStateFmVO(vo: LayoutVO) {
    this.ballSet.loadStateFmVO(vo)
  }

  // -------------------------------------------------------------------------------- defaults of `MatchHooks`

  readonly hasGroups: boolean = false
  readonly hasBlueBalls: boolean = false
  readonly countsBreaks: boolean = false
  readonly hasDesktopTools: boolean = false
  readonly winsBeforeReminder: number = 3
  undoVO: UndoPoint | null = null
  curUndoVO: UndoPoint | null = null
  undoCount = 0

  barBalls() {
    // Leaves out the cue ball: with 16 balls the result is 1 to 15.
    return Array.from({ length: this.ballNum - 1 }, (_, i) => i + 1)
  }
  extraPopups(): string[] {
    return []
  }
  earnsThirdStar({ break2Win, oneShootWin, maxCombo }: Bages) {
    // Without one of the two special wins it takes a combo of at least six.
    return !!(break2Win || oneShootWin) || maxCombo > 5
  }
  stageTitle(stage: number) {
    return this.ixo.txtLib.ZUVOziv.关卡数(stage, false)
  }
  undoGame() {}
  saveRoundToFile() {}

  // ------------------------------------------------------------------------------- defaults of `ShotHooks`

  readonly allowsJump: boolean = true
  readonly suggestsUndo: boolean = false
  readonly scoresLastShot: boolean = false
  readonly aimErrorScale: number = 1

  firstAim(stageAim: AimTarget | null, _struck: boolean) {
    return stageAim
  }
  nearestCueSpot(spot: TablePoint, limits: PlaceLimits) {
    return clampToLimits(spot, limits)
  }
  hideCoin() {}
  unhideCoin() {}
  aimCldLog(_kind: ContactKind, _ball: Placed, _coin: Placed) {}
  saveShootVO(_stroke: AimedStroke) {}
  otherBodies(): Placed[] {
    // Skips empty slots and coins marked dead, so callers get only bodies that are present.
    return this.coins.flatMap(coin => (coin && !coin.deadOut ? [coin] : []))
  }
}
