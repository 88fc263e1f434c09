import type { AlbumPhoto, Position } from '#protocol/records.ts'
import type { Sql, Value } from './sql.ts'

export interface StoredQuest {
  startTime: number
  questIdx: number
  codeName: string
  curStage: number
  counter: number
  /** The quest before this one. Its reward can be claimed until the player's device has taken the new quest. */
  before?: StoredQuest
}

/** Days on which a player has signed in, and the rewards of the month that he has taken. */
export interface SignIns {
  /** Days of the present period on which the player has signed in, counted from his registration. */
  days: number[]
  /** The present month as "2026-1", how many of its days were signed, and which of its rewards were taken. */
  month: string
  count: number
  taken: number[]
}

export interface User {
  id: string
  guest: number
  bot: number
  /** SHA-256 of the digest by which a guest's device proves itself. */
  guestKey: string | null
  tag: string
  tagTime: number
  salt: string
  /** Slow hash of the right answer to `tag` and `tagTime`; "" for an account without a password. */
  hash: string
  phone: string | null
  invitedBy: string | null
  /** SHA-256 of the valid login token. */
  token: string | null
  tokenTime: number
  device: string
  deviceType: string
  deviceId: string
  /** Names of the things that the game shows a player only once, and has shown him. */
  touchs: string[]
  lang: string
  region: string
  regTime: number
  activeTime: number
  name: string
  gender: string
  birthday: string
  photo: string
  intro: string
  hobby: string
  residence: string
  more: Partial<
    Record<'school' | 'company' | 'occupation' | 'birthplace' | 'playPlace' | 'maritalStatus', string>
  >
  album: AlbumPhoto[]
  infoTime: number
  decal: string
  quickHi: number
  lat: number | null
  lon: number | null
  posTime: number
  medals: Record<string, number>
  marks: string[]
  opts: Record<string, string | number>
  chip: number
  gem: number
  quorl: number
  win: number
  lose: number
  draw: number
  streak: number
  maxStreak: number
  /** Time of the newest chat line that has reached one of the player's devices. */
  chatSeen: number
  /** Time of the newest chat line from a stranger that has reached one of the player's devices. */
  acstSeen: number
  gemTime: number
  /** Time when the player last won a stake. */
  stakeWinTime: number
  quest: StoredQuest | null
  sign: SignIns
}

const defaults: Omit<User, 'id'> = {
  guest: 1,
  bot: 0,
  guestKey: null,
  tag: '',
  tagTime: 0,
  salt: '',
  hash: '',
  phone: null,
  invitedBy: null,
  token: null,
  tokenTime: 0,
  device: '',
  deviceType: '',
  deviceId: '',
  touchs: [],
  lang: 'CN',
  region: '',
  regTime: 0,
  activeTime: 0,
  name: '',
  gender: 'M',
  birthday: '',
  photo: 'avt/user',
  intro: '',
  hobby: '',
  residence: '',
  more: {},
  album: [],
  infoTime: 0,
  decal: 'Standard',
  quickHi: 0,
  lat: null,
  lon: null,
  posTime: 0,
  medals: {},
  marks: [],
  opts: {},
  chip: 1000,
  gem: 20,
  quorl: 0,
  win: 0,
  lose: 0,
  draw: 0,
  streak: 0,
  maxStreak: 0,
  chatSeen: 0,
  acstSeen: 0,
  gemTime: 0,
  stakeWinTime: 0,
  quest: null,
  sign: { days: [], month: '', count: 0, taken: [] },
}
const columns = ['id', ...Object.keys(defaults)] as (keyof User)[]
const json = new Set<keyof User>(['more', 'album', 'medals', 'marks', 'opts', 'touchs', 'quest', 'sign'])
const stored = (key: keyof User, value: unknown) => (json.has(key) ? JSON.stringify(value) : value) as Value

/** Largest number of players that are cached in memory. */
const MAX_CACHED = 10_000

/** Tables with rows that belong to a player, and the column with his id. His notes and files are handled apart. */
const owned = [
  ['daily', 'user'],
  ['rel', 'user'],
  ['rel', 'other'],
  ['relop', 'user'],
  ['wrote', '"from"'],
  ['wrote', '"to"'],
  ['line', 'owner'],
  ['stage', 'user'],
  ['story', 'user'],
  ['gift', 'user'],
  ['comment', 'user'],
  ['laud', 'user'],
  ['best', 'user'],
] as const

export class Users {
  /** Rows as stored, in the order in which they were first read. Cached rows are never changed in place. */
  readonly #cache = new Map<string, User>()

  constructor(readonly sql: Sql) {}

  get(id: string): Readonly<User> | undefined {
    const known = this.#cache.get(id)
    if (known) return known
    const row = this.sql.get<Record<string, unknown>>(`SELECT ${columns} FROM user WHERE id = ?`, id)
    return row && this.#addToCache(fromRow(row))
  }

  getOrThrow(id: string): Readonly<User> {
    const user = this.get(id)
    if (!user) throw new Error(`no user ${id}`)
    return user
  }

  byGuestKey(key: string): Readonly<User> | undefined {
    return this.#one('SELECT id FROM user WHERE guestKey = ?', key)
  }

  byPhone(phone: string): Readonly<User> | undefined {
    return this.#one('SELECT id FROM user WHERE phone = ?', phone)
  }

  add(id: string, fields: Partial<User>): Readonly<User> {
    const user: User = { ...defaults, ...fields, id }
    this.sql.run(
      `INSERT INTO user (${columns}) VALUES (${columns.map(() => '?')})`,
      ...columns.map(key => stored(key, user[key])),
    )
    return this.#addToCache(user)
  }

