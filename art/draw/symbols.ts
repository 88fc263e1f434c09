/*
 * Draws the game's small symbols as vector graphics, from currencies and stars to the cue and its
 * ball. The functions derive their measures from a size and return a graphic that writes the SVG
 * once it gets a `Defs`. Calls such as `d.lin` and `d.blur` store a definition there and hand back
 * a reference, so markup and definitions have to end up in the same picture. Shapes are painted
 * from back to front, often shadow, body, then light, and swapped layers would hide one another.
 */
import { disc } from './buttons.ts'
import { BRASS, GOLD } from './colours.ts'
import { emblem, struck } from './icons.ts'
import { type Graphic, group, plain, round, type Stop } from './svg.ts'

/**
 * The ramp brightens again at 0.82 after its dark stop at 0.6, which gives a second gleam low on
 * the metal; `NOTE_METAL` follows the same pattern.
 */
const RUBY_METAL: Stop[] = [
  [0, '#FFB59C'],
  [0.3, '#EE5A42'],
  [0.6, '#A81A18'],
  [0.82, '#D8402E'],
  [1, '#6E0C10'],
]
const NOTE_METAL: Stop[] = [
  [0, '#E2F7C4'],
  [0.3, '#93C96A'],
  [0.6, '#3F7F3A'],
  [0.82, '#6FAF55'],
  [1, '#234F26'],
]

type Point = readonly [x: number, y: number]
const ring = (points: Point[]) => points.map(([x, y]) => `${round(x)} ${round(y)}`).join(' ')

/** A brilliant seen from the side, around (x, y), `s` wide. */
function gem(x: number, y: number, s: number): Graphic {
  // Turns positions from -1 to 1 into page units: with x = 50 and s = 84 the right corner at 0.92
  // lands on 88.64.
  const p = (px: number, py: number): Point => [x + (px * s) / 2, y + (py * s) / 2]
  const facets: [string, Point[]][] = [
    ['#B9FBF3', [p(-0.5, -0.72), p(0.5, -0.72), p(0.28, -0.28), p(-0.28, -0.28)]],
    ['#5FE0DA', [p(-0.5, -0.72), p(-0.28, -0.28), p(-0.92, -0.2)]],
    ['#3CC3C4', [p(0.5, -0.72), p(0.28, -0.28), p(0.92, -0.2)]],
    ['#2AA9B0', [p(-0.92, -0.2), p(-0.28, -0.28), p(0, 0.82)]],
    ['#7DEBE4', [p(-0.28, -0.28), p(0.28, -0.28), p(0, 0.82)]],
    ['#12747F', [p(0.92, -0.2), p(0.28, -0.28), p(0, 0.82)]],
  ]
  const edge = ring([p(-0.5, -0.72), p(0.5, -0.72), p(0.92, -0.2), p(0, 0.82), p(-0.92, -0.2)])
  // The last polygon swaps the width by matching the number before the final quote, so
  // `stroke-width` has to stay the last attribute here.
  const line = `stroke-linejoin="round" stroke-width="${round(s * 0.05)}"`
  return d =>
    `<polygon points="${edge}" transform="translate(0 ${round(s * 0.035)})" opacity=".6" ${d.blur(s * 0.03)}/>` +
    `<polygon points="${edge}" fill="#0C5A63" stroke="#0C5A63" ${line}/>` +
    facets
      .map(([c, f]) => `<polygon points="${ring(f)}" fill="${c}" stroke="${c}" stroke-width=".3"/>`)
      .join('') +
    `<polygon points="${edge}" fill="none" stroke="#E8FFFC" stroke-opacity=".55" ${line.replace(/[\d.]+"$/, `${round(s * 0.022)}"`)}/>`
}

function pearl(x: number, y: number, s: number): Graphic {
  const r = s * 0.38
  return d => {
    // The glow is centred up and left. The far rim at the lower right lies at about 95% of the
    // gradient's radius, past the dark stop at 0.84, so it brightens again like reflected light.
    const body = d.rad(
      [
        [0, '#FFFFFF'],
        [0.35, '#F6E9F2'],
        [0.62, '#CDB6D6'],
        [0.84, '#8E86B4'],
        [1, '#C9B7D8'],
      ],
      'cx=".36" cy=".3" r=".78"',
    )
    return (
      `<circle cx="${x}" cy="${y + s * 0.04}" r="${r}" opacity=".6" ${d.blur(s * 0.03)}/>` +
      `<circle cx="${x}" cy="${y}" r="${r}" fill="${body}"/>` +
      `<ellipse cx="${x - r * 0.36}" cy="${y - r * 0.46}" rx="${r * 0.26}" ry="${r * 0.17}" fill="#fff" ` +
      `transform="rotate(-32 ${x - r * 0.36} ${y - r * 0.46})"/>`
    )
  }
}

