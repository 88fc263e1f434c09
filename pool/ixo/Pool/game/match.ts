import type { FileRecord } from '#host/services/types.ts'
import type { Callback } from '#host/types.ts'
import type { dataViewHub, Events } from '#pool/data/hub/data_viewhub.ts'
import type { BotMatch } from './ai/moves.ts'
import type { AimRule } from './aimRule.ts'
import type { MoveVO, PlayedMove } from './moves.ts'
import type { RoundStateVO } from './rules/types.ts'

/** One round of a match. */
export interface MatchRound {
  round?: number
  /** User id of the player who shoots. */
  user: string
  /** The moves of a finished round; missing before. */
  moves?: readonly object[]
  /** 1 once the round's end has been acknowledged: in a live match by the opponent, else by the server. */
  isSynced?: 0 | 1
  /** The moves that are known so far. */
  curMoves?: readonly PlayedMove[]
  initState?: RoundStateVO | { seed: number | string }
}
/** Server reply; `code` is 0 when all went well. */
export interface MatchReply {
  code: number
  info?: string
  /** Number of the round that is open now. */
  round?: number
}
/** End of a round, as the shooter sends it. */
export interface RoundEndVO {
  nextState: RoundStateVO & { cheated?: 1 }
  nextUser: string
  gameEnd: 0 | 1
  winner: string | null
  score?: number
}
export interface RoundReply {
  code: number
  info?: string
  /** Place in a prize contest, in the whole world. `rank_loc` is the place in the player's region. */
  rank?: number
  rank_loc?: number
}
export interface GameEnd {
  winner: string | null
}

export interface VoiceClip {
  userId: string
  /** Path on the sound server, without ".wav". */
  fileURL: string
  /** Seconds. */
  time: number
}

export interface MatchTopics {
  /** `idx` is the seat. */
  User: Events<'Online' | 'Offline', { userId: string; idx: 0 | 1 }>
  /**
   * "GameMove": a move was added to the round. "GameMoveFX": one to show at once, ahead of the round's list.
   * "RoundRestart": the shooter begins his turn anew. "Gone": the server does not have the match any more.
   */
  Game: Events<'GameMove' | 'NewRound' | 'RoundACK' | 'RoundRestart', object> & {
    GameMoveFX: PlayedMove
    RoundRefused: MatchReply
    Gone: MatchReply
  }
  Voice: Events<'SendDone' | 'SendError'> & { GotVoice: VoiceClip }
  GameEnd: { ForceEnd: GameEnd }
  /** `textId` is the index of a stock phrase, or below 0 for `text`. */
  GameChat: { Chat: { userId: string; textId: number; text: string } }
}

export interface GameInfo {
  /** User ids by seat. */
  users: readonly string[]
  /** 1 for a live match, in which both players are at the table at the same time. */
  fastGame?: 0 | 1
  dpaGame?: 0 | 1
  dpaGameTag?: string
  chip?: number | string
  curChipNum?: number | string
  curGemNum: number
  /** How often each player has used the master view, by seat. */
  useMasterNum: number[]
  useMasterRound: number[]
  /** When the match ended, ms since 1970; 0 or missing before. */
  endTime?: number
  winner?: string | null
  rule?: AimRule & { mode?: string; freeMaster?: number; roundNum?: number; roundSeed?: number }
}

/** An online match, as its game uses it. If this device plays the computer's seat, it has the members of `BotMatch`. */
export interface Match extends Partial<BotMatch>, Pick<dataViewHub<MatchTopics>, 'topics' | 'addHubView'> {
  readonly gameId: string
  readonly ixoCodeName: string
  readonly gameInfo: GameInfo | null
  readonly rounds: readonly (MatchRound | null | undefined)[]
  readonly curRound: number
  readonly curRoundInfo: MatchRound
  /** When the current round began, ms since 1970. */
  readonly roundStartTime: number
  /** 1 for each player who is connected, by seat. */
  readonly onlineFlag: readonly (0 | 1)[]
  readonly isSyncGame: 0 | 1
  readonly isHostUser: 0 | 1
  readonly isBotGame: 0 | 1
  /** The bot aims a little worse. */
  readonly isDizzyBot?: 0 | 1
  /** 1 when the match has ended early, in the current round. */
  readonly isGameForceEnd: 0 | 1
  readonly isCurUserOnline: 0 | 1
  /** True while this device has no connection to the match. */
  readonly isCut: boolean
  readonly oppoentUserId?: string | null
  /** The last round whose end both sides have; -1 for none. */
  readonly lastAckRound: number
  dpaRank?: number

  enterGame<T extends object>(func: Callback<T, [reply: MatchReply]>, obj: T): void
  NT_GetRounds<T extends object>(
    start: number,
    count: number,
    func: Callback<T, [reply: MatchReply]>,
    obj: T,
  ): void
  /** Returns -1 when there is no such round. */
  enterRound(round: number): unknown
  nextRound(): void
  /** 1: both sides have the end of the current round. -1: there is no current round. */
  isRoundSynced(): -1 | 0 | 1
  NT_RoundACK(round: number): void
  /** Asks the server how the match stands. */
  resync(): void
  /** Marks the match as over, after its last shot or early. */
  markEnded(winner: string | null): void
  /** Whether such a move was made in the current round, even before the page was reloaded. */
  holdsMove(op: string): boolean
  /** The other player's next move, as soon as its time has come. */
  getNextMove(): PlayedMove | null | undefined
  /** Sends a move. `noMerge`: it is never thinned out. The server counts the gems itself. */
  NT_SubmitMove(move: MoveVO, gem: 0, noMerge?: 0 | 1): void
  NT_EndRound<T extends object>(
    end: RoundEndVO,
    func?: Callback<T, [reply: RoundReply]> | null,
    obj?: T,
  ): void
  NT_EndRoundBOT(end: RoundEndVO): void
  NT_GameChat(textId: number, text: string): void
  NT_SendVoice(file: FileRecord, seconds: number): void
  NT_AboutKickWin(): void
  NT_ForceEnd<T extends object>(
    reason: 'SURRENDER' | 'KICKTIMEOUT',
    func?: Callback<T, [event: string, reply: MatchReply]> | null,
    obj?: T,
  ): void
  ixoClose?(): void
}

/** True while both players are at the table: clocks run, and nothing can be paused. */
export const isRunningLive = (match: Match | null) => !!match?.gameInfo?.fastGame && !match.gameInfo.endTime
