import type { Item, ItemDesc, Vec } from '#host/hud/types.ts'
import type { Placed } from '#host/scene/types.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { EASE, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { handLook, maskLook, startSway, travelAni } from '../aim/tipLayout.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { cameraLayout, PANEL } from '../match/layout.ts'

const TIP_X = 75
/** Distance over which a tip slides in when it changes its place. */
const TIP_SLIDE = 50
const PADDING = 35
const SHADE = [0, 0, 0, 0.3]

/** Position of a tip: the height of its upper edge, or the name of a usual place. */
export type TipPlace = number | keyof ReturnType<typeof tipPlaces>
const tipPlaces = ({ scrH, uiTopGap, uiBottomGap }: GameCss) => ({
  head: 150 + uiTopGap,
  aboveInset: scrH / 2 - 280,
  middle: scrH / 2,
  /** Above the label of the ruler and the power bar. */
  foot: scrH - 440 - uiBottomGap,
})

const touchTextLook = ({ txt, txtSize, uiBottomGap }: GameCss): ItemDesc => ({
  type: 'icon',
  id: 'TouchText',
  pos: [0, `FH-${100 + uiBottomGap}`],
  w: 'FW',
  h: 48,
  display: 0,
  obj: { type: 'text', text: txt.点屏幕, font_size: txtSize.big, color: WHITE, align_h: 1, align_v: 1 },
  anis: [{ type: 'flash', color: [1, 1, 1, 0.5], speed: 1.5, play: 1 }],
})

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

/** The overlay with which a lesson explains the screen: a mask with a window, hands, a tip and an inset view. */
export class HintBox {
  readonly camBox: Item
  readonly #root: Item
  readonly #dim: Item
  readonly #mask: Item
  readonly #hand: Item
  readonly #tap: Item
  readonly #tip: Item
  readonly #touchText: Item
  /** Called when the player taps the darkened screen. */
  #onDimTap: (() => void) | null = null

  /** Adds the overlay above everything that the screen has at this moment. */
  constructor(readonly ixo: Ixo) {
    const css = ixo.cssLib
    const root = ixo.gameUIBox.appendNewChild({ id: 'HintBox', w: 'FW', h: 'FH', ui_event: 0 })
    this.#root = root
    this.#dim = root.appendNewChild({
      type: 'key',
      id: 'DimBox',
      w: 'FW',
      h: 'FH',
      display: 0,
      state_up: { type: 'box', color: SHADE },
      ...onTap(() => this.#onDimTap?.()),
    })
    this.#mask = root.appendNewChild(maskLook(css.scrW, css.scrH))
    this.#mask.requireObj('MaskObj').setColor(SHADE)
    this.#tip = root.appendNewChild(tipLook(css))
    this.#hand = root.appendNewChild(handLook({ hand: 'slide' }))
    this.#tap = root.appendNewChild(handLook({ hand: 'tap', ani: 'link' }))
    this.camBox = root.appendNewChild(cameraLayout('HintCam', 'HintCamImg', ['FW/2', 'FH/2'], 'FW/2', 'FW/3'))
    this.#touchText = root.appendNewChild({ ...touchTextLook(css), ui_event: 0 })
    for (const item of [this.#tip, this.camBox]) item.setUIEvent(0)
  }
  get camImg() {
    return this.camBox.requireObj('HintCamImg')
  }

  showHintBox() {
    this.#root.setDisplay(1)
  }
  hideHintBox() {
    this.#root.setDisplay(0)
  }

  showTip(place: TipPlace, text: string) {
    const y = typeof place === 'number' ? place : tipPlaces(this.ixo.cssLib)[place]
    const tip = this.#tip
    const away = tip.getPos()[1] - y
    tip.requireObj('TipText').setText(text)
    tip.setDisplay(1)
    if (Math.abs(away) < 10) return
    tip.setPos([TIP_X, y + Math.sign(away) * TIP_SLIDE])
    tip.setCurShowAlpha(0)
    tip.requireAni(0).startAniEx([TIP_X, y], 1, 1, 10, EASE.brake)
  }
  hideTip() {
    this.#tip.setDisplay(0)
  }

  /** Types out a tip on the darkened screen. After that, a tap calls `next`. */
  readOut(place: TipPlace, text: string, next: () => void) {
    const tipText = this.#tip.requireObj('TipText')
    const dim = (on: 0 | 1) => {
      this.#root.setUIEvent(on)
      this.#dim.setDisplay(on)
      this.#touchText.setDisplay(0)
      this.#onDimTap = null
    }
    dim(1)
    this.showTip(place, text)
    this.showHintBox()
    tipText.OnReadDone = () => {
      this.#touchText.setDisplay(1)
      this.#onDimTap = () => {
        dim(0)
        next()
      }
    }
    tipText.startRead()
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

  /** Shows a hand that points at a position and bobs. */
  showHand(pos: Vec) {
    this.#moveHand(pos, [0, 50], [0, 0])
  }
  /** Shows a hand that moves down from a position, again and again. */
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

  /** Lights the area in which the player should drag. A hand moves there back and forth, or always to the right. */
  pointAtLane(centre: Vec, w: number, h: number, way: 'both' | 'right' = 'both') {
    const reach = way === 'both' ? 100 : 160
    this.showMask(centre, w, h)
    this.#moveHand(centre, [-reach, 0], [reach, 0])
    if (way === 'right') this.#hand.requireAni(0).setFilter(2)
  }
  stopPointing() {
    this.hideHand()
    this.hideMask()
  }

  /** Shows a hand that taps a round button or a ball. It follows the ball when the camera moves. */
  showTap(target: Item | Placed) {
    const { gameEnv, appEnv } = this.ixo
    const link = travelAni(this.#tap)
    link.setCamera(gameEnv.stage.getMajorView().getCamera(), ...appEnv.scrSize)
    link.startAni(target, [0, 0])
    this.#tap.setDisplay(1)
  }
  hideTap() {
    travelAni(this.#tap).stop()
    this.#tap.setDisplay(0)
  }
}
