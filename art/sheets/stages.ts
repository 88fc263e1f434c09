import { BRASS, GOLD, SNOOKER } from '../draw/colours.ts'
import { glow, glowOval } from '../draw/light.ts'
import { coin, cue, hand } from '../draw/signs.ts'
import { faded, group, type Ink, place, plain, round, type Stop } from '../draw/svg.ts'
import { cloth, lyingBall } from '../draw/table.ts'
import type { Family } from '../forms.ts'
import { writeImage } from '../sheet.ts'

const [W, H] = [410, 333]

/** A corner of the table from above: rail and cushion along the upper edge, a pocket at the left. */
const corner = (w: number, h: number, lampX = w * 0.56): Ink => {
  return group(cloth(w, h, lampX, h * 0.55, w * 0.72), d => {
    const wood = d.lin([
      [0, '#2A140A'],
      [0.7, '#7A4420'],
      [1, '#3A1C0C'],
    ])
    const cushion = d.lin([
      [0, '#0A4A3B'],
      [1, '#23977A'],
    ])
    return (
      `<rect y="80" width="${w}" height="18" opacity=".5" ${d.blur(5)}/>` +
      `<path d="M112 86H${w}V66H92Z" fill="${cushion}"/><rect width="${w}" height="68" fill="${wood}"/>` +
      `<rect y="65.5" width="${w}" height="2.5" fill="#E9C27A" opacity=".6"/>` +
      `<circle cx="70" cy="78" r="34" fill="${d.lin(BRASS)}"/><circle cx="70" cy="80" r="29" fill="#060302"/>`
    )
  })
}

const BALL = 62
const red = (x: number, y: number, size = BALL * 0.86) => lyingBall(-1, x, y, size, SNOOKER[0])
/** 1 yellow, 2 green, 3 brown, 4 blue, 5 pink, 6 black. */
const colour = (n: number, x: number, y: number, size = BALL * 0.86) => lyingBall(-1, x, y, size, SNOOKER[n])
const white = (x: number, y: number, size = BALL) => lyingBall(-1, x, y, size, '#F6EFDD')

const coinAt = (x: number, y: number, size = 50): Ink =>
  group(
    d =>
      `<ellipse cx="${x + 3}" cy="${y + 7}" rx="${size * 0.42}" ry="${size * 0.4}" opacity=".5" ${d.blur(3)}/>`,
    place(x - size / 2, y - size / 2, coin(size / 2, size / 2, size)),
  )

/** A way along which a coin moves. */
const track = (path: string): Ink =>
  plain(
    `<path d="${path}" fill="none" stroke="#FFE9BC" stroke-opacity=".7" stroke-width="4" stroke-dasharray="1 11" stroke-linecap="round"/>`,
  )

const bomb = (x: number, y: number): Ink =>
  group(
    lyingBall(-1, x, y, 60, '#1A1614'),
    plain(
      `<path d="M${x + 13} ${y - 18}q7-12 17-8" fill="none" stroke="#C2B196" stroke-width="4" stroke-linecap="round"/>`,
    ),
    place(x + 14, y - 44, glow(34, '#FFB83A')),
  )

const laser =
  (x1: number, y1: number, x2: number, y2: number): Ink =>
  d => {
    const line = `M${x1} ${y1}L${x2} ${y2}`
    const post = (x: number, y: number) =>
      `<circle cx="${x}" cy="${y}" r="11" fill="${d.lin(BRASS)}"/><circle cx="${x}" cy="${y}" r="5" fill="#FF5A40"/>`
    return (
      `<path d="${line}" stroke="#FF3A24" stroke-width="16" opacity=".7" ${d.blur(5)}/><path d="${line}" stroke="#FFD8CC" stroke-width="4"/>` +
      post(x1, y1) +
      post(x2, y2)
    )
  }

