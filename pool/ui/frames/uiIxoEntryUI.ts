import type { Flag, Item, ItemDesc } from '#host/hud/types.ts'
import type { Page, Stub } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { CodeEntry } from '../app/modules.ts'

/** A menu of the entry screen ("mu…") or a full panel above the menus ("su…"). Its script calls `addPanel`. */
export interface entryModUI<V extends object = object> {
  readonly name: string
  /** Position of a menu in the mode bar, from 0 at the left. */
  readonly modIdx?: number
  /** 1 once the entry screen has been released. Hubs, timers and requests then no longer call the panel. */
  deadOut?: 0 | 1
  /** Called once, right after the script has run. */
  init?(): void
  /** Called when the panel becomes current. A menu comes from the side `fadeDir`: -1 left, 1 right, 0 in place. */
  enter(previous: entryModUI | null, vo: V): void
  /** Called when another panel takes its place, or with null when it is closed. */
  leave(next: string | null, fadeDir?: number): void
  /** Handles the browser's back key in a panel. Without this method the panel is closed. */
  goBack?(): void
  /** Handles the back key in a menu: closes a list that covers the menu. Returns false when none is open. */
  closeList?(): boolean
  _OnFrmHide?(): void
  _OnFrmUnhide?(): void
}

/** The tab page that an entry screen lives in. */
export interface EntryHost {
  readonly uiBox: Item & { gameBox: Item }
  /** Another tab or screen covers the page. */
  readonly isHiding?: boolean
  /** Keeps the entry screen and calls its `_OnUIShowed`. */
  _showEntryUI(entry: uiIxoEntryUI): void
  /** Moves the entry screen out, calls its `_OnUIClosed`, and then forgets it. Missing where it cannot be closed. */
  _closeEntryUI?(entry: uiIxoEntryUI): void
  _removeEntryUI?(entry: uiIxoEntryUI): void
  curUI?: uiIxoEntryUI | null
}

interface PanelStub extends Stub {
  name: string
}
type Waiting = (error: string | null) => unknown

/** Ticks after which the entry screen shows itself. */
const SHOW_DELAY = 10

/**
 * A game module's menus within the dock: at most one menu and one panel are current, loaded when first wanted. `Panels`
 * maps the name of each to the record that it is entered with.
 */
export abstract class uiIxoEntryUI<Panels = unknown> {
  readonly page: Page
  /** Parent of all items of the entry screen and its panels. */
  readonly gameUIBox: Item
  /** Folder of the module's scripts. */
  abstract readonly ixoCodeName: string
  readonly panels: Record<string, entryModUI | undefined> = {}
  curSubUI: entryModUI | null = null
  curModUI: entryModUI | null = null
  deadOut: 0 | 1 = 0
  /** Names of the panel and the menu that are current or still loading. The last one asked for wins. */
  wantedSub: string | null = null
  wantedMod: string | null = null
  #box: Item | null = null
  readonly #loads = new Map<string, Waiting[]>()

  /** `codeEnv` is the loaded code that contains this class. It is kept until the screen is released. */
  constructor(
    readonly appEnv: AppEnv,
    readonly gameUI: EntryHost,
    readonly codeEnv: CodeEntry | null = null,
  ) {
    this.page = appEnv.page
    this.gameUIBox = gameUI.uiBox.gameBox
    if (codeEnv) appEnv.useCodeEnv(codeEnv)
    appEnv.form.setFrameout(SHOW_DELAY, this.showUI, this)
  }

  /** The root box. It is built when it is first asked for, so that all fields are initialised by then. */
  get uiBox(): Item {
    this.#box ??= this._createUI()
    return this.#box
  }
  /** Builds the root box with `newBox`. It must not ask for `uiBox`. */
  protected abstract _createUI(): Item
  protected newBox<T extends Item = Item>(desc: ItemDesc): T {
    const [w, h] = this.appEnv.scrSize
    const box = this.gameUIBox.appendNewChild<T>({ w, h, ...desc })
    box.hold()
    return box
  }

  showUI() {
    this.gameUI._showEntryUI(this)
  }
  _OnUIShowed() {}
  /** Uncalled. */
  closeUI() {
    this.gameUI._closeEntryUI?.(this)
  }
  /** Uncalled. */
  _OnUIClosed() {
    this.gameUI._removeEntryUI?.(this)
    this._releaseUI()
  }
  /** Uncalled. */
  isUIOnTop(): 0 | 1 {
    return this.gameUI.curUI === this ? 1 : 0
  }
  abstract _OnFrmHide(): void
  abstract _OnFrmUnhide(): void
  _releaseUI() {
    if (this.deadOut) return
    this.#leaveSub(null)
    this.deadOut = 1
    for (const panel of Object.values(this.panels)) if (panel) panel.deadOut = 1
    this.#box?.getFather()?.removeChild(this.#box)
    this.#box?.release()
    if (this.codeEnv) this.appEnv.freeCodeEnv(this.codeEnv)
  }

