import type { Item, ItemDesc } from '#host/hud/types.ts'
import { uiPadUITab } from '../../frames/uiPadUITab.ts'

/** How far a page moves as it comes or goes. */
const ASIDE = 50
/** Ticks in which a page comes or goes. */
const FADE_TICKS = 5

/** A page of the dock. It slides and fades as if all pages lay side by side. */
export abstract class uiMainTab extends uiPadUITab {
  /** Builds the root box, with the fade that shows and hides the page. */
  protected newTabBox<T extends Item = Item>(desc: ItemDesc): T {
    return this.newBox<T>({
      ui_event: 1,
      ...desc,
      anis: [
        {
          type: 'std',
          id: 'AdFade',
          play_mode: 1,
          ani_time: FADE_TICKS,
          fade_pos: [ASIDE, 0, 0],
          OnFadeDone: show => {
            if (show) this.uiBox.setUIEvent(1)
          },
        },
      ],
    })
  }
  /** The page's fade, with its far end at the left or at the right. */
  #fade(toRight: boolean) {
    const fade = this.uiBox.requireAni(0)
    this.uiBox.setUIEvent(0)
    fade.setFadePos([toRight ? ASIDE : -ASIDE, 0, 0])
    return fade
  }

  override _onTabSwitchIn(_before: uiPadUITab | null, from: number, to: number) {
    const fade = this.#fade(from < to)
    fade.fadeIn(FADE_TICKS)
    fade.setPause(FADE_TICKS)
  }
  override _onTabSwitchOut(_next: uiPadUITab | null, from: number, to: number) {
    this.#fade(from > to).fadeOut(FADE_TICKS)
  }
}
