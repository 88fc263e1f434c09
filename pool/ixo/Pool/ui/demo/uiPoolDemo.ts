import type { Ixo } from '../../game/ixo.ts'
import { TutorialScreen } from './tutorialScreen.ts'

/** The tutorial on the usual table: the first lesson alone, or all others one after the other. */
class uiPoolDemo extends TutorialScreen {
  protected startLesson() {
    const { ixo } = this
    // Only the AR lesson uses the ring.
    ixo.lgcDemo.cueMark?.setDisplay(0)
    this.curDemo = this.startVO.demo ? 'stDemoAim2' : 'stDemoAim'
    ixo.switchState(ixo[this.curDemo], 0, {})
  }
}

export default (ixo: Ixo) => {
  ixo.uiDemoUIClass ??= uiPoolDemo
}
