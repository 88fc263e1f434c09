import type { Ixo } from '../../game/ixo.ts'
import type { PuzzleStage } from '../../game/puzzles/puzzleStage.ts'
import { MiniGameScreen } from '../miniGame/miniGameScreen.ts'

/** The screen of the ball shooter. */
class uiPuzStory extends MiniGameScreen<PuzzleStage> {
  protected get logic() {
    return this.ixo.lgcPuz
  }
  protected get playState() {
    return this.ixo.stPuzGame
  }
  protected override showsBestFilm(won: boolean) {
    return won
  }
  /** Logs the end under a name of its own. The start is logged like that of other mini-games. */
  protected override logEnd() {
    this.logName = 'PUZ'
    super.logEnd()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiPuzStory
}
