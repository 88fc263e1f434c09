/*
 * Turns calls from scripts into work on the host's items. Operations on the tree, pose, size and
 * animations go to the private `HudItem`, while the names in `drawableOps` are installed on a base
 * class and end at the drawable that the item has at the moment of the call. Items passed in are
 * unwrapped by `itemOf`, and items handed out are given as their `api`. Reading a size or position
 * first brings pending layout up to date.
 */
import { drawableOps, type HudDrawable } from './drawable.ts'
import type { HudItem } from './item.ts'
import type { ItemAnimation } from './registry.ts'
import type { Animation, AnimationDesc, Drawable, DrawableOps, Flag, Item, ItemDesc, Vec } from './types.ts'

/** Passes operations on to the item's drawable. Members that a description brings hide them. */
const DrawableForwarder = class {} as new () => DrawableOps
// Writable, so that a member of the same name can be assigned on a single item; a read-only one on
// the prototype would make that assignment throw in strict code.
for (const name of drawableOps) {
  Object.defineProperty(DrawableForwarder.prototype, name, {
    configurable: true,
    writable: true,
    value(this: ItemApi, ...args: never[]) {
      const item = itemOf(this)
      // The size of a text depends on the width of its box, so the layout must be up to date.
      if (name.startsWith('get')) item.flushLayout()
      const drawable = item.ownDrawable() as unknown as Record<string, (...args: never[]) => unknown> | null
      // Without a drawable the result is undefined, for getters too.
      return drawable?.[name](...args)
    },
  })
}

/** What scripts hold of an item: its operations, and whatever they add to it. */
export class ItemApi extends DrawableForwarder implements Item {
  readonly #item: HudItem
  declare deadOut?: 1
  readonly type: string
  declare id?: string

  constructor(item: HudItem, type: string, id: string | undefined) {
    super()
    this.#item = item
    this.type = type
    if (id !== undefined) this.id = id
  }
  /**
   * Has to be in the class body, where `#item` can be read. It uses no `this`, so it also works
   * detached, as the exported `itemOf`.
   */
  static itemOf(api: Item): HudItem {
    if (api instanceof ItemApi) return api.#item
    throw new Error(`not an item: ${api === null ? 'null' : typeof api}`)
  }

  /** Keeps items out of JSON. */
  toJSON() {}

  get firstChild(): Item | null {
    return this.#item.children[0]?.api ?? null
  }

