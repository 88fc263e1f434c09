/*
 * Shows the match rooms as a grid of cards and leads the player from a card to the search for an
 * opponent. A tap goes through `#choose`, which checks the chips, to `showOnlineSubUI`, which
 * checks the login and opens the search panel. `#lastRoom` remembers the room across a match;
 * together with `userWantAgain` it lets `_OnFrmUnhide` enter the same room again. `updateBtns`
 * recolours the stakes after a login, on entry and on return.
 */
import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { VEIL } from '#pool/ui/frames/uiPadUIPage.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { AGAIN_DELAY, Menu, type MenuVO } from '../menu.ts'
import { admission, boxPVPRoom, CARD_RATIO, ROOMS, type Room, showAdmission } from './rooms.ts'

const TITLE_H = 150
const GAP = 20

/** Live matches of 8-ball: a room for each stake. */
class muOnline extends Menu {
  readonly name = 'muOnline'
  readonly modIdx = 2
  /** Set by the result of a match: the last room is entered again when the menu is back. */
  userWantAgain: 0 | 1 = 0
  #lastRoom: Room | null = null

  protected layout(): ItemDesc[] {
    const { cssLib: css } = this
    const { txt, menuTop, scrH } = css
    // The menu's box begins below the top bar, so the veil starts at `-menuTop` to cover the whole
    // screen.
    return [
      { ...VEIL, pos: [0, -menuTop], h: scrH, ui_event: 0 },
      css.txtSHuge(['FW/2', TITLE_H / 2], 'Title', txt.uiMu.在线游戏标题, 'FW-80', 1, WHITE, 1, 1, 1),
      { type: 'scrollbox', id: 'List', pos: [0, TITLE_H], w: 'FW', h: `FH-${TITLE_H}`, clip: 1 },
    ]
  }
  #cards(): ItemDesc {
    const { scrW } = this.cssLib
    const w = (scrW - 4 * GAP) / 2
    const h = w * CARD_RATIO
    const card = (room: Room, i: number) => {
      // Two cards a row, placed by their centres. At a width of 640, w is 280 and h 336: the
      // centres are at x 170 and 470, y 172 and 528. The lower row ends at 696, within the 702
      // given below.
      const pos = [scrW / 2 + ((i % 2) - 0.5) * (w + GAP), 4 + h / 2 + Math.floor(i / 2) * (h + GAP)]
      return boxPVPRoom(pos, w, i + 1, room.chip, () => this.#choose(room))
    }
    return { w: 'FW', h: 2 * h + 30, children: ROOMS.map(card) }
  }
  override init() {
    super.init()
    const { main, ixos } = this.appEnv.data
    // The cards must exist before `updateBtns` runs, as it looks up Room1 to Room4.
    this.uiBox.requireItem<ScrollBox>('List').addItem(this.#cards())
    this.appEnv.muOnline = this
    main.addHubView('Login', this, event => event === 'LoginDone' && this.updateBtns())
    ixos.Pool.addHubView('Login', this, () => {
      this.updateBtns()
      // A room that is already remembered stays; the live match only fills a gap.
      this.#lastRoom ??= this.#roomOfMatch
    })
  }

  override enter(previous: entryModUI | null, vo: MenuVO) {
    super.enter(previous, vo)
    this.page.setCookie('QEVStart', 'CurMode', 'Online', 0)
    this.#lastRoom = this.#roomOfMatch
    this.updateBtns()
    this.appEnv.gameFrame.showGame('8Ball')
  }
  /** The room of a match that goes on. The player is led back to it, and can play again in its room. */
  get #roomOfMatch(): Room | null {
    // The first live game with a stake counts. A stake of 500 leads to the second room; no such
    // game, or a stake that no room has, gives null.
    const match = this.appEnv.data.ixos.Pool.liveGames.find(({ stake }) => stake)
    return ROOMS.find(({ chip }) => chip === match?.stake) ?? null
  }
  override leave(next: string | null, fadeDir?: number) {
    super.leave(next, fadeDir)
    this.#lastRoom = null
  }
  _OnFrmUnhide() {
    this.updateBtns()
    const isAgain = this.#lastRoom && this.userWantAgain
    // Taps are off during the short wait, so that no other card can be chosen before `#playAgain`
    // turns them on.
    this.uiBox.setUIEvent(isAgain ? 0 : 1)
    if (isAgain) this.appEnv.form.setTimeout(AGAIN_DELAY, this.#playAgain, this)
    else this.#lastRoom = this.#roomOfMatch
  }
  #playAgain() {
    // The room is taken out first, because `#choose` may set `#lastRoom` anew. If `leave` has
    // cleared it during the wait, nothing is entered.
    const room = this.#lastRoom
    this.#lastRoom = null
    this.uiBox.setUIEvent(1)
    if (room) this.#choose(room)
  }

  #admission(room: Room) {
    const { chip, isIXOLogined } = this.appEnv.data.ixos.Pool
    // Before a login nobody knows the player's chips. Whoever chooses a room is asked to log in.
    return isIXOLogined ? admission(room, chip) : 'open'
  }
  updateBtns() {
    for (const [i, room] of ROOMS.entries())
      showAdmission(this.uiBox.requireItem(`Room${i + 1}`), this.#admission(room))
  }
  /**
   * The admission is worked out afresh at the tap and does not rely on the colour last drawn.
   */
  #choose(room: Room) {
    const { 无法Info1, 无法Info2 } = this.cssLib.txt.OnlineGame
    const state = this.#admission(room)
    if (state === 'open') this.showOnlineSubUI(room)
    else this.appEnv.dlgNotify.showNotify(state === 'tooFew' ? 无法Info1 : 无法Info2)
  }
  showOnlineSubUI(roomInfo: Room) {
    const { appEnv } = this
    if (!appEnv.data.main.loginOK) {
      appEnv.inform(this.cssLib.txt.error.先登录)
      return
    }
    // The wish for another match is used up here, and the room is noted for the return from this
    // one.
    this.userWantAgain = 0
    this.#lastRoom = roomInfo
    appEnv.createUserFBLogVO('MenuStartOnline')
    this.ixoEntry.showSubUI('suGameScanXS', { game: '8Ball', roomInfo })
  }
}

export default (entry: uiPoolStart) => {
  entry.addPanel(new muOnline(entry))
}
