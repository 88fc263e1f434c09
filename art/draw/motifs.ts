/*
 * Draws small pictures for medals and decals as SVG text and gives them one of two finishes. The
 * figures are plain markup on a field of 100 by 100 units with its middle at 50 50, built once
 * when the module loads. `stamped` and `coined` look a figure up by name and put it in a mask over
 * a coloured square, so its colours work as brightness: white lets the square through, black cuts
 * it away and grey does so in part. Later parts of a figure lie over earlier ones, so the order in
 * each sum matters.
 */
import {
  around,
  ball,
  black,
  cue,
  type Figure,
  gauge,
  laurel,
  line,
  over,
  pocket,
  rack,
  row,
  SHADES,
  seal,
  sign,
  stars,
  streak,
  table,
  text,
  textOver,
  wheel,
} from './motifParts.ts'
import { type Graphic, round, type Stop } from './svg.ts'

/**
 * Spread round the rim so that the middle stays free for the moon or the number that `night`,
 * `stars50`, `stars150` and `stars300` add on top.
 */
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

/** A rack flies apart: balls all round, each with its track. */
const burst = [0, 1, 2, 3, 4, 5, 6]
  .map(i => {
    // Seven equal steps of about 51.4 degrees: i = 6 ends at 308.6, so no ball falls twice on the
    // same ray.
    const degrees = (i * 360) / 7
    const from = around(50, 50, 9, degrees)
    const to = around(50, 50, 26, degrees)
    // The track runs from radius 9 to 26 and the ball sits at 37 on the same ray, which leaves the
    // middle free for the star or flag added later.
    return streak(...from, ...to, 5, '#999') + ball(...around(50, 50, 37, degrees), 11)
  })
  .join('')

/** A wall with a hole that a ball has just made. */
const wall = (() => {
  const bricks = Array.from({ length: 6 }, (_, j) =>
    Array.from({ length: 5 }, (_, i) => {
      // Bricks are 22 wide with a gap of 2, and odd rows shift by 12 to break the joints. The wall
      // is cut at 3 and 97: in an even row i = 1 gives 3 to 25, in an odd row i = 0 gives 3 to 13
      // and i = 4 gives 87 to 97.
      const x = Math.max(3, i * 24 - (j % 2 ? 9 : 21))
      const end = Math.min(97, i * 24 + (j % 2 ? 13 : 1))
      // In even rows i = 0 starts at 3 but ends at 1, so without this test the rect would get a
      // width of -2.
      return end > x + 2
        ? `<rect x="${x}" y="${4 + j * 15.6}" width="${end - x}" height="13.6" rx="1.5" fill="#a0a0a0"/>`
        : ''
    }).join(''),
  ).join('')
  // Eighteen corners, one per 20 degrees: odd ones at radius 30, even ones at 40 or 43 in turn,
  // because i % 4 is then 0 or 2. That makes the jagged edge.
  const hole = Array.from({ length: 18 }, (_, i) => around(50, 50, i % 2 ? 30 : 40 + (i % 4) * 1.5, i * 20))
  // The black hole has to follow the bricks to cut them, and the ball comes last because it lies
  // inside the hole.
  return `${bricks}<polygon points="${hole.join(' ')}" fill="#000"/>${ball(50, 50, 25)}`
})()

/**
 * Drawn once for the right half, with x counted from the middle line; a `side` of -1 mirrors it,
 * so x = 47 lands on 97 or on 3.
 */
const wing = (side: number): Figure =>
  `<g transform="translate(50 0) scale(${side} 1)">${line('M22 45C32 43 42 36 47 23', 7)}${line('M23 55C32 54 40 49 44 41', 6)}${line('M23 64C30 64 35 61 38 56', 5)}</g>`

/**
 * Callers pass a grey ground, which is only partly bright in the mask, and the number follows so
 * that it lies on top.
 */
const place = (ground: Figure, number: number): Figure => `${ground}${textOver(`${number}`, 50, 52, 40)}`