/** A gold coin with a star. */
export function coin(x: number, y: number, s: number): Graphic {
  // The inner face has radius 0.75 r but sits 0.05 r lower than the recess of 0.78 r. A dark
  // crescent of 0.08 r stays open at the top and none at the bottom, which makes the face look
  // sunk.
  const r = s * 0.42
  return d =>
    `<circle cx="${x}" cy="${y + s * 0.035}" r="${r}" opacity=".6" ${d.blur(s * 0.025)}/>` +
    `<circle cx="${x}" cy="${y}" r="${r}" fill="${d.lin(GOLD)}"/>` +
    `<circle cx="${x}" cy="${y}" r="${r * 0.78}" fill="#B8701C"/>` +
    `<circle cx="${x}" cy="${y + r * 0.05}" r="${r * 0.75}" fill="${d.lin([
      [0, '#E9A93C'],
      [1, '#FFDF8C'],
    ])}"/>` +
    struck(emblem('star'), x, y, r * 1.25, GOLD, '#8A4A10')(d)
}

type Currency = 'chip' | 'gem' | 'cash' | 'quorl'

export const currency = (kind: Currency, size: number): Graphic => {
  const c = size / 2
  if (kind === 'chip') return struck(emblem('poker-chip'), c, c, size * 0.94, RUBY_METAL, '#4A0608')
  if (kind === 'cash') return struck(emblem('money-wavy'), c, c, size, NOTE_METAL, '#163A1A')
  // `quorl` is what remains: a new kind without its own branch would be drawn as a pearl.
  return kind === 'gem' ? gem(c, c, size * 0.84) : pearl(c, c, size * 0.98)
}

const starPoints = (x: number, y: number, r: number, inner = 0.52): Point[] =>
  Array.from({ length: 10 }, (_, i): Point => {
    // Starts at -90 degrees, which is straight up because y grows downwards, and goes on in steps
    // of 36. Even points are tips at `r`, odd ones notches at `r * inner`.
    const a = (i * Math.PI) / 5 - Math.PI / 2
    const k = i % 2 ? r * inner : r
    return [x + k * Math.cos(a), y + k * Math.sin(a)]
  })

interface StarColours {
  rim: Stop[]
  light: string
  mid: string
  dark: string
  deep: string
}
const LIT: StarColours = {
  rim: [
    [0, '#FFF4D0'],
    [0.45, '#FFD778'],
    [0.75, '#F2A33A'],
    [1, '#D9791E'],
  ],
  light: '#FFF0A8',
  mid: '#FFD65C',
  dark: '#F0A52C',
  deep: '#DB8420',
}
const DIM: StarColours = {
  rim: [
    [0, '#6E625B'],
    [1, '#4A3F3A'],
  ],
  light: '#4E4440',
  mid: '#433A36',
  dark: '#332B28',
  deep: '#2A2321',
}

