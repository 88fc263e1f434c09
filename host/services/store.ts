/** What stays on the device. A group is a cookie group, a database, or "" where a table has none. */
type Table = 'cookies' | 'records' | 'lists' | 'device'
/** Records of a list in their order. Never changed in place. */
export type Rows = readonly { readonly tag: string; readonly record: string }[]
type Value = string | Rows
export interface Change {
  table: Table
  group: string
  key: string
  /** Undefined when the entry was removed. */
  value?: Value
}
/** A file that was picked, recorded or fetched on this device. */
export interface StoredFile {
  name: string
  bytes: Uint8Array<ArrayBuffer>
  type: string
  w?: number
  h?: number
  /** ms since 1970 */
  used: number
}

/**
 * All stored values in memory: reads and writes answer at once. The disk takes the changes of a tick together;
 * headless there is no disk, and the next host gets the same store.
 */
export class Store {
  readonly files = new Map<string, StoredFile>()
  #values = new Map<string, { table: Table; group: string; key: string; value: Value }>()
  #changed = new Map<string, Change>()
  #changedFiles = new Set<string>()

  read(table: Table, group: string, key: string): Value | undefined {
    return this.#values.get(place(table, group, key))?.value
  }

  /** An empty text or list removes the entry. */
  write(table: Table, group: string, key: string, value: Value) {
    const at = place(table, group, key)
    const entry = { table, group, key }
    if (value.length) this.#values.set(at, { ...entry, value })
    else if (!this.#values.delete(at)) return
    this.#changed.set(at, value.length ? { ...entry, value } : entry)
  }

  /** Takes what the disk holds, but for keys that have been written meanwhile. */
  fill(entries: readonly Change[]) {
    for (const { table, group, key, value } of entries) {
      const at = place(table, group, key)
      if (value === undefined || this.#changed.has(at) || this.#values.has(at)) continue
      this.#values.set(at, { table, group, key, value })
    }
  }

  putFile(file: StoredFile) {
    this.files.set(file.name, file)
    this.#changedFiles.add(file.name)
  }

  removeFile(name: string) {
    if (this.files.delete(name)) this.#changedFiles.add(name)
  }

  /** Changes since the last call; a file that is no longer in `files` was removed. */
  takeChanges(): { values: Change[]; files: string[] } | null {
    if (!this.#changed.size && !this.#changedFiles.size) return null
    const changes = { values: [...this.#changed.values()], files: [...this.#changedFiles] }
    this.#changed.clear()
    this.#changedFiles.clear()
    return changes
  }
}

/** No name holds a control character in practice; JSON keeps the three parts apart even so. */
function place(table: Table, group: string, key: string) {
  return `${table} ${JSON.stringify(group)} ${key}`
}
