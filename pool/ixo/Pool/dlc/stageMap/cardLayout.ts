/*
 * Turns a stage into the item descriptions that draw its card, in the small size or the hot one.
 * `cardFace` picks the measures from `SIZES` and stacks edge, picture, portrait, frame, title and
 * stars about the card's centre. Nothing is cached: the descriptions hold the stage's lock and
 * stars as they are at the call, so a change shows only after the card is filled again. Famous
 * matches take wider cards, names in place of a number, and crowns in place of stars.
 */
import type { Color, ItemDesc, TextFields } from '#host/hud/types.ts'
import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import { MID, slices } from '#pool/ui/css/layers.ts'
import { ROUND_FONT, UIXS } from '#pool/ui/css/style.ts'
import { cardPicture } from './pictures.ts'

const CORNERS = [64, 64, 64, 64]
/** A famous match's card is this much wider. */
const VERSUS_EXTRA = 100
/** The part of a 410 by 333 picture that an ordinary card shows: u, v, width, height. */
const WINDOW = [51 / 410, 50 / 333, 308 / 410, 233 / 333]
const WHOLE = [0, 0, 1, 1]

const GOLD: Color = [0.97, 0.8, 0.5, 1]
const GREY: Color = [0.5, 0.5, 0.5, 0.5]
/** Between the picture and its frame. */
const EDGE = { type: 'box', coner: 40, color: [0.08, 0.055, 0.04, 1] } as const

/** Measures of a card at rest, and of the chosen one. Number and stars stand beside what the card shows. */
const SIZES = {
  small: {
    frame: { image: 'box_stagetop2', w: 290, h: 241 },
    picture: { w: 246, h: 185 },
    number: { size: 64, x: -62, y: -16, w: 100 },
    stars: { images: ['img_stagestar_line_m', 'img_stagestar_m'], w: 36, h: 34, x: -62, y: 56, step: 36 },
    crowns: { images: ['img_crown_02', 'img_crown_01'], w: 58, h: 55, x: 40, y: 52, step: 70 },
    names: { size: 28, vsSize: 24, left: -50, w: 188, y: -32 },
    portrait: 52,
  },
  hot: {
    frame: { image: 'box_stagetop2_b', w: 351, h: 292 },
    picture: { w: 307, h: 233 },
    number: { size: 80, x: -78, y: -56, w: 116 },
    stars: { images: ['img_stagestar_line', 'img_stagestar'], w: 48, h: 45, x: -78, y: 28, step: 44 },
    crowns: { images: ['img_crown_02', 'img_crown_01'], w: 66, h: 62, x: 50, y: 38, step: 82 },
    names: { size: 34, vsSize: 26, left: -60, w: 220, y: -52 },
    portrait: 66,
  },
}
/**
 * Taken from `small`; `hot` must keep the same shape, since `cardFace` passes either one on.
 */
type Sizes = (typeof SIZES)['small']

/**
 * 288 for an ordinary stage, 388 for a famous match. The strip lays its cards out by this width,
 * even while the larger hot card is shown.
 */
export const cardWidth = ({ def }: dataSubGame) => 288 + (def.isClassic ? VERSUS_EXTRA : 0)

const sprite = (image: string, x: number, y: number, w: number, h: number): ItemDesc => ({
  type: 'icon',
  pos: [x, y],
  w,
  h,
  ...MID,
  obj: { type: 'image', spl: UIXS, image },
})
const line = (
  x: number,
  y: number,
  w: number,
  size: number,
  text: TextFields & { color: Color },
): ItemDesc => ({
  type: 'icon',
  pos: [x, y],
  w,
  h: size,
  ...MID,
  obj: {
    type: 'text',
    font: ROUND_FONT,
    font_size: size,
    style: 'b',
    align_h: 1,
    align_v: 1,
    fit_scale: 1,
    ...text,
  },
})

/**
 * An ordinary stage shows its index plus one, because `stageIdx` counts from 0. A famous match
 * gives three lines around `y`: in the small size, with y -32 and size 28, they stand at -60, -32
 * and -4. `align_h` takes the line's index, so the first name keeps left, VS the middle and the
 * second name right.
 */
