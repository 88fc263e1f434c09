/*
 * Moves a point along a line by a fixed distance each tick. The shape is first turned into
 * corners, and `Track` stores how far along the line each corner lies, so that a distance can be
 * turned back into a position. `PathPoint` advances that distance and leaves the result in `at`,
 * relative to the effect's anchor; `pointOf` hands the point to parts that follow it.
 */
import type { Point } from './anchor.ts'
import type { EffectContext, Element } from './element.ts'
import type { Fields } from './fields.ts'

/** Corners of a line, from the shape's own origin. */
function outline(shape: Fields): Point[] {
  // At least one piece, since `arc` divides by it.
  const seg = Math.max(1, Math.round(shape.number('seg', 16)))
  const r = shape.number('r')
  switch (shape.text('type')) {
    case 'roundbox': {
      const w = shape.number('w')
      const h = shape.number('h')
      // Arcs can't be larger than half a side: w 100, h 40 and r 30 give 20.
      const round = Math.min(r, w / 2, h / 2)
      // From the top left clockwise, each corner an arc of `seg` pieces.
      const corners = [
        [round, round, Math.PI],
        [w - round, round, 1.5 * Math.PI],
        [w - round, h - round, 0],
        [round, h - round, 0.5 * Math.PI],
      ]
      return corners.flatMap(([x, y, from]) => arc(x, y, round, from, from + Math.PI / 2, seg))
    }
    case 'circle':
      // The last point of a full turn equals the first, so it is dropped; `closed` adds it again.
      return arc(0, 0, r, 0, 2 * Math.PI, seg).slice(0, -1)
    default:
      return shape.points('points')
  }
}
const arc = (x: number, y: number, r: number, from: number, to: number, seg: number): Point[] =>
  Array.from({ length: seg + 1 }, (_, i) => {
    const angle = from + ((to - from) * i) / seg
    return [x + r * Math.cos(angle), y + r * Math.sin(angle)]
  })

/** A polyline that gives the point at a distance along it. */
class Track {
  readonly #points: Point[]
  /**
   * Distance from the start to each corner; the first is 0 and they don't decrease.
   */
  readonly #ends: number[] = []
  readonly length: number

  constructor(points: readonly Point[], closed: boolean) {
    // Repeating the first corner makes the closing edge count towards the length.
    this.#points = closed && points.length > 0 ? [...points, points[0]] : [...points]
    let distanceSoFar = 0
    this.#points.forEach(([x, y], i) => {
      const [px, py] = this.#points[Math.max(0, i - 1)]
      distanceSoFar += Math.hypot(x - px, y - py)
      this.#ends.push(distanceSoFar)
    })
    this.length = distanceSoFar
  }
  at(distanceSoFar: number): Point {
    const i = this.#ends.findIndex(end => end >= distanceSoFar)
    // 0 is the first corner. -1 means beyond the end, and `at(-1)` then gives the last corner.
    if (i <= 0) return this.#points.at(i) ?? [0, 0]
    const before = this.#ends[i - 1]
    // With ends [0, 100, 200], 150 finds index 2 and a share of 0.5. The corner before lies
    // strictly nearer, or it would have been found first, so equal corners don't divide by zero.
    const share = (distanceSoFar - before) / (this.#ends[i] - before)
    const [x, y] = this.#points[i - 1]
    const [nx, ny] = this.#points[i]
    return [x + (nx - x) * share, y + (ny - y) * share]
  }
}

/** "path": a point that runs along a line; ribbons follow it. */
export class PathPoint implements Element {
  readonly #track: Track
  readonly #pos: Point
  readonly #speed: number
  readonly #time: number
  readonly #closed: boolean
  readonly #loops: boolean
  #wait: number
  #progress: number
  /**
   * Way covered in either direction, which tells when a line without `loop` is used up.
   */
  #travelled = 0
  #tick = 0
  /** Position relative to the effect's point; null before the start. */
  at: Point | null = null
  ended = false

  constructor(fields: Fields) {
    const path = fields.part('path')
    this.#closed = path.number('closed') !== 0
    this.#loops = path.number('loop') !== 0
    this.#track = new Track(outline(path.part('shape')), this.#closed)
    this.#pos = fields.vec('pos')
    this.#speed = fields.number('speed')
    this.#time = fields.number('time')
    this.#wait = fields.number('wait')
    this.#progress = fields.number('init_pos')
  }

  step(ending: boolean): boolean {
    if (this.#wait-- > 0) return !ending
    const { length } = this.#track
    // The first step after the wait only places the point at `init_pos`; moving and counting begin
    // with the next.
    if (this.at) {
      this.#tick++
      this.#progress += this.#speed
      this.#travelled += Math.abs(this.#speed)
    }
    // A `time` of 0 sets no limit. With 45, the point ends on its 46th move.
    if (ending || (this.#time > 0 && this.#tick > this.#time)) this.ended = true
    // Without `loop` the point goes along the line only once.
    if (!this.#loops && this.#travelled > length) this.ended = true
    // An empty line ends at once, which also keeps the remainder below from dividing by zero.
    if (this.ended || length === 0) return false
    // The second remainder brings negative values back into range: with a length of 400, -10
    // becomes 390.
    if (this.#closed || this.#loops) this.#progress = ((this.#progress % length) + length) % length
    else this.#progress = Math.min(length, Math.max(0, this.#progress))
    const [x, y] = this.#track.at(this.#progress)
    this.at = [x + this.#pos[0], y + this.#pos[1]]
    return true
  }
}

/** Only the effect's own path points can be followed. */
export const pointOf = (context: EffectContext, mode: string): PathPoint | null =>
  (mode === 'gen1' ? context.points[0] : mode === 'gen2' ? context.points[1] : null) ?? null
