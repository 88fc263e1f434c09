import type { Callback } from '#host/types.ts'
import type { AppEnv } from '../app_env.ts'

/**
 * A dialog or pop-up that lives as long as the page. Its script adds it to `liveStates` of `appEnv`, so that it is
 * initialised at the start, and declares it there under its own name:
 *
 * ```ts
 * declare module '../app_env.ts' {
 *   interface AppEnv { dlgInfo: dlgInfo }
 * }
 * export default (page: Page) => page.appEnv.addLiveState(new dlgInfo(page))
 * ```
 */
export interface DialogState<V extends object = object> extends PromptDialog<V> {
  /** Builds the items, hidden. */
  init(appEnv: AppEnv): void
  /** Runs once every state has been initialised. */
  postInit?(appEnv: AppEnv): void
}

/** A dialog as the prompt slot sees it, whether the app or a game owns it. */
export interface PromptDialog<V extends object = object> {
  readonly name: string
  /** Called when the dialog has come into the prompt slot. */
  enter?(previous: PromptDialog | null, vo: V): void
  /** Called when another dialog takes the slot, or when the slot is emptied. */
  leave?(next: PromptDialog | null): void
  /** What the browser's back key does; a dialog without it closes by itself. */
  goBack?(): void
}

/** The part of a dialog's record that names the callback for its result. */
export interface Answered<A extends unknown[] = []> {
  func?: Callback<never, A> | null
  funcObj?: object | null
}

/** Holds at most one dialog. While one is there no screen takes a touch. */
export class PromptSlot {
  current: PromptDialog | null = null
  /** Number of screens that are loading. While there are any, the current screen takes no touches. */
  #holds = 0

  constructor(readonly appEnv: AppEnv) {}

  show<V extends object>(dialog: PromptDialog<V>, vo: V) {
    const previous = this.current
    const next: PromptDialog = dialog
    previous?.leave?.(next)
    this.current = next
    this.#setTouches()
    next.enter?.(previous, vo)
  }

  /** Empties the slot. A `dialog` that has been replaced meanwhile closes nothing. */
  close(dialog?: PromptDialog<never> | null) {
    const { current } = this
    if (dialog && dialog !== current) return
    this.current = null
    try {
      current?.leave?.(null)
    } finally {
      this.#setTouches()
    }
  }

  holdTouches() {
    this.#holds++
    this.#setTouches()
  }
  giveTouches() {
    this.#holds--
    this.#setTouches()
  }
  #setTouches() {
    const { pmtLayer, baseLayer } = this.appEnv
    const open = this.current !== null
    pmtLayer.setDisplay(open)
    pmtLayer.setUIEvent(open)
    baseLayer.setUIEvent(!open && !this.#holds)
  }
}
