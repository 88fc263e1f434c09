import type { DrawableDesc, Item, ItemDesc } from '#host/hud/types.ts'
import type { UserBox } from '#pool/ui/css/boxes.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { WidgetCss } from './widgets/library.ts'
import { handle, part, square } from './widgets/parts.ts'

/** Right end of the name plate while it is hidden behind the picture, and its smallest width. */
const TUCKED_END = 120
const MIN_W = 240

const slide = (id: string, x: number, ticks: number) => ({
  type: 'std',
  id,
  tgt_pos: [x, 0],
  ani_time: ticks,
})

/** The name plate, which slides out from behind the player's picture. It belongs into a clipping box. */
export const userSlot = (css: WidgetCss, obj?: DrawableDesc): ItemDesc =>
  part('UserSlot', [-200, 0], 320, 100, obj, {
    anis: [slide('AdShow', -20, 20), slide('AdHide', -200, 10)],
    children: [css.txtBig([120, 50], 'UserName', '', 200, 0, 1, WHITE, 0, 1)],
  })

interface ChipLook {
  obj?: DrawableDesc
  hiddenX: number
  chip: DrawableDesc
  gem: DrawableDesc
  divider: ItemDesc
}
/** The plate with chips and gems, which slides out from behind the gift button. */
export function chipSlot(css: WidgetCss, { obj, hiddenX, chip, gem, divider }: ChipLook): ItemDesc {
  const row = (y: number, id: string, icon: DrawableDesc) => [
    square('', [30, y], 32, icon),
    { css: css.txtMid([48, y], id, '', 110, 2, WHITE, 1, 0), fit_scale: 1 },
  ]
  return part('ChipSlot', [hiddenX, 0], 230, 100, obj, {
    anis: [slide('AdShow', 5, 20), slide('AdHide', hiddenX, 20)],
    children: [...row(29, 'TxtChip', chip), divider, ...row(71, 'TxtGem', gem)],
  })
}

/** The two plates in the top bar of an entry screen, with the player's name, and with his chips and gems. */
export class Plates {
  constructor(readonly box: Item) {}

  #play(slot: Item, shown: boolean) {
    handle(slot, shown ? 'AdHide' : 'AdShow').stop()
    handle(slot, shown ? 'AdShow' : 'AdHide').startPlay()
  }
  slide(shown: boolean) {
    for (const id of ['UserSlot', 'ChipSlot']) this.#play(this.box.requireItem(id), shown)
  }
  setCounts({ chip, gem }: { chip: number; gem: number }) {
    this.box.requireItem('TxtChip').setText(chip)
    this.box.requireItem('TxtGem').setText(gem)
  }
  setUser(user: UserBox['user']) {
    this.box.requireItem<UserBox>('UserPic').setUser(user)
    this.box.requireItem('UserName').setText(user?.userName)
  }

  /** Fits the width of the name plate to the player's name, and returns it. */
  fitName(maxW: number, shown: boolean): number {
    const [slot, name] = [this.box.requireItem('UserSlot'), this.box.requireItem('UserName')]
    name.setDotCut(0)
    const needed = name.getTextW() + 150
    const w = Math.min(maxW, Math.max(MIN_W, needed))
    name.setW(needed > maxW ? w - 160 : w - 120)
    name.setDotCut(needed > maxW)
    slot.setW(w)
    handle(slot, 'AdHide').setAniTgtPos([TUCKED_END - w, 0])
    if (!shown) this.#play(slot, false)
    return w
  }
}
