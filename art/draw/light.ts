import { noise, paint, picture, smooth } from './pixels.ts'
import { type Defs, type Graphic, round, type Stop } from './svg.ts'

/** How additive light falls off from its middle: 70 % at 0.18, 16 % at 0.5, and no edge anywhere. */
const FALL = Array.from({ length: 17 }, (_, i): Stop => {
  const r = i / 16
  return [r, '#fff', round(Math.exp(-5.55 * r ** 1.6) * (1 - r ** 4), 4)]
})

const tinted = (stops: Stop[], colour: string): Stop[] => stops.map(([o, , a]) => [o, colour, a])

/** Soft round light that fills a square of `s`. */
export const glow =
  (s: number, colour = '#fff', strength = 1): Graphic =>
  d =>
    `<circle cx="${s / 2}" cy="${s / 2}" r="${s / 2}" fill="${d.rad(tinted(FALL, colour))}" opacity="${strength}"/>`

/** Soft light as wide and high as wanted. */
export const glowOval =
  (w: number, h: number, colour = '#fff'): Graphic =>
  d =>
    `<ellipse cx="${w / 2}" cy="${h / 2}" rx="${w / 2}" ry="${h / 2}" fill="${d.rad(tinted(FALL, colour))}"/>`

/** A band between two ends with colours on the way. */
export const fade =
  (w: number, h: number, stops: Stop[], down = false): Graphic =>
  d =>
    `<rect width="${w}" height="${h}" fill="${d.lin(stops, down ? 'x2="0" y2="1"' : 'x2="1" y2="0"')}"/>`

/** White that is solid at one side and clear at the other, with soft ends to the slope. */
export const slope = (w: number, h: number, towards: 'left' | 'right' | 'up' | 'down'): Graphic => {
  const steps = Array.from({ length: 9 }, (_, i): Stop => [i / 8, '#fff', 1 - smooth(0, 1, i / 8)])
  const turned =
    towards === 'right' || towards === 'down' ? steps : steps.map(([o, c, a]): Stop => [1 - o, c, a])
  return fade(
    w,
    h,
    turned.sort((a, b) => a[0] - b[0]),
    towards === 'up' || towards === 'down',
  )
}

/** Light that depends on the distance from the middle and the angle (0 upwards, clockwise, 1 is a full turn). */
export function polar(
  s: number,
  at: (distance: number, angle: number) => readonly [r: number, g: number, b: number, a: number],
): Graphic {
  const turn = (x: number, y: number) => (Math.atan2(x, -y) / (2 * Math.PI) + 1) % 1
  const image = picture(
    paint(s * 2, s * 2, (x, y) => at(Math.hypot(x, y), turn(x, y))),
    0,
    0,
    s,
    s,
  )
  return image
}

/** A ring between two radii, its edges smoothed over one pixel of a picture `s` units wide. */
export const band = (s: number, distance: number, inner: number, outer: number) => {
  const soft = 1.1 / s
  return smooth(inner - soft, inner + soft, distance) * smooth(outer + soft, outer - soft, distance)
}

/** Beams all around the middle, each of its own width, length and strength. */
export function rays(s: number, count: number, seed: number, strength = 1): Graphic {
  const own = noise(seed, 1024)
  return polar(s, (r, angle) => {
    const i = Math.floor(angle * count)
    const aside = Math.abs(angle * count - i - 0.5) * 2
    const beam = smooth(0.45 + 0.5 * own(i, 1), 0.1, aside) * (0.35 + 0.65 * own(i, 2))
    const far = 0.6 + 0.4 * own(i, 3)
    return [1, 1, 1, beam * smooth(0.04, 0.22, r) * smooth(far, far * 0.25, r) * strength]
  })
}

/** A ring of light that throws sparks outwards. */
export function sparks(s: number, count: number): Graphic {
  const own = noise(3, count)
  // As thin as a pixel allows.
  const width = Math.max(0.022, 3 / s)
  return polar(s, (r, angle) => {
    const i = Math.floor(angle * count)
    const start = 0.5 + 0.07 * own(i, 1)
    const long = 0.08 + 0.4 * own(i, 2) ** 3
    const along = (r - start) / long
    const thin = smooth(0.9, 0.1, Math.abs(angle * count - i - 0.5) * 2)
    const spark = thin * smooth(0, 0.1, along) * smooth(1, 0.15, along) * (0.3 + 0.7 * own(i, 3))
    const ring = 0.7 * Math.exp(-(((r - 0.52) / width) ** 2)) + 0.3 * Math.exp(-Math.abs(r - 0.52) * 16)
    return [1, 1, 1, Math.min(1, spark + ring) * smooth(1, 0.92, r)]
  })
}

/** A small flare with two hair-thin rays. */
export const glint = (d: Defs, x: number, y: number, r: number) => {
  const light = d.rad(FALL)
  const ray = (turn: number) =>
    `<ellipse cx="${x}" cy="${y}" rx="${round(r * 1.7)}" ry="${round(r * 0.035)}" fill="${light}" transform="rotate(${turn} ${x} ${y})"/>`
  return `<circle cx="${x}" cy="${y}" r="${round(r * 0.6)}" fill="${light}"/>${ray(25)}${ray(115)}`
}

/** A slanted band of light in a square of `s`, clear at both sides. */
export const sweep =
  (s: number): Graphic =>
  d => {
    const light = d.lin(
      [
        [0, '#fff', 0],
        [0.4, '#FFF6DC', 0.3],
        [0.5, '#fff', 0.85],
        [0.6, '#FFF6DC', 0.3],
        [1, '#fff', 0],
      ],
      'x2="1" y2="0"',
    )
    return `<rect width="${s * 0.46}" height="${s}" fill="${light}" transform="translate(${s * 0.4} 0) skewX(-14.6)"/>`
  }
