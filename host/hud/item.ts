import { ItemFace } from './face.ts'
import type { Motion, Slide } from './kinds.ts'
import type { Look } from './look.ts'
import type { Drawn } from './picture.ts'
import { Posed } from './posed.ts'
import type { SizeRule } from './size.ts'
import type { Flag, Item, ItemDesc, ItemPicture, Size, Vec } from './types.ts'
import type { World } from './world.ts'

/**
 * The inner side of an item; scripts hold its `face` (`itemOf(face)` leads back here).
 *
 * An animation changes the drawn pose in one of two ways:
 * - for good: it writes `x`, `y`, `sx`, `sy`, `rot`, `alpha` and calls `posed()`, or calls `setSize(w, h)`;
 * - for as long as it says so: it adds to the pose in `Motion.addTo`, and calls `posed()` whenever that changes.
 */
export class HudItem extends Posed {
  /** Fields that the host reads; all others become members of the face. */
  static readonly fields: ReadonlySet<string> = new Set(
    (
      'type id pos w h anchor_h anchor_v scale rot mirror_x mirror_y alpha display ui_event enable clip ' +
      'blend_mode auto_size obj children anis css fit_scale'
    ).split(' '),
  )
  /** Class of the scripts' side. */
  static readonly Face: typeof ItemFace = ItemFace

  readonly face: Item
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