/** Drawings for medals and decals. */
const motifs = {
  house:
    laurel(41, 7.8, [13, 30, 62, 78, 94, 110]) +
    stars([
      [50, 11, 15],
      [36, 15, 10],
      [64, 15, 10],
    ]) +
    cue(10, 10, 90, 90, 5.6) +
    cue(90, 10, 10, 90, 5.6) +
    ball(50, 50, 21) +
    sign('crown-simple', 50, 51, 27, '#000'),
  combo3: row(3, 12.5, 19),
  combo5: row(5, 7, 12.6),
  combo7: wheel(7, 12, 31),
  combo10: rack(4, 11.8),
  fast: streak(4, 70, 40, 42, 6) + streak(6, 92, 52, 56, 7.5) + streak(30, 96, 60, 68, 6) + ball(66, 34, 25),
  wall,
  pass: ball(22, 70, 17) + ball(53, 46, 17) + line('M70 32L90 17M91 31V16H76', 5.5),
  chain: pocket(64, 17, 70) + ball(17, 20, 11) + ball(38, 34, 12) + ball(60, 50, 13),
  bounce: `<rect x="6" y="8" width="88" height="15" rx="3" fill="#fff"/>${line('M16 86L46 32L60 56', 5.5)}${ball(71, 73, 18)}`,
  twoIn: pocket(62) + ball(30, 30, 16) + ball(70, 30, 16) + line('M40 48L44 55M60 48L56 55', 4.5),
  allIn:
    pocket(66) +
    [
      [50, 58, 10.5],
      [27, 46, 10],
      [73, 46, 10],
      [50, 33, 10],
      [12, 24, 9],
      [88, 24, 9],
      [33, 14, 9],
      [67, 14, 9],
    ]
      .map(([x, y, r]) => ball(x, y, r))
      .join(''),
  cleared: table(22, 56) + cue(12, 86, 92, 14, 6.5),
  clearedSnooker: table(44, 46) + sign('crown-simple', 50, 22, 46),
  burst: burst + sign('star-four', 50, 50, 26),
  burstFlag: burst + over('flag-pennant', 55, 46, 62),
  fifty: text('50', 50, 50, 62),
  hundred: text('100', 50, 50, 46),
  hundredLaurel: laurel() + text('100', 50, 48, 30),
  flames147: sign('fire', 50, 42, 112, '#8a8a8a') + textOver('147', 50, 60, 42),
  eight: laurel() + ball(50, 48, 23, 8),
  nine: laurel() + ball(50, 48, 23, 9),
  snooker: laurel() + ball(38, 48, 15) + black(63, 48, 15),
  straight: pocket(64) + ball(50, 20, 17) + line('M50 44V58M41 51L50 60L59 51', 5),
  lip: pocket(58, 24) + ball(50, 40, 22),
  shortcut: ball(32, 68, 22, 9) + line('M44 34C52 14 76 16 82 44M69 37L83 46L91 32', 6),
  order:
    '<path d="M4 92V70H35V54H65V38H96V92Z" fill="#8a8a8a"/>' +
    ball(20, 54, 15, 1) +
    ball(50, 38, 15, 2) +
    ball(80, 22, 15, 3),
  spiral: [1, 2, 3]
    .map(n => {
      // Each arrow covers 50 degrees of the ring between two balls. For n = 1 the ball sits at 0,
      // the arc runs from 32 to 82 and the next ball follows at 120.
      const [from, to] = [n * 120 - 88, n * 120 - 38].map(a => around(50, 50, 31, a))
      // The barbs leave the arrow's end backwards along the ring, 38 degrees to either side of the
      // reversed tangent, which is the end angle less 90.
      const barb = [-1, 1].map(side => around(to[0], to[1], 9, n * 120 - 38 - 90 + side * 38))
      return (
        line(`M${from}A31 31 0 0 1 ${to}M${barb[0]}L${to}L${barb[1]}`, 4.4) +
        ball(...around(50, 50, 31, n * 120 - 120), 17, n)
      )
    })
    .join(''),
  blacks3: rack(2, 20, black, 31),
  blacks8: [0, 1, 2]
    .map(j =>
      [0, 1, 2]
        .filter(i => j !== 1 || i < 2)
        .map(i => black(50 + (i - (j === 1 ? 0.5 : 1)) * 30, 24 + j * 26, 14))
        .join(''),
    )
    .join(''),
  blacks15: rack(5, 9.8, black),
  speedLow: gauge(0.25),
  speedMiddle: gauge(0.55),
  speedFull: gauge(0.95),
  comet:
    '<path d="M4 96C20 74 22 50 40 26L76 62C54 80 28 78 4 96Z" fill="#777"/><path d="M18 82C32 66 34 52 46 38L66 58C50 68 36 68 18 82Z" fill="#c4c4c4"/>' +
    ball(64, 36, 27),
  watch: sign('timer', 50, 50, 104),
  wings: wing(-1) + wing(1) + over('timer', 50, 50, 70),
  glass: sign('hourglass-medium', 50, 50, 98),
  glassBolt: sign('hourglass-medium', 36, 50, 86) + over('lightning', 74, 50, 54),
  power5: ball(50, 50, 38, 5),
  power10: ball(50, 50, 38, 10),
  power20: ball(50, 50, 38, 20),
  halo:
    line('M50 12A38 38 0 1 1 49.9 12', 2.6) +
    Array.from({ length: 24 }, (_, i) =>
      streak(...around(50, 50, i % 2 ? 45 : 50, i * 15), ...around(50, 50, 40, i * 15), 2.6),
    ).join('') +
    ball(50, 50, 29),
  sunTable: table(52, 42) + sign('sun', 50, 25, 50),
  weekTable: table(52, 42) + sign('calendar-dots', 50, 25, 44),
  moonTable: table(52, 42) + sign('moon-stars', 50, 25, 46),
  coins: sign('coins', 50, 50, 98),
  record: sign('trend-up', 46, 58, 88) + over('star', 28, 26, 36),
  stars3: stars([
    [50, 30, 56],
    [24, 68, 50],
    [76, 68, 50],
  ]),
  cluster: stars([
    [50, 50, 46],
    [21, 38, 30],
    [79, 38, 30],
    [33, 81, 28],
    [67, 81, 28],
    [50, 15, 26],
  ]),
  night: sky + sign('moon', 50, 54, 52),
  stars50: sky + textOver('50', 50, 52, 46),
  stars150: sky + textOver('150', 50, 52, 36),
  stars300: sky + textOver('300', 50, 52, 36),
  cup3: sign('trophy', 50, 52, 100) + text('3', 50, 42, 34, '#000'),
  cup5: sign('trophy', 50, 52, 100) + text('5', 50, 42, 34, '#000'),
  cup10: sign('trophy', 50, 52, 100) + text('10', 50, 42, 28, '#000'),
  cups3: sign('trophy', 22, 60, 44) + sign('trophy', 78, 60, 44) + over('trophy', 50, 44, 58),
  cups5:
    sign('trophy', 14, 68, 34) +
    sign('trophy', 86, 68, 34) +
    sign('trophy', 31, 46, 38) +
    sign('trophy', 69, 46, 38) +
    over('trophy', 50, 60, 48),
  cups10: sign('crown-simple', 50, 30, 86) + text('10', 50, 78, 42),
  pin: sign('map-pin', 50, 50, 98),
  bell: sign('bell-ringing', 50, 50, 98),
  friends: sign('users', 50, 50, 104),
  today: sign('calendar-check', 50, 50, 96),
  hands8: sign('handshake', 50, 66, 84) + ball(50, 24, 19, 8),
  hands9: sign('handshake', 50, 66, 84) + ball(50, 24, 19, 9),
  handsRed: sign('handshake', 50, 66, 84) + ball(50, 24, 19),
  day1: place(sign('sun', 50, 50, 112, '#8a8a8a'), 1),
  day2: place(sign('sun', 50, 50, 112, '#8a8a8a'), 2),
  day3: place(sign('sun', 50, 50, 112, '#8a8a8a'), 3),
  week1: place(sign('calendar-blank', 50, 46, 100, '#8a8a8a'), 1),
  week2: place(sign('calendar-blank', 50, 46, 100, '#8a8a8a'), 2),
  week3: place(sign('calendar-blank', 50, 46, 100, '#8a8a8a'), 3),
  month1: place(sign('moon', 50, 50, 108, '#8a8a8a'), 1),
  month2: place(sign('moon', 50, 50, 108, '#8a8a8a'), 2),
  month3: place(sign('moon', 50, 50, 108, '#8a8a8a'), 3),
  phoneStar: sign('device-mobile', 50, 50, 100, '#8a8a8a') + over('star', 50, 48, 44),
} satisfies Record<string, Figure>

