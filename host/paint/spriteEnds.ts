import type { Region } from '#art/formats.ts'
import type { Source } from '../hud/types.ts'
import { softwareContext } from './canvas2d.ts'
import type { Art, Pictures } from './pictures.ts'

export type Side = 'left' | 'right'
/** Colours of a picture along one of its sides, from the top down: red, green, blue and opacity, 0 to 1. */
export type End = readonly number[]

/** Colours in an `End`. */
const ROWS = 128

/** Reads the outermost pixels of sprites, once for each. */
export class SpriteEnds {
  readonly #pictures: Pictures
  readonly #ends = new WeakMap<Region, Record<Side, End>>()

  constructor(pictures: Pictures) {
    this.#pictures = pictures
  }

  /** Null for what is no sprite, or has not loaded. */
  readonly of = ({ sheet, sprite = '', frame }: Source, side: Side): End | null => {
    const art = sheet ? this.#pictures.sprite(sheet, sprite, frame) : null
    if (!art) return null
    let ends = this.#ends.get(art.cut)
    if (!ends) {
      ends = { left: columnOf(art, 0), right: columnOf(art, Math.round(art.w * art.scale) - 1) }
      this.#ends.set(art.cut, ends)
    }
    return ends[side]
  }
}

/** The pixels at `x` in the whole sprite, whose clear margin is not in the sheet. */
function columnOf({ page, cut, h, scale }: Art, x: number): End {
  const canvas = document.createElement('canvas')
  canvas.width = 1
  canvas.height = ROWS
  const g = softwareContext(canvas)
  const fit = ROWS / (h * scale)
  if (x >= cut.ox && x < cut.ox + cut.pw)
    g.drawImage(page.bitmap, cut.x + x - cut.ox, cut.y, 1, cut.ph, 0, cut.oy * fit, 1, cut.ph * fit)
  return Array.from(g.getImageData(0, 0, 1, ROWS).data, n => n / 255)
}
