import { EASE } from '#pool/ui/css/style.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO, UserVO } from '../../game/rules/types.ts'
import type { GameUI } from '../../game/screen.ts'
import type { AimEnterVO } from '../aim/types.ts'
import type { TopBox } from './box.ts'
import { seatOffline } from './seats.ts'
import { turnOf } from './states.ts'
import type { MatchLog } from './usageLog.ts'

const DEFAULT_RULE: AimRule = { aimAid: 2 }
/** Ticks before the game goes on after an undo. */
const UNDO_DELAY = 50

/** Runs a match on this device, against the computer or between two people who take turns. */
export class OfflineFlow {
  constructor(
    readonly ixo: Ixo,
    readonly screen: GameUI & { readonly usage: MatchLog },
    readonly topBox: TopBox,
  ) {}

  private get hasDesktopTools() {
    const { page, gameLogic } = this.ixo
    return gameLogic.hasDesktopTools && page.tqz.System.getProperty('DeviceType') === 'PC'
  }

  /** Starts a match. `own`: the player in the first seat; without it he has no name. */
  start(firstTurn: AimEnterVO, own: UserVO | null) {
    const { ixo, screen, topBox } = this
    const { gameEnv, gameLogic, appEnv, page } = ixo
    const { startVO } = screen
    const { rule } = startVO
    page.tqz.DBOut('Game data loaded!')
    seatOffline(ixo, topBox, (rule?.ai ?? 0) > 0, own)
    gameEnv.gameRule = rule ?? DEFAULT_RULE
    gameLogic.listener = startVO
    startVO.logic = gameLogic
    gameLogic.initGame()
    topBox.hasChat = 0
    topBox.hasUndo = this.hasDesktopTools ? 1 : 0
    topBox.btnChat.setDisplay(topBox.hasUndo)
    appEnv.closePmt()
    gameLogic.initRound({ round: 0, initState: { seed: Math.floor(page.tqz.random() * 65_536) } })
    this.#show()
    ixo.switchState(ixo.stAim, 0, firstTurn)
  }
  #show() {
    this.topBox.adFade.fadeIn(0, EASE.brake)
    this.screen.usage.start()
    this.screen.roundStart()
  }

  /** Starts the turn after a shot. Returns 1 if a person plays it. */
  nextTurn(vo: RndVO): 0 | 1 {
    const { ixo } = this
    const { isAI } = ixo.gameLogic.curPlayer
    ixo.switchState(isAI ? ixo.stAimRP : ixo.stAim, 0, turnOf(vo))
    return isAI ? 0 : 1
  }

  /** Undoes the last stroke. Returns false when there is none. */
  undo(): boolean {
    const { ixo, screen } = this
    const { undoVO } = ixo.gameLogic
    if (!undoVO) return false
    screen.startVO.ui = screen
    ixo.stShootRun.resetGame()
    ixo.gameLogic.undoGame()
    ixo.stAim.resetGame()
    this.#show()
    ixo.switchState(null)
    const { placeCue = 0, pickUpCue: pickUp = 0 } = undoVO
    ixo.ixoForm.setFrameout(UNDO_DELAY, () => ixo.switchState(ixo.stAim, 0, { placeCue, pickUp }), this)
    return true
  }
  /** Saves the table to a file, for level designers. */
  savePosition() {
    if (this.hasDesktopTools) this.ixo.gameLogic.saveRoundToFile()
  }
}
