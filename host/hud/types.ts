/**
 * The 2D interface as the game's scripts see it: descriptions that they hand over, items that they get back.
 *
 * Items are open objects. A script that hangs members of its own on an item says so with a type:
 * `interface Row extends Item { user: User }` and `list.findItemById<Row>('row')`.
 */

/** Page units, x to the right, y down. The third number has no effect. */
export type Vec = readonly number[]
/** 0 to 1 each; three numbers mean opaque. */
export type Color = readonly number[]
export type Flag = 0 | 1 | boolean
/** A number, or a text as "FW/2+10", worked out again whenever the parent changes its size. */
export type Size = number | string
export type Fn = (...args: never[]) => unknown

// ---------------------------------------------------------------------------------------------- drawables

interface DrawableFields {
  id?: string
  color?: Color
  shader?: string
  blend_mode?: number
  display?: Flag
}

export interface PictureSource {
  spl?: string
  image?: string
  tex_url?: string
  /** Window of the picture as shares of it; host-made textures count v from the bottom. */
  tex_u?: number
  tex_v?: number
  tex_uw?: number
  tex_vh?: number
  OnLoad?(this: Drawable, ok: 0 | 1): void
}

export interface TextFields {
  text?: string | number | null
  font?: string
  font_size?: number
  style?: string
  align_h?: number
  align_v?: number
  wrap?: Flag
  l_space?: number
  c_space?: number
  dotcut?: Flag
  fit_scale?: number
  fit_scale_sync?: Flag
  edge_color?: Color
  shadow?: number
  shadow_color?: Color
}

export interface ImageDesc extends DrawableFields, PictureSource {
  type: 'image'
}
export interface NineSliceDesc extends DrawableFields, PictureSource {
  type: '3x3'
  size3x3?: readonly number[]
}
export interface InnerSliceDesc extends DrawableFields, PictureSource {
  type: 'inner3x3'
  size3x3?: readonly number[]
  inner_x?: Size
  inner_y?: Size
  inner_w?: Size
  inner_h?: Size
}
export interface BoxDesc extends DrawableFields {
  type: 'box'
  coner?: number
  coner_msk?: number
  edge_w?: number
  edge_color?: Color
}
export interface MaskedDesc extends DrawableFields, PictureSource {
  type: 'mskimg'
  msk_spl?: string
  msk_image?: string
  msk_url?: string
  msk3x3?: readonly number[]
}
export interface SpriteDesc extends DrawableFields {
  type: 'sprite'
  spl: string
  sprite: string
  frame_speed?: number
  loop?: Flag
}
export interface LayeredDesc extends DrawableFields {
  type: 'smart'
  layers: (DrawableDesc & { smtx?: Size; smty?: Size; smtw?: Size; smth?: Size })[]
}
export interface PathDesc extends DrawableFields {
  type: 'path'
  tex_url?: string
  points?: readonly (readonly number[])[]
  closed?: Flag
  line_w?: number
  len_factor?: number
  u_speed?: number
}
export interface TextDesc extends DrawableFields, TextFields {
  type: 'text'
}
export interface ValueBarDesc extends DrawableFields, PictureSource {
  type: 'valbar'
  val_min?: number
  val_max?: number
  val?: number
  bg_color?: Color
  draw_mode?: number
}
export interface TimeTextDesc extends DrawableFields, TextFields {
  type: 'timetext'
  prefix?: string
  time?: number
  time_mode?: number
  time_style?: number
  pause?: Flag
}
export interface ValueTextDesc extends DrawableFields, TextFields {
  type: 'valtext'
  value?: number
  channel?: number
  val_min?: number
  val_max?: number
  prefix?: string
  suffix?: string
  val_mode?: number
  show_mode?: number
  val_speed?: number
  val_factor?: number
  scroll_factor?: number
  int_num?: number
  fix_w?: number
}
export interface VideoDesc extends DrawableFields {
  type: 'video'
  url?: string
  loop?: Flag
  alpha?: number
  speed_factor?: number
}

