/*
 * Moves one scripted value of an entity tick by tick. startAni stores a target and an easing, step
 * advances the value, and apply folds it into the scale, turn or offset that the caller is
 * building up. A flash bypasses apply and writes straight into the owner's tint. Filter and limits
 * change only what apply hands out, while the stored value stays raw.
 */
import { notify } from './calls.ts'
import type { Entity } from './entity.ts'
import type { Ani3D, Ani3DRecord, V3 } from './types.ts'
import { copy, finiteNumber, lerpTo, readVec3, readVec4, vec3, vec4 } from './vectors.ts'

type Mode = 'scale' | 'rotate' | 'pos' | 'flash'
/** Easing modes; scripts select them by number. */
type Easing = 'rest' | 'slowing' | 'endless' | 'even' | 'throw' | 'flash'
/**
 * The position is the number that scripts pass to startAni, so the order must stay. A flash is
 * missing because the record's type selects it.
 */
const easings: readonly Easing[] = ['rest', 'slowing', 'endless', 'even', 'throw']

/** A throw ends when a bounce would rise less than this fraction of the distance. */
const LAST_BOUNCE = 0.05
/** Fraction of the speed kept at a landing, by default: two small bounces. */
const DEFAULT_RESTITUTION = 0.5

export class NodeAnimation implements Ani3D {
  OnAniDone?: () => void
  readonly #owner: Entity
  readonly #mode: Mode
  #easing: Easing = 'rest'
  #value: number[]
  #from = vec3()
  #to = vec3()
  #color = vec4(1, 1, 1, 1)
  #tick = 0
  #ticks = 0
  #filter = 0
  #min: number[]
  #max: number[]
  /**
   * Throw: deceleration (0: derived from the duration) and restitution; then height and speed, as fractions of the
   * distance.
   */
  readonly #ownDeceleration: number
  readonly #restitution: number
  #deceleration = 0
  #height = 0
  /**
   * For a flash, the largest change of a colour channel in one tick.
   */
  #speed = 0
  /**
   * Speed at which the current bounce took off.
   */
  #start = 0

