import Database from 'libsql'

export type Value = string | number | null | Uint8Array
type Statement = { values: number; statement: Database.Statement }

/** Largest number of rows that one call of `deleteSome` deletes. */
const PIECE = 1000

/**
 * The only access to the database. Values are always bound, never written into a query. Changes are possible only
 * inside of `write`, which makes them one transaction. It starts with the first change, so that reading costs nothing.
 */
export class Sql {
  readonly #db: Database.Database
  readonly #statements = new Map<string, Statement>()
  #writing: 'no' | 'ready' | 'begun' = 'no'
  /** Called before a transaction is committed. */
  beforeCommit = () => {}
  /** Functions that undo what the open transaction has changed in memory. */
  #restores: (() => void)[] = []

  constructor(path: string) {
    this.#db = new Database(path)
    try {
      // Users are cached in memory, so a second server would overwrite what this one has stored.
      this.#db.exec('PRAGMA locking_mode = EXCLUSIVE')
      this.#db.exec('PRAGMA journal_mode = WAL')
    } catch (error) {
      this.#db.close()
      const { code, message } = error as Error & { code?: string }
      const why = code === 'SQLITE_BUSY' ? 'perhaps another server is using it' : message
      throw new Error(`${path} cannot be opened: ${why}`, { cause: error })
    }
    // What a reply has confirmed must outlive a power cut.
    this.#db.exec('PRAGMA synchronous = FULL')
  }

  /** Applies the migrations that the database lacks, in order and in one transaction, and stores their number. */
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

  /** Runs a statement that changes rows, and returns how many it has changed. */
  run(text: string, ...values: Value[]): number {
    if (this.#writing === 'no') throw new Error(`change outside a write: ${text}`)
    const statement = this.#prepared(text, values)
    if (this.#writing === 'ready') {
      this.#db.exec('BEGIN IMMEDIATE')
      this.#writing = 'begun'
    }
    return statement.run(...values).changes
  }

  /** Deletes some of the rows that match `where`, and returns how many. `key`: the table's primary key, or `rowid`. */
  deleteSome(table: string, key: string, where: string, ...values: Value[]): number {
    return this.run(
      `DELETE FROM ${table} WHERE (${key}) IN (SELECT ${key} FROM ${table} WHERE ${where} LIMIT ${PIECE})`,
      ...values,
    )
  }

  /**
   * Runs `work` as one transaction: everything that it changes is stored, or nothing when it throws. Inside of another
   * `write` it belongs to that transaction.
   */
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

  /** Registers how to undo a change in memory if the open transaction fails. */
  onRollback(restore: () => void) {
    if (this.#writing !== 'no') this.#restores.push(restore)
  }

  get begun(): boolean {
    return this.#writing === 'begun'
  }

  /** Merges the write-ahead log into the database file. On a full disk both files stay. */
  close() {
    try {
      this.#db.exec('PRAGMA journal_mode = DELETE')
      // The driver keeps the file open until its queries are garbage-collected. This releases at least the lock.
      this.#db.exec('PRAGMA locking_mode = NORMAL')
      this.get('SELECT 1 FROM sqlite_master')
    } catch {
      // The next start reads the write-ahead log.
    }
    this.#db.close()
  }

  /** On a full disk, SQLite has rolled back by itself already. */
  #rollBack() {
    if (this.#db.inTransaction) this.#db.exec('ROLLBACK')
  }

  /**
   * Checks the values of a query, because the driver does not: for missing values it uses those of an earlier call, it
   * cuts texts at a zero character, and it crashes on unknown types.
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
