import type { ChatEntry } from '#protocol/records.ts'
import { limits } from '../limits.ts'
import { firstThatFit } from '../longLists.ts'
import type { Sql } from './sql.ts'

export const CHAT = 0
export const STRANGERS = 1
type Log = typeof CHAT | typeof STRANGERS

export interface Group {
  ssnId: string
  topic: string
  members: string[]
}

function* entriesOf(rows: { entry: string }[]): Generator<ChatEntry> {
  for (const { entry } of rows) yield JSON.parse(entry)
}

/** Chat lines: two logs for each player, one of them for strangers, and the groups. */
export class ChatLogs {
  readonly #grown = new Map<string, [string, Log]>()

  constructor(readonly sql: Sql) {}

  /** `seqId` is given only for the sender's own log, where it shows that a line was sent twice. */
  add(owner: string, log: Log, entry: ChatEntry, seqId: string | null = null) {
    this.sql.run(
      'INSERT INTO line (owner, log, time, fm, seqId, entry) VALUES (?, ?, ?, ?, ?, ?)',
      owner,
      log,
      entry.time,
      entry.fm,
      seqId,
      JSON.stringify(entry),
    )
    this.#grown.set(`${owner} ${log}`, [owner, log])
  }

  /** Owners and names of the logs that have got lines since the last call. */
  takeGrown(): [string, Log][] {
    const grown = [...this.#grown.values()]
    this.#grown.clear()
    return grown
  }

  /**
   * Shortens a log that is too long. The longest conversations lose lines first, so that nobody pushes the others out.
   */
  shorten(owner: string, log: Log) {
    this.sql.run(
      `WITH
         entries AS (SELECT time, octet_length(entry) AS size, iif(fm = owner, entry ->> '$.to', fm) AS other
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
      limits.chatLog.lines,
      limits.chatLog.size,
    )
  }

  wasSent(owner: string, seqId: string): boolean {
    return this.sql.get('SELECT 1 AS yes FROM line WHERE owner = ? AND seqId = ?', owner, seqId) !== undefined
  }

  /** Lines after a time, the oldest first, as many as fit into a reply. */
  after(owner: string, log: Log, time: number): ChatEntry[] {
    const rows = this.sql.all<{ entry: string }>(
      'SELECT entry FROM line WHERE owner = ? AND log = ? AND time > ? ORDER BY time LIMIT ?',
      owner,
      log,
      time,
      limits.chatLog.lines,
    )
    return firstThatFit(entriesOf(rows))
  }

  /** The newest lines of a group, in the order in which they were written, as many as fit into a reply. */
  ofGroup(member: string, ssnId: string): ChatEntry[] {
    const rows = this.sql.all<{ entry: string }>(
      "SELECT entry FROM line WHERE owner = ? AND log = ? AND entry ->> '$.ssnId' = ? ORDER BY time DESC LIMIT ?",
      member,
      CHAT,
      ssnId,
      limits.chatLog.lines,
    )
    return firstThatFit(entriesOf(rows)).reverse()
  }

  /** Time of the newest line; 0 when the log is empty. */
  newest(owner: string, log: Log): number {
    return (
      this.sql.get<{ time: number | null }>(
        'SELECT max(time) AS time FROM line WHERE owner = ? AND log = ?',
        owner,
        log,
      )?.time ?? 0
    )
  }

  /** Players who have written after a time, each once. The one with the newest line comes last. */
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
