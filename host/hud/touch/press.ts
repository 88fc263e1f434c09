import type { HudItem } from '../item.ts'
import type { Scrollable } from '../registry.ts'
import { cornerPoint, deltaIn, inside } from './coordinates.ts'
import { DragBox } from './dragbox.ts'
import type { Hit } from './hitTest.ts'
import { VelocityTracker } from './velocity.ts'

/** Units that a finger must go along a list before the list takes it over. */
const SCROLL_THRESHOLD = 12
/** Units around an item in which a lift still counts as on it. */
const TOUCH_SLOP = 16

interface List extends HudItem {
  readonly scrollable: Scrollable
}
const isList = (item: HudItem): item is List => item.scrollable !== null

/** One finger from its press to its lift. It belongs to an item, until a list or a drag box takes it over. */
export class Press {
  readonly velocity = new VelocityTracker()
  x: number
  y: number
  readonly #startX: number
  readonly #startY: number
  readonly #hit: HudItem | null
  /** The item that is told of the press, and then must be told of its end. */
  #owner: HudItem | null
  #ownerNotified = false
  /** Drag boxes that may still take over the finger. `#box` is the one that has. */
  readonly #boxes: readonly DragBox[]
  readonly #blocked: boolean
  #box: DragBox | null = null
  /** Lists around the press. The first one that fits takes over, and becomes `#list`. */
  #lists: List[] = []
  #list: List | null = null

  constructor(
    readonly pen: number,
    found: Hit,
    x: number,
    y: number,
  ) {
    this.x = this.#startX = x
    this.y = this.#startY = y
    this.#hit = found.hit
    this.#owner = found.owner
    this.#boxes = found.boxes
    this.#blocked = found.blocked
  }

  /** Whether the interface has the finger. While drag boxes only wait for it, it is the 3D scene's. */
  get held() {
    return this.#hit !== null || this.#box !== null || this.#blocked
  }

