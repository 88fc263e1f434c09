import { LAMPS, LAMPS_X } from '#host/paint/scene/lamps.ts'
import { set } from '../text/words.ts'
import { BALLS, INK } from './colours.ts'
import { paint, picture, smooth } from './pixels.ts'
import { type Graphic, plain, round } from './svg.ts'

type Vec = readonly [x: number, y: number, z: number]

const add = (a: Vec, b: Vec, k = 1): Vec => [a[0] + b[0] * k, a[1] + b[1] * k, a[2] + b[2] * k]
const times = (a: Vec, b: Vec): Vec => [a[0] * b[0], a[1] * b[1], a[2] * b[2]]
const scale = (a: Vec, k: number): Vec => [a[0] * k, a[1] * k, a[2] * k]
const dot = (a: Vec, b: Vec) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
const cross = (a: Vec, b: Vec): Vec => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]
const unit = (a: Vec) => scale(a, 1 / Math.hypot(...a))

const linear = (hex: string): Vec => {
  const part = (i: number) => {
    const c = Number.parseInt(hex.slice(i, i + 2), 16) / 255
    return c <= 0.04045 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4
  }
  return [part(1), part(3), part(5)]
}

/** Filmic curve and sRGB, as on the table. */
function shown(c: Vec): Vec {
  const film = (v: number) => (v * (v + 0.0245786) - 0.000090537) / (v * (0.983729 * v + 0.432951) + 0.238081)
  const [r, g, b] = scale(c, 1 / 0.6)
  const into: Vec = [
    film(0.59719 * r + 0.35458 * g + 0.04823 * b),
    film(0.076 * r + 0.90834 * g + 0.01566 * b),
    film(0.0284 * r + 0.13383 * g + 0.83777 * b),
  ]
  const out: Vec = [
    1.60475 * into[0] - 0.53108 * into[1] - 0.07367 * into[2],
    -0.10208 * into[0] + 1.10813 * into[1] - 0.00605 * into[2],
    -0.00327 * into[0] - 0.07276 * into[1] + 1.07602 * into[2],
  ]
  const srgb = (v: number) => {
    const x = Math.min(1, Math.max(0, v))
    return x <= 0.0031308 ? x * 12.92 : 1.055 * x ** (1 / 2.4) - 0.055
  }
  return [srgb(out[0]), srgb(out[1]), srgb(out[2])]
}

const WARM: Vec = [1, 0.8, 0.56]
const CLOTH = linear('#0A5A4C')

function irradiance(p: Vec, n: Vec): Vec {
  let e = 0
  for (const x of LAMPS_X) {
    const way: Vec = [x - p[0], -p[1], LAMPS.z - p[2]]
    const d2 = dot(way, way)
    const l = scale(way, 1 / Math.sqrt(d2))
    const wrap = Math.min(1, Math.max(0, (dot(n, l) + 0.28) / 1.28))
    e += (smooth(0.36, 0.8, l[2]) * wrap * wrap * l[2] * 215) / d2
  }
  const up = n[2] * 0.5 + 0.5
  return add(scale(WARM, e), [0.03 + 0.045 * up, 0.022 + 0.036 * up, 0.022 + 0.026 * up])
}

/** The environment reflected along d: three lamps above, the cloth below, a dim warm room between them. */
function mirror(p: Vec, d: Vec, blur: number): Vec {
  const wall = 0.05 + 0.3 * Math.exp(-(((d[2] - 0.16) / 0.12) ** 2))
  let c: Vec = [wall, wall * 0.5, wall * 0.22]
  if (d[2] > 0.02) {
    const t = (LAMPS.z - p[2]) / d[2]
    const s = 0.1 + blur * t
    const dim = (LAMPS.radius / (LAMPS.radius + s)) ** 2
    for (const x of LAMPS_X) {
      const r = Math.hypot(p[0] + d[0] * t - x, p[1] + d[1] * t)
      const light = 5 * smooth(LAMPS.radius + s, LAMPS.radius - s, r) + 14 * smooth(0.9 + s, 0.5 - s, r)
      c = add(add(c, WARM, light * dim), [0.16, 0.09, 0.035], smooth(3.2 + s, 2.8 - s, r))
    }
  } else if (d[2] < -0.02) c = scale(times(CLOTH, irradiance([0, 0, 0], [0, 0, 1])), 0.32)
  return c
}

