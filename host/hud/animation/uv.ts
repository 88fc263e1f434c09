import type { HudDrawable } from '../drawable.ts'
import type { UvTween } from '../registry.ts'
import { BaseAnimation, between } from './base.ts'

/** Animates the UV rectangle of a picture. */
class UvAnimation extends BaseAnimation {
  readonly #drawable: HudDrawable
  #tween: UvTween | null = null
  #from: readonly number[] = [0, 0, 1, 1]

  constructor(drawable: HudDrawable) {
    super(drawable.world, { type: 'window' })
    this.#drawable = drawable
  }
  moves(drawable: HudDrawable) {
    return this.#drawable === drawable
  }
  start(tween: UvTween) {
    this.#tween = tween
    this.startRun(tween.time, tween.curve)
    this.setRepeat(tween.count, tween.every)
  }

  protected override begins() {
    this.#from = this.#tween?.from ?? this.#drawable.getTexUVWH()
  }
  protected override show(share: number): undefined {
    const { to } = this.#tween!
    const [u, v, w, h] = this.#from.map((from, i) => between(from, to[i], share))
    this.#drawable.setTexUVWH(u, v, w, h)
  }
}

/**
 * Animates a picture's UV rectangle. Each picture has one such animation, attached to its item, so a new run replaces
 * the running one.
 */
export function animateUv(drawable: HudDrawable, tween: UvTween) {
  const isOurs = (animation: unknown): animation is UvAnimation =>
    animation instanceof UvAnimation && animation.moves(drawable)
  let move = drawable.item?.animations.find(isOurs)
  if (!move) {
    move = new UvAnimation(drawable)
    drawable.item?.addAnimation(move)
  }
  move.start(tween)
  return move
}
