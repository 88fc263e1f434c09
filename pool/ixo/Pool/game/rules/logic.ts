import type { Placed, V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../ixo.ts'
import { Log } from './log.ts'
import { seatPeople, seatPlayers } from './players.ts'
import { differenceOf, settleBalls } from './poses.ts'
import { newBages, newRoundLog } from './records.ts'
import { faultOfRound } from './round.ts'
import { Turns } from './turns.ts'
import {
  type Bages,
  type Ball,
  type ContactKind,
  type GostVO,
  type HitType,
  onTable,
  type Player,
  type RndVO,
  type RoundEntry,
  type RoundLog,
  type RoundSnap,
  type RoundStateVO,
  type RuleLogic,
  type ShotLog,
  type StageRule,
} from './types.ts'

/** Steps within which a ball that stays at a cushion counts as touching it once. */
const SAME_TOUCH = 3

/**
 * What the rules of all games have in common: balls on the table, players and their turns, the log of a shot, and the
 * state of a round. A game says how it racks its balls and how it judges a shot.
 */
export abstract class Logic extends Turns implements RuleLogic {
  abstract readonly name: string
  appEnv!: AppEnv
  /** Height of the marks under the balls to play at. */
  protected readonly markHeight: number = 0.05
  /** Where the cue ball may lie for the first shot. */
  protected readonly breakPlace: Partial<RndVO> = { tabMaxX: 42 }

  ballMarks: Placed[] = []
  curState = -1
  breakShot: 0 | 1 = 0
  curRound = -1
  needChooseHole: 0 | 1 = 0
  tgtHole = -1
  maxCombo = 0

  curRndVO: RoundStateVO | null = null
  shootLogs: ShotLog[] = []
  /** The game's timer at the stroke. */
  shootTime = 0
  roundLog: RoundLog | null = null

  /** Kinds of records in a shot's log. */
  readonly log_shtCue = Log.stroke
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

  init(ixo: Ixo) {
    this.appEnv = ixo.appEnv
  }

  // ------------------------------------------------------------------------------------------ game and round

  initGame() {
    this.takeTable()
    this.needChooseHole = this.ixo.needChooseHole ? 1 : 0
    this.curCombo = this.maxCombo = 0
    this.playerBages = this.newBages()
    this.#seat(this.seatPlayers())
    this.curPlayer = this.waitPlayer = null!
    this.curPlayerIdx = 0
    this.curRound = -1
  }
  /** Who plays this game. */
  protected seatPlayers(): Player[] {
    return seatPlayers(this)
  }
  #seat(players: Player[]) {
    for (const player of this.players) player.markObj?.signAsDead()
    this.players = players
    this.typeBallLeft = [0, 0, 0]
  }
  protected newBages(): Bages[] {
    return [newBages(), newBages()]
  }

  initRound(entry: RoundEntry): RndVO {
    if (entry.round) this.initRoundX(entry.initState as RoundStateVO)
    else this.initRound0(entry)
    this.curRound = entry.round || 0
    return this.newRndVO
  }

  initRound0(entry: RoundEntry) {
    this.#clearTable()
    const rule = this.listener?.rule
    const spots = rule?.balls ?? rule?.initBalls
    if (rule && spots) {
      this.layStage(spots, rule.seed)
      this.setPlayer(0)
      this.beginStage(rule)
    } else {
      const { seed } = entry.initState as { seed: number | string }
      this.page.tqz.DBOut(`Seed: ${seed}`)
      this.randObj = new this.page.tqz.TQZRandom(seed)
      this.rack(this.randObj)
      this.breakShot = 1
      this.setPlayer(0)
    }
    this.begin({ ...this.breakPlace, pickUpCue: this.cueBall.getPos()[2]! < 0 ? 1 : 0 })
  }
  /** Lays out the opening rack. Each draw counts: all clients must find the same. */
  protected abstract rack(random: TQZRandom): void
  /** Sets the state in which a stage with balls of its own begins. */
  protected abstract beginStage(rule: StageRule): void

  /** A table that makes no sense leaves this one as it is. */
  initRoundX(state: RoundStateVO) {
    const { players } = this
    const fault = faultOfRound(state)
    if (fault) {
      this.page.tqz.trap(`The round cannot be laid out: ${fault}`)
      return
    }
    this.#clearTable()
    for (const { idx, pos, rot } of state.balls) this.putBall(idx, pos).setSimPoseState(pos, rot)
    this.fillSlots()
    if (state.pickUpCue) this.cueBall.startPlace()
    this.curState = state.lgcState
    players.forEach((player, i) => {
      player.setBallType(state.hitBallType[i]!)
    })
    this.setPlayer(state.userId === players[0]!.userId ? 0 : 1)
    this.breakShot = 0
    this.begin({ placeCue: state.placeCue ? 1 : 0, pickUpCue: state.pickUpCue ? 1 : 0 })
    this.askPocket()
  }

  /** Two people at an empty table, for lessons. */
  initDemo(): RndVO {
    this.takeTable()
    this.needChooseHole = 0
    this.#seat(seatPeople(this))
    return this.#beginFreely()
  }
  /** After `initGame`: the cue ball alone. */
  initEdit(): RndVO {
    this.putBall(0, [42, 50, this.radius], false)
    return this.#beginFreely()
  }
  #beginFreely() {
    this.curRound = 0
    this.curState = 0
    this.setPlayer(0)
    return this.begin()
  }

  #clearTable() {
    this.clearBalls()
    this.typeBallLeft = [...this.fullTypes]
    this.curRndVO = null
  }
  /** Who has the turn on a new table, by default with the cue ball in hand. */
  protected begin(more: Partial<RndVO> = {}): RndVO {
    this.newRndVO = {
      legal: 1,
      userId: this.curPlayer.userId,
      placeCue: 1,
      pickUpCue: 0,
      gameEnd: 0,
      winner: null,
      ...more,
    }
    return this.newRndVO
  }
  /** The last ball must go into a pocket that is called before. */
  protected askPocket() {
    if (this.needChooseHole && this.curPlayer.hitBallType === 2) this.newRndVO.chooseHole = 1
  }

  // ---------------------------------------------------------------------------------------------------- shot

  logAimStart() {
    this.roundLog = newRoundLog(this.getRoundSnap(), this.gameEnv.game.getTimer())
    for (const ball of this.balls) if (ball) ball.wallCldTime = 0
    this.#clearMarks()
    const { defBallMark } = this.gameEnv
    for (const n of defBallMark ? this.markedBalls() : []) {
      const ball = this.balls[n]
      if (!onTable(ball)) continue
      const [x, y] = ball.getPos()
      const mark = this.stage.addLargeObj(defBallMark, [x!, y!, this.markHeight], 0)
      mark.setColor([1, 1, 1, 0.75])
      this.ballMarks.push(mark)
    }
  }
  /** Balls under which a mark lies while the player aims. */
  protected markedBalls(): number[] {
    return []
  }
  #clearMarks() {
    for (const mark of this.ballMarks.splice(0)) mark.signAsDead()
  }

  logDragCueEnd(pull: number) {
    if (this.roundLog) this.roundLog.cueDragPos = pull
  }

  logCueShoot(speed: V3, tqr: V3, cuePos: V3 | null = null, gostVO: GostVO | null = null) {
    const time = this.gameEnv.game.getTimer()
    this.cueBall.wallCldTime = 0
    this.shootLogs = [{ log: Log.stroke, time, speed, tqr }]
    this.shootTime = time
    this.newRndVO = {
      legal: 1,
      userId: this.curPlayer.userId,
      placeCue: 0,
      pickUpCue: 0,
      chooseHole: 0,
      gameEnd: 0,
      winner: null,
    }
    this.curRndVO = null
    if (this.roundLog) this.roundLog.shoot = { pos: cuePos, speed, trq: tqr, frame: time, gostVO }
    this.#clearMarks()
  }

  cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    const ball = obj1 as Ball
    const time = this.gameEnv.game.getTimer() - this.shootTime
    if (kind === Log.cushion) this.#touchCushion(ball, time)
    else if (kind === Log.ball) {
      const other = obj2 as Ball
      this.shootLogs.push({
        log: Log.ball,
        ball1: ball.ballIdx,
        ball2: other.ballIdx,
        speed1: ball.getSpeed(),
        speed2: other.getSpeed(),
        time,
      })
    } else if (kind === Log.pocket && !ball.dropped) this.#enterPocket(ball, time)
    else if (kind === Log.floor && !ball.floored) this.#reachFloor(ball, time)
  }

  #touchCushion(ball: Ball, time: number) {
    if (time - ball.wallCldTime > SAME_TOUCH)
      this.shootLogs.push({
        log: Log.cushion,
        ball: ball.ballIdx,
        speed: ball.getSpeed(),
        pos: ball.getPos(),
        time,
      })
    ball.wallCldTime = time
  }

  #enterPocket(ball: Ball, time: number) {
    const speed = ball.getSpeed()
    ball.dropSpeed = speed
    ball.dropped = 1
    this.shootLogs.push({ log: Log.pocket, ball: ball.ballIdx, speed, pos: ball.getPos(), time })
    this.ixo.uiGameUI.ballDroped(ball.ballIdx)
  }

  #reachFloor(ball: Ball, time: number) {
    const { ballIdx } = ball
    const record = { log: Log.floor, ball: ballIdx, time } as const
    this.shootLogs.push(record)
    if (ballIdx === 0) {
      if (!ball.dropped) {
        this.page.tqz.DBOut('Cue on floor without hole drop!')
        this.shootLogs.push({ ...record })
      }
      ball.startPlace()
    } else if (this.comesBack(ballIdx, !!ball.dropped, this.curPlayer.hitBallType)) {
      ball.setSimStop(1)
      ball.startTest()
    } else {
      ball.signAsDead()
      ball.deadOut = 1
      if (!ball.dropped) this.ixo.uiGameUI.ballDroped(ballIdx)
    }
    ball.dropped = ball.floored = 1
  }
  /**
   * Is an object ball held for the table again? `potted`: through a pocket, not over a cushion. `type`: what the
   * shooter played at.
   */
  protected comesBack(_ball: number, _potted: boolean, _type: HitType): boolean {
    return false
  }

  abstract logSimStoped(): void

  giveUpTurn() {
    this.shootLogs = []
    this.switchPlayer()
    this.shootTime = 0
    this.begin({ legal: 0 })
    this.curRndVO = null
  }

  setTgtHole(pocket: number) {
    this.tgtHole = pocket
  }

  abstract isLegalHitBall(type: HitType, ball: number): 0 | 1
  abstract isLegalDropBall(type: HitType, ball: number): 0 | 1
  abstract getTgtBalls(type: HitType): number[]
  abstract getTgtHitBalls(type: HitType): number[]
  abstract getTgtDropBalls(type: HitType): number[]

  // ------------------------------------------------------------------------------------------- state of a round

  getRoundState(): RoundStateVO {
    this.curRndVO ??= this.readRound()
    return this.curRndVO
  }
  protected readRound(): RoundStateVO {
    const { placeCue, pickUpCue, chooseHole, userId } = this.newRndVO
    return {
      balls: settleBalls(this.balls),
      placeCue,
      chooseHole,
      pickUpCue,
      userId,
      hitBallType: this.players.map(player => player.hitBallType),
      lgcState: this.curState,
    }
  }

  getRoundSnap(): RoundSnap {
    return {
      balls: settleBalls(this.balls),
      coins: [],
      hitBallType: this.players.map(player => player.hitBallType),
      lgcState: this.curState,
      userId: this.curPlayer.userId,
      playerBages: this.page.tqz.System.cloneObject(this.playerBages),
    }
  }

  chkRoundState(state: RoundStateVO): 0 | 1 {
    const own = this.getRoundState()
    const difference = faultOfRound(state) || differenceOf(own, state)
    if (!difference) {
      own.userId = this.curPlayer.userId
      return 1
    }
    this.page.tqz.trap(`The table is not the other player's: ${difference}`)
    this.page.tqz.DBOut('Data out of sync!!!!')
    return 0
  }
}
