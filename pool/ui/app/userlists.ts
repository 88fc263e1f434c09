/*
 * Ends a scroll list with suggested players, and measures text with a hidden item. Enough cached
 * players are shown at once; otherwise a loading row waits on the hub until the server's answer
 * replaces it. Players are laid out in pairs, and a tap on one opens the user's screen in a
 * stacked frame.
 */
import type { Item, ItemDesc, ScrollBox } from '../../../host/hud/types.ts'
import type { AppEnv } from '../app_env.ts'
import type { ShownUser } from '../css/boxes.ts'
import { uiPadFrmStack } from '../uiPadFrmStack.ts'
import { dataOf, type Shown } from './neighbours.ts'

const BLACK = [0, 0, 0, 1]
const GREY = [0.5, 0.5, 0.5, 1]
/** Fewer known players than these are asked for anew. */
const ENOUGH = 10
const LINE = { type: 'image', spl: 'images/uixs.spl', image: 'img_line' } as const

/** Ends a list with players that one may want to know. Until they are there a row says so. */
export function addShownUsers(appEnv: AppEnv, box: ScrollBox) {
  const { cssLib } = appEnv
  const { txtSize } = cssLib
  const words = appEnv.cssLib.txt
  const title = cssLib.txtLarge([20, 10], '', words.uiAddBdy.推荐玩家, 'FW-40', 0, BLACK, 0, 0, 'b')
  box.addItem({ w: 'FW', h: 80 })
  box.addItem({ w: 'FW', h: txtSize.big + 20, children: [title] })

  const source = dataOf(appEnv).dataShowUsers
  // Without this data object the list ends after its title.
  if (!source) return
  if (source.curUsers.length >= ENOUGH) {
    box.addItems(rowsOf(appEnv, source.curUsers))
    return
  }
  const text = cssLib.txtMid([20, 0], 'Text', words.正在加载, 'FW-40', 0, GREY, 0, 0)
  // addItem returns an index, from which the row itself is fetched; the row is then the key for
  // adding and removing the listener.
  const row = box.itemAt(box.addItem({ w: 'FW', h: txtSize.mid + 10, children: [text] }))!
  source.addHubView('ShowUsers', row, (event: string, users: readonly Shown[]) => {
    // An error changes the text but leaves the listener, so a later answer still fills the list.
    if (event !== 'Users') {
      row.findItemById('Text')?.setText(words.error.网络错误)
      return
    }
    source.removeHubView('ShowUsers', row)
    box.removeItem(box.indexOf(row))
    box.addItems(rowsOf(appEnv, users))
  })
  // Asked after subscribing, so that an immediate answer is not missed.
  source.NTGetUsers(0)
}

/** Two players a row; an odd last one is left out. */
function rowsOf(appEnv: AppEnv, shown: readonly Shown[]): ItemDesc[] {
  const { users: directory } = dataOf(appEnv)
  const users = shown.map(one => directory!.getUserInfo(typeof one === 'string' ? one : one.userId))
  // Rounding down guarantees that both cells of a row have a player: with 7 users the last row
  // reads indexes 4 and 5, and index 6 is left out.
  return Array.from({ length: Math.floor(users.length / 2) }, (_, i) => ({
    w: 'FW',
    h: 100,
    ui_event: 1,
    children: [
      cell(appEnv, [10, 0], users[i * 2]!),
      cell(appEnv, ['FW/2+10', 0], users[i * 2 + 1]!),
      { type: 'icon', pos: ['FW/2-1', 8], w: 2, h: 'FH-8', obj: { type: 'box', color: [0, 0, 0, 0.1] } },
      ...(i ? [line(10), line('FW/2+10')] : []),
    ],
  }))
}
const line = (x: number | string): ItemDesc => ({ type: 'icon', pos: [x, 0], w: 'FW/2-20', h: 2, obj: LINE })

/**
 * The screen is loaded by name on each tap and receives the user that the box hands to the
 * callback.
 */
const cell = (appEnv: AppEnv, pos: readonly (number | string)[], user: ShownUser) =>
  appEnv.cssLib.boxShowUser(
    pos,
    user,
    userInfo => appEnv.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo }),
    appEnv,
  )

/** The size that a text takes. */
export function textSizeOf(appEnv: AppEnv, text: string, size: number, wrap: boolean, w: number) {
  const obj = { type: 'text', text, font_size: size, wrap } as const
  const item: Item = appEnv.pmtLayer.addHud({ type: 'icon', w, h: 60, display: 0, auto_size: 0, obj })
  // Must be read while the item still exists, before the removal below.
  const taken = { w: item.getTextW(), h: item.getTextH() }
  appEnv.pmtLayer.removeHudItem(item)
  return taken
}
