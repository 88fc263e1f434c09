import type { Animation, AnimationDesc } from './animation.ts'
import type { Drawable, DrawableDesc, DrawableOps, Flag, Size, TextFields, Vec } from './drawable.ts'
import type {
  AutoFields,
  DragFields,
  EditFields,
  KeyFields,
  ListFields,
  MemoText,
  SwapFields,
  TextureFields,
} from './kinds.ts'

interface ItemHooks {
  OnCreate?(this: Item): void
  OnFree?(this: Item): void
  OnClick?(this: Item, msg: number, code: number): void
  OnTouchDown?(this: Item, x: number, y: number): void
  OnAutoSized?(this: Item, w: number, h: number): void
  OnFadeDone?(this: Item, show: 0 | 1): void

  OnEditStart?(this: Item): void
  OnEdit?(this: Item): void
  OnEditUpdate?(this: Item): void
  /** Tab was pressed; -1 with Shift. */
  OnEditTab?(this: Item, step: 1 | -1): void
  OnEditEnd?(this: Item): void
  OnShowKeyBoard?(this: Item, height: number, kind: number): void
  OnKeyBoardSize?(this: Item, height: number): void
  OnHideKeyBoard?(this: Item, kind: number): void
  OnEditBoxSize?(this: Item, w: number, h: number): void

  OnDragTrigger?(this: Item, tag: number, direction: number, touch: number): void
  /** The scroll offset of a list has changed. */
  OnScroll?(this: Item): void
  OnItemClick?(this: Item, index: number): void

  OnDragStart?(this: Item): void
  OnDragMoved?(this: Item, first: 1): void
  OnDraging?(this: Item): void
  OnDragEnd?(this: Item, rests: 0 | 1): void
  /** The wheel has turned up or down over a drag box, at this point of the page. */
  OnWheel?(this: Item, x: number, y: number, notches: number): void
  OnPinchStart?(this: Item): void
  OnPinching?(this: Item): void
  OnPinchEnd?(this: Item, stopped: 0 | 1): void
}

/** Description of an item with all below it. `css` holds another description beneath this one. */
export interface ItemDesc
  extends ItemHooks,
    AutoFields,
    DragFields,
    EditFields,
    KeyFields,
    ListFields,
    SwapFields,
    TextureFields {
  /** item, icon, key, autosize, memo, edit, scrollbox, listbox, swapbox, dragbox, r2tex */
  type?: string
  id?: string
  pos?: readonly Size[]
  w?: Size
  h?: Size
  anchor_h?: number
  anchor_v?: number
  scale?: number | Vec
  rot?: number
  mirror_x?: Flag
  mirror_y?: Flag
  alpha?: number
  display?: Flag
  ui_event?: Flag
  enable?: Flag
  clip?: Flag
  blend_mode?: number
  auto_size?: Flag
  obj?: DrawableDesc
  children?: readonly ItemDesc[]
  anis?: readonly AnimationDesc[]
  css?: ItemDesc

  /** The value of an "edit", or what a "memo" shows. */
  text?: TextFields['text'] | MemoText
}

/** Description of an item to which a script gives members of its own; `T` declares them. */
export type DescOf<T extends Item> = ItemDesc & Partial<Omit<T, keyof ItemDesc>>

export interface Item extends DrawableOps, ItemHooks {
  readonly type: string
  id?: string
  /** Set when the item is freed; nothing reaches it any more. */
  deadOut?: 1
  isR2Tex?: boolean
  readonly firstChild: Item | null

  appendNewChild<T extends Item = Item>(desc: ItemDesc): T
  appendChild(item: Item): void
  insertBefore<T extends Item = Item>(item: Item | ItemDesc, before: Item): T
  removeChild(item: Item): void
  clearChildren(): void
  getFather(): Item | null
  toFront(): void
  /** Finds the first item, drawable or animation below this item that has this id. */
  findObjById<T = Item>(id: string): T | null
  findItemById<T extends Item = Item>(id: string): T | null
  getObj(layer?: number): Drawable | null
  getAni(index: number): Animation | null
  /** `findItemById` for an item that must be there: throws an error that names the id when it is not. */
  requireItem<T extends Item = Item>(id: string): T
  /** The drawable with this id below the item, or without an id the item's own. Throws when there is none. */
  requireObj(id?: string): Drawable
  /** `getAni` for an animation that must be there. */
  requireAni(index: number): Animation
  addNewAni(desc: AnimationDesc): number
  addAni(ani: Animation): void
  removeAni(ani: Animation): void
  fadeIn(time?: number, curve?: number): void
  fadeOut(time?: number, curve?: number): void

