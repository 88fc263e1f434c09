import type { Item, ScrollBox } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { MID } from '../../css/layers.ts'
import { UI } from '../../css/style.ts'
import { appendRow } from '../../lists/lazyList.ts'
import { NOTE, textLine } from '../../lists/rowParts.ts'

/** Text and arrow's angle for each state. */
const LOOKS = {
  resting: ['下拉刷新', 0],
  release: ['松开开始刷新', Math.PI],
  refreshing: ['正在刷新', Math.PI / 2],
} as const
/** Texts that replace the usual ones from the first pull on. */
type Texts = Partial<Record<keyof typeof LOOKS, keyof CssLib['txt']['boxDragReload']>>
/** Distance by which the list must be pulled. */
const PULL = 80
const HEIGHT = 56
const ARROW = 32
const TURN_TICKS = 10

/** Pull to refresh. It must be the first row of its list, and lies above the others. */
export class PullHeader {
  #look: keyof typeof LOOKS = 'resting'
  readonly #line: Item
  /** While it is false, a pull has no effect. */
  isOn = true
  readonly #texts: Texts = {}

  constructor(
    readonly css: CssLib,
    readonly box: ScrollBox,
    refresh: () => void,
    texts: Texts = {},
  ) {
    const obj = { type: 'image', spl: UI, image: 'img_mark_d' } as const
    const children = [
      { type: 'icon', id: 'Arrow', w: ARROW, h: ARROW, ...MID, obj, anis: [{ type: 'tmfx', mode: 1 }] },
      textLine('PullText', [ARROW, 0], 400, '', NOTE),
    ]
    this.#line = appendRow(box, { w: 'FW', h: 0 }).appendNewChild({ w: 0, h: 0, display: 0, children })
    this.setState('resting')
    this.#texts = texts
    box.addDragTrigger(20, 1)
    box.addDragTrigger(PULL, 2)
    box.OnDragTrigger = (tag, back, isHeld) => {
      if (this.#look === 'refreshing') return
      if (tag === 1) this.#line.setDisplay(!back && this.isOn)
      else if (!this.isOn) return
      else if (isHeld) this.setState(back ? 'resting' : 'release')
      // Only a finger that pulls far enough sets "release"; a flick that overshoots does not.
      else if (back && this.#look === 'release') refresh()
    }
  }

  setState(look: keyof typeof LOOKS) {
    const { css } = this
    const [key, angle] = LOOKS[look]
    const text = this.#line.requireItem('PullText')
    text.setText(css.txt.boxDragReload[this.#texts[look] ?? key])
    this.#line.requireItem('Arrow').requireAni(0).startAni(1, [0, 0, angle], TURN_TICKS)
    this.#line.setPos([(css.scrW - text.getTextW() - ARROW / 2) / 2, -HEIGHT / 2])
    if (look === 'refreshing' || this.#look === 'refreshing') {
      this.#line.setDisplay(look === 'refreshing')
      this.box.setTopSpace(css.titleH + css.uiTopGap + 10 + (look === 'refreshing' ? HEIGHT : 0), 15)
    }
    this.#look = look
  }
}
