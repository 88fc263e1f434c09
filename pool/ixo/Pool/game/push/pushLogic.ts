import type { Placed, V3 } from '#host/scene/types.ts'
import { type CoinLayout, MAX_ITEMS } from '#pool/data/dlc/coinLayout.ts'
import type { Ixo } from '../ixo.ts'
import { Log } from '../rules/log.ts'
import type { Ball, ContactKind, RoundEntry } from '../rules/types.ts'
import { beam } from '../scenes/coinEffects.ts'
import type { TableCoin } from '../solo/coins.ts'
import { flashSpark, sparkOf, strongSpark, touchLightning } from '../solo/hitEffects.ts'
import type { LaserWall } from '../solo/laserWalls.ts'
import { POINTS, plainPoints } from '../solo/points.ts'
import type { ShotReport } from '../solo/shotReport.ts'
import { SoloLogic } from '../solo/soloLogic.ts'
import { LIVE_POINTS, type MiniGameRules, type MiniGameStage } from '../story/miniGameStage.ts'

/**
 * The push of a lightning bolt: none within `deadZone` of the cue ball; each unit beyond adds `perUnit` of speed, up to
 * `most`.
 */
export const PUSH = { deadZone: 0.5, perUnit: 0.3, most: 3 }
/** Physics steps without contact after which a ball that touches a red wall costs points again. */
const SAME_CONTACT = 10
/** Point from which a lost cue ball falls back onto the table. */
const DROP_POINT: V3 = [50, 50, 5]
const DROP_SPEED: V3 = [1, 0, 0]
const NO_SPIN: V3 = [0, 0, 0]

const wideBlueBeam = beam('Lightning', 1)
const mediumSpark = sparkOf({
  core: { count: 1280, life: [10, 20] },
  halo: { count: 3072, alpha: 0.3 },
  volume: 128,
})

/** Rules of the games in which lightning pushes the cue ball, also while it rolls. Every contact scores at once. */
export abstract class PushLogic extends SoloLogic implements MiniGameRules {
  declare listener: MiniGameStage | null
  protected override readonly jitter = 0.01
  /** Number of object balls that have left the table. */
  curBallDropped = 0
  /** Laser walls with the two bombs that hold them. */
  #walls: { wall: LaserWall; ends: readonly Placed[]; isRed: boolean }[] = []
  /** When each ball last touched a red wall. */
  readonly #eWallCldTime = new WeakMap<Ball, number>()