/** A five-pointed star with ten facets and a soft rim, around (x, y), reaching `r` from its middle. */
export function star(x: number, y: number, r: number, lit = true): Graphic {
  const colours = lit ? LIT : DIM
  const width = r * 0.13
  const inside = starPoints(x, y, r * 0.8)
  // The stroke is twice `width` and half of it falls outside, so the tips are pulled in first: at
  // r = 100 they lie at 87, and 13 of stroke bring them back to 100.
  const outside = ring(starPoints(x, y, r - width))
  return d => {
    const rim = d.lin(colours.rim)
    const round2 = `stroke-linejoin="round" stroke-width="${round(width * 2)}"`
    const facets = inside.map((p, i) => {
      const next = inside[(i + 1) % 10]
      // Light falls from the upper left.
      const facing = Math.cos(Math.atan2((p[1] + next[1]) / 2 - y, (p[0] + next[0]) / 2 - x) + 2.1)
      // Even facets start at a tip and odd ones at a notch, so the two halves of a point get
      // opposite tilts and a ridge shows. At the top tip, i = 0 gives 0.55 + 0.45 = 1.00 and
      // `light`, while i = 9 gives 0.71 - 0.45 = 0.26 and `mid`.
      const turned = i % 2 ? -0.45 : 0.45
      const shade = facing * 0.75 + turned
      const colour =
        shade > 0.55 ? colours.light : shade > 0 ? colours.mid : shade > -0.6 ? colours.dark : colours.deep
      // The stroke in the facet's own colour covers the hairline seams between neighbours.
      return `<polygon points="${ring([[x, y], p, next])}" fill="${colour}" stroke="${colour}" stroke-width="${round(r * 0.012)}"/>`
    })
    return (
      `<polygon points="${outside}" transform="translate(0 ${round(r * 0.05)})" stroke="#000" ${round2} opacity=".55" ${d.blur(r * 0.035)}/>` +
      `<polygon points="${outside}" fill="${rim}" stroke="${rim}" ${round2}/>${facets.join('')}`
    )
  }
}

/** The edge of a star that is still to be won. */
export function starLine(x: number, y: number, r: number): Graphic {
  // At 0.84 r plus half the stroke of 0.11 r it reaches 0.895 r, a little less than a `star` of
  // the same `r`.
  const points = ring(starPoints(x, y, r * 0.84))
  return plain(
    `<polygon points="${points}" fill="#140E0B" fill-opacity=".85" stroke="#D9AE62" stroke-opacity=".9" ` +
      `stroke-width="${round(r * 0.11)}" stroke-linejoin="round"/>`,
  )
}

/** Disc with an empty head, for players without a picture. */
export function headDisc(
  s: number,
  icon = 'user',
  colour: readonly [string, string] = ['#5A4030', '#241812'],
): Graphic {
  return d => emptyDisc(s, colour)(d) + struck(emblem(icon), s / 2, s / 2, s * 0.56, BRASS)(d)
}

export function emptyDisc(
  s: number,
  [light, dark]: readonly [string, string] = ['#5A4030', '#241812'],
): Graphic {
  return d => {
    const glass = d.rad(
      [
        [0, light],
        [1, dark],
      ],
      'cx=".5" cy=".3" r=".75"',
    )
    const c = s / 2
    const rim = Math.max(2, s * 0.022)
    // The stroke straddles the circle, so the radius gives up half of it plus 0.5 of margin: at s
    // = 100 the rim is 2.2, the radius 48.4 and the outer edge 49.5.
    return `<circle cx="${c}" cy="${c}" r="${round(c - 0.5 - rim / 2)}" fill="${glass}" stroke="${d.lin(BRASS)}" stroke-width="${round(rim)}"/>`
  }
}

/** A light edge around a round picture, clear inside. */
export const ringFrame =
  (s: number, width = s * 0.035): Graphic =>
  d =>
    `<circle cx="${s / 2}" cy="${s / 2}" r="${(s - width) / 2 - 0.5}" fill="none" stroke="${d.lin(BRASS)}" stroke-width="${round(width)}"/>`

/**
 * Inset by half the stroke so that its outer edge falls exactly on 0 and `s`.
 */
export const squareFrame =
  (s: number, r = s * 0.14, width = 3): Graphic =>
  d =>
    `<rect x="${width / 2}" y="${width / 2}" width="${s - width}" height="${s - width}" rx="${r}" fill="none" stroke="${d.lin(BRASS)}" stroke-width="${width}"/>`

/** A shield of green enamel in brass, on which a number stands. */
export const shield = (s: number): Graphic => {
  const path = emblem('shield')
  // The enamel is the same path, smaller, laid over the brass one, which stays visible as a rim.
  // Its gradient from 30 to 230 is in the path's own units, because the group's transform applies
  // to it too.
  const field: Graphic = d =>
    `<g transform="translate(${round(s * 0.13)} ${round(s * 0.118)}) scale(${round((s * 0.74) / 256, 4)})" fill="${d.lin(
      [
        [0, '#1FA583'],
        [1, '#073A2E'],
      ],
      'gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="30" y2="230"',
    )}" stroke="#3A1F0A" stroke-width="7">${path}</g>`
  return group(struck(path, s / 2, s / 2, s * 1.03, BRASS), field)
}

