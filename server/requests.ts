import { CheckError, optional, text } from '#protocol/check.ts'
import type { Field } from '#protocol/frame.ts'
import { FrameError } from '#protocol/frame.ts'
import {
  CODE,
  clientInfo,
  type Message,
  type Messages,
  type Reply,
  type RequestOf,
} from '#protocol/message.ts'
import type { Hall } from './hall.ts'
import type { Link } from './link.ts'
import { Refusal, refuse } from './refusal.ts'
import { sha256 } from './secrets.ts'
import { textFor } from './texts.ts'

/** What a handler gives for success: the reply's fields, and a `code` where it is not 0. */
// biome-ignore lint/suspicious/noConfusingVoidType: handlers of replies without fields return nothing
type Answer<M> = (Reply<M> & { code?: number }) | (object extends Reply<M> ? void : never)

/**
 * Deals with a message inside one transaction and refuses by throwing. An asynchronous handler has no
 * transaction around it: it makes its changes in a `change` of its own.
 */
export type Handler<M> = (ask: RequestOf<M>, link: Link) => Answer<M> | Promise<Answer<M>>
export type Handlers<T extends Messages> = { [K in keyof T]: Handler<T[K]> }

interface Service {
  message: Message<unknown, unknown>
  handle: (ask: unknown, link: Link) => unknown
  waits: boolean
}
const AsyncFunction = (async () => {}).constructor
export type Services = Map<string, Service>

/** One group of messages with a handler for each. */
export function services<T extends Messages>(messages: T, handlers: Handlers<T>): [string, Service][] {
  return Object.keys(messages).map(name => {
    const handle = handlers[name] as unknown as Service['handle']
    const waits = handle instanceof AsyncFunction
    return [name, { message: messages[name], handle, waits }]
  })
}

const requestId = optional(text(64))

/** Answers the requests of one link: exactly one reply to each message with a `reqId`, none to others. */
export function answer(
  hall: Hall,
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
    hall.tell()
    const took = performance.now() - began
    if (reply.code !== 0 || took > 500) log(hall, link, known.has(name) ? name : '?', reply.code, took)
  }
  const fail = (error: unknown) => finish(refusal(hall, link, record, name, error))

  const service = known.get(name)
  const { answers } = hall.store
  // Ids begin anew with each link, so only the whole request by the same login is the same.
  const same =
    service?.message.once && reqId !== undefined && sha256(`${link.token} ${JSON.stringify(record)}`)
  const before = same && answers.get(same)
  if (before) return finish(before)
  const done = (result: unknown) => {
    const reply = { code: 0, ...(result as object | undefined) }
    if (same) answers.add(same, Math.floor(hall.now()), reply)
    return reply
  }
  let reply: Record<string, unknown>
  try {
    if (service?.waits) {
      const result = run(service, record, link) as Promise<unknown>
      return result.then(value => hall.change(() => done(value))).then(finish, fail)
    }
    reply = hall.change(() => done(run(service, record, link)))
  } catch (error) {
    return fail(error)
  }
  finish(reply)
}

function run(service: Service | undefined, record: Record<string, unknown>, link: Link): unknown {
  if (!service) refuse(CODE.unsupported, 'unknown')
  const { message, handle } = service
  if (!message.open) {
    const { userId, token } = record
    const own =
      link.player !== '' && (userId ?? link.player) === link.player && (token ?? link.token) === link.token
    if (!own) refuse(message.foreign, 'foreign')
  }
  return handle(message.ask(record, ''), link)
}

/** The reply to a request that failed, with a text in the player's language. */
function refusal(hall: Hall, link: Link, record: Record<string, unknown>, name: string, error: unknown) {
  const language = link.player ? hall.store.users.get(link.player)?.lang : undefined
  const say = (text: Parameters<typeof textFor>[0]) =>
    textFor(text, language ?? clientInfo(record.clientInfo, 'clientInfo').language)
  if (error instanceof Refusal) {
    return { code: error.code, ...(error.text && { info: say(error.text) }), ...error.fields }
  }
  if (error instanceof CheckError)
    return { code: CODE.invalidField, info: say('field'), field: error.message }
  hall.settings.log(
    `${new Date(hall.now()).toISOString()} fault in ${name}: ${(error as Error)?.stack ?? error}`,
  )
  return { code: CODE.serverError, info: say('fault') }
}

export function log(hall: Hall, link: Link, name: string, code: unknown, took: number) {
  const time = new Date(hall.now()).toISOString()
  hall.settings.log(`${time} ${link.role} ${link.player || '-'} ${name} ${code} ${took.toFixed(0)} ms`)
}
