import { type Downloads, NoSuchFile } from './services/downloads.ts'

/** Files of the code that is loaded only when it is needed: by the path of a script, or by the name of a chunk. */
export type CodeFiles = Readonly<Record<string, readonly string[]>>

/**
 * Loads code. `name` is its key in `CodeFiles`, `get` its dynamic import. Waits for the network, however long it is away,
 * unless it `givesUp`.
 */
export type LoadCode = <T>(name: string, get: () => Promise<T>, givesUp?: boolean) => Promise<T>

/**
 * Makes the function that loads code. When the import of a module fails, browsers may never request it again. So its
 * files are downloaded first, and the import finds them in the browser's cache: if it fails then, the code has a fault.
 * `onNewVersion` is called when a file is gone because the server has a newer version of the game.
 */
export function codeLoader(
  { codeFiles = {}, firstCode }: { codeFiles?: CodeFiles; firstCode?: Promise<void> },
  downloads: Downloads,
  onNewVersion: () => Promise<void>,
): LoadCode {
  const fetched = new Map<string, Promise<void>>()
  const fetchFile = async (file: string, givesUp: boolean) => {
    try {
      await downloads.file(file, givesUp)
    } catch (error) {
      fetched.delete(file)
      if (error instanceof NoSuchFile) {
        const page = await downloads.file(location.href, givesUp)
        if (!(await page.text()).includes(file)) await onNewVersion()
      }
      throw error
    }
  }
  return async (name, get, givesUp = true) => {
    const fetchOnce = (file: string) => {
      const known = fetched.get(file) ?? fetchFile(file, givesUp)
      fetched.set(file, known)
      return known
    }
    await Promise.all([firstCode, ...(codeFiles[name] ?? []).map(fetchOnce)])
    // Safari keeps no files in private windows: there the import asks for them again, and may lose some. So only one that
    // fails while the server answers has a fault.
    return get()
      .catch(async () => {
        await downloads.file(location.href, givesUp)
        return get().catch(get)
      })
      .catch(error => {
        console.error(`The code of "${name}" does not run:`, error)
        throw error
      })
  }
}
