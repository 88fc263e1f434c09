/*
 * Fills the chats tab with the live chats and up to two extra lines, and starts group chats.
 * Whether the extra lines appear is stored in the tab that owns the list, which calls refresh
 * after a login or a stranger's event. Taps here change that same state and then refresh. Changes
 * in the chat data arrive through the hub.
 */
import type { Page } from '#host/types.ts'
import { showMenu } from '../../forms/pickers.ts'
import { BAR_H } from '../dock/bar.ts'
import { boxAcstEntry, boxBulletinLine, openChat } from './rows.ts'
import { SessionScreen } from './sessionScreen.ts'
import type { uiMainChats } from './uiMainChats.ts'

/** Most friends that a new group can have. */
const MAX_FRIENDS = 49
/** Number of friends whose names make the topic of a new group. */
const NAMED = 3
/** Length of the longest topic, in UTF-16 units. */
const MAX_TOPIC = 60

/** The content of the chats tab: chats, and the lines that lead to strangers and to bulletins. */
export class uiChatList extends SessionScreen {
  readonly #strangers = {
    hintTime: 0,
    row: () => boxAcstEntry(this.appEnv, () => this.#showStrangers(false)),
  }
  readonly #bulletins = { hintTime: 0, row: () => boxBulletinLine(this.appEnv, () => this.#hideBulletins()) }

  constructor(readonly tab: uiMainChats) {
    super(tab.appEnv)
    const { chats } = this.appEnv.data
    chats.addHubView('SsnList', this, this.refresh)
    chats.addHubView('NewRed', this, this.refresh)
    // The list ends above the dock's bar and the safe gap, or its last rows would lie under the
    // bar.
    this.listBox.setH(this.css.scrH - BAR_H - this.css.uiBottomGap)
    this.showLines()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.uiMainDock.互动, left: null, onAdd: () => this.showMenu() })
  }
  protected lines() {
    const { chats, main } = this.appEnv.data
    const { showAcst, hasBulletinLine, raised } = this.tab
    // The later time counts: with a hint at 500 and a raise at 800 the line gets 800, until a hint
    // after 800 takes over.
    this.#strangers.hintTime = Math.max(chats.acstHintTime, raised.strangers)
    this.#bulletins.hintTime = Math.max(main.loginRetVO?.bulletinTime ?? 0, raised.bulletins)
    return [
      ...chats.liveSsns,
      ...(hasBulletinLine ? [this.#bulletins] : []),
      ...(showAcst ? [this.#strangers] : []),
    ]
  }

  showMenu() {
    const { chat } = this.txt
    const { showAcst } = this.tab
    showMenu(this, [
      [chat.发起群聊, () => this.#startGroup()],
      [showAcst ? chat.隐藏陌生人群聊 : chat.显示陌生人消息, () => this.#showStrangers(!showAcst)],
    ])
  }
  #showStrangers(on: boolean) {
    this.tab.showAcst = on
    // Zero drops the raise, so a hidden line that returns by other means has only its hint time.
    this.tab.raised.strangers = on ? this.page.tqz.now() : 0
    this.refresh()
  }
  #hideBulletins() {
    // This is kept in memory only; the next login with a bulletin brings the line back.
    this.tab.hasBulletinLine = false
    this.refresh()
  }
  #startGroup() {
    const { appEnv } = this
    const { bdys, chats, main } = appEnv.data
    const friends = bdys.bdysList.list.slice(0, MAX_FRIENDS).map(({ userInfo }) => userInfo)
    if (!friends.length) return appEnv.inform(this.txt.chatError.只好友被加群聊)
    const names = friends.slice(0, NAMED).map(({ userName, userId }) => userName || userId)
    // The cut at 60 can split a surrogate pair. If units 60 and 61 form an emoji, its first half
    // is removed too, which leaves 59 units.
    const topic = names
      .join(', ')
      .slice(0, MAX_TOPIC)
      .replace(/[\uD800-\uDBFF]$/, '')
    const members = friends.map(({ userId }) => userId)
    openChat(appEnv, chats.newGrpChat(`G${main.userId}_${Math.floor(this.page.tqz.now())}`, members, topic))
  }
}

export default (page: Page) => {
  Object.assign(page, { uiChatList })
}
