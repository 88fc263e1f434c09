import type { Ixo } from '../../game/ixo.ts'
import type { PuzzleStage } from '../../game/puzzles/puzzleStage.ts'
import { MiniGameScreen } from '../miniGame/miniGameScreen.ts'

/** The screen of the odd ball. */
class uiDifStory extends MiniGameScreen<PuzzleStage> {
  protected get logic() {
    return this.ixo.lgcDif
  }
  protected get playState() {
    return this.ixo.stDifGame
  }
  /** The figures are in sight while the rules are read. */
  protected override showStage() {
    super.showStage()
    this.playState.resetCam()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiDifStory
}
