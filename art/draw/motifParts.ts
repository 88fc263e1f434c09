import { fillLine, set } from '../text/words.ts'
import { emblem } from './icons.ts'
import { round } from './svg.ts'

/**
 * Parts of motifs on a grid of 100. They are height maps: white is raised,
 * grey is lower, black is cut out.
 */
export type Figure = string

/** Light on balls, from the upper left. */
export const SHADES =
  '<radialGradient id="sphere" cx=".36" cy=".3" r=".78"><stop offset="0" stop-color="#fff"/><stop offset=".3" stop-color="#fff"/>' +
  '<stop offset=".72" stop-color="#a8a8a8"/><stop offset="1" stop-color="#5c5c5c"/></radialGradient>'

/** Points around (x, y) at these angles in degrees, 0 upwards and clockwise. */
export const around = (x: number, y: number, r: number, degrees: number) => {
  const a = (degrees * Math.PI) / 180
  return [round(x + r * Math.sin(a)), round(y - r * Math.cos(a))] as const
}

const grid = (x: number, y: number, size: number) =>
  `transform="translate(${round(x - size / 2)} ${round(y - size / 2)}) scale(${round(size / 256, 4)})"`

export const sign = (name: string, x: number, y: number, size: number, tone = '#fff'): Figure =>
  `<g fill="${tone}" ${grid(x, y, size)}>${emblem(name)}</g>`

/** The same with a gap around it, where it lies on something else. */
export const over = (name: string, x: number, y: number, size: number): Figure =>
  `<g fill="#000" stroke="#000" stroke-width="26" stroke-linejoin="round" ${grid(x, y, size)}>${emblem(name)}</g>` +
  sign(name, x, y, size)

export const text = (words: string, x: number, y: number, size: number, tone = '#fff'): Figure => {
  const line = set(words, size)
  return `<g transform="translate(${round(x - line.width / 2)} ${round(y + size * 0.36)})">${fillLine(line, tone)}</g>`
}

export const textOver = (words: string, x: number, y: number, size: number): Figure => {
  const line = set(words, size)
  const at = `translate(${round(x - line.width / 2)} ${round(y + size * 0.36)})`
  return (
    `<path transform="${at}" d="${line.latin}" stroke="#000" stroke-width="${round(size * 0.22)}" stroke-linejoin="round"/>` +
    text(words, x, y, size)
  )
}

const circle = (x: number, y: number, r: number, fill: string) =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(r)}" fill="${fill}"/>`

/** A ball, plain or with its number in a disc. */
export const ball = (x: number, y: number, r: number, number?: number): Figure =>
  circle(x, y, r + 1.6, '#000') +
  circle(x, y, r, 'url(#sphere)') +
  (number === undefined
    ? ''
    : circle(x, y, r * 0.66, '#000') + text(`${number}`, x, y, number > 9 ? r * 0.88 : r * 1.1))

/** A ball that is all dark but for its edge and a light. */
export const black = (x: number, y: number, r: number): Figure =>
  circle(x, y, r, '#fff') + circle(x, y, r * 0.8, '#000') + circle(x - r * 0.28, y - r * 0.3, r * 0.2, '#fff')

/** Balls that roll in from afar, the nearest at the right. */
export const row = (count: number, first: number, last: number): Figure => {
  const sizes = Array.from({ length: count }, (_, i) => first + ((last - first) * i) / (count - 1))
  const width = sizes.reduce((sum, r) => sum + 2 * r, 0)
  let x = 50 - width / 2
  return sizes
    .map(r => {
      x += 2 * r
      return ball(x - r, 50 + last - r, r)
    })
    .join('')
}

export const wheel = (count: number, r: number, far: number): Figure =>
  Array.from({ length: count }, (_, i) => ball(...around(50, 50, far, (i * 360) / count), r)).join('')

export const rack = (rows: number, r: number, draw = ball, top = 50 - (rows - 1) * r * 0.9): Figure =>
  Array.from({ length: rows }, (_, j) =>
    Array.from({ length: j + 1 }, (_, i) => draw(50 + (i - j / 2) * r * 2.06, top + j * r * 1.8, r)).join(''),
  ).join('')

