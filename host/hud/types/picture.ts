import type { Color, Drawable } from './drawable.ts'
import type { Filter, Item } from './item.ts'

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
        outline?: Color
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
  offscreen: readonly ItemPicture[]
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
  /** Top of the first line, seen from that of the box, and distance to the next line. */
  top: number
  lineH: number
  /** Extra units after each character. */
  space: number
  multiline: boolean
  password: boolean
  limit: number
  returnKey: number
  /** The HTML attributes of these names; empty for the default. */
  inputMode: string
  autocomplete: string
  /** Goes up with each request to select the whole text. */
  selectAllCount: number
}
