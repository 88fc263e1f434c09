import type { Callback, Page } from '../../../../../host/types.ts'
import type { HubView } from '../../../../data/data_viewhub.ts'
import type { AppData } from '../../../../ui/app/data.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RoundEntry, RoundStateVO } from '../../game/lgc/types.ts'
import type { AimRule, Match as ShotMatch } from '../aim/neighbours.ts'

/** One round of a match. */
export interface MatchRound {
  round?: number
  /** Who shoots. */
  user: string
  /** There once the round is finished. */
  moves?: readonly object[]
  initState?: RoundStateVO | { seed: number | string }
}
/** Answer of the servers; `code` is 0 when all went well. */
export interface MatchReply {
  code: number
  info?: string
  /** The round that is open now. */
  round?: number
}
type Info = NonNullable<ShotMatch['gameInfo']>
interface GameInfo extends Omit<Info, 'rule'> {
  /** User ids by seat. */
  users: readonly string[]
  chip?: number | string
  curChipNum?: number | string
  /** ms since 1970, above 0 once the match has ended. */
  endTime?: number
  winner?: string | null
  rule?: Info['rule'] & AimRule & { mode?: string }
}
export interface GameEnd {
  winner: string | null
}

/** The online match, as the screen uses it. */
export interface Match extends Omit<ShotMatch, 'gameInfo'> {
  readonly ixoCodeName: string
  readonly gameInfo: GameInfo | null
  readonly rounds: readonly (MatchRound | null | undefined)[]
  readonly curRoundInfo: MatchRound
  /** By seat. */
  readonly onlineFlag: readonly (0 | 1)[]
  /** It has ended early, in this round. */
  readonly isGameForceEnd: 0 | 1
  readonly isCurUserOnline: 0 | 1
  readonly oppoentUserId?: string | null

  enterGame<T extends object>(func: Callback<T, [reply: MatchReply]>, obj: T): void
  NT_GetRounds<T extends object>(
    start: number,
    count: number,
    func: Callback<T, [reply: MatchReply]>,
    obj: T,
  ): void
  /** -1 when the round is not there. */
  enterRound(round: number): unknown
  NT_GameChat(textId: number, text: string): void
  NT_AboutKickWin(): void
  NT_ForceEnd<T extends object>(
    reason: 'SURRENDER' | 'KICKTIMEOUT',
    func?: Callback<T, [event: string, reply: MatchReply]> | null,
    obj?: T,
  ): void
  addHubView<T extends HubView>(
    topic: 'User' | 'GameEnd' | 'GameChat',
    view: T,
    func: Callback<T, [event: string, record: never]>,
  ): void
  ixoClose?(): void
}
type MatchClass = new (data: AppData, codeName: string, gameId: string) => Match

/** Makes the match object; the module closes it at its end. */
export function newMatch({ page, appEnv, codeName }: Ixo, gameId: string): Match {
  const { dataIXOGame } = page as Page & { dataIXOGame: MatchClass }
  return new dataIXOGame(appEnv.data, codeName, gameId)
}

/** The round as rules read it. */
export const entryOf = ({ curRound, curRoundInfo }: Match): RoundEntry => ({
  round: curRound,
  ...(curRoundInfo as Pick<RoundEntry, 'initState'>),
})
