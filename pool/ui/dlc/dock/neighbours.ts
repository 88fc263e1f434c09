import type { dataViewHub } from '../../../data/data_viewhub.ts'
import type { AppEnv } from '../../app_env.ts'

/** What the dock reads of the chats. */
export interface Chats {
  /** Chats with unread lines. */
  newRedNum: number
  /** Unread greetings of strangers. */
  newAcstNum: number
  /** Of the bulletins, ms. */
  readBulletinTime: number
}
type Hub = Pick<dataViewHub, 'addHubView'>

/** Those who tell of news. An edition may lack some. */
export const newsOf = ({ data }: AppEnv) => data as Partial<Record<'note' | 'chats' | 'bdys', Hub>>
