import { SECOND } from '../time.ts'
import { Contests } from './contests.ts'
import { ChatLogs } from './lines.ts'
import { Matches } from './matches.ts'
import { Notes } from './notes.ts'
import { Bulletins, DailyCounters, FileList, Gifts, Stories } from './playerData.ts'
import { Relations } from './relations.ts'
import { ReplyCache } from './replies.ts'
import { migrations } from './schema.ts'
import { Sql } from './sql.ts'
import { Users } from './users.ts'

/** The database, in which everything is kept that outlives the process. All SQL is in this folder. */
export class Store {
  readonly sql: Sql
  readonly replies: ReplyCache
  readonly users: Users
  readonly relations: Relations
  readonly lines: ChatLogs
  readonly matches: Matches
  readonly contests: Contests
  readonly notes: Notes
  readonly gifts: Gifts
  readonly daily: DailyCounters
  readonly stories: Stories
  readonly files: FileList
  readonly bulletins: Bulletins
  /** The last time that `uniqueTime` has returned, and the last one that is stored in the database. */
  #lastTime: number
  #storedTime: number

  constructor(
    path: string,
    readonly now: () => number,
  ) {
    const sql = new Sql(path)
    sql.migrate(migrations)
    this.sql = sql
    this.#lastTime = this.#storedTime = this.#counter('tick')
    this.replies = new ReplyCache(sql)
    this.users = new Users(sql)
    this.relations = new Relations(sql, () => this.uniqueTime())
    this.lines = new ChatLogs(sql)
    this.matches = new Matches(sql)
    this.contests = new Contests(sql)
    this.notes = new Notes(sql)
    this.gifts = new Gifts(sql)
    this.daily = new DailyCounters(sql)
    this.stories = new Stories(sql)
    this.files = new FileList(sql)
    this.bulletins = new Bulletins(sql)
    sql.beforeCommit = () => {
      const before = this.#storedTime
      if (this.#lastTime === before) return
      this.#setCounter('tick', this.#lastTime)
      this.#storedTime = this.#lastTime
      sql.onRollback(() => {
        this.#storedTime = before
      })
    }
  }

  /** Runs `work` as one transaction: all of its changes are stored, or none. */
  write<T>(work: () => T): T {
    return this.sql.write(work)
  }

  /** The time for an entry of a log or list: now, or just after the last entry, so that no two times are equal. */
  uniqueTime(): number {
    this.#lastTime = Math.max(Math.floor(this.now()), this.#lastTime + 1)
    return this.#lastTime
  }

  /** The last time that `uniqueTime` has returned. */
  get lastTime(): number {
    return this.#lastTime
  }

  /**
   * Returns a new user id, short enough to type. Ids grow with the clock, so that none comes again even after a loss of
   * data, unless newcomers came faster than one in ten seconds.
   */
  nextUserId(): string {
    const byClock = Math.floor((this.now() - Date.UTC(2026, 0, 1)) / (10 * SECOND))
    const id = Math.max(this.#counter('user') + 1, byClock, 100_001)
    this.#setCounter('user', id)
    return String(id)
  }

  /** Deletes a player and all his data. His followers, and those whom he followed, find that in their logs. */
  deleteUser(id: string) {
    const { relations, users, notes } = this
    for (const fan of relations.fans(id)) relations.setLike(fan, id, 0)
    for (const other of relations.likes(id)) relations.setLike(id, other, 0)
    notes.deleteAllOf(id)
    users.delete(id)
  }

  close() {
    this.sql.close()
  }

  #counter(name: string): number {
    return this.sql.get<{ value: number }>('SELECT value FROM mark WHERE name = ?', name)?.value ?? 0
  }

  #setCounter(name: string, value: number) {
    this.sql.run('INSERT OR REPLACE INTO mark (name, value) VALUES (?, ?)', name, value)
  }
}
