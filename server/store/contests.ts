import type { RankEntry, Rule } from '#protocol/records.ts'
import type { Sql, Value } from './sql.ts'

export type ContestType = 'day' | 'week' | 'month'

export interface Contest {
  tag: string
  type: ContestType
  begin: number
  end: number
  rule: Rule
  /** 1 when all prizes have been paid. Until then, the number of players handled so far, as a negative number. */
  settled: number
}

interface Best extends RankEntry {
  time: number
}

const entry = 'user AS userId, score, match AS gameId, loc, time'
/** Highest score first. Of equal scores, the earlier one comes first. */
const order = 'ORDER BY score DESC, time'

export class Contests {
  constructor(readonly sql: Sql) {}

  get(tag: string): Contest | undefined {
    return this.#contests('SELECT * FROM contest WHERE tag = ?', tag)[0]
  }

  add({ tag, type, begin, end, rule, settled }: Contest) {
    this.sql.run(
      'INSERT INTO contest (tag, type, "begin", "end", rule, settled) VALUES (?, ?, ?, ?, ?, ?)',
      tag,
      type,
      begin,
      end,
      JSON.stringify(rule),
      settled,
    )
  }

  /** Contests that are over and whose prizes have not all been paid. */
  due(now: number): Contest[] {
    return this.#contests('SELECT * FROM contest WHERE settled <= 0 AND "end" <= ?', now)
  }

  setSettled(tag: string, settled: number) {
    this.sql.run('UPDATE contest SET settled = ? WHERE tag = ?', settled, tag)
  }

  best(tag: string, user: string): Best | undefined {
    return this.#row(`SELECT ${entry} FROM best WHERE tag = ? AND user = ?`, tag, user)
  }

  setBest(tag: string, { userId, score, gameId, loc, time }: Best) {
    this.sql.run(
      'INSERT OR REPLACE INTO best (tag, user, score, match, loc, time) VALUES (?, ?, ?, ?, ?, ?)',
      tag,
      userId,
      score,
      gameId,
      loc,
      time,
    )
  }

  /** Deletes some ranking entries of contests that ended before a time, and returns how many. */
  deleteRankingsBefore(before: number): number {
    const isOver = 'tag IN (SELECT tag FROM contest WHERE settled = 1 AND "end" < ?)'
    return this.sql.deleteSome('best', 'tag, user', isOver, before)
  }

  /** Part of a ranking, of the world or of one region. `before`: how many places to skip. */
  ranks(tag: string, count: number, loc?: string, before = 0): RankEntry[] {
    const rows =
      loc === undefined
        ? this.sql.all<Best>(
            `SELECT ${entry} FROM best WHERE tag = ? ${order} LIMIT ? OFFSET ?`,
            tag,
            count,
            before,
          )
        : this.sql.all<Best>(
            `SELECT ${entry} FROM best WHERE tag = ? AND loc = ? ${order} LIMIT ? OFFSET ?`,
            tag,
            loc,
            count,
            before,
          )
    return rows.map(({ userId, score, gameId, loc }) => ({ userId, score, gameId, loc }))
  }

  /** Regions with at least `players` players in a contest. */
  regions(tag: string, players: number): string[] {
    return this.sql
      .all<{ loc: string }>(
        "SELECT loc FROM best WHERE tag = ? AND loc <> 'World' GROUP BY loc HAVING count(*) >= ?",
        tag,
        players,
      )
      .map(({ loc }) => loc)
  }

  /** A player's place, counted from 1, in the world or among those of his region. */
  place(tag: string, { score, time, loc }: Best, among: 'world' | 'region'): number {
    const region = among === 'region' ? loc : '%'
    return (
      1 +
      this.sql.get<{ n: number }>(
        'SELECT count(*) AS n FROM best WHERE tag = ? AND loc LIKE ? AND (score > ? OR (score = ? AND time < ?))',
        tag,
        region,
        score,
        score,
        time,
      )!.n
    )
  }

  playerCount(tag: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM best WHERE tag = ?', tag)!.n
  }

  #row(query: string, ...values: Value[]): Best | undefined {
    return this.sql.get<Best>(query, ...values)
  }

  #contests(query: string, ...values: Value[]): Contest[] {
    return this.sql
      .all<Omit<Contest, 'rule'> & { rule: string }>(query, ...values)
      .map(row => ({ ...row, rule: JSON.parse(row.rule) }))
  }
}
