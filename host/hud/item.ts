import type { HudDrawable } from './drawable.ts'
import { ItemApi } from './itemApi.ts'
import type { Drawn } from './picture.ts'
import { Posed } from './posed.ts'
import type { ItemAnimation, Scrollable } from './registry.ts'
import type { SizeRule } from './size.ts'
import type { Flag, Item, ItemDesc, ItemPicture, Size, Vec } from './types.ts'
import type { World } from './world.ts'

/**
 * The host's side of an item; scripts hold its `api` (`itemOf(api)` leads back here).
 *
 * An animation changes the drawn pose in one of two ways:
 * - permanently: it writes `x`, `y`, `sx`, `sy`, `rot`, `alpha` and calls `poseChanged()`, or calls `setSize(w, h)`;
 * - for as long as it says so: it adds to the pose in `ItemAnimation.addTo`, and calls `poseChanged()` whenever that changes.
 */
export class HudItem extends Posed {
  /** Fields that the host reads; all others become members of `api`. */
  static readonly fields: ReadonlySet<string> = new Set(
    (
      'type id pos w h anchor_h anchor_v scale rot mirror_x mirror_y alpha display ui_event enable clip ' +
      'blend_mode auto_size obj children anis css fit_scale'
    ).split(' '),
  )
  /** Class of the object that scripts get. */
  static readonly Api: typeof ItemApi = ItemApi

  readonly api: Item
  readonly type: string
  readonly id: string | undefined
  readonly key: number
  parent: HudItem | null = null
  readonly children: HudItem[] = []
  holds = 0
  freed = false

  readonly clip: boolean
  readonly blend: number

  /** The item's own flag. `visible` also considers animations that hide it. */
  display: boolean
  /** Undefined when the description has no `ui_event`: then the item takes touches only with a handler. */
  uiEvent: boolean | undefined
  enabled: boolean

  /** What was drawn last. `picture.ts` makes it again when the item or something below it has changed. */
  drawn: Drawn | null = null
  dirty = true
  drawable: HudDrawable | null = null
  /** An "autosize" box further out that is as large as this item. */
  follower: HudItem | null = null
  /** True for a row that is more than a page away from its list's view: its pictures aren't loaded yet. */
  far = false
  readonly #sizeRules: { x?: SizeRule; y?: SizeRule; w?: SizeRule; h?: SizeRule } = {}
  /** Whether width and height follow the natural size of the drawable. */
  #naturalW: boolean
  #naturalH: boolean

  constructor(
    readonly world: World,
    desc: ItemDesc,
  ) {
    super(desc)
    this.type = desc.type ?? 'item'
    this.id = desc.id
    this.api = new (this.constructor as typeof HudItem).Api(this, this.type, this.id)
    this.key = world.nextKey()
    this.clip = !!desc.clip
    this.blend = desc.blend_mode ?? 0
    this.display = desc.display === undefined || !!desc.display
    this.enabled = desc.enable === undefined || !!desc.enable
    this.uiEvent = desc.ui_event === undefined ? undefined : !!desc.ui_event
    this.setScale(desc.scale ?? 1)
    this.x = this.#size('x', desc.pos?.[0])
    this.y = this.#size('y', desc.pos?.[1])
    this.w = this.#size('w', desc.w)
    this.h = this.#size('h', desc.h)
    this.#naturalW = desc.w === undefined
    this.#naturalH = desc.h === undefined
  }

