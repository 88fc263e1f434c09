import type { Item } from '#host/hud/types.ts'
import type { DockParts } from './bar.ts'
import type { DockKey } from './buttons.ts'

/** Places of the red lights that wait at the edge for a key that is scrolled out of view. */
const STEP = 20
/** From the middle of a key to its red light. */
const BESIDE = [40, -37]
/** Top of the bar's light above the bar. */
const GLOW_Y = -5
/** Middle of the keys, in the bar. */
const KEY_Y = 70

/** The light over the key that was chosen, and the red ones that tell of news. */
export class DockLights {
  readonly #parts: DockParts
  readonly #w: number

  constructor(parts: DockParts, w: number) {
    this.#parts = parts
    this.#w = w
    const glow = parts.hudHot.getAni(0)!
    glow.setSpring(0.1)
    glow.setMinPos([-30, GLOW_Y])
    glow.setMaxPos([w + 30, GLOW_Y])
  }

  /** Each red light belongs to the key of a tab. */
  bind(tabs: readonly (DockKey | undefined)[]) {
    this.#parts.hotPoints.forEach((point, i) => {
      const key = tabs[i + 1]
      if (!key) return
      key.hotPoint = point
      const link = point.getAni(0)!
      link.setSpring(0.5)
      link.setMinPos([STEP * (i + 1), KEY_Y + BESIDE[1]!])
      link.startAni(key, BESIDE)
    })
    this.placePoints()
  }

  /** The first time the light stands where it belongs. */
  follow(key: Item) {
    const { hudHot } = this.#parts
    hudHot.setDisplay(1)
    hudHot.getAni(0)!.startAni(key, [0, GLOW_Y - KEY_Y])
  }

  /** Lights that wait at the right edge stand side by side, without gaps for those that are out. */
  placePoints() {
    let right = this.#w
    const y = KEY_Y + BESIDE[1]!
    for (const point of [...this.#parts.hotPoints].reverse()) {
      if (!point.getDisplay()) continue
      right -= STEP
      point.getAni(0)!.setMaxPos([right, y])
    }
  }
}
