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
  /** Number of the ball; 0 is the cue ball. */
  ballIdx: number
  /** Physics steps from the stroke to the ball's last contact with a cushion. */
  wallCldTime: number
  /** 1 once the ball is in a pocket or off the table. */
  dropped?: 0 | 1
  /** 1 once the ball has reached the floor. */
  floored?: 0 | 1
  /** 1 once the ball's object has been removed. */
  deadOut?: 0 | 1
  /** Speed at which the ball went into its pocket. */
  dropSpeed?: number
}

export interface Ball extends Placed, BallMarks {
  /** The ball's pose in the last round state. */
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
  /** 0 once a ball has taken the coin. */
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
  /** 1 for the player at this device. */
  isLocalPlayer: 0 | 1
  /** Large mark that lies on the cloth while this player shoots. */
  markObj?: Placed | null
  setBallType(type: HitType): void

  /** 1 for the computer. */
  isAI?: 0 | 1
  isBot?: 0 | 1
  /** 1 for a player whose turn no sound announces. */
  network?: 0 | 1
  /** For the computer: `state` asks for a place of the cue ball, and gets moves to carry out. */
  OnAIPlaceCue?(state: TurnState): void
  OnAIAimCue?(state: TurnState): void
  /** The pocket that the computer calls for its next stroke. */
  tgtHole?: number
}

/** What rules need of a user record. */
export interface UserVO {
  userId: string
  userName: string
  /** Code of the player's mark on the cloth. */
  tabDecal?: string
}

// ------------------------------------------------------------------------------------------------ the shot

/** The first contact as the aim line predicted it (the ghost ball). */
export interface GostVO {
  /** The ball that is hit first; 0 when a cushion comes before it. */
  ball: number
  pos: V3
  dit: V3
  ballDit: V3
  nm: V3
}

/** What follows from a shot, from a turn given up, or from a new table. */
export interface RndVO {
  /** 0 after a foul that showed a text, and after a turn given up. */
  legal: 0 | 1
  /** User id of the player who shoots next. */
  userId: string
  /** 1 when the next player has the cue ball in hand. */
  placeCue: 0 | 1
  /** 1 when the cue ball is off the table: it is first put on a random free spot. */
  pickUpCue: 0 | 1
  /** 1 when the next player must call a pocket. */
  chooseHole?: 0 | 1
  gameEnd: 0 | 1
  /** In games for one player: 1 when he has won. */
  gameWin?: 0 | 1
  winner: string | null
  /** The cue ball must be placed at or below this x. */
  tabMaxX?: number
  /** 1 to show the head string while the player places the cue ball. */
  showLine?: 1

  /** Points of the shot. This field and those that follow are only for display. */
  shotScore?: number
  /** Number of pots that count. */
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
  /** In contests: the number of golden balls that were potted. */
  goldBallNum?: number
  goldBallScore?: number

  /** In coin tables: 1 when a bomb went off. */
  gotBomb?: 0 | 1
  useShield?: 1
  /** In coin tables: the score once the table is cleared. `oldScore` is the score before that shot. */
  score?: number
  oldScore?: number
  /** In matches: 1 for a scoring shot of the computer. */
  aiScore?: number
  /** In snooker: 1 when the break has reached 50 points with this shot. */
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
  /** Length of the pull. */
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
  /** 1 when the cue ball met a cushion before any ball. */
  idrtShoot?: 1
}
interface BallDrop {
  ball: number
  time: number
  pos: number[]
  legal: 0 | 1
  pocket: number
}

