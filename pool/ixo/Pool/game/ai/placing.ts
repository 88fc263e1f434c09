import { type Ball, onTable, type RuleLogic } from '../rules/types.ts'
import { aiBase } from './aiBase.ts'
import type { CuePosVO, PlaceBounds, PlaceSeeker } from './types.ts'
import { byScore, directionTo, type Point, posOf } from './vectors.ts'

type PlacePhase = 'Step1' | 'Step2' | 'Step3'
/** A pocket that a ball can reach, still without a place for the cue ball. */
export type PocketVO = Omit<CuePosVO, 'cuePos'> & { pos: Point; holeDit: Point }

/** Balls farther than this from their pocket, or from the cue ball, score nothing. */
export const FAR = 36
/** The search ends when it has found more places than this. */
const ENOUGH = 5
const WHOLE_CLOTH: PlaceBounds = {
  tabMinX: 34.6,
  tabMaxX: 65.4,
  tabMinY: 42.6,
  tabMaxY: 57.4,
  testBallR2: 1.21,
}

/**
 * Looks for a place for the cue ball in hand: first behind a ball that has a way into a pocket, then anywhere in sight
 * of a ball to play at. Subclasses know where on their table the cue ball may lie.
 */
export abstract class PlaceSearch extends aiBase<PlaceSeeker> {
  phase: PlacePhase | 'None' = 'None'
  /** Balls that the cue ball may hit first. */
  tgtBalls: Ball[] = []
  placeVOs: CuePosVO[] = []
  protected bounds = WHOLE_CLOTH

  constructor(logic: RuleLogic, player: PlaceSeeker) {
    super(logic, player)
  }

  abstract scoreHole(ball: Ball, pocket: number): PocketVO | null
  /** Finds a place from which the ball can be played into the pocket. */
  abstract genCuePos(ball: Ball, holeVO: PocketVO): CuePosVO | null
  /** Second phase: tries one place in each tick. */
  abstract randomPos(): 0 | 1

  override startAI(bounds = WHOLE_CLOTH) {
    const { logic, player } = this
    this.bounds = bounds
    this.tgtBalls = this.ballsOf(logic.getTgtHitBalls(player.hitBallType))
    this.placeVOs = []
    this.enter('Step1', this.scoreBall)
    this.start()
  }
  protected enter(phase: PlacePhase, step: () => 0 | 1) {
    this.phase = phase
    this.phaseFunc = step
    this.azBall = 0
  }

  scoreBall(): 0 | 1 {
    const ball = this.next(this.tgtBalls)
    if (!ball) return this.enterPosPhase()
    this.ignoring([ball], () => {
      const pockets = [0, 1, 2, 3, 4, 5].map(pocket => this.scoreHole(ball, pocket)).filter(vo => vo !== null)
      for (const vo of pockets) this.log('Find a scored hole: ', vo)
      for (const vo of pockets.sort(byScore)) {
        const place = this.genCuePos(ball, vo)
        if (!place) continue
        this.log('Find a cue pos: ', place)
        this.placeVOs.push(place)
        break
      }
    })
    return 0
  }

  /** Rates how well a ball can be played into a pocket; null when it cannot reach it. */
  protected ratePocket(ball: Ball, hole: number): PocketVO | null {
    const { holePos, holeNms } = this.gameEnv
    const from = posOf(ball)
    const pos = holePos[hole]
    if (this.freeFraction(ball, from, pos) < 0.999) return null
    const { dit, rng } = directionTo(from, pos)
    const [nx, ny] = holeNms[hole]
    const scoreDit = -(dit[0] * nx + dit[1] * ny)
    const scoreRng = 1 - Math.min(rng / FAR, 1)
    return {
      tgtBall: ball.ballIdx,
      hole,
      pos,
      score: scoreDit * scoreRng,
      scoreDit,
      scoreRng,
      holeDit: dit,
    }
  }

  /** Called when all balls have been looked at, or enough places have been found. */
  enterPosPhase(): 0 | 1 {
    const { placeVOs } = this
    if (placeVOs.length) {
      this.answer(placeVOs.sort(byScore))
      return 1
    }
    this.log('No good point, will do it randomly')
    this.enter('Step2', this.randomPos)
    return 0
  }
  protected answer(places: CuePosVO[]) {
    this.log('Cue pos list: ', places)
    this.player.setAIPlace(places)
  }

  /** Positions of the object balls on the table. */
  protected others() {
    return this.logic.balls.slice(1).filter(onTable).map(posOf)
  }
  protected clearanceAt(spot: Point, balls = this.others()) {
    return Math.min(...balls.map(pos => directionTo(pos, spot).rng), FAR)
  }

  /** Adds a place from which a ball can be seen. The nearer the ball, the higher is `scoreRng`, from 0 to 1. */
  protected addVisible(cuePos: Point, tgtBall: number, scoreRng: number): boolean {
    this.log('Find a cue pos: ', cuePos)
    this.placeVOs.push({ tgtBall, hole: -1, cuePos, score: 0.1 * scoreRng, scoreDit: 0.1, scoreRng })
    return this.hasEnough
  }
  /** Adds a place from which no ball can be played. */
  protected addAny(cuePos: Point) {
    this.placeVOs.push({ tgtBall: -1, hole: -1, cuePos, score: 0.1, scoreDit: 0.1, scoreRng: 0.1 })
  }
  protected get hasEnough() {
    return this.placeVOs.length > ENOUGH
  }

  /** The ball with the best score, the first of equals. */
  protected bestOf(mark: (ball: Ball) => number) {
    let best = 0
    let tgtBall = -1
    for (const ball of this.tgtBalls) {
      const is = this.ignoring([ball], () => mark(ball))
      if (is <= best) continue
      best = is
      tgtBall = ball.ballIdx
    }
    return { tgtBall, scoreRng: best }
  }
}