  /** Made anew by `picture.ts` when the item or something below it has changed. */
  drawn: Drawn | null = null
  marked = true
  look: Look | null = null
  /** A box further out that is as large as this item. */
  follower: HudItem | null = null
  /** A row further from its list's view than a page: its pictures wait. */
  far = false
  readonly #words: { x?: SizeRule; y?: SizeRule; w?: SizeRule; h?: SizeRule } = {}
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
    this.face = new (this.constructor as typeof HudItem).Face(this, this.type, this.id)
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
    this.#words[side] = rule
    return 0
  }

  /** Makes the drawables that the description names. */
  dress(desc: ItemDesc) {
    const look = desc.obj ? this.world.look(desc.obj) : null
    if (look && desc.fit_scale !== undefined) look.setFitScale(desc.fit_scale)
    this.setLook(look)
  }
  /** Where the children of its description go. */
  get body(): HudItem {
    return this
  }

  // ---------------------------------------------------------------------------------------------- pose

  /** Something that the picture shows has changed here. */
  mark() {
    this.marked = true
    if (!this.display) return
    for (let item = this.parent; item && !item.marked; item = item.parent) {
      item.marked = true
      // Nothing around it shows it, until `show` says so.
      if (!item.display) return
    }
  }

  /** Displayed and not held back by an animation; parents are not asked. */
  get visible() {
    return this.display && !this.hidden
  }

  setPos(pos: Vec) {
    this.#words.x = this.#words.y = undefined
    this.moveTo(pos[0] ?? 0, pos[1] ?? 0)
  }
  moveTo(x: number, y: number) {
    if (x === this.x && y === this.y) return
    this.x = x
    this.y = y
    this.posed()
    this.parent?.contentChanged(this)
  }
  setScale(scale: number | Vec) {
    this.sx = typeof scale === 'number' ? scale : (scale[0] ?? 1)
    this.sy = typeof scale === 'number' ? scale : (scale[1] ?? 1)
    this.posed()
  }

  // ---------------------------------------------------------------------------------------------- size

  /** Replaces the sizes of the description for good; what is left out stays. */
  setSize(w: number | undefined, h: number | undefined) {
    if (w !== undefined) {
      this.#words.w = undefined
      this.#naturalW = false
    }
    if (h !== undefined) {
      this.#words.h = undefined
      this.#naturalH = false
    }
    this.resize(w ?? this.w, h ?? this.h)
  }
  /** Gives it this size for now; all that depends on it follows at once. */
  protected resize(w: number, h: number) {
    // A wrapped text gets another height with another width.
    if (w !== this.w && this.#naturalH && !this.#naturalW && this.look) h = this.look.natural(Math.abs(w))[1]
    if (w === this.w && h === this.h) return
    this.w = w
    this.h = h
    this.sized()
    for (const child of this.children) child.parentSized()
    this.posed()
    this.sizeChanged()
  }
  /** Tells boxes that follow this size. */
  protected sizeChanged() {
    this.parent?.contentChanged(this)
    this.follower?.contentChanged(this)
  }
  /** The size has changed: places drawables. */
  protected sized() {
    this.look?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }
  /** Works out the sizes in words again. */
  parentSized() {
    const { x, y, w, h } = this.#words
    if (!x && !y && !w && !h) return
    const fw = Math.abs(this.parent?.w ?? 0)
    const fh = Math.abs(this.parent?.h ?? 0)
    if (x || y) this.moveTo(x ? x(fw, fh) : this.x, y ? y(fw, fh) : this.y)
    if (w || h) this.resize(w ? w(fw, fh) : this.w, h ? h(fw, fh) : this.h)
  }
  /** Its place or size down the page or across depends on the parent's. */
  follows(side: 'w' | 'h') {
    const { x, y, w, h } = this.#words
    return side === 'w' ? !!(x || w) : !!(y || h)
  }
  /** A drawable has got another natural size. */
  lookResized(look: Look) {
    if (look !== this.look || !(this.#naturalW || this.#naturalH)) return
    const [w, h] = look.natural(this.#naturalW ? undefined : Math.abs(this.w))
    this.resize(this.#naturalW ? w : this.w, this.#naturalH ? h : this.h)
  }
  /** A child was added, taken off, moved, resized, shown or hidden. Boxes that follow their content override it. */
  contentChanged(_child: HudItem) {}
  /** Brings size and places up to date with the content before somebody reads them. */
  settle() {}
  /** Settles all boxes that this item's size and place may depend on, outermost last. */
  settleAll() {
    if (this.world.unsettled.size === 0) return
    this.settle()
    for (let item = this.parent; item; item = item.parent) item.settle()
  }
  /** Called in the layout after all boxes have settled: tells scripts of a new size. */
  settled() {}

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
    child.posed()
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
    this.mark()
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
    for (const motion of this.motions.splice(0)) motion.detached()
    for (const look of this.looks()) look.freed()
    this.face.deadOut = 1
    this.world.call(this.face, 'OnFree')
  }

  addMotion(motion: Motion) {
    motion.carrier?.removeMotion(motion)
    this.motions.push(motion)
    motion.carrier = this
    this.posed()
    return this.motions.length - 1
  }
  removeMotion(motion: Motion) {
    const at = this.motions.indexOf(motion)
    if (at < 0) return
    this.motions.splice(at, 1)
    motion.detached()
    motion.carrier = null
    this.posed()
  }

  // ------------------------------------------------------------------------------------------- drawables

  /** All drawables of its own, in the order in which ids are looked up. */
  looks(): readonly Look[] {
    return this.look ? [this.look] : []
  }
  /** The one that scripts reach with the item's own operations. */
  ownLook(): Look | null {
    return this.look
  }
  /** What is drawn now. */
  shownLook(): Look | null {
    return this.look
  }
  setLook(look: Look | null) {
    this.look = look
    if (!look) return
    look.item = this
    look.hang()
    this.lookResized(look)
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
    for (const motion of this.motions) motion.displaySet?.(!!on)
    this.show(!!on)
  }
  /** Sets the flag alone; fades use it. */
  show(on: boolean) {
    if (on === this.display) return
    this.display = on
    if (!on) this.world.touches.lost(this)
    this.posed()
    this.parent?.mark()
    this.parent?.contentChanged(this)
  }
  setUIEvent(on: Flag) {
    this.uiEvent = !!on
    if (!on) this.world.touches.lost(this)
  }
  setEnable(on: Flag) {
    this.enabled = !!on
    if (!on) this.world.touches.lost(this)
    this.mark()
  }

  /** Takes presses by its nature (keys, edits, lists …), besides those with `OnClick` or `OnTouchDown`. */
  get handles() {
    return false
  }
  /** A finger went down on it, or the press has ended. Keys show it. */
  pressed(_on: boolean) {}
  /**
   * A press has ended as a click, just before `OnClick(1, code)`; answers the code, or none when it has told the click
   * in another way. The point counts from the top left corner.
   */
  clicked(_x: number, _y: number): number | null {
    return 0
  }
  /** Lists, memos and swap rows take over a finger that moves their way. */
  readonly slide: Slide | null = null
}
