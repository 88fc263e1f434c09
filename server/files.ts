import { mkdirSync } from 'node:fs'
import { type FileHandle, open, rename, rm, stat, statfs, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'

/** A file to be sent: its size and its bytes in pieces, all or those of a span. */
export interface StoredFile {
  size: number
  read(span?: { start: number; end: number }): AsyncIterable<Uint8Array>
}

/** Where uploaded pictures and clips are stored. Nothing else knows where that is. */
export interface Files {
  /** Stores the pieces as one file. */
  put(name: string, pieces: readonly Uint8Array[]): Promise<void>
  find(name: string): Promise<StoredFile | undefined>
  delete(name: string): Promise<void>
  /** Bytes that are free where they are stored. */
  free(): Promise<number>
}

/** Nothing when there is no such file. */
export async function fileAt(path: string): Promise<(StoredFile & { mtimeMs: number }) | undefined> {
  const found = await stat(path).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT' || error.code === 'ENOTDIR' || error.code === 'ENAMETOOLONG') return undefined
    throw error
  })
  if (!found?.isFile()) return undefined
  return {
    size: found.size,
    mtimeMs: found.mtimeMs,
    // Without an end each piece would take as much memory as the largest.
    read: (span = { start: 0, end: found.size - 1 }) => piecesOf(path, span),
  }
}

/**
 * Opens the file only when somebody wants the first piece, and closes it when he wants no more. A generator would keep each
 * piece in memory until the next one is wanted.
 */
function piecesOf(path: string, { start, end }: { start: number; end: number }): AsyncIterable<Uint8Array> {
  let file: FileHandle | undefined
  let at = start
  const close = async () => {
    await file?.close()
    file = undefined
    at = Infinity
    return { done: true, value: undefined } as const
  }
  const next = async () => {
    if (at > end || at === Infinity) return close()
    file ??= await open(path)
    const piece = Buffer.allocUnsafe(Math.min(PIECE, end - at + 1))
    const { bytesRead } = await file.read(piece, 0, piece.length, at)
    if (bytesRead === 0) return close()
    at += bytesRead
    return { value: piece.subarray(0, bytesRead) }
  }
  return { [Symbol.asyncIterator]: () => ({ next, return: close }) }
}
const PIECE = 64 * 1024

/** Names come from the server; what is asked for from outside fits this or does not exist. */
const usable = /^\w{1,64}(\/\w{1,64}){0,3}\.(jpg|wav)$/

export class FolderFiles implements Files {
  readonly #folder: string

  constructor(folder: string) {
    this.#folder = folder
    for (const kind of ['avt', 'wal', 'cht', 'nte', 'wav']) mkdirSync(join(folder, kind), { recursive: true })
  }

  async put(name: string, pieces: readonly Uint8Array[]) {
    const path = this.#path(name)
    // Written to a temporary file and renamed, so that it is complete or absent.
    await writeFile(`${path}.new`, pieces, { flush: true })
    await rename(`${path}.new`, path)
  }

  async find(name: string) {
    return usable.test(name) ? fileAt(this.#path(name)) : undefined
  }

  async delete(name: string) {
    const path = this.#path(name)
    for (const file of [path, `${path}.new`]) await rm(file, { force: true })
  }

  async free() {
    const { bavail, bsize } = await statfs(this.#folder)
    return bavail * bsize
  }

  #path(name: string): string {
    if (!usable.test(name)) throw new Error(`no file can be called ${JSON.stringify(name)}`)
    return join(this.#folder, dirname(name), name.slice(name.lastIndexOf('/') + 1))
  }
}

export class MemoryFiles implements Files {
  readonly #files = new Map<string, Uint8Array>()

  async put(name: string, pieces: readonly Uint8Array[]) {
    this.#files.set(name, Buffer.concat(pieces))
  }

  async find(name: string) {
    const bytes = this.#files.get(name)
    return (
      bytes && {
        size: bytes.length,
        async *read({ start, end } = { start: 0, end: bytes.length - 1 }) {
          yield bytes.subarray(start, end + 1)
        },
      }
    )
  }

  async delete(name: string) {
    this.#files.delete(name)
  }

  async free() {
    return Infinity
  }
}
