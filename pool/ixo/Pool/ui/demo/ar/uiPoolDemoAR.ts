import type { Ixo } from '../../../game/ixo.ts'
import { TutorialScreen } from '../tutorialScreen.ts'

/** The tutorial in AR. It has one guided shot, and ends with it, whatever the balls do. */
class uiPoolDemoAR extends TutorialScreen {
  protected startLesson() {
    const { ixo } = this
    ixo.lgcDemo.playAtBlack()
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