  // ------------------------------------------------------------------------------------------ loading

  /** Path of a panel's script. */
  protected pathOf(name: string) {
    return `ixo/${this.ixoCodeName}/dlc/${name}`
  }
  /** Adds a panel. The panel's own script calls this. */
  addPanel<V extends object>(panel: entryModUI<V>) {
    this.panels[panel.name] = panel as entryModUI
  }

  /** Loads a panel unless it is there already, and calls back with the error, or with null. */
  loadUI<T extends object>(name: string, func: (this: T, error: string | null) => unknown, obj: T) {
    if (this.panels[name]) {
      this.appEnv.form.setTimeout(0, () => func.call(obj, null), this)
      return
    }
    const waiting = this.#loads.get(name) ?? []
    waiting.push(error => func.call(obj, error))
    if (waiting.length > 1) return
    this.#loads.set(name, waiting)
    const address = this.page.genPageURL(this.pathOf(name))
    const stub = this.page.execFileCode<this, PanelStub>(address, this.#loaded, this, this)
    stub.name = name
  }
  #loaded(error: string | null, { name }: PanelStub) {
    const waiting = this.#loads.get(name) ?? []
    this.#loads.delete(name)
    let failure = error
    const panel = this.panels[name]
    if (!panel) failure ??= `the script of "${name}" installs no such panel`
    else if (!error) panel.init?.()
    for (const callback of waiting) callback(failure)
  }

  // --------------------------------------------------------------------------------------- sub-screens

  showSubUI<N extends keyof Panels & string>(name: N, vo: Panels[N] & object) {
    this.#leaveSub(name)
    this.wantedSub = name
    const panel = this.panels[name]
    if (panel) this.#enterSub(panel, vo)
    else this.loadUI(name, error => this.#subReady(name, vo, error), this)
  }
  #subReady(name: string, vo: object, error: string | null) {
    if (this.deadOut || this.wantedSub !== name) return
    const panel = this.panels[name]
    if (panel && !error) {
      this.#enterSub(panel, vo)
      return
    }
    // The panel before this one has left already.
    this.#subGone()
    this.appEnv.tellLoadError()
  }
  #enterSub(panel: entryModUI, vo: object) {
    const before = this.curSubUI
    this.curSubUI = panel
    if (!before) this._OnSubUIAppear()
    panel.enter(before, vo)
  }
  closeSubUI() {
    this.#leaveSub(null)
    this.#subGone()
  }
  /** Makes the current panel leave, unless it has done so already for another one that is still loading. */
  #leaveSub(next: string | null) {
    if (this.wantedSub === this.curSubUI?.name) this.curSubUI?.leave(next)
  }
  #subGone() {
    const was = this.curSubUI
    this.curSubUI = this.wantedSub = null
    if (was) this._OnSubUIGone()
  }

  // --------------------------------------------------------------------------------------------- menus

  /** Shows a menu; `noSlide` shows it in place. If it cannot be loaded, the old one stays. */
  showModUI<N extends keyof Panels & string>(name: N, vo: Panels[N] & object, noSlide?: Flag) {
    this.wantedMod = name
    const panel = this.panels[name]
    if (panel) this.#enterMod(panel, vo, noSlide)
    else this.loadUI(name, error => this.#modReady(name, vo, noSlide, error), this)
  }
  #modReady(name: string, vo: object, noSlide: Flag | undefined, error: string | null) {
    if (this.deadOut || this.wantedMod !== name) return
    const panel = this.panels[name]
    if (panel && !error) {
      this.#enterMod(panel, vo, noSlide)
      return
    }
    this.wantedMod = this.curModUI?.name ?? null
    this.appEnv.tellLoadError()
  }
  #enterMod(panel: entryModUI, vo: object, noSlide?: Flag) {
    const before = this.curModUI
    const fromRight = (before?.modIdx ?? 0) <= (panel.modIdx ?? 0)
    const fadeDir = noSlide || !before ? 0 : fromRight ? 1 : -1
    before?.leave(panel.name, fadeDir)
    this.curModUI = panel
    if (!before) this._OnModUIAppear()
    panel.enter(before, Object.assign(vo, { fadeDir }))
  }
  /** Uncalled. */
  closeModUI() {
    const was = this.curModUI
    was?.leave(null)
    this.curModUI = this.wantedMod = null
    if (was) this._OnModUIGone()
  }

  /** Called when the first panel appears and when the last one is closed. Menus have the hooks with "Mod". */
  protected _OnSubUIAppear() {}
  protected _OnSubUIGone() {}
  protected _OnModUIAppear() {}
  protected _OnModUIGone() {}
}
