import type { Color, Item } from '#host/hud/types.ts'
import { PZUI, WHITE } from '#pool/ui/css/style.ts'
import type { MasterOffer } from './masterUse.ts'

const GREEN = [0, 0.9, 0, 1]
const RED = [1, 0, 0, 1]
const GEM = { obj: { type: 'image', spl: PZUI, image: 'img_gem' }, ow: 32, oh: 32 } as const

/** Fills the badge on the button of the master view, with the uses that are left or the price in gems. */
export function showMasterPrice(
  badge: Item,
  { count, gems }: MasterOffer,
  canPay: boolean,
  usesColor: Color = GREEN,
) {
  badge.setDisplay(count !== undefined)
  if (count === undefined) return
  const color = gems ? (canPay ? WHITE : RED) : usesColor
  badge.requireItem('GemTxt').setTextEx([...(gems ? [GEM] : []), { t: String(count), color }])
}