  #size(side: 'x' | 'y' | 'w' | 'h', size: Size | undefined): number {
    if (typeof size !== 'string') return size ?? 0
    const rule = this.world.sizeRule(size, this.id || this.type)
    if (!size.includes('F')) return rule(0, 0)
    this.#sizeRules[side] = rule
    return 0
  }

  /** Makes the drawables that the description names. */
  createDrawables(desc: ItemDesc) {
    const drawable = desc.obj ? this.world.createDrawable(desc.obj) : null
    if (drawable && desc.fit_scale !== undefined) drawable.setFitScale(desc.fit_scale)
    this.setDrawable(drawable)
  }
  /** The item that gets the children of the description. */
  get body(): HudItem {
    return this
  }

  // ---------------------------------------------------------------------------------------------- pose

  /** Has the item drawn again. */
  markDirty() {
    this.dirty = true
    if (!this.display) return
    for (let item = this.parent; item && !item.dirty; item = item.parent) {
      item.dirty = true
      // A hidden item's parents need no redraw until `show` is called.
      if (!item.display) return
    }
  }

  /** True when the item is displayed and no animation hides it. Its parents may still be hidden. */
  get visible() {
    return this.display && !this.hidden
  }

  setPos(pos: Vec) {
    this.#sizeRules.x = this.#sizeRules.y = undefined
    this.moveTo(pos[0] ?? 0, pos[1] ?? 0)
  }
  moveTo(x: number, y: number) {
    if (x === this.x && y === this.y) return
    this.x = x
    this.y = y
    this.poseChanged()
    this.parent?.contentChanged(this)
  }
  setScale(scale: number | Vec) {
    this.sx = typeof scale === 'number' ? scale : (scale[0] ?? 1)
    this.sy = typeof scale === 'number' ? scale : (scale[1] ?? 1)
    this.poseChanged()
  }

  // ---------------------------------------------------------------------------------------------- size

  /** Replaces the sizes of the description for good. A size that is undefined stays. */
  setSize(w: number | undefined, h: number | undefined) {
    if (w !== undefined) {
      this.#sizeRules.w = undefined
      this.#naturalW = false
    }
    if (h !== undefined) {
      this.#sizeRules.h = undefined
      this.#naturalH = false
    }
    this.resize(w ?? this.w, h ?? this.h)
  }
  /** Resizes the item and all that depends on its size. The sizes of the description stay in force. */
  protected resize(w: number, h: number) {
    // A wrapped text gets another height with another width.
    if (w !== this.w && this.#naturalH && !this.#naturalW && this.drawable)
      h = this.drawable.natural(Math.abs(w))[1]
    if (w === this.w && h === this.h) return
    this.w = w
    this.h = h
    this.sized()
    for (const child of this.children) child.parentSized()
    this.poseChanged()
    this.sizeChanged()
  }
  /** Tells boxes that follow this size. */
  protected sizeChanged() {
    this.parent?.contentChanged(this)
    this.follower?.contentChanged(this)
  }
  /** Called when the size has changed; places the drawables. */
  protected sized() {
    this.drawable?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }
  /** Evaluates the item's size expressions ("FW/2") again. */
  parentSized() {
    const { x, y, w, h } = this.#sizeRules
    if (!x && !y && !w && !h) return
    const fw = Math.abs(this.parent?.w ?? 0)
    const fh = Math.abs(this.parent?.h ?? 0)
    if (x || y) this.moveTo(x ? x(fw, fh) : this.x, y ? y(fw, fh) : this.y)
    if (w || h) this.resize(w ? w(fw, fh) : this.w, h ? h(fw, fh) : this.h)
  }
  /** Whether its position or size on this axis depends on the parent's size. */
  follows(side: 'w' | 'h') {
    const { x, y, w, h } = this.#sizeRules
    return side === 'w' ? !!(x || w) : !!(y || h)
  }
  /** Called when the natural size of a drawable has changed. */
  drawableResized(drawable: HudDrawable) {
    if (drawable !== this.drawable || !(this.#naturalW || this.#naturalH)) return
    const [w, h] = drawable.natural(this.#naturalW ? undefined : Math.abs(this.w))
    this.resize(this.#naturalW ? w : this.w, this.#naturalH ? h : this.h)
  }
  /**
   * Called when a child was added, removed, moved, resized, shown or hidden. Boxes that follow their content override
   * it.
   */
  contentChanged(_child: HudItem) {}
  /** Brings size and positions up to date with the content before they are read. */
  updateLayout() {}
  /** Updates the layout of all boxes that this item may depend on, outermost last. */
  flushLayout() {
    if (this.world.layoutQueue.size === 0) return
    this.updateLayout()
    for (let item = this.parent; item; item = item.parent) item.updateLayout()
  }
  /** Called after the layout of all boxes is done: notifies scripts of a new size. */
  afterLayout() {}

  // ---------------------------------------------------------------------------------------------- tree

  append(child: HudItem, at = this.children.length) {
    for (let item: HudItem | null = this; item; item = item.parent) {
      if (item === child) throw new Error(`${child.id || child.type} cannot hang in itself`)
    }
    const from = child.parent
    if (from) {
      const was = from.children.indexOf(child)
      from.children.splice(was, 1)
      if (from === this && was < at) at--
      child.parent = null
      if (from !== this) from.childGone(child)
    }
    this.children.splice(at, 0, child)
    child.parent = this
    child.poseChanged()
    this.contentChanged(child)
  }
  /** Removes a child, and frees it unless a script holds it. */
  remove(child: HudItem) {
    const at = this.children.indexOf(child)
    if (at < 0) return
    this.world.touches.lost(child)
    this.children.splice(at, 1)
    child.parent = null
    this.childGone(child)
    if (child.holds === 0) child.free()
  }
  protected childGone(child: HudItem) {
    this.markDirty()
    this.contentChanged(child)
  }

  hold() {
    this.holds++
  }
  release() {
    if (this.holds > 0) this.holds--
    if (this.holds === 0 && !this.parent) this.free()
  }
  /** Frees the item and all below it. Items that a script holds are only removed. */
  free() {
    if (this.freed) return
    this.freed = true
    for (const child of [...this.children]) if (child.parent === this) this.remove(child)
    for (const animation of this.animations.splice(0)) animation.detached()
    for (const drawable of this.drawables()) drawable.freed()
    this.api.deadOut = 1
    this.world.call(this.api, 'OnFree')
  }

  addAnimation(animation: ItemAnimation) {
    animation.attachedItem?.removeAnimation(animation)
    this.animations.push(animation)
    animation.attachedItem = this
    this.poseChanged()
    return this.animations.length - 1
  }
  removeAnimation(animation: ItemAnimation) {
    const at = this.animations.indexOf(animation)
    if (at < 0) return
    this.animations.splice(at, 1)
    animation.detached()
    animation.attachedItem = null
    this.poseChanged()
  }

  // ------------------------------------------------------------------------------------------- drawables

  /** All drawables of this item, in the order in which ids are looked up. */
  drawables(): readonly HudDrawable[] {
    return this.drawable ? [this.drawable] : []
  }
  /** The drawable on which the item's own operations work. */
  ownDrawable(): HudDrawable | null {
    return this.drawable
  }
  /** The drawable that is drawn now. */
  shownDrawable(): HudDrawable | null {
    return this.drawable
  }
  setDrawable(drawable: HudDrawable | null) {
    this.drawable = drawable
    if (!drawable) return
    drawable.item = this
    drawable.attach()
    this.drawableResized(drawable)
    this.sized()
  }

  /** Children from back to front. */
  drawOrder(): readonly HudItem[] {
    return this.children
  }
  /** For a box that is drawn through a texture, how; else undefined. */
  texture(): ItemPicture['texture'] {
    return undefined
  }

  // --------------------------------------------------------------------------------------------- touches

  setDisplay(on: Flag) {
    for (const animation of this.animations) animation.displaySet?.(!!on)
    this.show(!!on)
  }
  /** Sets `display` without telling the animations; fades use it. */
  show(on: boolean) {
    if (on === this.display) return
    this.display = on
    if (!on) this.world.touches.lost(this)
    this.poseChanged()
    this.parent?.markDirty()
    this.parent?.contentChanged(this)
  }
  setUIEvent(on: Flag) {
    this.uiEvent = !!on
    if (!on) this.world.touches.lost(this)
  }
  setEnable(on: Flag) {
    this.enabled = !!on
    if (!on) this.world.touches.lost(this)
    this.markDirty()
  }

  /** True for types that always take presses (keys, edits, lists …). All others need `OnClick` or `OnTouchDown`. */
  get handles() {
    return false
  }
  /** Called when a finger goes down on the item, and when the press has ended. Keys show it. */
  pressed(_on: boolean) {}
  /**
   * Called when a press has ended as a click, just before `OnClick(1, code)`. Returns the code, or null when the item
   * has reported the click in another way. The point counts from the top left corner.
   */
  clicked(_x: number, _y: number): number | null {
    return 0
  }
  /** Set for lists, memos and swap rows, which take over a finger that moves along their axis. */
  readonly scrollable: Scrollable | null = null
}
