import type { AimRule } from '../../game/aimRule.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { GameUI } from '../../game/screen.ts'
import type { TopBox } from './box.ts'
import { seatOffline } from './seats.ts'
import { turnOf } from './states.ts'
import { logStart } from './usage.ts'

const DEFAULT_RULE: AimRule = { aimAid: 2 }
/** Ticks until play goes on after a stroke has been taken back. */
const UNDO = 50

/** What only snooker rules have: strokes that can be taken back, and positions that can be kept. */
interface Undoable {
  undoVO?: { placeCue?: 0 | 1; pickUpCue?: 0 | 1 } | null
  undoGame?(): void
  saveRoundToFile?(): void
}

/** A match on this device: against the computer, or between two people who take turns. */
export class OfflineFlow {
  constructor(
    readonly ixo: Ixo,
    readonly screen: GameUI,
    readonly topBox: TopBox,
  ) {}

  private get logic() {
    return this.ixo.gameLogic as object as Undoable
  }
  private get isDesktopSnooker() {
    const { page, gameLogic } = this.ixo
    return !!gameLogic.isSnk && page.tqz.System.getProperty('DeviceType') === 'PC'
  }

  start() {
    const { ixo, screen, topBox } = this
    const { gameEnv, gameLogic, appEnv, page } = ixo
    const { startVO } = screen
    const { rule } = startVO
    page.tqz.DBOut('Game data loaded!')
    seatOffline(ixo, topBox, (rule?.ai ?? 0) > 0)
    gameEnv.gameRule = rule ?? DEFAULT_RULE
    gameLogic.listener = startVO
    startVO.logic = gameLogic
    gameLogic.initGame()
    topBox.hasChat = 0
    topBox.hasUndo = this.isDesktopSnooker ? 1 : 0
    topBox.btnChat.setDisplay(topBox.hasUndo)
    appEnv.closePmt()
    gameLogic.initRound({ round: 0, initState: { seed: Math.floor(page.tqz.random() * 65_536) } })
    this.#show()
    ixo.switchState(ixo.stAim, 0, { placeCue: 0, pickUp: 0, tabMaxX: 42, showLine: 0 })
  }
  #show() {
    this.topBox.adFade.fadeIn(0, 3)
    logStart(this.ixo, null, this.screen)
    this.screen.roundStart()
  }

  /** After a shot: 1 when a person goes on. */
  nextTurn(vo: RndVO): 0 | 1 {
    const { ixo } = this
    const { isAI } = ixo.gameLogic.curPlayer
    ixo.switchState(isAI ? ixo.stAimRP : ixo.stAim, 0, turnOf(vo))
    return isAI ? 0 : 1
  }

  /** Takes the last stroke back; false when there is none. */
  undo(): boolean {
    const { ixo, screen, logic } = this
    const { undoVO } = logic
    if (!undoVO) return false
    screen.startVO.ui = screen
    ixo.stShootRun.resetGame()
    logic.undoGame?.()
    ixo.stAim.resetGame()
    this.#show()
    ixo.switchState(null)
    const { placeCue = 0, pickUpCue: pickUp = 0 } = undoVO
    ixo.ixoForm.setFrameout(UNDO, () => ixo.switchState(ixo.stAim, 0, { placeCue, pickUp }), this)
    return true
  }
  /** Designers keep positions that way. */
  keepPosition() {
    if (this.isDesktopSnooker) this.logic.saveRoundToFile?.()
  }
}
