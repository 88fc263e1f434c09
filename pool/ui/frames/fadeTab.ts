/*
 * Fades the box of a tab page with a single animation. Input is off from the start of either fade,
 * and only the end of a fade-in turns it on.
 */
import type { Animation, AnimationDesc, Item, ItemDesc } from '#host/hud/types.ts'
import { uiPadUITab } from './uiPadUITab.ts'

const FADE_TICKS = 10

/** A tab page that fades in and out. Its box leaves the group while another page is current. */
export abstract class FadeTab extends uiPadUITab {
  /** Uncalled. */
  protected newFadeBox(desc: ItemDesc): Item {
    const fade: AnimationDesc = {
      type: 'std',
      play_mode: 1,
      fade_alpha: 0,
      OnFadeDone: show => {
        const box = this.uiBox
        if (show) box.setUIEvent(1)
        else box.getFather()?.removeChild(box)
      },
    }
    // `anis` comes after `desc` and replaces any animations given there, because `#fade` takes the
    // one at index 0.
    return this.newBox({ ...desc, anis: [fade] })
  }
  get #fade(): Animation {
    return this.uiBox.requireAni(0)
  }

  override _onTabSwitchIn() {
    const box = this.uiBox
    // A switch back during the fade-out finds the box still in the group.
    if (box.getFather()) box.toFront()
    else this.grpUI?.uiBox.requireItem('TabUIBox').appendChild(box)
    box.setUIEvent(0)
    this.#fade.fadeIn(FADE_TICKS)
  }
  override _onTabSwitchOut() {
    this.uiBox.setUIEvent(0)
    this.#fade.fadeOut(FADE_TICKS)
  }
}
