import { EASE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import { askYesNo } from '../askYesNo.ts'
import type { MenuBG } from './box.ts'

const TICKS = 30

/**
 * The menu button. It asks whether to quit offline, or whether to give up in a live match; else it opens the match
 * menu.
 */
export class MatchMenu {
  constructor(
    readonly ixo: Ixo,
    readonly match: Match | null,
    readonly box: MenuBG,
    readonly close: () => void,
  ) {}

  showMenu() {
    const { ixo, match, box } = this
    const { fastGame, endTime = 0 } = match?.gameInfo ?? {}
    const over = endTime > 0
    const watches = !match?.gameInfo?.users.includes(ixo.appEnv.data.main.userId ?? '')
    if (!match || (watches && fastGame && !over)) this.#ask(() => this.close())
    else if (fastGame && !over) this.showSrdrPmt()
    else if (!box.getDisplay()) {
      ixo.curState?.pause?.()
      box.btnGG.setEnable(over || watches ? 0 : 1)
      // The states have added their controls later, so they would cover the menu.
      box.toFront()
      box.adFade.fadeIn(TICKS, EASE.brake)
    }
  }
  hideMenu() {
    const { ixo, box } = this
    if (!box.getDisplay()) return
    box.adFade.fadeOut(TICKS, EASE.brake)
    ixo.curState?.resume?.()
  }

  #ask(yes: () => void) {
    const { appEnv, txtLib } = this.ixo
    askYesNo(appEnv, txtLib.Ask退出, yes, this)
  }
  showSrdrPmt() {
    this.#ask(() => this.giveUpGame())
  }
  /** Asks the server to end the match. The game goes on until it has done so. */
  giveUpGame() {
    const { appEnv, txtLib } = this.ixo
    appEnv.busy(txtLib.正在退出)
    this.match?.NT_ForceEnd('SURRENDER', () => appEnv.endBusy(), this)
  }
}
