/*
 * Plays the frames of one sprite at the effect's anchor. Each step adds the sprite's speed to a
 * running counter and tells whether the effect goes on, and drawing turns the counter into a
 * frame. Both look the sprite up anew; if it can't be measured, the effect ends and nothing is
 * drawn.
 */
import { normalizePath } from '../pictures.ts'
import { type DrawTarget, drawTargetOf, type ParticleBatches } from './batches.ts'
import type { EffectContext, Element } from './element.ts'
import type { Fields } from './fields.ts'

/** "sprite": a moving sprite at the effect's point, once or without end. */
export class MovingSprite implements Element {
  readonly #context: EffectContext
  readonly #sheet: string
  readonly #sprite: string
  readonly #loops: boolean
  readonly #additive: boolean
  readonly #drawTarget: DrawTarget
  #frame = 0

  constructor(context: EffectContext, fields: Fields) {
    this.#context = context
    this.#sheet = normalizePath(fields.text('spl'))
    this.#sprite = fields.text('sprite')
    this.#loops = fields.number('loop') !== 0
    this.#additive = fields.number('blend_add') > 0
    this.#drawTarget = drawTargetOf(context, fields)
  }
  #size() {
    return this.#context.world.ports.measures.sprite(this.#sheet, this.#sprite)
  }
  step(ending: boolean) {
    const size = this.#size()
    if (!size || ending) return false
    // A sprite that isn't animated has speed 0, and lasts one picture.
    this.#frame += size.speed > 0 ? size.speed : 1
    // Four frames at speed 0.5 end with the eighth step, when the counter reaches 4.
    return this.#loops || this.#frame < size.frames
  }
  draw(batches: ParticleBatches) {
    const size = this.#size()
    if (!size) return
    const [x, y] = this.#context.anchor.at()
    // The counter itself never wraps, so a loop is folded here: 9.5 with four frames shows frame
    // 1.
    const frame = Math.floor(this.#frame) % size.frames
    batches.sprite(this.#drawTarget, {
      source: { sheet: this.#sheet, sprite: this.#sprite, frame },
      x,
      y,
      w: size.w,
      h: size.h,
      turn: 0,
      tint: [1, 1, 1, 1],
      add: this.#additive,
    })
  }
}
