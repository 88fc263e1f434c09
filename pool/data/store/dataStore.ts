/*
 * Keeps JSON records by tag, and lists of strings by list name, in a host database. Reads and
 * writes go through one buffer per store, so its content must be unpacked before the next call
 * reuses it.
 */
import type { Page, TQZBufDB } from '#host/types.ts'

/** Records on this device, by tag. All stores with the same name share them. */
export class dataStore {
  readonly #db: TQZBufDB
  readonly #buf

  constructor(page: Page, name: string) {
    const { TQZBufDB, TQZBufDBBufObj } = page.tqz
    this.#db = TQZBufDB.getLiveDB(name) ?? new TQZBufDB()
    this.#db.openDB(name)
    this.#buf = new TQZBufDBBufObj()
  }

  /** Null when the record is missing or damaged. */
  read<T extends object>(tag: string): Partial<T> | null {
    if (this.#db.objGetBuf(tag, this.#buf) !== 0) return null
    const record = this.#buf.readJSON<Partial<T> | null>()
    // A stored 5 or "x" gives null; a stored null passes the test, as its typeof is "object", and
    // comes back as null too.
    return typeof record === 'object' ? record : null
  }

  write(tag: string, record: object) {
    this.#buf.reset()
    this.#buf.packJSON(record)
    this.#db.objUpdateBuf(tag, this.#buf)
  }

  readList(list: string): string[] {
    const texts: string[] = []
    for (let i = 0; i < this.#db.listGetLen(list); i++)
      if (this.#db.listGetBuf(list, i, this.#buf) === 0) texts.push(this.#buf.readStr())
    return texts
  }
  appendToList(list: string, text: string) {
    this.#buf.reset()
    this.#buf.packStr(text)
    // The text is passed twice: packed as the entry's content, and as its tag.
    this.#db.listAppendBufTaged(list, this.#buf, text, 1)
  }
  removeFromList(list: string, index: number) {
    this.#db.listRemoveBuf(list, index, 1, 1)
  }
  removeList(list: string) {
    this.#db.removeList(list)
  }
}
