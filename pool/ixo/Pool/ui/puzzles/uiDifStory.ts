import type { Ixo } from '../../game/ixo.ts'
import type { PuzzleStage } from '../../game/puzzles/puzzleStage.ts'
import { MiniGameScreen } from '../miniGame/miniGameScreen.ts'

/** The screen of the odd-ball game. */
class uiDifStory extends MiniGameScreen<PuzzleStage> {
  protected get logic() {
    return this.ixo.lgcDif
  }
  protected get playState() {
    return this.ixo.stDifGame
  }
  /** Shows the figures already while the player reads the rules. */
  protected override showStage() {
    super.showStage()
    this.playState.resetCam()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiDifStory
}
