import type { Ixo } from './ixo.ts'
import { GameUI, type StartVO } from './screen.ts'

class EmptyScreen extends GameUI {
  protected _createUI() {
    return this.newBox({})
  }
  protected beginPlay() {}
}

/** For tests: gives the module a game screen with default behaviour, except for these members. */
export function stubScreen(ixo: Ixo, startVO: StartVO, members: Partial<GameUI> = {}): GameUI {
  return Object.assign(new EmptyScreen(ixo, ixo.appEnv, startVO), members)
}
