import type { Item } from '#host/hud/types.ts'
import type { DockParts } from './bar.ts'
import type { DockButton } from './buttons.ts'

/** Spacing of the red dots that stay at the edge while their button is scrolled out of view. */
const STEP = 20
/** Offset from the middle of a button to its red dot. */
const BESIDE = [40, -37] as const
/** Top of the highlight, which reaches above the bar. */
const GLOW_Y = -5
/** Middle of the buttons, in the bar. */
const BUTTON_Y = 70

/** The highlight on the selected button, and the red dots for unread news. */
export class DockLights {
  readonly #parts: DockParts
  readonly #w: number

  constructor(parts: DockParts, w: number) {
    this.#parts = parts
    this.#w = w
    const glow = parts.hudHot.requireAni(0)
    glow.setSpring(0.1)
    glow.setMinPos([-30, GLOW_Y])
    glow.setMaxPos([w + 30, GLOW_Y])
  }

  /** Ties each red dot to the button of a tab. */
  bind(tabs: readonly (DockButton | null)[]) {
    this.#parts.hotPoints.forEach((point, i) => {
      const button = tabs[i + 1]
      if (!button) return
      button.hotPoint = point
      const link = point.requireAni(0)
      link.setSpring(0.5)
      link.setMinPos([STEP * (i + 1), BUTTON_Y + BESIDE[1]])
      link.startAni(button, BESIDE)
    })
    this.placePoints()
  }

  /** Moves the highlight to a button; the first time without animation. */
  follow(button: Item) {
    const { hudHot } = this.#parts
    hudHot.setDisplay(1)
    hudHot.requireAni(0).startAni(button, [0, GLOW_Y - BUTTON_Y])
  }

  /** Places the dots at the right edge side by side, without gaps for hidden ones. */
  placePoints() {
    let right = this.#w
    const y = BUTTON_Y + BESIDE[1]
    for (const point of [...this.#parts.hotPoints].reverse()) {
      if (!point.getDisplay()) continue
      right -= STEP
      point.requireAni(0).setMaxPos([right, y])
    }
  }
}
