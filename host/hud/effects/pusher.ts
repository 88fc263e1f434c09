/*
 * Bounces an item between two values by way of a height that rises and falls under gravity. At
 * each step a Pusher moves its height on, turns it into a value between `from` and `to`, and puts
 * that into a Push, the animation which adds it to the item's pose. Pushers of one kind on the
 * same item share a single Push. The latest of them owns it through `by`, so an older one finds
 * itself replaced at its next step and ends.
 */
import { BaseAnimation, between } from '../animation/base.ts'
import type { Pose } from '../pose.ts'
import type { EffectContext, Element } from './element.ts'
import type { Fields } from './fields.ts'

/** The offset or scale that a pusher gives its item; one for each item and kind. */
class Push extends BaseAnimation {
  readonly #scales: boolean
  value: readonly [number, number]

  constructor(context: EffectContext, scales: boolean) {
    super(context.world, { type: 'push' })
    this.#scales = scales
    this.value = scales ? [1, 1] : [0, 0]
  }
  /** The pusher that sets the value; a new one replaces it. */
  by: Pusher | null = null
  is(scales: boolean) {
    return this.#scales === scales
  }
  put(value: readonly [number, number]) {
    this.value = value
    this.attachedItem?.poseChanged()
  }
  protected override show(): undefined {}
  override addTo(pose: Pose) {
    const [x, y] = this.value
    if (this.#scales) {
      pose.sx *= x
      pose.sy *= y
    } else {
      pose.x += x
      pose.y += y
    }
  }
}

/** "tmfx" "pusher": bounces its item, each time lower. */
export class Pusher implements Element {
  readonly #push: Push | null = null
  readonly #from: readonly [number, number]
  readonly #to: readonly [number, number]
  readonly #cap: number
  readonly #gravity: number
  readonly #restitution: number
  #left: number
  #start: number
  #speed: number
  #height = 0

  constructor(context: EffectContext, fields: Fields) {
    const scales = fields.text('tm_target') === 'scale'
    // The value that changes nothing: scales multiply the pose, so 1, and offsets add to it, so 0.
    const rest = scales ? 1 : 0
    this.#from = fields.vec('val_org', rest)
    this.#to = fields.vec('val_tgt', rest)
    this.#cap = fields.number('bc_cap', 1)
    this.#start = this.#speed = fields.number('bc_speed')
    this.#gravity = fields.number('bc_acc_speed')
    this.#restitution = fields.number('bc_speed_lose')
    this.#left = fields.number('bc_count', 1)
    const { item } = context.anchor
    // Without a live item the push stays null, and the first step ends the effect.
    if (!item || item.freed) return
    const isOurs = (animation: unknown): animation is Push =>
      animation instanceof Push && animation.is(scales)
    let push = item.animations.find(isOurs)
    if (!push) {
      push = new Push(context, scales)
      item.addAnimation(push)
    }
    push.by = this
    this.#push = push
  }

  step(ending: boolean): boolean {
    const push = this.#push
    if (!push || push.by !== this || !push.attachedItem) return false
    // With speed 4, gravity 1 and restitution 0.5 the height runs 4, 7, 9, 10, 10, 9, 7, 4, 0. On
    // landing the next bounce starts with speed 2 and reaches only 3.
    this.#height += this.#speed
    this.#speed -= this.#gravity
    if (this.#height <= 0) {
      this.#height = 0
      this.#start *= this.#restitution
      this.#speed = this.#start
      this.#left--
    }
    // Without gravity the item would never come back.
    if (ending || this.#left <= 0 || !(this.#gravity > 0) || !(this.#speed > 0 || this.#height > 0)) {
      // The value is put back while the push is still attached, since `put` reports the change
      // through `attachedItem`.
      push.put(this.#from)
      push.attachedItem.removeAnimation(push)
      return false
    }
    // The cap cuts the height and doesn't divide it: with cap 1 a height of 0.3 stays 0.3, and 1.4
    // becomes 1.
    const share = Math.min(this.#height, this.#cap)
    push.put([between(this.#from[0], this.#to[0], share), between(this.#from[1], this.#to[1], share)])
    return true
  }
}