  begin(tick: number) {
    this.velocity.record(tick, this.x, this.y)
    const owner = this.#owner
    const atOnce = owner instanceof DragBox && !owner.waits ? owner : null
    if (!atOnce) {
      for (let item = this.#hit; item; item = item.parent) if (isList(item)) this.#lists.push(item)
      for (const list of this.#lists) list.scrollable.grab()
    }
    if (!owner) return
    owner.world.call(owner.api, 'OnTouchDown', ...cornerPoint(owner, this.x, this.y))
    // `OnTouchDown` may have given the finger away.
    if (this.#owner !== owner || owner.freed) return
    this.#ownerNotified = true
    owner.pressed(true)
    owner.world.call(owner.api, 'OnClick', 0, 0)
    if (atOnce && this.#owner === owner && !this.#box) this.drag(atOnce)
  }

  // ----------------------------------------------------------------------------------------- taking over

  move(x: number, y: number, tick: number) {
    const dx = x - this.x
    const dy = y - this.y
    this.follow(x, y, tick)
    if (this.#box) this.#box.move(dx, dy)
    else if (this.#list) this.#scroll(this.#list, ...deltaIn(this.#list, dx, dy))
    else this.#tryTakeOver(x - this.#startX, y - this.#startY)
  }
  follow(x: number, y: number, tick: number) {
    this.x = x
    this.y = y
    this.velocity.record(tick, x, y)
  }
  #scroll(list: List, x: number, y: number) {
    const delta = list.scrollable.horizontal ? x : y
    if (delta !== 0) list.scrollable.by(delta)
  }

  #tryTakeOver(dx: number, dy: number) {
    for (const list of this.#lists) {
      const [x, y] = deltaIn(list, dx, dy)
      const [along, off] = list.scrollable.horizontal ? [x, y] : [y, x]
      if (
        Math.abs(along) < SCROLL_THRESHOLD ||
        Math.abs(along) <= Math.abs(off) ||
        !list.scrollable.canScroll()
      )
        continue
      this.leave()
      this.#list = list
      this.#scroll(list, past(x, SCROLL_THRESHOLD), past(y, SCROLL_THRESHOLD))
      return
    }
    for (const box of this.#boxes) {
      if (!ready(box) || box.held || !begins(box, dx, dy)) continue
      this.leave()
      this.drag(box)
      const [x, y] = [past(dx, box.gapX), past(dy, box.gapY)]
      if (x !== 0 || y !== 0) box.move(x, y)
      return
    }
  }

  drag(box: DragBox) {
    // The box has a finger already; a second one can only pinch.
    if (box.held) return
    this.#box = box
    box.begin(this.velocity)
  }
  /** The drag box that two fingers would pinch. */
  get pinchBox(): DragBox | null {
    const own = this.#owner instanceof DragBox ? [this.#owner] : []
    const boxes = this.#box ? [this.#box] : [...this.#boxes, ...own]
    return (!this.#list && boxes.find(box => box.pinches && ready(box))) || null
  }
  /** Makes this finger one of the two that pinch the box. */
  join(box: DragBox) {
    if (this.#owner !== box) this.leave()
    this.#box = box
  }

  /** Ends the press for its item, since something else has the finger now. */
  leave() {
    this.dropOwner()?.()
  }
  /** Ends the press for its item. Returns the callback that tells the script, or null when there is nothing to tell. */
  dropOwner(): (() => void) | null {
    const owner = this.#owner
    const notified = this.#ownerNotified
    this.#owner = null
    this.#ownerNotified = false
    if (!owner || !notified) return null
    owner.pressed(false)
    return () => {
      if (!owner.freed) owner.world.call(owner.api, 'OnClick', 2, 0)
    }
  }

  // ------------------------------------------------------------------------------------------------ ends

  /**
   * Ends what this press does with `top` and all below it, since they take no touches any more. Returns the callbacks
   * that are due.
   */
  lost(top: HudItem): (() => void)[] {
    const due: (() => void)[] = []
    if (isInTree(this.#owner, top)) {
      const end = this.dropOwner()
      if (end) due.push(end)
    }
    for (const list of this.#lists) if (isInTree(list, top)) list.scrollable.endGesture(0)
    this.#lists = this.#lists.filter(list => !isInTree(list, top))
    if (isInTree(this.#list, top)) this.#list = null
    const box = this.#box
    if (box && isInTree(box, top)) {
      this.#box = null
      due.push(() => box.endGesture())
    }
    return due
  }

  end(tick: number, lifted: boolean, others: readonly Press[]) {
    const box = this.#box
    const second = others.find(other => other.#box === box)
    if (second) box?.continueWith(second.velocity)
    else box?.endGesture()
    const speed = this.velocity.speed(tick)
    for (const list of this.#lists) {
      const [x, y] = list === this.#list ? deltaIn(list, ...speed) : [0, 0]
      list.scrollable.endGesture(list.scrollable.horizontal ? x : y)
    }
    this.#lists = []
    const owner = this.#owner
    if (!lifted || !owner || !this.#ownerNotified || !this.#stayed(owner)) {
      this.leave()
      return
    }
    const end = this.dropOwner()
    const code = owner.clicked(...cornerPoint(owner, this.x, this.y))
    if (code === null) end?.()
    else if (!owner.freed) owner.world.call(owner.api, 'OnClick', 1, code)
  }
  /** Whether the finger has lifted on the item, or on what was hit in it, and not on the way to a drag. */
  #stayed(owner: HudItem) {
    const { x, y } = this
    const dx = x - this.#startX
    const dy = y - this.#startY
    if (!this.#box && this.#boxes.some(box => ready(box) && passedThreshold(box, dx, dy))) return false
    return inside(owner, x, y, TOUCH_SLOP) || (this.#hit !== null && inside(this.#hit, x, y, TOUCH_SLOP))
  }
}

/** Whether the item is `top` or is a descendant of it. */
export function isInTree(item: HudItem | null, top: HudItem) {
  for (let one = item; one; one = one.parent) if (one === top) return true
  return false
}
const ready = (box: DragBox) => !box.freed && box.enabled && box.visible && box.uiEvent !== false
/** Whether the finger has moved past the box's drag threshold. */
const passedThreshold = (box: DragBox, dx: number, dy: number) =>
  (dx !== 0 && Math.abs(dx) >= box.gapX) || (dy !== 0 && Math.abs(dy) >= box.gapY)
const begins = (box: DragBox, dx: number, dy: number) =>
  passedThreshold(box, dx, dy) && (!box.slider || Math.abs(dx) > Math.abs(dy))
/** What is left of a distance after the threshold. */
const past = (delta: number, gap: number) => Math.sign(delta) * Math.max(0, Math.abs(delta) - gap)
