import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { open, rename, rm, statfs } from 'node:fs/promises'
import { join } from 'node:path'

/** File names are made by the server. The pattern makes sure that nothing else becomes a path. */
const usable = /^\w{1,64}\/\w{1,64}\.(jpg|wav)$/

/** Where uploaded pictures and clips are stored. */
export class Files {
  /** Folder of unfinished uploads. The web port never serves names that begin with a dot. */
  readonly #begun

  constructor(readonly folder: string) {
    for (const kind of ['avt', 'wal', 'cht', 'nte', 'wav']) mkdirSync(join(folder, kind), { recursive: true })
    this.#begun = join(folder, '.begun')
    // Unfinished uploads that a crash has left behind.
    rmSync(this.#begun, { recursive: true, force: true })
    mkdirSync(this.#begun)
  }

  /** Creates a folder for one upload. */
  begin(): string {
    return mkdtempSync(join(this.#begun, 'upload-'))
  }

  /**
   * Removes the folder of an upload. That may fail while somebody still writes into it; then the next start removes it.
   */
  drop(folder: string) {
    rm(folder, { recursive: true, force: true }).catch(() => {})
  }

  /** Moves a finished upload to its place in one step, so that no half file is ever served, even after a power cut. */
  async put(name: string, path: string) {
    const file = await open(path, 'r+')
    await file.sync().finally(() => file.close())
    await rename(path, this.#path(name))
  }

  async delete(name: string) {
    await rm(this.#path(name), { force: true })
  }

  /** Free bytes on the disk that holds the uploads. */
  async free(): Promise<number> {
    const { bavail, bsize } = await statfs(this.folder)
    return bavail * bsize
  }

  #path(name: string): string {
    if (!usable.test(name)) throw new Error(`no file can be called ${JSON.stringify(name)}`)
    return join(this.folder, name)
  }
}
