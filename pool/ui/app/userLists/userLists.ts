/*
 * Fills scroll lists with people: suggested players and friends from the social channel. Both
 * lists start with a spacer and a title, then add rows at once if the data is cached. Otherwise a
 * status row is appended, which also serves as the key of a hub listener; when data arrives, the
 * listener is removed and the row gives way to the real ones. A separate helper measures text
 * through a hidden item.
 */
import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { ChannelProfile } from '#pool/data/session/dataChannel.ts'
import type { dataShowUsers } from '#pool/data/users/dataShowUsers.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import { SAND, UIXS, WHITE } from '../../css/style.ts'
import { appendRow } from '../../lists/lazyList.ts'
import type { AppEnv } from '../app_env.ts'

const LIGHT_GREY = [0.8, 0.8, 0.8, 1]
const GREY = [0.6, 0.6, 0.6, 1]
/** With fewer cached players than this, the server is asked again. */
const MIN_CACHED = 10
const LINE = { type: 'image', spl: UIXS, image: 'img_line' } as const

/** Appends suggested players to a list, with a "loading" row until they have arrived. */
export function addShownUsers(appEnv: AppEnv, box: ScrollBox) {
  const { cssLib } = appEnv
  const { txt, txtSize } = cssLib
  const title = cssLib.txtLarge([20, 10], '', txt.uiAddBdy.推荐玩家, 'FW-40', 0, SAND, 0, 0, 'b')
  box.addItem({ w: 'FW', h: 40 })
  box.addItem({ w: 'FW', h: 74, children: [title] })

  const source = appEnv.data.dataShowUsers
  if (source.curUsers.length >= MIN_CACHED) {
    box.addItems(rowsOf(appEnv, source.curUsers))
    return
  }
  const text = cssLib.txtMid([20, 0], 'Text', txt.正在加载, 'FW-40', 0, GREY, 0, 0)
  const row = appendRow(box, { w: 'FW', h: txtSize.mid + 10, children: [text] })
  // Subscribes before the request below, so that even an answer given during the call is heard.
  source.addHubView('ShowUsers', row, (event, users) => {
    // The listener stays after an error, so a later Users event can still replace the message.
    if (event !== 'Users') {
      row.findItemById('Text')?.setText(txt.error.网络错误)
      return
    }
    source.removeHubView('ShowUsers', row)
    // The index is looked up on arrival, as the list may have changed since the row was added.
    box.removeItem(box.indexOf(row))
    box.addItems(rowsOf(appEnv, users))
  })
  source.NTGetUsers(0)
}

/**
 * Either a bare user id or a record with a userId; rowsOf accepts both.
 */
type Shown = dataShowUsers['curUsers'][number]

/** Describes rows of two players each. An odd last player is left out. */
function rowsOf(appEnv: AppEnv, shown: readonly Shown[]): ItemDesc[] {
  const users = shown.map(one => appEnv.data.users.getUserInfo(typeof one === 'string' ? one : one.userId))
  // Rounds down, so 7 players give 3 rows. Row i takes players 2i and 2i+1, and rows after the
  // first get a line along the top of each cell.
  return Array.from({ length: Math.floor(users.length / 2) }, (_, i) => ({
    w: 'FW',
    h: 100,
    ui_event: 1,
    children: [
      ...users
        .slice(i * 2, i * 2 + 2)
        .map((user, column) => cell(appEnv, [column ? 'FW/2+10' : 10, 0], user)),
      { type: 'icon', pos: ['FW/2-1', 8], w: 2, h: 'FH-8', obj: { type: 'box', color: [1, 1, 1, 0.1] } },
      ...(i ? [line(10), line('FW/2+10')] : []),
    ],
  }))
}
const line = (x: number | string): ItemDesc => ({ type: 'icon', pos: [x, 0], w: 'FW/2-20', h: 2, obj: LINE })

const cell = (appEnv: AppEnv, pos: readonly (number | string)[], user: dataUserInfo) =>
  appEnv.cssLib.boxShowUser(pos, user, () => appEnv.showUserCard(user), appEnv)

// ----------------------------------------------------------------------------- friends of the social channel

const MAX_INVITED = 10

