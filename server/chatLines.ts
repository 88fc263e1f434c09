import type { ChatEntry } from '#protocol/records.ts'
import type { ServerContext } from './context.ts'
import { limits } from './limits.ts'
import { CHAT, STRANGERS } from './store/lines.ts'

/**
 * Whether a chat line comes from a stranger: the two are not friends, and the receiver has never contacted the sender.
 */
export function isStranger(context: ServerContext, from: string, to: string): boolean {
  return !context.store.lines.hasWritten(to, from) && !context.store.relations.friends(from, to)
}

/** Counts a chat line or an invitation to a stranger. Returns the name of a daily limit that is reached already. */
export function countGreeting(
  context: ServerContext,
  from: string,
  to: string,
): 'greetings' | 'strangers' | undefined {
  const { daily } = context.store
  const today = context.today()
  const greetings = daily.get(from, today, `greet ${to}`)
  if (greetings >= limits.chat.greetings) return 'greetings'
  if (greetings === 0) {
    if (daily.get(from, today, 'strangers') >= limits.chat.strangers) return 'strangers'
    daily.count(from, today, 'strangers')
  }
  daily.count(from, today, `greet ${to}`)
}

type Line = Omit<ChatEntry, 'time' | 'fm' | 'to'>

/** Writes a chat line to the sender's log, and to the receiver's unless he is a bot or blocks the sender. */
export function writeLine(context: ServerContext, from: string, to: string, line: Line, seqId?: string) {
  const { lines, relations, users } = context.store
  const entry: ChatEntry = { time: context.store.uniqueTime(), fm: from, to, ...line }
  lines.add(from, CHAT, entry, seqId)
  if (users.getOrThrow(to).bot || relations.blocks(to, from)) return
  lines.add(to, isStranger(context, from, to) ? STRANGERS : CHAT, entry)
  context.push(to, { unit: 'Chat', msg: 'Update' })
}

/** Writes a line about a game, an invitation or a gift in a player's name, and tells his own devices, too. */
export function writeNotice(context: ServerContext, from: string, to: string, line: Line) {
  writeLine(context, from, to, line)
  context.push(from, { unit: 'Chat', msg: 'Update' })
}

/** Writes a line to the chat log of `owner` alone, because the other player gets a text of his own. */
export function writeOwnNotice(context: ServerContext, owner: string, from: string, to: string, line: Line) {
  const { relations, users } = context.store
  if (users.getOrThrow(owner).bot || relations.blocks(owner, owner === from ? to : from)) return
  context.store.lines.add(owner, CHAT, { time: context.store.uniqueTime(), fm: from, to, ...line })
  context.push(owner, { unit: 'Chat', msg: 'Update' })
}