interface MarkHooks {
  OnValMark?(this: Drawable, index: number, tag: unknown, direction: number): void
}
export type DrawableDesc = (
  | ImageDesc
  | NineSliceDesc
  | InnerSliceDesc
  | BoxDesc
  | MaskedDesc
  | SpriteDesc
  | LayeredDesc
  | PathDesc
  | TextDesc
  | (ValueBarDesc & MarkHooks)
  | (TimeTextDesc & MarkHooks)
  | (ValueTextDesc & MarkHooks)
  | VideoDesc
) & { readonly [own: string]: unknown }

/** A run of rich text: a text, or an object that stands in the line. */
export interface TextRun {
  t?: string | readonly string[]
  font?: string
  font_size?: number
  size?: number
  color?: Color
  style?: string
  OnClick?(): void
  obj?: DrawableDesc
  ow?: number
  oh?: number
  dw?: number
  ox?: number
  oy?: number
  av?: number
  ah?: number
  l_end?: number
  line_end?: number
  line_h?: number
}

/** Operations of drawables. An item passes them on to its own drawable; one that the kind lacks does nothing. */
export interface DrawableOps {
  setColor(color: Color): void
  getColor(): number[]
  setShader(name: string): void

  setSplImage(sheet: string, name: string): void
  setSprite(name: string): void
  setTexURL(address: string): void
  setTexUVWH(u: number, v: number, w: number, h: number): void
  getTexUVWH(): number[]
  /** Natural size of the picture, 0 until it is known. */
  getTexW(): number
  getTexH(): number
  setInnerPos(pos: Vec): void
  setInnerW(w: number): void
  setInnerH(h: number): void
  startUVAni(
    u1: number,
    v1: number,
    u2: number,
    v2: number,
    curve: number,
    time: number,
    count: number,
    every: number,
  ): Animation
  startUVWHAni(window: readonly number[], time: number, curve: number): Animation

  setText(text: string | number | null | undefined): void
  getText(): string
  setTextEx(runs: readonly TextRun[]): void
  getTextW(): number
  getTextH(): number
  setFontSize(size: number): void
  setAlignH(align: number): void
  setDotCut(on: Flag): void
  setFitScale(on: number): void
  startRead(): void
  setReadSpeed(speed: number): void

  setValue(value: number): void
  getValue(): number
  /** Countdown of a ring, ms. */
  startTimer(ms: number, show: number): void
  setCDColor(color: Color): void
  setTime(ms: number): void
  getTime(): number
  addTime(ms: number): void
  setPause(on: Flag): void
  setPrefix(text: string): void
  setTimeMode(mode: number): void
  setShowValue(value: number): void
  setValSpeed(speed: number): void
  setValMode(mode: number): void
  setShowMode(mode: number): void
  setMark(index: number, value: number, tag: unknown): void
  clearMarks(): void

  openVideo(address: string): void
  play(): void
  pause(): void
  getFrameCount(): number
  setMarkedFrame(frame: number): void
}

export interface Drawable extends DrawableOps {
  readonly type: string
  readonly id?: string
  setDisplay(on: Flag): void
  setW(w: number): void
  setH(h: number): void
  OnLoad?(ok: 0 | 1): void
  OnValMark?(index: number, tag: unknown, direction: number): void
  OnCashValMark?(tag: unknown, direction: number): void
  OnReadDone?(): void
  onVideoLoadDone?(): void
  onVideoPlayDone?(): void
  onMarkedFrame?(): void
}

// --------------------------------------------------------------------------------------------- animations

