/*
 * Draws a ribbon along the places that a moving head has lately passed. Each step records the
 * head, lets the ribbon grow by the distance moved, or shrink while the head rests or the effect
 * is over, and then trims the trace to that length. Drawing walks the trace from head to tail and
 * sets joints at equal distances, however uneven the recorded points are.
 */
import { normalizePath } from '../pictures.ts'
import type { Color } from '../types.ts'
import type { Point } from './anchor.ts'
import { type DrawTarget, drawTargetOf, type ParticleBatches } from './batches.ts'
import type { EffectContext, Element } from './element.ts'
import type { Fields } from './fields.ts'
import { type PathPoint, pointOf } from './path.ts'

/** "tracer2d": a ribbon behind a point that runs along a line, or behind what carries the effect. */
export class Ribbon implements Element {
  readonly #context: EffectContext
  readonly #point: PathPoint | null
  readonly #source: { sheet: string; sprite: string }
  readonly #width: number
  readonly #maxLength: number
  readonly #seg: number
  readonly #fade: number
  readonly #shrink: number
  readonly #time: number
  readonly #tint: Color
  readonly #additive: boolean
  readonly #drawTarget: DrawTarget
  /** Where the ribbon's head has been, latest first. */
  #trace: Point[] = []
  #length = 0
  #tick = 0

  constructor(context: EffectContext, fields: Fields) {
    this.#context = context
    this.#point = pointOf(context, fields.text('pos_mode'))
    this.#source = { sheet: normalizePath(fields.text('spl')), sprite: fields.text('image') }
    this.#width = fields.number('width')
    this.#maxLength = fields.number('len')
    // At least 1, because `draw` advances by this distance and a 0 would keep its inner loop from
    // ending.
    this.#seg = Math.max(1, fields.number('seg_size'))
    this.#fade = fields.number('fade', 1)
    this.#shrink = fields.number('fade_speed', 1) * this.#seg
    this.#time = fields.number('time')
    const [r, g, b, a] = fields.color('color')
    this.#tint = [r, g, b, a * fields.number('alpha', fields.number('color_a', 1))]
    this.#additive = fields.number('blend_add') > 0
    this.#drawTarget = drawTargetOf(context, fields)
  }

  /**
   * Position of the ribbon's head. On a path it counts from the effect's point, so that the ribbon moves with its item.
   */
  #head(): Point | null {
    return this.#point ? this.#point.at : this.#context.anchor.at()
  }

  step(ending: boolean): boolean {
    // A time of 0 sets no limit. With time 3 the first three steps move the head, and the fourth
    // is over.
    const over = ending || this.#point?.ended || (this.#time > 0 && ++this.#tick > this.#time)
    const head = over ? null : this.#head()
    const last = this.#trace[0]
    const moved = head && last ? Math.hypot(head[0] - last[0], head[1] - last[1]) : 0
    // A resting head isn't recorded again. The first point counts as moved by 0, so the ribbon has
    // no length until the second.
    if (head && (!last || moved > 0)) {
      this.#trace.unshift(head)
      this.#length = Math.min(this.#maxLength, this.#length + moved)
    } else this.#length = Math.max(0, this.#length - this.#shrink)
    this.#trimTail()
    // Once over, the effect lives on while there is still some length left to shrink.
    return !over || this.#length > 0
  }
  /** Drops points that lie behind the ribbon's tail. */
  #trimTail() {
    let distanceSoFar = 0
    for (let i = 1; i < this.#trace.length; i++) {
      distanceSoFar += distance(this.#trace[i - 1], this.#trace[i])
      // The first point at or beyond the tail stays, since the tail lies on the stretch that leads
      // to it. With points 10 apart and length 25 the sums are 10, 20 and 30, so four points
      // remain.
      if (distanceSoFar < this.#length) continue
      this.#trace.length = i + 1
      return
    }
  }

  draw(batches: ParticleBatches) {
    if (this.#length <= 0) return
    // Path points are relative to the anchor and get its present place added; a trace of the
    // anchor itself already contains it.
    const [x, y] = this.#point ? this.#context.anchor.at() : [0, 0]
    const joints: [number, number, number][] = []
    let alpha = 1
    let before = 0
    let next = 0
    for (let i = 1; i < this.#trace.length; i++) {
      const from = this.#trace[i - 1]
      const to = this.#trace[i]
      const step = distance(from, to)
      // `before` and `next` are distances from the head. With segments of 10, points at 0, 25 and
      // 40 and length 32, joints fall at 0, 10 and 20 on the first stretch and at 30 on the
      // second, a third of the way along it.
      while (next <= Math.min(before + step, this.#length)) {
        const share = step > 0 ? (next - before) / step : 0
        joints.push([from[0] + (to[0] - from[0]) * share + x, from[1] + (to[1] - from[1]) * share + y, alpha])
        alpha *= this.#fade
        next += this.#seg
      }
      before += step
    }
    // A single joint spans no stretch, so a ribbon shorter than one segment isn't drawn.
    if (joints.length < 2) return
    batches.ribbon(this.#drawTarget, {
      source: this.#source,
      joints,
      width: this.#width,
      tint: this.#tint,
      add: this.#additive,
    })
  }
}

const distance = (a: Point, b: Point) => Math.hypot(a[0] - b[0], a[1] - b[1])
