import type { Callback, Page, Stub } from '#host/types.ts'
import { isGone } from '../../data/hub/data_viewhub.ts'
import type { uiPadUI } from '../frames/uiPadUI.ts'
import type { AppEnv } from './app_env.ts'

/** The class that a script has put on the page under this name. */
export const classOf = <C>(page: Page, name: string) =>
  (page as object as Record<string, C | undefined>)[name]

type GameUIClass = new (ixo: never, appEnv: AppEnv, vo: never) => uiPadUI

/** One load of a game module. The module's scripts install everything else on it. */
export interface IxoRecord {
  codeName: string
  /** Entry file and module code, joined by "@". */
  markName: string
  entryFile: string
  page: Page
  appEnv: AppEnv
  loaded: 0 | 1
  ixoUsage: number
  deadOut?: 0 | 1
  /** Called once the entry file has run. */
  init?(): void
  free?(): void
  uiGameUIClass?: GameUIClass
  uiDemoUIClass?: GameUIClass
  uiEditUIClass?: GameUIClass
}
export const newRecord = (appEnv: AppEnv, codeName: string, entryFile: string): IxoRecord => ({
  codeName,
  markName: `${entryFile}@${codeName}`,
  entryFile,
  page: appEnv.page,
  appEnv,
  loaded: 0,
  ixoUsage: 1,
})
export type IxoLoaded<T, I extends IxoRecord = IxoRecord> = Callback<T, [ixo: I, error: string | null]>

interface IxoStub extends Stub {
  ixo: IxoRecord
  func: IxoLoaded<object>
  obj: object
}

/** Loads game modules one after the other, each time afresh. Every load calls back once, even when it fails. */
export class IxoLoader {
  #loading = false
  readonly #waiting: (() => void)[] = []

  constructor(readonly appEnv: AppEnv) {}

  load(codeName: string, func: IxoLoaded<object>, obj: object, entryFile: string, folder: string) {
    const { page } = this.appEnv
    const ixo = newRecord(this.appEnv, codeName, entryFile)
    const address = page.genPageURL(`ixo/${folder}/game/${entryFile}`)
    this.#waiting.push(() => {
      const stub = page.execFileCode<this, IxoStub>(address, this.#done, this, ixo)
      Object.assign(stub, { ixo, func, obj })
    })
    if (!this.#loading) this.#next()
  }
  #next() {
    const start = this.#waiting.shift()
    this.#loading = start !== undefined
    start?.()
  }
  #done(error: string | null, stub: IxoStub) {
    callAll([() => this.#report(error, stub), () => this.#next()])
  }

  #report(error: string | null, { ixo, func, obj }: IxoStub) {
    if (ixo.deadOut) return
    let failure = error
    if (!error) {
      ixo.loaded = 1
      try {
        ixo.init?.()
      } catch (thrown) {
        failure = thrown instanceof Error ? thrown.message : String(thrown)
        this.appEnv.page.tqz.trap(`the start of "${ixo.markName}": ${failure}`)
      }
    }
    if (!isGone(obj)) func.call(obj, ixo, failure)
    else this.unload(ixo)
  }

  /** Drops one reference; the last one frees the module. */
  unload(ixo: IxoRecord) {
    ixo.ixoUsage--
    if (ixo.ixoUsage > 0 || ixo.deadOut) return
    try {
      if (ixo.loaded) ixo.free?.()
    } finally {
      ixo.deadOut = 1
    }
  }
}

type CodeLoaded = Callback<object, [error: string | null]>

/** The code of a screen, which is loaded when the screen is first wanted. */
export interface CodeEntry {
  readonly codePath: string
  loaders: { func: CodeLoaded; obj: object }[]
  /** 1 once the script has run. */
  done: 0 | 1
  /** Reference count. */
  useage: number
}
interface CodeStub extends Stub {
  entry: CodeEntry
}

/** Requests made while a script is loading join that load; later ones run it again. */
export class CodeLibrary {
  readonly entries = new Map<string, CodeEntry>()

  constructor(readonly page: Page) {}

  load(path: string, name: string, func: CodeLoaded, obj: object) {
    const codePath = `${path}/dlc/${name}`
    const entry = this.entries.get(codePath) ?? { codePath, loaders: [], done: 0, useage: 0 }
    this.entries.set(codePath, entry)
    entry.loaders.push({ func, obj })
    if (entry.loaders.length > 1) return
    const stub = this.page.execFileCode<this, CodeStub>(this.page.genPageURL(codePath), this.#done, this)
    stub.entry = entry
  }

  #done(error: string | null, { entry }: CodeStub) {
    const { loaders } = entry
    entry.loaders = []
    if (!error) entry.done = 1
    callAll(
      loaders.map(
        ({ func, obj }) =>
          () =>
            isGone(obj) || func.call(obj, error),
      ),
    )
  }

  /** Drops one user of the entry. After the last one it forgets the entry and returns 1. */
  free(entry: CodeEntry): 0 | 1 {
    entry.useage--
    if (entry.useage > 0) return 0
    if (this.entries.get(entry.codePath) === entry) this.entries.delete(entry.codePath)
    return 1
  }
}

/** Calls all functions, even when one of them throws. */
export function callAll(calls: readonly (() => unknown)[], from = 0): void {
  if (from >= calls.length) return
  try {
    calls[from]?.()
  } finally {
    callAll(calls, from + 1)
  }
}
