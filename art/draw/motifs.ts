import { fillLine, set } from '../type/words.ts'
import { emblem } from './icons.ts'
import { type Ink, round, type Stop } from './svg.ts'

/**
 * Drawings for medals and decals on a grid of 100. They say how solid a place is, not which colour it has:
 * white stands, black is cut out, grey lies lower.
 */
type Motif = string

const sign = (name: string, x: number, y: number, size: number, tone = '#fff'): Motif =>
  `<g fill="${tone}" transform="translate(${round(x - size / 2)} ${round(y - size / 2)}) scale(${round(size / 256, 4)})">${emblem(name)}</g>`

/** The same with a gap around it, where it lies on something else. */
const over = (name: string, x: number, y: number, size: number): Motif =>
  `<g fill="#000" stroke="#000" stroke-width="26" stroke-linejoin="round" transform="translate(${round(x - size / 2)} ${round(y - size / 2)}) scale(${round(size / 256, 4)})">${emblem(name)}</g>${sign(name, x, y, size)}`

const text = (words: string, x: number, y: number, size: number, tone = '#fff'): Motif => {
  const line = set(words, size)
  return `<g transform="translate(${round(x - line.width / 2)} ${round(y + size * 0.36)})">${fillLine(line, tone)}</g>`
}
const textOver = (words: string, x: number, y: number, size: number): Motif => {
  const line = set(words, size)
  const at = `translate(${round(x - line.width / 2)} ${round(y + size * 0.36)})`
  return `<path transform="${at}" d="${line.latin}" stroke="#000" stroke-width="${size * 0.22}" stroke-linejoin="round"/>${text(words, x, y, size)}`
}

/** A ball: plain with a light on it, or with its number in a ring. */
const ball = (x: number, y: number, r: number, number?: number | string): Motif =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(r + 1.6)}" fill="#000"/><circle cx="${round(x)}" cy="${round(y)}" r="${round(r)}" fill="#fff"/>` +
  (number === undefined
    ? `<path d="M${round(x - r * 0.62)} ${round(y - r * 0.1)}a${round(r * 0.62)} ${round(r * 0.62)} 0 0 1 ${round(r * 0.5)} ${round(-r * 0.5)}" fill="none" stroke="#000" stroke-width="${round(r * 0.17)}" stroke-linecap="round"/>`
    : `<circle cx="${round(x)}" cy="${round(y)}" r="${round(r * 0.64)}" fill="#000"/>${text(`${number}`, x, y, `${number}`.length > 1 ? r * 0.86 : r * 1.08)}`)

/** A ball that is all dark but for its edge. */
const black = (x: number, y: number, r: number): Motif =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(r)}" fill="#fff"/><circle cx="${round(x)}" cy="${round(y)}" r="${round(r * 0.76)}" fill="#000"/><circle cx="${round(x - r * 0.28)}" cy="${round(y - r * 0.28)}" r="${round(r * 0.17)}" fill="#fff"/>`

const row = (count: number, r: number, draw = ball): Motif =>
  Array.from({ length: count }, (_, i) => draw(50 + (i - (count - 1) / 2) * r * 2.08, 50, r)).join('')

const wheel = (count: number, r: number, far: number): Motif =>
  Array.from({ length: count }, (_, i) => {
    const a = (i * 2 * Math.PI) / count - Math.PI / 2
    return ball(50 + far * Math.cos(a), 50 + far * Math.sin(a), r)
  }).join('')

const rack = (rows: number, r: number, draw = ball, top = 50 - (rows - 1) * r * 0.9): Motif =>
  Array.from({ length: rows }, (_, j) =>
    Array.from({ length: j + 1 }, (_, i) => draw(50 + (i - j / 2) * r * 2.06, top + j * r * 1.8, r)).join(''),
  ).join('')

const arc = (path: string, width = 5): Motif =>
  `<path d="${path}" fill="none" stroke="#fff" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** Lines of speed behind something that flies to the upper right. */
const speed = arc('M12 78L34 60M10 58L26 46M30 90L44 76', 4.5)

/** A pocket seen from above at the lower edge: a dark mouth in a bright rim. */
const pocket = (x: number, y: number, r: number): Motif =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="#fff"/><circle cx="${x}" cy="${y}" r="${round(r * 0.8)}" fill="#000"/>`

