import type { Flag } from '#host/hud/types.ts'
import type { AlbumPhoto } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { showMenu } from '../../forms/pickers.ts'
import { PictureScreen, type PicturesVO } from './pictureScreen.ts'

export interface AlbumVO {
  userId: string | null
  /** The photos in the order in which they are shown. The first one is the head photo. */
  imgIds: readonly AlbumPhoto[]
  /** With 1, a long press opens the menu on the player's own album. */
  isOpenPmt?: Flag
}

/** Ticks after which a press is a long one. */
const LONG_PRESS = 60

/** A viewer whose long press, on the player's own album, makes a photo the avatar or deletes it. */
export abstract class AlbumScreen extends PictureScreen {
  #timer = 0
  #isLongPress = false

  constructor(
    appEnv: AppEnv,
    pictures: PicturesVO,
    readonly album: AlbumVO,
  ) {
    super(appEnv, pictures)
  }
  protected abstract readonly menuOpensAt: 'hold' | 'release'
  /** The message for a change that has failed. */
  protected abstract get failure(): string

  protected get isOwn() {
    return this.album.userId === this.appEnv.data.main.userId
  }

  protected override OnBackground(msg: number) {
    const { form } = this.appEnv
    form.clearTimeout(this.#timer)
    if (msg === 0) this.#isLongPress = false
    if (msg === 0 && this.isOwn && this.album.isOpenPmt)
      this.#timer = form.setFrameout(LONG_PRESS, this.#onLongPress, this)
    if (!this.#isLongPress) super.OnBackground(msg)
    else if (msg === 1 && this.menuOpensAt === 'release') this.showTextMsgMenu()
  }
  #onLongPress() {
    this.#isLongPress = true
    if (this.menuOpensAt === 'hold' && !this.deadOut) this.showTextMsgMenu()
  }

  showTextMsgMenu() {
    const { txt } = this.appEnv.cssLib
    const index = this.pager.curPicIdx
    const photo = this.album.imgIds[index]
    if (!photo) return
    const refuse = (info: string) => this.appEnv.inform(info)
    showMenu(this, [
      [txt.设置为头像, () => (index ? this.setHead(photo) : refuse(txt.tips['当前已是头像！']))],
      [txt.删除, () => (index ? this.removePhoto(photo) : refuse(txt.tips.头像不可删除)), [1, 0, 0, 1]],
    ])
  }
  setHead({ url }: AlbumPhoto) {
    const { data, cssLib } = this.appEnv
    const { tips } = cssLib.txt
    this.appEnv.busy(tips.设置头像中)
    data.editUserInfo.NTSetUserAlbumPhoto(
      'ResizeDone',
      url,
      end => this.#report(end, tips.设置头像成功),
      this,
    )
  }
  removePhoto({ id }: AlbumPhoto) {
    const { editUserInfo } = this.appEnv.data
    const { tips } = this.appEnv.cssLib.txt
    const albumPhotos = editUserInfo.myUserInfo?.albumPhotos.filter(photo => photo.id !== id)
    this.appEnv.busy(tips.删除照片中)
    editUserInfo.NTSetUserInfo({ albumPhotos }, end => this.#report(end, tips.删除照片成功), this)
  }
  #report(end: 'Done' | 'NTError', success: string) {
    if (end === 'Done') this.appEnv.inform(success, () => this.closeUI())
    else this.appEnv.inform(this.failure)
  }
}