  override initRound0(entry: RoundEntry) {
    this.curBallDropped = this.curCoin = this.totalCoin = 0
    super.initRound0(entry)
  }
  protected override layCoins(layout: CoinLayout) {
    super.layCoins(layout, Number.POSITIVE_INFINITY)
  }
  protected override layWalls({ initEWalls = [] }: CoinLayout) {
    this.#walls = initEWalls.slice(0, MAX_ITEMS).flatMap(({ bomb1, bomb2, bombed }) => {
      const [from, to] = [this.coins[bomb1], this.coins[bomb2]]
      if (!from || !to) return []
      const item = { pos1: from.getPos(), pos2: to.getPos(), sim: 1, bombed }
      const wall = this.eWalls.add(this.gameEnv, this.props, item, 'Static', wideBlueBeam)
      return wall ? [{ wall, ends: [from, to], isRed: !!bombed }] : []
    })
  }

  // ------------------------------------------------------------------------------------------------ live play

  #addPoints(points: number) {
    this.curScore = Math.max(this.curScore + points, 0)
  }

  /** A bolt from this point pushes the cue ball away from it; false when it has no effect. */
  pushCue(from: V3): boolean {
    const { cueBall, props } = this
    const pos = cueBall.getPos()
    const [dx, dy] = [pos[0] - from[0], pos[1] - from[1]]
    const distance = Math.hypot(dx, dy)
    const strength = (distance - PUSH.deadZone) * PUSH.perUnit
    if (strength <= 0 || cueBall.dropped) return false
    props.play(touchLightning, from, pos)
    props.play(strength > PUSH.most ? strongSpark : strength > 1 ? mediumSpark : flashSpark, pos)
    const push = Math.min(strength, PUSH.most) / distance
    const [vx, vy] = cueBall.getVSpeed()
    cueBall.cueShoot([vx + push * dx, vy + push * dy, 0], NO_SPIN)
    this.curShot++
    this.#addPoints(LIVE_POINTS.push)
    return true
  }

  override cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    const ball = this.balls.find((ball): ball is Ball => ball === obj1)
    const laser = obj2 && this.#walls.find(({ wall }) => wall.body === obj2)
    if (!ball) return
    if (laser) {
      if (laser.isRed) this.#touchRedWall(ball)
    } else if (kind === Log.floor) this.#reachFloor(ball)
    else {
      if (kind === Log.pocket && !ball.dropped) this.#pot(ball)
      super.cldLog(kind, obj1, obj2)
    }
    // Only a stroke of a cue is judged by its log; without one the log would grow for ever.
    if (this.shootLogs[0]?.log !== Log.stroke) this.shootLogs.length = 0
  }
  protected override takeCoin(coin: TableCoin, ball: Ball) {
    this.curCoin++
    this.#addPoints(LIVE_POINTS.coin)
    super.takeCoin(coin, ball)
  }
  protected override hitBomb(bomb: TableCoin, ball: Ball) {
    this.curBomb++
    this.#addPoints(LIVE_POINTS.bomb)
    super.hitBomb(bomb, ball)
    for (const { wall, ends } of this.#walls) if (ends.includes(bomb)) wall.remove()
  }
  #touchRedWall(ball: Ball) {
    const now = this.gameEnv.game.getTimer()
    const last = this.#eWallCldTime.get(ball)
    this.#eWallCldTime.set(ball, now)
    if (last !== undefined && now - last <= SAME_CONTACT) return
    this.#addPoints(LIVE_POINTS.laserWall)
    this.listener?.ui?.getBombWall()
  }
  #pot(ball: Ball) {
    if (ball.ballIdx) this.curBallDropped++
    this.#addPoints(ball.ballIdx ? LIVE_POINTS.pot : LIVE_POINTS.cueBall)
  }
  /** An object ball that has jumped off the table is out of play, but earns nothing. */
  #reachFloor(ball: Ball) {
    if (ball.floored) return
    this.shootLogs.push({ log: Log.floor, ball: ball.ballIdx, time: this.shotTime })
    if (!ball.ballIdx) {
      this.#returnCue()
      return
    }
    const hasJumped = !ball.dropped
    ball.dropped = ball.floored = ball.deadOut = 1
    ball.signAsDead()
    if (!hasJumped) return
    this.curBallDropped++
    this.listener?.OnUserDrop?.()
  }
  #returnCue() {
    const { cueBall, gameEnv } = this
    cueBall.setCldGrpMsk(gameEnv.cldGrp.CueBall, gameEnv.cldMsk.CueBall)
    cueBall.resetPose(DROP_POINT)
    cueBall.dropped = 0
    cueBall.cueShoot(DROP_SPEED, NO_SPIN)
  }

  // ------------------------------------------------------------- judgement, for a mode that adds a cue's strokes

  override isLegalHitBall(): 0 | 1 {
    return 1
  }
  protected override countsShot() {
    return true
  }
  /** The cue ball counts among the pots. */
  protected override earnedPoints({ bank, firstHit }: ShotReport) {
    const { newRndVO: vo } = this
    const pots = this.shootLogs.filter(entry => entry.log === Log.pocket)
    if (!pots.length) return 0
    const speeds = pots.map(({ speed }) => speed)
    vo.idrtScore = bank ? POINTS.bank : 0
    vo.passScore = (!firstHit || firstHit !== pots[0].ball) && !this.breakShot ? POINTS.combination : 0
    return plainPoints(this, speeds) + vo.idrtScore + vo.passScore
  }
  /** A run counts shots, not balls. */
  protected override scoreShot(shot: ShotReport, earned: number) {
    return super.scoreShot({ ...shot, pots: 1 }, earned)
  }
}

/** The rules with their own type, for screens and states that only push games load. */
export function pushLogicOf({ gameLogic }: Ixo): PushLogic {
  if (gameLogic instanceof PushLogic) return gameLogic
  throw new Error(`the rules ${gameLogic.name} know no pushes`)
}
