import type { Item, ItemDesc, Vec } from '#host/hud/types.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { handLook, maskLook, startSway } from '../aim/tipLayout.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { PANEL } from '../match/layout.ts'

const TIP_X = 75
/** A tip that changes its place slides in over this distance. */
const TIP_SLIDE = 50
const PADDING = 35

const tipLook = ({ scrW, txtSize }: GameCss): ItemDesc => ({
  type: 'autosize',
  id: 'TipBox',
  pos: [TIP_X, 534],
  w: scrW - 2 * TIP_X,
  auto_h: 1,
  auto_obj: 'TipMemo',
  auto_dh: 2 * PADDING,
  min_h: 100,
  max_h: 300,
  display: 0,
  obj: PANEL,
  anis: [{ type: 'std', id: 'AdMove' }],
  children: [
    {
      type: 'autosize',
      id: 'TipMemo',
      pos: [PADDING, PADDING],
      w: scrW - 2 * (TIP_X + PADDING),
      auto_h: 1,
      obj: { type: 'text', id: 'TipText', font_size: txtSize.mid, color: WHITE, wrap: 1, align_h: 1 },
    },
  ],
})

/** The overlay through which a lesson points at the screen: a mask with a window, a hand and a tip. */
export class HintBox {
  readonly #root: Item
  readonly #mask: Item
  readonly #hand: Item
  readonly #tip: Item

  /** It lies over what the screen has at this moment. */
  constructor({ gameUIBox, cssLib: css }: Ixo) {
    this.#root = gameUIBox.appendNewChild({ id: 'HintBox', w: 'FW', h: 'FH', ui_event: 0 })
    this.#mask = this.#root.appendNewChild(maskLook(css.scrW, css.scrH))
    this.#mask.requireObj('MaskObj').setColor([0, 0, 0, 0.3])
    this.#hand = this.#root.appendNewChild(handLook({ hand: 'slide' }))
    this.#tip = this.#root.appendNewChild(tipLook(css))
  }

  hideHintBox() {
    this.#root.setDisplay(0)
  }

  /** `y`: of the panel's upper edge. */
  showTip(y: number, text: string) {
    const tip = this.#tip
    const away = tip.getPos()[1] - y
    tip.requireObj('TipText').setText(text)
    tip.setDisplay(1)
    if (Math.abs(away) < 10) return
    tip.setPos([TIP_X, y + Math.sign(away) * TIP_SLIDE])
    tip.setCurShowAlpha(0)
    tip.requireAni(0).startAniEx([TIP_X, y], 1, 1, 10, 3)
  }
  hideTip() {
    this.#tip.setDisplay(0)
  }

  showMask(centre: Vec, w: number, h: number) {
    const mask = this.#mask.requireObj('MaskObj')
    mask.setInnerPos(centre)
    mask.setInnerW(w)
    mask.setInnerH(h)
    this.#mask.setDisplay(1)
  }
  hideMask() {
    this.#mask.setDisplay(0)
  }

  /** The fingertip bobs at this point. */
  showHand(pos: Vec) {
    this.#moveHand(pos, [0, 50], [0, 0])
  }
  /** It runs down from this point, again and again. */
  showHandV(pos: Vec) {
    this.#moveHand(pos, [0, 0], [0, 300])
    this.#hand.requireAni(0).setFilter(2)
  }
  #moveHand(pos: Vec, from: Vec, to: Vec) {
    this.#hand.setPos(pos)
    this.#hand.setDisplay(1)
    startSway(this.#hand, from, to, 0.03)
  }
  hideHand() {
    this.#hand.requireAni(0).stop()
    this.#hand.setDisplay(0)
  }
}
