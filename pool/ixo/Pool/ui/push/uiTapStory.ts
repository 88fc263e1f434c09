import type { Ixo } from '../../game/ixo.ts'
import { PushScreen } from './pushScreen.ts'

/** The screen of tap stages, on the menus' own table or in AR. */
class uiTapStory extends PushScreen {
  protected override readonly hasCover = false

  protected get playState() {
    return this.ixo.stTapGame
  }
  protected override menuImage() {
    return 'btn_menu'
  }
  protected override showsBestFilm(won: boolean) {
    return won
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiTapStory
}
