import { BRASS, IVORY } from './colours.ts'
import { band, polar } from './light.ts'
import { smooth } from './pixels.ts'
import { type Graphic, round } from './svg.ts'

/** Where the gauge of power ends: three quarters of the way round. */
const FULL = 0.75

const mix = (a: number[], b: number[], t: number) => a.map((v, i) => v + (b[i] - v) * t)
const GREEN = [0.2, 0.78, 0.55]
const YELLOW = [0.96, 0.82, 0.28]
const RED = [0.9, 0.2, 0.12]

/** Full ring of the power gauge: green at the top, clockwise over yellow to red where power is full. */
export const gauge = (s: number): Graphic =>
  polar(s, (r, angle) => {
    const way = Math.min(1, angle / FULL)
    const [red, green, blue] = way < 0.5 ? mix(GREEN, YELLOW, way * 2) : mix(YELLOW, RED, way * 2 - 1)
    const light = 0.82 + 0.3 * smooth(0.12, 0, Math.abs(r - 0.89))
    return [red * light, green * light, blue * light, band(s, r, 0.805, 0.955)]
  })

/** Dark ring behind the gauge, even all round, with a thin light edge at both sides. */
export const gaugeDock = (s: number): Graphic =>
  polar(s, (r, _) => {
    const edge = band(s, r, 0.765, 0.785) + band(s, r, 0.975, 0.992)
    const body = band(s, r, 0.775, 0.985) * 0.55
    const alpha = Math.min(1, body + edge * 0.55)
    const light = edge * 0.6
    return [0.08 + light * 0.75, 0.055 + light * 0.55, 0.045 + light * 0.3, alpha]
  })

/** Even ring for shot clocks that scripts tint. */
export const clockRing = (s: number, inner = 0.86): Graphic =>
  polar(s, r => [1, 1, 1, band(s, r, inner, 0.985)])

/** Scale of the fine aim: long and short lines, fading to both ends, with a mark in the middle. */
export function ruler(w: number, h: number): Graphic {
  const [top, low, c] = [h * 0.16, h * 0.84, w / 2]
  const step = 7.2
  const marks: string[] = []
  for (let i = -38; i <= 38; i++) {
    const x = c + i * step
    if (x < 4 || x > w - 4) continue
    const fade = 1 - smooth(0.45, 1, Math.abs(i * step) / c)
    const long = i % 5 === 0 ? 0.24 : 0.33
    const line = `stroke="${IVORY}" stroke-width="${i % 5 ? 1.2 : 2}" stroke-opacity="${round(fade * (i % 5 ? 0.55 : 0.95))}"`
    marks.push(`<path d="M${round(x)} ${round(h * long)}V${round(h * (1 - long))}" ${line}/>`)
  }
  return d => {
    const dark = d.lin(
      [
        [0, '#140E0B', 0],
        [0.25, '#140E0B', 0.62],
        [0.75, '#140E0B', 0.62],
        [1, '#140E0B', 0],
      ],
      'x2="1" y2="0"',
    )
    const rule = d.lin(
      [
        [0, '#E9C27A', 0],
        [0.3, '#E9C27A', 0.85],
        [0.7, '#E9C27A', 0.85],
        [1, '#E9C27A', 0],
      ],
      'x2="1" y2="0"',
    )
    const tip = (y: number, way: number) =>
      `<path d="M${c - 6} ${y}h12l-6 ${way * 9}z" fill="#F0A93A" stroke="#5E3312" stroke-width=".8"/>`
    return (
      `<rect y="${top}" width="${w}" height="${low - top}" fill="${dark}"/>` +
      `<rect y="${top - 1}" width="${w}" height="1.6" fill="${rule}"/><rect y="${low}" width="${w}" height="1.6" fill="${rule}"/>` +
      `${marks.join('')}<path d="M${c} ${top}V${low}" stroke="#F0A93A" stroke-width="2.4"/>${tip(top - 3, 1)}${tip(low + 3, -1)}`
    )
  }
}

/** The slot in which the cue is pulled: dark, pressed into a brass edge. */
export function slot(w: number, h: number, pad = 4, border = Infinity): Graphic {
  const r = Math.min((h - 2 * pad) / 2, border - pad)
  return d => {
    const dark = d.lin([
      [0, '#0A0605', 0.94],
      [0.35, '#1A110D', 0.86],
      [1, '#33241A', 0.82],
    ])
    const track = d.lin([
      [0, '#000', 0.7],
      [1, '#000', 0.15],
    ])
    return (
      `<rect x="${pad}" y="${pad}" width="${w - 2 * pad}" height="${h - 2 * pad}" rx="${r}" fill="${dark}" stroke="${d.lin(BRASS)}" stroke-width="2.4"/>` +
      `<rect x="${pad + 8}" y="${h / 2 - h * 0.24}" width="${w - 2 * pad - 16}" height="${h * 0.48}" rx="${Math.min(h * 0.24, border - pad - 8)}" fill="${track}"/>`
    )
  }
}
