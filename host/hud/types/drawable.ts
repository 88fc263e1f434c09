import type { Animation } from './animation.ts'

/** Page units, x to the right, y down. The third number has no effect. */
export type Vec = readonly number[]
/** Red, green, blue and alpha, 0 to 1 each. Three numbers mean opaque. */
export type Color = readonly number[]
export type Flag = 0 | 1 | boolean
/** A number, or a text as "FW/2+10", worked out again whenever the parent changes its size. */
export type Size = number | string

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

interface ImageDesc extends DrawableFields, PictureSource {
  type: 'image'
}
interface NineSliceDesc extends DrawableFields, PictureSource {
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
interface MaskedDesc extends DrawableFields, PictureSource {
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
export type DrawableDesc =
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
  /** Starts the countdown of a "valbar", ms. */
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
  /** Set this before `play`: `onMarkedFrame` is called once, when the video has come to this frame. */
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
  onMarkedFrame?(): void
  onVideoPlayDone?(): void
}