/** A phone with a dark screen, around (x, y), `h` high. */
export const phone =
  (x: number, y: number, h: number): Graphic =>
  d => {
    const w = h * 0.54
    // Moves all four sides in by `inset`: at h = 100 the case is 54 by 100 and the screen, inset
    // 3.5, is 47 by 93.
    const part = (inset: number, r: number, more: string) =>
      `<rect x="${round(x - w / 2 + inset)}" y="${round(y - h / 2 + inset)}" width="${round(w - 2 * inset)}" height="${round(h - 2 * inset)}" rx="${round(r)}" ${more}/>`
    const glass = d.lin(
      [
        [0, '#2E7F86'],
        [0.5, '#123F46'],
        [1, '#0A1D20'],
      ],
      'x2="1" y2="1"',
    )
    return (
      part(0, h * 0.09, `opacity=".6" transform="translate(0 ${round(h * 0.03)})" ${d.blur(h * 0.025)}`) +
      part(0, h * 0.09, `fill="${d.lin(BRASS)}"`) +
      part(h * 0.035, h * 0.06, `fill="${glass}" stroke="#2A160A" stroke-width="${round(h * 0.012)}"`) +
      `<rect x="${round(x - h * 0.07)}" y="${round(y - h * 0.43)}" width="${round(h * 0.14)}" height="${round(h * 0.028)}" rx="${round(h * 0.014)}" fill="#050B0C"/>` +
      `<path d="M${round(x - w * 0.36)} ${round(y + h * 0.1)}L${round(x + w * 0.2)} ${round(y - h * 0.36)}H${round(x + w * 0.36)}V${round(y - h * 0.26)}L${round(x - w * 0.36)} ${round(y + h * 0.33)}Z" fill="#fff" opacity=".1"/>`
    )
  }

/** An emblem on the round dark disc that stands at the corner of a ball. */
export const badge = (icon: string, s: number): Graphic => {
  const face = disc(s)
  return d => face(d) + struck(emblem(icon), s / 2, s / 2, s * 0.56, BRASS)(d)
}

/** The player's cue lying along x, its tip at the left; (x, y) is the tip. */
export function cue(x: number, y: number, length: number, thick: number): Graphic {
  // The cue tapers in a straight line: with thick = 10 it is 4.2 high at the tip, 7.1 halfway and
  // 10 at the butt.
  const half = (at: number) => (thick / 2) * (0.42 + 0.58 * at)
  const part = (from: number, to: number, fill: string, more = '') =>
    `<path d="M${x + from * length} ${y - half(from)}L${x + to * length} ${y - half(to)}V${y + half(to)}L${x + from * length} ${y + half(from)}Z" fill="${fill}" ${more}/>`
  // Two slim wedges that start at 0.74 and narrow towards the tip. The light pair is longer and
  // wider than the dark pair laid over it, so it stays visible as a border.
  const points = (colour: string, to: number, slim: number) =>
    [-0.5, 0.5]
      .map(side => {
        const my = y + side * thick * 0.42
        return `<path d="M${x + length * 0.74} ${my - slim}L${x + length * to} ${y + side * thick * 0.2}L${x + length * 0.74} ${my + slim}Z" fill="${colour}"/>`
      })
      .join('')
  return d => {
    const round3 = d.lin(
      [
        [0, '#000', 0.5],
        [0.2, '#fff', 0.05],
        [0.34, '#fff', 0.5],
        [0.5, '#fff', 0],
        [1, '#000', 0.62],
      ],
      `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${y - thick / 2}" y2="${y + thick / 2}"`,
    )
    const maple = d.lin(
      [
        [0, '#F4DDB0'],
        [1, '#DDB47A'],
      ],
      'x2="1" y2="0"',
    )
    const wrap = Array.from({ length: 16 }, (_, i) => {
      const at = x + length * (0.79 + i * 0.0085)
      return `<path d="M${round(at)} ${y - thick / 2}V${y + thick / 2}" stroke="#4A4038" stroke-width=".6"/>`
    })
    // Clips the parts to the tapered outline. The wedges need it, since at 0.74 they reach 0.45 of
    // `thick` from the axis where the cue has only 0.425, and so do the wrap lines, which run the
    // full thickness.
    const whole = `<path d="M${x} ${y - half(0)}L${x + length} ${y - half(1)}V${y + half(1)}L${x} ${y + half(0)}Z"/>`
    // `round3` goes over the finished parts so that one shine runs unbroken from tip to butt.
    return (
      `<g ${d.clip(whole)}>${part(0, 0.012, '#2E6FA8')}${part(0.012, 0.04, '#F7F0E2')}${part(0.04, 0.74, maple)}` +
      `${part(0.74, 1, '#17110E')}${points('#C08A3C', 0.58, thick * 0.24)}${points('#17110E', 0.61, thick * 0.2)}` +
      `${part(0.735, 0.745, '#E9C27A')}${wrap.join('')}${part(0.935, 0.945, '#E9C27A')}${part(0.985, 1, '#E9C27A')}` +
      `${part(0, 1, round3)}</g>`
    )
  }
}

