import { Answers } from './answers.ts'
import { Bulletins, Daily, FileList, Gifts, Stories } from './belongings.ts'
import { Contests } from './contests.ts'
import { Lines } from './lines.ts'
import { Matches } from './matches.ts'
import { Notes } from './notes.ts'
import { Relations } from './relations.ts'
import { steps } from './schema.ts'
import { Sql } from './sql.ts'
import { Users } from './users.ts'

/** Everything that outlives the process. No query stands outside this folder. */
export class Store {
  readonly sql: Sql
  readonly answers: Answers
  readonly users: Users
  readonly relations: Relations
  readonly lines: Lines
  readonly matches: Matches
  readonly contests: Contests
  readonly notes: Notes
  readonly gifts: Gifts
  readonly daily: Daily
  readonly stories: Stories
  readonly files: FileList
  readonly bulletins: Bulletins
  /** Last time that `tick` gave, and the part of it that is stored. */
  #tick: number
  #storedTick: number

  constructor(
    path: string,
    readonly now: () => number,
  ) {
    const sql = new Sql(path)
    sql.upgrade(steps)
    this.sql = sql
    this.#tick = this.#storedTick = this.#mark('tick')
    this.answers = new Answers(sql)
    this.users = new Users(sql)
    this.relations = new Relations(sql, () => this.tick())
    this.lines = new Lines(sql)
    this.matches = new Matches(sql)
    this.contests = new Contests(sql)
    this.notes = new Notes(sql)
    this.gifts = new Gifts(sql)
    this.daily = new Daily(sql)
    this.stories = new Stories(sql)
    this.files = new FileList(sql)
    this.bulletins = new Bulletins(sql)
    sql.beforeCommit = () => {
      if (this.#tick !== this.#storedTick) this.#setMark('tick', this.#tick)
      this.#storedTick = this.#tick
    }
    sql.onUndo = () => {
      this.users.forget()
      this.#storedTick = 0
    }
  }

  /** One transaction: all changes of `work` or none. */
  write<T>(work: () => T): T {
    return this.sql.write(work)
  }

  /** The time for an entry of a log or list: now, or just after the last one, so that no two are ever equal. */
  tick(): number {
    this.#tick = Math.max(Math.floor(this.now()), this.#tick + 1)
    return this.#tick
  }

  /** The last time that an entry got. */
  get lastTick(): number {
    return this.#tick
  }

  /** An id that no player has had before. */
  nextUserId(): string {
    const id = Math.max(this.#mark('user') + 1, 100_001)
    this.#setMark('user', id)
    return String(id)
  }

  /** Removes a player with all that is his. Who followed him, or was followed, learns of it by his log. */
  forget(id: string) {
    const { relations, users } = this
    for (const fan of relations.fans(id)) relations.setLike(fan, id, 0)
    for (const other of relations.likes(id)) relations.setLike(id, other, 0)
    users.delete(id)
  }

  close() {
    this.sql.close()
  }

  #mark(name: string): number {
    return this.sql.get<{ value: number }>('SELECT value FROM mark WHERE name = ?', name)?.value ?? 0
  }

  #setMark(name: string, value: number) {
    this.sql.run('INSERT OR REPLACE INTO mark (name, value) VALUES (?, ?)', name, value)
  }
}
