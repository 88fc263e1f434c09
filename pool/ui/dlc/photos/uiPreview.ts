import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { pictureURL } from './address.ts'
import { AlbumScreen, type AlbumVO } from './albumScreen.ts'

interface PreviewVO extends AlbumVO {
  /** Names of stored photos. */
  infos: readonly string[]
  idx: number
  /** Size suffix of the files; empty for the original. */
  viewsize?: string
}

/** Ticks until the hint about the menu appears. */
const TIP_DELAY = 60

/** A bare preview of photos, edge to edge: no bar, no thumbnails, and only a drag past the middle turns the page. */
class uiPreview extends AlbumScreen {
  protected readonly menuOpensAt = 'release'

  constructor(appEnv: AppEnv, vo: PreviewVO) {
    super(appEnv, { pics: vo.infos, idx: vo.idx, picSize: vo.viewsize }, vo)
    const showTip = () => appEnv.dlgNotify.showNotify(appEnv.cssLib.txt.长按可设置或删除)
    if (this.isOwn) appEnv.form.setFrameout(TIP_DELAY, () => this.deadOut || showTip(), this)
  }
  protected override paging() {
    return { gap: 0, flick: Number.POSITIVE_INFINITY, maxScale: 2.5, maxPinch: 2.5 }
  }
  protected override addressesOf(name: string) {
    return [pictureURL(this.appEnv.cssLib, name, this.pictures.picSize), ''] as const
  }
  protected override bar() {
    return []
  }
  protected get failure() {
    return this.appEnv.cssLib.txt.tips.网差删除照片失败
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiPreview: PreviewVO
  }
}
export default screen('uiPreview', uiPreview)