export interface AnimationDesc {
  /** "std", "tmfx", "flash", "link", "size" */
  type: string
  id?: string
  play_mode?: number
  ani_time?: number
  ani_mode?: number
  ani_spring?: number
  ani_gap?: number
  pos_mode?: number
  fade_pos?: Vec
  fade_scale?: number | Vec
  fade_alpha?: number
  tgt_pos?: Vec
  tgt_scale?: number | Vec
  tgt_alpha?: number
  mode?: number | string
  color?: Color
  speed?: number
  play?: Flag
  spring?: number
  OnAniDone?(this: Animation): void
  OnFadeDone?(this: Animation, show: 0 | 1): void
  readonly [own: string]: unknown
}

/** Every kind of animation; operations of other kinds do nothing. */
export interface Animation {
  readonly type: string
  readonly id?: string
  readonly owner: Item | null
  setPause(ticks: number): void
  /** -1 repeats without end; counted from start to start. */
  setRepeat(count: number, every: number): void
  stop(): void
  hold(): void
  release(): void
  alloc(): void
  OnAniDone?(): void
  OnFadeDone?(show: 0 | 1): void

  fadeIn(time?: number, curve?: number): void
  fadeOut(time?: number, curve?: number): void
  playFadeIn(): void
  playFadeOut(): void
  setFadeInPos(pos: Vec): void
  setFadeOutPos(pos: Vec): void
  setFadePos(offset: Vec): void
  /** 0 no, 1 in, 2 out */
  isFading(): 0 | 1 | 2

  startAniEx(
    target: Vec | null | undefined,
    scale: number | Vec,
    alpha: number,
    time?: number,
    curve?: number,
  ): void
  setAniSpring(spring: number): void
  startPlay(): void
  setAniTgtPos(pos: Vec): void

  /** "tmfx": (kind, value, ticks); "flash": (0, colour, speed); "link": (target, offset). */
  startAni(kind: number, value: Vec, ticks?: number): void
  startAni(target: Item | object, offset?: Vec): void
  setCurValue(value: Vec): void
  getCurValue(): number[]
  setFilter(filter: number | string): void
  setMinLimit(channel: 0, value: Vec): void
  setMaxLimit(channel: 0, value: Vec): void
  startFlash(color: Color): void

  /** Lets a link follow a point of the 3D scene, shown by this camera on a w by h picture. */
  setCamera(camera: SceneCamera | null, w?: number, h?: number, offset?: Vec): void
  setSpring(share: number): void
  setMinPos(pos: Vec): void
  setMaxPos(pos: Vec): void

  startSize(w: number, h: number, time: number, curve?: number): void
}

/** The part of a scene camera that links need; overwrites the point with its place in shares of the picture. */
export interface SceneCamera {
  space2Screen(point: number[]): number
}

// -------------------------------------------------------------------------------------------------- items

export interface ItemHooks {
  OnCreate?(this: Item): void
  OnFree?(this: Item): void
  OnClick?(this: Item, msg: number, code: number): void
  OnTouchDown?(this: Item, x: number, y: number): void
  OnAutoSized?(this: Item, w: number, h: number): void
  OnFadeDone?(this: Item, show: 0 | 1): void

  OnEditStart?(this: Item): void
  OnEdit?(this: Item): void
  OnEditUpdate?(this: Item): void
  OnEditEnd?(this: Item): void
  OnShowKeyBoard?(this: Item, height: number, kind: number): void
  OnKeyBoardSize?(this: Item, height: number): void
  OnHideKeyBoard?(this: Item, kind: number): void
  OnEditBoxSize?(this: Item, w: number, h: number): void

  OnDragTrigger?(this: Item, tag: number, direction: number, touch: number): void
  OnItemClick?(this: Item, index: number): void

  OnDragStart?(this: Item): void
  OnDragMoved?(this: Item, first: 1): void
  OnDraging?(this: Item): void
  OnDragEnd?(this: Item, rests: 0 | 1): void
  OnPinchStart?(this: Item): void
  OnPinching?(this: Item): void
  OnPinchEnd?(this: Item, stopped: 0 | 1): void
}

/**
 * Description of an item with all below it. `css` holds another description beneath this one.
 * Members that are not listed become members of the item.
 */
