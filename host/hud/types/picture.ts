import type { Color, Drawable } from './drawable.ts'
import type { Filter, Item } from './item.ts'

/** A transformation a, b, c, d, tx, ty: (x, y) goes to (a x + c y + tx, b x + d y + ty). */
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

/** What all kinds of drawables share. One that is drawn as before is the same record as before. */
interface DrawableCommon {
  /** Rectangle in the item, counted from its top left corner. */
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
        /** The drawable itself. A 3D view that is bound to it is shown in place of the source. */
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
        /** How often the texture repeats in a unit of length. */
        perUnit: number
        /** How far the texture has moved towards the last point, as a number of repeats. */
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
    /** A value bar. `share` is filled from the left, or as a ring clockwise from the top. */
    | {
        kind: 'value'
        source: Source
        window: readonly [number, number, number, number]
        ring: boolean
        share: number
        missing?: Color
      }
    /** A video. `runs` counts its starts from the first frame. */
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
  /** Pictures with the same key show the same item. With the same version, nothing in it or below it has changed. */
  key: number
  version: number
  /** Matrix from the item to the page, all parents included. */
  matrix: Matrix
  alpha: number
  w: number
  h: number
  clip: boolean
  blend: number
  drawables: readonly DrawablePicture[]
  /** Children that are displayed. */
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
  /** Key of the item in front of which the particles are drawn. Without it they lie in front of the whole layer. */
  after?: number
  sprites: readonly SpritePicture[]
  ribbons: readonly RibbonPicture[]
}
export interface HudPicture {
  layers: readonly { name: string; scene: boolean; shown: boolean; items: readonly ItemPicture[] }[]
  /**
   * Hidden boxes that publish their pictures. They are drawn for the items that show these, not in their own places.
   */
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
