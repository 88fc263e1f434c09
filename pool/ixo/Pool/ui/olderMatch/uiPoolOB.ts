/*
 * Provides a match screen that inherits its course from `uiPoolGame` and replaces its layout, log
 * and ball bars. The background box works as a curtain: it is there when the frame appears, fades
 * out when play begins and returns when play ends. The function at the end registers the screen
 * and the bars on `ixo`.
 */
import { EASE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { SmallBars } from '../match/bars/smallBars.ts'
import type { MatchActions } from '../match/layout.ts'
import { uiPoolGame } from '../match/uiPoolGame.ts'
import { MatchLog } from '../match/usageLog.ts'
import { olderLayout } from './olderLayout.ts'

/** The usage log of the older screen: without AR and rounds, and with the computer's strength instead of its level. */
class OlderLog extends MatchLog {
  protected override kind(): [string, string] {
    const { ixo, dataGame } = this.screen
    // Without `dataGame` there is no online match, so the name of the rules is logged instead. An
    // online match with `fastGame` set gives ['Online', 'VS'].
    if (!dataGame) return ['Offline', ixo.gameLogic.name]
    return ['Online', dataGame.gameInfo?.fastGame ? 'VS' : 'Chat']
  }
  protected override level() {
    return this.screen.startVO.rule?.ai
  }
  override round() {}
}

/** The older screen for 8-ball and 9-ball, with a cover and small ball bars, but without pop-ups. No menu opens it. */
class uiPoolOB extends uiPoolGame {
  protected override readonly initDelay = 20
  protected override readonly showsPopups = false
  protected override readonly firstTurn: AimEnterVO = { placeCue: 1, pickUp: 0, tabMaxX: 42, showLine: 1 }
  override readonly usage: MatchLog = new OlderLog(this)

  protected override ownUser() {
    const { main, users } = this.appEnv.data
    // Without a user id there is no one to look up, so callers must expect null.
    return main.userId ? users.getUserInfo(main.userId) : null
  }
  protected override layout(actions: MatchActions) {
    return olderLayout(this.ixo.cssLib, actions)
  }

  override _OnFrmShowed() {
    super._OnFrmShowed()
    this.hud.bgBox.setDisplay(1)
  }
  protected override beginPlay() {
    this.hud.bgBox.fadeOut(0, EASE.brake)
    super.beginPlay()
  }
  protected override endPlay() {
    super.endPlay()
    this.hud.bgBox.fadeIn(20, EASE.linear)
  }

  override showTopbox() {
    this.#showTop(1)
  }
  override hideTopbox() {
    this.#showTop(0)
  }
  /**
   * Switches opacity and input together, so that the bar takes no taps while it is transparent.
   */
  #showTop(on: 0 | 1) {
    this.hud.topBox.setCurShowAlpha(on)
    this.hud.topBox.setUIEvent(on)
  }
  override hideButtons() {
    super.hideButtons()
    this.hideSpeedButton()
    // Only input is switched off here. The bar keeps its opacity, unlike in `hideTopbox`.
    this.hud.topBox.setUIEvent(0)
  }
}

export default (ixo: Ixo) => {
  // `??=` keeps a class or factory that was registered earlier, so the order in which such modules
  // run matters.
  ixo.uiGameUIClass ??= uiPoolOB
  ixo.createBallBars ??= items => new SmallBars(ixo, items)
}
