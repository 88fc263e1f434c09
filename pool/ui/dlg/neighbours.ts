import type { Item } from '../../../host/hud/types.ts'
import type { Callback } from '../../../host/types.ts'
import type { dataViewHub } from '../../data/data_viewhub.ts'
import type { AppEnv } from '../app_env.ts'
import type { ShownUser } from '../css/boxes.ts'

export interface ChatLine {
  /** Id of the sender. */
  fm: string
  type: string
  text?: string
}
export interface ScoreReply {
  game: string
  scores: readonly { userId: string; score: number }[]
}
/** What the dialogs use of the player's data; parts are missing while their scripts are. */
interface Data {
  main?: dataViewHub & { userId: string | null; tabDecal?: string; userInfo?: { tabDecal?: string } | null }
  users?: { getUserInfo(userId: string): ShownUser | null }
  chats?: dataViewHub & { isPushUpdate?: 0 | 1 | boolean }
  editUserInfo?: {
    NTSetUserInfo<T extends object>(info: object, func: Callback<T, [msg: string]>, obj: T): void
  }
  ixos?: {
    Pool?: {
      NT_GetOfflineScore<T extends object>(
        stage: string,
        func: Callback<T, [msg: string, reply: ScoreReply | null]>,
        obj: T,
      ): void
    }
  }
}
/** The badge object of a loaded game module. */
export interface BadgeLayer {
  addBages(list: Item, bag: object): void
}

export const dataOf = ({ data }: AppEnv) => data as object as Data
