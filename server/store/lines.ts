import type { ChatEntry } from '#protocol/records.ts'
import type { Sql } from './sql.ts'

export const CHAT = 0
export const STRANGERS = 1
type Log = typeof CHAT | typeof STRANGERS

/** What is kept of a log: lines, and bytes of them all; somewhat more until it is counted again. */
const MAX = { lines: 2000, size: 512 * 1024 }
/** Characters after which a log is counted: when it is read, and in any case. */
const UNCOUNTED = { read: 32 * 1024, most: 256 * 1024 }
/** Characters that a line counts beside its own: to delete many short ones takes long. */
const LINE_OVERHEAD = 300
/** Logs that are counted with a line. One to a group is written to many, and makes fewer due on average. */
const COUNTED_TOGETHER = 2
const MAX_COUNTED = 20_000

const nameOf = (owner: string, log: Log) => `${owner} ${log}`

export interface Group {
  ssnId: string
  topic: string
  members: string[]
}

/** What players write to each other: two logs a player, and the groups. */
export class ChatLogs {
  /** Characters that a log got since they were counted, and a guess of what it got before it was known here. */
  readonly #uncounted = new Map<string, { known: number; before: number }>()
  /** Logs that are to be counted, the first due first. */
  readonly #due = new Map<string, { owner: string; log: Log }>()
  /** Time of the line at which a log was counted last. */
  #lastCounted = 0

  constructor(readonly sql: Sql) {}

  /** `seqId` only in the sender's own log, where it detects a line that was sent twice. */
  add(owner: string, log: Log, entry: ChatEntry, seqId: string | null = null) {
    const text = JSON.stringify(entry)
    this.sql.run(
      'INSERT INTO line (owner, log, time, fm, seqId, entry) VALUES (?, ?, ?, ?, ?, ?)',
      owner,
      log,
      entry.time,
      entry.fm,
      seqId,
      text,
    )
    this.#count(owner, log, text.length + LINE_OVERHEAD)
    if (this.#due.size === 0 || entry.time === this.#lastCounted) return
    this.#lastCounted = entry.time
    let left = COUNTED_TOGETHER
    for (const due of this.#due.values()) {
      this.#limit(due.owner, due.log)
      if (--left === 0) break
    }
  }

  #count(owner: string, log: Log, added: number) {
    const name = nameOf(owner, log)
    if (this.#uncounted.size > MAX_COUNTED) this.#uncounted.clear()
    // Whoever makes the server forget it again and again gains nothing: on average it is counted as often.
    const { known, before } = this.#uncounted.get(name) ?? {
      known: 0,
      before: Math.random() * UNCOUNTED.most,
    }
    this.#uncounted.set(name, { known: known + added, before })
    if (known + added + before >= UNCOUNTED.most) this.#due.set(name, { owner, log })
  }

  /** Cuts the longest conversations of a log that is too long, so that nobody can drive the others out of it. */
  #limit(owner: string, log: Log) {
    const name = nameOf(owner, log)
    this.#uncounted.set(name, { known: 0, before: 0 })
    this.#due.delete(name)
    this.sql.onRollback(() => this.#count(owner, log, UNCOUNTED.most))
    this.sql.run(
      `WITH
         entries AS (SELECT time, length(CAST(entry AS BLOB)) AS size, iif(fm = owner, entry ->> '$.to', fm) AS other
           FROM line WHERE owner = ? AND log = ?),
         -- How much its conversation has had since a line.
         depths AS (SELECT *, sum(size) OVER (PARTITION BY other ORDER BY time DESC) AS depth FROM entries),
         kept AS (SELECT time, row_number() OVER newest AS lines, sum(size) OVER newest AS size
           FROM depths WINDOW newest AS (ORDER BY depth, time DESC))
       DELETE FROM line WHERE owner = ? AND log = ? AND time IN (SELECT time FROM kept WHERE lines > ? OR size > ?)`,
      owner,
      log,
      owner,
      log,
      MAX.lines,
      MAX.size,
    )
  }

  wasSent(owner: string, seqId: string): boolean {
    return this.sql.get('SELECT 1 AS yes FROM line WHERE owner = ? AND seqId = ?', owner, seqId) !== undefined
  }

  /** The newest lines after a time, no more than a log is to keep. */
  after(owner: string, log: Log, time: number): ChatEntry[] {
    const uncounted = this.#uncounted.get(nameOf(owner, log))
    if (uncounted && uncounted.known >= UNCOUNTED.read) this.sql.write(() => this.#limit(owner, log))
    return this.sql
      .all<{ entry: string }>(
        'SELECT entry FROM line WHERE owner = ? AND log = ? AND time > ? ORDER BY time DESC LIMIT ?',
        owner,
        log,
        time,
        MAX.lines,
      )
      .map(row => JSON.parse(row.entry))
      .reverse()
  }

  /** Time of the newest line, 0 without any. */
  newest(owner: string, log: Log): number {
    return (
      this.sql.get<{ time: number | null }>(
        'SELECT max(time) AS time FROM line WHERE owner = ? AND log = ?',
        owner,
        log,
      )?.time ?? 0
    )
  }

  /** Who wrote after a time, each once, the newest last. */
  senders(owner: string, log: Log, time: number): string[] {
    return this.sql
      .all<{ fm: string }>(
        'SELECT fm FROM line WHERE owner = ? AND log = ? AND time > ? GROUP BY fm ORDER BY max(time)',
        owner,
        log,
        time,
      )
      .map(row => row.fm)
  }

  hasWritten(from: string, to: string): boolean {
    return this.sql.get('SELECT 1 AS yes FROM wrote WHERE "from" = ? AND "to" = ?', from, to) !== undefined
  }

  noteWritten(from: string, to: string) {
    if (!this.hasWritten(from, to)) this.sql.run('INSERT INTO wrote ("from", "to") VALUES (?, ?)', from, to)
  }

  group(ssnId: string): Group | undefined {
    const row = this.sql.get<{ topic: string; members: string }>('SELECT * FROM grp WHERE ssnId = ?', ssnId)
    return row && { ssnId, topic: row.topic, members: JSON.parse(row.members) }
  }

  addGroup({ ssnId, topic, members }: Group) {
    this.sql.run(
      'INSERT INTO grp (ssnId, topic, members) VALUES (?, ?, ?)',
      ssnId,
      topic,
      JSON.stringify(members),
    )
  }
}
