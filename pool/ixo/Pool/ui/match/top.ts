import type { Match } from '../../game/match.ts'
import type { MatchBox } from './box.ts'

/** The top bar: its buttons, the players' pictures and their online state. */
export class TopBar {
  /** Once the result shows, the opponent-offline notice stays hidden. */
  #isOver = false

  constructor(
    readonly box: MatchBox,
    readonly match: Match | null,
  ) {}

  /** Transparent while a finger aims; what was hidden before stays so. */
  setClear(on: boolean) {
    const { topBox } = this.box
    topBox.adShow.startAniEx([0, 0, 0], 1, on ? 0 : 1, 10, 3)
    topBox.setUIEvent(on ? 0 : 1)
  }
  setUserPics(on: 0 | 1) {
    const { boxP1, boxP2, imgVS } = this.box.topBox
    for (const item of [boxP1, boxP2, imgVS]) item.setDisplay(on)
  }
  /** While a shot runs there is no menu; on this device it can run faster. */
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
  /** Points at the player whose turn it is, and dims the other. */
  markSeat(seat: number) {
    const { hotBoxP1, hotBoxP2, boxUsers } = this.box.topBox
    const [now, other] = seat ? [hotBoxP2, hotBoxP1] : [hotBoxP1, hotBoxP2]
    if (!now.getDisplay()) now.fadeIn(20)
    if (other.getDisplay()) other.fadeOut(20)
    boxUsers.forEach((box, i) => {
      box.requireItem('Waits').setDisplay(i === seat ? 0 : 1)
    })
  }

  /** The opponent goes online or offline. Turn-by-turn matches also show a notice. */
  setOnline(seat: 0 | 1, on: boolean) {
    const { imgOffline } = this.box.topBox.boxUsers[seat]
    if (on) imgOffline.fadeOut()
    else imgOffline.fadeIn()
    const { match } = this
    if (!match?.gameInfo || match.gameInfo.fastGame) return
    if (on) this.hideOfflineInfo()
    else if (match.isSyncGame && !match.isHostUser) this.showOfflineInfo()
  }
  /** At the beginning of a round. */
  checkOnline() {
    const { match } = this
    if (!match || match.gameInfo?.fastGame) return
    if (match.isSyncGame && !match.isHostUser && !match.isCurUserOnline) this.showOfflineInfo()
    else this.hideOfflineInfo()
  }
  showOfflineInfo() {
    if (!this.#isOver) this.box.boxOfflineInfo.setDisplay(1)
  }
  hideOfflineInfo(overUI?: unknown) {
    if (overUI) this.#isOver = true
    this.box.boxOfflineInfo.setDisplay(0)
  }
}