/** An empty table from above. */
const table = (y: number, h: number): Motif =>
  `<rect x="14" y="${y}" width="72" height="${h}" rx="6" fill="#fff"/><rect x="20" y="${y + 6}" width="60" height="${h - 12}" rx="2" fill="#333"/>` +
  [
    [20, y + 6],
    [50, y + 5],
    [80, y + 6],
    [20, y + h - 6],
    [50, y + h - 5],
    [80, y + h - 6],
  ]
    .map(([px, py]) => `<circle cx="${px}" cy="${py}" r="3.6" fill="#000"/>`)
    .join('')

const cue = (x1: number, y1: number, x2: number, y2: number): Motif =>
  `<path d="M${x1} ${y1}L${x2} ${y2}" stroke="#000" stroke-width="8" stroke-linecap="round"/><path d="M${x1} ${y1}L${x2} ${y2}" stroke="#fff" stroke-width="4.2" stroke-linecap="round"/>`

/** Two branches of leaves, open at the top. */
const laurel: Motif = [-1, 1]
  .map(side =>
    Array.from({ length: 7 }, (_, i) => {
      const a = Math.PI / 2 + side * (0.28 + i * 0.34)
      const x = 50 + 41 * Math.cos(a)
      const y = 50 + 41 * Math.sin(a)
      const turn = (a * 180) / Math.PI + side * 62
      return `<ellipse cx="${round(x)}" cy="${round(y)}" rx="8.5" ry="3.7" fill="#fff" transform="rotate(${round(turn)} ${round(x)} ${round(y)})"/>`
    }).join(''),
  )
  .join('')

const stars = (places: [x: number, y: number, size: number][]): Motif =>
  places.map(([x, y, s]) => sign('star', x, y, s)).join('')

const sky = stars([
  [16, 24, 20],
  [38, 12, 14],
  [64, 14, 18],
  [86, 26, 16],
  [12, 72, 14],
  [32, 88, 18],
  [68, 87, 16],
  [88, 72, 20],
  [50, 24, 12],
])

const burst: Motif = [
  [50, 50],
  [50, 20],
  [26, 34],
  [76, 32],
  [20, 62],
  [80, 62],
  [38, 80],
  [64, 82],
]
  .map(([x, y], i) => ball(x, y, i ? 9 : 11))
  .join('')

const gauge = (part: number): Motif => {
  const at = (share: number, r: number) => {
    const a = Math.PI * (0.85 + 1.3 * share)
    return `${round(50 + r * Math.cos(a))} ${round(56 + r * Math.sin(a))}`
  }
  const way = (from: number, to: number, tone: string) =>
    `<path d="M${at(from, 36)}A36 36 0 ${to - from > 0.77 ? 1 : 0} 1 ${at(to, 36)}" fill="none" stroke="${tone}" stroke-width="10"/>`
  return (
    way(0, 1, '#444') +
    way(0, part, '#fff') +
    `<path d="M50 56L${at(part, 26)}" stroke="#fff" stroke-width="5.5" stroke-linecap="round"/><circle cx="50" cy="56" r="7" fill="#fff"/>`
  )
}

const place = (motif: Motif, number: number): Motif => `${motif}${textOver(`${number}`, 50, 52, 40)}`

