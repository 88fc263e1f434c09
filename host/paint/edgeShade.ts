import type { Color, DrawablePicture, HudPicture, ItemPicture, Source } from '../hud/types.ts'
import type { End, Side } from './spriteEnds.ts'

/** Part of the page's height, in page units. */
type Range = readonly [top: number, bottom: number]
type EndOf = (source: Source, side: Side) => End | null

/** What a drawable lays over the table at one of its sides. */
interface Shade {
  end: End
  /** Multiplies the colours of `end`. */
  tint: Color
  opacity: number
}
/** Names of the textures by which the interface shows the table once more, in front of what covered it. */
const TABLE = /^(snap:\/\/dock_video|\w+View:\/\/PoolCam)$/
const BLACK: Color = [0, 0, 0]
const PLAIN: End = [1, 1, 1, 1]
/** Opacity up to which the side of a sprite is only a rim or a glow, which ends with the page. */
const RIM = 0.4
/** Share of the page's height from which a drawable counts as covering it. */
const MOST = 0.85

/** The shades along one side of the page. Four numbers each: red, green and blue, premultiplied, and opacity. */
export interface EdgeShades {
  /** For each page unit, from the top down. */
  rows: Float32Array
  /** Of what covers the whole page. */
  page: Float32Array
}

/** Place of the colour at the share `t` of the height. */
const placeIn = (end: End, t: number) => 4 * Math.min(Math.floor((t * end.length) / 4), end.length / 4 - 1)

/** Null for what ends with the page, as pictures do. */
function shadeOf(drawable: DrawablePicture, side: Side, coversPage: boolean, endOf: EndOf): Shade | null {
  const { tint } = drawable
  if (drawable.kind === 'box') return drawable.radius > 0 ? null : { end: PLAIN, tint, opacity: 1 }
  if (!('source' in drawable)) return null
  const { url } = drawable.source
  // The tint can darken the table.
  if (url && TABLE.test(url)) return { end: PLAIN, tint: BLACK, opacity: 1 - tint[0] }
  if ('mask' in drawable && drawable.mask) return null
  if (url) return coversPage && !url.startsWith('snap://') ? { end: PLAIN, tint: BLACK, opacity: 1 } : null
  const end = endOf(drawable.source, side)
  return end && end[placeIn(end, 0.5) + 3] > RIM ? { end, tint, opacity: 1 } : null
}

/** Finds the colours of all shades along one side of the page, so that they can go on beside it. */
export function edgeShade(hud: HudPicture, side: Side, pageW: number, shades: EdgeShades, endOf: EndOf) {
  const { rows, page } = shades
  const pageH = rows.length / 4
  rows.fill(0)
  page.fill(0)

  /** Lays the shade over the colour at `place`. `t`: from which share of its height its own colour is taken. */
  const lay = (colours: Float32Array, place: number, shade: Shade, share: number, t: number) => {
    const { end, tint, opacity } = shade
    const from = placeIn(end, t)
    const cover = Math.min(share * end[from + 3], 1)
    for (let i = 0; i < 4; i++) {
      const n = i < 3 ? tint[i] * end[from + i] * opacity : opacity
      colours[place + i] += (n - colours[place + i]) * cover
    }
  }
  const add = (drawable: DrawablePicture, item: ItemPicture, [first, last]: Range) => {
    const [a, , , d, x, y] = item.matrix
    const { rect, tint } = drawable
    const left = x + a * rect.x
    const right = left + a * rect.w
    const touches = { left: left <= 1 && right > 1, right: right >= pageW - 1 && left < pageW - 1 }
    if (!touches[side]) return
    // In a mirrored item the top lies below.
    const top = y + d * rect.y
    const h = d * rect.h
    const from = Math.round(Math.max(Math.min(top, top + h), first, 0))
    const to = Math.round(Math.min(Math.max(top, top + h), last))
    const coversPage = touches.left && touches.right && to - from >= MOST * pageH
    const shade = shadeOf(drawable, side, coversPage, endOf)
    if (!shade) return
    const share = item.alpha * (tint[3] ?? 1)
    // The middle of a sliced sprite is stretched over nearly all of its height.
    for (let row = from; row < to; row++)
      lay(rows, 4 * row, shade, share, drawable.kind === 'slices' ? 0.5 : (row + 0.5 - top) / h)
    if (coversPage) lay(page, 0, shade, share, 0.5)
  }
  const visit = (item: ItemPicture, range: Range) => {
    if (item.blend || item.alpha <= 0) return
    const [, , , d, , y] = item.matrix
    const inside: Range = item.clip ? [Math.max(range[0], y), Math.min(range[1], y + d * item.h)] : range
    for (const drawable of item.drawables) add(drawable, item, inside)
    for (const child of item.children) visit(child, inside)
  }
  for (const layer of hud.layers) if (layer.shown) for (const item of layer.items) visit(item, [0, pageH])
}
