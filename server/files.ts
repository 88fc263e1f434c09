import { mkdirSync } from 'node:fs'
import { readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'

/** Where uploaded pictures and clips are stored. Nothing else knows where that is. */
export interface Files {
  put(name: string, bytes: Uint8Array): Promise<void>
  get(name: string): Promise<Uint8Array | undefined>
  delete(name: string): Promise<void>
}

/** Names come from the server; what is asked for from outside fits this or does not exist. */
const usable = /^\w{1,64}(\/\w{1,64}){0,3}\.(jpg|wav)$/

export class FolderFiles implements Files {
  readonly #folder: string

  constructor(folder: string) {
    this.#folder = folder
    for (const kind of ['avt', 'wal', 'cht', 'nte', 'wav']) mkdirSync(join(folder, kind), { recursive: true })
  }

  async put(name: string, bytes: Uint8Array) {
    const path = this.#path(name)
    // Written to a temporary file and renamed, so that it is complete or absent.
    await writeFile(`${path}.new`, bytes, { flush: true })
    await rename(`${path}.new`, path)
  }

  async get(name: string): Promise<Uint8Array | undefined> {
    if (!usable.test(name)) return undefined
    return readFile(this.#path(name)).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT' || error.code === 'ENOTDIR') return undefined
      throw error
    })
  }

  async delete(name: string) {
    const path = this.#path(name)
    for (const file of [path, `${path}.new`]) await rm(file, { force: true })
  }

  #path(name: string): string {
    if (!usable.test(name)) throw new Error(`no file can be called ${JSON.stringify(name)}`)
    return join(this.#folder, dirname(name), name.slice(name.lastIndexOf('/') + 1))
  }
}

export class MemoryFiles implements Files {
  readonly #files = new Map<string, Uint8Array>()

  async put(name: string, bytes: Uint8Array) {
    this.#files.set(name, bytes)
  }

  async get(name: string) {
    return this.#files.get(name)
  }

  async delete(name: string) {
    this.#files.delete(name)
  }
}
