import type { Placed, V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import { BallSet } from './balls.ts'
import { ContactRecorder } from './contacts.ts'
import { Log } from './log.ts'
import { LogicBase } from './logicBase.ts'
import { seatPeople, seatPlayers } from './players.ts'
import { differenceOf, settleBalls } from './poses.ts'
import { newBages, newRoundLog } from './records.ts'
import { roundStateError } from './roundCheck.ts'
import { TargetMarks } from './targetMarks.ts'
import type {
  Bages,
  ContactKind,
  GostVO,
  HitType,
  LogicListener,
  Player,
  RndVO,
  RoundEntry,
  RoundLog,
  RoundSnap,
  RoundStateVO,
  RuleLogic,
  ShotLog,
  StageRule,
} from './types.ts'

/** Scene sounds, played at full volume. */
const FOUL_SOUND = 6
const TURN_SOUND = 7

/**
 * What the rules of all games have in common: balls on the table, players and their turns, the log of a shot, and the
 * state of a round. A game says how it racks its balls and how it judges a shot.
 */
export abstract class Logic extends LogicBase implements RuleLogic {
  abstract readonly name: string
  /** Number of balls in the low group, in the high group, and of last balls. */
  protected abstract readonly fullTypes: readonly number[]
  /** Type to which an object ball belongs. */
  protected abstract typeOf(ball: number): HitType

  protected readonly ballSet: BallSet = new BallSet(this)
  readonly #recorder: ContactRecorder = new ContactRecorder(this)
  readonly #marks: TargetMarks = new TargetMarks(this)

  /** Height of the marks under the balls to play at. */
  protected readonly markHeight: number = 0.05
  /** Where the cue ball may lie for the first shot. */
  protected readonly breakPlace: Partial<RndVO> = { tabMaxX: 42 }

  players: Player[] = []
  curPlayer!: Player
  waitPlayer!: Player
  curPlayerIdx = -1
  curHitType: HitType = -1
  curCombo = 0

  newRndVO!: RndVO
  playerBages: Bages[] = [newBages(), newBages()]
  listener: LogicListener | null = null

  /** True once a foul has been announced in this shot. */
  protected foulMarked = false
  /** True while the sound of the new turn is still to be played. */
  protected playerSwitched = false

  /** Number of balls in play, by their type. */
  typeBallLeft: number[] = []
  curState = -1
  breakShot: 0 | 1 = 0
  curRound = -1
  needChooseHole: 0 | 1 = 0
  tgtHole = -1
  maxCombo = 0

  curRndVO: RoundStateVO | null = null
  shootLogs: ShotLog[] = []
  /** Value of the game's timer at the stroke. */
  shootTime = 0
  roundLog: RoundLog | null = null

  // --------------------------------------------------------------------------------------------------- turns

  setPlayer(index: number) {
    this.curPlayerIdx = index ? 1 : 0
    this.curPlayer = this.players[this.curPlayerIdx]
    this.waitPlayer = this.players[1 - this.curPlayerIdx]
    this.curHitType = this.curPlayer.hitBallType
    this.showMarks()
  }

  switchPlayer() {
    const leaving = this.playerBages[this.curPlayerIdx]
    if (leaving) leaving.lostBallRight = 1
    this.curCombo = 0
    for (const bages of this.playerBages) bages.curCombo = 0
    this.setPlayer(1 - this.curPlayerIdx)
    if (!this.curPlayer.network) this.playerSwitched = true
  }

  /** Shows the shooter's mark on the cloth, in place of the other player's. */
  protected showMarks() {
    const old = this.waitPlayer?.markObj
    if (old?.getDisplay()) old.fadeOut()
    this.curPlayer.markObj?.fadeIn()
  }

  commitSwitch() {
    if (this.playerSwitched) this.gameEnv.game.playAudio(TURN_SOUND, 256)
    this.playerSwitched = false
  }

  /** Only the first foul of a shot is announced. */
  markFoul(text: string) {
    if (this.foulMarked) return
    this.foulMarked = true
    this.gameEnv.game.playAudio(FOUL_SOUND, 256)
    this.ixo.uiGameUI.showInfo(text)
    this.newRndVO.legal = 0
    this.playerBages[this.curPlayerIdx].allLegal = 0
    if (this.curPlayerIdx) this.listener?.OnAIFoul?.()
    else this.listener?.OnUserFoul?.()
  }

  // ------------------------------------------------------------------------------------------ game and round

  initGame() {
    this.needChooseHole = this.ixo.needChooseHole ? 1 : 0
    this.curCombo = this.maxCombo = 0
    this.playerBages = this.newBages()
    this.#seat(this.seatPlayers())
    ;[this.curPlayer, this.waitPlayer] = this.players
    this.curPlayerIdx = 0
    this.curRound = -1
  }
  /** Makes the players of this game. */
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
    this.#countOnFrom(entry)
    if (entry.round) this.initRoundX(entry.initState as RoundStateVO)
    else this.initRound0(entry)
    this.curRound = entry.round || 0
    return this.newRndVO
  }
  /** The badges' counters begin as they stood then: the match may have been left since, or the round is watched again. */
  #countOnFrom({ round, initState }: RoundEntry) {
    const { playerBages: before } = initState as Partial<RoundStateVO>
    // Earlier versions have stored them only in 8-ball.
    if (round && !before) return
    this.playerBages = this.newBages().map((bages, seat) => ({ ...bages, ...before?.[seat] }))
  }

  initRound0(entry: RoundEntry) {
    this.#clearTable()
    const rule = this.listener?.rule
    const spots = rule?.balls ?? rule?.initBalls
    if (rule && spots) {
      const { tqz } = this.page
      this.randObj = new tqz.TQZRandom(rule.seed ?? Math.floor(tqz.random() * 32768))
      this.ballSet.layStage(spots)
      this.#fillSlots()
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
    this.begin({ ...this.breakPlace, pickUpCue: this.cueBall.getPos()[2] < 0 ? 1 : 0 })
  }
  /** Lays out the opening rack. The order of the random draws is fixed, so that all clients get the same rack. */
  protected abstract rack(random: TQZRandom): void
  /** Sets the state in which a stage with balls of its own begins. */
  protected abstract beginStage(rule: StageRule): void

  /** Lays the table out from a state. An invalid one is reported, and changes nothing. */
  initRoundX(state: RoundStateVO) {
    const { players } = this
    const fault = this.stateError(state)
    if (fault) {
      this.page.tqz.trap(`The round cannot be laid out: ${fault}`)
      return
    }
    this.#clearTable()
    for (const { idx, pos, rot } of state.balls) this.ballSet.putBall(idx, pos).setSimPoseState(pos, rot)
    this.#fillSlots()
    if (state.pickUpCue) this.cueBall.startPlace()
    this.curState = state.lgcState
    players.forEach((player, i) => {
      player.setBallType(state.hitBallType[i])
    })
    this.setPlayer(state.userId === players[0].userId ? 0 : 1)
    this.breakShot = 0
    this.begin({ placeCue: state.placeCue ? 1 : 0, pickUpCue: state.pickUpCue ? 1 : 0 })
    this.askPocket()
  }

  /** Says why a round state from outside cannot be used; "" when it can. */
  stateError(state: unknown) {
    return roundStateError(state, this.ballNum)
  }

  /** Seats two people at an empty table, for lessons. */
  initDemo(): RndVO {
    this.needChooseHole = 0
    this.#seat(seatPeople(this))
    return this.beginFreely()
  }
  /** Puts down the cue ball alone, for editors. Called after `initGame`. */
  initEdit(): RndVO {
    this.ballSet.putBall(0, [42, 50, this.ballRadius], false)
    return this.beginFreely()
  }
  protected beginFreely() {
    this.curRound = 0
    this.curState = 0
    this.setPlayer(0)
    return this.begin()
  }

  #fillSlots() {
    for (const n of this.ballSet.fillSlots()) this.typeBallLeft[this.typeOf(n)]--
  }
  #clearTable() {
    this.clearBalls()
    this.typeBallLeft = [...this.fullTypes]
    this.curRndVO = null
  }
  /** Says who has the turn on a new table, by default with the cue ball in hand. */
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
  /** Demands a pocket from a player whose last ball must go into a called one. */
  protected askPocket() {
    if (this.needChooseHole && this.curPlayer.hitBallType === 2) this.newRndVO.chooseHole = 1
  }

  // ---------------------------------------------------------------------------------------------------- shot

  logAimStart() {
    this.roundLog = newRoundLog(this.getRoundSnap(), this.gameEnv.game.getTimer())
    this.forgetCushions()
    this.#marks.show(this.markedBalls(), this.markHeight)
  }
  protected forgetCushions() {
    for (const ball of this.balls) if (ball) ball.wallCldTime = 0
  }
  /** Balls under which a mark lies while the player aims. */
  protected markedBalls(): number[] {
    return []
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
    this.#marks.clear()
  }

  cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    this.#recorder.add(kind, obj1, obj2)
  }
  /**
   * Whether an object ball that has left the table is put back. `potted`: it went through a pocket, not over a cushion.
   * `type`: what the shooter played at.
   */
  comesBack(_ball: number, _potted: boolean, _type: HitType): boolean {
    return false
  }

  abstract logSimStoped(): void

  giveUpTurn() {
    this.shootLogs = []
    this.switchPlayer()
    this.shootTime = 0
    // The stroke for which a pocket was called is not played, so the call must not bind the other player.
    this.tgtHole = -1
    this.begin({ legal: 0 })
    this.askPocket()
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

  settleTable() {
    this.getRoundState()
  }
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
      playerBages: this.page.tqz.System.cloneObject(this.playerBages),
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
    const difference = this.stateError(state) || differenceOf(own, state)
    if (!difference) {
      own.userId = this.curPlayer.userId
      return 1
    }
    this.page.tqz.trap(`The table is not the other player's: ${difference}`)
    this.page.tqz.DBOut('Data out of sync!!!!')
    return 0
  }
}
