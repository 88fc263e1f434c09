import type { Ixo } from '../../game/ixo.ts'
import { TutorialScreen } from './tutorialScreen.ts'

/** The tutorial on the screen's own table: the first lesson alone, or the further ones in a row. */
class uiPoolDemo extends TutorialScreen {
  protected startLesson() {
    const { ixo } = this
    // Only the AR lesson has a use for the ring.
    ixo.lgcDemo.cueMark?.setDisplay(0)
    this.curDemo = this.startVO.demo ? 'stDemoAim2' : 'stDemoAim'
    ixo.switchState(ixo[this.curDemo], 0, {})
  }
}

export default (ixo: Ixo) => {
  ixo.uiDemoUIClass ??= uiPoolDemo
}
