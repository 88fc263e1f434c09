import type { ChatEntry } from '#protocol/records.ts'
import type { Hall } from './hall.ts'
import { CHAT, STRANGERS } from './store/lines.ts'

/**
 * Whether a line to this receiver comes from a stranger: the two are not friends, and the receiver has never
 * turned to the sender.
 */
export function isStranger(hall: Hall, from: string, to: string): boolean {
  return !hall.store.lines.hasWritten(to, from) && !hall.store.relations.friends(from, to)
}

type Line = Omit<ChatEntry, 'time' | 'fm' | 'to'>

/** Writes a line to both players' logs: the sender's first, so that he finds it as soon as he is answered. */
export function writeLine(hall: Hall, from: string, to: string, line: Line, seqId?: string) {
  const { lines, users } = hall.store
  const entry: ChatEntry = { time: hall.store.tick(), fm: from, to, ...line }
  lines.add(from, CHAT, entry, seqId)
  if (users.sure(to).bot) return
  lines.add(to, isStranger(hall, from, to) ? STRANGERS : CHAT, entry)
  hall.push(to, { unit: 'Chat', msg: 'Update' })
}

/** A line by which the server tells of a game, an invitation or a gift; the sender did not write it himself. */
export function writeNotice(hall: Hall, from: string, to: string, line: Line) {
  writeLine(hall, from, to, line)
  hall.push(from, { unit: 'Chat', msg: 'Update' })
}

/** A line that only one of two players gets, in his own words. */
export function writeOwnNotice(hall: Hall, owner: string, from: string, to: string, line: Line) {
  if (hall.store.users.sure(owner).bot) return
  hall.store.lines.add(owner, CHAT, { time: hall.store.tick(), fm: from, to, ...line })
  hall.push(owner, { unit: 'Chat', msg: 'Update' })
}
