/*
 * Wraps an item in the object that scripts work with. Methods turn the faces they are given into
 * the items behind them, act on those or on the world, and hand out faces again. Drawable
 * operations aren't written out: a loop puts them on the base class, from where they reach the
 * item's own look. Positions and sizes depend on layout, so their getters settle it before they
 * read.
 */
import type { HudItem } from './item.ts'
import type { Motion } from './kinds.ts'
import { type Look, lookOps } from './look.ts'
import type { Animation, AnimationDesc, Drawable, DrawableOps, Flag, Item, ItemDesc, Vec } from './types.ts'

/** Passes operations on to the item's drawable. Members that a description brings hide them. */
const Passing = class {} as new () => DrawableOps
for (const name of lookOps) {
  // Writable, so that a script can assign a member of the same name to its face; the face's own
  // member then hides this one.
  Object.defineProperty(Passing.prototype, name, {
    configurable: true,
    writable: true,
    value(this: ItemFace, ...args: never[]) {
      const item = itemOf(this)
      // Texts wrap at the width of their box.
      if (name.startsWith('get')) item.settleAll()
      // An item without a look of its own ignores the operation and gives undefined.
      const look = item.ownLook() as unknown as Record<string, (...args: never[]) => unknown> | null
      return look?.[name](...args)
    },
  })
}

/** What scripts hold of an item: its operations, and whatever they hang on it. */
export class ItemFace extends Passing implements Item {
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
  static itemOf(face: Item): HudItem {
    // The private field can be read only inside the class, which is why this is a static method.
    // Anything else that a script passes as an item throws here, before the tree is touched.
    if (face instanceof ItemFace) return face.#item
    throw new Error(`not an item: ${face === null ? 'null' : typeof face}`)
  }

  /** An item is no data. */
  toJSON() {}

  get firstChild(): Item | null {
    return this.#item.children[0]?.face ?? null
  }

