import type { Ixo } from '../ixo.ts'
import { type Ball, onTable, type RuleLogic } from '../rules/types.ts'
import { aiBase } from './aiBase.ts'
import type { AimPhase, AimSeeker, AimVO, BotInfo, HoleVO } from './types.ts'
import {
  along,
  angleOf,
  byScore,
  closeness,
  directionOf,
  directionTo,
  dot,
  type Point,
  posOf,
  sideOf,
} from './vectors.ts'

const POCKETS = [0, 1, 2, 3, 4, 5]
/** A ball this close to the point behind a pocket lies in its mouth. */
const MOUTH = 1.5
/** Paths longer than this are too long for a pot. */
const FAR = 36
/** A ball this close to its pocket falls from any side. */
const SURE = 0.9
/** Cosines of the cut: nearly full, thin, and the thinnest ones that are tried. */
const FULL = 0.98
const HALF = 0.8
const THIN = 0.1
const THINNEST_AT_MOUTH = 0.05
const STEEPEST_PASS = 0.5
/** Distance that a stroke carries beyond a ball that it only has to touch. */
const BEYOND = 8
/** Step in which the edges of a half hidden ball are probed. */
const EDGE_STEP = 0.02
/** Range of x in front of the middle pockets, where balls reach no cushion. */
const MIDDLE_MOUTH = [48.5, 51.5] as const

const isMiddle = (pocket: number) => pocket === 2 || pocket === 3

type ScoredAim = AimVO & { score: number }

/**
 * The computer looks for a shot: first for pots, then for a ball that pots another, a mere touch, a bank, and at last it
 * strikes at random. It hands over all aims of the first kind that it has found, best first.
 */
export class aiAimCue extends aiBase<AimSeeker> {
  phase: AimPhase | 'None' = 'None'
  /** Balls that the cue ball may hit first. */
  tgtHitBalls: Ball[] = []
  tgtDropBalls: Ball[] = []
  /** The pockets that each ball can reach. */
  idrtHoleList: HoleVO[] = []
  aimVOs: AimVO[] = []
  readonly botInfo: BotInfo

  constructor(logic: RuleLogic, player: AimSeeker, botInfo?: BotInfo | null) {
    super(logic, player)
    this.botInfo = botInfo ?? { idrt: 1, rct: 1 }
  }

  get cueBall() {
    return this.logic.cueBall
  }

