import type { HudDrawable } from '../drawable.ts'
import type { Fonts, Glyph } from '../fonts.ts'
import type { Color } from '../types.ts'

/** How a span of text looks; without a colour it has that of the whole text. */
export interface Style {
  font: string
  size: number
  bold: boolean
  underline: boolean
  color?: Color
}
interface Run {
  /** True for a run that is centred in the height of its line; others stand on the baseline. */
  centred?: boolean
  tap?: () => void
  /** True when the line ends after this run. */
  last?: boolean
  /** Distance from the top of this line to that of the next. */
  lineH?: number
  /** True centres the whole line. */
  lineCentred?: boolean
}
export interface TextRun extends Run {
  text: string
  style: Style
}
export interface ObjectRun extends Run {
  drawable: HudDrawable
  /** Advance in the line, height there, drawn width, shift of the drawn object. */
  w: number
  h: number
  drawnW: number
  dx: number
  dy: number
}

/** Part of a line that is drawn at once: letters, one glyph of a picture font, or an object. */
export interface Span {
  run: TextRun | ObjectRun
  x: number
  y: number
  w: number
  size: number
  text: string
  /** True for spaces, which only take room. */
  blank: boolean
  glyph?: Glyph & { sheet: string }
}
interface Line {
  spans: Span[]
  y: number
  w: number
  h: number
  centred: boolean
}
export interface Typeset {
  lines: Line[]
  w: number
  h: number
}

export interface Rules {
  /** Width at which lines wrap; infinite when they don't. */
  width: number
  lineSpace: number
  charSpace: number
  /** Factor for all sizes and spaces. */
  scale: number
  /** True for rich text, whose lines lie 20 units apart. Those of plain text lie 1.2 font sizes apart. */
  rich: boolean
}

const OPENING = '“‘「『（《〈【［｛'
const CLOSING = '”’」』）》〉】］｝，。、；：？！…—·～％'
/** What stays together at a line's end: spaces, one Chinese character with its signs, a word with its signs. */
const UNITS = new RegExp(
  `[^\\S\\n]+|[${OPENING}]*(?:(?![${CLOSING}])[\\u2e80-\\u{10ffff}]|[^\\s\\u2e80-\\u{10ffff}${OPENING}]+)[${CLOSING}]*|[^\\s]`,
  'gu',
)
const CHINESE = /\p{Script=Han}/u
/** Splits a text into runs of two or more spaces, and the text between them. */
const PADDING = / {2,}|(?:[^ ]| (?! ))+/gu
/** Distance from the top of a character to its baseline, in font sizes. */
const BASE = 0.88

