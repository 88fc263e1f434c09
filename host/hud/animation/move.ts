import type { AnimationDesc, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { axes, BaseAnimation, between } from './base.ts'

/** x, y, scale along both axes, alpha */
type PoseValues = readonly [number, number, number, number, number]

/** Takes its item's own place, scale and alpha to new ones, and leaves it there. */
export class Move extends BaseAnimation {
  readonly #offset: boolean
  /** Share of the remaining distance that each tick closes when a move has no time. */
  #spring: number
  /** Distance at which a spring has arrived, in units; for scale and alpha a hundredth of it. */
  readonly #gap: number
  #springs = false
  #target: { pos: Vec | null; scale: readonly [number, number]; alpha: number } = {
    pos: null,
    scale: [1, 1],
    alpha: 1,
  }
  #from: PoseValues = [0, 0, 1, 1, 1]
  #to: PoseValues = [0, 0, 1, 1, 1]
  readonly #fixed: AnimationDesc

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    this.#offset = desc.pos_mode === 1
    this.#spring = desc.ani_spring ?? 0
    this.#gap = desc.ani_gap ?? 0.5
    this.#fixed = { ...desc }
  }

  override startAniEx(
    target: Vec | null | undefined,
    scale: number | Vec,
    alpha: number,
    time?: number,
    curve?: number,
  ) {
    if (!this.attachedItem) return
    this.#target = { pos: target ? [...target] : null, scale: axes(scale ?? 1), alpha: alpha ?? 1 }
    this.#springs = !time && this.#spring > 0
    this.startRun(this.#springs ? Number.POSITIVE_INFINITY : time, curve)
  }
  override startPlay() {
    const { tgt_pos, tgt_scale, tgt_alpha, ani_time, ani_mode } = this.#fixed
    this.startAniEx(tgt_pos, tgt_scale ?? 1, tgt_alpha ?? 1, ani_time, ani_mode)
  }
  override setAniTgtPos(pos: Vec) {
    this.#fixed.tgt_pos = [...pos]
  }
  override setAniSpring(spring: number) {
    this.#spring = spring
  }

  protected override begins() {
    const { attachedItem: item } = this
    if (!item) return
    const { pos, scale, alpha } = this.#target
    this.#from = [item.x, item.y, item.sx, item.sy, item.alpha]
    const [x, y] = this.#offset ? [item.x, item.y] : [0, 0]
    this.#to = [pos ? x + (pos[0] ?? 0) : item.x, pos ? y + (pos[1] ?? 0) : item.y, scale[0], scale[1], alpha]
  }

  protected override show(share: number, tick: number) {
    const { attachedItem: item } = this
    if (!item) return true
    if (this.#springs) return this.#close(tick)
    const [x, y, sx, sy, alpha] = this.#from.map((from, i) => between(from, this.#to[i], share))
    this.#put(x, y, sx, sy, alpha)
    return false
  }
  /** Sets only the values that this move changes, so that several moves can share an item. */
  #put(x: number, y: number, sx: number, sy: number, alpha: number) {
    const item = this.attachedItem!
    const from = this.#from
    const to = this.#to
    if (from[0] !== to[0] || from[1] !== to[1]) item.setPos([x, y])
    if (from[2] !== to[2] || from[3] !== to[3]) item.setScale([sx, sy])
    if (from[4] !== to[4]) item.alpha = alpha
    item.poseChanged()
  }
  #close(tick: number) {
    const item = this.attachedItem!
    // Each repeat begins where the first run did.
    if (tick <= 1) this.#put(...this.#from)
    if (tick === 0) return false
    const now: PoseValues = [item.x, item.y, item.sx, item.sy, item.alpha]
    const to = this.#to
    const next = now.map((from, i) => between(from, to[i], Math.min(1, this.#spring)))
    const there = next.every((value, i) => Math.abs(to[i] - value) < this.#gap * (i < 2 ? 1 : 0.01))
    const [x, y, sx, sy, alpha] = there ? to : next
    this.#put(x, y, sx, sy, alpha)
    return there
  }
}
