/*
 * Routes fingers, the wheel and trackpad pinches to what lies under them. A press is hit-tested
 * once and kept under its finger's number, and later moves and lifts go to that `Press`; two
 * presses that share a pinch box move it together. When scripts take items away or start a drag
 * themselves, the resulting callbacks wait in `#due`, which is emptied before the next input is
 * handled or by the clock's report, whichever comes first.
 */
import { endTyping } from '../edit.ts'
import type { Form } from '../form.ts'
import type { HudItem } from '../item.ts'
import type { Touches } from '../subsystems.ts'
import type { Flag } from '../types.ts'
import type { World } from '../world.ts'
import { DragBox } from './dragbox.ts'
import { find } from './hitTest.ts'
import { isInTree, Press } from './press.ts'

/** Units that a notch of the wheel scrolls. */
const NOTCH = 100

/** Gives each finger to an item, a list or a drag box. */
class TouchRouter implements Touches {
  /** Presses by the number of the finger; null for those that the 3D scene has. */
  readonly #presses = new Map<number, Press | null>()
  #multiple = false
  /** Callbacks that scripts have caused: they come with the next event or tick, never inside the script's call. */
  #due: (() => void)[] = []
  /** The drag box that a trackpad or the wheel pinches. */
  #pinched: DragBox | null = null

  constructor(
    readonly world: World,
    readonly forms: readonly Form[],
  ) {}

