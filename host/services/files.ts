import type { Base } from './base.ts'
import { fromJSON } from './json.ts'
import type { StoredFile } from './store.ts'
import type { FileCache, FileRecord, TQZDataBuf, TQZFileObj, TQZFileObjImage } from './types.ts'

/** Unused files on the device go after this time, ms. */
const MAX_UNUSED_MS = 30 * 24 * 3600_000

const TEXT = 'text/plain'

export interface NewFile {
  /** Beginning and end of the file's name, as "pic" and "jpg". */
  kind: string
  ending: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
  w?: number
  h?: number
}

/** Makes a smaller copy of a picture at once; null when its pixels are not in memory. */
export type Shrink = (file: StoredFile, w: number, h: number) => NewFile | null

/** Files kept on this device. Their addresses are "temp://" and a name. */
export class Files implements FileCache {
  #made = 0
  /** Web address to the local file that stands for it. */
  #cached = new Map<string, string>()

  constructor(
    readonly base: Base,
    readonly shrink: Shrink,
  ) {}

  add(file: NewFile): FileRecord {
    const { store, clock } = this.base
    const name = `${file.kind}_${clock.now}_${++this.#made}.${file.ending}`
    const { bytes, type, w, h } = file
    store.putFile({ name, bytes, type, w, h, used: clock.now })
    return this.recordOf(name)
  }

  /** Keeps bytes under a name that a script chose. */
  keep(name: string, bytes: Uint8Array<ArrayBuffer>, type: string) {
    this.base.store.putFile({ name, bytes, type, used: this.base.clock.now })
  }

  /** Adds a text from disk. It is in no list yet: the game reads it first, and keeps it if it can use it. */
  addPicked(filename: string, text: string): FileRecord {
    const bytes = new TextEncoder().encode(text)
    return { ...this.add({ kind: 'text', ending: 'txt', type: 'application/octet-stream', bytes }), filename }
  }
  /** Keeps a text that the player has saved, or opened and could use. Such files are never dropped. */
  keepText(name: string, text: string) {
    this.keep(name, new TextEncoder().encode(text), TEXT)
  }
  /** Names of the kept texts with this ending, in order. */
  textNames(ending: string): string[] {
    const files = [...this.base.store.files.values()]
    return files.flatMap(({ name, type }) => (type === TEXT && name.endsWith(ending) ? [name] : [])).sort()
  }

  recordOf(name: string): FileRecord {
    const file = this.base.store.files.get(name)
    const record: FileRecord = { value: `temp://${name}`, filename: name }
    if (file?.w) Object.assign(record, { w: file.w, h: file.h })
    return Object.assign(record, { size: file?.bytes.length ?? 0 })
  }

  find(path: string): StoredFile | null {
    const file = this.base.store.files.get(path.replace(/^temp:\/\//, ''))
    if (!file) return null
    // Once a day is enough to tell what is in use.
    if (this.base.clock.now - file.used > MAX_UNUSED_MS / 30)
      this.base.store.putFile({ ...file, used: this.base.clock.now })
    return file
  }

  put(path: string, address: string) {
    this.#cached.set(address, path)
  }

  /** The local file that stands for an address, else the address itself. */
  localOf(address: string) {
    return this.#cached.get(address) ?? address
  }

  clearCache() {
    this.#cached.clear()
  }

  /** Removes files that have not been used for long. Called at the start, once the files have been read. */
  dropUnused() {
    const { store, clock } = this.base
    for (const file of [...store.files.values()]) {
      if (file.type !== TEXT && clock.now - file.used > MAX_UNUSED_MS) store.removeFile(file.name)
    }
  }
}

class DataBuf implements TQZDataBuf {
  bytes = new Uint8Array()

  toJSON() {}
}

/** The classes of file objects, on the files of one page. */
export function fileClassesOn(files: Files) {
  class FileObj implements TQZFileObj {
    readonly #file: FileRecord

    constructor(file: FileRecord | string) {
      const record = typeof file === 'string' ? fromJSON<FileRecord>(file) : file
      if (typeof record?.value !== 'string') throw new Error(`TQZFileObj: ${file} is no file record`)
      this.#file = record
    }

    getFilePath() {
      return this.#file.value
    }

    getSize() {
      return files.find(this.#file.value)?.bytes.length ?? 0
    }

    loadToDataBuf(buf: TQZDataBuf) {
      buf.bytes = files.find(this.#file.value)?.bytes.slice() ?? new Uint8Array()
    }

    toJSON() {
      return this.#file
    }
  }

  class FileObjImage extends FileObj implements TQZFileObjImage {
    getW() {
      return this.toJSON().w ?? 0
    }

    getH() {
      return this.toJSON().h ?? 0
    }

    getResURL() {
      return this.getFilePath()
    }

    /** Path of a smaller copy. A picture that is small enough, or whose pixels are gone, is its own copy. */
    makeThumb(w: number, h: number) {
      const file = files.find(this.getFilePath())
      const thumb = file && (this.getW() > w || this.getH() > h) ? files.shrink(file, w, h) : null
      return thumb ? files.add(thumb).value : this.getFilePath()
    }
  }
  return { TQZFileObj: FileObj, TQZFileObjImage: FileObjImage, TQZDataBuf: DataBuf }
}
