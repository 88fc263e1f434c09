import { plainPath } from '../pictures.ts'
import { type Canvas, type Place, placeOf } from './canvas.ts'
import type { Element, Stage } from './element.ts'
import type { Fields } from './fields.ts'

/** "sprite": a moving sprite at the effect's point, once or without end. */
export class MovingSprite implements Element {
  readonly #stage: Stage
  readonly #sheet: string
  readonly #sprite: string
  readonly #loops: boolean
  readonly #add: boolean
  readonly #place: Place
  #frame = 0

  constructor(stage: Stage, fields: Fields) {
    this.#stage = stage
    this.#sheet = plainPath(fields.text('spl'))
    this.#sprite = fields.text('sprite')
    this.#loops = fields.number('loop') !== 0
    this.#add = fields.number('blend_add') > 0
    this.#place = placeOf(stage, fields)
  }
  #size() {
    return this.#stage.world.ports.measures.sprite(this.#sheet, this.#sprite)
  }
  step(ending: boolean) {
    const size = this.#size()
    if (!size || ending) return false
    // A sprite that stands still is one picture long.
    this.#frame += size.speed > 0 ? size.speed : 1
    return this.#loops || this.#frame < size.frames
  }
  draw(canvas: Canvas) {
    const size = this.#size()
    if (!size) return
    const [x, y] = this.#stage.anchor.at()
    const frame = Math.floor(this.#frame) % size.frames
    canvas.sprite(this.#place, {
      source: { sheet: this.#sheet, sprite: this.#sprite, frame },
      x,
      y,
      w: size.w,
      h: size.h,
      turn: 0,
      tint: [1, 1, 1, 1],
      add: this.#add,
    })
  }
}