  get #tick() {
    return this.world.clock.tick
  }
  #runPending() {
    // Each callback leaves the queue before it runs, so it runs once even if it adds others; those
    // run in the same loop.
    while (this.#due.length > 0) this.#due.shift()!()
  }
  #defer(calls: (() => void)[]) {
    if (calls.length === 0) return
    this.#due.push(...calls)
    // If an input event empties the queue first, this report finds nothing to do.
    this.world.clock.report(null, 'end of a touch', () => this.#runPending())
  }

  setMultipleTouch(on: Flag) {
    this.#multiple = !!on
  }

  press(pen: number, x: number, y: number): boolean {
    this.#runPending()
    if (this.#presses.has(pen)) this.cancel(pen)
    // Fingers of the 3D scene count here too. The refused finger gets no entry, so its moves and
    // lifts are ignored.
    if (!this.#multiple && this.#presses.size > 0) return true
    // Beside the page a press reaches only the 3D scene, and only where nothing covers it at the page's edge.
    const { pageW } = this.world
    const isBeside = x < 0 || x > pageW
    if (isBeside && find(this.forms, x < 0 ? 1 : pageW - 1, y)) return true
    const found = isBeside ? null : find(this.forms, x, y)
    const { box } = this.world.typing
    // Must come before the return for "off", so that a press on a blocked page ends typing as
    // well.
    if (box && !isInTree(found === 'off' ? null : (found?.hit ?? null), box)) endTyping(this.world)
    if (found === 'off') return true
    const press = found && new Press(pen, found, x, y)
    // Stored before `begin`, because `OnTouchDown` may call `startDrag`, and `dragOn` looks for
    // the press in this map.
    this.#presses.set(pen, press)
    press?.begin(this.#tick)
    return this.holds(pen)
  }
  move(pen: number, x: number, y: number) {
    this.#runPending()
    const press = this.#presses.get(pen)
    if (!press || (press.x === x && press.y === y)) return
    const box = press.pinchBox
    const other = box && this.#others(press).find(one => one.pinchBox === box)
    if (!other) {
      press.move(x, y, this.#tick)
      return
    }
    // Fingers at x 100 and 300 on one line have their middle at 200 and size 200. If the second
    // goes to 340, the middle moves by 20 and the factor is 240 / 200 = 1.2.
    const was = span(press, other)
    press.follow(x, y, this.#tick)
    const now = span(press, other)
    press.join(box)
    other.join(box)
    if (!box.held) box.begin(press.velocity)
    box.pinch(now.x, now.y, now.x - was.x, now.y - was.y, was.size > 0 ? now.size / was.size : 1)
  }
  #others(press: Press) {
    return [...this.#presses.values()].filter((one): one is Press => one !== null && one !== press)
  }

  holds(pen: number) {
    return this.#presses.get(pen)?.held ?? false
  }

  lift(pen: number, x: number, y: number) {
    // The last stretch counts as movement, so it can still start a drag or scroll before the press
    // ends.
    this.move(pen, x, y)
    this.#end(pen, true)
  }
  cancel(pen: number) {
    this.#runPending()
    this.#end(pen, false)
  }
  #end(pen: number, lifted: boolean) {
    const press = this.#presses.get(pen)
    // Removed first, so that scripts called by `end` no longer find this finger, for example
    // through `startDrag`.
    this.#presses.delete(pen)
    if (press) press.end(this.#tick, lifted, this.#others(press))
  }

  lost(item: HudItem) {
    for (const press of this.#presses.values()) if (press) this.#defer(press.lost(item))
    const pinched = this.#pinched
    if (pinched && isInTree(pinched, item)) {
      this.#pinched = null
      this.#defer([() => pinched.endGesture()])
    }
    const { box } = this.world.typing
    if (box && isInTree(box, item)) this.#defer([() => this.#checkTyping()])
  }
  /** Ends text input when the edit box can no longer be seen. */
  #checkTyping() {
    const { box } = this.world.typing
    if (!box) return
    let top = box
    let seen = !box.freed && box.visible
    for (; top.parent; top = top.parent) seen &&= top.parent.visible
    // The topmost parent must be the root of a shown layer; an item taken out of the tree ends at
    // some other top.
    seen &&= this.forms.some(form => form.shown && form.layers.some(one => one.shown && one.root === top))
    if (!seen) endTyping(this.world)
  }
  dragOn(box: HudItem) {
    const press = [...this.#presses.values()].findLast(one => one !== null)
    if (!press || !(box instanceof DragBox)) return
    // The item loses the press now, but its `OnClick` with 2 comes later, just before the drag
    // begins.
    const end = press.dropOwner()
    this.#defer([...(end ? [end] : []), () => press.drag(box)])
  }

  wheel(x: number, y: number, notches: number, sideways: boolean): boolean {
    this.#runPending()
    const found = find(this.forms, x, y)
    if (!found || found === 'off') return false
    const box = found.boxes.find(one => one.api.OnWheel && !one.held)
    if (box && !sideways) {
      this.world.call(box.api, 'OnWheel', x, y, notches)
      return true
    }
    const lists: NonNullable<HudItem['scrollable']>[] = []
    for (let item = found.hit; item; item = item.parent) {
      if (item.scrollable?.canScroll() && item.type !== 'swapbox') lists.push(item.scrollable)
    }
    // Prefers the innermost list that runs the wheel's way, else the innermost of any direction,
    // so a plain wheel can scroll a horizontal list.
    const list = lists.find(one => one.horizontal === sideways) ?? lists[0]
    if (!list) return false
    list.grab()
    list.by(-notches * NOTCH)
    list.endGesture(0)
    return true
  }

  pinch(x: number, y: number, factor: number, state: 1 | 2): boolean {
    this.#runPending()
    if (state === 2) {
      const box = this.#pinched
      this.#pinched = null
      box?.endGesture()
      return box !== null
    }
    if (!this.#pinched) {
      const found = find(this.forms, x, y)
      // This press only serves to ask for the pinch box; it is neither stored nor begun, so no
      // item hears of it.
      const box = found && found !== 'off' && new Press(-1, found, x, y).pinchBox
      if (!box || box.held) return false
      this.#pinched = box
      box.begin(null)
    }
    // `OnDragStart` may have hidden the box, in which case `lost` has cleared the field.
    this.#pinched?.pinch(x, y, 0, 0, factor)
    return true
  }
}

/** Middle between two fingers and their distance. */
const span = (a: Press, b: Press) => ({
  x: (a.x + b.x) / 2,
  y: (a.y + b.y) / 2,
  size: Math.hypot(a.x - b.x, a.y - b.y),
})
export const createTouches = (world: World, forms: readonly Form[]): Touches => new TouchRouter(world, forms)