/** A hand pointing at (x, y). */
export function hand(x: number, y: number, size: number): Graphic {
  const k = size / 256
  const path = emblem('hand-pointing')
  // The point 112 14 of the 256 square lands on (x, y): at size 128 k is 0.5 and the shift is -56
  // and -7. Blur, offset and stroke stand inside the scaled group and grow with it.
  return d =>
    `<g transform="translate(${round(x - 112 * k)} ${round(y - 14 * k)}) scale(${round(k, 4)})">` +
    `<g transform="translate(0 8)" opacity=".6" ${d.blur(7)}>${path}</g>` +
    `<g fill="#3A2317" stroke="#3A2317" stroke-width="14" stroke-linejoin="round">${path}</g>` +
    `<g fill="${d.lin(
      [
        [0, '#FFFDF6'],
        [1, '#D9C6A4'],
      ],
      'gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="10" y2="240"',
    )}">${path}</g></g>`
}

/** The cue ball's face to choose a hit point on, filling a square of `s`, with faint cross-hairs. */
export const face =
  (s: number, grid = true): Graphic =>
  d => {
    const c = s / 2
    const body = d.rad(
      [
        [0, '#FFFDF4'],
        [0.55, '#F1E6CC'],
        [0.82, '#CDB992'],
        [1, '#8C7552'],
      ],
      'cx=".42" cy=".36" r=".68"',
    )
    const line = `fill="none" stroke="#6E5636" stroke-opacity=".38" stroke-width="${round(Math.max(1, s * 0.006))}"`
    const hairs =
      `<path d="M${s * 0.1} ${c}H${s * 0.9}M${c} ${s * 0.1}V${s * 0.9}" ${line}/>` +
      `<circle cx="${c}" cy="${c}" r="${s * 0.25}" ${line}/>`
    return `<circle cx="${c}" cy="${c}" r="${c - 0.5}" fill="${body}"/>${grid ? hairs : ''}`
  }

/** The button that opens the choice of the hit point: the cue ball in a brass edge. */
export const faceButton =
  (s: number): Graphic =>
  d => {
    const c = s / 2
    // The face is 0.79 s wide and starts at 0.105 s, which centres it. At s = 100 the ball ends at
    // 39 and the brass runs from 42.5 to 45.5, so the dark disc shows as a gap in between.
    return (
      `<circle cx="${c}" cy="${c * 1.04}" r="${s * 0.455}" opacity=".55" ${d.blur(s * 0.022)}/>` +
      `<circle cx="${c}" cy="${c}" r="${s * 0.455}" fill="#17100C"/>` +
      `<g transform="translate(${s * 0.105} ${s * 0.105})">${face(s * 0.79)(d)}</g>` +
      `<circle cx="${c}" cy="${c}" r="${s * 0.44}" fill="none" stroke="${d.lin(BRASS)}" stroke-width="${s * 0.03}"/>`
    )
  }

/** An arrow head that points to the right, as wide as high. */
export const pointer =
  (s: number): Graphic =>
  d => {
    // The last point is pulled in to 0.36 and cuts a notch into the back.
    const shape = `M${s * 0.2} ${s * 0.14}L${s * 0.86} ${s * 0.5}L${s * 0.2} ${s * 0.86}L${s * 0.36} ${s * 0.5}Z`
    const gold = d.lin(GOLD)
    return (
      `<path d="${shape}" opacity=".6" transform="translate(0 ${s * 0.03})" ${d.blur(s * 0.02)}/>` +
      `<path d="${shape}" fill="${gold}" stroke="#FFF0C8" stroke-width="1.5" stroke-linejoin="round"/>`
    )
  }
