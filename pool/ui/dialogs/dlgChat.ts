/*
 * Shows incoming chat lines of others in a banner on the tip layer. `init` builds the hidden box,
 * and `initDlg` subscribes to `data.chats`, which must exist by then. From there `OnChatInfo`
 * filters each line, follows the sender's record and hands the text to `showChat`, which starts
 * the timer that leads to `hideChat`. `user` is the one record followed at a time, and `#follow`
 * alone changes it.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { Handle, Page } from '#host/types.ts'
import type { ChatEntry } from '#protocol/records.ts'
import type { AppEnv } from '../app/app_env.ts'
import type { DialogState } from '../app/prompt/prompt.ts'
import type { ShownUser, UserBox } from '../css/boxes.ts'
import { EASE, WHITE } from '../css/style.ts'
import { Dialog } from './dialog.ts'

type ChatLine = Pick<ChatEntry, 'fm' | 'type' | 'text'>

/** How long the banner stays after the last line, ms. */
const SHOW_MS = 2000
/** Texts of the lines that have none of their own, by their kind. */
const KINDS = { voice: '语音', game: '游戏互动', photo: '图片', gift: '钻石礼包' } as const

/** A screen that may keep lines from the banner, because it shows them itself. */
interface ChatScreen {
  /**
   * A truthy result lets the banner show the line. A screen without this method never holds a line
   * back.
   */
  checkChatDlgShow?(line: ChatLine): unknown
}

/** A banner that slides down from the top when somebody writes, whatever screen is open. */
class dlgChat extends Dialog implements DialogState {
  readonly name = 'dlgChat'
  readonly layer = this.appEnv.tipLayer
  uiBox!: Item
  /** The sender whom the banner shows. */
  user: ShownUser | null = null
  /**
   * The pending call of `hideChat`, or null when none is due.
   */
  stayTimer: Handle | null = null

  /** Called as soon as the chat system exists. */
  initDlg(appEnv: AppEnv) {
    appEnv.data.chats.addHubView('ChatMsg', this, this.OnChatInfo)
  }
  init(appEnv: AppEnv) {
    const { cssLib: css, tipLayer } = appEnv
    const { phoneBarH, topGap, uiTopGap, txtSize } = css
    // Room kept free above the content, which `init` adds to the height of the box and to the
    // place of the picture and both texts. A gap of 0 or less falls back to the height of the
    // phone's bar.
    const top = uiTopGap > 0 ? topGap + uiTopGap : phoneBarH
    const line = (id: string, y: number, size: number, color: readonly number[]): ItemDesc => ({
      type: 'icon',
      id,
      pos: [90, y + top],
      w: 'FW-110',
      h: size,
      obj: { type: 'text', color, font_size: size, dotcut: 1 },
    })
    this.uiBox = tipLayer.addHud({
      type: 'item',
      w: 'FW',
      h: 100 + top,
      display: 0,
      ui_event: 0,
      children: [
        { type: 'icon', w: 'FW', h: 'FH-20', obj: { type: 'box', color: [0.1, 0.07, 0.05, 1] } },
        {
          type: 'icon',
          pos: [0, 'FH-20'],
          w: 'FW',
          h: 2,
          obj: { type: 'box', color: [0.91, 0.76, 0.48, 0.55] },
        },
        css.boxUserPic([10, 8 + top], 'Photo', 64),
        line('TxtName', 10, txtSize.small, [0.76, 0.69, 0.59, 1]),
        line('TxtInfo', 36, txtSize.big, WHITE),
      ],
      anis: [
        {
          type: 'std',
          id: 'AdFade',
          play_mode: 1,
          ani_time: 10,
          pos_mode: 1,
          fade_pos: [0, -50, 0],
          fade_alpha: 0,
        },
      ],
    })
  }

  OnChatInfo(_event: 'ChatMsg', line: ChatLine) {
    const { main, users, chats } = this.appEnv.data
    if (!chats.isPushUpdate || line.fm === main.userId) return
    const screen = this.appEnv.getTopAppUI() as ChatScreen | null
    if (screen?.checkChatDlgShow && !screen.checkChatDlgShow(line)) return
    const user = users.getUserInfo(line.fm)
    const text = this.#textOf(line)
    // Leaves before `#follow`, so a line that cannot be shown changes neither the banner nor its
    // sender.
    if (!user || !text) return
    this.#follow(user)
    this.showChat(user, text)
  }
  #textOf({ type, text }: ChatLine) {
    if (type === 'text') return text
    // The kind comes from the message, so only own keys of `KINDS` count; a name such as
    // 'toString' would otherwise find an inherited member. 'voice' leads to '语音', the key of the
    // text in `txt.chat`.
    return Object.hasOwn(KINDS, type) ? this.appEnv.cssLib.txt.chat[KINDS[type as keyof typeof KINDS]] : ''
  }
  /**
   * Moves the subscription from the old sender to the new one; null just ends it. The same sender
   * again is left alone, which avoids a second subscription.
   */
  #follow(user: ShownUser | null) {
    if (user === this.user) return
    this.user?.removeHubView?.('Item', this as object)
    this.user = user
    user?.addHubView?.('Item', this, this.OnUserInfo)
  }
  /** Called when the sender's record has loaded or changed. */
  OnUserInfo() {
    if (this.user) this.#showUser(this.user)
  }
  #showUser(user: ShownUser) {
    this.uiBox.requireItem<UserBox>('Photo').setUser(user)
    this.uiBox.requireItem('TxtName').setText(user.userName)
  }

  showChat(user: ShownUser, text: string) {
    this.uiBox.requireAni(0).fadeIn(10, EASE.linear)
    this.#showUser(user)
    this.uiBox.requireItem('TxtInfo').setText(text)
    // Each line restarts the time: with lines at 0 and 1500 ms, the banner goes at 3500 ms.
    // Without this the first timer would hide the second line too early.
    this.form.clearTimeout(this.stayTimer)
    this.stayTimer = this.form.setTimeout(SHOW_MS, this.hideChat, this)
  }
  hideChat() {
    // Ends the subscription with the banner, so that no record keeps a hidden one as its follower.
    this.#follow(null)
    this.stayTimer = null
    this.uiBox.requireAni(0).fadeOut(10, EASE.linear)
  }
}

declare module '../app/app_env.ts' {
  interface AppEnv {
    dlgChat: dlgChat
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgChat = new dlgChat(appEnv.page)
  appEnv.addLiveState(appEnv.dlgChat)
}