function title({ def, stageIdx, locked }: dataSubGame, { number, names }: Sizes): ItemDesc[] {
  if (!def.isClassic) {
    const { x, y, w, size } = number
    return [line(x, y, w, size, { text: stageIdx + 1, color: [1, 1, 1, locked ? 0.4 : 0.92] })]
  }
  const { size, vsSize, left, w, y } = names
  const color = locked ? GREY : GOLD
  return [def.player1, 'VS', def.player2].map((text, i) =>
    line(left + w / 2, y + (i - 1) * size, w, i === 1 ? vsSize : size, { text, color, align_h: i }),
  )
}

function stars({ def, locked, winStar }: dataSubGame, sizes: Sizes): ItemDesc[] {
  const { images, w, h, x, y, step } = def.isClassic ? sizes.crowns : sizes.stars
  // The lock is tested before `isEndless`, so a locked endless stage still shows it. On a famous
  // match it stands in the middle of the card.
  if (locked) return [{ ...sprite('img40_lock', def.isClassic ? 0 : x, y, 58, 55), alpha: 0.6 }]
  if (def.isEndless) return []
  // Each entry of `winStar` is an index into `images`: 0 takes the first sprite, 1 the second. The
  // second entry stands at `x`: small stars lie at -98, -62 and -26.
  return winStar.map((won, i) => sprite(images[won], x + (i - 1) * step, y, w, h))
}

function portrait({ def, locked }: dataSubGame, { picture: { h }, portrait: x }: Sizes): ItemDesc[] {
  if (!def.portrait) return []
  const look = locked
    ? { shader: 'shader://ImageGray', color: [0.5, 0.5, 0.5, 1] as const }
    : { shader: 'shader://Image' }
  const tex_url = `ixo/Pool/images/Story/${def.portrait}_512.png`
  // A square as high as the card's picture, moved right of the centre by the `portrait` measure.
  return [{ type: 'icon', pos: [x, 0], w: h, h, ...MID, obj: { type: 'image', tex_url, ...look } }]
}

/** Everything on a card, about its centre, as the stage stands now. */
export function cardFace(stage: dataSubGame, size: keyof typeof SIZES): ItemDesc[] {
  const sizes = SIZES[size]
  const { frame, picture } = sizes
  const extra = stage.def.isClassic ? VERSUS_EXTRA : 0
  // An ordinary card cuts 308 by 233 out of the picture, close to the 307 by 233 of the hot size.
  // The wider famous card takes the whole texture.
  const [tex_u, tex_v, tex_uw, tex_vh] = extra ? WHOLE : WINDOW
  const light = stage.locked ? 0.5 : 0.66
  // Listed from back to front. The small edge is 262 by 209, so it shows 8 at the sides and 12
  // above and below the 246 by 185 picture, and the 290 by 241 frame covers its rim.
  return [
    { type: 'icon', w: frame.w + extra - 28, h: frame.h - 32, ...MID, obj: EDGE },
    {
      type: 'icon',
      id: 'Picture',
      w: picture.w + extra,
      h: picture.h,
      ...MID,
      obj: {
        type: 'mskimg',
        tex_url: cardPicture(stage),
        tex_u,
        tex_v,
        tex_uw,
        tex_vh,
        msk_spl: UIXS,
        msk_image: 'box_stagetop1',
        msk3x3: CORNERS,
        shader: stage.locked ? 'shader://ImageMskG' : 'shader://ImageMsk',
        color: [light, light, light, 1],
      },
    },
    ...portrait(stage, sizes),
    { type: 'icon', w: frame.w + extra, h: frame.h, ...MID, obj: slices(UIXS, frame.image, CORNERS) },
    ...title(stage, sizes),
    ...stars(stage, sizes),
  ]
}

/** Bookmark on the chosen card: the stage goes on from a saved position. */
export const savedMark = (stage: dataSubGame): ItemDesc => ({
  ...sprite('img_stagesaved', 44 - cardWidth(stage) / 2, -88, 64, 64),
  id: 'HudSaved',
  display: 0,
})
