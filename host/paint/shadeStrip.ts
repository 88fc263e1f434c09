import { BufferImageSource, Sprite, Texture } from 'pixi.js'
import type { HudPicture } from '../hud/types.ts'
import { edgeShade } from './edgeShade.ts'
import { PAGE_W } from './hud/page.ts'
import type { Veil } from './veil.ts'

/** Share of the page's shade in each column of the strip's texture, from the page's edge outwards. */
const SHARES = [1, 0.84, 0.5, 0.16, 0]
/** Greatest width of the strip, in page units. */
const W = 300

/** A strip beside one edge of the page, in which the page's shades fade into the colour of the surroundings. */
export class ShadeStrip extends Sprite {
  /** Colours along the page's edge, from the top down, then that of the surroundings. Each has four numbers. */
  #column = new Float32Array(4)
  /** Colours that the texture was made from. */
  #shown = new Float32Array(4)
  #pixels = new Uint8Array(0)

  constructor(readonly side: 'left' | 'right') {
    super()
  }

  /** `margin` is the width of the window beside the page. Returns the width of the strip. */
  resize(margin: number, pageH: number): number {
    const h = Math.round(pageH)
    const w = Math.min(margin, W)
    this.#column = new Float32Array(4 * (h + 1))
    this.#shown = new Float32Array(4 * (h + 1))
    this.#pixels = new Uint8Array(4 * h * SHARES.length)
    if (this.texture !== Texture.EMPTY) this.texture.destroy(true)
    this.texture = new Texture({
      source: new BufferImageSource({
        resource: this.#pixels,
        width: SHARES.length,
        height: h,
        alphaMode: 'premultiplied-alpha',
      }),
    })
    this.scale.set((this.side === 'left' ? -w : w) / SHARES.length, pageH / h)
    this.x = this.side === 'left' ? 0 : PAGE_W
    return w
  }

  /**
   * Brings the strip up to date, and returns whether it looks different now. Without a `hud`, all of it has the colour
   * of the surroundings.
   */
  update(hud: HudPicture | null, surroundings: Veil): boolean {
    const column = this.#column
    const end = column.length - 4
    column.set(surroundings, end)
    if (hud) edgeShade(hud, this.side, PAGE_W, column.subarray(0, end))
    else for (let i = 0; i < end; i += 4) column.set(surroundings, i)
    if (column.every((n, i) => n === this.#shown[i])) return false
    this.#shown.set(column)
    this.#paint(column, surroundings)
    this.texture.source.update()
    return true
  }
  #paint(column: Float32Array, surroundings: Veil) {
    let pixel = 0
    for (let row = 0; row < column.length - 4; row += 4)
      for (const share of SHARES)
        for (let i = 0; i < 4; i++) {
          const there = surroundings[i]!
          this.#pixels[pixel++] = Math.round(255 * (there + (column[row + i]! - there) * share))
        }
  }
}
