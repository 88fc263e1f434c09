/*
 * Turns overlay descriptions from a video script into items on top of the recorded picture.
 * showOverlay asks lookOf for the item's content, adds position and two fades, and hands the
 * caller a function that starts the second fade. Positions are shares of the video's size in
 * Setting, as are the sizes of badges and videos, while text sizes are used as given.
 */
import type { AnimationDesc, Color, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { IXOUI, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { FadeVO, ObjVO } from '../../game/replay/videoScript.ts'
import type { BageBag } from '../badges/bag.ts'

type Overlay<Type> = Extract<ObjVO, { type: Type }>
interface Setting {
  ixo: Ixo
  bages: BageBag
  /** Size of the recorded video. */
  w: number
  h: number
}

const FADE_TICKS = 10
/** Badges have the size for a full page, and are shown smaller in a video. */
const BADGE_SCALE = 2 / 3

const fadeFrom = ({ pos = [0, 0], scale = 1, alpha = 0 }: FadeVO = {}): AnimationDesc => ({
  type: 'std',
  play_mode: 1,
  pos_mode: 1,
  fade_pos: pos,
  fade_scale: scale,
  fade_alpha: alpha,
})

/** Adds an overlay to the box and fades it in. Returns a function that fades it out, or null for an unknown type. */
export function showOverlay(box: Item, obj: ObjVO, setting: Setting): (() => void) | null {
  const look = lookOf(obj, setting)
  if (!look) return null
  const { pos, fadeIn, fadeOut, show = 0 } = obj
  const leaving: AnimationDesc = {
    ...fadeFrom(fadeOut),
    OnFadeDone() {
      // An overlay with its own fadeOut stays a child of the box after fading, since its final
      // alpha need not be 0.
      if (!fadeOut) box.removeChild(item)
    },
  }
  // With a video of 1280 by 720, a pos of [0.5, 0.25] becomes [640, 180].
  const item = box.appendNewChild({
    ...look,
    pos: [pos[0] * setting.w, pos[1] * setting.h],
    display: 0,
    anis: [fadeFrom(fadeIn), leaving],
  })
  // Fades are addressed by their place in anis: 0 enters, 1 leaves.
  item.requireAni(0).fadeIn(fadeIn?.time ?? FADE_TICKS, fadeIn?.style)
  if (show > 0) item.requireAni(0).setPause(show)
  return () => item.requireAni(1).fadeOut(fadeOut?.time ?? FADE_TICKS, fadeOut?.style)
}

function lookOf(obj: ObjVO, setting: Setting): ItemDesc | null {
  switch (obj.type) {
    case 'text':
      return textLook(obj.text, obj.size, obj.color ?? WHITE, obj.ah, obj.av)
    case 'image':
      return imageLook(obj)
    case 'user':
      return userLook(obj, setting)
    case 'bage':
      return badgesLook(obj, setting)
    case 'video':
      return videoLook(obj, setting)
    default:
      return null
  }
}

const textLook = (text: string, size: number, color: Color, ah: number, av: number): ItemDesc => ({
  type: 'icon',
  w: 100,
  h: size,
  anchor_h: ah,
  anchor_v: av,
  obj: { type: 'text', text, font_size: size, color, align_h: ah, align_v: av },
})

const imageLook = ({ tex, spl, image, ah, av }: Overlay<'image'>): ItemDesc => ({
  type: 'icon',
  auto_size: 1,
  anchor_h: ah,
  anchor_v: av,
  obj: { type: 'image', tex_url: tex, spl, image },
})

function userLook({ userId, size }: Overlay<'user'>, { ixo: { appEnv } }: Setting): ItemDesc {
  const user = appEnv.data.users.getUserInfo(userId)
  // The name is added twice, dark and 2 units off first, then white, which gives it a shadow. size
  // replaces only the height from textLook; the font stays at 30.
  const name = (y: number, color: Color) => ({
    ...textLook(user.userName, 30, color, 0, 1),
    pos: [60, y],
    h: size,
  })
  return {
    children: [
      name(2, [0, 0, 0, 0.7]),
      name(0, WHITE),
      {
        type: 'icon',
        w: 120,
        h: 120,
        ...MID,
        obj: { type: 'image', spl: IXOUI, image: 'icon_100_user' },
        children: [appEnv.cssLib.boxUserR([0, 0], 'UserPic', 92, user)],
      },
    ],
  }
}

function badgesLook(obj: Overlay<'bage'>, { ixo, bages, ...video }: Setting): ItemDesc {
  // A width of 768 gives a scroll box of 1152, which the scale of 2/3 brings back to 768.
  const [w, h] = [obj.w * video.w, obj.h * video.h]
  return {
    w,
    h,
    children: [
      { type: 'scrollbox', id: 'HudBages', w: w / BADGE_SCALE, h: h / BADGE_SCALE, scale: BADGE_SCALE },
    ],
    OnCreate() {
      ixo.utBages.addBages(this.requireItem<ScrollBox>('HudBages'), bages, true)
    },
  }
}

/** A video in the picture. It plays when it has loaded and faded in. */
function videoLook({ w, h, video, loop, playOnLoad }: Overlay<'video'>, setting: Setting): ItemDesc {
  // Whichever comes last, loading or the end of the fade-in, starts the video. With playOnLoad it
  // is due from the beginning, so loading alone starts it.
  let [isLoaded, isDue] = [false, !!playOnLoad]
  return {
    type: 'icon',
    w: w * setting.w,
    h: h * setting.h,
    obj: { type: 'video', alpha: 1, loop },
    OnCreate() {
      // Set before the video is opened, so that the end of loading can't be missed.
      this.requireObj().onVideoLoadDone = () => {
        isLoaded = true
        if (isDue) this.play()
      }
      this.openVideo(video)
    },
    OnFadeDone(show) {
      // The end of a fade-out is ignored, and so is a fade-in once the video is due, so it isn't
      // started twice.
      if (!show || isDue) return
      isDue = true
      if (isLoaded) this.play()
    },
  }
}