  setPos(pos: Vec): void
  getPos(): number[]
  setW(w: number): void
  setH(h: number): void
  getW(): number
  getH(): number
  setScale(scale: number | Vec): void
  getScale(): number[]
  setRot(angle: number): void
  setCurShowAlpha(alpha: number): void
  setDisplay(on: Flag): void
  getDisplay(): 0 | 1
  setUIEvent(on: Flag): void
  setEnable(on: Flag): void
  cancelTouch(): void
  /** Converts a point, counted like a child's `pos`, to one on the page. */
  local2Scr(point: Vec): number[]
  hold(): void
  release(): void
}

export interface Key extends Item {
  getChecked(): 0 | 1
  setChecked(on: Flag): void
}
export interface AutoSizeBox extends Item {
  setAutoObj(item: Item): void
}
export interface Memo extends Item {
  getTextObj(): Drawable
}
export interface Edit extends Item {
  startEdit(kind?: number, choose?: number): void
  endEdit(): void
  setPassword(on: Flag): void
  setLimit(limit: number): void
  setHint(text: string): void
}
export interface ScrollBox extends Item {
  /** Scroll offset: 0 at the start, below 0 further on. */
  pos: number
  /** An item of height 0 that hangs above the rows. */
  topItem: Item | null
  setLayoutMode(mode: number): void
  addItem(item: Item | ItemDesc | readonly (Item | ItemDesc)[]): number
  addItems(items: readonly (Item | ItemDesc)[]): void
  insertItemAt(item: Item | ItemDesc, index: number): void
  fxInsertItemAt(item: Item | ItemDesc, index: number): void
  fxRemoveItem(index: number, flag?: number): void
  removeItem(index: number): void
  clearItems(): void
  moveItem(item: Item, index: number): void
  getItemNum(): number
  itemAt<T extends Item = Item>(index: number): T | null
  indexOf(item: Item): number
  showItem(index: number, now: Flag): void
  setShowPos(pos: number, now: Flag): void
  getContentH(): number
  getItemPos(index: number): number
  moveItems(shift: number): void
  setTopSpace(space: number, ticks: number): void
  setBottomSpace(space: number, ticks: number): void
  setGap(gap: number): void
  setSideIcon(side: number, item: Item): void
  setItemHover(index: number, on: Flag, scale: number): void
  addDragTrigger(distance: number, tag: number): void
}
export interface SwapBox extends Item {
  setSwapEnable(on: Flag): void
  closeSwap(): void
}
export interface DragSlot {
  setDragObj(item: Item | null): void
  setFactorXX(factor: number): void
  setFactorYY(factor: number): void
  setMinDeltaX(limit: number): void
  setMaxDeltaX(limit: number): void
  setMinDeltaY(limit: number): void
  setMaxDeltaY(limit: number): void
  setMinObjX(limit: number): void
  setMaxObjX(limit: number): void
  setMinObjY(limit: number): void
  setMaxObjY(limit: number): void
  setInertia(share: number): void
}
export interface DragBox extends Item, DragSlot {
  setAllowPinch(on: Flag): void
  exAddDragObj(item: Item): DragSlot
  exRemoveDragSlot(slot: DragSlot): void
  startDrag(): void
  endDrag(now: 1): void
  /** Speed of the drag in units a tick. Fills the list and returns it. */
  getDragSpeed(out?: number[]): number[]
}
export interface Filter {
  readonly name: string
  sigma?: number
  /** Bars as which the box is drawn, while there are any. */
  readonly bars?: readonly SliderBar[]
  hold(): void
  release(): void
  alloc(): void
  [field: string]: unknown
}
/** An upright strip of a box. Lengths are shares of the box's width. */
export interface SliderBar {
  from: number
  width: number
  /** How far to the right of its place the bar is. */
  shift: number
  alpha: number
  /** How dark the bar's edges are, 0 to 1. */
  shade: number
}
/** The filters "BarSlider" and "DragSlider": their box comes in over another in upright bars. */
export interface Slider extends Filter {
  /** Side from which the bars come: 0 right, 1 left. */
  kind: number
  bar_num: number
  /** Ticks from one bar's start to the next one's. */
  timeGap: number
  /** 1 fades the bars in. */
  alpha: number
  /** 1 darkens the edges of the bars. */
  shadow: number
  /** The box that is being covered. */
  setTgtR2Tex(box: TextureBox | null): void
  /**
   * Slides the bars in, from where `setSlidePos` has left them. `speed` is the share of its way that a bar closes each
   * tick.
   */
  startSlideIn(speed?: number): void
  /** Holds the bars where a finger has moved them: 0 outside, 1 in place. */
  setSlidePos(share: number): void
  OnSlideDone?(): void
}
export interface TextureBox extends Item {
  setUseR2Tex(mode: number): void
  needTex(): void
  setFreezed(on: Flag): void
  createFilter(name: string, flag?: number): Filter
  addFilter(filter: Filter): void
  removeFilter(filter: Filter): void
  /** Films the box into the file "temp://" + name. */
  recordStart(name: string, fps: number, kbit: number, sound: Flag): void
  recordPuase(): void
  recordResume(): void
  recordEnd(): void
}
