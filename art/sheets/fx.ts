/*
 * Describes the effects sheet: sparks, rings, lightning, fire and smoke. Simple shapes are SVG
 * strings, while the irregular ones are computed pixel by pixel from a position that runs from −1
 * to 1 and returned as red, green, blue and alpha. Most of those first work out one strength of
 * light and then derive colour and alpha from it. The noise is seeded with fixed numbers, so
 * frames differ from each other by their seeds.
 */
import { band, glint, glow, polar } from '../draw/light.ts'
import { noise, paint, picture, smooth } from '../draw/pixels.ts'
import { type Graphic, group, plain, round, type Stop } from '../draw/svg.ts'
import { moving, type SheetSource, still } from '../sheet.ts'

type Colour = readonly [r: number, g: number, b: number]
const BLUE: Colour = [0.36, 0.68, 1]
const RED: Colour = [1, 0.34, 0.22]
const YELLOW: Colour = [1, 0.8, 0.34]

/** From the colour to white where light is strongest. */
const hot = (c: Colour, strength: number, alpha: number) => {
  const white = smooth(0.7, 1, strength)
  return [c[0] + (1 - c[0]) * white, c[1] + (1 - c[1]) * white, c[2] + (1 - c[2]) * white, alpha] as const
}

/** A line that jumps from one random height to the next, from −1 to 1, and meets its start at its end. */
const jagged = (seed: number, corners: number) => {
  // The line closes because height(corners, 0) is read at t = 1 and has to equal height(0, 0),
  // which is why noise is given the number of corners too. In between it is a straight blend: with
  // 7 corners, t = 0.5 gives i = 3 and part = 0.5, the mean of heights 3 and 4.
  const height = noise(seed, corners)
  return (t: number) => {
    const i = Math.floor(t * corners)
    const part = t * corners - i
    return (height(i, 0) * (1 - part) + height(i + 1, 0) * part) * 2 - 1
  }
}

/** A strip of lightning: a bright thread and a dim one beside it. */
const bolt = (colour: Colour) =>
  Array.from({ length: 8 }, (_, i): Graphic => {
    // Steps of 7 keep the seeds of the frames apart: the first uses 1, 2 and 3, the next 8, 9 and
    // 10.
    const [wide, fine, apart] = [jagged(i * 7 + 1, 7), jagged(i * 7 + 2, 31), jagged(i * 7 + 3, 17)]
    const image = paint(256, 64, (x, y) => {
      const t = (x + 1) / 2
      // The weights add up to 0.58, so the main thread stays clear of the upper and lower edge.
      // The second may stray 0.35 further, up to 0.93, where the fade that starts at 0.72 dims it
      // before the picture ends.
      const main = wide(t) * 0.42 + fine(t) * 0.16
      const near = Math.abs(y - main)
      const second = Math.exp(-Math.abs(y - main - apart(t) * 0.35) * 26)
      const light = Math.exp(-near * 26) + 0.4 * second + 0.55 * Math.exp(-near * 7)
      const strength = Math.min(1, light) * smooth(1, 0.72, Math.abs(y))
      return hot(colour, strength, strength)
    })
    return picture(image, 0, 0, 256, 64)
  })

/** A ring of light that opens and fades. */
const halo = (colour: Colour) =>
  Array.from({ length: 16 }, (_, i): Graphic => {
    const t = i / 15
    // The ring opens fast and then slows down: its radius goes from 0.12 to 0.9 and is already
    // 0.705 at t = 0.5. It also grows softer, as the width in the first term rises from 0.05 to
    // 0.11.
    const radius = 0.12 + 0.78 * (1 - (1 - t) ** 2)
    const fade = smooth(1, 0.35, t)
    return polar(128, r => {
      const ring =
        Math.exp(-(((r - radius) / (0.05 + 0.06 * t)) ** 2)) + 0.35 * Math.exp(-Math.abs(r - radius) * 9)
      const strength = Math.min(1, ring) * fade * smooth(1, 0.9, r)
      return hot(colour, strength, strength)
    })
  })

const rock = (points: string, light: string): Graphic =>
  plain(
    `<polygon points="${points}" fill="#5A4A40" stroke="#2A201A" stroke-width="1.2" stroke-linejoin="round"/>` +
      `<polygon points="${light}" fill="#9A8674"/>`,
  )

/**
 * One gradient fills two thin crossed ellipses and a round core, whose overlap makes the middle
 * brightest.
 */
const glitter: Graphic = d => {
  const gold = d.rad([
    [0, '#fff', 1],
    [0.3, '#FFE9A8', 0.9],
    [1, '#FFB83A', 0],
  ])
  const ray = (rx: number, ry: number) => `<ellipse cx="32" cy="32" rx="${rx}" ry="${ry}" fill="${gold}"/>`
  return ray(31, 2.6) + ray(2.6, 31) + ray(10, 10)
}

