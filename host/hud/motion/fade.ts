/*
 * Fades an item by laying a veil of offset, scale and alpha over its own pose. `#fade` picks the
 * start and begins a run, `show` keeps the share reached, and `addTo` works the veil into the
 * drawn pose. Way 1 leads to the item's own pose, way 2 to the far one, and 0 adds nothing.
 */
import type { Pose } from '../pose.ts'
import type { AnimationDesc, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { Ani, axes, between } from './ani.ts'

/** What a fade adds to the item's own pose. */
interface Veil {
  x: number
  y: number
  sx: number
  sy: number
  alpha: number
}
const NONE: Veil = { x: 0, y: 0, sx: 1, sy: 1, alpha: 1 }

/** Brings its item from a far pose to its own, or there and out of sight. */
export class Fade extends Ani {
  readonly fades = true
  /** Counted from the item's place, or a place in the parent; none leaves the place. */
  #farPos: Vec | null
  #offset: boolean
  readonly #farScale: readonly [number, number]
  readonly #farAlpha: number
  #restPos: Vec | null = null
  #way: 0 | 1 | 2 = 0
  /** None: from the far pose. */
  #start: Veil | null = null
  #share = 0

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    this.#farPos = desc.fade_pos ?? null
    this.#offset = (desc.pos_mode ?? 1) === 1
    this.#farScale = axes(desc.fade_scale ?? 1)
    this.#farAlpha = desc.fade_alpha ?? 0
  }

  #far(): Veil {
    const [sx, sy] = this.#farScale
    const far = { x: 0, y: 0, sx, sy, alpha: this.#farAlpha }
    if (this.#farPos) {
      // A place in the parent is turned into an offset: with the item at 40, a far place of 100
      // gives 60.
      far.x = (this.#farPos[0] ?? 0) - (this.#offset ? 0 : (this.carrier?.x ?? 0))
      far.y = (this.#farPos[1] ?? 0) - (this.#offset ? 0 : (this.carrier?.y ?? 0))
    }
    return far
  }
  #veil(): Veil {
    if (this.#way === 0) return NONE
    const from = this.#start ?? this.#far()
    const to = this.#way === 1 ? NONE : this.#far()
    const s = this.#share
    return {
      x: between(from.x, to.x, s),
      y: between(from.y, to.y, s),
      sx: between(from.sx, to.sx, s),
      sy: between(from.sy, to.sy, s),
      alpha: between(from.alpha, to.alpha, s),
    }
  }

  override addTo(pose: Pose) {
    if (this.#way === 0) return
    const veil = this.#veil()
    pose.x += veil.x
    pose.y += veil.y
    pose.sx *= veil.sx
    pose.sy *= veil.sy
    // A curve that overshoots, such as 5, could otherwise take the alpha below 0 on the way out.
    pose.alpha *= Math.max(0, veil.alpha)
    if (this.#way === 1 && this.waiting) pose.hidden = true
  }

  #fade(way: 1 | 2, time: number | undefined, curve: number | undefined) {
    const { carrier: item } = this
    if (!item) return
    let start: Veil | null = way === 1 ? null : NONE
    for (const motion of item.motions) {
      if (!(motion instanceof Fade) || motion.#way === 0) continue
      // A visible item goes on from where the running fade has brought it, so it doesn't jump. The
      // veil must be read before `stop`, which sets the way to 0.
      if (item.display) start = motion.#veil()
      if (motion !== this) motion.stop()
    }
    if (way === 1 && this.#restPos) {
      const { x, y } = item
      item.setPos(this.#restPos)
      this.#restPos = null
      // Keeps the drawn place while the item itself moves: from 10 with an offset of 5 to a rest
      // place of 30, the offset becomes -15, and both give 15.
      if (start) start = { ...start, x: start.x + x - item.x, y: start.y + y - item.y }
    }
    this.#way = way
    this.#start = start
    this.#share = 0
    this.startRun(time, curve)
    if (way === 1) item.show(true)
    item.posed()
  }
  protected override show(share: number): undefined {
    this.#share = share
    this.carrier?.posed()
  }
  protected override ended() {
    const { world, carrier: item } = this
    // Read before `#rest` clears the way. Hiding also comes before it, since without the veil the
    // item would be back at its full pose.
    const show = this.#way === 1 ? 1 : 0
    if (!show) item?.show(false)
    this.#rest()
    const done = super.ended()
    return () => {
      // The item's own handler is called only when the call on the animation returns something
      // falsy.
      if (!world.call(this, 'OnFadeDone', show) && item) world.call(item.face, 'OnFadeDone', show)
      done()
    }
  }
  #rest() {
    this.#way = 0
    this.carrier?.posed()
  }

  override stop() {
    this.halt()
    this.#rest()
  }
  displaySet(on: boolean) {
    // Showing an item that is fading out cancels the fade, whose end would hide it again.
    if (on && this.#way === 2) this.stop()
  }

  override fadeIn(time?: number, curve?: number) {
    this.#fade(1, time, curve)
  }
  override fadeOut(time?: number, curve?: number) {
    this.#fade(2, time, curve)
  }
  override playFadeIn() {
    this.#fade(1, undefined, undefined)
  }
  override playFadeOut() {
    this.#fade(2, undefined, undefined)
  }
  override setFadeInPos(pos: Vec) {
    this.#restPos = [...pos]
  }
  override setFadeOutPos(pos: Vec) {
    // This is also the place a later fade-in comes from, unless it takes over a running fade.
    this.#farPos = [...pos]
    this.#offset = false
    this.carrier?.posed()
  }
  override setFadePos(offset: Vec) {
    this.#farPos = [...offset]
    this.#offset = true
    this.carrier?.posed()
  }
  override isFading(): 0 | 1 | 2 {
    return this.#way
  }
}
