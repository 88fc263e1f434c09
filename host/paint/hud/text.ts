import type { Color, DrawablePicture, GlyphLine } from '../../hud/types.ts'
import { softwareContext } from '../canvas2d.ts'

export type TextPicture = Extract<DrawablePicture, { kind: 'text' }>

/** Rasterized text and its position in the drawable's rectangle, in page units. */
export interface TextBitmap {
  canvas: HTMLCanvasElement
  x: number
  y: number
  w: number
  h: number
  /** Pixels per page unit. */
  scale: number
  /** True while a font is still loading. */
  incomplete: boolean
}

/** Baseline, from the top of the line, in em: Chinese characters fill the line, capitals are centred. */
export const BASELINE = 0.88
const CHINESE = /[\u2e80-\u9fff\uf900-\ufaff\uff00-\uffef]+|[^\u2e80-\u9fff\uf900-\ufaff\uff00-\uffef]+/g
const IVORY = '247, 240, 223'
/** Largest side of a text bitmap, pixels. */
const MAX_SIZE = 4096

type FontStyle = Pick<GlyphLine, 'font' | 'bold' | 'size'>
const weight = (line: FontStyle) => (line.font.startsWith('round') ? 800 : line.bold ? 700 : 500)
export const fontOf = (line: FontStyle, scale: number) =>
  `${weight(line)} ${line.size * scale}px "${line.font}", sans-serif`

const part = (n: number) => Math.round(Math.min(1, Math.max(0, n)) * 255)
const css = (c: Color, alpha = 1) =>
  `rgba(${part(c[0])}, ${part(c[1])}, ${part(c[2])}, ${(c[3] ?? 1) * alpha})`
const isWhite = (c: Color) => c[0] >= 1 && c[1] >= 1 && c[2] >= 1
/** CSS colour of text; pure white becomes ivory. */
export const textColor = (c: Color) => (isWhite(c) ? `rgba(${IVORY}, ${Math.min(1, c[3] ?? 1)})` : css(c))
/** Gradient stops for titles. */
const BRASS = [
  [0, '#fff0c8'],
  [0.28, '#e9c27a'],
  [0.55, '#a9722f'],
  [0.78, '#d8a85a'],
  [1, '#7a4b1c'],
] as const
/** Gradient stops for scores. */
const GOLD = [
  [0.1, '#fffdf0'],
  [0.4, '#ffe08a'],
  [0.72, '#f0a93a'],
  [1, '#b8651a'],
] as const
/** White text takes the metal that its shader names. */
function fillOf(g: CanvasRenderingContext2D, { shader }: TextPicture, color: Color, size: number) {
  const stops = shader === 'FontBrass' ? BRASS : shader === 'FontGold' ? GOLD : null
  if (!stops || !isWhite(color)) return textColor(color)
  const gradient = g.createLinearGradient(0, -0.82 * size, 0, 0.12 * size)
  for (const [at, colour] of stops) gradient.addColorStop(at, colour)
  return gradient
}
const isLight = (c: Color) => c[0] * 0.3 + c[1] * 0.6 + c[2] * 0.1 > 0.45

/** Whether a text has characters that GB 2312, the list of simplified Chinese, lacks. */
function isTraditional(text: string): boolean {
  const [rows, columns] = [72, 94]
  const bytes = new Uint8Array(2 * rows * columns)
  for (let i = 0; i < rows * columns; i++) {
    bytes[2 * i] = 0xb0 + i / columns
    bytes[2 * i + 1] = 0xa1 + (i % columns)
  }
  const simplified = new TextDecoder('gbk').decode(bytes)
  return [...text].some(char => char >= '\u4e00' && char <= '\u9fff' && !simplified.includes(char))
}

/**
 * Stroke width that fakes a rounded Chinese font: a bold face is outlined in its own colour. Small sizes get less,
 * or their counters fill up; traditional characters, which names have in every language, are too dense for any.
 */
const outlineWidth = ({ font, size, text }: GlyphLine) => {
  if (font.endsWith('-tw')) return 0
  return size < 40 ? size * 0.01 : isTraditional(text) ? 0 : size * 0.025
}

