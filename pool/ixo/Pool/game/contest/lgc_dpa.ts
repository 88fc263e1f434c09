import type { EffectDef } from '#host/scene/types.ts'
import { integer, object, optional } from '#protocol/check.ts'
import type { Ixo } from '../ixo.ts'
import { Log } from '../rules/log.ts'
import { errorOf } from '../rules/roundCheck.ts'
import { onTable, type RoundEntry, type RoundStateVO } from '../rules/types.ts'
import { burst } from '../solo/hitEffects.ts'
import type { ShotReport } from '../solo/shotReport.ts'
import { SoloLogic } from '../solo/soloLogic.ts'
import { contestPoints, countTricks } from './points.ts'

export interface ContestRule {
  aimAid?: number
  /** Seed of the random tables, so that every player gets the same ones. */
  roundSeed?: number
  /** Number of tables in a game. */
  roundNum?: number
}
const DEFAULT_TABLES = 10

const FIRST_ROUND: RoundEntry = { round: 0, initState: { seed: 0 } }
const contestFields = object({ curTabSet: integer(0, 1000), score: optional(integer(0, 10_000_000)) })

const goldSparks: EffectDef = {
  name: 'CoinLive',
  elements: [
    burst(
      {
        sprite: 'dot_gold_liv',
        ticks: -1,
        count: 51.2,
        life: [30, 60],
        radius: [0.2, 0.7],
        speed: [0, 0],
        scale: [0.3, 0.5, 0.2],
      },
      {
        pos: [0, 0, -0.3],
        done_on_lost_org: 1,
        dit_mode: 0,
        gravity: [0, 0, 0.02],
        intertia: 0.7,
        aspect_func: 2,
        aspect: 1,
        aspect_f1: 1.07,
      },
    ),
  ],
}

/**
 * The prize contest: seeded tables, each with one ball more than the last. A shot that pots nothing or loses the cue
 * ball ends the game. After a pot, the balls with the next lower and the next higher number are golden for one shot.
 */
class lgcDpa extends SoloLogic {
  readonly name = 'lgcDpa'
  /** Set by the screen before the first round. */
  gameRule: ContestRule = {}
  /** "D", "W" or "M"; none in practice. */
  prixMode?: string
  /** The table in play, from 0; `roundNum` once the game is won. */
  curTabSet = 0
  /** Golden balls by their numbers, each with a function that ends its sparks. */
  readonly #golden = new Map<number, () => void>()
  /** Number of shots with a golden ball since the last miss. */
  #goldRun = 0

  get roundNum() {
    const { roundNum = 0 } = this.gameRule
    return Number.isInteger(roundNum) && roundNum > 0 ? roundNum : DEFAULT_TABLES
  }

  // --------------------------------------------------------------------------------------------------- tables

  override initRound(entry: RoundEntry) {
    if (!entry.round) this.curTabSet = 0
    return super.initRound(entry)
  }
  /** For the first shot, the cue ball may be placed anywhere. */
  override initRound0(entry: RoundEntry) {
    super.initRound0(entry)
    this.begin()
  }
  protected override layTable() {
    this.layTableSet(this.curTabSet, this.gameRule.roundSeed)
  }
  override initRoundX(state: RoundStateVO, round = 0) {
    this.curTabSet = state.curTabSet ?? 0
    super.initRoundX(state, round)
    for (const { idx, goldBall } of state.balls) if (goldBall) this.setGoldenBall(idx)
  }
  override stateError(state: unknown) {
    return super.stateError(state) || errorOf(contestFields, state)
  }
  protected override readRound(): RoundStateVO {
    const { balls, coins: _, ...state } = super.readRound()
    return {
      ...state,
      balls: balls.map(ball => (this.#golden.has(ball.idx) ? { ...ball, goldBall: 1 } : ball)),
      curTabSet: this.curTabSet,
    }
  }
  override clearBalls() {
    this.clearGoldenBall()
    super.clearBalls()
  }
  override getTgtDropBalls() {
    return super.getTgtDropBalls().filter(ball => ball <= 9)
  }

  setGoldenBall(n: number) {
    const ball = this.balls[n]
    if (n > 0 && onTable(ball) && !this.#golden.has(n))
      this.#golden.set(n, this.props.playOn(goldSparks, ball))
  }
  clearGoldenBall() {
    for (const endSparks of this.#golden.values()) endSparks()
    this.#golden.clear()
  }

  // ------------------------------------------------------------------------------------------------ judgement

  override logSimStoped() {
    const { shot, turn } = this.readShot()
    const [bages] = this.playerBages
    const potted = turn.ballDrops.map(({ ball }) => ball)
    const points = contestPoints(shot, potted.filter(ball => this.#golden.has(ball)).length)
    const foul = this.#foulOf(shot)
    if (foul) this.markFoul(foul)
    this.clearGoldenBall()

    const isCleared = !this.ballsLeft().length
    if (isCleared) this.curTabSet++
    const isWon = this.curTabSet >= this.roundNum
    if (isCleared && !isWon) this.initRound0(FIRST_ROUND)

    this.curScore += points.shotScore
    Object.assign(this.newRndVO, points)
    countTricks(points, bages, turn)
    if (!shot.pots) this.#goldRun = 0
    if (points.goldBallNum) bages.maxGold = Math.max(bages.maxGold ?? 0, ++this.#goldRun)
    if (isWon) bages.winPrix = this.prixMode

    if (foul || isWon) this.#endGame(isWon, shot.cueLost ? 1 : 0)
    else if (!isCleared) for (const n of potted.flatMap(ball => [ball + 1, ball - 1])) this.setGoldenBall(n)
  }
  #foulOf({ cueLost, pots }: ShotReport) {
    const { 白球落袋完, 白球出台完, 无球落袋完 } = this.ixo.txtLib.Logic
    if (!cueLost) return pots ? '' : 无球落袋完
    const loss = this.shootLogs.find(
      entry => (entry.log === Log.pocket || entry.log === Log.floor) && !entry.ball,
    )
    return loss?.log === Log.floor ? 白球出台完 : 白球落袋完
  }
  /** The player counts as `winner` even when the game is lost. */
  #endGame(isWon: boolean, inHand: 0 | 1) {
    Object.assign(this.newRndVO, {
      gameEnd: 1,
      gameWin: isWon ? 1 : 0,
      score: this.curScore,
      winner: this.curPlayer.userId,
      placeCue: inHand,
      pickUpCue: inHand,
    })
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcDpa: lgcDpa
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcDpa', new lgcDpa(ixo))
