import { CheckError, isJsonWithin, optional, text } from '#protocol/check.ts'
import { type Field, FrameError } from '#protocol/frame.ts'
import {
  CODE,
  clientInfo,
  type Message,
  type Messages,
  type Reply,
  type RequestOf,
} from '#protocol/message.ts'
import type { ServerContext } from './context.ts'
import { limits } from './limits.ts'
import type { Link } from './link.ts'
import { Refusal, refuse } from './refusal.ts'
import { sha256 } from './secrets.ts'
import { textFor } from './texts.ts'

/** What a handler returns for success: the fields of the reply, and `code` if it is not 0. */
// biome-ignore lint/suspicious/noConfusingVoidType: handlers of replies without fields return nothing
type HandlerResult<M> = (Reply<M> & { code?: number }) | (object extends Reply<M> ? void : never)

/**
 * Handles a message and refuses by throwing. It runs inside one transaction, unless it is asynchronous: then it makes
 * its changes in a `transaction` of its own.
 */
type Handler<M> = (request: RequestOf<M>, link: Link) => HandlerResult<M> | Promise<HandlerResult<M>>
export type Handlers<T extends Messages> = { [K in keyof T]: Handler<T[K]> }

interface Service {
  message: Message<unknown, unknown>
  handle: (request: unknown, link: Link) => unknown
  isAsync: boolean
}
const AsyncFunction = (async () => {}).constructor
export type Services = Map<string, Service>

/** Combines a group of messages with their handlers. */
export function services<T extends Messages>(messages: T, handlers: Handlers<T>): [string, Service][] {
  return Object.keys(messages).map(name => {
    const handle = handlers[name] as unknown as Service['handle']
    const isAsync = handle instanceof AsyncFunction
    return [name, { message: messages[name], handle, isAsync }]
  })
}

const requestId = optional(text(64))

/** Answers a request: with exactly one reply if it has a `reqId`, else with none. */
export function handleRequest(
  context: ServerContext,
  known: Services,
  link: Link,
  fields: readonly Field[],
): void | Promise<void> {
  const record = fields[1] as Record<string, unknown> | null | undefined
  if (fields[0] !== 0 || typeof record !== 'object' || record === null || Array.isArray(record)) {
    throw new FrameError('a request is 0 and a record')
  }
  const name = typeof record.msg === 'string' ? record.msg : ''
  const reqId = requestId(record.reqId, 'reqId')
  const began = performance.now()

  const finish = (reply: Record<string, unknown>) => {
    if (reqId !== undefined) link.send([1, reqId, reply])
    context.flushPushes()
    const took = performance.now() - began
    if (reply.code !== 0 || took > 500) log(context, link, known.has(name) ? name : '?', reply.code, took)
  }
  const language = link.player ? undefined : clientInfo(record.clientInfo, 'clientInfo').language
  const fail = (error: unknown) => finish(errorReply(context, link, language, name, error))

  const service = known.get(name)
  const { replies } = context.store
  // Request ids start again on each link, so a repeated request is recognised by its whole content and the login's
  // token.
  const isDeduplicated = service?.message.deduplicate && reqId !== undefined
  if (isDeduplicated && !isJsonWithin(record, limits.deduplicated))
    return fail(new CheckError('', 'too long'))
  const dedupeKey = isDeduplicated ? sha256(`${link.token} ${JSON.stringify(record)}`) : ''
  const cachedReply = dedupeKey && replies.get(dedupeKey)
  if (cachedReply) return finish(cachedReply)

  const remember = (result: unknown) => {
    const reply = { code: 0, ...(result as object | undefined) }
    if (dedupeKey) replies.add(dedupeKey, Math.floor(context.now()), reply)
    return reply
  }
  async function runAsync() {
    const result = await run(service, record!, link)
    try {
      return context.transaction(() => remember(result))
    } catch (error) {
      // The handler's changes are stored in any case, so the client gets the reply even when that could not be stored.
      context.settings.log(`a reply to ${name} was not stored: ${error}`)
      return { code: 0, ...(result as object | undefined) }
    }
  }

  if (service?.isAsync) {
    const running = context.running.get(dedupeKey) ?? runAsync()
    if (dedupeKey) {
      const forget = () => context.running.delete(dedupeKey)
      context.running.set(dedupeKey, running)
      running.then(forget, forget)
    }
    return running.then(finish, fail)
  }
  let reply: Record<string, unknown>
  try {
    reply = context.transaction(() => remember(run(service, record, link)))
  } catch (error) {
    return fail(error)
  }
  finish(reply)
}

function run(service: Service | undefined, record: Record<string, unknown>, link: Link): unknown {
  if (!service) refuse(CODE.unsupported, 'unknown')
  const { message, handle } = service
  if (!message.anonymous) {
    const { userId, token } = record
    const own =
      link.player !== '' && (userId ?? link.player) === link.player && (token ?? link.token) === link.token
    if (!own) refuse(message.authErrorCode, 'unauthorized')
  }
  return handle(message.request(record, ''), link)
}

/** The reply to a request that failed, with a text in the player's language. */
function errorReply(
  context: ServerContext,
  link: Link,
  language: string | undefined,
  name: string,
  error: unknown,
) {
  const own = link.player ? context.store.users.get(link.player)?.lang : undefined
  const localize = (text: Parameters<typeof textFor>[0]) => textFor(text, own ?? language ?? 'CN')
  if (error instanceof Refusal) {
    return { code: error.code, ...(error.text && { info: localize(error.text) }), ...error.fields }
  }
  if (error instanceof CheckError)
    return { code: CODE.invalidField, info: localize('field'), field: error.message }
  context.settings.log(
    `${new Date(context.now()).toISOString()} fault in ${name}: ${(error as Error)?.stack ?? error}`,
  )
  return { code: CODE.serverError, info: localize('serverError') }
}

export function log(context: ServerContext, link: Link, name: string, code: unknown, took: number) {
  const time = new Date(context.now()).toISOString()
  context.settings.log(`${time} ${link.role} ${link.player || '-'} ${name} ${code} ${took.toFixed(0)} ms`)
}
