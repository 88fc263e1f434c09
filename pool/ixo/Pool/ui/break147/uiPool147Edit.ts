import type { Ixo } from '../../game/ixo.ts'
import { errorOf } from '../../game/rules/roundCheck.ts'
import { FAST_FORWARD } from '../../game/screen.ts'
import { checkTable } from '../../game/snooker/position.ts'
import { asPosition, Saves } from '../../game/snooker/saves.ts'
import type { Stars } from '../../game/story/stageRecord.ts'
import { BreakScreen, type BreakStage } from './breakScreen.ts'

/** The test game of the snooker editor: a single break that saves no progress. */
class uiPool147Edit extends BreakScreen {
  protected readonly logic = this.ixo.lgc147Edit

  /** A designer can also test a table on which balls are missing. */
  protected override faultOfStage({ rule }: BreakStage) {
    return errorOf(checkTable, rule)
  }
  protected override layTable(kind: number) {
    super.layTable(kind, asPosition(this.startVO.saved) ?? undefined)
  }
  protected override showStage() {
    super.showStage()
    this.item('PveStageNum').setText('')
  }
  override showOverState() {
    new Saves(this.page, this.startVO.codeName ?? '').write(null)
    this.startVO.saved = null
    super.showOverState()
  }
  protected override winStars(): Stars {
    const [{ allLegal, maxCombo }] = this.logic.playerBages
    return [allLegal ? 1 : 0, maxCombo > 10 ? 1 : 0]
  }
  protected override recordWin() {}
  /** After an undo, the first aim and the hints of the stage come again, so that the designer can test them. */
  protected override undoAim() {
    this.ixo.stAim.resetGame()
  }
  /** Speeds up the shot. The button stays visible until the shot ends. */
  override speedUpOn() {
    this.ixo.gameEnv.game.setUpdateTime(FAST_FORWARD)
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiPool147Edit
}