  constructor(owner: Entity, record: Ani3DRecord) {
    const mode = record.type === 'flash' ? 'flash' : record.mode
    if (mode !== 'flash' && (record.type !== 'tmfx' || !mode || !['scale', 'rotate', 'pos'].includes(mode))) {
      throw new Error(`newAni: unknown animation "${record.type}", mode "${record.mode}"`)
    }
    this.#owner = owner
    this.#mode = mode
    // The neutral value: scales are multiplied, turns and offsets added. With equal limits a
    // filter is neutral too.
    const rest = mode === 'scale' ? 1 : 0
    this.#value = [rest, rest, rest]
    this.#min = [rest, rest, rest]
    this.#max = [rest, rest, rest]
    this.#ownDeceleration = finiteNumber(record.bc_acc_speed ?? 0, 'newAni: bc_acc_speed')
    // Capped below 1 so that bounces shrink and a throw can end. At 0.5 the peaks are 1, 0.25 and
    // 0.0625; the next, about 0.016, is under LAST_BOUNCE.
    this.#restitution = Math.min(
      finiteNumber(record.bc_speed_lose ?? DEFAULT_RESTITUTION, 'newAni: bc_speed_lose'),
      0.95,
    )
    if (record.OnAniDone) this.OnAniDone = record.OnAniDone
  }

  setCurValue(value: V3) {
    readVec3(this.#value, value, 'setCurValue')
  }
  getCurValue(out: number[] = []): number[] {
    return copy(out, this.#value)
  }
  setMinLimit(_channel: 0, value: V3) {
    readVec3(this.#min, value, 'setMinLimit')
  }
  setMaxLimit(_channel: 0, value: V3) {
    readVec3(this.#max, value, 'setMaxLimit')
  }
  setFilter(filter: number | string) {
    this.#filter = filter === 1 || filter === 2 ? filter : 0
  }
  stop() {
    // The value stays where it is and OnAniDone is not called.
    this.#easing = 'rest'
  }

  startAni(kind: number, value: V3, n: number) {
    const ticks = finiteNumber(n ?? 0, 'startAni')
    if (this.#mode === 'flash') {
      readVec4(this.#color, value, 'startAni')
      // Here the number is a step per tick, not a duration; 0 sets the colour at the next step.
      this.#speed = ticks
      this.#easing = 'flash'
      return
    }
    const way = easings[kind]
    if (!way) throw new Error(`startAni: unknown kind ${kind}`)
    readVec3(this.#to, value, 'startAni')
    // A new throw during a throw still falls back to where the first one began.
    if (this.#easing !== 'throw') copy(this.#from, this.#value)
    this.#tick = 0
    this.#ticks = way === 'even' ? Math.max(1, ticks) : ticks || 10
    // Jumps to the target at once; step then has nothing to do, so OnAniDone stays silent.
    if (way === 'rest') copy(this.#value, this.#to)
    if (way === 'throw') {
      // The duration covers the rise alone: 10 ticks give a deceleration of 0.02 and a speed of
      // 0.2, so height 1 is reached at tick 10.
      this.#deceleration = this.#ownDeceleration || 2 / this.#ticks ** 2
      this.#height = 0
      this.#start = this.#speed = Math.sqrt(2 * this.#deceleration)
    }
    this.#easing = way
  }

  step() {
    const value = this.#value
    switch (this.#easing) {
      case 'rest':
        return
      case 'endless':
        // The target serves as the change per tick, and only stop or another startAni ends it.
        for (let i = 0; i < 3; i++) value[i] = value[i] + this.#to[i]
        return
      case 'flash':
        if (this.#stepFlash()) return
        break
      case 'throw':
        if (this.#stepThrow()) return
        break
      default: {
        // Halfway, slowing has covered 0.75 of the distance and even 0.5.
        const left = 1 - Math.min(1, ++this.#tick / this.#ticks)
        const share = this.#easing === 'slowing' ? 1 - left ** 2 : 1 - left
        for (let i = 0; i < 3; i++) value[i] = this.#from[i] + (this.#to[i] - this.#from[i]) * share
        if (this.#tick < this.#ticks) return
      }
    }
    // Must precede the callback, or an animation started by the handler would be put to rest.
    this.#easing = 'rest'
    notify(this.#owner.world.context, 'OnAniDone', this.OnAniDone, this)
  }

  /** Moves the object's colour on; true until it has arrived. */
  #stepFlash(): boolean {
    const tint = this.#owner.tint
    let left = false
    for (let i = 0; i < 4; i++) {
      const way = this.#color[i] - tint[i]
      if (Math.abs(way) > this.#speed && this.#speed > 0) {
        tint[i] = tint[i] + Math.sign(way) * this.#speed
        left = true
      } else tint[i] = this.#color[i]
    }
    return left
  }

  /** Moves a throw on; true until the last bounce. */
  #stepThrow(): boolean {
    // Half the deceleration comes off because the speed falls during the tick; this keeps the
    // height on the exact parabola.
    this.#height += this.#speed - this.#deceleration / 2
    this.#speed -= this.#deceleration
    let flies = true
    if (this.#height <= 0) {
      this.#height = 0
      this.#start *= this.#restitution
      this.#speed = this.#start
      flies = (this.#start * this.#start) / (2 * this.#deceleration) >= LAST_BOUNCE
    }
    copy(this.#value, this.#from)
    lerpTo(this.#value, this.#to, this.#height)
    return flies
  }

  /** Adds what this animation does to the pose of its node. */
  apply(scale: number[], turn: number[], offset: number[]) {
    const value = this.#value
    for (let i = 0; i < 3; i++) {
      const v = this.#filter === 0 ? value[i] : this.#phase(value[i], this.#min[i], this.#max[i])
      if (this.#mode === 'scale') scale[i] = scale[i] * v
      else if (this.#mode === 'rotate') turn[i] = turn[i] + v
      else if (this.#mode === 'pos') offset[i] = offset[i] + v
    }
  }

  #phase(phase: number, min: number, max: number): number {
    // Swings about the middle of the limits: phase 0 gives the middle, a quarter turn the maximum.
    if (this.#filter === 1) return (min + max) / 2 + ((max - min) / 2) * Math.sin(phase)
    const round = phase / (2 * Math.PI)
    // Floor also wraps negative phases: minus a quarter turn gives 0.75 of the range.
    return min + (max - min) * (round - Math.floor(round))
  }
}
