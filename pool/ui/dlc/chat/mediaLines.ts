/*
 * Turns a picture line or a voice line into the content of its bubble: size, drawables and what a
 * tap does. A picture gets its size from the aspect known beforehand and shows a placeholder with
 * a sign until its texture loads. `OnLoad` then crops the texture, hides the sign and hands the
 * real aspect to `measured`. A voice bubble depends on `ui.player` for both its sprite and its
 * tap.
 */
import type { Drawable, ItemDesc } from '#host/hud/types.ts'
import { MID } from '../../css/layers.ts'
import { IXOUI, UI } from '../../css/style.ts'
import { pictureURL } from '../photos/address.ts'
import { bubbleSlices, type Content, type Said } from './bubble.ts'

/** Length of the shorter side of a picture's bubble; `MAX_SIDE` is the most that the longer side takes. */
const SIDE = 256
const MAX_SIDE = 450

/** A line's picture, cropped if it is too long. `measured` tells its width over its height, which is `aspect` then. */
export function pictureContent(said: Said, aspect: number, measured: (aspect: number) => void): Content {
  const { ui, line, isOwn } = said
  // Aspect 2 gives 450 x 256, since 512 is cut to `MAX_SIDE`; aspect 0.5 gives 256 x 450.
  const w = Math.round(Math.min(MAX_SIDE, SIDE * Math.max(1, aspect)))
  const h = Math.round(Math.min(MAX_SIDE, SIDE / Math.min(1, aspect)))
  const mask = isOwn ? 'img_chatpic_r' : 'img_chatpic_l'
  let sign: Drawable | undefined
  const placeholder: ItemDesc = {
    type: 'icon',
    w,
    h,
    obj: {
      type: '3x3',
      spl: IXOUI,
      image: mask,
      size3x3: bubbleSlices(isOwn),
      color: [0.16, 0.13, 0.11, 0.9],
    },
    children: [
      {
        type: 'icon',
        id: 'Loading',
        pos: [w / 2, h / 2],
        w: 64,
        h: 64,
        ...MID,
        obj: { type: 'image', spl: UI, image: 'ui_download_img_ing' },
        OnCreate() {
          sign = this.requireObj()
        },
      },
    ],
  }
  // After a failure the placeholder stays with the error sign, and `measured` is not called.
  function OnLoad(this: Drawable, ok: 0 | 1) {
    if (!ok) return sign?.setSprite('ui_download_img_error')
    const own = this.getTexW() / this.getTexH() || 1
    // The shares are the parts of the texture that fit the bubble, taken from its middle. A
    // texture of aspect 3 in a bubble of 450 x 256 keeps its full height and about 0.59 of its
    // width, starting at 0.21.
    const shareW = Math.min(1, w / h / own)
    const shareH = Math.min(1, (own * h) / w)
    this.setTexUVWH((1 - shareW) / 2, (1 - shareH) / 2, shareW, shareH)
    sign?.setColor([1, 1, 1, 0])
    measured(own)
  }
  // Without `obj` the line has no uploaded picture to ask for, so the device's own one is shown.
  const tex_url = line.obj ? pictureURL(ui.appEnv.cssLib, line.obj, '128') : line.local
  const obj = {
    type: 'mskimg',
    tex_url,
    msk_spl: IXOUI,
    msk_image: mask,
    msk3x3: bubbleSlices(isOwn),
    OnLoad,
  } as const
  const children: ItemDesc[] = [placeholder, { type: 'icon', id: 'Photo', w, h, auto_size: 0, obj }]
  return { w, h, isBare: true, children, tap: () => ui.onChatImg(line) }
}

export function voiceContent({ ui, line, isOwn }: Said): Content {
  const sprite = `voice_${isOwn ? 'r' : 'l'}${ui.player.line === line ? '_p' : ''}`
  const obj = { type: 'sprite', spl: UI, sprite, frame_speed: 0.1 } as const
  return {
    w: 105,
    h: 30,
    children: [{ type: 'icon', id: 'Voice', w: 105, h: 30, auto_size: 0, obj }],
    aside: line.voice_time ? ui.appEnv.getFormatVoiceTime(Math.floor(line.voice_time)) : '',
    tap: () => ui.player.play(line),
  }
}
