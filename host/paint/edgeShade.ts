import type { Color, DrawablePicture, HudPicture, ItemPicture } from '../hud/types.ts'
import { TABLE } from './veil.ts'

type Side = 'left' | 'right'
/** Part of the page's height, in page units. */
type Range = readonly [top: number, bottom: number]

/** A sprite that darkens the table, as behind a row of buttons. */
interface DarkSprite {
  /** Opacity at the left and right end of the sprite. */
  left: number
  right: number
  /** True when the sprite fades out towards its lower end. */
  fades?: true
  /** Colour of the sprite. Without it, the sprite is white and takes the colour of the tint. */
  color?: Color
}
/** Colour of dark glass panels. */
const GLASS: Color = [0.1, 0.067, 0.05]
/** Sprites that are shades, by name. Their values are those of the pictures. */
const SPRITES: Readonly<Partial<Record<string, DarkSprite>>> = {
  inner3x3: { left: 0.78, right: 0.78 },
  img_sidemask_l: { left: 1, right: 0 },
  img_sidemask_r: { left: 0, right: 1 },
  img_sidemask_t: { left: 1, right: 1, fades: true },
  img_groupbar: { left: 0.9, right: 0, color: GLASS },
  box_chat_bg: { left: 0.96, right: 0.96, color: GLASS },
  box_chatbox: { left: 0.96, right: 0.96, color: GLASS },
}
const BLACK: Color = [0, 0, 0]

/** Colour and opacity of a drawable at an edge of the page. Null if it is no shade. */
function shadeOf(drawable: DrawablePicture, side: Side) {
  const { tint } = drawable
  const share = tint[3] ?? 1
  if (drawable.kind === 'box') return drawable.radius > 0 ? null : { color: tint, share, opacity: 1 }
  if (!('source' in drawable)) return null
  const sprite = SPRITES[drawable.source.sprite ?? '']
  if (sprite) return { ...sprite, color: sprite.color ?? tint, share: share * sprite[side], opacity: 1 }
  // A picture of the table, which hides the shades behind it. Its tint can darken it.
  return TABLE.test(drawable.source.url ?? '') ? { color: BLACK, share, opacity: 1 - (tint[0] ?? 1) } : null
}

/**
 * Finds the colour of all shades along one edge of the page, so that they can go on beside it. Writes red, green and
 * blue, premultiplied, and opacity to `column`, for each page unit from the top down.
 */
export function edgeShade(hud: HudPicture, side: Side, pageW: number, column: Float32Array): void {
  const pageH = column.length / 4
  column.fill(0)

  const lay = (drawable: DrawablePicture, item: ItemPicture, [first, last]: Range) => {
    const [a, , , d, x, y] = item.matrix
    const { rect } = drawable
    const left = x + a * rect.x
    const right = left + a * rect.w
    if (side === 'left' ? left > 1 || right <= 1 : right < pageW - 1 || left >= pageW - 1) return
    const shade = shadeOf(drawable, side)
    if (!shade) return
    const start = y + d * rect.y
    const end = start + d * rect.h
    const from = Math.round(Math.max(Math.min(start, end), first, 0))
    const to = Math.round(Math.min(Math.max(start, end), last))
    for (let row = from; row < to; row++) {
      const t = (row + 0.5 - start) / (end - start)
      const share = item.alpha * shade.share * ('fades' in shade ? 1 - t * t * (3 - 2 * t) : 1)
      for (let i = 0; i < 4; i++) {
        const n = i < 3 ? (shade.color[i] ?? 0) * shade.opacity : shade.opacity
        column[4 * row + i] += (n - column[4 * row + i]) * Math.min(share, 1)
      }
    }
  }
  const visit = (item: ItemPicture, range: Range) => {
    if (item.blend || item.alpha <= 0) return
    const [, , , d, , y] = item.matrix
    const inside: Range = item.clip ? [Math.max(range[0], y), Math.min(range[1], y + d * item.h)] : range
    for (const drawable of item.drawables) lay(drawable, item, inside)
    for (const child of item.children) visit(child, inside)
  }
  for (const layer of hud.layers) if (layer.shown) for (const item of layer.items) visit(item, [0, pageH])
}
