import type { V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import { rackReds } from '../rules/racks.ts'
import { newBages } from '../rules/records.ts'
import { type Foul, Referee, type Shot } from '../rules/referee.ts'
import { bonusOf, clearScore, type Points } from '../rules/score.ts'
import type { TablePoint } from '../rules/shotHooks.ts'
import {
  type Bages,
  type HitType,
  onTable,
  type PocketLog,
  type RndVO,
  type RoundSnap,
  type RoundStateVO,
  type StageRule,
} from '../rules/types.ts'
import type { Scores } from './position.ts'
import {
  BALL_RADIUS,
  BALL_SIZE,
  BLACK,
  COLOURS,
  clampToD,
  isColour,
  isRed,
  nearestFreePoint,
  On,
  PINK,
  pointsOf,
  REDS,
  snookerDefOf,
  spotOf,
  YELLOW,
} from './table.ts'

interface SnookerBages extends Bages {
  /** Number of blacks in a row, each potted after a red. `maxBlack` is the longest row. */
  curBlack: number
  maxBlack: number
  /** Number of turns that the player has lost. `startBallRightCount` is the number before his first point. */
  ballRightCount: number
  startBallRightCount?: number
}

/** A shot that has been read, and what it is worth. */
export interface SnookerShot extends Shot {
  /** What the player was on at the stroke. */
  state: number
  /** Points for the shooter. After a foul the other player gets the `penalty`. */
  points: number
  penalty: number
}

const LEAST_PENALTY = 4
/** A spot is taken when the centre of a ball is nearer than this. */
const SPOT_ROOM = BALL_SIZE + 0.1
const BONUS: Points = { bank: 20, pass: 20, fast: pots => pots, stop: 1 }
const BREAK_MARKS = [50, 100, 147] as const

/**
 * What all snooker rules share: reds and colours, what is on, fouls and their value, points, breaks and re-spotting.
 * A variant says what follows a shot, and how a frame ends.
 */
export abstract class SnookerLogic extends Referee {
  readonly ballNum = BLACK + 1
  override readonly ballSize = BALL_SIZE
  override readonly ballRadius = BALL_RADIUS
  /** Snooker has no groups. */
  protected readonly fullTypes = [0, 0, 0]
  protected override readonly breakPlace: Partial<RndVO> = { showLine: 1 }
  protected override readonly cueJumpFoul = '白球落袋'
  protected override readonly rejectedFoul = '数据异常'
  override readonly allowsJump = false
  override readonly scoresLastShot = true
  /** Balls and pockets are small: with its full error the weakest computer needs 200 shots for a frame. */
  override readonly aimErrorScale = 0.2
  override readonly countsBreaks = true
  override readonly winsBeforeReminder = 2

  override playerBages = this.newBages()
  /** Points of the players, by seat. */
  playerScores = [0, 0]
  maxCueScore = [0, 0]
  /** Points of the running break. */
  curCueScore = 0
  /** The lowest colour on the table at the start of the turn. */
  curColorBall = -1
  /** x of the pink's spot, which each rack shifts a little. */
  protected pinkX = spotOf(PINK)[0]

  /**
   * Passes the turn, or ends the frame by `shot.endGame`. Called before points are added and colours are re-spotted.
   */
  protected abstract chooseNext(shot: SnookerShot): void
  /** Called when the frame has ended and all points are added. To let it go on, clear `shot.endGame`. */
  protected abstract endFrame(shot: SnookerShot): void

  // --------------------------------------------------------------------------------------------------- set-up

  protected typeOf() {
    return 0
  }
  override defOf(ball: number) {
    return snookerDefOf(ball)
  }
  protected override newBages(): SnookerBages[] {
    const snooker = { curBlack: 0, maxBlack: 0, ballRightCount: 0, oneShootWinSnk: 0, winSoloSnk: 0 }
    return [0, 1].map(() => ({ ...newBages(), ...snooker }))
  }

  protected rack(random: TQZRandom) {
    const { balls, apex } = rackReds(random, this.pinkX)
    this.pinkX = apex - BALL_SIZE
    for (const colour of COLOURS) this.ballSet.putBall(colour, this.#spotOf(colour))
    for (const { ball, x, y } of balls) this.ballSet.putBall(ball, [x, y, BALL_RADIUS], ball > 0)
    this.beginStage({})
  }
  protected beginStage({ lgcState }: StageRule) {
    this.curState = lgcState || On.red
    this.setScores({ playerScores: [0, 0], maxCueScore: [0, 0] })
  }
  protected override begin(more?: Partial<RndVO>) {
    this.curColorBall = this.getMinColorBall()
    return super.begin(more)
  }

  protected setScores({ playerScores, maxCueScore, curCueScore = 0 }: Scores) {
    this.playerScores = [...playerScores]
    this.maxCueScore = [...maxCueScore]
    this.curCueScore = curCueScore
  }
  #scores(): Scores {
    const { curCueScore, playerScores, maxCueScore } = this
    return { curCueScore, playerScores: [...playerScores], maxCueScore: [...maxCueScore] }
  }
  protected override readRound(): RoundStateVO & Scores {
    return { ...super.readRound(), ...this.#scores() }
  }
  override getRoundSnap(): RoundSnap & Scores {
    return { ...super.getRoundSnap(), ...this.#scores() }
  }

  // ---------------------------------------------------------------------------------------------- what is left

  protected left(balls: readonly number[]) {
    return balls.filter(ball => onTable(this.balls[ball]))
  }
  getRedBallNum() {
    return this.left(REDS).length
  }
  /** The lowest colour on the table; -1 when there is none. */
  getMinColorBall() {
    return this.left(COLOURS)[0] ?? -1
  }
  /** The most points that can still be scored, beginning with a red. */
  getScoreLeft() {
    const reds = this.getRedBallNum()
    const lowest = reds ? YELLOW : this.getMinColorBall()
    if (lowest < 0) return 0
    return COLOURS.filter(ball => ball >= lowest).reduce((sum, ball) => sum + pointsOf(ball), 8 * reds)
  }
  /** The state for a player who has not just potted a red. */
  protected stateOfNewBreak() {
    return this.getRedBallNum() ? On.red : On.coloursInOrder
  }

  getTgtBalls(): number[] {
    if (this.curState === On.red) return [...REDS]
    if (this.curState === On.anyColour) return [...COLOURS]
    return this.curState === On.coloursInOrder ? [this.curColorBall] : []
  }
  getTgtHitBalls() {
    return this.getTgtBalls()
  }
  getTgtDropBalls() {
    return this.getTgtBalls()
  }
  isLegalHitBall(_type: HitType, ball: number) {
    return this.getTgtBalls().includes(ball) ? 1 : 0
  }
  isLegalDropBall(type: HitType, ball: number) {
    return this.isLegalHitBall(type, ball)
  }

  // -------------------------------------------------------------------------------------------------- judging

  logSimStoped() {
    const shot = this.#readShot()
    this.#advance(shot)
    this.chooseNext(shot)
    this.#addPoints(shot)
    if (shot.endGame) this.endFrame(shot)
    else this.#clearPottedColour(shot)
    if (!shot.endGame) this.#respotColours()
    this.curColorBall = this.getMinColorBall()
    this.#showScore(shot)
    this.breakShot = 0
  }

  protected judgePot({ ball }: PocketLog, shot: Shot) {
    if (ball === 0) return false
    const foul = this.#foulOfPot(ball, shot)
    if (foul) this.foul(shot, foul)
    return !foul
  }
  #foulOfPot(ball: number, { firstDrop, firstHit }: Shot): Foul | null {
    const isFirst = ball === firstDrop
    if (this.curState === On.red) {
      if (isRed(ball)) return null
      return isFirst ? '彩球落袋' : '非红球落袋'
    }
    // The colour that is hit first counts as nominated.
    if (!isFirst || ball !== firstHit) return '非指定彩球落袋'
    return isRed(ball) ? '红球落袋' : null
  }

  #readShot(): SnookerShot {
    const state = this.curState
    const shot = this.readShot()
    const { firstHit, drops, type } = shot
    this.checkFouls(shot, [firstHit < 0, '白球打空'], [!this.isLegalHitBall(type, firstHit), '白球撞错'])
    const involved = [firstHit, ...drops, ...(state === On.coloursInOrder ? [this.curColorBall] : [])]
    const penalty = Math.max(LEAST_PENALTY, ...involved.map(pointsOf))
    const points = shot.legal ? drops.reduce((sum, ball) => sum + pointsOf(ball), 0) : 0
    return { ...shot, state, points, penalty }
  }

  /** Whether the shot has potted the last black, even with a foul. */
  protected endsWithBlack({ state, drops }: SnookerShot) {
    return state === On.coloursInOrder && this.curColorBall === BLACK && drops.includes(BLACK)
  }

  /** After a shot that scores, lengthens the run and sets what the player is on next. */
  #advance(shot: SnookerShot) {
    const { listener } = this
    const { state, points, seat, legal } = shot
    if (this.endsWithBlack(shot)) shot.endGame = true
    else if (points) {
      this.addRun(shot)
      if (seat) listener?.OnAITurn?.()
      else listener?.OnUserDrop?.()
    } else if (legal) {
      if (seat) listener?.OnUserTurn?.()
      else listener?.OnAITurn?.()
    }
    if (!points) return
    this.curState = state === On.red ? On.anyColour : this.stateOfNewBreak()
    if (state !== On.anyColour) return
    const bages = this.playerBages[seat]
    bages.curBlack = points === pointsOf(BLACK) ? bages.curBlack + 1 : 0
    bages.maxBlack = Math.max(bages.maxBlack, bages.curBlack)
  }

  #addPoints({ legal, points, penalty, seat }: SnookerShot) {
    const { playerScores, maxCueScore, newRndVO, curCueScore: before } = this
    const bages = this.playerBages[seat]
    if (points && !playerScores[seat]) bages.startBallRightCount = bages.ballRightCount
    if (legal) playerScores[seat] += points
    else playerScores[1 - seat] += penalty
    this.curCueScore += points
    for (const mark of BREAK_MARKS)
      newRndVO[`curCueScore${mark}`] = before < mark && this.curCueScore >= mark ? 1 : 0
    if (this.curCueScore > maxCueScore[seat]) maxCueScore[seat] = bages.maxCueScore = this.curCueScore
  }

  /** Fills in what the score pop-ups show. It does not affect the frame. */
  #showScore(shot: SnookerShot) {
    const { newRndVO: vo, roundLog } = this
    const { legal, pots, points, seat } = shot
    clearScore(vo)
    vo.ballScore = vo.foulScore = vo.aiScore = 0
    if (this.players[seat].isAI) {
      if (points) vo.aiScore = -5
      return
    }
    vo.shotScore = vo.foulScore = legal ? 0 : -10
    if (points) {
      vo.dropBallNum = pots
      vo.ballScore = points
      vo.shotScore = (pots > 1 ? 1 : 10) + bonusOf(this, shot, BONUS)
      const bages = this.playerBages[seat]
      if (pots > 1) {
        vo.multiBall = vo.multiBallScore = 1
        bages.oneShotMoreBalls++
      }
      vo.comboScore = bages.curCombo > 1 ? 1 : 0
    }
    if (roundLog) Object.assign(roundLog, { goodRound: 1, combo: this.curCombo })
  }

  // ---------------------------------------------------------------------------------------------- re-spotting

  override comesBack(ball: number) {
    return isColour(ball)
  }
  /** A colour that is potted in its turn during the clearance stays off the table. */
  #clearPottedColour({ state, points, firstDrop }: SnookerShot) {
    const ball = this.balls[firstDrop]
    if (state !== On.coloursInOrder || !points || !ball?.getPos) return
    ball.signAsDead()
    ball.deadOut = 1
    this.ixo.uiGameUI.ballDroped(firstDrop)
  }
  /** The higher colour has the first choice of spots. */
  #respotColours() {
    for (const colour of COLOURS.toReversed()) {
      const ball = this.balls[colour]
      if (ball?.dropped && !ball.deadOut) this.getBallBack(colour)
    }
  }

  /** Puts a colour on its own spot, else on the highest free one, else as near to its own as there is room. */
  getBallBack(colour: number) {
    const own = this.#spotOf(colour)
    const places = this.balls.filter(onTable).map(ball => ball.getPos())
    const isFree = ([x, y]: V3) =>
      places.every(([bx, by]) => (bx - x) * (bx - x) + (by - y) * (by - y) >= SPOT_ROOM * SPOT_ROOM)
    const spots = [own, ...COLOURS.toReversed().map(other => this.#spotOf(other))]
    this.ballSet.putBack(colour, spots.find(isFree) ?? nearestFreePoint(own, isFree))
  }
  #spotOf(colour: number): V3 {
    const [x, y, z] = spotOf(colour)
    return [colour === PINK ? this.pinkX : x, y, z]
  }

  // ---------------------------------------------------------------------------------------- for states and screens

  override nearestCueSpot(spot: TablePoint) {
    return clampToD(spot)
  }
  override extraPopups() {
    const texts = this.ixo.txtLib.ZUVOziv
    return BREAK_MARKS.filter(mark => this.newRndVO[`curCueScore${mark}`]).map(mark => texts[`单杆${mark}分`])
  }
  override earnsThirdStar({ maxCombo }: Bages) {
    return maxCombo > 10
  }
  override stageTitle(stage: number) {
    return this.ixo.txtLib.ZUVOziv.关卡数(stage, true)
  }
}
