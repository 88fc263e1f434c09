/*
 * Shows an album in the viewer that AlbumScreen provides, with a hint about the photo menu in the
 * bar when the album is the player's own. One record serves as both the pictures and the album.
 */
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { SAND } from '../../css/style.ts'
import { textLine } from '../../lists/rowParts.ts'
import { AlbumScreen, type AlbumVO } from './albumScreen.ts'
import { BAR_H, type PicturesVO } from './pictureScreen.ts'

/** The photos of an album, full screen. */
class uiBrowsePhotos extends AlbumScreen {
  protected readonly menuOpensAt = 'hold'

  constructor(appEnv: AppEnv, vo: PicturesVO & AlbumVO) {
    super(appEnv, vo, vo)
    const style = { size: 30, color: SAND, align: 1, shrink: true } as const
    const tip = textLine('Tip', [160, BAR_H / 2], 'FW-320', appEnv.cssLib.txt.长按可设置或删除, style)
    // The hint begins at 160, just past the counter, which ends at 34 + 120 = 154.
    if (this.isOwn) this.uiBox.requireItem('Bar').appendNewChild(tip)
  }
  protected get failure() {
    return this.appEnv.cssLib.txt.error.检查网络
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiBrowsePhotos: PicturesVO & AlbumVO
  }
}
export default screen('uiBrowsePhotos', uiBrowsePhotos)
