import { deflateRawSync, inflateRawSync } from 'node:zlib'
import type { JsonRecord } from '#protocol/check.ts'
import type { InviteRule, Move, Rule } from '#protocol/records.ts'
import type { Sql, Value } from './sql.ts'

export interface Invite {
  from: string
  to: string
  rule: InviteRule
  text: string
  bid: number
  time: number
}

export interface Match {
  id: string
  kind: 'live' | 'turn' | 'contest'
  /** Seat 0 breaks. A contest has one seat; a bot sits on seat 1. */
  users: string[]
  bot: number
  dizzy: number
  ar: number
  rule: Rule
  /** Stake of each player. */
  chip: number
  /** The current round, and the player whose turn it is. */
  round: number
  curUser: string
  lastAck: number
  /** How often each seat has used the master view, and the round in which it did so last. */
  master: { uses: number[]; rounds: number[] }
  time: number
  endTime: number
  winner: string
  /** Tag of the contest that the match belongs to. */
  tag: string
  /** Whether a stroke has been played. */
  struck: number
  /** Bytes of the match's states and moves, by the seat that has played the rounds. */
  sizes: number[]
  /** Time before which a win against the bot does not count. */
  beatableFrom: number
  /** In a contest: number of strokes that have potted a golden ball, and whether the second chance was used. */
  golden: number
  cheated: number
}

export interface Round {
  round: number
  user: string
  /** State of the table at the start of the round. */
  init: JsonRecord
  /** Null until the round has ended. */
  moves: Move[] | null
  synced: 0 | 1
}

type Row = Omit<Match, 'users' | 'rule' | 'master' | 'sizes'> & {
  seat0: string
  seat1: string
  size0: number
  size1: number
  rule: string
  master: string
}

function toMatch(row: Row): Match {
  const { seat0, seat1, size0, size1, rule, master, ...rest } = row
  return {
    ...rest,
    users: seat1 ? [seat0, seat1] : [seat0],
    rule: JSON.parse(rule),
    master: JSON.parse(master),
    sizes: [size0, size1],
  }
}

/** The default level 6 takes much longer for some texts, and makes them hardly shorter. */
const PACKING = { level: 4 }

const columns =
  'id, kind, seat0, seat1, bot, dizzy, ar, rule, chip, round, curUser, lastAck, master, time, endTime, winner, tag, struck, size0, size1, beatableFrom, golden, cheated'
/**
 * Query for a player's matches on either seat, with "#" for the seat's number in `where`. A single SELECT over both
 * columns would not use their indexes.
 */
const ofPlayer = (where: string) =>
  `SELECT ${columns} FROM match WHERE seat0 = ? AND ${where.replaceAll('#', '0')}
   UNION SELECT ${columns} FROM match WHERE seat1 = ? AND ${where.replaceAll('#', '1')}`

export class Matches {
  constructor(readonly sql: Sql) {}

  get(id: string): Match | undefined {
    const row = this.sql.get<Row>(`SELECT ${columns} FROM match WHERE id = ?`, id)
    return row && toMatch(row)
  }

  add(match: Match) {
    this.sql.run(
      `INSERT INTO match (${columns}, hidden0, hidden1) VALUES (${'?, '.repeat(23)}0, 0)`,
      match.id,
      match.kind,
      match.users[0],
      match.users[1] ?? '',
      match.bot,
      match.dizzy,
      match.ar,
      JSON.stringify(match.rule),
      match.chip,
      match.round,
      match.curUser,
      match.lastAck,
      JSON.stringify(match.master),
      match.time,
      match.endTime,
      match.winner,
      match.tag,
      match.struck,
      ...match.sizes,
      match.beatableFrom,
      match.golden,
      match.cheated,
    )
  }

  /** A player's running matches, without contests. */
  running(user: string): Match[] {
    return this.#list(`${ofPlayer("endTime = 0 AND kind <> 'contest'")}`, user, user)
  }

