import { faultOfLayout } from '#pool/data/dlc/coinLayout.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { MiniGameStage } from '../../game/story/miniGameStage.ts'
import { PushScreen } from './pushScreen.ts'

/** The screen of the gravity stages. */
class uiGrvStory extends PushScreen {
  protected get playState() {
    return this.ixo.stGrvGame
  }
  /** These rules have no rack. */
  protected override faultOfStage(stage: MiniGameStage) {
    const { balls, initBalls } = stage.rule
    return faultOfLayout({ ...stage.rule, balls: balls ?? initBalls ?? [] })
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiGrvStory
}
