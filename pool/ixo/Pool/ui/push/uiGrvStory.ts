import { faultOfLayout } from '#pool/data/dlc/coinLayout.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { MiniGameStage } from '../../game/story/miniGameStage.ts'
import { PushScreen } from './pushScreen.ts'

/** The screen of gravity stages. */
class uiGrvStory extends PushScreen {
  protected get playState() {
    return this.ixo.stGrvGame
  }
  /** Without a list of balls, a gravity stage has none, since it has no rack. */
  protected override faultOfStage(stage: MiniGameStage) {
    const { balls, initBalls } = stage.rule
    return faultOfLayout({ ...stage.rule, balls: balls ?? initBalls ?? [] })
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiGrvStory
}
