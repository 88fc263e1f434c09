/*
 * Swings an item's tint between its drawable's own colour and a second one, in a run without end.
 * The start methods set colour and speed; in each tick `show` then works out a new tint and
 * reports a changed pose, and `addTo` hands the tint to the pose. The drawable's stored colour is
 * not written, so `stop` restores the look by dropping the tint.
 */
import type { Pose } from '../pose.ts'
import type { AnimationDesc, Color } from '../types.ts'
import type { World } from '../world.ts'
import { BaseAnimation, between } from './base.ts'

const TICKS = 60

/** "flash": the item's tint swings between its own and a second colour. */
export class Flash extends BaseAnimation {
  #second: Color
  /** How often a second the tint swings there and back. */
  #speed: number
  #tint: Color | null = null

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    this.#second = desc.color ?? [1, 1, 1, 1]
    this.#speed = desc.speed ?? 1
    if (desc.play) this.startPlay()
  }

  override startPlay() {
    this.startRun(Number.POSITIVE_INFINITY, 0)
  }
  override startFlash(color: Color) {
    if (color) this.#second = [...color]
    this.startPlay()
  }
  override startAni(_kind: unknown, color?: unknown, speed?: unknown) {
    if (typeof speed === 'number' && speed > 0) this.#speed = speed
    this.startFlash(color as Color)
  }

  protected override show(_share: number, tick: number): undefined {
    const { attachedItem: item } = this
    const own = item?.ownDrawable()?.getColor()
    if (!item || !own) return
    // A cosine wave from 0 to 1 and back: at speed 1, tick 0 gives 0, tick 15 gives 0.5, tick 30
    // gives 1 and tick 60 gives 0 again.
    const part = (1 - Math.cos((2 * Math.PI * this.#speed * tick) / TICKS)) / 2
    // Has to be a new array in each tick, as `HudDrawable.pictures` compares tints by reference
    // before it draws again.
    this.#tint = own.map((from, i) => between(from, this.#second[i] ?? 1, part))
    item.poseChanged()
  }
  override stop() {
    this.halt()
    this.#tint = null
    this.attachedItem?.poseChanged()
  }
  override addTo(pose: Pose) {
    if (this.#tint) pose.tint = this.#tint
  }
}
