/*
 * Defines the match rooms, decides whether a number of chips admits a player, and draws the card
 * of a room. `admission` gives one of three states, and `showAdmission` turns that state into the
 * colour of the stake on a card built by `boxPVPRoom`. The two share the id Stake.
 */
import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'
import { centredButton, MID, smart } from '#pool/ui/css/layers.ts'
import { EASE, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import { textLine } from '#pool/ui/lists/rowParts.ts'

export interface Room {
  /** The room's name on the match server. */
  name: string
  /** The stake, in chips. */
  chip: number
  maxChip?: number
}
/**
 * The position gives the item id and the pictures, so the fourth room is Room4 although its server
 * name ends in 5. The stakes must differ, because the room of a live match is found by its stake.
 */
export const ROOMS: readonly Room[] = [
  { name: 'Pool-8Ball-1', chip: 100, maxChip: 2000 },
  { name: 'Pool-8Ball-2', chip: 500 },
  { name: 'Pool-8Ball-3', chip: 2000 },
  { name: 'Pool-8Ball-5', chip: 10_000 },
]
/**
 * Chips that the server gives to a player who has too few, some times a day. So a room whose stake is no higher can always
 * be asked for.
 */
const SUPPORT = 100

type Admission = 'open' | 'tooFew' | 'tooMany'
/**
 * Both limits are inclusive: 500 chips open the second room, and 2000 still open the first, while
 * 2001 are too many. With 50 chips the first room is open all the same, as its stake is no higher
 * than SUPPORT; with 300 the second is `tooFew`.
 */
export function admission({ chip, maxChip = Number.POSITIVE_INFINITY }: Room, chips: number): Admission {
  if (chip > chips) return chip > SUPPORT ? 'tooFew' : 'open'
  return chips > maxChip ? 'tooMany' : 'open'
}

export const CARD_RATIO = 1.2
const PICTURE_W = 400
const CORNER = 40
const RIM = 3
const STAKE_COLORS: Record<Admission, Color> = {
  open: WHITE,
  tooFew: [1, 0.3, 0.26, 1],
  tooMany: [1, 0.6, 0.2, 1],
}

/** A room's picture, emblem and stake, centred on `pos`. `number` counts from 1. */
export function boxPVPRoom(
  pos: Place,
  w: number,
  number: number,
  stake: number,
  onTap: () => void,
): ItemDesc {
  const h = w * CARD_RATIO
  const share = Math.min(1, w / PICTURE_W)
  // A card narrower than 400 shows the middle strip of the picture instead of squeezing it: at a
  // width of 280 the share is 0.7 and the strip starts at 0.15.
  const middle = [(1 - share) / 2, 0, share, 1]
  const barY = h / 2 - 72
  const picture = smart(
    { type: 'box', coner: CORNER, color: [0.78, 0.62, 0.36, 1] },
    {
      type: 'mskimg',
      id: 'Picture',
      tex_url: `images/stages/img_pvproom${number}.png`,
      tex_u: middle[0],
      tex_uw: share,
      msk_spl: UIXS,
      msk_image: 'box_stagetop1',
      msk3x3: [64, 64, 64, 64],
      smtx: RIM,
      smty: RIM,
      smtw: w - 2 * RIM,
      smth: h - 2 * RIM,
    },
  )
  const part = (x: number, y: number, size: Pick<ItemDesc, 'w' | 'h' | 'obj' | 'alpha'>): ItemDesc => ({
    type: 'icon',
    pos: [x, y],
    ...MID,
    ...size,
  })
  return {
    ...centredButton(pos, `Room${number}`, w, h),
    audio_up: 'audio/button4.wav',
    state_up: picture,
    children: [
      part(0, -h * 0.14, {
        w: 160,
        h: 160,
        alpha: 0.85,
        obj: { type: 'image', tex_url: `images/stages/icn_pvp${number}.png` },
      }),
      part(0, barY, { w: 260, h: 96, obj: { type: 'box', coner: 48, color: [0.05, 0.035, 0.025, 1] } }),
      part(-80, barY - 4, { w: 64, h: 64, obj: { type: 'image', spl: UIXS, image: `img_pvpchip${number}` } }),
      textLine('Stake', [-44, barY], 150, grouped(stake), {
        size: 42,
        font: ROUND_FONT,
        align: 1,
        shrink: true,
      }),
    ],
    OnClick(this: Item, msg: number) {
      // Message 0 widens the strip to the whole picture and any other message brings it back. From
      // a width of 400 on, both are the same.
      this.requireObj('Picture').startUVWHAni(msg === 0 ? [0, 0, 1, 1] : middle, 10, EASE.out)
      if (msg === 1) onTap()
    },
  }
}

export function showAdmission(card: Item, state: Admission) {
  card.requireItem('Stake').requireObj().setColor(STAKE_COLORS[state])
}
