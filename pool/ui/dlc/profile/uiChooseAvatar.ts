/*
 * Offers the built-in pictures in a grid and stores the one the player confirms. The cells are
 * added when the screen is shown. A tap asks first, then #choose sends the path and waits behind
 * the busy dialog for the result.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { screen } from '../../app/screens.ts'
import { centredButton, onTap } from '../../css/layers.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { gridRows } from '../../lists/grid.ts'
import { portrait } from '../../lists/rowParts.ts'

/**
 * Index 0 is falsy and adds no number, so the paths run 'avt/user', 'avt/user1' and so on up to
 * 'avt/user10'.
 */
const AVATARS = Array.from({ length: 11 }, (_, i) => `avt/user${i || ''}`)
const COLUMNS = 3

/** The built-in head pictures. */
class uiChooseAvatar extends uiPadUIPage {
  protected _createUI() {
    return this.newPage({ title: this.txt.选择头像 })
  }
  override _OnFrmShowed() {
    // Cells are square: a width of 720 gives cells of 240 with pictures of 190.
    const size = this.css.scrW / COLUMNS
    const cells = AVATARS.map(
      (photo, i): ItemDesc => ({
        ...centredButton([0, 0], `Avatar${i}`, size, size),
        down_scale: 0.95,
        children: [portrait(this.css, [0, 0], size - 50, { photo })],
        ...onTap(() => this.appEnv.ask(this.txt.是否更换头像, () => this.#choose(photo))),
      }),
    )
    this.listBox.addItems(gridRows(cells, COLUMNS, size, size))
  }
  #choose(photo: string) {
    const { appEnv } = this
    const { tips, error } = this.txt
    appEnv.busy(tips.设置头像中)
    appEnv.data.editUserInfo.NTSetAvatar(
      photo,
      result => {
        // The wait ends for either result. After a failure the screen stays open for another
        // choice.
        appEnv.endBusy()
        if (result === 'Done') this.closeUI()
        else appEnv.tell(error.网络错误, error.检查网络)
      },
      appEnv,
    )
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiChooseAvatar: NoRecord
  }
}
export default screen('uiChooseAvatar', uiChooseAvatar)
