import type { DataChannel, TQZFileObjImage } from '#host/types.ts'
import { dataObject } from '../data/dataObject.ts'
import { type Upload, uploadLink } from './nt_upload.ts'

/** A resized copy that the server keeps. `tag` is appended to the picture's name. */
interface SavedSize {
  tag: string
  w: number
  h: number
}
export interface PictureUpload extends Upload, TQZFileObjImage {
  sizes?: readonly SavedSize[]
}

/** Sizes of the copies that the server keeps of avatars and album photos. */
export const PORTRAIT_SIZES: readonly SavedSize[] = [512, 256, 128, 64].map(size => ({
  tag: `_${size}`,
  w: size,
  h: size,
}))

/** Uploads pictures. Each is complete with "ResizeDone" and the name under which the server has it. */
class tcpImage extends uploadLink<PictureUpload> {
  protected readonly lastAnswer = 'ResizeDone'

  sendImage(picture: PictureUpload) {
    this.add(picture)
  }

  protected packHead(channel: DataChannel, picture: PictureUpload, reqId: string) {
    const { getFileName } = this.appEnv.page.tqz
    channel.packStr('Image')
    channel.packStr(picture.kind)
    channel.packStr(getFileName(picture.getFilePath()))
    channel.packStr(reqId)
    // Width and height, then target width, target height and resize mode, which are unused.
    for (const n of [picture.getW(), picture.getH(), 0, 0, 0]) channel.packInt(n)
  }
  protected sendTail(channel: DataChannel, { sizes = [] }: PictureUpload, reqId: string) {
    for (const { tag, w, h } of sizes) {
      channel.packStr('SaveSize')
      channel.packStr(reqId)
      channel.packStr(tag)
      channel.packInt(w)
      channel.packInt(h)
      channel.send()
    }
    channel.packStr('ResizeDone')
    channel.packStr(reqId)
    channel.send()
  }
}

declare module '../ui/app/data.ts' {
  interface AppData {
    tcpImage: tcpImage
  }
}
export const atStart = dataObject('tcpImage', {
  create: ({ appEnv }) => {
    const { addr, info } = appEnv.config.network.image
    return new tcpImage(appEnv, 'QEVImage', addr, info)
  },
})