  appendNewChild<T extends Item = Item>(desc: ItemDesc): T {
    return this.#item.world.build(desc, this.#item).face as T
  }
  appendChild(item: Item) {
    this.#item.append(itemOf(item))
  }
  insertBefore<T extends Item = Item>(item: Item | ItemDesc, before: Item): T {
    // If `before` isn't a child of this item the index is -1, and the item is added without a
    // place instead of failing.
    const at = this.#item.children.indexOf(itemOf(before))
    // A description is built into a new item right at that place; a face is already an item and is
    // only moved.
    if (!(item instanceof ItemFace)) {
      return this.#item.world.build(item as ItemDesc, this.#item, at < 0 ? undefined : at).face as T
    }
    this.#item.append(itemOf(item), at < 0 ? undefined : at)
    return item as Item as T
  }
  removeChild(item: Item) {
    this.#item.remove(itemOf(item))
  }
  clearChildren() {
    // Walks a copy, because removing children from the list being walked could skip some.
    for (const child of [...this.#item.children]) this.#item.remove(child)
  }
  getFather(): Item | null {
    return this.#item.parent?.face ?? null
  }
  toFront() {
    // Appends the item to its own parent once more; an item without a parent stays as it is.
    this.#item.parent?.append(this.#item)
  }
  /**
   * May give a drawable, an animation or an item, whichever `findObj` meets first; the type
   * argument is not checked.
   */
  findObjById<T = Item>(id: string): T | null {
    return findObj(this.#item, id) as T | null
  }
  findItemById<T extends Item = Item>(id: string): T | null {
    return (findItem(this.#item, id)?.face as T) ?? null
  }
  getObj(layer?: number): Drawable | null {
    // Without a layer this is the whole look, with one the layer of that index, and null if either
    // is missing.
    const look = this.#item.ownLook()
    return (layer === undefined ? look : look?.layers()[layer]) ?? null
  }

  getAni(index: number): Animation | null {
    return this.#item.motions[index] ?? null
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
   * Returning `never` lets the `require` methods put it after `??` and still have a result that
   * can't be null.
   */
  #missing(what: string): never {
    throw new Error(`the item "${this.id ?? ''}" has no ${what}`)
  }
  addNewAni(desc: AnimationDesc): number {
    const motion = this.#item.world.motion(desc)
    // -1 tells the script that the world made no motion from the description.
    return motion ? this.#item.addMotion(motion) : -1
  }
  addAni(ani: Animation) {
    this.#item.addMotion(ani as Motion)
  }
  removeAni(ani: Animation) {
    this.#item.removeMotion(ani as Motion)
  }
  fadeIn(time?: number, curve?: number) {
    this.#item.world.fadeOf(this.#item).fadeIn(time, curve)
  }
  fadeOut(time?: number, curve?: number) {
    this.#item.world.fadeOf(this.#item).fadeOut(time, curve)
  }

  setPos(pos: Vec) {
    // For a missing `pos` the first check already throws, with the message of `real`, so the
    // second needs no `?.`.
    this.#item.setPos([real('setPos', pos?.[0]), real('setPos', pos[1])])
  }
  getPos(): number[] {
    this.#item.settleAll()
    return [this.#item.x, this.#item.y, 0]
  }
  setW(w: number) {
    this.#item.setSize(real('setW', w), undefined)
  }
  setH(h: number) {
    this.#item.setSize(undefined, real('setH', h))
  }
  getW(): number {
    this.#item.settleAll()
    return this.#item.w
  }
  getH(): number {
    this.#item.settleAll()
    return this.#item.h
  }
  setScale(scale: number | Vec) {
    this.#item.setScale(scale)
  }
  getScale(): number[] {
    return [this.#item.sx, this.#item.sy, 1]
  }
  setRot(angle: number) {
    // Rotation is a bare field here, so `posed` has to tell the item about the change; the same
    // goes for alpha below.
    this.#item.rot = angle
    this.#item.posed()
  }
  setCurShowAlpha(alpha: number) {
    this.#item.alpha = alpha
    this.#item.posed()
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
  local2Scr(point: Vec): number[] {
    this.#item.settleAll()
    const m = this.#item.pageMatrix()
    const [x, y] = point
    // The matrix holds two columns and then the shift: [2, 0, 0, 2, 10, 20] takes the point [3, 4]
    // to [16, 28, 0].
    return [m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5], 0]
  }
  hold() {
    this.#item.hold()
  }
  release() {
    this.#item.release()
  }
}

/** Places that are no numbers would spoil all that depends on them. */
function real(operation: string, value: number) {
  // `Number.isFinite` converts nothing, so undefined, NaN, infinities and strings such as "12" all
  // throw.
  if (Number.isFinite(value)) return value
  throw new Error(`${operation}: ${value} is not a number`)
}

/** The inner side of an item that a script hands over. */
export const itemOf = ItemFace.itemOf

/**
 * Goes depth first: a look is tried before its layers, and they before the next look.
 */
function findLook(looks: readonly Look[], id: string): Look | null {
  for (const look of looks) {
    const found = look.id === id ? look : findLook(look.layers(), id)
    if (found) return found
  }
  return null
}
/**
 * Looks come first, then motions, then children, each child before what it contains. The item's
 * own id is not tried. If an id occurs twice, a match deep inside the first child wins over the
 * second child itself.
 */
function findObj(item: HudItem, id: string): unknown {
  const look = findLook(item.looks(), id)
  if (look) return look
  for (const motion of item.motions) if (motion.id === id) return motion
  for (const child of item.children) {
    const found = child.id === id ? child.face : findObj(child, id)
    if (found) return found
  }
  return null
}
/**
 * Searches in the same order as `findObj`, but only among the items below this one.
 */
export function findItem(item: HudItem, id: string): HudItem | null {
  for (const child of item.children) {
    const found = child.id === id ? child : findItem(child, id)
    if (found) return found
  }
  return null
}
