import type { Flag } from '#host/hud/types.ts'
import type { Callback } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../../game/ixo.ts'
import { GameUI, type StartVO, sessionOf } from '../../game/screen.ts'
import { SmallBars } from '../match/bars/smallBars.ts'
import { findParts, type MatchBox } from '../match/box.ts'
import { createMatchParts, type MatchParts } from '../match/parts.ts'
import { showSeat } from '../match/seats.ts'
import { screenLayout } from './screenLayout.ts'

/** Ticks in which the cover and the top bar fade in or out. */
const FADE = 20

/**
 * The screen of both table editors. Some of its states expect a match's HUD, which is always hidden here. Until the
 * table has loaded, only the cover is shown.
 */
class uiPoolEdit extends GameUI {
  readonly hud: MatchBox
  readonly #parts: MatchParts

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    this.hud = findParts(this.uiBox)
    this.#parts = createMatchParts(this, this.hud)
    this.hud.bgBox.setDisplay(1)
  }
  protected _createUI() {
    return this.newBox(screenLayout(this.ixo.cssLib))
  }

  protected beginPlay() {
    const { ixo, appEnv, hud } = this
    const user = sessionOf(appEnv)?.userInfo ?? { userId: '', userName: '玩家' }
    hud.bgBox.fadeOut(FADE)
    ixo.data.gameUsers = [user, user]
    for (const seat of [0, 1] as const) showSeat(hud.topBox, seat, user, false)
    appEnv.closePmt()
    ixo.gameLogic.initGame()
    ixo.gameLogic.initEdit()
    ixo.switchState(ixo.stEditTab)
  }
  protected override endPlay() {
    const { topBox, bgBox } = this.hud
    super.endPlay()
    if (topBox.getDisplay()) topBox.fadeOut(FADE)
    bgBox.fadeIn(FADE)
  }
  /** Asks before it closes the editor, so that a stray Escape does not lose the table. */
  override goBack() {
    if (this.page.tqz.Dialogs.confirm(`${this.ixo.txtLib.退出}?`)) this.closeUI()
  }

  override roundStart() {
    this.#parts.top.markSeat(this.ixo.gameLogic.curPlayerIdx)
    this.#parts.bars.show()
  }
  override ballDroped(ball: number) {
    this.#parts.bars.ballDroped(ball)
  }
  /** Uncalled. */
  showReplayBox(show: Flag) {
    this.hud.requireItem('ReplayBox').setDisplay(show)
  }
  override showUserPic() {
    this.#parts.top.setUserPics(1)
  }
  override hideUserPic() {
    this.#parts.top.setUserPics(0)
  }
  override showButtons() {
    this.#setButtons(1)
  }
  override hideButtons() {
    this.#setButtons(0)
  }
  #setButtons(on: 0 | 1) {
    const { topBox } = this.hud
    topBox.setUIEvent(on)
    for (const button of [topBox.btnChat, topBox.btnMenu]) button.setDisplay(on)
  }
  /** Uncalled. */
  openUserInfo(seat: 0 | 1) {
    const { appEnv } = this
    const user = appEnv.data.users.getUserInfo(this.hud.topBox.boxUsers[seat].userInfo?.userId)
    if (user) appEnv.showUserCard(user, 1)
  }
  override startTimer<T extends object>(ms: number, func: Callback<T>, obj: T) {
    this.#parts.clock.startTimer(ms, func, obj)
  }
  override hideTimer() {
    this.#parts.clock.hideTimer()
  }
}

export default (ixo: Ixo) => {
  ixo.uiEditUIClass ??= uiPoolEdit
  ixo.createBallBars ??= items => new SmallBars(ixo, items)
}