/** Colour of the ball's skin at l, a point of the unit ball: number discs lie at ±x, a stripe round the z axis. */
function skin(number: number, colour: Vec, l: Vec, soft: number): Vec {
  const ivory: Vec = [0.86, 0.8, 0.66]
  const mix = (a: Vec, b: Vec, t: number) => add(scale(a, 1 - t), b, t)
  if (number < 0) return colour
  if (number === 0) {
    const most = Math.max(...l.map(Math.abs))
    const dot6 = Math.hypot(...l.map(v => (Math.abs(v) === most ? v - Math.sign(v) : v)))
    return mix([0.6, 0.02, 0.02], ivory, smooth(0.13 - soft, 0.13 + soft, dot6))
  }
  const base = number > 8 ? mix(colour, ivory, smooth(0.56 - soft, 0.56 + soft, Math.abs(l[2]))) : colour
  return mix(scale(ivory, 1.04), base, smooth(0.5 - soft, 0.5 + soft, Math.hypot(l[1], l[2])))
}

interface Pose {
  /** Where the number looks: to the right and upwards, and how it is turned in its own plane. */
  look?: [right: number, up: number, turn: number]
  colour?: string
}

const RADIUS = 0.55
const AWAY = 5.5
/** Half the width of the picture at the ball's distance of 1. */
const FIELD = Math.tan((7 * Math.PI) / 180)
/** The ball's outline as a share of half the picture. */
const BALL_PART = RADIUS / Math.sqrt(AWAY ** 2 - RADIUS ** 2) / FIELD

/**
 * A real ball, lit like those on the table, in a square of `size` that it fills to 82 %. Numbers as on the
 * table: 0 is the cue ball, −1 a plain ball of the given colour.
 */
export function ball(number: number, size: number, { look = [-0.12, 0.1, 8], colour }: Pose = {}): Graphic {
  const eye = unit([0, -1, 0.42])
  const right: Vec = [1, 0, 0]
  const up = cross(right, scale(eye, -1))
  const centre: Vec = [0, -2.5, RADIUS]
  const camera = add(centre, eye, AWAY)
  // The ball's own axes: x to the number, y to its right, z to its top.
  const turn = (look[2] * Math.PI) / 180
  const ax = unit(add(add(eye, right, look[0]), up, look[1]))
  const flatY = unit(cross(up, ax))
  const flatZ = cross(ax, flatY)
  const ay = add(scale(flatY, Math.cos(turn)), flatZ, Math.sin(turn))
  const az = cross(ax, ay)
  const hue = linear(colour ?? BALLS[number > 8 ? number - 8 : Math.max(0, number)])
  const pixels = Math.ceil(size * 2)
  const soft = 1.6 / pixels

  const shade = (x: number, y: number) => {
    const away = Math.hypot(x, y)
    const alpha = Math.min(1, Math.max(0, ((BALL_PART - away) * pixels) / 2 + 0.5))
    if (!alpha) return [0, 0, 0, 0] as const
    const inside = Math.min(1, (BALL_PART * 0.9995) / away)
    const ray = unit(add(add(scale(eye, -1), right, x * inside * FIELD), up, -y * inside * FIELD))
    const b = -dot(ray, eye) * AWAY
    const t = b - Math.sqrt(Math.max(0, b * b - AWAY * AWAY + RADIUS * RADIUS))
    const p = add(camera, ray, t)
    const n = unit(add(p, centre, -1))
    const skinColour = skin(number, hue, [dot(n, ax), dot(n, ay), dot(n, az)], soft)
    const bounce = scale(
      times(CLOTH, irradiance([p[0] + n[0] * 1.6, p[1] + n[1] * 1.6, 0], [0, 0, 1])),
      (0.5 - 0.5 * n[2]) * smooth(0, 0.75, p[2] / (2 * RADIUS)) * 0.55,
    )
    // An icon stands on a dark page: more light from the room than on the table keeps its lower half readable.
    const fill = 0.16 + 0.14 * Math.max(0, -dot(n, ray))
    const body = times(skinColour, add(add(scale(irradiance(p, n), 0.92), bounce), [1, 0.86, 0.7], fill))
    const facing = Math.max(0, -dot(n, ray))
    const r = add(ray, n, 2 * facing)
    const coat = (0.045 + 0.955 * (1 - facing) ** 5) * 0.92
    const mirrored = scale(mirror(p, r, 0.012), r[2] < 0 ? smooth(0, 0.9, p[2] / (2 * RADIUS)) : 1)
    const light = add(add(scale(body, 1 - coat), mirrored, coat), mirror(p, r, 0.16), 0.035)
    return [...shown(light), alpha] as const
  }
  const image = picture(paint(pixels, pixels, shade), 0, 0, size, size)
  return number > 0 ? d => image(d) + digits(number, size, ax, ay, az, { eye, right, up })(d) : image
}