/**
 * Taken from the object's keys, so a new entry in `motifs` is a valid name at once; `satisfies`
 * checks the values without widening the keys to plain strings.
 */
export type MotifName = keyof typeof motifs

/**
 * Moves the field's middle onto (x, y): with x = 60 and size = 40 the shift is 40 and the scale
 * 0.4, so 50 lands on 40 + 20 = 60. The scale keeps four digits because its error grows with the
 * coordinates it multiplies. `more` sits on the group, so a filter given there works on the
 * finished figure.
 */
const shown = (figure: Figure, x: number, y: number, size: number, more = '') =>
  `${SHADES}<g transform="translate(${round(x - size / 2)} ${round(y - size / 2)}) scale(${round(size / 100, 4)})" ${more}>${figure}</g>`

/**
 * `size` is half the side here, so the square is twice as wide as the figure's field and still
 * covers it when `coined` moves the mask down.
 */
const ground = (x: number, y: number, size: number, colour: string, more: string) =>
  `<rect x="${x - size}" y="${y - size}" width="${2 * size}" height="${2 * size}" fill="${colour}" ${more}/>`

/** The motif as a seal in white, around (x, y). */
export const stamped =
  (name: MotifName, x: number, y: number, size: number): Graphic =>
  d =>
    ground(
      x,
      y,
      size,
      '#fff',
      d.mask(shown(seal, x, y, size) + shown(motifs[name], x, y, size * (name === 'house' ? 0.74 : 0.62))),
    )