const triangle = (rows: number, x: number, y: number, step: number): Ink[] =>
  Array.from({ length: rows }, (_, j) =>
    Array.from({ length: j + 1 }, (_, i) => red(x + (i - j / 2) * step, y + j * step * 0.88, step * 1.2)),
  ).flat()

const stages: Ink[][] = [
  [white(215, 190)],
  [white(140, 235), coinAt(215, 150), coinAt(275, 190), coinAt(300, 125)],
  [white(110, 238), ...[0, 1, 2, 3].map(i => coinAt(165 + i * 48, 210 - i * 26))],
  [
    coinAt(140, 170),
    coinAt(275, 160),
    coinAt(150, 245),
    coinAt(285, 240),
    lyingBall(3, 212, 200, BALL * 1.1),
  ],
  [track('M120 180H310'), coinAt(215, 180), white(215, 250)],
  [track('M110 150H300M130 225H320'), coinAt(170, 150), coinAt(260, 225), white(205, 190, 50)],
  [coinAt(120, 112, 42), coinAt(112, 158, 42), coinAt(158, 128, 42), coinAt(160, 178, 42), white(285, 225)],
  [coinAt(130, 150), bomb(215, 165), coinAt(300, 150), coinAt(150, 235), white(270, 240)],
  [laser(120, 130, 305, 205), coinAt(285, 135), white(150, 230)],
  [white(180, 150), place(238, 240, cue(0, 0, 330, 16), 1, 35), place(0, 0, hand(285, 165, 105))],
  triangle(4, 215, 122, 44),
  [red(160, 190, 78), colour(6, 268, 178, 78)],
  [
    colour(1, 135, 200, 66),
    colour(3, 212, 200, 66),
    colour(2, 290, 200, 66),
    plain('<path d="M60 200H380" stroke="#fff" stroke-opacity=".4" stroke-width="3"/>'),
  ].reverse(),
  [colour(5, 215, 150, 74), ...triangle(2, 215, 208, 52)],
  [plain('<circle cx="215" cy="185" r="4" fill="#fff" opacity=".7"/>'), colour(4, 215, 180, 88)],
  [colour(3, 215, 160, 66), white(235, 232, 66)],
  [
    [130, 150],
    [190, 215],
    [250, 140],
    [310, 200],
    [150, 255],
    [270, 250],
  ].map(([x, y]) => red(x, y, 54)),
  [colour(6, 200, 160, 76), white(290, 235, 66)],
]

/** Wide key: cloth and balls at the left, calm at the right, where text stands. */
const wide = (hue: [string, string], things: Ink): Ink =>
  group(
    d => {
      const ground = d.lin(
        [
          [0, hue[0]],
          [1, hue[1]],
        ],
        'x2="1" y2=".4"',
      )
      return `<rect width="636" height="198" rx="24" fill="${ground}"/>`
    },
    d =>
      `<g ${d.clip('<rect width="636" height="198" rx="24"/>')}>${group(place(-60, -60, faded(0.4, glowOval(420, 320, '#fff'))), things)(d)}</g>`,
    d =>
      `<rect x="1.5" y="1.5" width="633" height="195" rx="22.5" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`,
  )

const gameKeys: Ink[] = [
  wide(['#17876E', '#062E25'], group(lyingBall(8, 190, 120, 92), lyingBall(0, 95, 100, 150))),
  wide(['#C2402C', '#4A0F0E'], group(lyingBall(3, 190, 120, 92), lyingBall(1, 95, 100, 150))),
  wide(['#2C93A2', '#0A3038'], group(lyingBall(10, 190, 120, 92), lyingBall(2, 95, 100, 150))),
  wide(['#7E52B4', '#28124A'], group(lyingBall(12, 190, 120, 92), lyingBall(4, 95, 100, 150))),
]

const spotlights: Ink = d => {
  const beam: Stop[] = [
    [0, '#FFF3D0', 0.55],
    [1, '#FFF3D0', 0],
  ]
  return [90, 318, 546]
    .map(x => `<path d="M${x - 12} 0H${x + 12}L${x + 95} 198H${x - 95}Z" fill="${d.lin(beam)}"/>`)
    .join('')
}

