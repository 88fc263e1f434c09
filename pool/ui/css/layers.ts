import type { Color, Drawable, DrawableDesc, Size } from '#host/hud/types.ts'
import { type FontSize, type Style, UIXS } from './style.ts'
import type { Place } from './texts.ts'

/** One layer of a drawable that has several; `smtx` to `smth` are its place in the item. */
export type Layer = DrawableDesc & { smtx?: Size; smty?: Size; smtw?: Size; smth?: Size }
export const smart = (...layers: Layer[]): DrawableDesc => ({ type: 'smart', layers })
export const slices = (spl: string, image: string, size3x3: readonly number[], more: object = {}): Layer => ({
  type: '3x3',
  spl,
  image,
  size3x3,
  ...more,
})
/** A sprite in the middle of its item. */
export const picture = (spl: string, image: string, size: number, more: object = {}): Layer => ({
  type: 'image',
  spl,
  image,
  smtx: `(FW-${size})/2`,
  smty: `(FH-${size})/2`,
  smtw: size,
  smth: size,
  ...more,
})
/** A centred text that shrinks until it fits. */
export const label = (
  { txtFont, txtSize }: Pick<Style, 'txtFont' | 'txtSize'>,
  size: FontSize,
  text: string,
  color: Color | undefined,
  more: object = {},
): Layer => ({
  type: 'text',
  text,
  color,
  font: txtFont[size],
  font_size: txtSize[size],
  align_h: 1,
  align_v: 1,
  fit_scale: 1,
  ...more,
})

/**
 * Lies over an end of a row that goes on beyond the page, and shows what is behind the row, so that the row fades out.
 * `behind` is a picture of that, as wide as the page; `w`, `h` and `top` are shares of it.
 */
export const rowEnd = (isLeft: boolean, behind: string, w: number, h: number, top = 0): DrawableDesc => ({
  type: 'mskimg',
  tex_url: behind,
  tex_u: isLeft ? 0 : 1 - w,
  tex_uw: w,
  tex_v: 1 - top,
  tex_vh: -h,
  msk_spl: UIXS,
  msk_image: isLeft ? 'img_sidemask_l' : 'img_sidemask_r',
})

/** The `OnLoad` of a picture that shows its middle square, whatever its shape. */
export function showSquare(this: Drawable, ok: 0 | 1) {
  const side = Math.min(this.getTexW(), this.getTexH())
  if (!ok || !side) return
  const w = side / this.getTexW()
  const h = side / this.getTexH()
  this.setTexUVWH((1 - w) / 2, (1 - h) / 2, w, h)
}

/** Fields that put the middle of an item on its `pos`. */
export const MID = { anchor_h: 1, anchor_v: 1 } as const
/** A button with its middle on `pos`. */
export const centredButton = (pos: Place, id: string, w: Size, h: Size) =>
  ({ type: 'key', id, pos, w, h, ...MID }) as const
/** Fields that run `act` after a completed tap. */
export const onTap = (act: () => unknown) => ({
  OnClick(msg: number) {
    if (msg === 1) act()
  },
})
