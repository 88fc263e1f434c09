import type { Animation, Item, ItemDesc } from '#host/hud/types.ts'
import { isGone } from '../../data/hub/data_viewhub.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { Answered, DialogState, PromptDialog } from '../app/prompt/prompt.ts'
import type { CssLib } from '../css/app_css.ts'
import { EASE } from '../css/style.ts'
import { Dialog } from './dialog.ts'

/** Ticks from the tap that closes a dialog to its answer. */
export const CLOSE_TICKS = 20

/** Calls the dialog's callback, unless its owner has been released. */
export function answer<A extends unknown[]>({ func, funcObj }: Answered<A>, ...result: A) {
  if (!isGone(funcObj)) func?.call(funcObj as never, ...result)
}

/**
 * A dialog of the prompt slot that pops up, fades out at a tap and then calls back. It does so once for each showing
 * that a tap has ended, even if another dialog has taken the slot meanwhile.
 */
export abstract class Popup<A extends unknown[], V extends Answered<A>>
  extends Dialog
  implements DialogState<V>
{
  abstract readonly name: string
  readonly layer = this.appEnv.pmtLayer
  uiBox!: Item
  dlgVO!: V
  /** The animation that fades the box in and out. */
  protected fade!: Animation
  /** Set while the dialog fades out after a tap. */
  protected closing: { result: A } | null = null

  /**
   * Describes the root item. The first animation of the item "Pop" in it fades the dialog, or without such an item the
   * root's own.
   */
  protected abstract layout(css: CssLib): ItemDesc
  /** Fills the items from the dialog's record. */
  protected abstract fill(vo: V): void

  init(appEnv: AppEnv) {
    this.uiBox = this.layer.addHud({ display: 0, ...this.layout(appEnv.cssLib) })
    this.fade = (this.uiBox.findItemById('Pop') ?? this.uiBox).requireAni(0)
  }
  enter(_previous: PromptDialog | null, vo: V) {
    this.closing = null
    this.dlgVO = vo
    this.uiBox.setDisplay(1)
    this.fadeIn()
    this.fill(vo)
  }
  leave() {
    this.uiBox.setDisplay(0)
  }

  /** Fades out and then answers. Of several taps the last one counts. */
  protected close(...result: A) {
    if (this.closing) {
      this.closing.result = result
      return
    }
    const closing = { result }
    const vo = this.dlgVO
    this.closing = closing
    this.fadeOut()
    this.form.setFrameout(
      CLOSE_TICKS,
      () => {
        if (this.closing === closing) this.appEnv.closePmt(this)
        answer(vo, ...closing.result)
      },
      this,
    )
  }
  protected fadeIn() {
    this.fade.fadeIn(0, EASE.overshoot)
  }
  protected fadeOut() {
    this.fade.fadeOut(CLOSE_TICKS)
  }
}
