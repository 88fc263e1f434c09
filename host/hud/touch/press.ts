import type { HudItem } from '../item.ts'
import type { Slide } from '../kinds.ts'
import { DragBox } from './dragbox.ts'
import type { Found } from './find.ts'
import { cornerPoint, inside, wayIn } from './place.ts'
import { Trail } from './trail.ts'

/** Units that a finger must go along a list before the list takes it over. */
const SLIDE_GAP = 12
/** Units around an item in which a lift still counts as on it. */
const GRACE = 16

interface List extends HudItem {
  readonly slide: Slide
}
const isList = (item: HudItem): item is List => item.slide !== null

/** One finger from its press to its lift. It belongs to an item, until a list or a drag box takes it over. */
export class Press {
  readonly trail = new Trail()
  x: number
  y: number
  readonly #startX: number
  readonly #startY: number
  readonly #hit: HudItem | null
  /** Has been told of the press, or will be, and must hear how it ends. */
  #owner: HudItem | null
  #told = false
  /** Drag boxes that may still take over, and the one that has. */
  readonly #boxes: readonly DragBox[]
  readonly #shut: boolean
  #box: DragBox | null = null
  /** Lists around the press; the first one that fits takes over. */
  #lists: List[] = []
  #list: List | null = null

  constructor(
    readonly pen: number,
    found: Found,
    x: number,
    y: number,
  ) {
    this.x = this.#startX = x
    this.y = this.#startY = y
    this.#hit = found.hit
    this.#owner = found.owner
    this.#boxes = found.boxes
    this.#shut = found.shut
  }

  /** False while drag boxes only wait for the finger: until then it is the 3D scene's. */
  get held() {
    return this.#hit !== null || this.#box !== null || this.#shut
  }

  begin(tick: number) {
    this.trail.mark(tick, this.x, this.y)
    const owner = this.#owner
    const atOnce = owner instanceof DragBox && !owner.waits ? owner : null
    if (!atOnce) {
      for (let item = this.#hit; item; item = item.parent) if (isList(item)) this.#lists.push(item)
      for (const list of this.#lists) list.slide.grab()
    }
    if (!owner) return
    owner.world.call(owner.face, 'OnTouchDown', ...cornerPoint(owner, this.x, this.y))
    // Each of these scripts may give the finger away.
    if (this.#owner !== owner || owner.freed) return
    this.#told = true
    owner.pressed(true)
    owner.world.call(owner.face, 'OnClick', 0, 0)
    if (atOnce && this.#owner === owner && !this.#box) this.drag(atOnce)
  }

  // ----------------------------------------------------------------------------------------- taking over

  move(x: number, y: number, tick: number) {
    const dx = x - this.x
    const dy = y - this.y
    this.follow(x, y, tick)
    if (this.#box) this.#box.move(dx, dy)
    else if (this.#list) this.#slide(this.#list, ...wayIn(this.#list, dx, dy))
    else this.#contest(x - this.#startX, y - this.#startY)
  }
  follow(x: number, y: number, tick: number) {
    this.x = x
    this.y = y
    this.trail.mark(tick, x, y)
  }
  #slide(list: List, x: number, y: number) {
    const way = list.slide.across ? x : y
    if (way !== 0) list.slide.by(way)
  }

  #contest(dx: number, dy: number) {
    for (const list of this.#lists) {
      const [x, y] = wayIn(list, dx, dy)
      const [along, off] = list.slide.across ? [x, y] : [y, x]
      if (Math.abs(along) < SLIDE_GAP || Math.abs(along) <= Math.abs(off) || !list.slide.canSlide()) continue
      this.leave()
      this.#list = list
      this.#slide(list, past(x, SLIDE_GAP), past(y, SLIDE_GAP))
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
    // A second finger can only pinch.
    if (box.held) return
    this.#box = box
    box.begin(this.trail)
  }
  /** The drag box that two fingers would pinch. */
  get pinchBox(): DragBox | null {
    const own = this.#owner instanceof DragBox ? [this.#owner] : []
    const boxes = this.#box ? [this.#box] : [...this.#boxes, ...own]
    return (!this.#list && boxes.find(box => box.pinches && ready(box))) || null
  }
  /** One of two fingers on the box. */
  join(box: DragBox) {
    if (this.#owner !== box) this.leave()
    this.#box = box
  }

  /** Somebody else has the finger now: for its item the press is over. */
  leave() {
    this.disown()?.()
  }
  /** The same with the callback left to the caller. */
  disown(): (() => void) | null {
    const owner = this.#owner
    const told = this.#told
    this.#owner = null
    this.#told = false
    if (!owner || !told) return null
    owner.pressed(false)
    return () => {
      if (!owner.freed) owner.world.call(owner.face, 'OnClick', 2, 0)
    }
  }

  // ------------------------------------------------------------------------------------------------ ends

  /** What is `top` or lies below it takes no touches any more. Answers with the callbacks that are due. */
  lost(top: HudItem): (() => void)[] {
    const due: (() => void)[] = []
    if (below(this.#owner, top)) {
      const end = this.disown()
      if (end) due.push(end)
    }
    for (const list of this.#lists) if (below(list, top)) list.slide.letGo(0)
    this.#lists = this.#lists.filter(list => !below(list, top))
    if (below(this.#list, top)) this.#list = null
    const box = this.#box
    if (box && below(box, top)) {
      this.#box = null
      due.push(() => box.letGo())
    }
    return due
  }

  end(tick: number, lifted: boolean, others: readonly Press[]) {
    const box = this.#box
    const second = others.find(other => other.#box === box)
    if (second) box?.leadOn(second.trail)
    else box?.letGo()
    const speed = this.trail.speed(tick)
    for (const list of this.#lists) {
      const [x, y] = list === this.#list ? wayIn(list, ...speed) : [0, 0]
      list.slide.letGo(list.slide.across ? x : y)
    }
    this.#lists = []
    const owner = this.#owner
    if (!lifted || !owner || !this.#told || !this.#stayed(owner)) {
      this.leave()
      return
    }
    const end = this.disown()
    const code = owner.clicked(...cornerPoint(owner, this.x, this.y))
    if (code === null) end?.()
    else if (!owner.freed) owner.world.call(owner.face, 'OnClick', 1, code)
  }
  /** Lifted on the item, or on what was hit in it, and not on the way to a drag. */
  #stayed(owner: HudItem) {
    const { x, y } = this
    const dx = x - this.#startX
    const dy = y - this.#startY
    if (!this.#box && this.#boxes.some(box => ready(box) && gone(box, dx, dy))) return false
    return inside(owner, x, y, GRACE) || (this.#hit !== null && inside(this.#hit, x, y, GRACE))
  }
}

/** Whether the item is `top` or hangs below it. */
export function below(item: HudItem | null, top: HudItem) {
  for (let one = item; one; one = one.parent) if (one === top) return true
  return false
}
const ready = (box: DragBox) => !box.freed && box.enabled && box.visible && box.uiEvent !== false
/** The finger has left the gaps of the box. */
const gone = (box: DragBox, dx: number, dy: number) =>
  (dx !== 0 && Math.abs(dx) >= box.gapX) || (dy !== 0 && Math.abs(dy) >= box.gapY)
const begins = (box: DragBox, dx: number, dy: number) =>
  gone(box, dx, dy) && (!box.slider || Math.abs(dx) > Math.abs(dy))
/** What is left of a way after the gap that a finger had to go first. */
const past = (way: number, gap: number) => Math.sign(way) * Math.max(0, Math.abs(way) - gap)
