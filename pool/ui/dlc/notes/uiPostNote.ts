/*
 * Collects text and pictures for a note and posts them once each picture has its name from the
 * server. `pics` is the shared state: choosing and removing replace the array and redraw the grid,
 * and `send` works through it. An upload answers later, so `send` is called again after each one
 * until no picture lacks a `url`, and only then does it post.
 */
import type { TQZFileObjImage } from '#host/types.ts'
import type { UploadReport } from '#pool/nt/nt_upload.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { pickPicture } from '../../forms/pickers.ts'
import { PHOTO_SIZE } from '../photos/address.ts'
import { thumbnail, tile } from '../photos/thumbnail.ts'
import { MARGIN, PostScreen } from './postScreen.ts'

interface Picture {
  img: TQZFileObjImage
  /** The server's name for the picture, once it has been uploaded. */
  url?: string
}

const MAX_PICTURES = 9
const COLUMNS = 5
const GAP = 12

/** Sizes of the copies that the server keeps: 640 pixels on the shorter side, and an eighth of that. */
export function storedSizes(w: number, h: number) {
  // Multiplying before dividing keeps the shorter side exact: 1024 x 768 gives 853 x 640 and 106 x
  // 80. A smaller picture is scaled up. Both sides must be above 0, or the division gives NaN.
  const shorter = Math.min(w, h)
  return [640, 80].map(side => ({
    tag: `_${side}`,
    w: Math.floor((w * side) / shorter),
    h: Math.floor((h * side) / shorter),
  }))
}

/** Writes a note with up to nine pictures. */
class uiPostNote extends PostScreen {
  pics: Picture[] = []

  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.#showPictures()
  }
  protected _createUI() {
    const { note } = this.txt
    return this.newPage({
      title: note.发布情报,
      right: this.postButton(note.发布),
      rows: [this.textField(300, { wrap: 1, hint: note.写点什么 }), { id: 'Pictures', w: 'FW', h: 300 }],
    })
  }

  choosePic() {
    pickPicture(this, 'choosePhoto', PHOTO_SIZE, img => {
      this.pics = [...this.pics, { img }].slice(0, MAX_PICTURES)
      this.#showPictures()
    })
  }
  removePic(picture: Picture) {
    this.pics = this.pics.filter(other => other !== picture)
    this.#showPictures()
  }
  #showPictures() {
    const { pics } = this
    const grid = this.uiBox.requireItem('Pictures')
    // Five tiles have only four gaps between them, so one GAP is added before dividing. With 688
    // between the margins the pitch is 140 and a tile 128: 5 * 128 + 4 * 12 = 688.
    const pitch = (this.css.scrW - 2 * MARGIN + GAP) / COLUMNS
    const size = pitch - GAP
    const cell = (i: number) =>
      [MARGIN + (i % COLUMNS) * pitch + size / 2, Math.floor(i / COLUMNS) * pitch + size / 2] as const
    grid.clearChildren()
    pics.forEach((picture, i) => {
      const address = picture.img.getResURL()
      grid.appendNewChild(thumbnail(`Pic${i}`, cell(i), size, address, () => this.removePic(picture)))
    })
    if (pics.length < MAX_PICTURES)
      grid.appendNewChild(tile('BtnPic', cell(pics.length), size, 'photo', () => this.choosePic()))
  }

  /** Uploads the pictures that the server lacks, one after the other, and then posts. */
  protected send(text: string) {
    const { appEnv, pics } = this
    const next = pics.find(({ url }) => !url)
    // The calls for later pictures find the waiting dialogue already open and leave it.
    if (appEnv.curPmt !== appEnv.dlgWait) appEnv.busy(this.txt.tips.正在发布)
    if (!next) {
      const pic = pics.flatMap(({ url }) => url ?? [])
      appEnv.data.note.NT_PostNote({ text, ...(pic.length > 0 && { pic }) }, this.OnPostDone, this)
      return
    }
    const func = (...[result, name]: UploadReport) => {
      // Pictures uploaded before the failure keep their `url`, so another try goes on with the one
      // that failed.
      if (result === 'NTError') this.fail()
      if (result !== 'ResizeDone') return
      next.url = name
      this.send(text)
    }
    const { img } = next
    const upload = { func, funcObj: this, kind: 'nte', sizes: storedSizes(img.getW(), img.getH()) } as const
    appEnv.data.tcpImage.sendImage(Object.assign(img, upload))
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiPostNote: NoRecord
  }
}
export default screen('uiPostNote', uiPostNote)
