import type { Item } from '#host/hud/types.ts'
import { EASE } from '#pool/ui/css/style.ts'
import type { Match } from '../../game/match.ts'
import type { MatchBox } from './box.ts'

/** Marks the player whose turn it is, and dims the other one. */
export function markSeat(top: Item, seat: number) {
  for (const n of [1, 2]) {
    const isTurn = n === seat + 1
    const box = top.requireItem(`BoxPicP${n}`)
    const marker = box.requireItem(`HotBoxP${n}`)
    if (isTurn && !marker.getDisplay()) marker.fadeIn(20)
    if (!isTurn && marker.getDisplay()) marker.fadeOut(20)
    box.requireItem('Waits').setDisplay(isTurn ? 0 : 1)
  }
}

/** The top bar, with its buttons, the players' pictures and whether they are online. */
export class TopBar {
  /** The result is shown, so there are no more notices about an opponent who is offline. */
  #isOver = false

  constructor(
    readonly box: MatchBox,
    readonly match: Match | null,
    readonly userId: string | null | undefined,
  ) {}

  /** Makes the bar transparent while the player aims. Hidden parts stay hidden. */
  setClear(on: boolean) {
    const { topBox } = this.box
    topBox.adShow.startAniEx([0, 0, 0], 1, on ? 0 : 1, 10, EASE.brake)
    topBox.setUIEvent(on ? 0 : 1)
  }
  setUserPics(on: 0 | 1) {
    const { boxP1, boxP2, imgVS } = this.box.topBox
    for (const item of [boxP1, boxP2, imgVS]) item.setDisplay(on)
  }
  /** Hides the menu while a shot runs. In an offline match, a button to speed it up appears. */
  hideButtons() {
    const { topBox, btnSpeed } = this.box
    topBox.btnChat.setDisplay(0)
    topBox.btnMenu.setDisplay(0)
    btnSpeed.setDisplay(this.match ? 0 : 1)
  }
  showButtons() {
    const { topBox, btnSpeed } = this.box
    topBox.setUIEvent(1)
    if (topBox.hasChat || topBox.hasUndo) topBox.btnChat.setDisplay(1)
    topBox.btnMenu.setDisplay(1)
    btnSpeed.setDisplay(0)
  }
  markSeat(seat: number) {
    markSeat(this.box.topBox, seat)
  }

  /** Shows whether a player is online. In a turn-by-turn match, a notice also tells about the opponent. */
  setOnline(seat: 0 | 1, on: boolean, isOwn: boolean) {
    const { imgOffline } = this.box.topBox.boxUsers[seat]
    if (on) imgOffline.fadeOut()
    else imgOffline.fadeIn()
    const { match } = this
    if (isOwn || !match?.gameInfo || match.gameInfo.fastGame) return
    if (on) this.hideOfflineInfo()
    else if (match.isSyncGame && !match.isHostUser) this.showOfflineInfo()
  }
  /** Called at the start of a round, to tell the player if his opponent is offline. */
  checkOnline() {
    const { match } = this
    if (!match || match.gameInfo?.fastGame) return
    if (match.isSyncGame && !match.isHostUser && !match.isCurUserOnline) this.showOfflineInfo()
    else this.hideOfflineInfo()
  }
  showOfflineInfo() {
    // Who only watches has no opponent.
    const plays = this.match?.gameInfo?.users.includes(this.userId ?? '')
    if (plays && !this.#isOver) this.box.boxOfflineInfo.setDisplay(1)
  }
  hideOfflineInfo(overUI?: unknown) {
    if (overUI) this.#isOver = true
    this.box.boxOfflineInfo.setDisplay(0)
  }
}
