/*
 * Fades an item by changing its drawn pose, while its own place, scale and alpha stay as they are.
 * A start records the direction and the pose to come from, the base class's clock steps then set
 * the share, and `addTo` mixes the resulting offset into the pose. Fades of one item work
 * together: a new one takes over the current look of a running one and stops it. At the end a
 * fade-out hides the item before the offset is dropped.
 */
import type { Pose } from '../pose.ts'
import type { AnimationDesc, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { axes, BaseAnimation, between } from './base.ts'

/** What a fade adds to the item's own pose. */
interface FadeOffset {
  x: number
  y: number
  /**
   * The scales and the alpha are factors, while x and y are added.
   */
  sx: number
  sy: number
  alpha: number
}
const NONE: FadeOffset = { x: 0, y: 0, sx: 1, sy: 1, alpha: 1 }

/** Fades its item in from the faded pose, or out to it and then hides it. */
export class Fade extends BaseAnimation {
  readonly fades = true
  /**
   * Where the faded item lies: an offset from its place, or without `#offset` a place in its parent. Null leaves it in
   * place.
   */
  #fadedPos: Vec | null
  #offset: boolean
  readonly #fadedScale: readonly [number, number]
  readonly #fadedAlpha: number
  /**
   * Place that the next fade-in gives the item; used once, then null.
   */
  #restPos: Vec | null = null
  /**
   * 0 when no fade runs, 1 while fading in, 2 while fading out.
   */
  #direction: 0 | 1 | 2 = 0
  /** Pose from which the running fade starts; null for the faded pose. */
  #start: FadeOffset | null = null
  #share = 0

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    this.#fadedPos = desc.fade_pos ?? null
    this.#offset = (desc.pos_mode ?? 1) === 1
    this.#fadedScale = axes(desc.fade_scale ?? 1)
    this.#fadedAlpha = desc.fade_alpha ?? 0
  }

  #fadedPose(): FadeOffset {
    const [sx, sy] = this.#fadedScale
    const faded = { x: 0, y: 0, sx, sy, alpha: this.#fadedAlpha }
    if (this.#fadedPos) {
      // A place is turned into an offset from the item's current one: place 0 for an item at 300
      // gives -300.
      faded.x = (this.#fadedPos[0] ?? 0) - (this.#offset ? 0 : (this.attachedItem?.x ?? 0))
      faded.y = (this.#fadedPos[1] ?? 0) - (this.#offset ? 0 : (this.attachedItem?.y ?? 0))
    }
    return faded
  }
  #fadeOffset(): FadeOffset {
    if (this.#direction === 0) return NONE
    const from = this.#start ?? this.#fadedPose()
    const to = this.#direction === 1 ? NONE : this.#fadedPose()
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
    if (this.#direction === 0) return
    const fadeOffset = this.#fadeOffset()
    pose.x += fadeOffset.x
    pose.y += fadeOffset.y
    pose.sx *= fadeOffset.sx
    pose.sy *= fadeOffset.sy
    // Curve 5 overshoots: at a share of 1.0877 a fade-out to 0 would give an alpha of -0.0877.
    pose.alpha *= Math.max(0, fadeOffset.alpha)
    // A fade-in that is still in its pause must not show the faded pose yet.
    if (this.#direction === 1 && this.waiting) pose.hidden = true
  }

  #fade(direction: 1 | 2, time: number | undefined, curve: number | undefined) {
    const { attachedItem: item } = this
    if (!item) return
    let start: FadeOffset | null = direction === 1 ? null : NONE
    for (const animation of item.animations) {
      if (!(animation instanceof Fade) || animation.#direction === 0) continue
      // A hidden item has no visible look to continue from, so it keeps the default start.
      if (item.display) start = animation.#fadeOffset()
      if (animation !== this) animation.stop()
    }
    if (direction === 1 && this.#restPos) {
      const { x, y } = item
      item.setPos(this.#restPos)
      this.#restPos = null
      // Moving the item must not make it jump on screen. Drawn at 100 + 20 and moved to 300, it
      // needs an offset of 20 + 100 - 300 = -180 to stay at 120.
      if (start) start = { ...start, x: start.x + x - item.x, y: start.y + y - item.y }
    }
    this.#direction = direction
    this.#start = start
    // Must come before `startRun`, which sets the share to 1 at once when the time is 0.
    this.#share = 0
    this.startRun(time, curve)
    if (direction === 1) item.show(true)
    item.poseChanged()
  }
  protected override show(share: number): undefined {
    this.#share = share
    this.attachedItem?.poseChanged()
  }
  protected override ended() {
    const { world, attachedItem: item } = this
    // The direction has to be read here, because `#rest` clears it before the callback runs.
    const show = this.#direction === 1 ? 1 : 0
    if (!show) item?.show(false)
    this.#rest()
    const done = super.ended()
    return () => {
      if (!world.call(this, 'OnFadeDone', show) && item) world.call(item.api, 'OnFadeDone', show)
      done()
    }
  }
  #rest() {
    this.#direction = 0
    this.attachedItem?.poseChanged()
  }

  override stop() {
    this.halt()
    // Unlike the base class's stop, this returns the item to its own pose at once, even in the
    // middle of a fade.
    this.#rest()
  }
  displaySet(on: boolean) {
    // Without this, the fade-out would hide the item again at its end. Hiding does not stop a
    // fade, so its callback still comes.
    if (on && this.#direction === 2) this.stop()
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
    this.#fadedPos = [...pos]
    this.#offset = false
    this.attachedItem?.poseChanged()
  }
  override setFadePos(offset: Vec) {
    this.#fadedPos = [...offset]
    this.#offset = true
    this.attachedItem?.poseChanged()
  }
  override isFading(): 0 | 1 | 2 {
    return this.#direction
  }
}
