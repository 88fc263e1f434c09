/*
 * Queues decals that were won and presents them one at a time over the whole page. `show` adds to
 * the queue, and `#showNext` opens the oldest once nothing stands in the way, trying again on a
 * timer while others are left. `#open` starts the reveal and a frame timer for `#offer`, which
 * brings the glow and the button. Button and back key both lead to `onUseMark`, which hides the
 * dialog and hands the decal to `useDecal`. `isOpen`, set by `#open` and cleared by `hide`, holds
 * back the next decal.
 */
import type { AnimationDesc, Item, ItemDesc } from '#host/hud/types.ts'
import type { Handle, Page } from '#host/types.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { DialogState } from '../app/prompt/prompt.ts'
import { EASE, PZGM, WHITE } from '../css/style.ts'
import { Dialog } from './dialog.ts'
import { useDecal } from './useDecal.ts'

/** Ticks until the new decal can be taken. */
const REVEAL_TICKS = 80
/** Time after which a decal that must wait tries again, ms. */
const RETRY = 500

/**
 * `more` is spread last, so it can replace a default, as `ani_time: 20` does for the glow.
 */
const fade = (id: string, more: object): AnimationDesc => ({
  type: 'std',
  id,
  play_mode: 1,
  ani_time: 10,
  pos_mode: 1,
  fade_alpha: 0,
  ...more,
})

/** Presents a decal that the player has won, and puts it on his tables. It covers everything; its button is the way out. */
class dlgNewMark extends Dialog implements DialogState {
  readonly name = 'dlgNewMark'
  readonly layer = this.appEnv.tipLayer
  uiBox!: Item
  /**
   * Stays set after `hide`, because `onUseMark` reads it only then.
   */
  markCodeName = ''
  isOpen = false
  #buttonTimer: Handle | null = null
  #retryTimer: Handle | null = null
  /** Decals that have not been shown yet, the oldest first. */
  readonly #waiting: string[] = []

  init(appEnv: AppEnv) {
    const { cssLib: css, tipLayer } = appEnv
    // Mark and shadow share this layout, with the shadow 6 lower (94 against 100). `#open` and
    // `hide` pick the animations by index, so the order of `anis` matters.
    const picture = (id: string, y: number, more: object): ItemDesc => ({
      type: 'icon',
      id,
      pos: ['FW/2', `FH/2-${y}`],
      w: 256,
      h: 256,
      anchor_h: 1,
      anchor_v: 1,
      obj: { type: 'image', ...more },
      anis: [fade('AdIn', { fade_scale: 0.8 }), fade('AdOut', { fade_scale: 2 })],
    })
    this.uiBox = tipLayer.addHud({
      type: 'icon',
      w: 'FW',
      h: 'FH',
      display: 0,
      ui_event: 1,
      obj: { type: 'box', color: [0, 0, 0, 0.8] },
      anis: [fade('AdFade', {})],
      children: [
        {
          type: 'icon',
          id: 'Glow',
          pos: ['FW/2', 'FH/2-100'],
          w: 400,
          h: 400,
          anchor_h: 1,
          anchor_v: 1,
          blend_mode: 2,
          obj: { type: 'image', spl: PZGM, image: 'img_glow', color: [1, 1, 0.8, 0.5] },
          anis: [
            { type: 'tmfx', id: 'AdRot', mode: 1, value: [0, 0, 2] },
            { type: 'tmfx', mode: 2, value: [2, 1, 1] },
            fade('AdFade', { ani_time: 20, fade_scale: 0.5 }),
          ],
        },
        picture('Shadow', 94, { color: [0, 0, 0, 1], shader: 'shader://ImageGray' }),
        picture('Mark', 100, { color: [1, 1, 1, 3] }),
        {
          type: 'icon',
          id: 'Caption',
          pos: [20, 'FH/2+80'],
          w: 'FW-40',
          h: 60,
          obj: {
            type: 'text',
            color: WHITE,
            font: css.txtFont.huge,
            font_size: css.txtSize.huge,
            align_h: 1,
            align_v: 1,
            fit_scale: 1,
          },
          anis: [fade('AdIn', { fade_pos: [0, 20, 0] }), fade('AdOut', { ani_time: 20, fade_scale: 1.5 })],
        },
        {
          css: css.stdBtnEmerald(['FW/2', 'FH/2+300'], 'BtnOk', 200, ''),
          OnClick: msg => msg === 1 && this.onUseMark(),
        },
      ],
    })
  }

