/*
 * Keeps the game's records in the store of the page. A script packs fields into a `RecordBuffer`,
 * and a database saves them as JSON text, either under a tag or as a row of a list; loading fills
 * a buffer again for reading in the same order. Entries are grouped by the name given to openDB(),
 * which must come before other work on a database.
 */
import { fromJSON, toJSON } from './json.ts'
import type { Rows, Store } from './store.ts'
import type { TQZBufDB, TQZBufDBBufObj, TQZBufDBClass } from './types.ts'

/** One record: its fields in the order in which they were packed. */
export class RecordBuffer implements TQZBufDBBufObj {
  #fields: unknown[] = []
  #next = 0

  toJSON() {}

  reset() {
    this.#fields = []
    this.#next = 0
  }

  packStr(text: string) {
    this.#fields.push(String(text))
  }

  packJSON(value: unknown) {
    // The detour through JSON makes a copy, so later changes to the value do not reach the record.
    this.#fields.push(JSON.parse(toJSON(value)))
  }

  readStr() {
    const field = this.#fields[this.#next++]
    return typeof field === 'string' ? field : ''
  }

  readJSON<T = unknown>() {
    return this.#fields[this.#next++] as T
  }

  /** The record as the store keeps it. */
  save() {
    return JSON.stringify(this.#fields)
  }

  /** Reads a stored record. False for a damaged one, which leaves the buffer as it was. */
  load(record: unknown) {
    const fields = typeof record === 'string' ? fromJSON(record) : undefined
    // Text that parses to something other than a list is refused too, since the reads go by
    // position.
    if (!Array.isArray(fields)) return false
    this.#fields = fields
    this.#next = 0
    return true
  }
}

/** The databases of one page: records by tag and lists of records, in one store. */
export function databasesOn(store: Store): TQZBufDBClass {
  const open = new Map<string, TQZBufDB>()

  class Database implements TQZBufDB {
    static getLiveDB(name: string) {
      return open.get(name) ?? null
    }

    #name: string | null = null

    toJSON() {}

    openDB(name: string) {
      this.#name = String(name)
      // The first object to open a name stays its live one. Another object with the same name
      // works on the same data, but getLiveDB() does not return it.
      if (!open.has(this.#name)) open.set(this.#name, this)
    }

    objGetBuf(tag: string, buf: TQZBufDBBufObj) {
      return take(buf, store.read('records', this.#group(), tag))
    }

    objUpdateBuf(tag: string, buf: TQZBufDBBufObj) {
      store.write('records', this.#group(), tag, own(buf).save())
    }

    listGetLen(list: string) {
      return this.#rows(list).length
    }

    listGetBuf(list: string, index: number, buf: TQZBufDBBufObj) {
      return take(buf, this.#rows(list)[index]?.record)
    }

    listAppendBufTaged(list: string, buf: TQZBufDBBufObj, tag: string) {
      // Writes the list anew with the row at its end. Tags are not compared, so one tag may occur
      // in several rows.
      store.write('lists', this.#group(), list, [...this.#rows(list), { tag, record: own(buf).save() }])
    }

    listRemoveBuf(list: string, index: number) {
      const rows = this.#rows(list)
      // The check matters for negative indexes: toSpliced(-1, 1) would remove the last row, while
      // rows[-1] is undefined and nothing happens.
      if (rows[index]) store.write('lists', this.#group(), list, rows.toSpliced(index, 1))
    }

    removeList(list: string) {
      store.write('lists', this.#group(), list, [])
    }

    #rows(list: string): Rows {
      const rows = store.read('lists', this.#group(), list)
      return Array.isArray(rows) ? rows : []
    }

    #group() {
      if (this.#name === null) throw new Error('TQZBufDB: no database is open')
      return this.#name
    }
  }
  return Database
}

/**
 * 0 means that the buffer was filled, 1 that the record is missing or damaged.
 */
function take(buf: TQZBufDBBufObj, record: unknown): 0 | 1 {
  return own(buf).load(record) ? 0 : 1
}

function own(buf: TQZBufDBBufObj) {
  // Saving and loading need the methods of this class, so another object with the same interface
  // is turned down.
  if (buf instanceof RecordBuffer) return buf
  throw new Error(`TQZBufDB: ${buf} is no record buffer`)
}
