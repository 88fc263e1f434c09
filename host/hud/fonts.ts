/*
 * Resolves the font names of texts and measures text with them. A name can stand for a text face,
 * for a set of sprites, or for both, and loading fills the slots called "c" and a number.
 * Measuring takes a character's sprite if there is one and otherwise the advance of the text face,
 * which is asked for once and then cached.
 */
import { normalizePath } from './pictures.ts'
import type { HudFonts } from './types.ts'
import type { World } from './world.ts'

interface TextFace {
  face: 'plain' | 'round'
  bold: boolean
  /** Size of texts that don't give one. */
  size: number
}
export interface Glyph {
  sprite: string
  w: number
  h: number
}
interface SpriteFace {
  size: number
  sheet: string
  glyphs: Map<string, Glyph>
}

/** The fonts by the names that texts use, and the widths of their characters. */
export class Fonts implements HudFonts {
  readonly #world: World
  readonly #texts = new Map<string, TextFace>([
    ['s', { face: 'plain', bold: false, size: 28 }],
    ['sys', { face: 'plain', bold: true, size: 28 }],
    ['c1', { face: 'round', bold: true, size: 32 }],
    ['c2', { face: 'round', bold: true, size: 40 }],
    ['c3', { face: 'round', bold: true, size: 48 }],
  ])
  readonly #sprites = new Map<string, SpriteFace>()
  /**
   * Widths of plain, plain bold and round faces. Round needs just one map, as the round faces set
   * in this class are all bold.
   */
  readonly #widths = [new Map<string, number>(), new Map<string, number>(), new Map<string, number>()]
  #traditional = false

  constructor(world: World) {
    this.#world = world
  }

  loadFont(slot: number, family: string, size: number) {
    if (family === '') this.#traditional = true
    // Sprites win over the text face when text is measured, so old ones would hide the newly
    // loaded font.
    this.#sprites.delete(`c${slot}`)
    this.#texts.set(`c${slot}`, { face: 'round', bold: true, size })
  }
  loadSplFont(
    slot: number,
    _kind: 1,
    size: number,
    font: { spl: string; segs: readonly { s: string; n: number; img: string }[] },
  ) {
    const sheet = normalizePath(font.spl)
    const { measures } = this.#world.ports
    const names = measures.sprites(sheet)
    const glyphs = new Map<string, Glyph>()
    for (const { s, n, img } of font.segs) {
      // A segment maps `n` characters in code order to the sprites that follow `img` in the sheet:
      // "0" with n 10 and the first sprite gives "0" the first and "9" the tenth. It stops early
      // where the sheet ends.
      const from = names.indexOf(img)
      if (from < 0) {
        this.#world.reportMisuse(`no sprite "${img}" in ${sheet}`, `font c${slot}`)
        continue
      }
      const first = s.codePointAt(0)!
      for (let i = 0; i < n && from + i < names.length; i++) {
        const sprite = names[from + i]
        const { w, h } = measures.sprite(sheet, sprite) ?? { w: 0, h: 0 }
        glyphs.set(String.fromCodePoint(first + i), { sprite, w, h })
      }
    }
    // The slot's text face stays, and serves characters that have no sprite.
    this.#sprites.set(`c${slot}`, { size, sheet, glyphs })
  }

  sprites(name: string) {
    return this.#sprites.get(name)
  }
  text(name: string): TextFace {
    const face = this.#texts.get(name)
    if (face) return face
    // A slot with sprites alone is no misuse; it quietly borrows the face of "s".
    if (!this.#sprites.has(name)) this.#world.reportMisuse(`unknown font "${name}"`, 'text')
    return this.#texts.get('s')!
  }
  size(name: string) {
    return this.#sprites.get(name)?.size ?? this.text(name).size
  }
  family(face: TextFace['face']) {
    return this.#traditional ? `${face}-tw` : face
  }

  /** Width of a text with `space` after each character. Where spaces stand together each is a digit wide. */
  width(text: string, style: { font: string; bold: boolean }, size: number, space: number): number {
    const sprites = this.#sprites.get(style.font)
    const { face, bold } = this.text(style.font)
    const strong = bold || style.bold
    const padded = text.includes('  ')
    let w = 0
    // Goes by code points, so a character made of two UTF-16 units is measured, and spaced, once.
    for (const char of text) {
      const glyph = sprites?.glyphs.get(char)
      // Sprites scale with the text: a glyph 20 wide in a font of size 40 takes 10 at size 20.
      if (glyph) w += (glyph.w * size) / sprites!.size
      else w += this.#advance(face, strong, char) * size
      w += space
    }
    if (padded) {
      const blank = this.#advance(face, strong, ' ')
      const digit = this.#advance(face, strong, '0')
      // Tops up runs of two or more spaces. At size 20, with a digit of 0.5 and a blank of 0.25,
      // two spaces gain 10; a single space keeps its own width.
      for (const [part] of text.matchAll(/ {2,}/g)) w += part.length * (digit - blank) * size
    }
    return w
  }

  /** Advance width in units of the font size. */
  #advance(face: TextFace['face'], bold: boolean, char: string): number {
    const widths = this.#widths[face === 'round' ? 2 : bold ? 1 : 0]
    let width = widths.get(char)
    // Compares with undefined because 0 is a valid cached width.
    if (width === undefined) {
      width = JOINER.test(char) ? 0 : this.#world.ports.measures.advance(face, bold, char)
      widths.set(char, width)
    }
    return width
  }
}

/** Combining marks and other characters without a width. */
const JOINER = /^(?:\p{M}|\p{Cf}|\p{Emoji_Modifier})$/u
