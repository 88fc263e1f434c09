/**
 * The formats of the files that the art command writes into `public/pool` and that the game reads.
 * Lengths are page units (the page is 750 wide) unless a comment says pixels.
 */

/** The region of an atlas page that holds one picture, trimmed of its transparent margin. In pixels. */
export interface Region {
  /** Place in `Sheet.pages`. */
  page: number
  x: number
  y: number
  pw: number
  ph: number
  /** The region's offset in the untrimmed picture, which is `w * scale` by `h * scale` large. */
  ox: number
  oy: number
}

/** One sprite. Its own region is its only or first frame. */
export interface Sprite extends Region {
  name: string
  /** Natural size with the clear margin; nine-slice borders are measured in it. */
  w: number
  h: number
  /** An animated sprite: all its frames in order, the first one included. */
  frames?: Region[]
  /** Frames per tick of an animated sprite. */
  speed?: number
}

/**
 * `*.spl`, JSON: one sheet of sprites. The order of `sprites` counts: picture fonts step through it.
 * A region may be empty (`pw` 0): a blank that has only a width. Sprites that scripts cut into nine always have
 * their whole picture on the page, clear margin and all.
 */
export interface Sheet {
  /** Picture files (.avif) that lie beside the sheet. */
  pages: string[]
  /** Pixels per page unit. */
  scale: number
  sprites: Sprite[]
}

/** Name, width, height; for an animated sprite also its number of frames and their speed per tick. */
export type SpriteSize = [name: string, w: number, h: number, pictures?: number, speed?: number]

/**
 * `public/pool/sheets.json`: sizes of all pictures, for an interface that runs without a screen.
 * Files are named as scripts name them: "images/ui.spl", "ixo/Pool/images/cover_msk.png".
 */
export interface Sizes {
  /** Sprites of every sheet, in the sheet's order. */
  sheets: Record<string, SpriteSize[]>
  /** Natural size of pictures that are files of their own. */
  images: Record<string, [w: number, h: number]>
}

/** Advance widths of one face in em. A character that is missing here is 1 wide above U+2E80, else as a 0. */
export interface FaceWidths {
  chars: Record<string, number>
}

/**
 * `public/pool/fonts/widths.json`. "plain" is the text face, "round" that of names, buttons and titles.
 *
 * The fonts themselves are declared in `public/pool/fonts/fonts.css` as the targets "plain" (500, 700) and
 * "round" (800), cut into files by unicode-range: a browser fetches a file when a text needs it, and
 * `document.fonts.load('800 32px round', text)` fetches what a text needs. The same with traditional Chinese
 * forms are "plain-tw" and "round-tw". The fonts have no kerning, so a line is as wide as its letters together.
 */
export interface Widths {
  regular: FaceWidths
  /** Of "round" and of bold "plain", which have the same letters. */
  bold: FaceWidths
}
