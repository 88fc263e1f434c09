/*
 * Keeps a value of three numbers and adds it to the pose as an offset, a turn or a scale, without
 * writing to the item's own position or scale. `startAni` picks the kind of run, `begins` notes
 * the value it sets out from, and `show` replaces the value in each tick. `addTo` reads it through
 * `#shown`, which applies the filter, so limits and filter change what is drawn but not what
 * `getCurValue` answers.
 */
import type { Pose } from '../pose.ts'
import type { AnimationDesc, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { BaseAnimation, between } from './base.ts'
import { bounceHeight, bounceTime } from './curves.ts'

type Triple = [number, number, number]
const MODES = ['pos', 'rotate', 'scale']

const triple = (value: Vec | undefined, rest: number): Triple => [
  value?.[0] ?? rest,
  value?.[1] ?? rest,
  value?.[2] ?? rest,
]

/** "tmfx": an offset, a turn or a scale that runs on its own, beside the item's own pose. */
export class Transform extends BaseAnimation {
  readonly #mode: number
  readonly #rest: number
  #value: Triple
  #filter = 0
  #min: Triple
  #max: Triple
  /** Kind of the current run, as passed to `startAni`. */
  #kind = 0
  #from: Triple
  #to: Triple
  #time = 0
  /** The value that a bounce falls back to. */
  #bounceBase: Triple | null = null

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    const mode = typeof desc.mode === 'string' ? MODES.indexOf(desc.mode) : (desc.mode ?? 0)
    if (mode < 0 || mode > 2) world.reportMisuse(`unknown mode "${desc.mode}"`, desc.id || 'tmfx')
    this.#mode = mode
    this.#rest = mode === 2 ? 1 : 0
    this.#value = triple(desc.value, this.#rest)
    this.#min = this.#max = triple(undefined, this.#rest)
    // The fields may share one array because values are replaced whole, not written into.
    this.#from = this.#to = this.#value
  }

  override startAni(kind: unknown, value?: unknown, ticks?: unknown) {
    if (typeof kind !== 'number') return
    const to = triple(value as Vec, this.#kindRest(kind))
    if (kind === 0) {
      this.setCurValue(to)
      return
    }
    // Has to be read before `#kind` is overwritten. A bounce that interrupts another keeps the
    // first one's base; otherwise the item would come to rest in mid-air, where the second began.
    const wasBouncing = this.running && this.#kind === 4
    if (!wasBouncing) this.#bounceBase = null
    this.#kind = kind
    this.#to = to
    if (kind === 4) this.#bounceBase ??= this.#value
    this.#time = typeof ticks === 'number' && ticks > 0 ? ticks : this.ownTime
    if (kind === 2) this.startRun(Number.POSITIVE_INFINITY, 0)
    else if (kind === 4) this.startRun(bounceTime(this.#time), 0)
    else this.startRun(this.#time, kind === 3 ? 0 : 1)
  }
  /**
   * What missing numbers of a value stand for: 0 for kind 2, which adds its value in each tick, else the value at rest.
   */
  #kindRest(kind: number) {
    return kind === 2 ? 0 : this.#rest
  }

  protected override begins() {
    this.#from = this.#value
  }
  protected override show(share: number, tick: number): undefined {
    const from = this.#from
    const to = this.#to
    let next: (i: number) => number
    if (this.#kind === 2) {
      // Tick 0 adds nothing, so a goal of 5 gives 5 after tick 1 and 10 after tick 2.
      if (tick === 0) return
      next = i => this.#value[i] + to[i]
    } else if (this.#kind === 4 && this.#bounceBase) {
      const bounceBase = this.#bounceBase
      // The last tick is set to height 0, so that the value ends exactly on the base.
      const height = share === 1 ? 0 : bounceHeight(tick, this.#time)
      // Up to `#time` the value rises from where this run found it; after that it falls to the
      // common base. The two differ when a bounce was interrupted.
      const base = tick < this.#time ? from : bounceBase
      next = i => between(base[i], to[i], height)
    } else next = i => between(from[i], to[i], share)
    this.#value = [next(0), next(1), next(2)]
    this.attachedItem?.poseChanged()
  }

  override setCurValue(value: Vec) {
    // A run of kind 2 goes on and adds to the new value. Other kinds would overwrite it in their
    // next tick, so they are halted.
    if (this.#kind !== 2) this.halt()
    this.#value = triple(value, this.#rest)
    this.attachedItem?.poseChanged()
  }
  override getCurValue(): number[] {
    return [...this.#value]
  }
  override setFilter(filter: number | string) {
    this.#filter = typeof filter === 'number' ? filter : 0
    this.attachedItem?.poseChanged()
  }
  override setMinLimit(_channel: 0, value: Vec) {
    this.#min = triple(value, this.#rest)
    this.attachedItem?.poseChanged()
  }
  override setMaxLimit(_channel: 0, value: Vec) {
    this.#max = triple(value, this.#rest)
    this.attachedItem?.poseChanged()
  }

  #shown(i: number) {
    const value = this.#value[i]
    const min = this.#min[i]
    const max = this.#max[i]
    // Swings around the middle of the limits: with 0 and 10, a value of 0 shows 5 and one of π/2
    // shows 10.
    if (this.#filter === 1) return (min + max) / 2 + ((max - min) / 2) * Math.sin(value)
    if (this.#filter === 2) {
      // Repeats from the lower to the upper limit once per 2π. `Math.floor` keeps the share
      // between 0 and 1 for negative values too: -π/2 is -0.25 turns and gives 0.75.
      const turns = value / (2 * Math.PI)
      return between(min, max, turns - Math.floor(turns))
    }
    return value
  }
  override addTo(pose: Pose) {
    const x = this.#shown(0)
    const y = this.#shown(1)
    if (this.#mode === 0) {
      pose.x += x
      pose.y += y
    } else if (this.#mode === 2) pose.stretch(x, y)
    else {
      // Turns about x and y are drawn like those of a card: the item gets narrower, and is hidden when seen from
      // behind.
      if (x !== 0 || y !== 0) {
        const scaleX = Math.cos(y)
        const scaleY = Math.cos(x)
        pose.stretch(scaleX, scaleY)
        // The product is negative when one axis alone is turned past a right angle. With both
        // turned that far the front faces the viewer again, and the item stays visible.
        if (scaleX * scaleY <= 0) pose.hidden = true
      }
      pose.turn(this.#shown(2))
    }
  }
}
