import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { MID, onTap, picture, smart } from '../../css/layers.ts'
import { BLACK, UI } from '../../css/style.ts'
import { uiPadUIStd } from '../../frames/uiPadUIStd.ts'
import { textLine } from '../../lists/rowParts.ts'
import { pictureURL } from './address.ts'
import { Pager, type Paging } from './pager.ts'

export interface PicturesVO {
  /** Names of stored pictures, or whole addresses. */
  pics: readonly string[]
  idx: number
  /** Size suffixes of the files. An empty `picSize` is the original; thumbnails are "64" by default. */
  picSize?: string
  thmbSize?: string
  /** True when `pics` are files of this device. */
  isLocal?: boolean
}

export const BAR_H = 100

/** Pictures on a black page, one at a time, with a counter and a save button. A tap closes it. */
export abstract class PictureScreen extends uiPadUIStd {
  readonly pager: Pager
  /** True when a press has caught the pictures while they moved. That is the next flick, not a tap. */
  #pressedInMove = false

  constructor(
    appEnv: AppEnv,
    readonly pictures: PicturesVO,
  ) {
    super(appEnv)
    const count = pictures.pics.length
    this.pager = new Pager(this.uiBox.requireItem('Pictures'), this.paging(), {
      count,
      addresses: index => this.addressesOf(pictures.pics[index] ?? ''),
      shown: index => {
        this.uiBox.findItemById('Counter')?.setText(`${index + 1}/${count}`)
        this.uiBox.findItemById('Bar')?.setDisplay(1)
      },
    })
  }
  protected paging(): Paging {
    return { gap: 10, flick: 15, maxScale: 2, maxPinch: Number.POSITIVE_INFINITY }
  }
  protected addressesOf(name: string): readonly [picture: string, thumbnail: string] {
    const { picSize, thmbSize, isLocal } = this.pictures
    if (isLocal) return [name, '']
    const css = this.appEnv.cssLib
    return [pictureURL(css, name, picSize), pictureURL(css, name, thmbSize || '64')]
  }

  protected _createUI(): Item {
    const { appEnv } = this
    const [w, h] = appEnv.scrSize
    appEnv.enterMultiTouch()
    return this.newBox({
      clip: 1,
      children: [
        {
          type: 'icon',
          w,
          h,
          ui_event: 1,
          obj: { type: 'box', color: BLACK },
          OnClick: msg => this.OnBackground(msg),
        },
        { id: 'Pictures', w, h },
        ...this.bar(),
      ],
      OnFree: () => appEnv.leaveMultiTouch(),
    })
  }
  protected bar(): ItemDesc[] {
    const h = BAR_H + this.appEnv.cssLib.uiBottomGap
    const save: ItemDesc = {
      type: 'key',
      id: 'BtnSave',
      pos: ['FW-66', BAR_H / 2],
      w: 120,
      h: BAR_H,
      ...MID,
      alpha: 0.8,
      down_scale: 0.95,
      state_up: smart(picture(UI, 'ui_btn_save', 64)),
      ...onTap(() => this.savePic()),
    }
    const counter = textLine('Counter', [34, BAR_H / 2], 120, '', { size: 34, shrink: true })
    return [
      {
        type: 'icon',
        id: 'Bar',
        pos: [0, `FH-${h}`],
        w: 'FW',
        h,
        display: 0,
        ui_event: 1,
        obj: { type: 'box', color: [0, 0, 0, 0.45] },
        children: [{ ...counter, alpha: 0.8 }, save],
        OnClick() {},
      },
    ]
  }
  override _OnFrmShowed() {
    this.pager.setPicIdx(this.pictures.idx)
  }

  /** Handles touches of the background: 0 pressed, 1 released, 2 taken over by a drag. */
  protected OnBackground(msg: number) {
    if (msg === 0) this.#pressedInMove = this.pager.isMoving
    else if (msg === 1 && !this.#pressedInMove) this.closeUI()
  }

  savePic() {
    const { appEnv } = this
    const { System } = this.page.tqz
    const { tips } = appEnv.cssLib.txt
    const { picURL, picLoaded } = this.pager.current
    const name = picURL.toLowerCase().includes('.png') ? 'PhotoPice.png' : 'PhotoPice.jpg'
    const saved = (ok: unknown) => appEnv.dlgNotify.showNotify(ok ? tips.图片保存成功 : tips.图片保存失败)
    if (picLoaded && System.saveFileToTemp(picURL, name))
      System.saveImageToPhotosAlbum(System.getAbsolutePath(`temp://${name}`), saved, appEnv)
    else saved(false)
  }
}
