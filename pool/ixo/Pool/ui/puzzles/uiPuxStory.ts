import type { Ixo } from '../../game/ixo.ts'
import type { PuzzleStage } from '../../game/puzzles/puzzleStage.ts'
import { MiniGameScreen } from '../miniGame/miniGameScreen.ts'

/** The screen of the pop-grid game. */
class uiPuxStory extends MiniGameScreen<PuzzleStage> {
  protected get logic() {
    return this.ixo.lgcPux
  }
  protected get playState() {
    return this.ixo.stPuxGame
  }
  /** The pop-grid game has no score. */
  protected override scoreText() {
    return ''
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiPuxStory
}
