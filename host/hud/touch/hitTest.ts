import type { Form, HudLayer } from '../form.ts'
import { HudItem } from '../item.ts'
import { applyInverse } from '../pose.ts'
import { otherSpelling } from '../world.ts'
import { within } from './coordinates.ts'
import { DragBox } from './dragbox.ts'

function hasHook(item: HudItem, hook: string) {
  const own = item.api as unknown as Record<string, unknown>
  return typeof (own[hook] ?? own[otherSpelling(hook)]) === 'function'
}

/** What lies under a finger. */
export interface Hit {
  /** The item that was hit; null when only drag boxes want the finger. */
  hit: HudItem | null
  /** The item that gets the press. */
  owner: HudItem | null
  /** Drag boxes that leave the press to what lies behind them until the finger has passed their drag threshold. */
  boxes: DragBox[]
  /** True when the 3D scene must not get the touch, even if no item takes it. */
  blocked: boolean
}

/** Whether the item takes presses, because of its type or a handler. */
const takesPress = (item: HudItem) =>
  item.enabled && (item.handles || hasHook(item, 'OnClick') || hasHook(item, 'OnTouchDown'))

class HitTest {
  readonly found: Hit = { hit: null, owner: null, boxes: [], blocked: false }
  readonly #form: Form

  constructor(form: Form) {
    this.#form = form
  }

  /**
   * True when the item or something in it was hit, so that nothing behind is asked. `x`, `y` count like places in its
   * parent.
   */
  hitTest(item: HudItem, x: number, y: number): boolean {
    if (!item.visible || item.uiEvent === false) return false
    const at = applyInverse(item.matrix, x, y)
    if (!at) return false
    const here = within(item, at)
    if (item.clip && !here) return false
    const order = item.drawOrder()
    for (let i = order.length - 1; i >= 0; i--) if (this.hitTest(order[i], at[0], at[1])) return true
    const part = here && partAt(item, at[0], at[1])
    if (part) return this.#recordHit(part)
    return here && this.#isHittable(item) && this.#recordHit(item)
  }

  /** Whether the finger can hit the item itself. */
  #isHittable(item: HudItem) {
    if (this.#isFilteredOut(item)) return false
    if (LISTS.has(item.type)) {
      return !!item.scrollable?.canScroll() || hasHook(item, 'OnClick') || hasHook(item, 'OnItemClick')
    }
    if (item.handles || hasHook(item, 'OnClick') || hasHook(item, 'OnTouchDown')) return true
    return item.uiEvent === true && item.shownDrawable() !== null
  }
  /**
   * Whether the form's filter keeps touches from the item. It concerns only keys and items with `OnClick`, and lets some
   * of them through.
   */
  #isFilteredOut(item: HudItem) {
    const { filter } = this.#form
    if (!filter || item instanceof DragBox || LISTS.has(item.type)) return false
    if (item.type !== 'key' && !hasHook(item, 'OnClick')) return false
    for (let one: HudItem | null = item; one; one = one.parent) if (filter.has(one)) return false
    return true
  }

  #recordHit(hit: HudItem): boolean {
    let owner: HudItem | null = hit
    while (owner && !this.#owns(owner, hit)) {
      if (owner instanceof DragBox && owner.enabled && owner.waits) {
        this.#addDragCandidate(owner)
        // Nothing in front of the drag box wants the press, so what lies behind it may have it.
        return false
      }
      owner = owner.parent
    }
    this.found.hit = hit
    this.found.owner = owner
    for (let item: HudItem | null = hit; item; item = item.parent) {
      if (item instanceof DragBox && item.enabled && item.waits) this.#addDragCandidate(item)
    }
    return true
  }
  #owns(item: HudItem, hit: HudItem) {
    if (!takesPress(item) || this.#isFilteredOut(item)) return false
    if (item instanceof DragBox && item.waits && !hasHook(item, 'OnClick')) return false
    // A page-sized item gets no taps on a panel that lies in it.
    const { pageW, pageH } = item.world
    return item === hit || item.w < pageW || item.h < pageH
  }
  #addDragCandidate(box: DragBox) {
    if (!this.found.boxes.includes(box)) this.found.boxes.push(box)
  }
}

/**
 * Finds a part of the drawable that takes taps by itself, as a run of rich text does, and makes an item for it. The
 * point counts from the item's anchor point.
 */
function partAt(item: HudItem, x: number, y: number): HudItem | null {
  const { left, top, world } = item
  const found = item.shownDrawable()?.tapAt(x - left, y - top)
  if (!found) return null
  const { rect, tap } = found
  const part = new HudItem(world, { pos: [left + rect.x, top + rect.y], w: rect.w, h: rect.h })
  part.parent = item
  part.api.OnClick = msg => msg === 1 && tap()
  return part
}

/** Lists let touches on their free area through when they can neither scroll nor report them. */
const LISTS = new Set(['scrollbox', 'listbox'])

const takesTouches = (layer: HudLayer) => layer.shown && layer.event
/**
 * Whether a layer keeps touches from the 3D scene. The scene's own layer and "base", which lies over it, do when they
 * take none themselves.
 */
const blocksScene = (layer: HudLayer) =>
  layer.sort === 2 ? !layer.event : layer.name === 'base' && !takesTouches(layer)

/** Finds who gets a press. "off": nobody, not even the 3D scene. */
export function find(forms: readonly Form[], x: number, y: number): Hit | 'off' | null {
  for (let f = forms.length - 1; f >= 0; f--) {
    const form = forms[f]
    if (!form.shown) continue
    const query = new HitTest(form)
    const { found } = query
    for (let i = form.layers.length - 1; i >= 0; i--) {
      const layer = form.layers[i]
      if (layer.sort === 2) continue
      if (takesTouches(layer) && query.hitTest(layer.root, x, y)) return found
    }
    found.blocked = form.layers.some(blocksScene)
    if (found.boxes.length > 0) return found
    if (found.blocked) return 'off'
  }
  return null
}
