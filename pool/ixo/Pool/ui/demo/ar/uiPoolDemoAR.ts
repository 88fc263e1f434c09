import type { Ixo } from '../../../game/ixo.ts'
import { TutorialScreen } from '../tutorialScreen.ts'

/** The group of a player who has only the 8 left. */
const BLACK = 2

/** The tutorial on a real surface: one guided shot, which ends it whatever the balls do. */
export class uiPoolDemoAR extends TutorialScreen {
  protected startLesson() {
    const { ixo } = this
    const logic = ixo.lgcDemo
    // The shot that the lesson asks for must be no foul.
    logic.curState = logic.st_hitBall
    logic.curPlayer.setBallType(BLACK)
    logic.curHitType = BLACK
    ixo.switchState(ixo.stAim, 0, { placeCue: 1, pickUp: 0, showLine: 1 })
    this.showButtons()
  }

  override shotJudged() {
    this.page.setCookie('QEVDEMO', 'ARDemo', 'DONE', 0)
    this.finish({ AR: 1 })
  }
}

export default (ixo: Ixo) => {
  ixo.uiDemoUIClass ??= uiPoolDemoAR
}
