import { type Check, type Checked, choice, type Fields, number, object, text } from './check.ts'

/** Codes that every request can bring. 0 is success; the other codes are a request's own. */
export const CODE = {
  unauthorized: -91,
  invalidField: -92,
  rateLimited: -93,
  serverError: -94,
  unsupported: -95,
} as const

/** One request: the checkers of its fields and of the reply to it when that has `code` 0 or above. */
export interface Message<A, R> {
  request: Check<A>
  reply: Check<R>
  /** Error code for a wrong user or token; some screens expect one of their own. */
  authErrorCode: number
  /** 1 where `userId` and `token` are fields of the request itself, not those of the link. */
  anonymous: 0 | 1
  /** 1 where the request must not run twice: a repeat gets the first reply. */
  deduplicate: 0 | 1
}

export type RequestOf<M> = M extends Message<infer A, unknown> ? A : never
export type Reply<M> = M extends Message<unknown, infer R> ? R : never
export type Messages = Record<string, Message<unknown, unknown>>

type Shape = Record<string, Check<unknown>>

export function message<A extends Shape, R extends Shape>(
  request: A,
  reply: R,
  options: { authErrorCode?: number; anonymous?: 1; deduplicate?: 1 } = {},
): Message<Fields<A>, Fields<R>> {
  return {
    request: object(request),
    reply: object(reply),
    authErrorCode: options.authErrorCode ?? CODE.unauthorized,
    anonymous: options.anonymous ?? 0,
    deduplicate: options.deduplicate ?? 0,
  }
}

/** What every reply carries; `info` is a short text for the player, unless the message has a field of that name. */
export const replyHead = object({
  code: number,
  info: (value, field) => (typeof value === 'string' ? text(500)(value, field) : ''),
})

/**
 * What a player's device tells about itself. Nothing of it is trusted, so unusable values count as empty. Long ones are
 * not cut, since the part would keep the whole text in memory.
 */
const clientText: Check<string> = value =>
  typeof value === 'string' && value.length <= 200 && !value.includes('\0') ? value : ''
const clientFields = object({
  language: value => (value === 'TW' || value === 'EN' ? value : 'CN') as 'CN' | 'TW' | 'EN',
  deviceType: clientText,
  deviceId: clientText,
  openUDID: clientText,
  appVsn: clientText,
})
export type ClientInfo = Checked<typeof clientFields>
export const clientInfo: Check<ClientInfo> = (value, field) =>
  clientFields(typeof value === 'object' && value !== null && !Array.isArray(value) ? value : {}, field)

export const flag = choice(0, 1)
/** ms since 1970, or a difference of such times. */
export const time = number
export const userId = text(64)
export const ixo = choice('Pool')
