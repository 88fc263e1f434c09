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
  /** Who shoots. */
  user: string
  /** There once the round is finished. */
  moves?: readonly object[]
  /** Those known so far. */
  curMoves?: readonly PlayedMove[]
  initState?: RoundStateVO | { seed: number | string }
}
/** Server reply; `code` is 0 when all went well. */
export interface MatchReply {
  code: number
  info?: string
  /** The round that is open now. */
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
  /** Place in a prize contest, in the world and near the player. */
  rank?: number
  rank_loc?: number
}
export interface GameEnd {
  winner: string | null
}

export interface VoiceClip {
  userId: string
  /** On the sound server, without ".wav". */
  fileURL: string
  /** Seconds. */
  time: number
}

export interface MatchTopics {
  /** `idx` is the seat. */
  User: Events<'Online' | 'Offline', { userId: string; idx: 0 | 1 }>
  /**
   * "GameMove": a move was added to the round. "GameMoveFX": one to show at once, ahead of the round's list.
   * "RoundRestart": the shooter begins his turn anew.
   */
  Game: Events<'GameMove' | 'NewRound' | 'RoundACK' | 'RoundRestart', object> & {
    GameMoveFX: PlayedMove
    RoundRefused: MatchReply
  }
  Voice: Events<'SendDone' | 'SendError'> & { GotVoice: VoiceClip }
  GameEnd: { ForceEnd: GameEnd }
  /** `textId` is the index of a stock phrase, or below 0 for `text`. */
  GameChat: { Chat: { userId: string; textId: number; text: string } }
}

export interface GameInfo {
  /** User ids by seat. */
  users: readonly string[]
  /** The players are there at the same time. */
  fastGame?: 0 | 1
  dpaGame?: 0 | 1
  dpaGameTag?: string
  chip?: number | string
  curChipNum?: number | string
  curGemNum: number
  /** By seat: how often the master view was used, and in which round last. */
  useMasterNum: number[]
  useMasterRound: number[]
  /** ms since 1970, above 0 once the match has ended. */
  endTime?: number
  winner?: string | null
  rule?: AimRule & { mode?: string; freeMaster?: number; roundNum?: number; roundSeed?: number }
}

/** An online match, as its game uses it. Where this device plays the computer's seat, it has the members for that. */
export interface Match extends Partial<BotMatch>, Pick<dataViewHub<MatchTopics>, 'topics' | 'addHubView'> {
  readonly gameId: string
  readonly ixoCodeName: string
  readonly gameInfo: GameInfo | null
  readonly rounds: readonly (MatchRound | null | undefined)[]
  readonly curRound: number
  readonly curRoundInfo: MatchRound
  /** ms */
  readonly roundStartTime: number
  /** By seat. */
  readonly onlineFlag: readonly (0 | 1)[]
  readonly isSyncGame: 0 | 1
  readonly isHostUser: 0 | 1
  readonly isBotGame: 0 | 1
  /** The bot aims a little worse. */
  readonly isDizzyBot?: 0 | 1
  /** It has ended early, in this round. */
  readonly isGameForceEnd: 0 | 1
  readonly isCurUserOnline: 0 | 1
  /** The player at this device has lost his link to the match. */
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
  /** -1 when the round is not there. */
  enterRound(round: number): unknown
  nextRound(): void
  /** 1: both sides have the end of the current round. -1: there is no current round. */
  isRoundSynced(): -1 | 0 | 1
  NT_RoundACK(round: number): void
  /** Asks the server how the match stands. */
  resync(): void
  /** The match is over, by its last shot or early. */
  markEnded(winner: string | null): void
  /** Has such a move been made in the current round, perhaps before the page was loaded anew? */
  holdsMove(op: string): boolean
  /** Of the other player, as soon as its time has come. */
  getNextMove(): PlayedMove | null | undefined
  /** Gems are counted by the server. `noMerge`: never thinned out. */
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

/** Both players are at the table now: clocks run, and nothing can be paused. */
export const isRunningLive = (match: Match | null) => !!match?.gameInfo?.fastGame && !match.gameInfo.endTime
