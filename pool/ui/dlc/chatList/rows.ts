/*
 * Builds the rows of the chat lists: a chat, the entry to the strangers' chats and the bulletins.
 * Each of the three gathers its texts, picture and actions into a `ChatRow`, and `chatRow` gives
 * them one layout with a button at the side. Rows are descriptions made from the data at that
 * moment, so a list has to build a row anew to show a new hint, time or count. Names are the
 * exception: they are set through `following`.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { dataChatSsn } from '#pool/data/chats/dataChatSsn.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { CssLib } from '../../css/app_css.ts'
import { label, MID, onTap, smart } from '../../css/layers.ts'
import { IXOUI, WHITE } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { ASIDE, NAME, NOTE, portrait, sceneRow, TEXT_X, textLine } from '../../lists/rowParts.ts'
import { following, userButton } from '../notes/userParts.ts'

interface ChatRow {
  /**
   * Names the whole row, so its parts can be found by paths such as `Strangers Mark`.
   */
  id: string
  picture: ItemDesc
  /** Number of unread lines; true shows a dot instead. */
  unread: number | boolean
  title: ItemDesc
  below: ItemDesc[]
  time: string
  tap(): void
  /** The button that a swipe to the left uncovers. */
  side: [text: string, tap: () => void]
}
const PICTURE = [86, 80]
const TIME_W = 170
const SIDE_W = 150
const STRANGERS_SHOWN = 8

/**
 * The title ends at `scrW - 204` and the time begins at `scrW - 196`, which leaves 8 between them.
 * A change of one width must keep that gap.
 */
const titleLine = (css: CssLib, text: string, shrink = true) =>
  textLine('TextName', [TEXT_X, 54], css.scrW - TEXT_X - TIME_W - 34, text, { ...NAME, shrink })
/**
 * Line breaks count as white space, too, so a message of several lines stays on the hint's single
 * line.
 */
const oneLine = (text: string) => text.replace(/\s+/g, ' ')
/**
 * An unread hint takes just the size from `NOTE` and leaves out the rest of that style, which sets
 * it apart from a read one.
 */
const hintLine = (css: CssLib, text: string, isUnread: boolean) =>
  textLine(
    'TextHint',
    [TEXT_X, 112],
    css.scrW - TEXT_X - 30,
    oneLine(text),
    isUnread ? { size: NOTE.size } : NOTE,
  )
const emblem = (name: string): ItemDesc => ({
  type: 'icon',
  pos: PICTURE,
  w: 140,
  h: 140,
  ...MID,
  obj: { type: 'image', spl: IXOUI, image: `icon_120_${name}` },
})

function chatRow(css: CssLib, { id, picture, unread, title, below, time, tap, side }: ChatRow): ItemDesc {
  const h = css.rowChatH
  const glow = { type: 'icon', w: 'FW', h: h - 2, obj: { type: 'box', color: [1, 0.9, 0.7, 0.07] } } as const
  const mark = {
    pos: [132, 36],
    scale: 1.2,
    children: [css.mrkUnread([0, 0], 'Mark', unread === true ? '' : Number(unread), 32, 32)],
    // The mark is part of each row and merely hidden when nothing is unread, so looking it up
    // works in both cases.
    OnCreate(this: Item) {
      this.requireItem('Mark').setDisplay(!!unread)
    },
  }
  const when = textLine('TextTime', [css.scrW - TIME_W - 26, 54], TIME_W, time, { ...ASIDE, shrink: true })
  const button: ItemDesc = {
    type: 'key',
    id: 'BtnDel',
    w: SIDE_W,
    h,
    audio_down: 'audio/button2.wav',
    state_up: smart({ type: 'box', color: [0.7, 0.16, 0.13, 1] }, label(css, 'big', side[0], WHITE)),
    ...onTap(side[1]),
  }
  const body = sceneRow(h, [...(unread ? [glow] : []), picture, mark, title, ...below, when], tap)
  // `right_space` is the width of the button, so a swipe makes room for exactly that.
  return { type: 'swapbox', id, w: 'FW', h, right_space: SIDE_W, right_gap: 70, children: [body, button] }
}

export function openChat(appEnv: AppEnv, chatSsn: dataChatSsn, page?: 'GameInvite') {
  const { chats } = appEnv.data
  // The conversation must be open before its screen is built; `uiChat` closes it when it releases
  // its UI.
  chats.openSsn(chatSsn)
  appEnv.screens.open('ui', 'uiChat', uiPadFrmStack, { chatSsn, page }, () => chats.closeSsn(chatSsn))
}