  /** A player's newest finished matches. Those that he has removed from his list are only included with `all`. */
  over(user: string, count: number, all = false): Match[] {
    return this.#list(
      `${ofPlayer(`endTime > 0 AND kind <> 'contest'${all ? '' : ' AND hidden# = 0'}`)} ORDER BY endTime DESC LIMIT ?`,
      user,
      user,
      count,
    )
  }

  /** Whether a player has lost his last `count` matches. */
  lostLast(user: string, count: number): boolean {
    const last = this.over(user, count, true)
    return last.length === count && last.every(({ winner }) => winner !== user && winner !== 'DRAW')
  }

  hide(id: string, seat: number) {
    this.sql.run(`UPDATE match SET ${seat === 0 ? 'hidden0' : 'hidden1'} = 1 WHERE id = ?`, id)
  }

  /** Stores the fields that change while a match is played. */
  update(match: Match) {
    this.sql.run(
      `UPDATE match SET seat0 = ?, seat1 = ?, bot = ?, round = ?, curUser = ?, lastAck = ?, master = ?, time = ?,
         endTime = ?, winner = ?, struck = ?, size0 = ?, size1 = ?, beatableFrom = ?, golden = ?, cheated = ? WHERE id = ?`,
      match.users[0],
      match.users[1] ?? '',
      match.bot,
      match.round,
      match.curUser,
      match.lastAck,
      JSON.stringify(match.master),
      match.time,
      match.endTime,
      match.winner,
      match.struck,
      ...match.sizes,
      match.beatableFrom,
      match.golden,
      match.cheated,
      match.id,
    )
  }

  /** Running matches of a kind, with or without a stroke, that have not changed since a time. */
  *stale(kind: Match['kind'], struck: 0 | 1, since: number): Generator<Match> {
    const next = (after: number) =>
      this.#list(
        `SELECT ${columns} FROM match WHERE endTime = 0 AND kind = ? AND struck = ? AND time > ? AND time <= ?
           ORDER BY time LIMIT 100`,
        kind,
        struck,
        after,
        since,
      )
    for (let some = next(0); some.length > 0; some = next(some.at(-1)!.time)) yield* some
  }

  /**
   * Deletes matches that nothing refers to any more: they are not among the newest of a player, in no note and in no
   * ranking. Each call looks at some that ended between `after` and `before`, and returns the end time of the last of
   * them; 0 when there are none.
   */
  deleteForgotten(after: number, before: number, newest: number): number {
    const newer = (seat: 0 | 1, other: 0 | 1) =>
      `(SELECT count(*) FROM (SELECT 1 FROM match n
         WHERE n.seat${other} = m.seat${seat} AND n.endTime > m.endTime LIMIT ${newest}))`
    const isOld = (seat: 0 | 1) => `${newer(seat, 0)} + ${newer(seat, 1)} >= ${newest}`
    const some = this.sql.all<{ id: string; endTime: number; isForgotten: 0 | 1 }>(
      `SELECT id, endTime, NOT EXISTS (SELECT 1 FROM note WHERE note.match = m.id)
         AND NOT EXISTS (SELECT 1 FROM best WHERE best.tag = m.tag AND best.user = m.seat0 AND best.match = m.id)
         AND (kind = 'contest' OR (${isOld(0)} AND ${isOld(1)})) AS isForgotten
       FROM match m WHERE endTime > ? AND endTime < ? ORDER BY endTime LIMIT 20`,
      after,
      before,
    )
    for (const { id, isForgotten } of some) if (isForgotten) this.delete(id)
    return some.at(-1)?.endTime ?? 0
  }

  delete(id: string) {
    this.sql.run('DELETE FROM round WHERE match = ?', id)
    this.sql.run('DELETE FROM match WHERE id = ?', id)
  }

  /** A player's newest game of a contest. */
  lastTry(user: string, tag: string): Match | undefined {
    return this.#list(
      `SELECT ${columns} FROM match WHERE seat0 = ? AND tag = ? AND tag <> '' ORDER BY time DESC LIMIT 1`,
      user,
      tag,
    )[0]
  }

  /** Running live matches that have changed since a time, the latest first. */
  live(since: number, count: number): Match[] {
    return this.#list(
      `SELECT ${columns} FROM match WHERE endTime = 0 AND kind = 'live' AND time > ? ORDER BY time DESC LIMIT ?`,
      since,
      count,
    )
  }

  /** The player of a round. */
  playerOf(match: string, round: number): string {
    return this.sql.get<{ user: string }>(
      'SELECT user FROM round WHERE match = ? AND round = ?',
      match,
      round,
    )!.user
  }

  /** The table at the start of a round. */
  stateAt(match: string, round: number): JsonRecord {
    const { init } = this.sql.get<{ init: string }>(
      'SELECT init FROM round WHERE match = ? AND round = ?',
      match,
      round,
    )!
    return JSON.parse(init)
  }

  /** Rounds from `first` on, each read when it is needed. */
  *rounds(match: string, first: number, count: number): Generator<Round> {
    for (let round = first; round < first + count; round++) {
      const row = this.sql.get<Pick<Round, 'user' | 'synced'> & { init: string; moves: Uint8Array | null }>(
        'SELECT user, init, moves, synced FROM round WHERE match = ? AND round = ?',
        match,
        round,
      )
      if (!row) return
      // Each field by name, since the driver adds one of its own to the row.
      const { user, synced, init, moves } = row
      yield {
        round,
        user,
        synced,
        init: JSON.parse(init),
        moves: moves && JSON.parse(inflateRawSync(moves).toString()),
      }
    }
  }

  /** Who played each round, and the numbers of the balls that lay on the table at its start; none in round 0. */
  ballsByRound(match: string): { user: string; balls: Set<number> }[] {
    return this.sql
      .all<{ user: string; balls: string }>(
        `SELECT user, (SELECT json_group_array(json_extract(value, '$.idx')) FROM json_each(init, '$.balls')) AS balls
           FROM round WHERE match = ? ORDER BY round`,
        match,
      )
      .map(({ user, balls }) => ({ user, balls: new Set(JSON.parse(balls)) }))
  }

  /** First round of the turn that a round belongs to. The round before it was the other player's. */
  turnStart(match: string, round: number, user: string): number {
    const before = this.sql.get<{ last: number | null }>(
      'SELECT max(round) AS last FROM round WHERE match = ? AND round < ? AND user <> ?',
      match,
      round,
      user,
    )
    return (before?.last ?? -1) + 1
  }

  /** Stores the moves of a finished round, given as JSON. Returns the number of bytes in the database. */
  endRound(match: string, round: number, moves: string, synced: 0 | 1): number {
    const packed = deflateRawSync(moves, PACKING)
    this.sql.run(
      'UPDATE round SET moves = ?, synced = ? WHERE match = ? AND round = ?',
      packed,
      synced,
      match,
      round,
    )
    return packed.length
  }

  /**
   * Removes the moves that were only for show from the long rounds of a finished match. The last round keeps them,
   * since somebody may still be watching it.
   */
  compact({ id, round: end }: Match) {
    const long = this.sql.all<{ round: number }>(
      'SELECT round FROM round WHERE match = ? AND round < ? AND length(moves) > 2000',
      id,
      end - 1,
    )
    for (const { round } of long) {
      const [{ moves, synced }] = this.rounds(id, round, 1)
      const kept = moves && moves.length > 200 && moves.filter(move => move.type !== 'fx')
      if (kept && kept.length < moves.length) this.endRound(id, round, JSON.stringify(kept), synced)
    }
  }

  setSynced(match: string, round: number) {
    this.sql.run('UPDATE round SET synced = 1 WHERE match = ? AND round = ?', match, round)
  }

  setRoundUser(match: string, round: number, user: string) {
    this.sql.run('UPDATE round SET user = ? WHERE match = ? AND round = ?', user, match, round)
  }

  addRound(match: string, round: number, user: string, init: string) {
    this.sql.run(
      'INSERT INTO round (match, round, user, init, moves, synced) VALUES (?, ?, ?, ?, NULL, 0)',
      match,
      round,
      user,
      init,
    )
  }

  invite(from: string, to: string): Invite | undefined {
    return this.#invites('SELECT * FROM invite WHERE "from" = ? AND "to" = ?', from, to)[0]
  }

  invitesFrom(user: string): Invite[] {
    return this.#invites('SELECT * FROM invite WHERE "from" = ? ORDER BY time', user)
  }

  /** The newest invitations to a player, in the order in which they came. */
  invitesTo(user: string, count: number): Invite[] {
    return this.#invites(
      'SELECT * FROM invite WHERE "to" = ? ORDER BY time DESC LIMIT ?',
      user,
      count,
    ).reverse()
  }

  /** Some of the invitations from before a time. */
  invitesBefore(time: number): Invite[] {
    return this.#invites('SELECT * FROM invite WHERE time < ? LIMIT 100', time)
  }

  addInvite({ from, to, rule, text, bid, time }: Invite) {
    this.sql.run(
      'INSERT INTO invite ("from", "to", rule, text, bid, time) VALUES (?, ?, ?, ?, ?, ?)',
      from,
      to,
      JSON.stringify(rule),
      text,
      bid,
      time,
    )
  }

  deleteInvite({ from, to }: Invite) {
    this.sql.run('DELETE FROM invite WHERE "from" = ? AND "to" = ?', from, to)
  }

  #list(query: string, ...values: Value[]): Match[] {
    return this.sql.all<Row>(query, ...values).map(toMatch)
  }

  #invites(query: string, ...values: Value[]): Invite[] {
    return this.sql
      .all<Omit<Invite, 'rule'> & { rule: string }>(query, ...values)
      .map(row => ({ ...row, rule: JSON.parse(row.rule) }))
  }
}
