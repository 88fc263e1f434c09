import type { Sql } from './sql.ts'

/** First replies to requests that must not be done twice. One that comes again gets the same, after a restart too. */
export class Answers {
  constructor(readonly sql: Sql) {}

  /** `request` tells it from all others. */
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

  deleteBefore(time: number) {
    this.sql.run('DELETE FROM answered WHERE time < ?', time)
  }
}
