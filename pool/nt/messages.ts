import type { Message, Messages, Reply, RequestOf } from '#protocol/message.ts'
import type { UserMessages } from '#protocol/user.ts'

/** A request as it goes out. `userId` and `token` are those of the session. */
export type MsgVO<M extends Messages, N extends keyof M & string = keyof M & string> = {
  msg: N
  userId?: string
  token?: string
} & RequestOf<M[N]>

/** The fields that a question to the user server has of its own. */
export type Question<N extends keyof UserMessages & string> = Omit<
  MsgVO<UserMessages, N>,
  'msg' | 'userId' | 'token'
>

/** 0 is success; a few requests have codes above 0 for outcomes of their own. */
export type Success<M> =
  M extends Message<unknown, unknown>
    ? Reply<M> & { code: 0 | 1 | 2 | 3 } & (Reply<M> extends { info: object } ? unknown : { info: string })
    : never

/** Nothing was done. The fields beside the two are unchecked. */
export interface Refusal {
  code: -1 | -2 | -3 | -4 | -5 | -6 | -7 | -8 | -9 | -91 | -92 | -93 | -94 | -95 | -100
  /** For the player, may be empty. */
  info: string
  [field: string]: unknown
}
export type Answer<M> = Success<M> | Refusal
