import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { Log } from './log.ts'
import type { Change, Store, StoredFile } from './store.ts'
import { openVault, type Vault } from './vault.browser.ts'

interface Schema extends DBSchema {
  /** Values that the start needs. */
  values: { key: [string, string, string]; value: Change }
  /** Values that are read after the start. */
  late: { key: [string, string, string]; value: Change }
  files: { key: string; value: StoredFile }
  keys: { key: string; value: CryptoKey }
}
export type Database = IDBPDatabase<Schema>

/** Longest wait for the browser's database, ms. A busy device can need many seconds, and giving up loses the session. */
const TIMEOUT_MS = 30_000

/** Where a larger file finds no room, there may still be enough for everything else; bytes. */
const LARGE = 1_000_000

const keyOf = ({ table, group, key }: Change): [string, string, string] => [table, group, key]
/** Saved positions are read after the start, since there can be many. */
const isLate = ({ table, group }: Change) => table === 'cookies' && group === 'QEVSaved'

/**
 * The browser's database under a store. It is read once at the start; changes are written behind, in their order,
 * each key on its own, so that two windows never undo each other's. Without it everything stays in memory.
 */
export class Disk {
  #store: Store
  #log: Log
  #onFailure: () => void
  #db: Database | null = null
  #vault: Vault | null = null
  #writing: Promise<void> = Promise.resolve()
  /** Changes that could not be written, by their place. The next save tries them again. */
  readonly #unwritten = new Map<string, Change>()
  #errorReported = false

  /** `onFailure` is called once, when nothing can be stored. */
  constructor(store: Store, log: Log, onFailure: () => void) {
    this.#store = store
    this.#log = log
    this.#onFailure = onFailure
  }

  /** Reads the values that the start needs. */
  async open() {
    try {
      this.#db = await withTimeout(TIMEOUT_MS, openDatabase())
      this.#vault = await openVault(this.#db)
      const entries = await this.#db.getAll('values')
      this.#store.fill(await Promise.all(entries.map(entry => this.#vault!.unseal(entry))))
    } catch (error) {
      this.#reportOnce('cannot be read', error)
    }
  }

  /** Reads all other values, and the files. */
  async openRest() {
    try {
      const [late, files] = await Promise.all([this.#db?.getAll('late'), this.#db?.getAll('files')])
      this.#store.fill(late ?? [])
      for (const file of files ?? [])
        if (!this.#store.files.has(file.name)) this.#store.files.set(file.name, file)
    } catch (error) {
      this.#reportOnce('cannot be read', error)
    }
  }

  /** Writes what has changed since the last call. */
  save() {
    const changes = this.#store.takeChanges()
    if (!changes || !this.#db) return
    this.#writing = this.#writing.then(() => this.#write(changes.values, changes.files))
  }

  /** Settles once everything is on disk, or cannot be written. */
  saved() {
    this.save()
    return withTimeout(TIMEOUT_MS, this.#writing).catch(error => this.#reportOnce('takes no more', error))
  }

  async #write(values: readonly Change[], files: readonly string[]) {
    const db = this.#db!
    // Files first, so that no record names one that is not there.
    await Promise.all(files.map(name => this.#writeFile(db, name)))
    for (const change of values) this.#unwritten.set(JSON.stringify(keyOf(change)), change)
    try {
      const sealed = await Promise.all(
        Array.from(this.#unwritten.values(), change => this.#vault!.seal(change)),
      )
      const transaction = db.transaction(['values', 'late'], 'readwrite')
      const writes = sealed.map(change => {
        const store = transaction.objectStore(isLate(change) ? 'late' : 'values')
        return change.value === undefined ? store.delete(keyOf(change)) : store.put(change, keyOf(change))
      })
      await Promise.all([transaction.done, ...writes])
      this.#unwritten.clear()
    } catch (error) {
      this.#reportOnce('takes no more', error)
    }
  }

  /** Writes or deletes a file by itself, so that one without room takes no other along. */
  async #writeFile(db: Database, name: string) {
    const file = this.#store.files.get(name)
    try {
      await (file ? db.put('files', file, name) : db.delete('files', name))
    } catch (error) {
      if (file && file.bytes.length > LARGE) this.#log.write(`"${name}" is too large to be kept: ${error}`)
      else this.#reportOnce('takes no more files', error)
    }
  }

  /** Reports the first error only. The game goes on in memory. */
  #reportOnce(problem: string, error: unknown) {
    if (this.#errorReported) return
    this.#errorReported = true
    this.#log.trap(`the browser's database ${problem}: ${error}`)
    this.#onFailure()
  }
}

function openDatabase() {
  return openDB<Schema>('billiards', 1, {
    upgrade(db) {
      for (const name of ['values', 'late', 'files', 'keys'] as const) db.createObjectStore(name)
    },
  })
}

function withTimeout<T>(ms: number, work: Promise<T>): Promise<T> {
  const late = new Promise<never>((_, fail) => setTimeout(fail, ms, new Error(`no answer within ${ms} ms`)))
  return Promise.race([work, late])
}
