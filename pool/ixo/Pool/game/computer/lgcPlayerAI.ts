import type { Placed } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { aiAimCue } from '../ai/aiAimCue.ts'
import { type BotMatch, BotTurn, type TurnState } from '../ai/moves.ts'
import type { PlaceSearch } from '../ai/placing.ts'
import type { AimSeeker, AimVO, CuePosVO, PlaceSeeker } from '../ai/types.ts'
import { along, directionOf, directionTo, type Point, posOf } from '../ai/vectors.ts'
import type { Ixo } from '../ixo.ts'
import { layDecal } from '../rules/decal.ts'
import { type HitType, onTable, type Player, type RuleLogic, type UserVO } from '../rules/types.ts'
import type { GameEnv } from '../table/gameEnv.ts'

/** Time from the aim to the stroke, ms. */
const STROKE_DELAY = 1000
/** Time from the end of a placement to the aim, ms. */
const THINKING = 2000
/** Time until a paused state is asked again, ms. */
const PAUSE = 100
/** Aim error of the weakest computer, radians. */
const WEAK = 0.03
const TRIES = 10
const RAY_LENGTH = 50
/** Against a player with fewer chips than this, bots often strike badly. */
const POOR = 500

/**
 * The computer at the table. The state that shows its turn asks it for a place of the cue ball or for a stroke. It looks for
 * the best one, misses as much as its level says, and plays at once; in an online match it plans the turn of a bot.
 */
export class lgcPlayerAI implements Player, AimSeeker, PlaceSeeker {
  readonly ixo: Ixo
  readonly appEnv: AppEnv
  readonly page: Page
  readonly gameEnv: GameEnv
  readonly userInfo: UserVO
  readonly userId: string
  readonly userName: string
  /** Strength of the computer: 1 is the weakest, all other values are alike. */
  readonly power: number
  /** How far its aim may be off, radians. */
  readonly dizzy: number
  readonly network = 1
  readonly isAI = 1
  /** 1 when it plays the other seat of an online match. */
  readonly isBot: 0 | 1
  readonly dataGame: BotMatch | null
  hitBallType: HitType = -1
  isLocalPlayer: 0 | 1 = 0
  markDefIdx?: number
  markObj?: Placed

  /** The state that last asked for a place or a stroke. */
  curGameUI: TurnState | null = null
  placeAI: PlaceSearch | null = null
  aimAI: aiAimCue | null = null
  /** The pocket that the computer calls for its next stroke. */
  tgtHole = -1
  /** When the bot has placed the cue ball in this turn, ms from the start of the round. */
  #placedAt = 0

  constructor(
    readonly gameLogic: RuleLogic,
    readonly user: UserVO,
    power = -1,
    dizzy = 0,
    idx = -1,
  ) {
    const { ixo, appEnv, gameEnv } = gameLogic
    this.ixo = ixo
    this.appEnv = appEnv
    this.page = appEnv.page
    this.gameEnv = gameEnv
    this.userInfo = user
    this.userId = user.userId
    this.userName = user.userName
    this.power = power >= 0 ? power : 1
    this.dizzy = Math.max(dizzy, 0)
    this.dataGame = ixo.data.game as BotMatch | null
    this.isBot = this.dataGame ? 1 : 0
    const sheet = this.page.genPageURL('ixo/Pool/images/marks/spl_Combo2.spl')
    if (idx >= 0) Object.assign(this, layDecal(gameLogic, idx, sheet))
  }

  setBallType(type: HitType) {
    this.hitBallType = type
  }

  // -------------------------------------------------------------------------------------------- its turn

  OnAIPlaceCue(state: TurnState) {
    this.curGameUI = state
    this.placeAI ??= new this.ixo.aiPlaceCue(this.gameLogic, this)
    this.placeAI.startAI(state)
  }
  OnAIAimCue(state: TurnState) {
    this.curGameUI = state
    this.aimAI ??= new this.ixo.aiAimCue(this.gameLogic, this)
    this.aimAI.startAI()
  }

  /** Makes a move in the state that has asked for it, unless the turn is over. A paused state gets the move later. */
  #play(act: (state: TurnState) => void, state = this.curGameUI) {
    const { ixo } = this
    if (!state || ixo.deadOut || !Object.is(ixo.curState, state)) return
    if (state.isPaused) ixo.ixoForm.setTimeout(PAUSE, () => this.#play(act, state), this)
    else act(state)
  }

