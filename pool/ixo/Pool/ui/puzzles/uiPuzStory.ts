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
  /** Its starts are counted with the other mini-games, its ends apart. */
  protected override logEnd() {
    this.logName = 'PUZ'
    super.logEnd()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiPuzStory
}
