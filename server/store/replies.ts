import type { Sql } from './sql.ts'

/** Replies to requests that must not run twice. A repeated request gets the same reply, after a restart too. */
export class ReplyCache {
  constructor(readonly sql: Sql) {}

  /** `request` is the hash that identifies the request. */
  get(request: string): Record<string, unknown> | undefined {
    const row = this.sql.get<{ reply: string }>('SELECT reply FROM answered WHERE request = ?', request)
    return row && JSON.parse(row.reply)
  }

  add(request: string, time: number, reply: object) {
    this.sql.run(
      'INSERT OR REPLACE INTO answered (request, time, reply) VALUES (?, ?, ?)',
      request,
      time,
      JSON.stringify(reply),
    )
  }

  /** Deletes some replies from before a time, and returns how many. */
  deleteBefore(time: number): number {
    return this.sql.deleteSome('answered', 'request', 'time < ?', time)
  }
}