function drawLine(g: CanvasRenderingContext2D, line: GlyphLine, picture: TextPicture, scale: number): void {
  const size = line.size * scale
  g.font = fontOf(line, scale)
  g.letterSpacing = `${line.space * scale}px`
  const measured = g.measureText(line.text).width
  const x = line.x * scale
  const y = (line.y + line.size * BASELINE) * scale
  g.save()
  g.translate(x, y)
  // A fallback font may be wider than the measured one.
  if (measured > line.w * scale * 1.01 && line.w > 0) g.scale((line.w * scale) / measured, 1)

  const round = line.font.startsWith('round')
  const pieces = (round ? line.text.match(CHINESE) : null) ?? [line.text]
  const isChinese = (text: string) => round && text.charCodeAt(0) >= 0x2e80
  const outline = pieces.some(isChinese) ? outlineWidth(line) * scale : 0
  const each = (put: (text: string, at: number, outlined: boolean) => void) => {
    let at = 0
    for (const text of pieces) {
      put(text, at, isChinese(text))
      at += pieces.length > 1 ? g.measureText(text).width : 0
    }
  }
  const fill = (colour: string | CanvasGradient, more = 0) => {
    g.fillStyle = g.strokeStyle = colour
    each((text, at, outlined) => {
      const width = (outlined ? outline : 0) + more * 2
      if (width > 0) {
        g.lineWidth = width
        g.strokeText(text, at, 0)
      }
      g.fillText(text, at, 0)
    })
  }

  if (picture.outline) fill(css(picture.outline), size * 0.07)
  if (picture.shadow > 0) {
    g.save()
    g.translate(picture.shadow * scale, picture.shadow * scale)
    g.filter = `blur(${scale}px)`
    fill(css(picture.shadowColor))
    g.restore()
  } else if (isLight(line.color)) {
    g.save()
    g.shadowColor = `rgba(0, 0, 0, ${0.75 * Math.min(1, line.color[3] ?? 1)})`
    g.shadowBlur = size * 0.07
    g.shadowOffsetY = size * 0.05
    fill(textColor(line.color))
    g.restore()
  }
  fill(fillOf(g, picture, line.color, size))
  if (line.underline) g.fillRect(0, size * 0.09, Math.min(measured, line.w * scale), Math.max(1, size * 0.06))
  g.restore()
}

/** Starts loading the font when it is missing. */
function isFontLoaded(line: GlyphLine): boolean {
  const font = fontOf(line, 1)
  if (document.fonts.check(font, line.text)) return true
  document.fonts.load(font, line.text).catch(() => [])
  return false
}

/** Draws a text on a canvas, at `wanted` pixels per page unit at most. Null for an empty text. */
export function rasterizeText(picture: TextPicture, wanted: number): TextBitmap | null {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const line of picture.lines) {
    const margin = line.size * 0.22 + picture.shadow * 2
    left = Math.min(left, line.x - margin)
    top = Math.min(top, line.y - margin)
    right = Math.max(right, line.x + line.w + margin)
    bottom = Math.max(bottom, line.y + line.size + margin)
  }
  if (!(right > left)) return null
  const scale = Math.min(wanted, MAX_SIZE / (right - left), MAX_SIZE / (bottom - top))
  // Snaps to whole pixels, so that glyphs stay sharp.
  left = Math.floor(left * scale) / scale
  top = Math.floor(top * scale) / scale
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.ceil((right - left) * scale))
  canvas.height = Math.max(1, Math.ceil((bottom - top) * scale))
  const g = softwareContext(canvas)
  g.translate(-left * scale, -top * scale)
  g.fontKerning = 'none'
  g.lineJoin = 'round'
  let incomplete = false
  for (const line of picture.lines) {
    if (!line.text) continue
    if (!isFontLoaded(line)) incomplete = true
    drawLine(g, line, picture, scale)
  }
  return { canvas, x: left, y: top, w: canvas.width / scale, h: canvas.height / scale, scale, incomplete }
}
