/**
 * The forms of the files that the art command writes into `public/pool` and that the game reads.
 * Lengths are page units (the page is 750 wide) unless a comment says pixels.
 */

/** A piece of a page that holds one picture, cut free of its clear margin. All in pixels. */
export interface Cut {
  /** Place in `Sheet.pages`. */
  page: number
  x: number
  y: number
  pw: number
  ph: number
  /** Where the cut lies in the whole picture, which is `w * scale` by `h * scale` large. */
  ox: number
  oy: number
}

/** One sprite. The cut in the sprite itself is its only or first picture. */
export interface Sprite extends Cut {
  name: string
  /** Natural size with the clear margin; nine-slice borders are measured in it. */
  w: number
  h: number
  /** A moving sprite: all its pictures in order, the first one again among them. */
  frames?: Cut[]
  /** Pictures per tick of a moving sprite. */
  speed?: number
}

/**
 * `*.spl`, JSON: one sheet of sprites. The order of `sprites` counts: picture fonts step through it.
 * A cut may be empty (`pw` 0): a blank that has only a width. Sprites that scripts cut into nine always have
 * their whole picture on the page, clear margin and all.
 */
export interface Sheet {
  /** Picture files (.avif) that lie beside the sheet. */
  pages: string[]
  /** Pixels per page unit. */
  scale: number
  sprites: Sprite[]
}

/** Name, width, height; for a moving sprite also its number of pictures and their speed per tick. */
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
  /** From the base line up and down, in em. */
  ascent: number
  descent: number
  chars: Record<string, number>
}

/**
 * `public/pool/fonts/widths.json`. "plain" is the text face, "round" that of names, keys and titles.
 *
 * The fonts themselves are declared in `public/pool/fonts/fonts.css` as the families "plain" (500, 700) and
 * "round" (800), cut into files by unicode-range: a browser fetches a file when a text needs it, and
 * `document.fonts.load('800 32px round', text)` fetches what a text needs. The same with traditional Chinese
 * forms are "plain-tw" and "round-tw". The fonts have no kerning, so a line is as wide as its letters together.
 */
export interface Widths {
  plain: Record<'500' | '700', FaceWidths>
  round: Record<'800', FaceWidths>
}

/**
 * A family of art: what one module of `art/` makes. `art/build.ts` lists them; it builds a family again when
 * one of its sources has changed since the last time.
 */
export interface Family {
  name: string
  /** Files and folders that the result depends on, seen from the project's folder. */
  sources: string[]
  /** What it takes from files that are no sources of art, such as the letters of all texts. */
  asks?(): Promise<string>
  build(out: Out): Promise<void>
}

/** Where a family puts its results. Files are named as scripts name them; all lie in `public/pool`. */
export interface Out {
  /**
   * Writes a file as it is. Pictures enter `sheets.json` with their natural size: half their pixels when they say
   * that they have 144 dots per inch, else as many page units as pixels.
   */
  file(name: string, data: Uint8Array | string): Promise<void>
  /** Path of a file on disk, for tools that write it themselves; its folder exists. */
  path(name: string): Promise<string>
}