export const motifs = {
  house: cue(16, 84, 84, 16) + cue(84, 84, 16, 16) + ball(50, 50, 23),
  combo3: row(3, 14.5),
  combo5: row(5, 9.2),
  combo7: wheel(7, 11.5, 29),
  combo10: rack(4, 11.3),
  fast: speed + ball(62, 38, 23),
  wall:
    Array.from({ length: 5 }, (_, j) =>
      [0, 1]
        .map(
          i =>
            `<rect x="${(j % 2 ? 4 : -4) + i * 22}" y="${8 + j * 17}" width="20" height="15" rx="2" fill="#fff"/>`,
        )
        .join(''),
    ).join('') +
    arc('M40 30L30 18M40 70L30 84', 4) +
    ball(60, 50, 22),
  pass: ball(24, 66, 15) + ball(54, 44, 15) + arc('M70 32L88 19M88 31V19H76', 5),
  chain: ball(20, 74, 12.5) + ball(42, 56, 12.5) + ball(64, 38, 12.5) + pocket(84, 18, 15),
  bounce: `<rect x="8" y="10" width="84" height="13" rx="3" fill="#fff"/>${arc('M20 84L47 33L62 58', 5)}${ball(71, 73, 15)}`,
  twoIn: pocket(50, 70, 25) + ball(34, 34, 15) + ball(66, 34, 15),
  allIn:
    pocket(50, 74, 22) +
    ball(50, 52, 10) +
    ball(28, 42, 10) +
    ball(72, 42, 10) +
    ball(40, 22, 10) +
    ball(62, 20, 10) +
    ball(16, 64, 9) +
    ball(84, 64, 9),
  cleared: table(36, 44) + cue(14, 28, 86, 12),
  clearedSnooker: table(44, 42) + sign('crown-simple', 50, 23, 42),
  burst,
  burstFlag: burst + over('flag-pennant', 56, 42, 56),
  fifty: text('50', 50, 50, 62),
  hundred: text('100', 50, 50, 46),
  hundredLaurel: laurel + text('100', 50, 48, 30),
  flames147: sign('fire-simple', 50, 44, 112, '#777') + textOver('147', 50, 58, 42),
  eight: laurel + ball(50, 48, 23, 8),
  nine: laurel + ball(50, 48, 23, 9),
  snooker: laurel + ball(38, 48, 15) + black(63, 48, 15),
  straight: pocket(50, 72, 21) + ball(50, 26, 16) + arc('M50 50V60M44 55L50 61L56 55', 4),
  lip: pocket(50, 62, 32) + ball(50, 32, 19),
  shortcut: ball(32, 68, 20, 9) + arc('M44 36C52 16 74 18 80 44M68 38L81 47L88 33', 6),
  order:
    `<path d="M6 90V70H35V54H64V38H94V90Z" fill="#777"/>` +
    ball(21, 55, 13.5, 1) +
    ball(50, 39, 13.5, 2) +
    ball(79, 23, 13.5, 3),
  spiral:
    arc('M50 50C50 38 66 38 66 52C66 72 32 72 32 48C32 18 78 18 82 50', 4) +
    ball(50, 50, 12, 1) +
    ball(34, 70, 13, 2) +
    ball(80, 58, 14, 3),
  blacks3: rack(2, 18, black, 32),
  blacks8: [0, 1, 2]
    .map(j =>
      [0, 1, 2]
        .filter(i => j !== 1 || i < 2)
        .map(i => black(50 + (i - (j === 1 ? 0.5 : 1)) * 27, 22 + j * 28, 13))
        .join(''),
    )
    .join(''),
  blacks15: rack(5, 9.4, black),
  speedLow: gauge(0.25),
  speedMiddle: gauge(0.55),
  speedFull: gauge(0.95),
  comet: `<path d="M8 92L44 22L78 56Z" fill="#777"/>${ball(62, 38, 24)}`,
  watch: sign('timer', 50, 50, 100),
  wings:
    arc('M30 44C20 30 8 30 2 34C6 44 14 50 30 52M70 44C80 30 92 30 98 34C94 44 86 50 70 52', 5) +
    over('timer', 50, 52, 70),
  glass: sign('hourglass-medium', 50, 50, 94),
  glassBolt: sign('hourglass-medium', 38, 50, 82) + over('lightning', 74, 50, 50),
  power5: ball(50, 50, 36, 5),
  power10: ball(50, 50, 36, 10),
  power20: ball(50, 50, 36, 20),
  halo: `<g fill="#fff">${Array.from({ length: 16 }, (_, i) => `<rect x="48.4" y="3" width="3.2" height="13" rx="1.6" transform="rotate(${i * 22.5} 50 50)"/>`).join('')}</g>${ball(50, 50, 27)}`,
  sunTable: table(50, 40) + sign('sun', 50, 26, 46),
  weekTable: table(50, 40) + sign('calendar-dots', 50, 25, 42),
  moonTable: table(50, 40) + sign('moon-stars', 50, 26, 44),
  coins: sign('coins', 50, 50, 94),
  record: sign('trend-up', 46, 58, 84) + over('star', 28, 26, 34),
  stars3: stars([
    [50, 32, 52],
    [24, 66, 46],
    [76, 66, 46],
  ]),
  cluster: stars([
    [50, 50, 44],
    [22, 38, 28],
    [78, 38, 28],
    [34, 80, 26],
    [66, 80, 26],
    [50, 16, 24],
  ]),
  night: sky + sign('moon', 50, 54, 50),
  stars50: sky + textOver('50', 50, 52, 46),
  stars150: sky + textOver('150', 50, 52, 36),
  stars300: sky + textOver('300', 50, 52, 36),
  cup3: sign('trophy', 50, 52, 96) + text('3', 50, 42, 32, '#000'),
  cup5: sign('trophy', 50, 52, 96) + text('5', 50, 42, 32, '#000'),
  cup10: sign('trophy', 50, 52, 96) + text('10', 50, 42, 26, '#000'),
  cups3: sign('trophy', 22, 60, 44) + sign('trophy', 78, 60, 44) + over('trophy', 50, 44, 58),
  cups5:
    sign('trophy', 14, 68, 34) +
    sign('trophy', 86, 68, 34) +
    sign('trophy', 31, 46, 38) +
    sign('trophy', 69, 46, 38) +
    over('trophy', 50, 60, 48),
  cups10: sign('crown-simple', 50, 30, 86) + text('10', 50, 78, 42),
  pin: sign('map-pin', 50, 50, 96),
  bell: sign('bell-ringing', 50, 50, 94),
  friends: sign('users', 50, 50, 100),
  today: sign('calendar-check', 50, 50, 94),
  hands8: sign('handshake', 50, 66, 82) + ball(50, 24, 17, 8),
  hands9: sign('handshake', 50, 66, 82) + ball(50, 24, 17, 9),
  handsRed: sign('handshake', 50, 66, 82) + ball(50, 24, 17),
  day1: place(sign('sun', 50, 50, 110, '#999'), 1),
  day2: place(sign('sun', 50, 50, 110, '#999'), 2),
  day3: place(sign('sun', 50, 50, 110, '#999'), 3),
  week1: place(sign('calendar-blank', 50, 48, 96, '#999'), 1),
  week2: place(sign('calendar-blank', 50, 48, 96, '#999'), 2),
  week3: place(sign('calendar-blank', 50, 48, 96, '#999'), 3),
  month1: place(sign('moon', 50, 50, 106, '#999'), 1),
  month2: place(sign('moon', 50, 50, 106, '#999'), 2),
  month3: place(sign('moon', 50, 50, 106, '#999'), 3),
  phoneStar: sign('device-mobile', 50, 50, 100, '#888') + over('star', 50, 48, 44),
} satisfies Record<string, Motif>

export type MotifName = keyof typeof motifs

/** The motif in one colour, round (x, y). */
export const flat = (name: MotifName, x: number, y: number, size: number, colour = '#fff'): Ink => {
  const at = `translate(${round(x - size / 2)} ${round(y - size / 2)}) scale(${round(size / 100, 4)})`
  return d =>
    `<rect x="${x - size}" y="${y - size}" width="${2 * size}" height="${2 * size}" fill="${colour}" ${d.mask(`<g transform="${at}">${motifs[name]}</g>`)}/>`
}

/** The motif struck in metal. */
export const coined = (
  name: MotifName,
  x: number,
  y: number,
  size: number,
  metal: Stop[],
  dark = '#2A160A',
): Ink => {
  return d => {
    const gleam = d.lin(
      metal,
      `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${y - size * 0.46}" y2="${y + size * 0.46}"`,
    )
    return (
      `<g opacity=".7" ${d.blur(size * 0.03)}>${flat(name, x, y + size * 0.04, size, '#000')(d)}</g>` +
      flat(name, x, y + size * 0.022, size, dark)(d) +
      flat(name, x, y, size, gleam)(d)
    )
  }
}