const puff = (
  seed: number,
  shade: (strength: number) => readonly [number, number, number, number],
): Graphic => {
  // Each layer is sampled from 0 to just within its own size (5 of 5, 10 of 11, 22 of 23), so the
  // pattern does not repeat inside the picture. The weights 0.5, 0.32 and 0.18 add up to 1.
  const [big, mid, small] = [noise(seed, 5), noise(seed + 1, 11), noise(seed + 2, 23)]
  return picture(
    paint(256, 256, (x, y) => {
      const grain =
        big(x * 2.5 + 2.5, y * 2.5 + 2.5) * 0.5 +
        mid(x * 5 + 5, y * 5 + 5) * 0.32 +
        small(x * 11 + 11, y * 11 + 11) * 0.18
      // Grain above 0.5 pushes the outline outwards and grain below it cuts in. The second factor
      // in the next line uses the true distance, so that no bulge is cut off straight at the
      // picture's edge.
      const r = Math.hypot(x, y) + (0.5 - grain) * 0.75
      return shade(smooth(0.86, 0.1, r) * smooth(1, 0.85, Math.hypot(x, y)))
    }),
    0,
    0,
    128,
    128,
  )
}

/**
 * Green rises before blue, so growing strength leads from red through yellow to nearly white: 0
 * gives 1, 0.35, 0.08 and 1 gives 1, 1, 0.93.
 */
const fire = (strength: number) =>
  [
    1,
    0.35 + 0.65 * smooth(0.15, 0.75, strength),
    0.08 + 0.85 * smooth(0.45, 1, strength),
    smooth(0, 0.5, strength),
  ] as const

/** A tongue of fire: broad below, bent and pointed above. */
const flame: Graphic = picture(
  paint(128, 128, (x, y) => {
    const up = (1 - y) / 2
    // Widest at about up = 0.3 and narrow at both ends. The added 0.02 keeps the division in the
    // next line from being by zero at the tip and the foot.
    const width = 1.5 * Math.sqrt(up) * (1 - up) ** 1.15 + 0.02
    // The sway is multiplied by up, so the foot stays in the middle and the bend grows towards the
    // tip.
    const aside = Math.abs(x - 0.22 * Math.sin(up * 5.4 - 0.6) * up) / width
    const strength = smooth(1.25, 0, aside) * smooth(0.98, 0.4, up) * smooth(0, 0.3, up)
    const [green, blue] = [0.22 + 0.72 * smooth(0.2, 1, strength), 0.04 + 0.7 * smooth(0.7, 1, strength)]
    return [1, green, blue, smooth(0, 0.8, strength)]
  }),
  0,
  0,
  64,
  64,
)

/**
 * Alpha dips to 0.18 halfway and rises again at 0.74, which makes a bright core and a separate
 * ring out of one gradient.
 */
const ringed: Stop[] = [
  [0, '#fff', 1],
  [0.25, '#FFF0C0', 0.8],
  [0.5, '#FFE0A0', 0.18],
  [0.74, '#FFE9BC', 0.8],
  [1, '#FFD27A', 0],
]

/**
 * With no quality given, packSheet encodes the still sprites at 57 and the halo and lightning
 * frames, on pages of their own, at 40.
 */
export const fx: SheetSource = {
  file: 'ixo/Pool/images/fx.spl',
  scale: 1,
  sprites: [
    still('dot', 16, 16, plain('<circle cx="8" cy="8" r="7" fill="#fff"/>')),
    still('dot001', 32, 32, glow(32)),
    still('dot002', 32, 32, d => `<circle cx="16" cy="16" r="16" fill="${d.rad(ringed)}"/>`),
    still(
      'dot003',
      32,
      32,
      polar(32, r => [1, 1, 1, Math.min(1, band(32, r, -1, 0.42) + 0.5 * smooth(1, 0.4, r) ** 2)]),
    ),
    still(
      'dot_b',
      64,
      64,
      group(glow(64, '#7FC4FF'), d => glint(d, 32, 32, 18)),
    ),
    still('dot_gold', 64, 64, glow(64, '#FFD27A')),
    still('dot_gold_liv', 64, 64, glitter),
    still('rock01', 32, 32, rock('6,14 13,5 24,6 28,17 20,27 9,25', '7,14 13,6 23,7 17,14')),
    still('rock02', 32, 32, rock('4,18 10,8 19,4 27,11 25,23 13,28', '5,18 10,9 19,5 15,15')),
    moving('halo_blue01', 128, 128, 0.5, halo(BLUE)),
    moving('halo_yellow01', 128, 128, 0.5, halo(YELLOW)),
    still('tracer', 64, 16, d => {
      const side = d.lin([
        [0, '#fff', 0],
        [0.3, '#fff', 0.35],
        [0.5, '#fff', 1],
        [0.7, '#fff', 0.35],
        [1, '#fff', 0],
      ])
      return `<rect width="64" height="16" fill="${side}"/>`
    }),
    moving('Lightning', 256, 64, 1, bolt(BLUE)),
    moving('LightningR', 256, 64, 1, bolt(RED)),
    still('Flame', 64, 64, flame),
    still('blast', 128, 128, puff(11, fire)),
    still(
      'smoke',
      128,
      128,
      puff(21, s => [0.72 + 0.2 * s, 0.7 + 0.2 * s, 0.68 + 0.2 * s, round(s * 0.8, 4)]),
    ),
  ],
}