/** A chat: who it is with, its last line, and how many lines are unread. */
export function boxChatSsnLine(appEnv: AppEnv, ssn: dataChatSsn, remove: () => void): ItemDesc {
  const { cssLib: css, data } = appEnv
  const user = data.users.getUserInfo(ssn.users[1] ?? '')
  const isGroup = !!ssn.ssnId
  // The hint of another player's line begins with his id.
  const from = ssn.users.slice(1).find(id => ssn.hint.startsWith(`${id}: `))
  // The 2 stands for the colon and the space: with the id `100002`, the hint `100002: Hi` is cut
  // at 8 and leaves `Hi`. A hint without such an id is kept whole.
  const said = ssn.hint.slice(from ? from.length + 2 : 0)
  // The sender is named in groups only; in a chat of two the title already tells who it is.
  const sender = isGroup && from ? data.users.getUserInfo(from) : null
  const hint = hintLine(css, said, ssn.unread > 0)
  return chatRow(css, {
    id: ssn.dbListName,
    picture: isGroup || !user ? emblem('group') : userButton(appEnv, PICTURE, 116, user),
    unread: ssn.unread,
    title:
      isGroup || !user
        ? titleLine(css, ssn.topic, false)
        : { ...titleLine(css, ''), ...following([user], item => item.setText(user.userName)) },
    below: [
      sender
        ? { ...hint, ...following([sender], item => item.setText(oneLine(`${sender.userName}: ${said}`))) }
        : hint,
    ],
    time: appEnv.getLoginTimeText(ssn.hintTime),
    tap: () => openChat(appEnv, ssn),
    side: [css.txt.chat.删除, remove],
  })
}

const timeText = (appEnv: AppEnv, time: number) =>
  time > 0 ? appEnv.getLoginTimeText(time) : appEnv.cssLib.txt.chat.暂无

/** The row that leads to the strangers' chats, with the pictures of the latest. */
export function boxAcstEntry(appEnv: AppEnv, hide: () => void): ItemDesc {
  const { cssLib: css, data } = appEnv
  const { chats, users } = data
  // Takes the last eight ids and turns them round, so the end of `acstSnap` comes first: ids 1 to
  // 10 give 10 down to 3.
  const latest = (chats.acstSnap ?? []).slice(-STRANGERS_SHOWN).reverse()
  const title = titleLine(css, css.txt.chat.来自陌生人的消息)
  // A positive `newAcstNum` is shown as a number; otherwise a dot tells that some loaded chat has
  // unread lines. Without portraits below it, the title moves to the middle of the row.
  return chatRow(css, {
    id: 'Strangers',
    picture: emblem('stranger'),
    unread: chats.newAcstNum > 0 ? chats.newAcstNum : chats.liveAcsts.some(({ unread }) => unread),
    title: latest.length ? title : { ...title, pos: [TEXT_X, css.rowChatH / 2] },
    below: latest.map((id, i) => portrait(css, [TEXT_X + 28 + 50 * i, 114], 54, users.getUserInfo(id))),
    time: timeText(appEnv, chats.acstHintTime),
    tap() {
      // Pairs with `closeAcstList`, which `uiAcstList` calls when it is closed.
      chats.openAcstList()
      appEnv.showUI('ui', 'uiAcstList', uiPadFrmStack)
    },
    side: [css.txt.chat.关闭, hide],
  })
}

export function boxBulletinLine(appEnv: AppEnv, hide: () => void): ItemDesc {
  const { cssLib: css, data } = appEnv
  // Before there is a login result the time is 0 and the hint empty: the row then shows dashes and
  // the text for no time.
  const { bulletinTime = 0, bulletinHint = '' } = data.main.loginRetVO ?? {}
  const unread = bulletinTime > data.chats.readBulletinTime
  return chatRow(css, {
    id: 'Bulletins',
    picture: emblem('bulletin'),
    unread,
    title: titleLine(css, css.txt.chat.系统公告),
    below: [hintLine(css, bulletinHint || '------', unread)],
    time: timeText(appEnv, bulletinTime),
    tap: () => appEnv.showUI('ui', 'uiBulletins', uiPadFrmStack),
    side: [css.txt.chat.删除, hide],
  })
}