export interface ItemDesc extends ItemHooks {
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
  /** As on the text drawable. */
  fit_scale?: number
  obj?: DrawableDesc
  children?: readonly ItemDesc[]
  anis?: readonly AnimationDesc[]
  css?: ItemDesc

  // key
  state_up?: DrawableDesc
  state_down?: DrawableDesc
  state_disabled?: DrawableDesc
  state_checked?: DrawableDesc
  kind?: number
  checked?: Flag
  down_scale?: number
  down_scale_speed?: number
  audio_down?: string
  audio_up?: string

  readonly [own: string]: unknown
}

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
  /** Items, drawables and animations below this item; the first with this id. */
  findObjById<T = Item>(id: string): T | null
  findItemById<T extends Item = Item>(id: string): T | null
  getObj(layer?: number): Drawable | null
  getAni(index: number): Animation | null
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
  /** A point, counted like a child's `pos`, on the page. */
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
  /** Scrolled way: 0 at the start, below 0 further on. */
  pos: number
  /** A row of height 0 that hangs above the others. */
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
  /** Units a tick; fills the list and returns it. */
  getDragSpeed(out?: number[]): number[]
}
export interface Filter {
  readonly name: string
  sigma?: number
  hold(): void
  release(): void
  alloc(): void
  [field: string]: unknown
}
export interface TextureBox extends Item {
  setUseR2Tex(mode: number): void
  needTex(): void
  setFreezed(on: Flag): void
  createFilter(name: string, flag?: number): Filter
  addFilter(filter: Filter): void
  removeFilter(filter: Filter): void
  recordStart?(name: string, fps: number, kbit: number, sound: Flag): void
  recordPuase?(): void
  recordResume?(): void
  recordEnd?(): void
}

// ---------------------------------------------------------------------------------------- layers and form

export interface Layer {
  readonly name: string
  addHud<T extends Item = Item>(item: ItemDesc | Item): T
  addHudItem<T extends Item = Item>(item: ItemDesc | Item): T
  removeHudItem(item: Item): void
  setDisplay(on: Flag): void
  getDisplay(): 0 | 1
  setUIEvent(on: Flag): void
  getW(): number
  getH(): number
}

export interface LayerDesc {
  name: string
  /** 0 items in their order, 2 a 3D scene */
  sort: number
  event: Flag
}

/** The interface's own effects; ids count up from 0 in the order of registration. */
export interface HudEffects {
  addEffectDef(def: EffectDesc | readonly EffectDesc[]): number
  getEffectDef(name: string): number
  addEffectOn(id: number, item: Item | object, offset?: Vec, rot?: number | Vec): number
  addPauseEftOn(id: number, item: Item | object, offset: Vec, rot: number | Vec, ticks: number): number
  addEffectOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec, ticks?: number): number
  addPauseEftOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec, ticks: number): number
  addEffect(id: number, from: Vec, to: Vec): number
  getEffectTag(running: number): number
  endEffect(running: number, tag: number): void
  clearEffects(): void
}
export interface EffectDesc {
  name: string
  pos_mode?: number
  elements: readonly { type: string; readonly [field: string]: unknown }[]
}

export interface FormDesc {
  type: '3dform'
  id: string
  x?: Size
  y?: Size
  w?: Size
  h?: Size
  top_form?: Flag
  hud_size?: Vec
  layers?: readonly LayerDesc[]
  OnFree?(): void
  readonly [own: string]: unknown
}

/** The interface's side of a form; timers and the 3D game join it in `host/types.ts`. */
export interface HudForm {
  readonly id: string
  getLayer(name: string): Layer
  getLayerById(index: number): Layer
  getEffects(): HudEffects
  setDisplay(on: Flag): void
  setUseCallbackFilter(on: Flag): void
  addCallbackFilter(item: Item): void
  clearCallbackFilters(): void
}

// ------------------------------------------------------------------------------- what the painter reads

