import { Marks } from './drawables/marks.ts'
import type { HudItem } from './item.ts'
import type {
  Animation,
  Color,
  Drawable,
  DrawableDesc,
  DrawableOps,
  DrawablePicture,
  Rect,
  TextRun,
} from './types.ts'
import type { World } from './world.ts'

const WHITE: Color = [1, 1, 1, 1]
const NONE: readonly DrawablePicture[] = []

/** Operations that a kind of drawable lacks do nothing and answer 0, "" or an empty list. */
class NoOps implements DrawableOps {
  setColor(_color: Color) {}
  getColor(): number[] {
    return []
  }
  setShader(_name: string) {}
  setSplImage(_sheet: string, _name: string) {}
  setSprite(_name: string) {}
  setTexURL(_address: string) {}
  setTexUVWH(_u: number, _v: number, _w: number, _h: number) {}
  getTexUVWH(): number[] {
    return []
  }
  getTexW() {
    return 0
  }
  getTexH() {
    return 0
  }
  setInnerPos(_pos: readonly number[]) {}
  setInnerW(_w: number) {}
  setInnerH(_h: number) {}
  startUVAni(..._way: number[]): Animation {
    throw new Error('startUVAni: this drawable has no picture')
  }
  startUVWHAni(_window: readonly number[], _time: number, _curve: number): Animation {
    throw new Error('startUVWHAni: this drawable has no picture')
  }
  setText(_text: string | number | null | undefined) {}
  getText() {
    return ''
  }
  setTextEx(_runs: readonly TextRun[]) {}
  getTextW() {
    return 0
  }
  getTextH() {
    return 0
  }
  setFontSize(_size: number) {}
  setAlignH(_align: number) {}
  setDotCut(_on: unknown) {}
  setFitScale(_on: number) {}
  startRead() {}
  setReadSpeed(_speed: number) {}
  setValue(_value: number) {}
  getValue() {
    return 0
  }
  startTimer(_ms: number, _show: number) {}
  setCDColor(_color: Color) {}
  setTime(_ms: number) {}
  getTime() {
    return 0
  }
  addTime(_ms: number) {}
  setPause(_on: unknown) {}
  setPrefix(_text: string) {}
  setTimeMode(_mode: number) {}
  setShowValue(_value: number) {}
  setValSpeed(_speed: number) {}
  setValMode(_mode: number) {}
  setShowMode(_mode: number) {}
  setMark(_index: number, _value: number, _tag: unknown) {}
  clearMarks() {}
  openVideo(_address: string) {}
  play() {}
  pause() {}
  setMarkedFrame(_frame: number) {}
  getFrameCount() {
    return 0
  }
}

/** Names of all operations that items pass on to their drawable. */
export const drawableOps = Object.getOwnPropertyNames(NoOps.prototype).filter(
  name => name !== 'constructor',
) as (keyof DrawableOps)[]

/** Base of all drawables. A drawable fills its item's rectangle, or the one that `place` gives it. */
export abstract class HudDrawable extends NoOps implements Drawable {
  readonly type: string
  readonly id?: string
  deadOut?: 1
  /** The item that shows this drawable; the item sets it. */
  item: HudItem | null = null
  /** The drawable that contains this one, as a layer or as an object in a text. */
  outer: HudDrawable | null = null
  protected color: Color
  protected shader: string
  protected blend: number
  protected shown: boolean
  protected x = 0
  protected y = 0
  protected w = 0
  protected h = 0
  /** Marks on the value that the drawable shows, if it shows one. */
  protected marks: Marks | null = null
  #ownW: number | null = null
  #ownH: number | null = null
  #tint: Color | null = null
  #picture: readonly DrawablePicture[] | null = null

  constructor(
    readonly world: World,
    desc: DrawableDesc,
  ) {
    super()
    this.type = desc.type
    this.id = desc.id
    this.color = desc.color ?? WHITE
    this.shader = (desc.shader ?? '').replace('shader://', '')
    this.blend = desc.blend_mode ?? 0
    this.shown = !(desc.display === 0 || desc.display === false)
    const own = this as unknown as Record<string, unknown>
    for (const name in desc) if (/^on[A-Z]/i.test(name)) own[name] = desc[name as keyof DrawableDesc]
  }

  /** Describes what to draw. Called again only after `changed`, or when a flash has changed the tint. */
  protected abstract draw(): readonly DrawablePicture[]
  /** Natural size, 0 when unknown. `w` is the width that the drawable must keep to, if any. */
  natural(_w?: number): readonly [number, number] {
    return [0, 0]
  }
  /** Called once the drawable has its item. */
  attach() {}
  /** Keeps drawables out of JSON. */
  toJSON() {}

  /** Drawables inside this one: layers, or objects in a text. */
  layers(): readonly HudDrawable[] {
    return []
  }
  /**
   * Finds a part that takes taps by itself, as a run of rich text does. Point and rectangle count from the item's top
   * left corner.
   */
  tapAt(_x: number, _y: number): { rect: Rect; tap(): void } | null {
    return null
  }
  /** Called when the drawable is removed from its item for good. */
  freed() {
    this.deadOut = 1
    this.world.clock.stop(this)
  }

  /** Sets the drawable's rectangle, counted from the item's top left corner. */
  place(x: number, y: number, w: number, h: number) {
    const ownW = this.#ownW ?? w
    const ownH = this.#ownH ?? h
    if (x === this.x && y === this.y && ownW === this.w && ownH === this.h) return
    this.x = x
    this.y = y
    this.w = ownW
    this.h = ownH
    this.placed()
    this.changed()
  }
  /** Called when the rectangle has changed. */
  protected placed() {}

  /** Has the drawable drawn again. */
  changed() {
    this.#picture = null
    if (this.outer) this.outer.changed()
    else this.item?.markDirty()
  }
  /** Has the drawable drawn again after a change that may affect its natural size. */
  protected resized() {
    this.changed()
    let whole: HudDrawable = this
    while (whole.outer) whole = whole.outer
    this.item?.drawableResized(whole)
  }

  pictures(tint: Color | null): readonly DrawablePicture[] {
    if (!this.shown) return NONE
    if (!this.#picture || tint !== this.#tint) {
      this.#tint = tint
      this.#picture = this.draw()
    }
    return this.#picture
  }
  /** Colour to draw with: that of a running flash, else the drawable's own. */
  protected get tint() {
    return this.#tint ?? this.color
  }
  /** Colour of a running flash, if any. */
  protected get flashing() {
    return this.#tint
  }
  protected rect() {
    return { x: this.x, y: this.y, w: this.w, h: this.h }
  }

  override setColor(color: Color) {
    this.color = [...color]
    this.changed()
  }
  override getColor() {
    const [r, g, b, a = 1] = this.color
    return [r, g, b, a]
  }
  override setShader(name: string) {
    this.shader = (name ?? '').replace('shader://', '')
    this.changed()
  }
  override setMark(index: number, value: number, tag: unknown) {
    this.marks ??= new Marks(this)
    this.marks.set(index, value, tag)
  }
  override clearMarks() {
    this.marks?.clear()
  }
  setDisplay(on: unknown) {
    this.shown = !!on
    this.changed()
  }
  setW(w: number) {
    this.#ownW = w
    this.place(this.x, this.y, w, this.h)
  }
  setH(h: number) {
    this.#ownH = h
    this.place(this.x, this.y, this.w, h)
  }
}
