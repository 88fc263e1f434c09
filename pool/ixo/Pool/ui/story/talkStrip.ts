/*
 * Slides one line of text, with a character's picture, down into a clipped window and back out.
 * `talkLayout` describes the items, and `TalkStrip` finds them by id in the frame that it is
 * given, so the ids in both must agree. `show` sizes and places the panel, slides it in and then
 * starts a timer that calls `hide`. One animation and one timer serve every comment, so each call
 * takes over from the one before.
 */
import type { Animation, Item, ItemDesc } from '#host/hud/types.ts'
import type { Handle, Timers } from '#host/types.ts'
import type { RoundUserBox, ShownUser } from '#pool/ui/css/boxes.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { PANEL } from '../match/layout.ts'

const TICKS = 30
/** Time for which a comment stays, ms. */
const STAY = 2500
/** Height of the window for the comments. A hidden comment waits above it. */
const WINDOW = 260
const HIDDEN = [0, -WINDOW]
const PICTURE_X = 70
const TEXT_X = 128

export const talkLayout = (css: GameCss): ItemDesc => ({
  id: 'TalkFrm',
  pos: [20, 225 + css.uiTopGap],
  w: 'FW-40',
  h: WINDOW,
  clip: 1,
  display: 0,
  ui_event: 0,
  children: [
    {
      type: 'icon',
      id: 'TalkBox',
      w: css.scrW - 40,
      h: 120,
      obj: PANEL,
      anis: [{ type: 'std', id: 'AdMove' }],
      children: [
        css.boxUserR([PICTURE_X, 60], 'TalkPic', 76),
        {
          type: 'icon',
          id: 'TalkMemo',
          pos: [TEXT_X, 0],
          w: css.scrW - 200,
          h: 120,
          obj: { type: 'text', id: 'TalkTxt', font_size: css.txtSize.mid, color: WHITE, wrap: 1, align_v: 1 },
        },
      ],
    },
  ],
})

/** Shows a comment of a character below the top bar for a moment. A new one replaces it. */
export class TalkStrip {
  readonly #panel: Item
  readonly #move: Animation
  #timer: Handle = 0

  constructor(
    readonly frame: Item,
    readonly form: Timers,
  ) {
    this.#panel = frame.requireItem('TalkBox')
    this.#move = this.#panel.requireAni(0)
  }

  setUser(user: ShownUser) {
    this.frame.requireItem<RoundUserBox>('TalkPic').setUser(user)
  }
  /** Shows a comment. `atRight`: the character's picture is on the right. */
  show(line: string, atRight = false) {
    // An empty line returns before the timer is touched, so a comment already on screen runs its
    // normal course.
    if (!line) return
    const { frame, form } = this
    const text = frame.requireObj('TalkTxt')
    // Without this, the timer of the previous comment would hide the new one too early.
    form.clearTimeout(this.#timer)
    frame.setDisplay(1)
    text.setText(line)
    // On a panel 600 wide, a picture at the right goes to x = 600 - 70 = 530, and the text moves
    // left from 128 to 32.
    frame.requireItem('TalkPic').setPos([atRight ? this.#panel.getW() - PICTURE_X : PICTURE_X, 60])
    frame.requireItem('TalkMemo').setPos([atRight ? 32 : TEXT_X, 0])
    // Text 40 high gives 90, raised to 120; 100 gives 150; 300 gives 350, cut to the window's 260.
    const height = Math.min(Math.max(text.getTextH() + 50, 120), WINDOW)
    for (const item of [this.#panel, frame.requireItem('TalkMemo')]) item.setH(height)
    this.#panel.setPos([0, -height])
    // The timer starts when the slide ends, so the 2500 ms count from the moment the panel is in
    // place.
    this.#slide([0, 0], () => {
      this.#timer = form.setTimeout(STAY, this.hide, this)
    })
  }
  hide() {
    this.form.clearTimeout(this.#timer)
    // Replacing the animation's callback also drops the one from `show`, so a hide during the
    // slide in leaves no timer to be started.
    if (this.frame.getDisplay()) this.#slide(HIDDEN, () => this.frame.setDisplay(0))
  }
  #slide(to: readonly number[], done: () => void) {
    this.#move.OnAniDone = done
    this.#move.startAniEx(to, 1, 1, TICKS)
  }
}
