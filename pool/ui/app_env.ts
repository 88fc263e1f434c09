import type { Item, ItemDesc, Layer } from '../../host/hud/types.ts'
import type { Callback, Form, Page } from '../../host/types.ts'
import { dataViewHub } from '../data/data_viewhub.ts'
import type { AppData } from './app/data.ts'
import { type CodeEntry, CodeLibrary, type IxoLoaded, IxoLoader, type IxoRecord } from './app/modules.ts'
import { type DialogState, PromptSlot } from './app/prompt.ts'
import { FrameStack } from './app/stack.ts'
import type { SwipeBack } from './app/swipe.ts'
import type { FrameClass, uiPadFrm } from './uiPadFrm.ts'
import type { uiPadUI } from './uiPadUI.ts'

type ScreenClass = new (appEnv: AppEnv, vo: object) => uiPadUI

/** The application: everything that screens, data objects and game modules share. Each concern has a file in `app`. */
export class AppEnv extends dataViewHub {
  readonly name = 'appEnv'
  readonly form: Form
  readonly baseLayer: Layer
  /** Dialogs in the prompt slot. */
  readonly pmtLayer: Layer
  readonly hudLayer: Layer
  /** In front of everything, without touches. */
  readonly tipLayer: Layer
  /** Page units. */
  readonly scrSize: readonly [w: number, h: number]
  readonly data: AppData

  /** Dialogs and effects in the order in which the start initialises them. */
  readonly liveStates: DialogState[] = []
  readonly prompt = new PromptSlot(this)
  readonly modules = new IxoLoader(this)
  readonly codeLib: CodeLibrary
  readonly stack = new FrameStack(this)
  /** Parent of every frame's box. */
  uiFrmBox!: Item
  swipeBack!: SwipeBack

  constructor(readonly page: Page) {
    super()
    const { form } = page
    this.form = form
    this.baseLayer = form.getLayer('base')
    this.pmtLayer = form.getLayer('hoverdlg')
    this.hudLayer = form.getLayer('hud')
    this.tipLayer = form.getLayer('tip')
    this.scrSize = [page.getW(), page.getH()]
    this.data = { page, appEnv: this }
    this.codeLib = new CodeLibrary(page)
  }

  // ------------------------------------------------------------------------------------------- dialogs

  /** The dialog in the prompt slot. */
  get curPmt(): DialogState | null {
    return this.prompt.current
  }
  addLiveState(state: DialogState<never>) {
    this.liveStates.push(state as DialogState)
  }
  showPmt<V extends object>(dialog: DialogState<V>, vo: V) {
    this.prompt.show(dialog, vo)
  }
  /** Without a dialog it closes whatever is shown; one that has been replaced closes nothing. */
  closePmt(dialog?: DialogState<never> | null) {
    this.prompt.close(dialog)
  }

  // ------------------------------------------------------------------------------------------- screens

  /** Opens the screen `name` of the folder "dlc" of `path`. One that cannot be loaded ends in a message. */
  showUI(path: string, name: string, frame: FrameClass, vo: object = {}) {
    this.loadCodeLib(
      path,
      name,
      error => {
        const Screen = (this.page as unknown as Record<string, ScreenClass | undefined>)[name]
        if (!error && Screen) this.openUI(new Screen(this, vo), frame, vo)
      },
      this,
    )
  }
  /** Shows a screen that stands already, as the menus do with game screens. */
  openUI<V extends object>(screen: uiPadUI<V>, frame: FrameClass, vo: V) {
    screen.initUI(this.allocUIFrm(frame), vo)
    screen.showUI()
  }
  allocUIFrm(type: FrameClass): uiPadFrm {
    return this.stack.alloc(type)
  }
  getTopUIFrm(): uiPadFrm | null {
    return this.stack.top
  }
  getTopAppUI(): uiPadUI | null {
    return this.stack.top?.padUI ?? null
  }
  /** Throws away every screen below the top one. */
  discardCoveredFrm() {
    this.stack.discardBelow(null)
  }
  /** The same, down to this screen, which stays. */
  discardCoveredFrmTo(screen: uiPadUI) {
    this.stack.discardBelow(screen)
  }
  /** Builds a box that hangs nowhere yet and lives until it is released. */
  newBox<T extends Item = Item>(desc: ItemDesc): T {
    const box = this.baseLayer.addHud<T>(desc)
    box.hold()
    this.baseLayer.removeHudItem(box)
    return box
  }

  // ------------------------------------------------------------------------------------- code and modules

  /** Loads a game module afresh. `func` hears exactly once; with an error it builds no screen. */
  loadIxo<T extends object, I extends IxoRecord = IxoRecord>(
    codeName: string,
    func: IxoLoaded<T, I>,
    obj: T,
    entryFile = codeName,
    folder = codeName,
  ) {
    this.modules.load(codeName, func as unknown as IxoLoaded<object>, obj, entryFile, folder)
  }
  unloadIxo(ixo: IxoRecord) {
    this.modules.unload(ixo)
  }
  /** Runs the script `name` of the folder "dlc" of `path` and calls back. */
  loadCodeLib<T extends object>(
    path: string,
    name: string,
    func: Callback<T, [error: string | null]>,
    obj: T,
  ) {
    this.codeLib.load(path, name, func as Callback<object, [string | null]>, obj)
  }
  getCodeEnv(codePath: string): CodeEntry | null {
    return this.codeLib.entries.get(codePath) ?? null
  }
  useCodeEnv(entry: CodeEntry) {
    entry.useage++
  }
  freeCodeEnv(entry: CodeEntry) {
    return this.codeLib.free(entry)
  }

  /** Darkens the table behind the screens. */
  setVideoDim(_dim: 0 | 1) {}
  showAD() {}
  hideAD() {}
}

declare module '../../host/types.ts' {
  interface Page {
    appEnv: AppEnv
  }
}
export default (page: Page) => {
  page.appEnv = new AppEnv(page)
}
