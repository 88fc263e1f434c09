/*
 * Stores follows and blocks as one row of `rel` for each ordered pair of players, and logs every
 * change in `relop`. `setLike` and `setBlock` take a fresh time, upsert the row, drop it again if
 * neither flag is left, and write the log. `changes` reads that log, so that a caller can catch up
 * from a time it knows. The setters must run inside of `Sql.write`, because `Sql.run` throws
 * elsewhere.
 */
import type { RelationOp } from '#protocol/people.ts'
import { limits } from '../limits.ts'
import type { Sql } from './sql.ts'

/** Who follows and blocks whom, and each player's log of the changes. */
export class Relations {
  constructor(
    readonly sql: Sql,
    readonly uniqueTime: () => number,
  ) {}

  follows(user: string, other: string): boolean {
    return this.#has('SELECT 1 AS yes FROM rel WHERE user = ? AND other = ? AND "like" = 1', user, other)
  }

  blocks(user: string, other: string): boolean {
    return this.#has('SELECT 1 AS yes FROM rel WHERE user = ? AND other = ? AND block = 1', user, other)
  }

  friends(user: string, other: string): boolean {
    return this.follows(user, other) && this.follows(other, user)
  }

  hasFriend(user: string): boolean {
    return (
      this.sql.get(
        `SELECT 1 AS yes FROM rel a JOIN rel b ON b.user = a.other AND b.other = a.user
         WHERE a.user = ? AND a."like" = 1 AND b."like" = 1 LIMIT 1`,
        user,
      ) !== undefined
    )
  }

  /** Ids of the players whom a player follows, oldest first. */
  likes(user: string): string[] {
    return this.#ids('SELECT other AS id FROM rel WHERE user = ? AND "like" = 1 ORDER BY likeTime', user)
  }

  fans(user: string): string[] {
    return this.#ids('SELECT user AS id FROM rel WHERE other = ? AND "like" = 1 ORDER BY likeTime', user)
  }

  blocked(user: string): string[] {
    return this.#ids('SELECT other AS id FROM rel WHERE user = ? AND block = 1 ORDER BY blockTime', user)
  }

  /**
   * Joins each row with its mirror image, so only mutual follows remain. Unlike the lists above,
   * the result has no defined order.
   */
  friendsOf(user: string): string[] {
    return this.#ids(
      `SELECT a.other AS id FROM rel a JOIN rel b ON b.user = a.other AND b.other = a.user
       WHERE a.user = ? AND a."like" = 1 AND b."like" = 1`,
      user,
    )
  }

  likeCount(user: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM rel WHERE user = ? AND "like" = 1', user)!.n
  }

  fanCount(user: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM rel WHERE other = ? AND "like" = 1', user)!
      .n
  }

  blockCount(user: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM rel WHERE user = ? AND block = 1', user)!.n
  }

  setLike(user: string, other: string, like: 0 | 1) {
    // One time serves both log entries: the primary key of `relop` is player and time, and the two
    // entries go to different players.
    const time = this.uniqueTime()
    this.sql.run(
      `INSERT INTO rel (user, other, "like", likeTime, block, blockTime) VALUES (?, ?, ?, ?, 0, 0)
       ON CONFLICT DO UPDATE SET "like" = excluded."like", likeTime = excluded.likeTime`,
      user,
      other,
      like,
      time,
    )
    // Taking back a like that never existed inserts a row of zeros, which goes at once. A row that
    // still holds a block stays.
    this.#deleteIfEmpty(user, other)
    this.#log(user, time, like ? 'addLike' : 'delLike', other)
    this.#log(other, time, like ? 'addFans' : 'delFans', user)
  }

  /**
   * Leaves the like untouched. Only the log of `user` gets an entry; the blocked player's log
   * shows nothing.
   */
  setBlock(user: string, other: string, block: 0 | 1) {
    const time = this.uniqueTime()
    this.sql.run(
      `INSERT INTO rel (user, other, "like", likeTime, block, blockTime) VALUES (?, ?, 0, 0, ?, ?)
       ON CONFLICT DO UPDATE SET block = excluded.block, blockTime = excluded.blockTime`,
      user,
      other,
      block,
      time,
    )
    this.#deleteIfEmpty(user, other)
    this.#log(user, time, block ? 'addBlock' : 'delBlock', other)
  }

  /** Deletes a row that has neither a like nor a block. */
  #deleteIfEmpty(user: string, other: string) {
    this.sql.run('DELETE FROM rel WHERE user = ? AND other = ? AND "like" = 0 AND block = 0', user, other)
  }

  /** Changes after a time; undefined when the log does not reach back that far. */
  changes(user: string, since: number, newest: number): { time: number; ops: RelationOp[] } | undefined {
    if (since <= 0 || since > newest) return undefined
    const ops = this.sql.all<RelationOp & { time: number }>(
      'SELECT time, op, uid FROM relop WHERE user = ? AND time > ? ORDER BY time',
      user,
      since,
    )
    // `#log` trims, so a full log may have lost entries later than `since`. With a limit of 3 and
    // four changes since then, only three are found; undefined avoids a list with a gap.
    if (ops.length >= limits.relations.logged) return undefined
    return { time: ops.at(-1)?.time ?? since, ops: ops.map(({ op, uid }) => ({ op, uid })) }
  }

  #log(user: string, time: number, op: RelationOp['op'], uid: string) {
    this.sql.run('INSERT INTO relop (user, time, op, uid) VALUES (?, ?, ?, ?)', user, time, op, uid)
    // The offset skips the newest entries that are kept. With a limit of 3 and times 1 to 4, the
    // subquery gives 1 and only that row goes. In a shorter log it gives NULL, which matches no
    // row.
    this.sql.run(
      'DELETE FROM relop WHERE user = ? AND time <= (SELECT time FROM relop WHERE user = ? ORDER BY time DESC LIMIT 1 OFFSET ?)',
      user,
      user,
      limits.relations.logged,
    )
  }

  #has(query: string, user: string, other: string): boolean {
    return this.sql.get(query, user, other) !== undefined
  }

  /**
   * The query must name its column `id`.
   */
  #ids(query: string, user: string): string[] {
    return this.sql.all<{ id: string }>(query, user).map(row => row.id)
  }
}