/** a, b, c, d, tx, ty: (x, y) goes to (a x + c y + tx, b x + d y + ty). */
export type Matrix = readonly [number, number, number, number, number, number]

export interface Rect {
  x: number
  y: number
  w: number
  h: number
}

/** A picture by its address and, for sheets, its sprite; a moving sprite names the frame too. */
export interface Source {
  sheet?: string
  sprite?: string
  frame?: number
  url?: string
}

export interface GlyphLine {
  text: string
  /** Left end and top of the line in the drawable's rectangle. */
  x: number
  y: number
  /** Advance width as measured, without kerning; the painter keeps to it. */
  w: number
  /** Family: "plain", "round", "plain-tw", "round-tw". */
  font: string
  size: number
  bold: boolean
  underline: boolean
  color: Color
  /** Extra units after each character. */
  space: number
}

/** The same record as before means: drawn the same way. */
interface DrawableCommon {
  /** In its item, from the top left corner. */
  rect: Rect
  tint: Color
  shader: string
  blend: number
}
export type DrawablePicture = DrawableCommon &
  (
    | {
        kind: 'image'
        /** Empty while there is nothing to show. */
        source: Source
        /** Known to 3D views: one that is bound to it is shown in place of the source. */
        drawable: Drawable
        window: readonly [number, number, number, number]
        mask?: Source
        mask3x3?: readonly number[]
      }
    | {
        kind: 'slices'
        source: Source
        borders: readonly number[]
        window: readonly [number, number, number, number]
        inner?: Rect
      }
    | { kind: 'box'; radius: number; corners: number; edge: number; edgeColor: Color }
    | {
        kind: 'path'
        url: string
        points: readonly (readonly number[])[]
        closed: boolean
        width: number
        /** Textures to a unit of length. */
        perUnit: number
        /** Textures that have flowed by towards the last point. */
        flow: number
      }
    | {
        kind: 'text'
        lines: readonly GlyphLine[]
        shadow: number
        shadowColor: Color
        rim?: Color
        /** Pictures among the letters; they lie in this drawable's rectangle, as the lines do. */
        objects: readonly DrawablePicture[]
      }
    /** The share is filled from the left, or as a ring clockwise from the top. */
    | {
        kind: 'value'
        source: Source
        window: readonly [number, number, number, number]
        ring: boolean
        share: number
        missing?: Color
      }
    /** `runs` counts the starts from the first frame. */
    | {
        kind: 'video'
        key: number
        url: string
        split: boolean
        loop: boolean
        playing: boolean
        runs: number
      }
  )

export interface ItemPicture {
  /** Same key: same item. Same version: nothing in it or below it has changed. */
  key: number
  version: number
  /** Onto the page, all parents included. */
  matrix: Matrix
  alpha: number
  w: number
  h: number
  clip: boolean
  blend: number
  drawables: readonly DrawablePicture[]
  /** Displayed ones only. */
  children: readonly ItemPicture[]
  texture?: { publish?: string; frozen: boolean; clear: Color; filters: readonly Filter[]; box: Item }
}

export interface SpritePicture {
  source: Source
  x: number
  y: number
  w: number
  h: number
  turn: number
  tint: Color
  add: boolean
}
export interface RibbonPicture {
  source: Source
  /** x, y, alpha of each joint, from head to tail. */
  joints: readonly (readonly [number, number, number])[]
  width: number
  tint: Color
  add: boolean
}
export interface ParticlePicture {
  layer: string
  /** Drawn right in front of this item, else in front of the whole layer. */
  after?: number
  sprites: readonly SpritePicture[]
  ribbons: readonly RibbonPicture[]
}
export interface HudPicture {
  layers: readonly { name: string; scene: boolean; shown: boolean; items: readonly ItemPicture[] }[]
  /** Boxes out of sight that publish their pictures: to be drawn for whoever shows them, not in their own places. */
  unseen: readonly ItemPicture[]
  particles: readonly ParticlePicture[]
}

