import type { GameState, Ixo } from '../../../game/ixo.ts'
import { TURN_SOUND } from '../../aim/aimTurn.ts'
import { detachTable } from '../../shot/detach.ts'
import { tutorialOf } from '../tutorialScreen.ts'

/** A note about the master view between two lessons. The table stays as the last shot left it. */
class stDemoNote implements GameState<object> {
  readonly name = 'stDemoNote'

  constructor(readonly ixo: Ixo) {}

  enter() {
    const { ixo } = this
    const screen = tutorialOf(ixo)
    detachTable(ixo)
    ixo.ixoForm.setTimeout(TURN_SOUND, ixo.lgcDemo.commitSwitch, ixo.lgcDemo)
    screen.hints.readOut('middle', ixo.txtLib.Demo.大师说明, () => {
      screen.hints.hideHintBox()
      screen.nextDemo()
    })
  }
  leave() {}
}

declare module '../../../game/ixo.ts' {
  interface Ixo {
    stDemoNote: stDemoNote
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoNote', new stDemoNote(ixo))