  appendNewChild<T extends Item = Item>(desc: ItemDesc): T {
    return this.#item.world.build(desc, this.#item).api as T
  }
  appendChild(item: Item) {
    this.#item.append(itemOf(item))
  }
  /**
   * When `before` is not a child of this item, the new one goes to the end. Moving A before C
   * within [A, B, C] passes index 2; `append` lowers it to 1 once A is taken out, which gives [B,
   * A, C].
   */
  insertBefore<T extends Item = Item>(item: Item | ItemDesc, before: Item): T {
    const at = this.#item.children.indexOf(itemOf(before))
    if (!(item instanceof ItemApi)) {
      return this.#item.world.build(item as ItemDesc, this.#item, at < 0 ? undefined : at).api as T
    }
    this.#item.append(itemOf(item), at < 0 ? undefined : at)
    return item as Item as T
  }
  removeChild(item: Item) {
    this.#item.remove(itemOf(item))
  }
  /**
   * Goes through a copy, since `remove` splices the live array and would make the loop skip
   * children.
   */
  clearChildren() {
    for (const child of [...this.#item.children]) this.#item.remove(child)
  }
  getFather(): Item | null {
    return this.#item.parent?.api ?? null
  }
  /**
   * The last child is drawn on top, so appending the item to its own parent again raises it.
   */
  toFront() {
    this.#item.parent?.append(this.#item)
  }
  findObjById<T = Item>(id: string): T | null {
    return findObj(this.#item, id) as T | null
  }
  findItemById<T extends Item = Item>(id: string): T | null {
    return (findItem(this.#item, id)?.api as T) ?? null
  }
  getObj(layer?: number): Drawable | null {
    const drawable = this.#item.ownDrawable()
    return (layer === undefined ? drawable : drawable?.layers()[layer]) ?? null
  }

  /**
   * An index from `addNewAni` holds only until an earlier animation is removed, which moves the
   * later ones down.
   */
  getAni(index: number): Animation | null {
    return this.#item.animations[index] ?? null
  }
  requireItem<T extends Item = Item>(id: string): T {
    return this.findItemById<T>(id) ?? this.#missing(`item "${id}"`)
  }
  requireObj(id?: string): Drawable {
    if (id === undefined) return this.getObj() ?? this.#missing('drawable')
    return this.findObjById<Drawable>(id) ?? this.#missing(`drawable "${id}"`)
  }
  requireAni(index: number): Animation {
    return this.getAni(index) ?? this.#missing(`animation ${index}`)
  }
  /**
   * The return type `never` lets callers put this after `??` and keep a result that isn't null.
   */
  #missing(what: string): never {
    throw new Error(`the item "${this.id ?? ''}" has no ${what}`)
  }
  addNewAni(desc: AnimationDesc): number {
    const animation = this.#item.world.createAnimation(desc)
    return animation ? this.#item.addAnimation(animation) : -1
  }
  addAni(ani: Animation) {
    this.#item.addAnimation(ani as ItemAnimation)
  }
  removeAni(ani: Animation) {
    this.#item.removeAnimation(ani as ItemAnimation)
  }
  fadeIn(time?: number, curve?: number) {
    this.#item.world.fadeOf(this.#item).fadeIn(time, curve)
  }
  fadeOut(time?: number, curve?: number) {
    this.#item.world.fadeOf(this.#item).fadeOut(time, curve)
  }

  /**
   * A missing `pos` fails in the first `real`, before `pos[1]` is read.
   */
  setPos(pos: Vec) {
    this.#item.setPos([real('setPos', pos?.[0]), real('setPos', pos[1])])
  }
  getPos(): number[] {
    this.#item.flushLayout()
    return [this.#item.x, this.#item.y, 0]
  }
  /**
   * The undefined height leaves that side and its size rule as they are.
   */
  setW(w: number) {
    this.#item.setSize(real('setW', w), undefined)
  }
  setH(h: number) {
    this.#item.setSize(undefined, real('setH', h))
  }
  getW(): number {
    this.#item.flushLayout()
    return this.#item.w
  }
  getH(): number {
    this.#item.flushLayout()
    return this.#item.h
  }
  setScale(scale: number | Vec) {
    this.#item.setScale(scale)
  }
  getScale(): number[] {
    return [this.#item.sx, this.#item.sy, 1]
  }
  /**
   * Writes the field directly, so it has to call `poseChanged` itself.
   */
  setRot(angle: number) {
    this.#item.rot = angle
    this.#item.poseChanged()
  }
  setCurShowAlpha(alpha: number) {
    this.#item.alpha = alpha
    this.#item.poseChanged()
  }
  setDisplay(on: Flag) {
    this.#item.setDisplay(on)
  }
  getDisplay(): 0 | 1 {
    return this.#item.display ? 1 : 0
  }
  setUIEvent(on: Flag) {
    this.#item.setUIEvent(on)
  }
  setEnable(on: Flag) {
    this.#item.setEnable(on)
  }
  cancelTouch() {
    this.#item.world.touches.lost(this.#item)
  }
  /**
   * With the matrix [2, 0, 0, 2, 10, 20] the point [3, 4] becomes [16, 28, 0].
   */
  local2Scr(point: Vec): number[] {
    this.#item.flushLayout()
    const m = this.#item.pageMatrix()
    const [x, y] = point
    return [m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5], 0]
  }
  hold() {
    this.#item.hold()
  }
  release() {
    this.#item.release()
  }
}

/** Throws on NaN and infinite numbers: one such position would spoil the whole layout. */
function real(operation: string, value: number) {
  // `Number.isFinite` converts nothing, so undefined and the string "5" throw as well.
  if (Number.isFinite(value)) return value
  throw new Error(`${operation}: ${value} is not a number`)
}

/** The `HudItem` behind an item that a script passes in. */
export const itemOf = ItemApi.itemOf

function findDrawable(drawables: readonly HudDrawable[], id: string): HudDrawable | null {
  for (const drawable of drawables) {
    const found = drawable.id === id ? drawable : findDrawable(drawable.layers(), id)
    if (found) return found
  }
  return null
}
/**
 * Looks through the item's own drawables with their layers, then its animations, then each child's
 * whole subtree in turn; the first match wins when ids repeat.
 */
function findObj(item: HudItem, id: string): unknown {
  const drawable = findDrawable(item.drawables(), id)
  if (drawable) return drawable
  for (const animation of item.animations) if (animation.id === id) return animation
  for (const child of item.children) {
    const found = child.id === id ? child.api : findObj(child, id)
    if (found) return found
  }
  return null
}
export function findItem(item: HudItem, id: string): HudItem | null {
  for (const child of item.children) {
    const found = child.id === id ? child : findItem(child, id)
    if (found) return found
  }
  return null
}
