/*
 * Shows a short text in a framed box that fades out after a fixed time. Both show methods hide the
 * box, put in the text, fit the height and then start the fade-in and the timer that leads to
 * `OnTick`. One box and one timer serve all notices, so a new one replaces the one on view.
 */
import type { Item, ItemDesc, TextRun } from '#host/hud/types.ts'
import type { Handle, Page } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { DialogState } from '../app/prompt/prompt.ts'
import { EASE, WHITE } from '../css/style.ts'
import { Dialog } from './dialog.ts'
import { FRAME } from './textBox.ts'

/** How long a notice stays, ms. */
const SHOW_MS = 2000

/** A short notice in the middle of the page that goes by itself. It takes no touches and blocks nothing. */
class dlgNotify extends Dialog implements DialogState {
  readonly name = 'dlgNotify'
  readonly layer = this.appEnv.baseLayer
  uiBox!: Item
  tickTimer: Handle | null = null

  init(appEnv: AppEnv) {
    const { txtSize } = appEnv.cssLib
    // Common to both animations, which are picked by index: 0 fades in, 1 fades out.
    const fade = { type: 'std', play_mode: 1, ani_time: 10, pos_mode: 1, fade_alpha: 0 }
    const box: ItemDesc = {
      type: 'icon',
      pos: ['FW/2', 'FH/2'],
      w: 600,
      h: 100,
      anchor_h: 1,
      anchor_v: 1,
      display: 0,
      ui_event: 0,
      obj: FRAME,
      children: [
        {
          type: 'icon',
          id: 'Text',
          pos: [-250, '-FH/2'],
          w: 500,
          h: 'FH',
          obj: { type: 'text', color: WHITE, font_size: txtSize.big, wrap: 1, align_h: 1, align_v: 1 },
        },
      ],
      anis: [
        { ...fade, id: 'AdFadeIn', fade_pos: [0, 30, 0] },
        { ...fade, id: 'AdFadeOut' },
      ],
    }
    this.uiBox = this.layer.addHud(box)
  }

  showNotify(text: string) {
    this.uiBox.setDisplay(0)
    this.setInfo(text)
    this.#show()
  }
  showNotifyEx(runs: readonly TextRun[]) {
    this.uiBox.setDisplay(0)
    this.#text.setTextEx(runs)
    this.#fit()
    this.#show()
  }
  /**
   * Changes text and height only. It neither shows the box nor extends its time.
   */
  setInfo(text: string) {
    this.#text.setText(text)
    this.#fit()
  }
  get #text() {
    return this.uiBox.requireItem('Text')
  }
  #fit() {
    // Needs the new text in place first. A text 44 high gives a box of 100, and as the box is
    // anchored at its middle, it grows both ways.
    this.uiBox.setH(this.#text.getTextH() + 56)
  }
  #show() {
    this.uiBox.toFront()
    this.uiBox.requireAni(0).fadeIn(10, EASE.linear)
    // Otherwise a notice shown 1500 ms after another would go after 500 ms, when the older timer
    // ends.
    this.form.clearTimeout(this.tickTimer)
    this.tickTimer = this.form.setTimeout(SHOW_MS, this.OnTick, this)
  }
  OnTick() {
    this.tickTimer = null
    this.uiBox.requireAni(1).fadeOut(30)
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgNotify: dlgNotify
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgNotify = new dlgNotify(appEnv.page)
  appEnv.addLiveState(appEnv.dlgNotify)
}
