import type { Move, RoundEntry, Session } from './records.ts'

/** What the server pushes on the user link. */
export type UserPush =
  | { unit: 'SysMsg'; msg: 'kickDown'; deviceType: string; sameDevice: 0 | 1 }
  | {
      unit: 'IXOPool' | 'Gift' | 'DailySign' | 'Bdys' | 'Chat' | 'Note' | 'UserDetail' | 'UserInfo'
      msg: 'Update'
    }
  | { unit: 'IXOPool'; msg: 'UpdateSsn'; ssn: Pick<Session, 'gameId' | 'time' | 'round' | 'curUser'> }
  | { unit: 'Note'; msg: 'NewComment'; userId: string; noteId: string }
  | { unit: 'Note'; msg: 'NewLaud' }

/** What a room sends to those who are in it. */
export type RoomPush = { unit: 'IXOGame' } & (
  | { msg: 'UserOnline' | 'UserOffline'; userId: string }
  | { msg: 'GameMove'; round: number; moveId?: number; moveVO: Move; fx?: 1 }
  | { msg: 'NewRound'; roundVO: RoundEntry; moves?: Move[] }
  | { msg: 'RoundACK'; round: number }
  | { msg: 'GameForceEnd'; winner: string }
  | { msg: 'GameChat'; userId: string; textId: number; text: string }
  | { msg: 'GameVoice'; userId: string; fileURL: string; time: number }
)

export type Push = UserPush | RoomPush