  /**
   * True while the decal must wait: during a match it would cost the player a turn, and it would close an open dialog
   * without an answer.
   */
  get #mustWait() {
    // Yields the first truthy value, not a strict boolean, so it serves only as a condition.
    const { curPmt, stack, uiPoolStart } = this.appEnv
    return this.isOpen || curPmt || stack.isPlaying || uiPoolStart?.curSubUI
  }

  /** Shows the decal once no game is open, no opponent is sought and no dialog shows. Several show one after the other. */
  show(codeName: string) {
    this.#waiting.push(codeName)
    this.#showNext()
  }
  #showNext() {
    // Drops the pending retry, so that several calls of `show` in a row leave one timer and not
    // one each.
    this.form.clearTimeout(this.#retryTimer)
    // While the decal must wait, nothing is taken from the queue, so the order is kept.
    const next = this.#mustWait ? undefined : this.#waiting.shift()
    if (next) this.#open(next)
    // Also runs after a decal has opened. With two queued, the first opens and the second is tried
    // every 500 ms; `isOpen` turns it down until `hide`. An empty queue sets no timer.
    if (this.#waiting.length) this.#retryTimer = this.form.setTimeout(RETRY, this.#showNext, this)
  }
  #open(codeName: string) {
    const { txt } = this.appEnv.cssLib
    this.markCodeName = codeName
    this.isOpen = true
    for (const id of ['Mark', 'Shadow'])
      this.uiBox.requireItem(id).setSplImage(`ixo/Pool/images/marks/spl_${codeName}.spl`, `mark_${codeName}`)
    this.uiBox.requireItem('Caption').setText(txt.tips.新徽标已解锁)
    this.uiBox.requireItem('BtnOk').setText(txt.确定)
    // The items are reused, so glow and button from the previous decal are hidden again until
    // `#offer`.
    this.uiBox.requireItem('Glow').setDisplay(0)
    this.uiBox.requireItem('BtnOk').setDisplay(0)
    for (const id of ['Mark', 'Shadow']) this.uiBox.requireItem(id).requireAni(0).fadeIn(10, EASE.overshoot)
    this.uiBox.requireItem('Caption').requireAni(0).fadeIn(10)
    // Paired with the `setUIEvent(0)` in `hide`.
    this.layer.setUIEvent(1)
    this.uiBox.requireAni(0).fadeIn(0, EASE.overshoot)
    this.form.clearTimeout(this.#buttonTimer)
    this.#buttonTimer = this.form.setFrameout(REVEAL_TICKS, this.#offer, this)
  }
  #offer() {
    const speed = 0.01 + this.page.tqz.random() * 0.01
    this.uiBox.requireItem('Glow').requireAni(0).startAni(2, [0, 0, speed])
    // Index 2 is "AdFade"; index 0, started above, is the rotation.
    this.uiBox.requireItem('Glow').requireAni(2).fadeIn(20)
    this.uiBox.requireItem('BtnOk').setDisplay(1)
  }
  hide() {
    this.isOpen = false
    // The back key can close the dialog before REVEAL_TICKS are over. Without this, `#offer` would
    // still bring up the button during the fade-out.
    this.form.clearTimeout(this.#buttonTimer)
    this.layer.setUIEvent(0)
    this.uiBox.requireItem('Mark').requireAni(1).fadeOut(30)
    this.uiBox.requireItem('Shadow').requireAni(0).fadeOut(30)
    this.uiBox.requireItem('Caption').requireAni(1).fadeOut(20)
    const all = this.uiBox.requireAni(0)
    all.setPause(20)
    all.fadeOut(20)
  }

  onUseMark() {
    this.hide()
    useDecal(this.appEnv, this.markCodeName)
  }
  /**
   * Takes the decal just as the button does, even before the button shows; there is no way to
   * decline.
   */
  goBack() {
    this.onUseMark()
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgNewMark: dlgNewMark
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgNewMark = new dlgNewMark(appEnv.page)
  appEnv.addLiveState(appEnv.dlgNewMark)
}
