import { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { DragBox as DragBoxOps, DragSlot, Flag, Item, ItemDesc } from '../types.ts'
import type { World } from '../world.ts'
import { Slot } from './slot.ts'
import type { VelocityTracker } from './velocity.ts'

const EDGE_SOUND = 'audio/drag_small.wav'

type Phase =
  | 'rest'
  /** A finger drags, or two fingers pinch. */
  | 'held'
  | 'coasting'

/**
 * "dragbox": an area in which a finger moves other items. `Press` calls it, and it calls the scripts in the right
 * order.
 */
export class DragBox extends HudItem {
  static override readonly fields: ReadonlySet<string> = new Set([
    ...HudItem.fields,
    ...(
      'drag_gap_x drag_gap_y factor_x factor_y min_dx max_dx min_dy max_dy limit_spring inertia slider ' +
      'min_scale max_scale audio_x_gap allow_pinch'
    ).split(' '),
  ])
  static override readonly Api: typeof ItemApi = class extends ItemApi implements DragBoxOps {
    get #box() {
      return itemOf(this) as DragBox
    }
    setDragObj(item: Item | null) {
      this.#box.main.setDragObj(item)
    }
    setFactorXX(factor: number) {
      this.#box.main.setFactorXX(factor)
    }
    setFactorYY(factor: number) {
      this.#box.main.setFactorYY(factor)
    }
    setMinDeltaX(limit: number) {
      this.#box.main.setMinDeltaX(limit)
    }
    setMaxDeltaX(limit: number) {
      this.#box.main.setMaxDeltaX(limit)
    }
    setMinDeltaY(limit: number) {
      this.#box.main.setMinDeltaY(limit)
    }
    setMaxDeltaY(limit: number) {
      this.#box.main.setMaxDeltaY(limit)
    }
    setMinObjX(limit: number) {
      this.#box.main.setMinObjX(limit)
    }
    setMaxObjX(limit: number) {
      this.#box.main.setMaxObjX(limit)
    }
    setMinObjY(limit: number) {
      this.#box.main.setMinObjY(limit)
    }
    setMaxObjY(limit: number) {
      this.#box.main.setMaxObjY(limit)
    }
    setInertia(share: number) {
      this.#box.main.setInertia(share)
    }
    setAllowPinch(on: Flag) {
      this.#box.pinches = !!on
    }
    exAddDragObj(item: Item): DragSlot {
      return this.#box.addSlot(itemOf(item))
    }
    exRemoveDragSlot(slot: DragSlot) {
      this.#box.removeSlot(slot)
    }
    startDrag() {
      this.#box.world.touches.dragOn?.(this.#box)
    }
    endDrag(_now: 1) {
      this.#box.cut()
    }
    getDragSpeed(out: number[] = []): number[] {
      const [x, y] = this.#box.speed
      out[0] = x
      out[1] = y
      out[2] = 0
      return out
    }
  }

  readonly main = new Slot()
  readonly #slots: Slot[] = [this.main]
  readonly gapX: number
  readonly gapY: number
  readonly slider: boolean
  readonly #minScale: number
  readonly #maxScale: number
  readonly #soundGap: number
  #sounded = 0
  pinches: boolean
  /** Speed of the finger that drags; null for a pinch by trackpad or wheel. */
  #velocity: VelocityTracker | null = null
  #lifted: readonly [number, number] = [0, 0]

  #phase: Phase = 'rest'
  #moved = false
  #pinching = false

  constructor(world: World, desc: ItemDesc) {
    super(world, desc)
    const { main } = this
    this.gapX = desc.drag_gap_x ?? 0
    this.gapY = desc.drag_gap_y ?? 0
    this.slider = !!desc.slider
    this.pinches = !!desc.allow_pinch
    this.#minScale = desc.min_scale ?? 1
    this.#maxScale = desc.max_scale ?? Number.POSITIVE_INFINITY
    this.#soundGap = desc.audio_x_gap ?? 0
    main.x.factor = desc.factor_x ?? 1
    main.y.factor = desc.factor_y ?? 1
    main.x.minDelta = desc.min_dx ?? Number.NEGATIVE_INFINITY
    main.x.maxDelta = desc.max_dx ?? Number.POSITIVE_INFINITY
    main.y.minDelta = desc.min_dy ?? Number.NEGATIVE_INFINITY
    main.y.maxDelta = desc.max_dy ?? Number.POSITIVE_INFINITY
    main.spring = desc.limit_spring ?? 0
    main.inertia = desc.inertia ?? 0
  }

  override get handles() {
    return true
  }
  /** Whether the finger must go some distance before the drag begins. */
  get waits() {
    return this.gapX > 0 || this.gapY > 0 || this.slider
  }
  get held() {
    return this.#phase === 'held'
  }
  /** Speed of the finger on the page, units a tick. After the lift it stays what it was then. */
  get speed(): readonly [number, number] {
    return this.#velocity?.speed(this.world.clock.tick) ?? this.#lifted
  }

  addSlot(item: HudItem) {
    const slot = new Slot()
    slot.item = item
    slot.spring = this.main.spring
    this.#slots.push(slot)
    return slot
  }
  removeSlot(slot: DragSlot) {
    const at = this.#slots.indexOf(slot as Slot)
    if (at > 0) this.#slots.splice(at, 1)
  }
  #notify(hook: string, ...args: unknown[]) {
    if (!this.freed) this.world.call(this.api, hook, ...args)
  }

  // ------------------------------------------------------------------------------------- by the fingers

  begin(velocity: VelocityTracker | null) {
    if (this.#phase === 'coasting') this.#rest()
    this.#phase = 'held'
    this.#moved = this.#pinching = false
    this.#velocity = velocity
    this.#lifted = [0, 0]
    this.#notify('OnDragStart')
  }
  /** Moves the items by the distance that the finger has gone on the page. */
  move(dx: number, dy: number) {
    if (!this.#ready()) return
    for (const slot of [...this.#slots]) slot.move(dx, dy)
    this.#sound(dx)
    this.#notify('OnDraging')
  }
  /** Reports the first movement of a drag. False when a callback has ended the drag. */
  #ready() {
    if (this.#phase !== 'held') return false
    if (!this.#moved) {
      this.#moved = true
      this.#notify('OnDragMoved', 1)
      for (const slot of this.#slots) slot.begin()
    }
    return this.held
  }
  #sound(dx: number) {
    if (!(this.#soundGap > 0)) return
    this.#sounded += Math.abs(dx)
    if (this.#sounded < this.#soundGap) return
    this.#sounded %= this.#soundGap
    this.world.ports.playSound(EDGE_SOUND)
  }

  /** Two fingers around `x`, `y` have moved together by `dx`, `dy`, and their distance has changed by `factor`. */
  pinch(x: number, y: number, dx: number, dy: number, factor: number) {
    if (!this.#ready()) return
    if (!this.#pinching) {
      this.#pinching = true
      this.#notify('OnPinchStart')
      if (!this.held) return
    }
    this.main.move(dx, dy)
    this.main.scale(factor, x, y, this.#minScale, this.#maxScale)
    this.#notify('OnPinching')
  }
  #pinchEnd(rests: 0 | 1) {
    if (!this.#pinching) return
    this.#pinching = false
    this.#notify('OnPinchEnd', rests)
  }
  /** Called when one of two fingers has lifted; the drag goes on with the other. */
  continueWith(velocity: VelocityTracker) {
    this.#velocity = velocity
    this.#pinchEnd(0)
  }

  /** Called when the last finger has lifted, or its touch was cancelled. */
  endGesture() {
    if (this.#phase !== 'held' || this.freed) return
    this.#lifted = this.speed
    this.#velocity = null
    this.#pinchEnd(1)
    if (!this.#slots.some(slot => slot.inertia > 0)) {
      this.#rest()
      return
    }
    this.#phase = 'coasting'
    for (const slot of this.#slots) slot.fling(...this.#lifted)
    this.world.clock.start(this)
    this.#notify('OnDragEnd', 0)
  }

  // -------------------------------------------------------------------------------------------- coasting

  step() {
    let going = false
    for (const slot of this.#slots) if (slot.coast()) going = true
    if (!going) this.#restSoon()
  }
  #restSoon() {
    this.world.clock.stop(this)
    this.world.clock.report(this.api, 'end of a drag', () => {
      if (this.#phase === 'coasting') this.#rest()
    })
  }
  #rest() {
    this.world.clock.stop(this)
    this.#pinchEnd(1)
    this.#phase = 'rest'
    this.#notify('OnDragEnd', 1)
  }
  /** Ends coasting or drag without any further movement; reported a tick later. */
  cut() {
    if (this.#phase === 'rest') return
    this.#phase = 'coasting'
    this.#restSoon()
  }
  override free() {
    this.world.clock.stop(this)
    super.free()
  }
}