export function typeset(fonts: Fonts, runs: readonly (TextRun | ObjectRun)[], rules: Rules): Typeset {
  const { scale, width } = rules
  const space = rules.charSpace * scale
  const lines: Line[] = []
  let spans: Span[] = []
  let x = 0
  let y = 0
  let widest = 0

  const endLine = (run: TextRun | ObjectRun, wrapped: boolean) => {
    if (wrapped) {
      while (spans.at(-1)?.blank) x -= spans.pop()!.w
      const tail = spans.at(-1)
      const trimmed = tail?.text.trimEnd()
      if (tail && trimmed !== tail.text) {
        const lost = fonts.width(
          tail.text.slice(trimmed!.length),
          (tail.run as TextRun).style,
          tail.size,
          space,
        )
        tail.text = trimmed!
        tail.w -= lost
        x -= lost
      }
    }
    let letters = 0
    let h = 0
    let lineH: number | undefined
    let centred = false
    for (const one of spans) {
      if ('drawable' in one.run) h = Math.max(h, one.run.h * scale)
      else letters = Math.max(letters, one.size)
      lineH = one.run.lineH ?? lineH
      centred ||= !!one.run.lineCentred
    }
    if (spans.length === 0 && 'style' in run) letters = run.style.size * scale
    h = Math.max(h, letters)
    for (const one of spans) {
      if ('drawable' in one.run) one.y = (h - one.run.h * scale) / 2
      else if (one.run.centred) one.y = (h - one.size) / 2
      else one.y = h - letters + (letters - one.size) * BASE
    }
    const w = Math.max(0, x - (spans.length > 0 ? space : 0))
    lines.push({ spans, y, w, h, centred })
    widest = Math.max(widest, w)
    const own = (letters || h) * 1.2 + rules.lineSpace * scale
    y += lineH !== undefined ? lineH * scale : !rules.rich || wrapped ? own : h + 20 * scale
    spans = []
    x = 0
  }

  const add = (run: TextRun, text: string, w: number, size: number, blank = false, glyph?: Span['glyph']) => {
    const before = spans.at(-1)
    if (!blank && !glyph && before?.run === run && !before.blank && !before.glyph) {
      before.text += text
      before.w += w
    } else spans.push({ run, x, y: 0, w, size, text, blank, glyph })
    x += w
  }

  /** Sets letters that stay in this line. */
  const set = (run: TextRun, text: string, w: number) => {
    const size = run.style.size * scale
    const sprites = fonts.sprites(run.style.font)
    if (sprites) {
      for (const char of text) {
        const glyph = sprites.glyphs.get(char)
        const one = fonts.width(char, run.style, size, space)
        add(run, char, one, size, char === ' ', glyph && { ...glyph, sheet: sprites.sheet })
      }
    } else if (text.includes('  ')) {
      for (const [part] of text.matchAll(PADDING)) {
        add(run, part, fonts.width(part, run.style, size, space), size, part.startsWith('  '))
      }
    } else add(run, text, w, size)
  }

  const setText = (run: TextRun) => {
    const size = run.style.size * scale
    let first = true
    for (const part of run.text.split('\n')) {
      if (!first) endLine(run, false)
      first = false
      if (part === '') continue
      const whole = fonts.width(part, run.style, size, space)
      if (x + whole - space <= width + 0.01) {
        set(run, part, whole)
        continue
      }
      for (const [unit] of part.matchAll(UNITS)) {
        const w = fonts.width(unit, run.style, size, space)
        if (unit.trim() === '') {
          if (x > 0 || spans.length > 0 || lines.length === 0) set(run, unit, w)
          continue
        }
        if (x > 0 && x + w - space > width + 0.01) endLine(run, true)
        if (w - space <= width + 0.01) {
          set(run, unit, w)
          continue
        }
        for (const char of unit) {
          const one = fonts.width(char, run.style, size, space)
          if (x > 0 && x + one - space > width + 0.01) endLine(run, true)
          set(run, char, one)
        }
      }
    }
  }

  for (const run of runs) {
    if ('drawable' in run) {
      const w = run.w * scale
      if (x > 0 && x + w > width + 0.01) endLine(run, true)
      spans.push({ run, x, y: 0, w, size: 0, text: '', blank: false })
      x += w
    } else setText(run)
    if (run.last) endLine(run, false)
  }
  const last = runs.at(-1)
  if (last && (spans.length > 0 || !last.last)) endLine(last, false)
  const end = lines.at(-1)
  return { lines, w: widest, h: end ? end.y + end.h : 0 }
}

/** Ends a line with dots so that it keeps to the width. */
export function cutLine(fonts: Fonts, line: Line, width: number, space: number, always: boolean) {
  if (!always && line.w <= width + 0.01) return
  while (line.spans.length > 0) {
    const tail = line.spans.at(-1)!
    if ('style' in tail.run && !tail.glyph) {
      const { style } = tail.run
      // The plain face sets "…" at half height, as Chinese wants it.
      const mark = CHINESE.test(tail.text) ? '…' : '...'
      const dots = fonts.width(mark, style, tail.size, space)
      const chars = [...tail.text]
      while (chars.length > 0) {
        const w = fonts.width(chars.join(''), style, tail.size, space)
        if (tail.x + w + dots - space <= width + 0.01) break
        chars.pop()
      }
      if (chars.length > 0 || line.spans.length === 1) {
        tail.text = `${chars.join('')}${mark}`
        tail.w = fonts.width(tail.text, style, tail.size, space)
        tail.blank = false
        line.w = tail.x + tail.w - space
        return
      }
    }
    line.spans.pop()
  }
}
