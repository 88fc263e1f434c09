/** The page and its scripts. Everything that the game is written against starts here. */

import type { FormDesc, HudForm, Layer } from './hud/types.ts'
import type { Camera, Game, Light } from './scene/types.ts'
import type { Callback, Handle, TextLoad, Tqz } from './services/types.ts'

export type * from './services/types.ts'

/**
 * One running game. Scripts add classes and singletons to it by name, and say so beside the class:
 *
 * ```ts
 * declare module '../../host/types.ts' {
 *   interface Page { uiMainDock: typeof uiMainDock }
 * }
 * export default (page: Page) => { page.uiMainDock = uiMainDock }
 * ```
 */
export interface Page {
  readonly tqz: Tqz
  /** The form that fills the page. */
  readonly form: Form

  /** Width in page units; fixed until the next start. */
  getW(): number
  getH(): number
  appendJSONChild(desc: FormDesc): Form
  removeChild(form: Form): void
  getElementById(id: string): Form | null

  /** Address of a file of the package. */
  genPageURL(path: string): string
  genURL(path: string): string
  /** Value of a cookie, "" when absent. */
  getCookie(group: string, key: string): string
  /** Stores a cookie; "" removes it. */
  setCookie(group: string, key: string, value: string, flag: 0): void

  /**
   * Runs a script of the table on its owner, in a later tick, and calls back exactly once. Callers may hang fields
   * of their own on the stub: declare them by the type of the callback's second argument.
   */
  execFileCode<T extends object, S extends Stub = Stub>(
    address: string,
    func: Callback<T, [error: string | null, stub: S]>,
    obj: T,
    owner?: object,
  ): S
  /** Fetches a script with its imports, so that it can be run without the network, and calls back exactly once. */
  fetchCode<T extends object>(address: string, func: Callback<T, [error: string | null]>, obj: T): void
  hasCode(address: string): boolean
  /** Whether the server has a newer version of the game. Code that was not loaded before is then gone. */
  isOutdated(): boolean
  /** Loads a text that is on this device or has just been opened, by its file record's `value`. */
  loadFileText(path: string): TextLoad
  /** Keeps a text on this device, in place of the one that has this name. */
  keepFileText(name: string, text: string): void

  addEvent<N extends keyof PageEvents, T extends object>(
    name: N,
    func: Callback<T, PageEvents[N]>,
    obj: T,
  ): void
  removeEvent<N extends keyof PageEvents, T extends object>(
    name: N,
    func: Callback<T, PageEvents[N]>,
    obj: T,
  ): void

  /** Called for an import of the entry page that failed; startup goes on. */
  OnPageLoadError?(address: string, message: string): void
  /** Runs once the form is built; the first tick follows. */
  init?(): void
}

export interface PageEvents {
  /**
   * 0 pressed, 1 released, 2 repeated; the key by its place on the keyboard: 65 to 90 letters, 48 to 57 digits, 13,
   * 27, 32, 37 to 40, 46. A result of 1 keeps the browser from acting on the key.
   */
  key: [message: 0 | 1 | 2, key: number, pass: 1, extra: 0]
  /** The page comes into view, or is hidden. */
  appevent: [kind: 1, shown: boolean]
  /**
   * A good moment to repeat requests that the network has lost: the browser has found a network, the page comes into
   * view, or the player touches it.
   */
  retry: []
}

export interface Timers {
  /** Calls `func` after `ms`; with 0 in the next tick. */
  setTimeout<T extends object>(ms: number, func: Callback<T>, obj: T): Handle
  /** Calls `func` after this many ticks of 1/60 s; with 0 in the next one. */
  setFrameout<T extends object>(ticks: number, func: Callback<T>, obj: T): Handle
  /** Ends a timer of either kind; harmless for one that has fired. */
  clearTimeout(handle?: Handle | null): void
}

/** The layer that shows the 3D scene. */
export interface SceneLayer extends Layer {
  getCamera(): Camera
  getSunLight(): Light
}

export interface Form extends HudForm, Timers {
  getLayer(name: '3DScene'): SceneLayer
  getLayer(name: string): Layer
  createGame(kind: 'vek'): Game
  freeGame(game: Game): void
}

// ------------------------------------------------------------------------------------------------- scripts

/** Puts a script's part of the game on the record that owns it; runs afresh at every load. */
export type Install<O> = (owner: O, page: Page) => void

/** A module of the script table. */
export interface Script<O> {
  /** Scripts that run first, in this order, on the same owner: paths of the table, or installs. */
  imports?: (page: Page) => readonly (string | Install<O>)[]
  default?: Install<O>
  /** What is fetched with the script: "spelling" is the dictionary of `System.getSpellString`. */
  needs?: readonly 'spelling'[]
}

/** All scripts: by path, without ending, the function that fetches the module. */
export type ScriptTable = Readonly<Record<string, () => Promise<Script<never>>>>

/** One load of a script. */
export interface Stub {
  readonly address: string
  readonly owner?: object
}
