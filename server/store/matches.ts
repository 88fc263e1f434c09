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
  /** The open round and who plays it. */
  round: number
  curUser: string
  lastAck: number
  /** Uses of the master view and the round of the last one, by seat. */
  master: { uses: number[]; rounds: number[] }
  time: number
  endTime: number
  winner: string
  /** Tag of its contest. */
  tag: string
  /** Whether a stroke has been seen in it. */
  struck: number
  /** Bytes of its states and moves, by the seat whose rounds they end. */
  sizes: number[]
  /** Until then a win against the bot in it does not count. */
  beatableFrom: number
  /** Of a contest: strokes that have potted a golden ball, and whether the second chance was taken. */
  golden: number
  cheated: number
}

export interface Round {
  round: number
  user: string
  /** State of the table at its start. */
  init: JsonRecord
  /** Once it has ended. */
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

/** The usual level 6 takes much longer for some texts, and they get hardly shorter. */
const PACKING = { level: 4 }

const columns =
  'id, kind, seat0, seat1, bot, dizzy, ar, rule, chip, round, curUser, lastAck, master, time, endTime, winner, tag, struck, size0, size1, beatableFrom, golden, cheated'
/** Matches of both seats; a query over either column would not use their indexes. */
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

  /** Running games of a player but contests. */
  running(user: string): Match[] {
    return this.#list(`${ofPlayer("endTime = 0 AND kind <> 'contest'")}`, user, user)
  }

  /** The newest finished games that he has not removed from his list, or with those. */
  over(user: string, count: number, all = false): Match[] {
    return this.#list(
      `${ofPlayer(`endTime > 0 AND kind <> 'contest'${all ? '' : ' AND hidden# = 0'}`)} ORDER BY endTime DESC LIMIT ?`,
      user,
      user,
      count,
    )
  }

  /** Whether he has lost his last games, so many at least. */
  lostLast(user: string, count: number): boolean {
    const last = this.over(user, count, true)
    return last.length === count && last.every(({ winner }) => winner !== user && winner !== 'DRAW')
  }

  hide(id: string, seat: number) {
    this.sql.run(`UPDATE match SET ${seat === 0 ? 'hidden0' : 'hidden1'} = 1 WHERE id = ?`, id)
  }

  /** Writes what changes while a match is played. */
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

  /** Running matches of a kind, with or without a stroke, in which nothing has happened since a time. */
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
   * Looks at the next matches that ended between two times, and deletes those to which nothing refers any more: they are
   * not among the newest of a player, in no note, and in no list of a contest. Gives when the last one ended; 0 without any.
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

  /** Live matches that are being played and have changed since a time, the latest first. */
  live(since: number, count: number): Match[] {
    return this.#list(
      `SELECT ${columns} FROM match WHERE endTime = 0 AND kind = 'live' AND time > ? ORDER BY time DESC LIMIT ?`,
      since,
      count,
    )
  }

  /** Who has played a round. */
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

  /** Rounds from a number on, each read when it is wanted. */
  *rounds(match: string, first: number, count: number): Generator<Round> {
    for (let round = first; round < first + count; round++) {
      const row = this.sql.get<Omit<Round, 'init' | 'moves'> & { init: string; moves: Uint8Array | null }>(
        'SELECT round, user, init, moves, synced FROM round WHERE match = ? AND round = ?',
        match,
        round,
      )
      if (!row) return
      const { init, moves, ...rest } = row
      yield {
        ...rest,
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

  /** First round of the turn in which a round was played: the rounds before it are the other player's. */
  turnStart(match: string, round: number, user: string): number {
    const before = this.sql.get<{ last: number | null }>(
      'SELECT max(round) AS last FROM round WHERE match = ? AND round < ? AND user <> ?',
      match,
      round,
      user,
    )
    return (before?.last ?? -1) + 1
  }

  /** `moves` as JSON. Gives the number of bytes that are stored. */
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
   * The long rounds of a finished match lose the moves that were only shown; not the last one, which somebody may still be
   * watching.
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

  /** The newest ones to a player, those in the order in which they came. */
  invitesTo(user: string, count: number): Invite[] {
    return this.#invites(
      'SELECT * FROM invite WHERE "to" = ? ORDER BY time DESC LIMIT ?',
      user,
      count,
    ).reverse()
  }

  /** Some of them. */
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
