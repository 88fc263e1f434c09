/*
 * Works out an object's next x and y on a circle, on a swing between two points or along a list of
 * points. The constructor keeps a checked copy of the record and the starting state, `step`
 * advances that state and writes the new place into the caller's array, and `colideBack` reverses
 * the way. Circles and swings compute the place from an angle alone, while a path goes on from
 * wherever the object stands.
 */
import type { Mover, MoverRecord } from './types.ts'
import { finiteNumber, readVec3, set } from './vectors.ts'

/** Moves an object along a path, once per simulation step. z is unchanged. */
export class ObjectMover implements Mover {
  readonly type: string
  readonly #home: readonly number[]
  /**
   * Copied when the mover is made, `start` included, so later changes to the script's record have
   * no effect on these values.
   */
  readonly #record: MoverRecord
  /** Angle on a circle, or phase between two points. */
  #angle = 0
  /**
   * Radians a step on a circle or swing, table units a step on a path.
   */
  #speed = 0
  #next = 0
  #forward = true

  constructor(record: MoverRecord, home: readonly number[]) {
    const what = `addNewMover "${record.type}"`
    this.type = record.type
    this.#home = [...home]
    switch (record.type) {
      case 'circle':
        this.#record = {
          ...record,
          radius: finiteNumber(record.radius, `${what}: radius`),
          min_ang: finiteNumber(record.min_ang ?? 0, `${what}: min_ang`),
          max_ang: finiteNumber(record.max_ang ?? 0, `${what}: max_ang`),
        }
        break
      case '2pos':
        this.#record = {
          ...record,
          pos1: readVec3([], record.pos1, `${what}: pos1`),
          pos2: readVec3([], record.pos2, `${what}: pos2`),
        }
        break
      case 'path':
        if (!record.points?.length) throw new Error(`${what}: no points`)
        this.#record = {
          ...record,
          points: record.points.map(p => readVec3([], p, `${what}: points`)),
          hit_range: finiteNumber(record.hit_range ?? 0, `${what}: hit_range`),
        }
        this.#speed = finiteNumber(record.speed, `${what}: speed`)
        // Any whole number is brought into the list: of 3 points, -1 means index 2 and 4 means
        // index 1.
        this.#next = wrap(finiteNumber(record.tgt_point ?? 0, `${what}: tgt_point`), record.points.length)
        this.#forward = record.dit === 1
        // A path has no angle, so it skips the two reads that circle and swing share below.
        return
      default:
        throw new Error(`addNewMover: unknown type "${(record as { type: unknown }).type}"`)
    }
    this.#angle = finiteNumber(record.init_ang ?? 0, `${what}: init_ang`)
    this.#speed = finiteNumber(record.speed_ang, `${what}: speed_ang`)
  }

  colideBack() {
    if (this.#record.type !== 'path') {
      this.#speed = -this.#speed
      return
    }
    this.#forward = !this.#forward
    // The goal has to change too: on the way from point 1 to point 2, the object now heads for
    // point 1 again.
    this.#turn()
  }

  /** Runs one step. `pos` is the object's place, and is overwritten with the new one. False when the object stays. */
  step(pos: number[]): boolean {
    const record = this.#record
    if (!record.start) return false
    if (record.type === 'path') this.#walk(pos, record.points, record.hit_range)
    else if (record.type === 'circle') {
      const { radius, min_ang: min = 0, max_ang: max = 0 } = record
      const angle = this.#angle + this.#speed
      // Equal limits mean a full circle. At a limit the object waits one step and turns: with
      // limits 0 and 1, angle 0.95 and speed 0.1, the angle stays 0.95 and the next step gives
      // 0.85.
      if (min !== max && (angle < min || angle > max) && movesAway(this.#angle, angle, min, max)) {
        this.#speed = -this.#speed
      } else this.#angle = angle
      set(
        pos,
        this.#home[0] + radius * Math.cos(this.#angle),
        this.#home[1] + radius * Math.sin(this.#angle),
        pos[2],
      )
    } else {
      this.#angle += this.#speed
      // Eases in and out: phase 0 is `pos1`, a third of pi gives a share of 0.25, and pi is
      // `pos2`.
      const share = (1 - Math.cos(this.#angle)) / 2
      const { pos1: a, pos2: b } = record
      set(pos, a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share, pos[2])
    }
    return true
  }

  #walk(pos: number[], points: readonly (readonly number[])[], range: number) {
    const goal = points[this.#next]
    const x = goal[0] - pos[0]
    const y = goal[1] - pos[1]
    const left = Math.sqrt(x * x + y * y)
    // Covers the whole rest when it is within one step, so the object lands on the goal instead of
    // passing it.
    const share = left > this.#speed ? this.#speed / left : 1
    set(pos, pos[0] + x * share, pos[1] + y * share, pos[2])
    // What is left after the move decides: 5 units to go at speed 2 leave 3, which turns at once
    // if the range is 3. With range 0 the object has to arrive.
    if (left * (1 - share) <= range) this.#turn()
  }

  /** Heads for the next point on its way round. */
  #turn() {
    if (this.#record.type !== 'path') return
    this.#next = wrap(this.#next + (this.#forward ? 1 : -1), this.#record.points.length)
  }
}

const wrap = (i: number, n: number) => ((Math.trunc(i) % n) + n) % n

/** Whether a step leads away from the middle of the arc. An object that begins outside of its arc may come in. */
const movesAway = (from: number, to: number, min: number, max: number) =>
  Math.abs(to - (min + max) / 2) > Math.abs(from - (min + max) / 2)