  override startAI() {
    const { logic, player } = this
    this.#begin()
    this.tgtDropBalls = this.ballsOf(logic.getTgtDropBalls(player.hitBallType))
    this.#enter('AimHole')
    this.start()
  }
  #begin() {
    const { logic, player } = this
    this.tgtHitBalls = this.ballsOf(logic.getTgtHitBalls(player.hitBallType))
    this.aimVOs = []
    this.idrtHoleList = []
  }

  // ------------------------------------------------------------------------------------------------- phases

  #enter(phase: AimPhase) {
    const steps = {
      AimHole: this.scoreBall,
      IdrtScore: this.idrtScoreBall,
      AimIdrt: this.idrtAim,
      AimTouch: this.touchAim,
      AimReflect: this.reflectAim,
      AimRnd: this.randomAim,
    }
    this.phase = phase
    this.phaseFunc = steps[phase]
    this.azBall = 0
  }
  #nextPhase(): AimPhase {
    const { idrt, rct } = this.botInfo
    if (this.phase === 'AimHole') return idrt ? 'IdrtScore' : 'AimTouch'
    if (this.phase === 'IdrtScore') return 'AimIdrt'
    if (this.phase === 'AimIdrt') return 'AimTouch'
    return this.phase === 'AimTouch' && rct ? 'AimReflect' : 'AimRnd'
  }

  /** Ends a phase: its aims are the answer, or without any the next phase begins. */
  enterShootPhase(): 0 | 1 {
    const { aimVOs, phase } = this
    if (aimVOs.length && phase !== 'None') {
      aimVOs.sort(
        (a, b) =>
          (b.scoreClear ?? 0) - (a.scoreClear ?? 0) ||
          (a.scoreClear ? (b.scoreHitRng ?? 0) - (a.scoreHitRng ?? 0) : byScore(a, b)),
      )
      this.log('Aim list: ', aimVOs)
      this.player.setAIAim(aimVOs, phase)
      return 1
    }
    this.log('No good aim, will try other mode: ')
    this.#enter(this.#nextPhase())
    if (this.phase === 'IdrtScore') this.idrtHoleList = []
    this.log(`New Mode: ${this.phase}`)
    return 0
  }

  // ------------------------------------------------------------------------------------------------- pots

  scoreBall(): 0 | 1 {
    const ball = this.next(this.tgtHitBalls)
    if (!ball) return this.enterShootPhase()
    const found = this.ignoring([ball, this.cueBall], () =>
      POCKETS.map(pocket => this.scoreHole(ball, pocket)),
    )
    const aims = found.filter(aim => aim !== null).sort(byScore)
    for (const aim of aims) this.log('Find a scored aim: ', aim)
    this.aimVOs.push(...aims.slice(0, 2))
    return 0
  }

  /** The aim that pots a ball in a pocket; null when there is none. */
  scoreHole(ball: Ball, hole: number): AimVO | null {
    const { holeCPos, holePos, holeNms } = this.gameEnv
    const pos = posOf(ball)
    const behind = holeCPos[hole]
    const mouth = directionTo(pos, behind)
    const of = { tgtBall: ball.ballIdx, hole }
    if (mouth.rng < MOUTH) {
      const sure = { score: 1, scoreDit: 1, scoreRng: 1 }
      return this.#aimAt(ball, {
        ...of,
        ...sure,
        holePos: behind,
        holeRng: mouth.rng,
        holeDit: mouth.dit,
        nearHole: 1,
      })
    }
    const pocket = holePos[hole]
    if (this.freeFraction(ball, pos, pocket) < 0.999) return null
    const { dit, rng } = directionTo(pos, pocket)
    const scoreDit = -dot(dit, holeNms[hole])
    const scoreRng = 1 - Math.min(rng / FAR, 1)
    return this.#aimAt(ball, {
      ...of,
      holePos: pocket,
      holeRng: rng,
      holeDit: dit,
      score: scoreDit * scoreRng,
      scoreDit,
      scoreRng,
    })
  }
  #aimAt(ball: Ball, holeVO: HoleVO) {
    this.idrtHoleList.push(holeVO)
    return this.genAimDit(ball, holeVO)
  }

  /**
   * The aim at which the cue ball sends a ball into a pocket. A ball in the pocket's mouth may be hit from other sides,
   * too.
   */
  genAimDit(ball: Ball, holeVO: HoleVO): AimVO | null {
    const { holeDit, nearHole, hole, scoreDit } = holeVO
    const pos = posOf(ball)
    const straight = this.#contact(pos, along(pos, holeDit, -this.ballSize))
    if (straight) {
      const aim = this.#rateContact(ball, holeVO, straight, THIN)
      if (!aim || aim.score < 0) return null
      if (isMiddle(hole)) aim.score *= scoreDit
      return aim
    }
    let last: AimVO | null = null
    if (!nearHole) return last
    for (let angle = 0; angle < 6.28; angle += 0.2) {
      const side: Point = [Math.cos(angle), Math.sin(angle), 0]
      if (-dot(side, holeDit) <= 0.7) continue
      const way = this.#contact(pos, along(pos, side, this.ballSize))
      const aim = way && this.#rateContact(ball, holeVO, way, THINNEST_AT_MOUTH)
      if (aim && aim.score > 0) last = aim
    }
    return last
  }
  /** The cue ball's path to a point beside a ball; null when something is in the way. */
  #contact(ball: Point, at: Point) {
    const cue = posOf(this.cueBall)
    const goal: Point = [at[0], at[1], cue[2]]
    return this.isFree(this.cueBall, cue, goal, 'cushions') ? { cue, ball, ...directionTo(cue, goal) } : null
  }

  #rateContact(
    ball: Ball,
    { holeDit, holeRng, scoreDit, hole }: HoleVO,
    { cue, ball: ballPos, dit, rng }: { cue: Point; ball: Point; dit: Point; rng: number },
    thinnest: number,
  ): ScoredAim | null {
    const hitDot = dot(dit, holeDit)
    if (hitDot <= thinnest) return null
    const scoreAng = hitDot > FULL ? 0.5 : hitDot > HALF ? 1 : hitDot
    const scoreHoleRng = closeness(holeRng)
    const scoreHitRng = closeness(rng)
    const isSure = scoreHoleRng > SURE
    return {
      ball: ball.ballIdx,
      tgtBall: ball.ballIdx,
      hole,
      aimDit: dit,
      aimAng: angleOf(dit),
      powRng: holeRng / Math.sqrt(hitDot) + rng,
      score: isSure ? scoreHoleRng : scoreHoleRng * Math.cbrt(scoreHitRng) * scoreAng * scoreDit,
      scoreHitRng,
      scoreHoleRng,
      scoreAng,
      hitDot,
      holeRng,
      hitRng: rng,
      holeDit,
      cuePos: cue,
      ballPos,
    }
  }

  /** The balls to play at that can be potted directly. It looks at all of them in this tick. */
  getShootDownBalls(): Ball[] {
    this.#begin()
    return this.tgtHitBalls.filter(ball =>
      this.ignoring([ball, this.cueBall], () => POCKETS.some(pocket => this.scoreHole(ball, pocket))),
    )
  }

  // ------------------------------------------------------------------------------------- one ball pots another

  /** Finds the pockets that the balls can reach. */
  idrtScoreBall(): 0 | 1 {
    const ball = this.next(this.tgtDropBalls)
    if (!ball) return this.enterShootPhase()
    this.ignoring([ball, this.cueBall], () => {
      for (const pocket of POCKETS) this.scoreHole(ball, pocket)
    })
    return 0
  }

  idrtAim(): 0 | 1 {
    const holeVO = this.next(this.idrtHoleList)
    if (!holeVO) return this.enterShootPhase()
    for (const ball of this.tgtHitBalls) {
      const aim = ball.ballIdx !== holeVO.tgtBall && this.#passAim(ball, holeVO)
      if (aim) this.aimVOs.push(aim)
    }
    return 0
  }
  #passAim(ball: Ball, { tgtBall, holeDit, holeRng, hole }: HoleVO): AimVO | null {
    const { cueBall, ballSize } = this
    const from = posOf(ball)
    const target = this.logic.balls[tgtBall]
    if (!onTable(target)) return null
    const meeting = along(posOf(target), holeDit, -ballSize)
    if (!this.isFree(cueBall, from, meeting, 'cushions')) return null
    const pass = directionTo(from, meeting)
    const cue = posOf(cueBall)
    const contact = along(from, pass.dit, -ballSize)
    if (!this.isFree(cueBall, cue, contact, 'cushions')) return null
    const hit = directionTo(cue, contact)
    const passDot = dot(pass.dit, holeDit)
    const hitDot = dot(hit.dit, pass.dit)
    if (passDot <= STEEPEST_PASS || hitDot <= STEEPEST_PASS) return null
    return {
      ball: ball.ballIdx,
      hole,
      aimDit: hit.dit,
      aimAng: angleOf(hit.dit),
      powRng: holeRng / Math.sqrt(hitDot) + hit.rng + pass.rng,
      score: passDot * hitDot * closeness(pass.rng) * closeness(hit.rng) * closeness(holeRng),
    }
  }

  // ------------------------------------------------------------------------------------------ touches and banks

  touchAim(): 0 | 1 {
    const ball = this.next(this.tgtHitBalls)
    if (!ball) return this.enterShootPhase()
    const aim = this.ignoring([ball, this.cueBall], () => this.genTourchDit(ball))
    if (aim) {
      this.log('Find a touch-aim: ', aim)
      this.aimVOs.push(aim)
    }
    return 0
  }

  /** An aim that just meets a ball, anywhere on the part of it that can be seen. */
  genTourchDit(ball: Ball): AimVO | null {
    const cue = posOf(this.cueBall)
    const pos = posOf(ball)
    const side = sideOf(directionTo(cue, pos).dit)
    const edge = this.ballSize - 0.01
    const at = (d: number): Point => {
      const [x, y] = along(pos, side, d)
      return [x, y, cue[2]]
    }
    const sees = (d: number) => this.isFree(this.cueBall, cue, at(d))
    const seesLow = sees(-edge)
    const seesHigh = sees(edge)
    if (!seesLow && !seesHigh) return null
    let low = -edge
    let high = edge
    if (!seesLow) while (low + EDGE_STEP < edge && !sees(low)) low += EDGE_STEP
    if (!seesHigh) while (high - EDGE_STEP > -edge && !sees(high)) high -= EDGE_STEP
    const { dit, rng } = directionTo(cue, at(low + (high - low) * this.random()))
    return {
      ball: ball.ballIdx,
      aimDit: dit,
      aimAng: angleOf(dit),
      powRng: rng + BEYOND,
      scoreClear: seesLow && seesHigh ? 1 : 0.5,
      scoreHitRng: closeness(rng),
      hitRng: rng,
    }
  }

  reflectAim(): 0 | 1 {
    const ball = this.next(this.tgtHitBalls)
    if (!ball) return this.enterShootPhase()
    this.ignoring([ball, this.cueBall], () => {
      for (let cushion = 0; cushion < 4; cushion++) {
        const aim = this.#bankAim(ball, cushion)
        if (aim) this.aimVOs.push(aim)
      }
    })
    return 0
  }
  #bankAim(ball: Ball, cushion: number): AimVO | null {
    const { cueBall } = this
    const cue = posOf(cueBall)
    const pos = posOf(ball)
    const image = this.logic.reflectPos(pos, cushion)
    if (!this.isFree(cueBall, cue, image)) return null
    const { dit, rng } = directionTo(cue, image)
    const [x, y] = along(cue, dit, rng * this.freeFraction(cueBall, cue, image, 'cushions'))
    if (x >= MIDDLE_MOUTH[0] && x <= MIDDLE_MOUTH[1]) return null
    if (!this.isFree(cueBall, [x, y, pos[2]], pos)) return null
    return {
      ball: ball.ballIdx,
      aimDit: dit,
      aimAng: angleOf(dit),
      powRng: rng + BEYOND,
      score: closeness(rng),
    }
  }

  randomAim(): 0 | 1 {
    const aimAng = this.random() * 3.14 * 2
    this.aimVOs.push({ ball: 0, aimDit: directionOf(aimAng), aimAng, powRng: 3, score: 0 })
    return this.enterShootPhase()
  }
  protected random() {
    return this.ixo.page.tqz.random()
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    aiAimCue: typeof aiAimCue
  }
}
export default (ixo: Ixo) => {
  ixo.aiAimCue ??= aiAimCue
}
