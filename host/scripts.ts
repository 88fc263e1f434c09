import type { Calls } from './services/calls.ts'
import type { Spelling } from './services/spelling.ts'
import type { Callback, Install, Page, Script, ScriptTable, Stub } from './types.ts'

/** Longest wait of a player for the code of a script, ms. */
const LOAD_TIMEOUT = 30_000
/** Depth from which on imports count as a cycle. */
const MAX_IMPORT_DEPTH = 30

type AnyScript = Script<object>

/** Modules that have been fetched, by path. All pages of a process share them. */
export type Modules = Map<string, AnyScript>

/** Finds scripts by their path in a fixed table and runs them afresh at each load. No text from outside runs. */
export class Scripts {
  /** While set, loads finish only after this promise: the rest of the storage is still being read. */
  ready: Promise<void> | null = null
  /** Number of loads in flight. */
  #pending = 0

  constructor(
    readonly table: ScriptTable,
    readonly modules: Modules,
    readonly calls: Calls,
    readonly spelling: Spelling,
  ) {}

  get busy() {
    return this.#pending > 0
  }

  has(address: string) {
    return Object.hasOwn(this.table, pathOf(address))
  }

  /** Loads and runs a script; its function is called exactly once, in a later tick. */
  exec(
    address: string,
    func: Callback<object, [string | null, Stub]>,
    obj: object,
    owner: object,
    page: Page,
  ) {
    const stub: Stub = { address, owner }
    this.fetchThen(address, page, error => {
      const failure = error ?? this.#tryRun(address, owner, page)
      if (failure) this.calls.log.trap(`script "${address}": ${failure}`)
      this.calls.run(`the end of loading "${address}"`, func, obj, failure, stub)
    })
    return stub
  }

  /** Fetches a script with its imports; `done` is called exactly once, in a later tick. */
  fetchThen(address: string, page: Page, done: (error: string | null) => void) {
    const finish = (error: string | null) => this.calls.post(() => done(error))
    try {
      if (!this.ready && !this.#missing(address, page).size) finish(null)
      else this.#fetchWhenReady(address, page).then(finish, error => finish(textOf(error)))
    } catch (error) {
      finish(textOf(error))
    }
  }

  /** Fetches the code of a script with all that it imports. */
  async #fetchWhenReady(address: string, page: Page): Promise<null> {
    this.#pending++
    try {
      await this.ready
      await this.#fetchWithImports(address, page)
      return null
    } finally {
      this.#pending--
    }
  }

  async #fetchWithImports(
    address: string,
    page: Page,
    fetchEach = (path: string) => this.#fetchWithDeadline(path),
  ) {
    for (;;) {
      const missing = this.#missing(address, page)
      if (!missing.size) return
      await Promise.all(Array.from(missing, fetchEach))
    }
  }

  /**
   * Fetches an entry page with its imports, and what its first screen needs. The start waits for all of them, however
   * long that takes, but goes on without those that fail.
   */
  async fetchEntry(entry: string, first: readonly string[], page: Page) {
    await this.#fetchAlone(entry)
    const parts = this.modules.get(entry)?.imports?.(page) ?? []
    const paths = [...parts.filter(part => typeof part === 'string'), ...first]
    const fetchEach = (path: string) => this.#fetchAlone(path)
    await Promise.allSettled(
      paths.filter(path => this.has(path)).map(path => this.#fetchWithImports(path, page, fetchEach)),
    )
  }

  /** Prefetches scripts with their imports. */
  async fetchAhead(paths: readonly string[], page: Page) {
    await Promise.allSettled(paths.map(path => this.#fetchWithImports(path, page)))
  }

  async #fetchAlone(path: string) {
    const get = this.table[path]
    if (!get) throw new Error(`there is no script "${path}"`)
    this.modules.set(path, await fetchModule(get, this.spelling))
  }

  async #fetchWithDeadline(path: string) {
    let timer: ReturnType<typeof setTimeout> | undefined
    const deadline = new Promise<never>((_, fail) => {
      timer = setTimeout(fail, LOAD_TIMEOUT, new Error(`no answer for "${path}"`))
    })
    try {
      await Promise.race([this.#fetchAlone(path), deadline])
    } finally {
      clearTimeout(timer)
    }
  }

  /** Runs a fetched script: first its imports in their order, then its own part. */
  run(address: string, owner: object, page: Page, depth = 0) {
    const script = this.modules.get(this.#known(address, depth))
    if (!script) throw new Error(`the code of "${address}" has not been fetched`)
    for (const part of script.imports?.(page) ?? []) this.runPart(part, owner, page, depth)
    script.default?.(owner, page)
  }

  runPart(part: string | Install<object>, owner: object, page: Page, depth = 0) {
    if (typeof part === 'string') this.run(part, owner, page, depth + 1)
    else part(owner, page)
  }

  #tryRun(address: string, owner: object, page: Page) {
    try {
      this.run(address, owner, page)
      return null
    } catch (error) {
      return textOf(error)
    }
  }

  #missing(address: string, page: Page, missing = new Set<string>(), depth = 0) {
    const path = this.#known(address, depth)
    const script = this.modules.get(path)
    if (!script) missing.add(path)
    for (const part of script?.imports?.(page) ?? [])
      if (typeof part === 'string') this.#missing(part, page, missing, depth + 1)
    return missing
  }

  #known(address: string, depth: number) {
    const path = pathOf(address)
    if (!Object.hasOwn(this.table, path)) throw new Error(`there is no script "${path}"`)
    if (depth > MAX_IMPORT_DEPTH) throw new Error(`"${path}" imports itself`)
    return path
  }
}

/** Fetches a script, and the data that it needs. */
async function fetchModule(get: ScriptTable[string], spelling: Spelling) {
  const script = (await get()) as AnyScript
  if (script.needs?.includes('spelling')) await spelling.load()
  return script
}

/** Fetches the whole table, so that every load ends with the next tick. */
export async function fetchModules(table: ScriptTable, spelling: Spelling): Promise<Modules> {
  const fetched = Object.entries(table).map(
    async ([path, get]) => [path, await fetchModule(get, spelling)] as const,
  )
  return new Map(await Promise.all(fetched))
}

/** "pool://ui/dlc/uiLogin.js" is "ui/dlc/uiLogin". */
function pathOf(address: string) {
  return address.replace(/^pool(:\/)?\//, '').replace(/\.(js|jml)$/, '')
}

const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
