import type { Message, Messages, Reply, RequestOf } from '#protocol/message.ts'
import type { UserMessages } from '#protocol/user.ts'

/** A request as it goes out. `userId` and `token` are those of the session. */
export type MsgVO<M extends Messages, N extends keyof M & string = keyof M & string> = {
  msg: N
  userId?: string
  token?: string
} & RequestOf<M[N]>

/** The fields of a request to the user server that the caller fills in; the session adds the others. */
export type Question<N extends keyof UserMessages & string> = Omit<
  MsgVO<UserMessages, N>,
  'msg' | 'userId' | 'token'
>

/** The reply to a request that was carried out: `code` is 0, or above 0 for an outcome of that request's own. */
export type Success<M> =
  M extends Message<unknown, unknown>
    ? Reply<M> & { code: 0 | 1 | 2 | 3 } & (Reply<M> extends { info: object } ? unknown : { info: string })
    : never

/** The reply to a request that was refused: nothing was done. Only `code` and `info` have been checked. */
export interface Refusal {
  code: -1 | -2 | -3 | -4 | -5 | -6 | -7 | -8 | -9 | -91 | -92 | -93 | -94 | -95 | -100
  /** For the player, may be empty. */
  info: string
  [field: string]: unknown
}
export type Answer<M> = Success<M> | Refusal