/** The motif struck in metal: what lies lower is darker, upper edges catch the light. */
export const coined =
  (name: MotifName, x: number, y: number, size: number, metal: Stop[], dark = '#2A160A'): Graphic =>
  d => {
    // In page units, because a ramp fitted to the filled square would spread over twice the
    // figure's height. At y = 50 and size = 100 it runs from 8 to 130, so the field's lower edge
    // at 100 gets about three quarters of the ramp.
    const at = `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${round(y - size * 0.42)}" y2="${round(y + size * 0.8)}"`
    // Multiplies each channel by five and clips it, so a grey such as `#777` (119) becomes white
    // while black stays black. The outlines need that to cover grey parts at full strength.
    const whole = d.filter(
      '<feComponentTransfer color-interpolation-filters="sRGB"><feFuncR type="linear" slope="5"/><feFuncG type="linear" slope="5"/><feFuncB type="linear" slope="5"/></feComponentTransfer>',
    )
    // Fills the whitened figure with one colour, moved down by a share of `size`. `more` belongs
    // on the outer group: on the masked square itself SVG would run the filter before the mask,
    // and the shadow would keep a hard edge.
    const outline = (colour: string, down = 0, more = '') =>
      `<g ${more}>${ground(x, y, size, colour, d.mask(shown(motifs[name], x, y + size * down, size, whole)))}</g>`
    // Keeps what a copy moved down does not cover, which is a thin strip along upper edges: 1.4
    // units at size 100.
    const edge = d.filter(
      `<feOffset dy="${round(size * 0.014)}" result="low"/><feComposite in="SourceGraphic" in2="low" operator="out"/>`,
    )
    const deep = d.lin(metal, at)
    // Painted from back to front: blurred shadow, dark lower edge, full metal and a dark veil over
    // it. The next layer repeats the metal through the mask with its greys intact, so darker parts
    // let more of the veil show and look lower. The light strip has to come last.
    return (
      outline('#000', 0.04, `opacity=".7" ${d.blur(size * 0.03)}`) +
      outline(dark, 0.022) +
      outline(deep) +
      outline(dark, 0, 'opacity=".52"') +
      ground(x, y, size, deep, d.mask(shown(motifs[name], x, y, size))) +
      outline('#fff', 0, `opacity=".6" ${edge}`)
    )
  }
