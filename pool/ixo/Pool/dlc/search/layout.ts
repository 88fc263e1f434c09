/*
 * Describes the screen that is shown while an opponent is sought, with the player's picture above
 * and the strip of other players below. The layout is computed once from the screen size. It
 * starts hidden, and when its fade ends in the hidden state it removes itself from its parent.
 */
import type { Animation, ItemDesc } from '#host/hud/types.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'
import { centredButton, MID, onTap } from '#pool/ui/css/layers.ts'
import { GMXS, ROUND_FONT, UIXS } from '#pool/ui/css/style.ts'
import { textLine } from '#pool/ui/lists/rowParts.ts'
import type { EntryCss } from '../../ui/entry/cssPoolEntry.ts'

/**
 * Smaller than FRAME, so that a rim of 7 stays visible on each side of the picture.
 */
export const PHOTO = 130
const FRAME = 144
export const RINGS = ['Ring1', 'Ring2', 'Ring3'] as const

const sprite = (image: string, w: number, h = w): ItemDesc => ({
  type: 'icon',
  w,
  h,
  ...MID,
  obj: { type: 'image', spl: UIXS, image },
})
const fade = { type: 'std', play_mode: 1 }

/** A framed picture "Pic" around the origin; the empty head shows until the picture has loaded. */
export const avatar = (css: Pick<EntryCss, 'boxUserR'>, user: ShownUser | null = null): ItemDesc[] => [
  sprite('img_biguser_e', 136),
  sprite('img_biguser', FRAME),
  css.boxUserR([0, 0], 'Pic', PHOTO, user, 1),
]

export function searchLayout(css: EntryCss, user: ShownUser | null, cancel: () => void): ItemDesc {
  const { scrW, scrH, uiBottomGap, txt } = css
  // Distance of both pictures from the 'VS' area. At a height of 1200, y is 500 and the pictures
  // stand at 250 and 750; at 900 they stand at 150 and 550. The opponent's place is also that of
  // the strip.
  const apart = scrH > 1000 ? 250 : 200
  const [x, y] = [scrW / 2, scrH / 2 - 100]
  const footY = scrH - uiBottomGap - 100
  const rings = RINGS.map(id => ({
    ...sprite('img_biguser', FRAME),
    id,
    alpha: 0.5,
    anis: [{ type: 'std' }],
  }))
  const square = { w: FRAME, h: FRAME, ...MID }
  return {
    id: 'Search',
    w: scrW,
    h: scrH,
    display: 0,
    anis: [{ ...fade, OnFadeDone: removeWhenGone }],
    children: [
      { type: 'icon', w: 'FW', h: 'FH', obj: { type: 'box', color: [0.03, 0.02, 0.015, 0.8] } },
      { id: 'Own', pos: [x, y - apart], ...square, children: [...rings, ...avatar(css, user)] },
      { ...sprite('img_bigvs', 104, 64), id: 'VS', pos: [x, y + 10] },
      { id: 'Strip', pos: [x, y + apart], w: scrW, h: 150, ...MID, clip: 1 },
      {
        id: 'Opponent',
        pos: [x, y + apart],
        ...square,
        display: 0,
        anis: [{ ...fade, fade_scale: 0.75 }],
        children: avatar(css),
      },
      textLine('Info', [30, y + apart + 130], scrW - 60, txt.正在寻找对手, {
        size: 40,
        font: ROUND_FONT,
        align: 1,
      }),
      {
        ...textLine('Count', [x - 100, footY], 200, '', { size: 92, font: ROUND_FONT, align: 1 }),
        anis: [fade],
      },
      {
        ...centredButton([scrW - 80, footY], 'BtnCancel', 100, 100),
        down_scale: 0.95,
        audio_down: 'audio/button2.wav',
        state_up: { type: 'image', spl: GMXS, image: 'btn_over_home' },
        anis: [fade],
        ...onTap(cancel),
      },
    ],
  }
}

/**
 * The handler runs after fading in as well, so only a fade that ends hidden may remove the item.
 * An item without a parent is left alone.
 */
function removeWhenGone(this: Animation, shown: 0 | 1) {
  const { owner } = this
  if (!shown) owner?.getFather()?.removeChild(owner)
}