/** The number on its disc, laid onto the ball's skin. */
function digits(
  number: number,
  size: number,
  ax: Vec,
  ay: Vec,
  az: Vec,
  view: { eye: Vec; right: Vec; up: Vec },
): Graphic {
  const line = set(`${number}`, 0.62)
  const k = (BALL_PART * size) / 2
  const flat = (v: Vec) => [round(dot(v, view.right) * k, 4), round(-dot(v, view.up) * k, 4)]
  const [x, y] = flat(ax)
  const narrow = number > 9 ? 0.84 : 1
  const bar =
    number === 6 || number === 9 ? `<rect x="-.13" y=".29" width=".26" height=".045" fill="${INK}"/>` : ''
  return plain(
    `<g transform="matrix(${flat(ay)} ${flat(scale(az, -1))} ${size / 2 + x} ${size / 2 + y})">` +
      `<path transform="scale(${narrow} 1) translate(${round(-line.width / 2, 4)} .22)" d="${line.latin}" fill="${INK}"/>` +
      `${bar}</g>`,
  )
}

/** A ball as a small flat icon around (c, c) in a square of `size`. */
export function flatBall(number: number, size: number, colour?: string): Graphic {
  const c = size / 2
  const r = size * 0.46
  const hue = colour ?? BALLS[number > 8 ? number - 8 : Math.max(0, number)]
  const ivory = '#F6EFDD'
  return d => {
    const clip = d.clip(`<circle cx="${c}" cy="${c}" r="${r}"/>`)
    const shade = d.rad(
      [
        [0.45, '#000', 0],
        [0.8, '#000', 0.22],
        [1, '#000', 0.62],
      ],
      'cx=".4" cy=".36" r=".68"',
    )
    const light = d.rad([
      [0, '#fff', 0.85],
      [0.35, '#fff', 0.4],
      [1, '#fff', 0],
    ])
    const striped = number > 8
    const disc = `<circle cx="${c}" cy="${c}" r="${r * 0.57}" fill="${ivory}"/>`
    const text = () => {
      const line = set(`${number}`, size * 0.41)
      const k = number > 9 ? 0.86 : 1
      return `<path transform="translate(${round(c - (line.width * k) / 2)} ${round(c + size * 0.148)}) scale(${k} 1)" d="${line.latin}" fill="#17110D"/>`
    }
    return (
      `<circle cx="${c}" cy="${c + size * 0.02}" r="${r}" opacity=".5" ${d.blur(size * 0.015)}/>` +
      `<g ${clip}><circle cx="${c}" cy="${c}" r="${r}" fill="${striped ? ivory : hue}"/>` +
      (striped
        ? `<rect x="0" y="${c - r * 0.62}" width="${size}" height="${r * 1.24}" fill="${hue}"/>`
        : '') +
      (number > 0 ? disc : '') +
      `<circle cx="${c}" cy="${c}" r="${r}" fill="${shade}"/>` +
      `<ellipse cx="${c - r * 0.36}" cy="${c - r * 0.58}" rx="${r * 0.42}" ry="${r * 0.26}" fill="${light}" ` +
      `transform="rotate(-28 ${c - r * 0.36} ${c - r * 0.58})"/></g>` +
      (number > 0 ? text() : '')
    )
  }
}
