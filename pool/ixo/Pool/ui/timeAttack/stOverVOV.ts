import type { GameState, Ixo } from '../../game/ixo.ts'
import { keepTopScore } from '../story/bestScore.ts'

/** The end of the older time attack: a message with the score. Closing it stores a new best score and ends the game. */
class stOverVOV implements GameState<object> {
  readonly name = 'stOverVOV'

  constructor(readonly ixo: Ixo) {}

  enter() {
    const { appEnv, txtLib, gameLogic, uiGameUI } = this.ixo
    const { curScore = 0 } = gameLogic
    uiGameUI.hideButtons()
    uiGameUI.hideSpeedButton()
    appEnv.tell(appEnv.cssLib.txt.翠柠台球, `${txtLib['得分:']}${curScore}`, () => {
      keepTopScore(appEnv, curScore)
      uiGameUI.closeGame()
    })
  }
  leave() {}
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stOverVOV: stOverVOV
  }
}
export default (ixo: Ixo) => ixo.addState('stOverVOV', new stOverVOV(ixo))