export const line = (path: string, width = 5, tone = '#fff'): Figure =>
  `<path d="${path}" fill="none" stroke="${tone}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** A line that starts as a point and ends `width` thick, round. */
export const streak = (
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  width: number,
  tone = '#fff',
): Figure => {
  const long = Math.hypot(x2 - x1, y2 - y1)
  const [dx, dy] = [((y2 - y1) / long) * (width / 2), ((x1 - x2) / long) * (width / 2)]
  const [ax, ay, bx, by] = [x2 + dx, y2 + dy, x2 - dx, y2 - dy].map(v => round(v))
  return `<path d="M${x1} ${y1}L${ax} ${ay}A${width / 2} ${width / 2} 0 0 1 ${bx} ${by}Z" fill="${tone}"/>`
}

/** The table's edge from above with a pocket in it, whose mouth is at the upper side, and sights beside it. */
export const pocket = (y: number, r = 20, x = 50): Figure => {
  const sights = [x - 36, x + 36].filter(at => at > 8 && at < 92)
  return (
    `<rect x="3" y="${y}" width="94" height="7" rx="2" fill="#888"/><rect x="3" y="${y + 8.5}" width="94" height="19" rx="3" fill="#fff"/>` +
    sights.map(at => `<path d="M${at} ${y + 14}l4 4l-4 4l-4-4Z" fill="#000"/>`).join('') +
    circle(x, y + 8, r + 4.4, '#000') +
    `<path d="M${x - r - 1} ${y + 6}a${r + 1} ${r + 1} 0 1 0 ${2 * r + 2} 0" fill="none" stroke="#fff" stroke-width="3.4" stroke-linecap="round"/>`
  )
}

/** An empty table from above. */
export const table = (y: number, h: number): Figure =>
  `<rect x="12" y="${y}" width="76" height="${h}" rx="6" fill="#fff"/><rect x="18.5" y="${y + 6.5}" width="63" height="${h - 13}" rx="2" fill="#4a4a4a"/>` +
  [18.5, 50, 81.5].flatMap(x => [y + 6.5, y + h - 6.5].map(at => circle(x, at, 4, '#000'))).join('')

/** A cue from its tip to its butt, with ferrule, joint and wrap. */
export const cue = (x1: number, y1: number, x2: number, y2: number, thick = 5): Figure => {
  const long = Math.hypot(x2 - x1, y2 - y1)
  const turn = round((Math.atan2(y2 - y1, x2 - x1) * 180) / Math.PI)
  const part = (from: number, to: number, more = 0) => {
    const half = (t: number) => round(thick * (0.18 + 0.32 * t) + more, 3)
    const [a, b] = [round(from * long - more), round(to * long + more)]
    return `M${a} ${-half(from)}L${b} ${-half(to)}V${half(to)}L${a} ${half(from)}Z`
  }
  const wrap = Array.from({ length: 13 }, (_, i) => part(0.67 + i * 0.018, 0.677 + i * 0.018)).join('')
  return (
    `<g transform="translate(${x1} ${y1}) rotate(${turn})"><path d="${part(0, 1, 1.4)}" fill="#000"/>` +
    `<path d="${part(0, 0.015)}${part(0.025, 0.6)}${part(0.612, 0.625)}${part(0.637, 0.66)}${wrap}${part(0.91, 0.975)}${part(0.985, 1)}" fill="#fff"/></g>`
  )
}

/** Two branches of leaves, open at the top. Each leaf lies so many degrees from the lowest point. */
export const laurel = (r = 41, size = 8.5, leaves = [16, 36, 55, 75, 94, 114, 133]): Figure =>
  [-1, 1]
    .flatMap(side =>
      leaves.map(from => {
        const degrees = 180 + side * from
        const [x, y] = around(50, 50, r, degrees)
        const turn = round(degrees - 90 + side * 62 + (side > 0 ? 0 : 180))
        return `<path d="M${-size} 0Q0 ${round(-size * 0.72)} ${size} 0Q0 ${round(size * 0.72)} ${-size} 0Z" fill="#fff" transform="translate(${x} ${y}) rotate(${turn})"/>`
      }),
    )
    .join('')

export const stars = (places: [x: number, y: number, size: number][]): Figure =>
  places.map(([x, y, s]) => sign('star', x, y, s)).join('')

export const gauge = (part: number): Figure => {
  const at = (share: number, r: number) => around(50, 56, r, -117 + 234 * share).join(' ')
  const way = (to: number, tone: string) =>
    `<path d="M${at(0, 38)}A38 38 0 ${to > 0.77 ? 1 : 0} 1 ${at(to, 38)}" fill="none" stroke="${tone}" stroke-width="11"/>`
  return `${way(1, '#555')}${way(part, '#fff')}${line(`M50 56L${at(part, 26)}`, 5.5)}${circle(50, 56, 7.5, '#fff')}`
}

/** A fine double ring with a sight at every 20 degrees: it makes a seal of what stands in it. */
export const seal: Figure =
  '<g fill="none" stroke="#fff"><circle cx="50" cy="50" r="49" stroke-width="1"/><circle cx="50" cy="50" r="43.4" stroke-width=".7"/></g>' +
  Array.from({ length: 18 }, (_, i) => {
    const [x, y] = around(50, 50, 46.2, i * 20)
    return `<path d="M0-1.5L1 0L0 1.5L-1 0Z" fill="#fff" transform="translate(${x} ${y}) rotate(${i * 20})"/>`
  }).join('')