/** A player's counters. Each game has those that it needs. */
export interface Bages {
  /** Number of pots in the running visit to the table. `maxCombo` is that of the longest visit. */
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
  /** In contests: the ball brings a bonus in the coming shot. */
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

/** The state between two rounds, which is sent, stored, compared, and laid out again. */
export interface RoundStateVO {
  balls: BallVO[]
  placeCue: 0 | 1
  pickUpCue: 0 | 1
  chooseHole?: 0 | 1
  userId: string
  /** The types of player 0 and player 1. */
  hitBallType: HitType[]
  lgcState: number
  playerBages?: Bages[]
  /** Only in coin tables. */
  coins?: CoinVO[]
  score?: number
  /** In contests: the table in play, from 0. */
  curTabSet?: number
}

/** The start of a round. Round 0 is racked from a seed, later ones are laid out from a state. */
export interface RoundEntry {
  round: number
  initState: { seed: number | string } | RoundStateVO
}

// ------------------------------------------------------------------------------------------- the interface

/**
 * The rules of the running game. They begin with `initGame` and `initRound`. In each turn follow `logAimStart`,
 * `logCueShoot` for the stroke, `cldLog` for each collision, and `logSimStoped` for the judgement, after which
 * `newRndVO` says how the game goes on. `giveUpTurn` ends a turn without a stroke.
 */
export interface RuleLogic extends ModulePart, MatchHooks, ShotHooks {
  readonly ixo: Ixo
  readonly page: Page
  readonly appEnv: AppEnv
  readonly gameEnv: GameEnv
  readonly stage: Stage

  /** Distance between the centres of neighbouring balls in a rack. */
  readonly ballSize: number
  readonly ballRadius: number
  /** 1 when the cue strikes after only a short pause. */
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
  /** Number of balls left in the low group, in the high group, and of last balls. */
  typeBallLeft: number[]

  curState: number
  /** 1 until the opening break has been judged. */
  breakShot: 0 | 1
  /** -1 before the first round. */
  curRound: number
  needChooseHole: 0 | 1
  /** The pocket that was called for the coming shot; -1 for none. */
  tgtHole: number
  curCombo: number
  maxCombo: number
  /** The score, in games that count one. */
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

  /** `isReset` is not 0 when the same screen starts again. `resetGame` has been called before. */
  initGame(isReset?: number): void
  resetGame?(): void
  /** With `restore`, a game for one player lays out even round 0 from its state. */
  initRound(round: RoundEntry, restore?: boolean): RndVO
  initRound0(round: RoundEntry): void
  /** Says why a state from outside cannot be laid out; "" when it can. */
  stateError(state: unknown): string
  /** Lays the table out anew from a state. */
  initRoundX(state: RoundStateVO): void
  /** Next number of the round's generator, from 0 up to 1; the same on every client. */
  random(): number
  clearBalls(): void
  /** Mirrors a point in the line that the balls' centres reach at a cushion, which is 0 to 3. */
  reflectPos(pos: V3, cushion: number): V3

  logAimStart(): void
  logDragCueEnd(pull: number): void
  logCueShoot(speed: V3, tqr: V3, cuePos?: V3 | null, gostVO?: GostVO | null): void
  cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null): void
  logSimStoped(): void
  /** Called after each judgement: puts all balls exactly where the round state has them, on every device. */
  settleTable(): void
  giveUpTurn(): void
  setTgtHole(pocket: number): void

  /** Whether the cue ball may hit this ball first. */
  isLegalHitBall(type: HitType, ball: number): 0 | 1
  /** Whether a pot of this ball counts. */
  isLegalDropBall(type: HitType, ball: number): 0 | 1
  /** Numbers of the balls to play at. Balls off the table may be among them. Empty for an unknown type. */
  getTgtBalls(type: HitType): number[]
  getTgtHitBalls(type: HitType): number[]
  getTgtDropBalls(type: HitType): number[]

  /** The state of the table, which is the same record until the next shot. */
  getRoundState(): RoundStateVO
  getRoundSnap(): RoundSnap
  /** 1 when the state equals that of this table, to the last bit. */
  chkRoundState(state: RoundStateVO): 0 | 1

  setPlayer(index: number): void
  switchPlayer(): void
  /** Plays the sound of a new turn, once. */
  commitSwitch(): void

  /** Seats two people at an empty table, for lessons. */
  initDemo(): RndVO
  initEdit(): RndVO
  addEditBall(ball: number, x: number, y: number, rot?: Quat | null): BallSlot
  delEditBall(ball: number): void
  addEditCoin(coin: number, x: number, y: number, rot?: Quat | null): Coin
  delEditCoin(coin: number): void
  saveStateToVO(vo: LayoutVO): void
  loadStateFmVO(vo: LayoutVO): void
}

/** True for a ball that is still on the cloth, or is about to be placed there. */
export const onTable = (ball: BallSlot): ball is Ball => !!ball && !ball.dropped && !ball.deadOut
