import { Ani, between } from '../motion/ani.ts'
import type { Pose } from '../pose.ts'
import type { Element, Stage } from './element.ts'
import type { Fields } from './fields.ts'

/** What the throws of one item and one kind need, as they move the item. */
class Push extends Ani {
  readonly #scales: boolean
  value: readonly [number, number]

  constructor(stage: Stage, scales: boolean) {
    super(stage.world, { type: 'push' })
    this.#scales = scales
    this.value = scales ? [1, 1] : [0, 0]
  }
  /** The pusher that moves it; a new one replaces it. */
  by: Pusher | null = null
  is(scales: boolean) {
    return this.#scales === scales
  }
  put(value: readonly [number, number]) {
    this.value = value
    this.carrier?.posed()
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

/** "tmfx" "pusher": throws its item up and lets it fall back, again and again but weaker. */
export class Pusher implements Element {
  readonly #push: Push | null = null
  readonly #from: readonly [number, number]
  readonly #to: readonly [number, number]
  readonly #cap: number
  readonly #fall: number
  readonly #kept: number
  #left: number
  #start: number
  #speed: number
  #height = 0

  constructor(stage: Stage, fields: Fields) {
    const scales = fields.text('tm_target') === 'scale'
    const rest = scales ? 1 : 0
    this.#from = fields.vec('val_org', rest)
    this.#to = fields.vec('val_tgt', rest)
    this.#cap = fields.number('bc_cap', 1)
    this.#start = this.#speed = fields.number('bc_speed')
    this.#fall = fields.number('bc_acc_speed')
    this.#kept = fields.number('bc_speed_lose')
    this.#left = fields.number('bc_count', 1)
    const { item } = stage.anchor
    if (!item || item.freed) return
    const isOurs = (motion: unknown): motion is Push => motion instanceof Push && motion.is(scales)
    let push = item.motions.find(isOurs)
    if (!push) {
      push = new Push(stage, scales)
      item.addMotion(push)
    }
    push.by = this
    this.#push = push
  }

  step(ending: boolean): boolean {
    const push = this.#push
    if (!push || push.by !== this || !push.carrier) return false
    this.#height += this.#speed
    this.#speed -= this.#fall
    if (this.#height <= 0) {
      this.#height = 0
      this.#start *= this.#kept
      this.#speed = this.#start
      this.#left--
    }
    // Without a fall it would never come back.
    if (ending || this.#left <= 0 || !(this.#fall > 0) || !(this.#speed > 0 || this.#height > 0)) {
      push.put(this.#from)
      push.carrier.removeMotion(push)
      return false
    }
    const share = Math.min(this.#height, this.#cap)
    push.put([between(this.#from[0], this.#to[0], share), between(this.#from[1], this.#to[1], share)])
    return true
  }
}
