import type { HudItem } from '../item.ts'
import { itemOf } from '../itemApi.ts'
import type { DragSlot, Item } from '../types.ts'
import { deltaIn } from './coordinates.ts'

const NO_LIMIT = Number.POSITIVE_INFINITY

/** How a finger's movement moves an item along one axis. */
class Axis {
  factor = 1
  /** Limits of the item's movement since the drag began. */
  minDelta = -NO_LIMIT
  maxDelta = NO_LIMIT
  /** Limits of the item's edges. */
  minEdge = -NO_LIMIT
  maxEdge = NO_LIMIT
  speed = 0
  #start = 0
  /** Where the item would be without limits, and where it was put. */
  #wanted = 0
  #put = 0

  begin(at: number) {
    this.#start = this.#wanted = this.#put = at
  }
  /**
   * Moves the item by `delta` and returns its new place. `near` and `far` are the item's edges, seen from its place.
   */
  by(delta: number, at: number, near: number, far: number, spring: number) {
    // When a script has moved the item, the finger moves it on from there.
    if (at !== this.#put) this.#wanted = at
    this.#wanted += delta * this.factor
    let to = Math.min(this.#start + this.maxDelta, Math.max(this.#start + this.minDelta, this.#wanted))
    const least = this.minEdge - near
    const most = this.maxEdge - far
    if (to < least) to = least + (to - least) * spring
    else if (to > most) to = most + (to - most) * spring
    this.#put = to
    return to
  }
}

/** An item that follows the finger of a drag box. */
export class Slot implements DragSlot {
  readonly x = new Axis()
  readonly y = new Axis()
  spring = 0
  inertia = 0
  #item: HudItem | null = null

  get item() {
    return this.#item?.freed ? null : this.#item
  }
  set item(item: HudItem | null) {
    this.#item = item
    this.begin()
  }

  /** Begins a drag: distances and their limits count from the item's present place. */
  begin() {
    const { item } = this
    if (!item) return
    this.x.begin(item.x)
    this.y.begin(item.y)
  }
  /** Moves the item by the distance that the finger has gone on the page. */
  move(dx: number, dy: number) {
    const { item } = this
    if (!item) return
    const [x, y] = deltaIn(item.parent, dx, dy)
    this.#shift(x, y)
  }
  #shift(x: number, y: number) {
    const item = this.item!
    const left = item.left * item.sx
    const top = item.top * item.sy
    item.setPos([
      this.x.by(x, item.x, left, left + Math.abs(item.w) * item.sx, this.spring),
      this.y.by(y, item.y, top, top + Math.abs(item.h) * item.sy, this.spring),
    ])
  }
  /** Scales the item about a point of the page. */
  scale(factor: number, x: number, y: number, min: number, max: number) {
    const { item } = this
    if (!item || !(factor > 0)) return
    const to = Math.min(max, Math.max(min, item.sx * factor))
    const share = to / item.sx
    const place = item.parent ? deltaIn(item.parent, x - originX(item), y - originY(item)) : [x, y]
    item.setScale([to, item.sy * share])
    item.setPos([place[0] + (item.x - place[0]) * share, place[1] + (item.y - place[1]) * share])
    this.x.speed = this.y.speed = 0
  }

  /** Lets go of the item, which moves on with this speed on the page. */
  fling(vx: number, vy: number) {
    const [x, y] = deltaIn(this.item?.parent ?? null, vx, vy)
    this.x.speed = x
    this.y.speed = y
  }
  /** Runs one tick of coasting; false when the item rests. */
  coast(): boolean {
    const { item, x, y } = this
    if (!item || !(this.inertia > 0)) return false
    x.speed *= this.inertia
    y.speed *= this.inertia
    const was = [item.x, item.y]
    this.#shift(x.speed, y.speed)
    const went = Math.hypot(item.x - was[0], item.y - was[1])
    return went > REST
  }

  setDragObj(item: Item | null) {
    this.item = item ? itemOf(item) : null
  }
  setFactorXX(factor: number) {
    this.x.factor = factor
  }
  setFactorYY(factor: number) {
    this.y.factor = factor
  }
  setMinDeltaX(limit: number) {
    this.x.minDelta = limit
  }
  setMaxDeltaX(limit: number) {
    this.x.maxDelta = limit
  }
  setMinDeltaY(limit: number) {
    this.y.minDelta = limit
  }
  setMaxDeltaY(limit: number) {
    this.y.maxDelta = limit
  }
  setMinObjX(limit: number) {
    this.x.minEdge = limit
  }
  setMaxObjX(limit: number) {
    this.x.maxEdge = limit
  }
  setMinObjY(limit: number) {
    this.y.minEdge = limit
  }
  setMaxObjY(limit: number) {
    this.y.maxEdge = limit
  }
  setInertia(share: number) {
    this.inertia = share
  }
}

/** Speed below which coasting ends, in units a tick. */
const REST = 0.1

const originX = (item: HudItem) => item.parent?.pageMatrix()[4] ?? 0
const originY = (item: HudItem) => item.parent?.pageMatrix()[5] ?? 0
