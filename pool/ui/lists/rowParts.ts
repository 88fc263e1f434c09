import type { Color, Item, ItemDesc, Size } from '#host/hud/types.ts'
import type { CssLib } from '../css/app_css.ts'
import type { ShownUser } from '../css/boxes.ts'
import { type Layer, MID, onTap, smart } from '../css/layers.ts'
import { IXOUI, ROUND_FONT, SAND, UIXS, WHITE } from '../css/style.ts'
import type { Place } from '../css/texts.ts'

export interface TextStyle {
  size: number
  color?: Color
  font?: string
  /** Alignment: 0 left, 1 centre, 2 right. */
  align?: 0 | 1 | 2
  /** With true, the text shrinks to fit instead of ending in dots. */
  shrink?: boolean
}
/** Style of a row's first line. `NOTE` is for the second line, and `ASIDE` for the time at the right. */
export const NAME: TextStyle = { size: 40, font: ROUND_FONT }
export const NOTE: TextStyle = { size: 28, color: SAND }
export const ASIDE: TextStyle = { size: 24, color: SAND, align: 2 }
/** Left edge of the texts of a row with a picture. */
export const TEXT_X = 172

/** One line that stays inside its width. `pos` is the middle of its left edge. */
export const textLine = (id: string, pos: Place, w: Size, text: string, style: TextStyle): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h: Math.round(style.size * 1.4),
  anchor_v: 1,
  auto_size: 0,
  obj: { ...textOf(text, style), align_v: 1 },
})
/** A text that wraps. `pos` is its top left corner. */
export const textBlock = (
  id: string,
  pos: Place,
  w: Size,
  h: Size,
  text: string,
  style: TextStyle,
  align_v = 0,
): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h,
  auto_size: 0,
  obj: { ...textOf(text, style), wrap: 1, l_space: 8, align_v },
})
const textOf = (text: string, { size, color = WHITE, font, align = 0, shrink = false }: TextStyle) =>
  ({
    type: 'text',
    text,
    color,
    font,
    font_size: size,
    align_h: align,
    dotcut: !shrink,
    fit_scale: shrink ? 1 : 0,
  }) as const

/** A row on the scene: a dark fade from the left and a brass hairline below. With `tap` it is a button. */
export function sceneRow(h: number, children: readonly ItemDesc[], tap?: () => void): ItemDesc {
  const fade: Layer = { type: 'image', spl: UIXS, image: 'img_groupbar', color: [1, 1, 1, 0.6] }
  if (!tap) return { type: 'icon', w: 'FW', h, obj: fade, children }
  return {
    type: 'key',
    w: 'FW',
    h,
    audio_down: 'audio/button2.wav',
    state_up: fade,
    state_down: smart(fade, { type: 'box', color: [1, 0.95, 0.8, 0.12] }),
    children,
    ...onTap(tap),
  }
}

/**
 * A player's round picture in a brass ring, centred on `pos`, over a placeholder. It follows the user's record; the
 * item "Pic" in it is the `UserBox` that takes marks. It takes no touches.
 */
export function portrait(css: CssLib, pos: Place, size: number, user: ShownUser | null): ItemDesc {
  const ringed = Math.round(size * 1.09)
  const sprite = (spl: string, image: string, s: number): ItemDesc => ({
    type: 'icon',
    w: s,
    h: s,
    ...MID,
    obj: { type: 'image', spl, image },
  })
  return {
    pos,
    w: size,
    h: size,
    ...MID,
    children: [
      sprite(UIXS, 'img_biguser_e', size),
      sprite(UIXS, 'img_biguser', ringed),
      {
        css: css.boxUserR([0, 0], 'Pic', size, user, 1),
        ui_event: 0,
        OnFree(this: Item) {
          user?.removeHubView?.('Item', this)
        },
      },
    ],
  }
}

/** The sign of a gender on its coloured disc, centred on `pos`; hidden while the gender is unknown. */
export const genderSign = (pos: Place, size: number, gender = ''): ItemDesc => ({
  type: 'icon',
  id: 'HudGender',
  pos,
  w: size,
  h: size,
  ...MID,
  display: gender !== '',
  obj: { type: 'image', spl: IXOUI, image: gender === 'F' ? 'icon_40_gender_f' : 'icon_40_gender_m' },
})