  change(id: string, fields: Partial<Omit<User, 'id'>>): Readonly<User> {
    const user = this.getOrThrow(id)
    const keys = (Object.keys(fields) as (keyof User)[]).filter(key => Object.hasOwn(defaults, key))
    if (keys.length === 0) return user
    // One query for each field. Clients could name them in thousands of combinations, and each query stays in memory.
    for (const key of keys)
      this.sql.run(
        `UPDATE user SET ${key} = ? WHERE id = ?`,
        stored(key, fields[key as keyof typeof fields]),
        id,
      )
    return this.#addToCache({ ...user, ...fields })
  }

  /** Adds chips and gems, or takes them when the numbers are negative. No balance falls below 0. */
  pay(id: string, { chip = 0, gem = 0 }: { chip?: number; gem?: number }): Readonly<User> {
    const user = this.getOrThrow(id)
    if (user.bot) return user
    return this.change(id, { chip: Math.max(0, user.chip + chip), gem: Math.max(0, user.gem + gem) })
  }

  invitedBy(id: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM user WHERE invitedBy = ?', id)!.n
  }

  bots(): string[] {
    return this.#ids('SELECT id FROM user WHERE bot = 1')
  }

  /** Players who have been online since a time, the latest first. */
  activeSince(time: number, count: number): string[] {
    return this.#ids(
      'SELECT id FROM user WHERE bot = 0 AND activeTime >= ? ORDER BY activeTime DESC LIMIT ?',
      time,
      count,
    )
  }

  /** The nearest players to a point who have shared their position since a time, and where neither blocks the other. */
  near(asker: string, from: Position, gender: 'A' | 'M' | 'F', since: number, count: number) {
    // Searches in growing circles, so that few players are compared in a crowded place.
    for (let reach = 0.1; ; reach *= 4) {
      const found = this.#within(reach, asker, from, gender, since, count)
      if (found.length === count || reach > 180) return found
    }
  }

  /** `reach`: radius in degrees of arc. */
  #within(
    reach: number,
    asker: string,
    [lat, lon]: Position,
    gender: 'A' | 'M' | 'F',
    since: number,
    count: number,
  ): { id: string; place: Position }[] {
    return this.sql
      .all<{ id: string; lat: number; lon: number }>(
        `SELECT id, lat, lon,
           sin(radians(lat)) * sin(radians(?)) + cos(radians(lat)) * cos(radians(?)) * cos(radians(lon - ?)) AS cosine
         FROM user
         -- The plus keeps the search from the index of bots.
         WHERE lat BETWEEN ? AND ? AND +bot = 0 AND posTime >= ? AND id <> ? AND (? = 'A' OR (gender = 'F') = (? = 'F'))
           AND cosine >= cos(radians(?)) - 1e-12
           AND id NOT IN (SELECT other FROM rel WHERE user = ? AND block = 1 UNION SELECT user FROM rel WHERE other = ? AND block = 1)
         ORDER BY cosine DESC, id LIMIT ?`,
        lat,
        lat,
        lon,
        lat - reach,
        lat + reach,
        since,
        asker,
        gender,
        gender,
        Math.min(reach, 180),
        asker,
        asker,
        count,
      )
      .map(({ id, lat, lon }) => ({ id, place: [lat, lon] }))
  }

  /**
   * The next guest after `after`, in the order of last activity, who has been away since `before`. `isAbandoned`: he
   * has no friends, and is in no running match or invitation.
   */
  guestAway(
    after: { id: string; activeTime: number },
    before: number,
  ): { id: string; activeTime: number; isAbandoned: 0 | 1 } | undefined {
    return this.sql.get(
      `SELECT id, activeTime,
         NOT EXISTS (SELECT 1 FROM rel a JOIN rel b ON b.user = a.other AND b.other = a.user
           WHERE a.user = user.id AND a."like" = 1 AND b."like" = 1)
         AND NOT EXISTS (SELECT 1 FROM match WHERE seat0 = user.id AND endTime = 0)
         AND NOT EXISTS (SELECT 1 FROM match WHERE seat1 = user.id AND endTime = 0)
         AND NOT EXISTS (SELECT 1 FROM invite WHERE "from" = user.id OR "to" = user.id) AS isAbandoned
       FROM user WHERE bot = 0 AND activeTime >= ? AND (activeTime, id) > (?, ?) AND activeTime < ? AND guest = 1
       ORDER BY activeTime, id LIMIT 1`,
      after.activeTime,
      after.activeTime,
      after.id,
      before,
    )
  }

  /** Deletes a player with all his data except his notes. */
  delete(id: string) {
    for (const [table, column] of owned) this.sql.run(`DELETE FROM ${table} WHERE ${column} = ?`, id)
    this.sql.run('UPDATE file SET used = 0 WHERE owner = ?', id)
    this.sql.run('DELETE FROM user WHERE id = ?', id)
    this.#cache.delete(id)
  }

  #one(query: string, value: string): Readonly<User> | undefined {
    const row = this.sql.get<{ id: string }>(query, value)
    return row && this.get(row.id)
  }

  #ids(query: string, ...values: Value[]): string[] {
    return this.sql.all<{ id: string }>(query, ...values).map(row => row.id)
  }

  #addToCache(user: User): User {
    this.#cache.set(user.id, user)
    const [first] = this.#cache.keys()
    if (this.#cache.size > MAX_CACHED) this.#cache.delete(first)
    // If the transaction fails, this user is read again. The others stay cached, since reading all of them again would
    // take long.
    if (this.sql.begun) this.sql.onRollback(() => this.#cache.delete(user.id))
    return user
  }
}

const fromRow = (row: Record<string, unknown>) =>
  Object.fromEntries(
    columns.map(key => [key, json.has(key) ? JSON.parse(row[key] as string) : row[key]]),
  ) as unknown as User
