/*
 * Fades a colour in over the whole page and out again, with an optional callback at the peak.
 * `show` takes an item from `freeHuds` or makes a new one, and the handler at the end of the
 * fade-out puts it back for reuse.
 */
import type { Animation, Color, Item } from '#host/hud/types.ts'
import type { Callback, Page } from '#host/types.ts'
import type { DialogState } from '../app/prompt/prompt.ts'
import { EASE, WHITE } from '../css/style.ts'
import { Dialog } from './dialog.ts'
import { answer } from './popup.ts'

interface Flash extends Item {
  adFade: Animation
}

/** Colours the whole page for a moment. Flashes that overlap have an item each. */
class sfxFlash extends Dialog implements DialogState {
  readonly name = 'sfxFlash'
  readonly layer = this.appEnv.tipLayer
  /** Items that no flash uses now. */
  readonly freeHuds: Flash[] = []

  init() {
    this.freeHuds.push(this.#newFlash(), this.#newFlash())
  }
  #newFlash() {
    const flash = this.appEnv.newBox<Flash>({
      type: 'icon',
      id: 'uiBox',
      w: 'FW',
      h: 'FH',
      display: 0,
      obj: { type: 'box' },
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 20, fade_alpha: 0 }],
    })
    flash.adFade = flash.requireAni(0)
    return flash
  }

  /** `func` runs once, when the colour is full. */
  show<T extends object>(func?: Callback<T> | null, funcObj?: T | null, color: Color = WHITE) {
    const flash = this.freeHuds.pop() ?? this.#newFlash()
    this.layer.addHud(flash)
    flash.setColor(color)
    // Set anew for each flash, as it holds that flash's callback. It runs twice: after the fade-in
    // it starts the fade-out and answers, and after the fade-out it frees the item.
    flash.adFade.OnFadeDone = shown => {
      if (shown) {
        flash.adFade.fadeOut(20, EASE.linear)
        answer({ func, funcObj })
      } else {
        this.layer.removeHudItem(flash)
        // Only an item that has left the layer goes back, so `show` can't pick one still in use.
        this.freeHuds.push(flash)
      }
    }
    flash.adFade.fadeIn(3, EASE.linear)
  }

  release() {
    // `splice(0)` empties the list as well, so no released item can be taken from it later.
    for (const flash of this.freeHuds.splice(0)) flash.release()
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    sfxFlash: sfxFlash
  }
}
export default ({ appEnv }: Page) => {
  appEnv.sfxFlash = new sfxFlash(appEnv.page)
  appEnv.addLiveState(appEnv.sfxFlash)
  appEnv.uiSFXs.push(appEnv.sfxFlash)
}