/** Appends to a list the friends of the social channel, who can be invited to the game. */
export function addInvitables(appEnv: AppEnv, box: ScrollBox) {
  const { cssLib, page } = appEnv
  const { txt, txtSize } = cssLib
  const { CHANNEL } = page
  const title = cssLib.txtLarge([20, 10], '', txt.uiAddBdy.邀请好友, 'FW-40', 0, LIGHT_GREY, 0, 0, 'b')
  box.addItem({ w: 'FW', h: 80 })
  box.addItem({ w: 'FW', h: txtSize.big + 20, children: [title] })
  if (CHANNEL.invitableUsers?.length) {
    box.addItems(invitationsOf(appEnv, CHANNEL.invitableUsers))
    return
  }
  // An empty array is truthy: it means that the friends are known and there are none, while a
  // missing list is still loading.
  const known = CHANNEL.invitableUsers ? txt.chat.暂无 : txt.正在加载
  const text = cssLib.txtMid([20, 0], 'Text', known, 'FW-40', 0, GREY, 0, 0)
  const row = appendRow(box, { w: 'FW', h: txtSize.big + 20, children: [text] })
  // With a known but empty list the row is final, and nothing is subscribed.
  if (CHANNEL.invitableUsers) return
  // Reads the friends from the channel instead of the event's payload, so the list must be set
  // before the event is sent.
  CHANNEL.addHubView('Users', row, event => {
    const friends = CHANNEL.invitableUsers
    // Any other event, or an empty list, changes the text and keeps listening. The event name must
    // match the sender's spelling exactly.
    if (event !== 'InvitableUers' || !friends?.length) {
      row.findItemById('Text')?.setText(txt.chat.暂无)
      return
    }
    CHANNEL.removeHubView('Users', row)
    // Taken before the removal, since the new items go where the row stood. With the row at 2,
    // five rows and the button land at 2 to 7, ahead of anything that follows.
    const at = box.indexOf(row)
    box.removeItem(at)
    for (const [i, item] of invitationsOf(appEnv, friends).entries()) box.insertItemAt(item, at + i)
  })
}

/** Describes rows of two friends each, and the button that has the channel invite them. */
function invitationsOf(appEnv: AppEnv, friends: readonly ChannelProfile[]): ItemDesc[] {
  const { cssLib } = appEnv
  const shown = friends.slice(0, MAX_INVITED).map(({ name = '', picurl = '' }) => ({ name, picurl }))
  // Rounds up, unlike rowsOf: 3 friends give 2 rows, the second with one cell. The CheckBtn ids
  // restart at 1 in each row, so they are unique within a row but not in the list.
  const rows = Array.from(
    { length: Math.ceil(shown.length / 2) },
    (_, i): ItemDesc => ({
      w: 'FW',
      h: 100,
      ui_event: 1,
      children: shown
        .slice(i * 2, i * 2 + 2)
        .map((friend, column) => cssLib.boxFBUser([column ? 'FW/2' : 0, 0], friend, `CheckBtn${column + 1}`)),
    }),
  )
  const button = cssLib.stdBtnR(
    ['FW/2', 'FH/2'],
    'BtnInviteFB',
    'FW-60',
    cssLib.txt.uiAddBdy.发送邀请,
    WHITE,
    WHITE,
  )
  // Messages other than 1 are ignored.
  const OnClick = (msg: number) => msg === 1 && invite(appEnv)
  return [...rows, { w: 'FW', h: 100, ui_event: 1, children: [{ css: button, OnClick }] }]
}

function invite(appEnv: AppEnv) {
  const { page, cssLib } = appEnv
  const { System } = page.tqz
  // The entry URL steps in when the app link is missing or empty.
  page.CHANNEL.invite({
    applinkurl: System.getProperty('FBAppLink') || System.getProperty('EntryURL'),
    previewimageurl: `${cssLib.photoPrefix}avt/1200x628.png`,
  })
  appEnv.createUserFBLogVO('ChannelInvite')
}

/** Measures a text. */
export function textSizeOf(appEnv: AppEnv, text: string, size: number, wrap: boolean, w: number) {
  const obj = { type: 'text', text, font_size: size, wrap } as const
  // The item has to exist for its text to be measured; display 0 keeps it unseen. Both sizes are
  // read before it is removed again.
  const item: Item = appEnv.pmtLayer.addHud({ type: 'icon', w, h: 60, display: 0, auto_size: 0, obj })
  const taken = { w: item.getTextW(), h: item.getTextH() }
  appEnv.pmtLayer.removeHudItem(item)
  return taken
}
