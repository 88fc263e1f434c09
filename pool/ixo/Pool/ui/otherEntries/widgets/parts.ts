import type { Animation, AnimationDesc, Color, DrawableDesc, Item, ItemDesc, Size } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'

export const CRUI = 'ixo/Pool/images/crui.spl'
export const GRAY: Color = [0.7, 0.7, 0.7, 1]
export const shader = (isGray: unknown) => (isGray ? 'shader://ImageGray' : 'shader://Image')

export const image = (spl: string, name: string, more: object = {}): DrawableDesc => ({
  type: 'image',
  spl,
  image: name,
  ...more,
})
/** A white text, vertically centred. */
export const text = (words: string, size: number, more: object = {}): DrawableDesc => ({
  type: 'text',
  text: words,
  color: WHITE,
  font_size: size,
  align_v: 1,
  ...more,
})
/** An item that only shows something. `pos` is its top left corner. */
export const part = (
  id: string,
  pos: Place,
  w: Size,
  h: Size,
  obj?: DrawableDesc,
  more: ItemDesc = {},
): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h,
  obj,
  ui_event: 0,
  ...more,
})
/** A square item. `pos` is its middle. */
export const square = (id: string, pos: Place, size: number, obj: DrawableDesc, more: ItemDesc = {}) =>
  part(id, pos, size, size, obj, { ...MID, ...more })
export const clipBox = (pos: Place, w: number, h: number, children: ItemDesc[]) =>
  part('', pos, w, h, undefined, { clip: 1, children })
/** Settings of a button that shrinks while it is pressed. */
export const shrinking = (sound: string) => ({ down_scale: 0.95, audio_down: sound }) as const

/** An animation that fades an item in, from `dx` beside its place. */
export const fade = (ticks: number, dx = 0, scale = 1, alpha = 0): AnimationDesc => ({
  type: 'std',
  id: 'AdFade',
  play_mode: 1,
  ani_time: ticks,
  fade_pos: [dx, 0, 0],
  fade_scale: scale,
  fade_alpha: alpha,
})
export const MOVE: AnimationDesc = { type: 'std', id: 'AdMove', play_mode: 0 }
export const SCALE: AnimationDesc = { type: 'tmfx', id: 'AdSize', mode: 2 }
export const ROTATE: AnimationDesc = { type: 'tmfx', id: 'AdRot', mode: 1 }
export const flash = (speed: number, alpha: number, play: 0 | 1): AnimationDesc => ({
  type: 'flash',
  id: 'AdFlash',
  speed,
  color: [1, 1, 1, alpha],
  play,
})

/** An animation of the item itself. Its children may have animations with the same id. */
export function handle(item: Item, id: string): Animation {
  for (let i = 0; ; i++) {
    const animation = item.requireAni(i)
    if (animation.id === id) return animation
  }
}
/** Hides the item, and fades it in after `pause` ticks. */
export function appear(item: Item, ticks: number, pause: number) {
  const adFade = handle(item, 'AdFade')
  adFade.stop()
  item.setDisplay(0)
  adFade.fadeIn(ticks)
  adFade.setPause(pause)
}
export const scaleTo = (item: Item, scale: number, ticks: number) =>
  handle(item, 'AdSize').startAni(1, [scale, scale, 1], ticks)

/** Prepares a scale animation for pulsing. Its value becomes a phase, and the item's size changes from `min` to 1. */
export function setPulse(adSize: Animation, min: number) {
  adSize.setMinLimit(0, [min, min, 1])
  adSize.setMaxLimit(0, [1, 1, 1])
  adSize.setCurValue([0, 0, 0])
  adSize.setFilter(1)
}
export const startPulse = (adSize: Animation) => adSize.startAni(2, [0.05, 0.05, 0])
/** Ends the pulsing at full size. */
export function endPulse(adSize: Animation) {
  const phase = adSize.getCurValue()[0] % (2 * Math.PI)
  adSize.setCurValue([phase, phase, 0])
  adSize.startAni(1, [Math.PI / 2, Math.PI / 2, 0], 0)
}

/** Moves one item while another turns like a rolling ball. At the end, that one is upright again. */
export function roll(moved: Item, to: readonly number[], turned: Item) {
  const adMove = handle(moved, 'AdMove')
  const adRot = handle(turned, 'AdRot')
  adMove.OnAniDone = () => {
    const angle = adRot.getCurValue()[2]
    adRot.stop()
    adRot.setCurValue([0, 0, angle - Math.floor(angle / Math.PI) * Math.PI])
    adRot.startAni(1, [0, 0, 0], 0)
  }
  adMove.startAniEx(to, 1, 1, 25)
  adRot.startAni(2, [0, 0, -0.2])
}
