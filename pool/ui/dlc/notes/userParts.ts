import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { MID, onTap } from '../../css/layers.ts'
import type { Place } from '../../css/texts.ts'
import { portrait, type TextStyle, textBlock } from '../../lists/rowParts.ts'

/** A player's picture, centred on `pos`, that opens his card. */
export const userButton = (appEnv: AppEnv, pos: Place, size: number, user: dataUserInfo): ItemDesc => ({
  type: 'key',
  id: 'BtnUser',
  pos,
  w: size,
  h: size,
  ...MID,
  down_scale: 0.95,
  children: [portrait(appEnv.cssLib, [0, 0], size, user)],
  ...onTap(() => appEnv.showUserCard(user)),
})

/** Hooks of an item that shows these users. `show` runs at once, and whenever one of their records changes. */
export const following = (users: readonly dataUserInfo[], show: (item: Item) => void) => ({
  OnCreate(this: Item) {
    show(this)
    for (const user of users) user.addHubView('Item', this, () => show(this))
  },
  OnFree(this: Item) {
    for (const user of users) user.removeHubView('Item', this)
  },
})

export const blockHeight = (...block: Parameters<typeof blockSize>) => blockSize(...block).h

/** The size that a `textBlock` of at most this width needs. */
export function blockSize({ pmtLayer }: AppEnv, text: string, w: number, style: TextStyle) {
  const item: Item = pmtLayer.addHud({ ...textBlock('', [0, 0], w, 100_000, text, style), display: 0 })
  const size = { w: Math.min(w, Math.ceil(item.getTextW())), h: Math.ceil(item.getTextH()) + 2 }
  pmtLayer.removeHudItem(item)
  return size
}
