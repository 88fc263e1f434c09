import type { Callback } from '../../../host/types.ts'
import type { AppEnv } from '../app_env.ts'

/**
 * A dialog or pop-up that lives as long as the page. Its script adds it to `liveStates` of `appEnv`, so that it is
 * initialised at the start, and declares it there under its own name:
 *
 * ```ts
 * declare module './app_env.ts' {
 *   interface AppEnv { dlgInfo: dlgInfo }
 * }
 * export default (page: Page) => page.appEnv.addLiveState(new dlgInfo(page))
 * ```
 */
export interface DialogState<V extends object = object> {
  readonly name: string
  /** Builds the items, hidden. */
  init(appEnv: AppEnv): void
  /** Runs once every state has been initialised. */
  postInit?(appEnv: AppEnv): void
  /** It is now in the prompt slot. */
  enter?(previous: DialogState | null, vo: V): void
  /** It has lost the slot to another dialog, or to none. */
  leave?(next: DialogState | null): void
}

/** The part of a dialog's record that says whom it answers. */
export interface Answered<A extends unknown[] = []> {
  func?: Callback<never, A> | null
  funcObj?: object | null
}

/** Holds at most one dialog. While one is there no screen takes a touch. */
export class PromptSlot {
  current: DialogState | null = null

  constructor(readonly appEnv: AppEnv) {}

  show<V extends object>(dialog: DialogState<V>, vo: V) {
    const { pmtLayer, baseLayer } = this.appEnv
    pmtLayer.setDisplay(1)
    pmtLayer.setUIEvent(1)
    baseLayer.setUIEvent(0)
    const previous = this.current
    const next = dialog as DialogState as DialogState<object>
    previous?.leave?.(next)
    this.current = next
    next.enter?.(previous, vo)
  }

  /** A dialog that has been replaced closes nothing. */
  close(dialog?: DialogState<never> | null) {
    if (dialog && (dialog as DialogState) !== this.current) return
    const { current } = this
    this.current = null
    try {
      current?.leave?.(null)
    } finally {
      // A dialog that was opened by the one that left stays.
      if (!this.current) this.#open()
    }
  }
  #open() {
    const { pmtLayer, baseLayer } = this.appEnv
    baseLayer.setUIEvent(1)
    pmtLayer.setUIEvent(0)
    pmtLayer.setDisplay(0)
  }
}
