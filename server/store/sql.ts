import Database from 'libsql'

export type Value = string | number | null | Uint8Array
type Statement = { values: number; statement: Database.Statement }

/** Rows that `deleteSome` deletes at once. */
const PIECE = 1000

/**
 * The only access to the database. Values are always bound, never written into a query. Changes need an open
 * `write`, which makes them one transaction; it begins with the first change, so that reading costs nothing.
 */
export class Sql {
  readonly #db: Database.Database
  readonly #statements = new Map<string, Statement>()
  #writing: 'no' | 'ready' | 'begun' = 'no'
  /** Runs before a transaction is committed. */
  beforeCommit = () => {}
  /** What takes back the open transaction's changes in memory. */
  #restores: (() => void)[] = []

  constructor(path: string) {
    this.#db = new Database(path)
    try {
      // What players own is also known in memory, so a second server would write over what this one has stored.
      this.#db.exec('PRAGMA locking_mode = EXCLUSIVE')
      this.#db.exec('PRAGMA journal_mode = WAL')
    } catch (error) {
      this.#db.close()
      throw new Error(`${path} cannot be opened; perhaps another server is using it`, { cause: error })
    }
    // What was answered outlives a power cut, too.
    this.#db.exec('PRAGMA synchronous = FULL')
  }

  /** Applies the migrations that the file lacks, in order and in one transaction, and stores their count. */
  migrate(migrations: readonly string[]) {
    const { user_version: done } = this.get<{ user_version: number }>('PRAGMA user_version')!
    if (done > migrations.length) {
      throw new Error(
        `the database is of version ${done}, this server knows versions up to ${migrations.length}`,
      )
    }
    if (done === migrations.length) return
    this.#db.exec('BEGIN IMMEDIATE')
    try {
      for (const migration of migrations.slice(done)) this.#db.exec(migration)
      this.#db.exec(`PRAGMA user_version = ${migrations.length}`)
      this.#db.exec('COMMIT')
    } catch (error) {
      this.#rollBack()
      throw error
    }
  }

  get<T>(text: string, ...values: Value[]): T | undefined {
    return this.#prepared(text, values).get(...values) as T | undefined
  }

  all<T>(text: string, ...values: Value[]): T[] {
    return this.#prepared(text, values).all(...values) as T[]
  }

  /** Changes rows and gives their number. */
  run(text: string, ...values: Value[]): number {
    if (this.#writing === 'no') throw new Error(`change outside a write: ${text}`)
    const statement = this.#prepared(text, values)
    if (this.#writing === 'ready') {
      this.#db.exec('BEGIN IMMEDIATE')
      this.#writing = 'begun'
    }
    return statement.run(...values).changes
  }

  /** Deletes some of the rows in question, and gives their number. `key`: the table's primary key, or `rowid`. */
  deleteSome(table: string, key: string, where: string, ...values: Value[]): number {
    return this.run(
      `DELETE FROM ${table} WHERE (${key}) IN (SELECT ${key} FROM ${table} WHERE ${where} LIMIT ${PIECE})`,
      ...values,
    )
  }

  /** Everything that `work` changes is stored, or nothing when it throws. A write within a write is part of it. */
  write<T>(work: () => T): T {
    if (this.#writing !== 'no') return work()
    this.#writing = 'ready'
    try {
      const result = work()
      if (this.begun) {
        this.beforeCommit()
        this.#db.exec('COMMIT')
      }
      return result
    } catch (error) {
      try {
        if (this.begun) this.#rollBack()
      } finally {
        this.#writing = 'no'
        for (const restore of this.#restores.reverse()) restore()
      }
      throw error
    } finally {
      this.#writing = 'no'
      this.#restores = []
    }
  }

  /** Says how to take back a change in memory if the open transaction fails. */
  onRollback(restore: () => void) {
    if (this.#writing !== 'no') this.#restores.push(restore)
  }

  get begun(): boolean {
    return this.#writing === 'begun'
  }

  /** Leaves everything in the one file, or on a full disk in the two that are there. */
  close() {
    try {
      this.#db.exec('PRAGMA journal_mode = DELETE')
      // The driver keeps the file open until its queries are collected, but without the lock.
      this.#db.exec('PRAGMA locking_mode = NORMAL')
      this.get('SELECT 1 FROM sqlite_master')
    } catch {
      // The next start reads the write-ahead log.
    }
    this.#db.close()
  }

  /** On a full disk SQLite has rolled back by itself. */
  #rollBack() {
    if (this.#db.inTransaction) this.#db.exec('ROLLBACK')
  }

  /**
   * The driver keeps values of an earlier run where some are missing, cuts texts at a zero character, and dies of
   * types that it does not know.
   */
  #prepared(text: string, values: Value[]): Database.Statement {
    let entry = this.#statements.get(text)
    if (!entry) {
      entry = { values: text.split('?').length - 1, statement: this.#db.prepare(text) }
      this.#statements.set(text, entry)
    }
    if (entry.values !== values.length) throw new Error(`${entry.values} values are wanted: ${text}`)
    for (const value of values) {
      const fits =
        value === null ||
        (typeof value === 'string' && !value.includes('\0')) ||
        (typeof value === 'number' && Number.isFinite(value)) ||
        value instanceof Uint8Array
      if (!fits) throw new Error(`a value of type ${typeof value} cannot be stored: ${text}`)
    }
    return entry.statement
  }
}