/** An online room: the lounge in its own light, out of focus, with the table's corner in front. */
const room = (light: string, dark: string, lamps: number): Ink =>
  group(
    d =>
      `<rect width="400" height="402" fill="${d.lin([
        [0, dark],
        [0.55, light],
        [1, '#120A06'],
      ])}"/>`,
    ...Array.from({ length: 34 }, (_, i) => {
      const at = (k: number) => ((i * k) % 97) / 97
      const size = 10 + 26 * at(31)
      return place(
        at(53) * 400 - size / 2,
        40 + at(71) * 170,
        faded(
          round(0.12 + 0.35 * at(17)),
          plain(
            `<circle cx="${round(size / 2)}" cy="${round(size / 2)}" r="${round(size / 2)}" fill="${['#FFBE6E', '#5CC6CE', '#FF8C46'][i % 3]}"/>`,
          ),
        ),
      )
    }),
    ...Array.from({ length: lamps }, (_, i) => {
      const x = 200 + (i - (lamps - 1) / 2) * (250 / lamps + 20)
      return group(
        place(x - 110, 20, glow(220, '#FFD98A', 0.9)),
        d =>
          `<path d="M${x - 42} 122L${x - 14} 88H${x + 14}L${x + 42} 122Z" fill="#0C5A44" stroke="${d.lin(BRASS)}" stroke-width="3"/><ellipse cx="${x}" cy="122" rx="38" ry="6" fill="#FFF6DC"/>`,
      )
    }),
    d =>
      `<path d="M60 250H340L420 402H-20Z" fill="${d.lin([
        [0, '#5E3218'],
        [1, '#2A140A'],
      ])}"/><path d="M78 262H322L384 402H16Z" fill="${d.rad(
        [
          [0, '#2BB08C'],
          [1, '#0A4A3B'],
        ],
        'cx=".5" cy=".3" r=".8"',
      )}"/>`,
    lyingBall(8, 160, 315, 54),
    lyingBall(3, 246, 300, 48),
    lyingBall(0, 214, 352, 62),
  )

const famous: Ink = group(
  d =>
    `<rect width="${W}" height="${H}" fill="${d.rad([
      [0, '#0E5A48'],
      [1, '#031A14'],
    ])}"/>`,
  faded(
    0.55,
    group(place(62, 278, cue(0, 0, 370, 14), 1, -40), place(348, 278, cue(0, 0, 370, 14), 1, -140)),
  ),
  place(W / 2 - 100, H / 2 - 100, faded(0.16, glow(200, GOLD[1][1]))),
)

export const stagePictures: Family = {
  name: 'stages',
  sources: ['art/draw', 'art/sheet.ts', 'art/sheets/stages.ts'],
  build: async out => {
    const file = (name: string) => `images/stages/${name}.png`
    for (const [i, things] of stages.entries()) {
      const number = `${i + 1}`.padStart(2, '0')
      await writeImage(file(`icon_stage${number}`), W, H, group(corner(W, H), ...things), out)
    }
    await writeImage(file('icon_stage_vs'), W, H, famous, out)
    for (const [i, ink] of gameKeys.entries())
      await writeImage(file(`img_gpgame${i + 1}`), 636, 198, ink, out)
    const king = group(
      place(0, 0, wide(['#12705A', '#041F19'], group(spotlights, ...triangle(3, 92, 62, 44)))),
    )
    await writeImage(file('bg_over147king'), 635, 198, king, out)
    const rooms: [string, string][] = [
      ['#6A3A1C', '#1A0E08'],
      ['#2E5A66', '#0A1418'],
      ['#6A2A24', '#160808'],
      ['#4E3480', '#120A20'],
    ]
    for (const [i, [light, dark]] of rooms.entries())
      await writeImage(file(`img_pvproom${i + 1}`), 400, 402, room(light, dark, i + 1), out)
  },
}
