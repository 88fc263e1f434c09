import type { Downloads } from './services/downloads.ts'

/** The files of each part of the code that is loaded when it is needed: of scripts by path, of others by their chunk's name. */
export type CodeFiles = Readonly<Record<string, readonly string[]>>

/** Fetches one of these parts: its name in `CodeFiles`, and its import. */
export type LoadCode = <T>(name: string, get: () => Promise<T>) => Promise<T>

/**
 * Loads code. Browsers may remember for good that a module was lost, and never ask for it again. So its files are fetched
 * first, and the import finds them in the browser's cache.
 */
export function codeLoader(files: CodeFiles, downloads: Downloads): LoadCode {
  const fetched = new Map<string, Promise<unknown>>()
  const fetchFile = (file: string) => {
    const known = fetched.get(file) ?? downloads.file(file, true)
    fetched.set(file, known)
    return known.catch(error => {
      fetched.delete(file)
      throw error
    })
  }
  return async (name, get) => {
    await Promise.all((files[name] ?? []).map(fetchFile))
    return downloads.persist(get, true)
  }
}