  setAIPlace(places: readonly CuePosVO[]) {
    const pos = places[0].cuePos
    if (this.dataGame) {
      const turn = new BotTurn(this.dataGame, this.#random)
      turn.place(pos, places[1]?.cuePos)
      this.#placedAt = turn.time
      return
    }
    this.#play(state => {
      state.execMove({ op: 'cuePos', pos, placeEnd: 1 })
      state.execMove({ op: 'cuePosDone', pos })
    })
  }

  setAIAim(aims: readonly AimVO[]) {
    const [aim, other] = aims
    if (this.power === 1 && !this.dataGame) this.dizzAim(aim, WEAK)
    if (this.dizzy > 0) this.dizzAim(aim, this.dizzy)
    this.tgtHole = aim.hole ?? this.#nearestPocket(aim.ball)
    if (this.dataGame) this.#planBot(this.dataGame, aim, other)
    else this.#strike(aim)
  }

  #strike(aim: AimVO) {
    const angZ = aim.aimAng
    this.#play(state => {
      state.execMove({ op: 'cueAim', angZ, angY: 0.85, dist: 27 })
      const shoot = () =>
        this.#play(
          () =>
            state.execMove({ op: 'shootCue', speed: this.#speed(angZ, this.#power(aim)), trq: [0, 0, 0] }),
          state,
        )
      this.ixo.ixoForm.setTimeout(STROKE_DELAY, shoot, this)
    })
  }

  #planBot(match: BotMatch, aim: AimVO, other?: AimVO) {
    const random = this.#random
    const turn = new BotTurn(match, random, this.#placedAt ? this.#placedAt + THINKING : undefined)
    this.#placedAt = 0
    let from = this.curGameUI?.camAngleZ ?? aim.aimAng
    if (other && random() > 0.5) {
      turn.genAimMove(from, other.aimAng, 0)
      from = other.aimAng
    }
    const near = aim.aimAng + 0.1 * random() - 0.05
    turn.genAimMove(from, near, 1)
    turn.genAimMove(near, aim.aimAng, 1)
    turn.settle(aim.aimAng)
    let power = this.#power(aim)
    if (match.ixoSys && match.ixoSys.chip < POOR) {
      if (random() < 0.3) power *= 0.3 + 0.2 * random()
      else if (random() < 0.5) power = 18 + random()
    }
    turn.genAimPow(power)
    const { chooseHole } = this.gameLogic.newRndVO
    turn.shoot(this.#speed(aim.aimAng, power), chooseHole ? this.tgtHole : null)
  }

  // -------------------------------------------------------------------------------------------- stroke

  #random = () => this.page.tqz.random()

  #power({ powRng }: AimVO) {
    return (powRng / 32) * (12 + 5 * this.#random())
  }
  #speed(angle: number, power: number): Point {
    const [x, y] = directionOf(angle)
    return [x * power, y * power, 0]
  }

  /** The pocket to call for a stroke that only touches the last ball, which may fall all the same. */
  #nearestPocket(ball: number) {
    const target = this.gameLogic.balls[ball]
    if (!onTable(target)) return 0
    const ways = this.gameEnv.holePos.map(pocket => directionTo(posOf(target), pocket).rng)
    return ways.indexOf(Math.min(...ways))
  }

  /** Turns an aim by at most about two thirds of `spread`, so that its ball is still the first one met. */
  dizzAim(aim: AimVO, spread: number) {
    const target = this.gameLogic.balls[aim.tgtBall ?? aim.ball]
    if (!aim.aimAng || !target?.ballIdx || !onTable(target)) return
    const random = this.#random
    const { cueBall, cldGrp } = this.gameEnv
    const from = posOf(cueBall)
    const meets = (angle: number) => {
      cueBall.rayTest(from, along(from, directionOf(angle), RAY_LENGTH), cldGrp.DynamicObj, cldGrp.DynamicObj)
      return cueBall.getRayHitObj() === target
    }
    const aside = () => (random() > 0.5 ? -1 : 1) * (0.5 * random() + 0.15)
    const anyhow = () => 2 * random() - 1
    cueBall.startTest()
    for (let i = 0; i < 2 * TRIES; i++) {
      const shift = i < TRIES ? aside : anyhow
      const angle = aim.aimAng + spread * this.gameLogic.aimErrorScale * shift()
      if (!meets(angle)) continue
      aim.aimAng = angle
      break
    }
    cueBall.endTest()
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcPlayerAI: typeof lgcPlayerAI
  }
}
export default (ixo: Ixo) => {
  ixo.lgcPlayerAI ??= lgcPlayerAI
}