/** Edit box that has the keyboard, for the input element that lies over it. */
export interface EditPicture {
  key: number
  matrix: Matrix
  rect: Rect
  text: string
  hint: string
  color: Color
  hintColor: Color
  /** Family, as in `GlyphLine`. */
  font: string
  size: number
  bold: boolean
  align: number
  /** Top of the first line, seen from that of the box, and way to the next line. */
  top: number
  lineH: number
  /** Extra units after each character. */
  space: number
  multiline: boolean
  password: boolean
  limit: number
  returnKey: number
  keyboard: number
  /** Counts each request to choose the whole text. */
  chooses: number
}

/** What the logic must know of pictures and fonts without owning them. */
export interface Measures {
  /** Natural size of a sprite with its frames, none when the sheet lacks it. */
  sprite(sheet: string, name: string): { w: number; h: number; frames: number; speed: number } | null
  /** Sprites of a sheet in their order, for picture fonts. */
  sprites(sheet: string): readonly string[]
  /** Natural size of a single picture, none when the table lacks it. */
  image(url: string): { w: number; h: number } | null
  /** Advance width of one character in units of the font size. */
  advance(face: 'plain' | 'round', bold: boolean, char: string): number
}

/** Effects of the 3D game, for those that begin at a point of the table or on a thing there. */
export interface SceneEffects {
  addEffectDef(def: { name: string; elements: readonly { type: string }[] }): number
  addEffect(id: number, from: Vec, to: Vec): number
  addEffectOn(id: number, thing: object, offset: Vec, second: Vec): number
  getEffectTag(running: number): number
  endEffect(running: number, tag: number): void
}

/** Requests of the interface to the machine around it, and the answers that come back at the next tick. */
export interface HudPorts {
  measures: Measures
  /** Asks for a picture; the answer goes to `Hud.loaded`. */
  load(url: string): void
  openVideo(key: number, url: string): void
  /** Volume 256 is the file as it is. */
  playSound(address: string, volume?: number): void
  /** Those of the youngest 3D game, if there is one. */
  sceneEffects?(): SceneEffects | null
  /** Uncaught error of a callback; the tick goes on. */
  report(error: unknown, where: string): void
  now(): number
  random(): number
}

/** Fonts by slot: "c" + slot. An empty family is the same face with traditional characters. */
export interface HudFonts {
  loadFont(slot: number, family: string, size: number): void
  loadSplFont(
    slot: number,
    kind: 1,
    size: number,
    font: { spl: string; segs: readonly { s: string; n: number; img: string }[] },
  ): void
}

export interface Hud {
  addForm(desc: FormDesc): HudForm
  removeForm(form: HudForm): void
  findForm(id: string): HudForm | null
  /** One step of animations, clocks, lists and effects, their callbacks, then layout. */
  tick(): void
  /** From now on scripts hear only `OnCreate` and `OnFree`. */
  silence(): void

  /** Page units. True when an item took the press, or a layer shut it off; else it belongs to the 3D scene. */
  press(pen: number, x: number, y: number): boolean
  /** A drag box may take a finger from the 3D scene later on: then this turns true. */
  holds(pen: number): boolean
  move(pen: number, x: number, y: number): void
  lift(pen: number, x: number, y: number): void
  cancel(pen: number): void
  wheel(x: number, y: number, notches: number, sideways: boolean): boolean
  pinch(x: number, y: number, factor: number, state: 1 | 2): boolean
  setMultipleTouch(on: Flag): void

  /** `tqz.font` */
  readonly font: HudFonts

  /** Events from the painter and the input element. `key` is the picture's own. */
  loaded(url: string, ok: boolean, w: number, h: number): void
  videoLoaded(key: number, ok: boolean, frames: number): void
  videoFrame(key: number, frame: number): void
  videoEnded(key: number): void
  editInput(text: string): void
  editReturn(): void
  editClosed(): void
  keyboard(height: number): void

  picture(): HudPicture
  editing(): EditPicture | null
}
