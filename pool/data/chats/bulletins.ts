/*
 * Sends the requests about announcements through the session's `ask` and hands the outcome to a
 * callback. The public methods only choose the message and its fields; the private `#ask` does the
 * sending and treats the replies to all of them alike. Nothing is kept here between calls.
 */
import type { Callback } from '#host/types.ts'
import type { news } from '#protocol/chat.ts'
import type { Bulletin } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Question } from '../../nt/messages.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'

type Name = keyof typeof news
/** "Done" for every reply, whatever its code. */
type Told<T extends object, N extends Name> = Callback<
  T,
  [result: 'Done' | 'NTError', reply: Answer<UserMessages[N]>]
>

/** s */
const TIMEOUT = 10

/** The chat system's requests about the server's announcements. */
export abstract class BulletinRequests<Topics extends object> extends dataViewHub<Topics> {
  abstract readonly dataMain: dataMain

  NT_GetSysBulletins<T extends object>(func: Told<T, 'GetBulletins'>, obj: T) {
    this.#ask('GetBulletins', {}, func, obj)
  }
  NT_AddNewBulletin<T extends object>(
    title: string,
    pic: string,
    url: string,
    func: Told<T, 'NewBulletin'>,
    obj: T,
  ) {
    this.#ask('NewBulletin', { title, pic, url }, func, obj)
  }
  NT_DelBulletinInfo<T extends object>({ id }: Bulletin, func: Told<T, 'DelBulletin'>, obj: T) {
    this.#ask('DelBulletin', { infoId: id }, func, obj)
  }
  NT_PubBulletinInfo<T extends object>({ id }: Bulletin, func: Told<T, 'PublishBulletin'>, obj: T) {
    this.#ask('PublishBulletin', { infoId: id }, func, obj)
  }
  #ask<N extends Name, T extends object>(msg: N, fields: Question<N>, func: Told<T, N>, obj: T) {
    // A lost reply becomes code -1 with an empty text, so `func` gets an object in either case. A
    // refusal such as code -9 still counts as 'Done', so callers have to look at `reply.code`.
    const answered = (reply: Answer<UserMessages[N]> | null) =>
      func.call(obj, reply ? 'Done' : 'NTError', reply ?? { code: -1, info: '' })
    this.dataMain.ask(msg, fields, TIMEOUT, answered, obj)
  }
}
