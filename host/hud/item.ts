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

  /** Own flag; see `visible` for what counts now. */
  display: boolean
  /** None when the description has no `ui_event`: then only handlers take touches. */
  uiEvent: boolean | undefined
  enabled: boolean

  /** Made again by `picture.ts` when the item or something below it has changed. */
  drawn: Drawn | null = null
  dirty = true
  drawable: HudDrawable | null = null
  /** A box further out that is as large as this item. */
  follower: HudItem | null = null
  /** A row further from its list's view than a page: its pictures wait. */
  far = false
  readonly #sizeRules: { x?: SizeRule; y?: SizeRule; w?: SizeRule; h?: SizeRule } = {}
  /** Width and height follow the drawable. */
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
  /** Where the children of its description go. */
  get body(): HudItem {
    return this
  }

  // ---------------------------------------------------------------------------------------------- pose

  /** Something that the picture shows has changed here. */
  markDirty() {
    this.dirty = true
    if (!this.display) return
    for (let item = this.parent; item && !item.dirty; item = item.parent) {
      item.dirty = true
      // A hidden item's parents need no redraw until `show` is called.
      if (!item.display) return
    }
  }

  /** Displayed and not held back by an animation; parents are not asked. */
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

  /** Replaces the sizes of the description permanently; what is left out stays. */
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
  /** Gives it this size for now; all that depends on it follows at once. */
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
  /** The size has changed: places drawables. */
  protected sized() {
    this.drawable?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }
  /** Evaluates its size expressions ("FW/2") again. */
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
  /** A drawable has got another natural size. */
  drawableResized(drawable: HudDrawable) {
    if (drawable !== this.drawable || !(this.#naturalW || this.#naturalH)) return
    const [w, h] = drawable.natural(this.#naturalW ? undefined : Math.abs(this.w))
    this.resize(this.#naturalW ? w : this.w, this.#naturalH ? h : this.h)
  }
  /** A child was added, taken off, moved, resized, shown or hidden. Boxes that follow their content override it. */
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
  /** Taken off; freed unless held. */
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
  /** From the leaves up; held items below are only taken off. */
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

  /** All drawables of its own, in the order in which ids are looked up. */
  drawables(): readonly HudDrawable[] {
    return this.drawable ? [this.drawable] : []
  }
  /** The one that scripts reach with the item's own operations. */
  ownDrawable(): HudDrawable | null {
    return this.drawable
  }
  /** What is drawn now. */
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
  /** Boxes drawn through a texture say how. */
  texture(): ItemPicture['texture'] {
    return undefined
  }

  // --------------------------------------------------------------------------------------------- touches

  setDisplay(on: Flag) {
    for (const animation of this.animations) animation.displaySet?.(!!on)
    this.show(!!on)
  }
  /** Sets the flag alone; fades use it. */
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

  /** Takes presses by its nature (keys, edits, lists …), besides those with `OnClick` or `OnTouchDown`. */
  get handles() {
    return false
  }
  /** A finger went down on it, or the press has ended. Keys show it. */
  pressed(_on: boolean) {}
  /**
   * A press has ended as a click, just before `OnClick(1, code)`; returns the code, or none when it has reported the click
   * in another way. The point counts from the top left corner.
   */
  clicked(_x: number, _y: number): number | null {
    return 0
  }
  /** Lists, memos and swap rows take over a finger that moves along their axis. */
  readonly scrollable: Scrollable | null = null
}
