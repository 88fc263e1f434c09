import { BufferImageSource, Mesh, MeshGeometry, Texture } from 'pixi.js'
import type { HudPicture } from '../hud/types.ts'
import { type EdgeShades, edgeShade } from './edgeShade.ts'
import { PAGE_W } from './hud/page.ts'
import type { Side, SpriteEnds } from './spriteEnds.ts'

/** Share of a row's own shade in each column of the texture, from the page's edge outwards. */
const SHARES = [1, 0.84, 0.5, 0.16, 0]
/** Width in which the shades of single rows fade out, in page units. */
const FADE_W = 300
/** By rounding to whole pixels, the page may end this much above the canvas, in page units. */
const ROUNDING = 3

/** The shade of one side of the window: that of the page's edge, which fades into what covers the whole page. */
export class ShadeStrip extends Mesh {
  #shades: EdgeShades = { rows: new Float32Array(), page: new Float32Array(4) }
  #pixels = new Uint8Array(0)

  constructor(
    readonly side: Side,
    readonly ends: SpriteEnds,
  ) {
    super({ geometry: new MeshGeometry({}), texture: Texture.EMPTY })
  }

  /** `margin` is the width of the window beside the page. */
  resize(margin: number, pageH: number): void {
    const h = Math.floor(pageH) - ROUNDING
    this.#shades.rows = new Float32Array(4 * h)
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
    const [near, far] = this.side === 'left' ? [0, -margin] : [PAGE_W, PAGE_W + margin]
    // Beyond the texture, its last column and row go on.
    const u = margin / Math.min(margin, FADE_W)
    const v = pageH / h
    this.geometry.positions = new Float32Array([near, 0, far, 0, far, pageH, near, pageH])
    this.geometry.uvs = new Float32Array([0, 0, u, 0, u, v, 0, v])
    this.geometry.indices = new Uint32Array([0, 1, 2, 0, 2, 3])
  }

  /** Brings the strip up to date, and returns whether it looks different now. `dark`: how much darker the sides are. */
  update(hud: HudPicture, dark: number): boolean {
    const { rows, page } = this.#shades
    edgeShade(hud, this.side, PAGE_W, this.#shades, this.ends.of)
    for (let i = 0; i < 4; i++) page[i] = page[i] * (1 - dark) + (i < 3 ? 0 : dark)
    let changed = false
    let pixel = 0
    for (let row = 0; row < rows.length; row += 4)
      for (const share of SHARES)
        for (let i = 0; i < 4; i++) {
          const before = this.#pixels[pixel]
          this.#pixels[pixel] = Math.round(255 * (page[i] + (rows[row + i] - page[i]) * share))
          if (this.#pixels[pixel++] !== before) changed = true
        }
    if (changed) this.texture.source.update()
    return changed
  }
}
