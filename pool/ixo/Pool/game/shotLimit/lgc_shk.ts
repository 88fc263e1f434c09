import type { V3 } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import { Log } from '../rules/log.ts'
import type { Ball, LogicListener } from '../rules/types.ts'
import { liveCoins, removeCoin, type TableCoin } from '../solo/coins.ts'
import { plainPoints } from '../solo/points.ts'
import type { ShotReport } from '../solo/shotReport.ts'
import { SoloLogic } from '../solo/soloLogic.ts'

export interface ShotLimit {
  maxShot?: number
  /** Distance of the targets from the table's centre, as a share of the way to a corner pocket. */
  ballPosFactor?: number
}

/** Positions in the scene's `objs`. */
const BLUE = 28
const RED = 29
/**
 * Distance of the first two coins from the table's centre, as a share of the way to a corner pocket. `FAR_COIN` is that of
 * half of the later ones.
 */
const FIRST_COINS = 0.625
const FAR_COIN = 0.9

const positiveOr = (usual: number, value = 0) => (value > 0 ? value : usual)

/**
 * Shot limit: a fixed number of shots at balls on the table's diagonal. A cleared table gets a new ball, and a coin behind
 * it that the cue ball must follow through to.
 */
class lgcShk extends SoloLogic {
  readonly name = 'lgcShk'
  override readonly hasBlueBalls = true
  declare listener: (LogicListener & ShotLimit) | null
  /** Position of the next target in the scene's `objs`. */
  #colour = BLUE

  get maxShot() {
    return positiveOr(5, this.listener?.maxShot)
  }
  get ballPosFactor() {
    return positiveOr(0.5, this.listener?.ballPosFactor)
  }

  // --------------------------------------------------------------------------------------------------- set-up

  override defOf(ball: number) {
    return ball ? this.#colour : super.defOf(ball)
  }
  /** A point on the diagonal: `share` is -1 at one corner pocket, and 1 at the opposite one. */
  #onDiagonal(share: number): V3 {
    return [50 + 16 * share, 50 + 8 * share, this.ballRadius]
  }
  #putTarget(ball: number, colour: number, share: number) {
    this.#colour = colour
    this.ballSet.putBall(ball, this.#onDiagonal(share))
  }

  protected override layTable() {
    this.#putTarget(1, BLUE, this.ballPosFactor)
    this.#putTarget(2, RED, -this.ballPosFactor)
    this.ballSet.putBall(0, this.#onDiagonal(0), false)
    for (const share of [-FIRST_COINS, FIRST_COINS]) this.addCoin(-1, this.#onDiagonal(share), 0)
  }
  /** Puts a new target on the half where the cue ball is not, and replaces all coins by one. */
  addBall() {
    const { tqz } = this.page
    const side = this.cueBall.getPos()[0] > 50 ? -1 : 1
    const share = this.ballPosFactor + (1 - this.ballPosFactor) * (tqz.random() - 0.5)
    this.#putTarget(1, tqz.random() > 0.5 ? RED : BLUE, side * share)
    this.clearCoins()
    const coinShare = tqz.random() > 0.5 ? share + (1 - share) * (0.5 * tqz.random() + 0.15) : FAR_COIN
    tqz.DBOut(`Coin factor: ${coinShare}`)
    this.addCoin(-1, this.#onDiagonal(side * coinShare), 1)
  }
  clearCoins() {
    for (const coin of liveCoins(this.coins)) removeCoin(coin)
  }

  override getTgtBalls() {
    return this.getTgtDropBalls()
  }
  override getTgtHitBalls() {
    return this.getTgtDropBalls()
  }

  // ----------------------------------------------------------------------------------------------------- shot

  /** Only the cue ball takes coins. Other balls roll through them. */
  protected override takeCoin(coin: TableCoin, ball: Ball) {
    if (ball === this.cueBall) super.takeCoin(coin, ball)
  }

  override logSimStoped() {
    super.logSimStoped()
    const { gameEnd, shotScore = 0 } = this.newRndVO
    if (gameEnd && shotScore > 0) this.listener?.OnUserDrop?.(shotScore)
  }
  protected override endsStage() {
    if (this.curShot >= this.maxShot) return true
    if (!this.ballsLeft().length) this.addBall()
    return false
  }
  protected override countsShot() {
    return true
  }
  protected override earnedPoints() {
    const pots = this.shootLogs.filter(entry => entry.log === Log.pocket).filter(({ ball }) => ball > 0)
    return plainPoints(
      this,
      pots.map(({ speed }) => speed),
    )
  }
  /** Pots do not add up to a run in this game. */
  protected override scoreShot(shot: ShotReport, earned: number) {
    return super.scoreShot({ ...shot, pots: 0 }, earned)
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcShk: lgcShk
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcShk', new lgcShk(ixo))
