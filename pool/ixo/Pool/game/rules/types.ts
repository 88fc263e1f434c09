import type { Placed, Quat, Stage, V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import type { CoinItem } from '#pool/data/dlc/coinLayout.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { TurnState } from '../ai/moves.ts'
import type { Ixo, ModulePart } from '../ixo.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import type { ContactKind, CushionLog, Log, ShotLog } from './log.ts'
import type { MatchHooks } from './matchHooks.ts'
import type { ShotHooks } from './shotHooks.ts'
import type { LayoutVO, LogicListener } from './stage.ts'

export type { ContactKind, FloorLog, PocketLog, ShotLog } from './log.ts'
export type * from './stage.ts'

// ------------------------------------------------------------------------------------------------- balls

interface BallMarks {
  ball: 1
  /** 0 is the cue ball. */
  ballIdx: number
  /** Steps from the stroke to its last touch of a cushion. */
  wallCldTime: number
  /** It is in a pocket, or off the table. */
  dropped?: 0 | 1
  /** It has reached the floor. */
  floored?: 0 | 1
  /** Its object is gone for good. */
  deadOut?: 0 | 1
  /** How fast it went into its pocket. */
  dropSpeed?: number
}

export interface Ball extends Placed, BallMarks {
  /** Its place in the last round state. */
  simVO?: BallVO
}
/** Stands for a ball that was off the table when the round began. */
export interface GoneBall extends BallMarks {
  dropped: 1
  deadOut: 1
  getPos?: undefined
  simVO?: undefined
}
export type BallSlot = Ball | GoneBall | null | undefined

export interface Coin extends Placed {
  /** 0 once a ball has taken it. */
  coin?: 0 | 1
  isBomb?: number
  coinIdx: number
  wallCldTime: number
  deadOut?: 0 | 1
}

/** Type of the balls that a player plays at: -1 any, 0 the low group, 1 the high group, 2 the last ball. */
export type HitType = number

// ------------------------------------------------------------------------------------------------ players

/** A person or the computer at the table. */
export interface Player {
  readonly userId: string
  readonly userName: string
  readonly user?: UserVO
  hitBallType: HitType
  /** The player who holds this device. */
  isLocalPlayer: 0 | 1
  /** Large mark on the cloth while he shoots. */
  markObj?: Placed | null
  setBallType(type: HitType): void

  /** The computer has these. */
  isAI?: 0 | 1
  isBot?: 0 | 1
  /** 1: no sound announces his turn. */
  network?: 0 | 1
  /** The state of its turn asks for a place of the cue ball, or for a stroke, and gets moves to carry out. */
  OnAIPlaceCue?(state: TurnState): void
  OnAIAimCue?(state: TurnState): void
  /** Pocket that it calls for its next stroke. */
  tgtHole?: number
}

/** What rules need of a user record. */
export interface UserVO {
  userId: string
  userName: string
  /** Code of his mark on the cloth. */
  tabDecal?: string
}

// ------------------------------------------------------------------------------------------------ the shot

/** The first contact as the aim line predicted it (the ghost ball). */
export interface GostVO {
  /** 0: a cushion comes first. */
  ball: number
  pos: V3
  dit: V3
  ballDit: V3
  nm: V3
}

/** What a shot, a turn given up or a new table has led to. */
export interface RndVO {
  /** 0 after a foul that showed a text, and after a turn given up. */
  legal: 0 | 1
  /** Who shoots next. */
  userId: string
  /** He has the cue ball in hand. */
  placeCue: 0 | 1
  /** The cue ball is off the table; it first comes to a random free spot. */
  pickUpCue: 0 | 1
  /** He must call a pocket. */
  chooseHole?: 0 | 1
  gameEnd: 0 | 1
  /** Games for one: the player has won. */
  gameWin?: 0 | 1
  winner: string | null
  /** The cue ball must be placed at or below this x. */
  tabMaxX?: number
  /** The line of the head string shows while he places it. */
  showLine?: 1

  /** Points of the shot and what they came from; for display only. */
  shotScore?: number
  /** Pots that count. */
  dropBallNum?: number
  ballScore?: number
  coinNum?: number
  coinScore?: number
  multiBall?: number
  multiBallScore?: number
  idrtScore?: number
  passScore?: number
  speedBallScore?: number
  stopBallScore?: number
  justBallScore?: number
  comboScore?: number
  foulScore?: number
  /** Contests: golden balls potted. */
  goldBallNum?: number
  goldBallScore?: number

  /** Coin tables: a bomb went off; a pocket shield has acted. */
  gotBomb?: 0 | 1
  useShield?: 1
  /** Their score once the table is cleared, and before that shot. */
  score?: number
  oldScore?: number
  /** A scoring shot of the computer. */
  aiScore?: number
  /** Snooker: the break has reached that many points with this shot. */
  curCueScore50?: 0 | 1
  curCueScore100?: 0 | 1
  curCueScore147?: 0 | 1
}

/** Statistics of a turn. */
export interface RoundLog {
  initState: RoundSnap
  startFrame: number
  goodRound: 0 | 1
  wallHitNum: number
  ballCldNum: number
  ballDropNum: number
  legalBallDropNum: number
  badBallDropNum: number
  ballDrops: BallDrop[]
  /** How far the cue was drawn back. */
  cueDragPos: number
  speedBall: number
  stopBall: number
  justBall: number
  wallPot: 0 | 1
  passPot: 0 | 1
  oneShotMoreBalls: number
  jumpShoot: number
  jumpPot: number
  combo: number
  runtime: number
  shoot?: { pos: V3 | null; speed: V3; trq: V3; frame: number; gostVO: GostVO | null }
  wallHit_1st?: CushionLog
  hitBall_1st?: { ball: number; pos?: number[]; speed: number; time: number }
  coinNum?: number
  /** A cushion came before any ball. */
  idrtShoot?: 1
}
interface BallDrop {
  ball: number
  time: number
  pos: number[]
  legal: 0 | 1
  pocket: number
}

/** Counters of one player; a logic has those that its game knows. */
export interface Bages {
  /** Pots of the running visit, and of the longest one. */
  curCombo: number
  maxCombo: number
  curCoin: number
  allCoins: number
  oneShootWin: number
  powerBall: number
  passPot: number
  wallPot: number
  oneShotMoreBalls: number
  break2Win: number
  maxCueScore: number
  newRecord: number
  goldBall: number
  lostBallRight: number
  justBall: number
  stopBall: number
  allLegal: number
  winSolo8Ball?: number
  winSolo9Ball?: number
  shortCut?: number
  byOrder?: number
  oneShootWinSnk?: number
  winSoloSnk?: number
  maxBlack?: number
  quickScore?: number
  quickTime?: number
  maxGold?: number
  winPrix?: string
  pveStar3?: number
  pveARStar?: number
  pvePerfect?: number
}

// ------------------------------------------------------------------------------------------------- rounds

export interface BallVO {
  idx: number
  pos: number[]
  rot: number[]
  /** Contests: it brings a bonus in the coming shot. */
  goldBall?: 1
}

export type CoinVO = BallVO & Pick<CoinItem, 'bomb' | 'block' | 'mover' | 'hover'>

/** The table as a turn begins. */
export interface RoundSnap {
  balls: BallVO[]
  coins: CoinVO[]
  score?: number
  hitBallType: HitType[]
  lgcState: number
  userId: string
  playerBages: Bages[]
}

/** The table and the rules between two rounds: sent, stored, compared and laid out again. */
export interface RoundStateVO {
  balls: BallVO[]
  placeCue: 0 | 1
  pickUpCue: 0 | 1
  chooseHole?: 0 | 1
  userId: string
  /** Of player 0 and player 1. */
  hitBallType: HitType[]
  lgcState: number
  playerBages?: Bages[]
  /** Of coin tables. */
  coins?: CoinVO[]
  score?: number
  /** Of contests: the table in play, from 0. */
  curTabSet?: number
}

/** Round 0 is racked from a seed, later ones come from their state. */
export interface RoundEntry {
  round: number
  initState: { seed: number | string } | RoundStateVO
}

// ------------------------------------------------------------------------------------------- the interface

/**
 * The rules of the running game. A game goes: `initGame`, `initRound`; then for each turn `logAimStart`, the stroke
 * with `logCueShoot`, what happens with `cldLog`, and the judgement with `logSimStoped`, after which `newRndVO` says
 * how it goes on. Or `giveUpTurn` ends the turn.
 */
export interface RuleLogic extends ModulePart, MatchHooks, ShotHooks {
  readonly ixo: Ixo
  readonly page: Page
  readonly appEnv: AppEnv
  readonly gameEnv: GameEnv
  readonly stage: Stage

  /** Distance of neighbouring balls in a rack. */
  readonly ballSize: number
  readonly ballRadius: number
  /** The cue strikes without a pause. */
  readonly fastShoot?: 1

  readonly balls: BallSlot[]
  readonly coins: (Coin | null | undefined)[]
  readonly cueBall: Ball
  readonly players: Player[]
  curPlayer: Player
  waitPlayer: Player
  /** -1 before the first game. */
  curPlayerIdx: number
  /** The type of the player who shoots. */
  curHitType: HitType
  /** Low group, high group, last ball. */
  typeBallLeft: number[]

  curState: number
  /** 1 until the opening break has been judged. */
  breakShot: 0 | 1
  /** -1 before the first round. */
  curRound: number
  needChooseHole: 0 | 1
  /** Called for the coming shot, -1 for none. */
  tgtHole: number
  curCombo: number
  maxCombo: number
  /** Score of games that count one. */
  curScore?: number

  newRndVO: RndVO
  readonly shootLogs: ShotLog[]
  roundLog: RoundLog | null
  playerBages: Bages[]
  listener: LogicListener | null

  readonly log_cldBvW: typeof Log.cushion
  readonly log_cldBvB: typeof Log.ball
  readonly log_cldBvH: typeof Log.pocket
  readonly log_cldBvF: typeof Log.floor
  readonly log_cldBvC: typeof Log.coin
  readonly log_cldBvS: typeof Log.shield

  /** `isReset`: not 0 when the same screen starts again; `resetGame` has run before. */
  initGame(isReset?: number): void
  resetGame?(): void
  /** `restore`: a game for one lays out round 0 from its state too. */
  initRound(round: RoundEntry, restore?: boolean): RndVO
  initRound0(round: RoundEntry): void
  /** Why a state that came from elsewhere cannot be laid out; "" when it can. */
  stateError(state: unknown): string
  /** Lays the table out anew from a state. */
  initRoundX(state: RoundStateVO): void
  /** Next number of the round's generator, from 0 up to 1; the same on every client. */
  random(): number
  clearBalls(): void
  /** Mirrors a point in the line that ball centres reach at a cushion, 0 to 3. */
  reflectPos(pos: V3, cushion: number): V3

  logAimStart(): void
  logDragCueEnd(pull: number): void
  logCueShoot(speed: V3, tqr: V3, cuePos?: V3 | null, gostVO?: GostVO | null): void
  cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null): void
  logSimStoped(): void
  /** After each judgement: all balls rest exactly where the round state has them, so every device goes on alike. */
  settleTable(): void
  giveUpTurn(): void
  setTgtHole(pocket: number): void

  /** May the cue ball touch it first? */
  isLegalHitBall(type: HitType, ball: number): 0 | 1
  /** Does a pot of it count? */
  isLegalDropBall(type: HitType, ball: number): 0 | 1
  /** Ball numbers; those off the table may be among them. Empty for an unknown type. */
  getTgtBalls(type: HitType): number[]
  getTgtHitBalls(type: HitType): number[]
  getTgtDropBalls(type: HitType): number[]

  /** The same record until the next shot. */
  getRoundState(): RoundStateVO
  getRoundSnap(): RoundSnap
  /** 1 when the state is this table's own, to the last bit. */
  chkRoundState(state: RoundStateVO): 0 | 1

  setPlayer(index: number): void
  switchPlayer(): void
  /** The sound of a new turn, once. */
  commitSwitch(): void

  /** For lessons and editors. */
  initDemo(): RndVO
  initEdit(): RndVO
  addEditBall(ball: number, x: number, y: number, rot?: Quat | null): BallSlot
  delEditBall(ball: number): void
  addEditCoin(coin: number, x: number, y: number, rot?: Quat | null): Coin
  delEditCoin(coin: number): void
  saveStateToVO(vo: LayoutVO): void
  loadStateFmVO(vo: LayoutVO): void
}

/** Still on the cloth, or about to be placed there. */
export const onTable = (ball: BallSlot): ball is Ball => !!ball && !ball.dropped && !ball.deadOut
