import type { Downloads } from './services/downloads.ts'

/** Files of the code that is loaded only when it is needed: by the path of a script, or by the name of a chunk. */
export type CodeFiles = Readonly<Record<string, readonly string[]>>

/** Loads code. `name` is its key in `CodeFiles`, `get` its dynamic import. */
export type LoadCode = <T>(name: string, get: () => Promise<T>) => Promise<T>

/**
 * Makes the function that loads code. When the import of a module fails, browsers may never request it again. So its
 * files are downloaded first, and the import finds them in the browser's cache.
 */
export function codeLoader(files: CodeFiles, downloads: Downloads): LoadCode {
  const fetched = new Map<string, Promise<unknown>>()
  const fetchFile = (file: string) => {
    // The map keeps no contents.
    const known = fetched.get(file) ?? downloads.file(file, true).then(() => {})
    fetched.set(file, known)
    return known.catch(error => {
      fetched.delete(file)
      throw error
    })
  }
  return async (name, get) => {
    await Promise.all((files[name] ?? []).map(fetchFile))
    return downloads.retry(get, true)
  }
}
