/*
 * Draws the pictures for choosing a stage, a game or an online room, and writes them as PNG files.
 * Stage cards share one corner of a table, over which small helpers lay balls, coins and other
 * things; wide buttons share a coloured plate with a brass edge. Room pictures combine a piece of
 * a rendered panorama with lamps and the far end of a table. The lists are plain drawings, and a
 * picture's place in its list gives the number in its file name, so inserting an entry renumbers
 * those after it. `build` does the writing and renders the panorama once for all rooms.
 */
import sharp from 'sharp'
import { BALLS, BRASS, GOLD, SNOOKER } from '../draw/colours.ts'
import { glow, glowOval } from '../draw/light.ts'
import { noise, paint, picture, smooth } from '../draw/pixels.ts'
import { faded, type Graphic, group, place, plain, type Stop } from '../draw/svg.ts'
import { coin, cue, hand, star } from '../draw/symbols.ts'
import { cloth, lyingBall } from '../draw/table.ts'
import { lounge } from '../mesh/lounge.ts'
import { writeImage } from '../sheet.ts'
import type { Output } from '../target.ts'

/**
 * Size of a stage card. `mirrored` relies on this width too.
 */
const [W, H] = [410, 333]

/** Walnut with its grain along x, in the light from above. */
const walnut = (w: number, h: number): Graphic => {
  // Two noises: a broad one for the bands of the wood and a fine one for its fibres.
  const [broad, fine] = [noise(7, 64), noise(8, 512)]
  const wood = paint(w, h, (x, y) => {
    // Counts from 0 where y is -1 and grows with the height `h`, so a higher board shows more
    // lines instead of thicker ones.
    const across = (y + 1) * (h / 26)
    // A second, slower noise shifts the lines up and down by a little, which keeps the bands from
    // running dead straight.
    const ring = broad(x * 3 + 8, across + 0.9 * broad(x * 1.5 + 20, 3))
    // The weights add up to 1, so the mix stays in the range of the two noises.
    const grain = 0.6 * ring + 0.4 * fine(x * 14 + 40, across * 14)
    // The first term brightens downwards from the upper edge, and the last one takes 0.35 away
    // near the lower edge, so the board looks rounded.
    const light = 0.5 + 0.5 * smooth(-1, 0.5, y) - 0.35 * smooth(0.6, 1, y)
    // Red, green and blue rise together with the grain, red most strongly, which keeps the wood
    // brown in dark and light places. The last value makes it opaque.
    return [(0.2 + 0.36 * grain) * light, (0.085 + 0.2 * grain) * light, (0.035 + 0.1 * grain) * light, 1]
  })
  return picture(wood, 0, 0, w, h)
}

/** A corner of the table from above: rail and cushion along the upper edge, a pocket at the left. */
const corner = (w: number, h: number, lampX = w * 0.56): Graphic =>
  group(
    cloth(w, h, lampX, h * 0.55, w * 0.72),
    d => `<rect y="80" width="${w}" height="20" opacity=".55" ${d.blur(5)}/>`,
    d =>
      `<path d="M112 88H${w}V66H92Z" fill="${d.lin([
        [0, '#083E32'],
        [0.7, '#1C8268'],
        [1, '#2FA888'],
      ])}"/>`,
    walnut(w, 68),
    plain(
      `<rect y="65.5" width="${w}" height="2.5" fill="#E9C27A" opacity=".55"/>` +
        [170, 260, 350].map(x => `<path d="M${x} 53l7 4-7 4-7-4Z" fill="#EDE6DA" opacity=".9"/>`).join(''),
    ),
    d => {
      // Black in the middle and brown towards the rim, so the pocket seems to have a wall.
      const hole = d.rad([
        [0, '#000'],
        [0.7, '#050302'],
        [0.86, '#1C120C'],
        [1, '#3A261A'],
      ])
      // Shadow, brass ring, dark ring and hole, from the bottom up. The centres move down by half
      // a unit each time from the brass on, so the brass shows 4 wide at the top and 3 at the
      // bottom.
      return (
        `<circle cx="70" cy="80" r="36" opacity=".6" ${d.blur(4)}/><circle cx="70" cy="78" r="34" fill="${d.lin(BRASS)}"/>` +
        `<circle cx="70" cy="78.5" r="30.5" fill="#120A06"/><circle cx="70" cy="79" r="29" fill="${hole}"/>`
      )
    },
  )

/**
 * Turns x into `W - x`, so it suits drawings that are as wide as a card: the pocket at 70 comes to
 * lie at 340.
 */
const mirrored =
  (graphic: Graphic): Graphic =>
  d =>
    `<g transform="translate(${W}) scale(-1 1)">${graphic(d)}</g>`

/**
 * Size of the cue ball on the cards. The coloured balls default to 0.86 of it, about 53.
 */
const BALL = 62
/**
 * The number -1 goes with a colour handed over as the last argument; balls with a number of their
 * own go without it.
 */
const red = (x: number, y: number, size = BALL * 0.86) => lyingBall(-1, x, y, size, SNOOKER[0])
/** 1 yellow, 2 green, 3 brown, 4 blue, 5 pink, 6 black. */
const colour = (n: number, x: number, y: number, size = BALL * 0.86) => lyingBall(-1, x, y, size, SNOOKER[n])
const white = (x: number, y: number, size = BALL) => lyingBall(-1, x, y, size, '#F6EFDD')

/**
 * (x, y) is the coin's centre: it is drawn around the middle of its own square, which is then
 * moved back by half the size. The shadow lies a little to the right and below.
 */
const coinAt = (x: number, y: number, size = 50): Graphic =>
  group(
    d =>
      `<ellipse cx="${x + 3}" cy="${y + 7}" rx="${size * 0.42}" ry="${size * 0.4}" opacity=".5" ${d.blur(3)}/>`,
    place(x - size / 2, y - size / 2, coin(size / 2, size / 2, size)),
  )

/** The path of a moving coin. */
const track = (path: string): Graphic =>
  plain(
    `<path d="${path}" fill="none" stroke="#FFE9BC" stroke-opacity=".7" stroke-width="4" stroke-dasharray="1 11" stroke-linecap="round"/>`,
  )

/**
 * The glow of 34 is placed so that its middle, at (x + 31, y - 27), falls on the end of the fuse
 * at (x + 30, y - 26).
 */
const bomb = (x: number, y: number): Graphic =>
  group(
    lyingBall(-1, x, y, 60, '#1A1614'),
    plain(
      `<path d="M${x + 13} ${y - 18}q7-12 17-8" fill="none" stroke="#C2B196" stroke-width="4" stroke-linecap="round"/>`,
    ),
    place(x + 14, y - 44, glow(34, '#FFB83A')),
  )

/**
 * A beam between two posts, drawn as the same line twice: broad, red and blurred below, thin and
 * pale above.
 */
const laser =
  (x1: number, y1: number, x2: number, y2: number): Graphic =>
  d => {
    const line = `M${x1} ${y1}L${x2} ${y2}`
    const post = (x: number, y: number) =>
      `<circle cx="${x}" cy="${y}" r="11" fill="${d.lin(BRASS)}"/><circle cx="${x}" cy="${y}" r="5" fill="#FF5A40"/>`
    // The posts come last and cover the blunt ends of the beam.
    return (
      `<path d="${line}" stroke="#FF3A24" stroke-width="16" opacity=".7" ${d.blur(5)}/><path d="${line}" stroke="#FFD8CC" stroke-width="4"/>` +
      post(x1, y1) +
      post(x2, y2)
    )
  }

/** Lightning that strikes down at a point. */
const bolt = (x: number, y: number): Graphic =>
  group(
    place(x - 70, y - 75, glow(120, '#9FE8FF', 0.8)),
    plain(
      `<path d="M${x + 14} ${y - 72}L${x - 22} ${y - 8}H${x + 2}L${x - 30} ${y + 34}L${x + 32} ${y - 26}H${x + 8}L${x + 40} ${y - 72}Z" fill="#E8FBFF" stroke="#2A8FC0" stroke-width="3" stroke-linejoin="round"/>`,
    ),
  )

/**
 * A rack with its tip at (x, y): row j holds j + 1 balls and is centred under the tip. Rows lie
 * 0.88 of a step apart, near the 0.87 of balls that touch. Four rows from (300, 126) with a step
 * of 32 end at x = 252 to 348 and y of about 210.
 */
const triangle = (rows: number, x: number, y: number, step: number): Graphic[] =>
  Array.from({ length: rows }, (_, j) =>
    Array.from({ length: j + 1 }, (_, i) => red(x + (i - j / 2) * step, y + j * step * 0.88, step * 1.2)),
  ).flat()

/** The things lie at the right: a card has its number and stars at the left. */
const stages: Graphic[][] = [
  [white(300, 185)],
  [white(268, 232), coinAt(272, 140), coinAt(334, 146), coinAt(330, 206)],
  [white(268, 236), ...[0, 1, 2].map(i => coinAt(284 + i * 28, 184 - i * 42, 46))],
  [...[262, 340].flatMap(x => [coinAt(x, 132, 44), coinAt(x, 238, 44)]), lyingBall(3, 301, 185, BALL)],
  [track('M246 150H356'), coinAt(301, 150), white(301, 222)],
  [track('M246 128H356M246 240H356'), coinAt(274, 128), coinAt(328, 240), white(301, 184, 50)],
  [
    mirrored(corner(W, H)),
    coinAt(292, 108, 42),
    coinAt(298, 154, 42),
    coinAt(256, 128, 42),
    coinAt(258, 176, 42),
    white(322, 228),
  ],
  [coinAt(264, 140, 44), bomb(312, 176), coinAt(264, 206, 44), white(322, 240, 56)],
  [laser(248, 128, 350, 196), coinAt(330, 132, 44), white(278, 226)],
  [white(266, 140, 54), place(282, 236, cue(0, 0, 330, 16), 1, 35), place(0, 0, hand(306, 162, 96))],
  triangle(4, 300, 126, 32),
  [red(274, 160, 66), colour(6, 328, 206, 66)],
  [
    colour(1, 258, 185, 48),
    colour(3, 301, 185, 48),
    colour(2, 344, 185, 48),
    plain('<path d="M232 185H380" stroke="#fff" stroke-opacity=".4" stroke-width="3"/>'),
  ].reverse(),
  [colour(5, 300, 140, 66), ...triangle(2, 300, 192, 46)],
  [colour(4, 300, 185, 84)],
  [colour(3, 292, 150, 66), white(312, 222, 66)],
  [
    [262, 126],
    [304, 164],
    [344, 122],
    [262, 206],
    [342, 216],
    [300, 248],
  ].map(([x, y]) => red(x, y, 48)),
  [colour(6, 278, 148, 70), white(326, 224, 62)],
  // The mini-games.
  [
    ...['1352', '243', '5124'].flatMap((row, j) =>
      [...row].map((n, i) => lyingBall(-1, 226 + i * 36 + (j % 2) * 18, 88 + j * 32, 44, BALLS[Number(n)])),
    ),
    star(280, 120, 19),
    track('M262 238L284 184'),
    lyingBall(-1, 262, 238, 52, BALLS[2]),
  ],
  [
    ...['2151', '3115', '5232', '1523'].flatMap((row, j) =>
      [...row].map((n, i) => lyingBall(-1, 228 + i * 38, 98 + j * 38, 44, BALLS[Number(n)])),
    ),
    plain(
      '<path d="M266 98V136H304L342 98" fill="none" stroke="#FFF6DC" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"/>',
    ),
  ],
  [
    lyingBall(-1, 245, 205, 78, BALLS[2]),
    lyingBall(-1, 323, 205, 78, BALLS[2]),
    lyingBall(-1, 284, 136, 78, BALLS[5]),
  ],
  [lyingBall(3, 236, 112, 60), white(256, 212, 70), bolt(304, 176)],
  [
    track('M232 190Q236 90 330 100M250 228Q340 240 336 130'),
    lyingBall(1, 234, 136, 54),
    lyingBall(3, 332, 106, 54),
    white(250, 222, 62),
    bolt(296, 186),
  ],
]

/** Wide button: cloth and balls at the left, calm at the right, where text stands. */
const wide = (hue: [string, string], things: Graphic, w = 636): Graphic =>
  group(
    d => {
      // Runs mainly from left to right with a slight slant, so the lighter colour lies behind the
      // balls and the darker one where text stands.
      const ground = d.lin(
        [
          [0, hue[0]],
          [1, hue[1]],
        ],
        'x2="1" y2=".4"',
      )
      return `<rect width="${w}" height="198" rx="24" fill="${ground}"/>`
    },
    d =>
      `<g ${d.clip(`<rect width="${w}" height="198" rx="24"/>`)}>${group(place(-60, -60, faded(0.4, glowOval(420, 320, '#fff'))), things)(d)}</g>`,
    d =>
      `<rect x="1.5" y="1.5" width="${w - 3}" height="195" rx="22.5" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`,
  )

/**
 * In the order of `img_gpgame1` to `img_gpgame4`. Where there are two balls, the smaller one comes
 * first, so that the bigger one overlaps it.
 */
const gameKeys: Graphic[] = [
  // Beside this ball, scripts show those of the three classic games.
  wide(['#17876E', '#062E25'], lyingBall(0, 110, 104, 150)),
  wide(['#C2402C', '#4A0F0E'], group(lyingBall(3, 190, 120, 92), lyingBall(1, 95, 100, 150))),
  wide(['#2C93A2', '#0A3038'], group(lyingBall(10, 190, 120, 92), lyingBall(2, 95, 100, 150))),
  wide(['#7E52B4', '#28124A'], group(lyingBall(12, 190, 120, 92), lyingBall(4, 95, 100, 150))),
]

const spotlights: Graphic = d => {
  const beam: Stop[] = [
    [0, '#FFF3D0', 0.55],
    [1, '#FFF3D0', 0],
  ]
  // One blur shared by the beams and their pools of light.
  const soft = d.blur(7)
  // The middle of a button 636 wide and 228 to either side. A beam starts at y = -20, above the
  // picture, so its blurred upper end is cut away; it widens from 24 to 170.
  return [90, 318, 546]
    .map(
      x =>
        `<path d="M${x - 12}-20H${x + 12}L${x + 85} 198H${x - 85}Z" fill="${d.lin(beam)}" ${soft}/>` +
        `<ellipse cx="${x}" cy="172" rx="92" ry="20" fill="#FFF3D0" opacity=".16" ${soft}/>`,
    )
    .join('')
}

/** The table's far end, seen by somebody who stands at the other one. */
const farEnd: Graphic = d => {
  const wood = d.lin([
    [0, '#8A4E28'],
    [0.12, '#5A2E16'],
    [1, '#2A140A'],
  ])
  const cushion = d.lin([
    [0, '#0A4638'],
    [1, '#1F8F73'],
  ])
  // The light on the cloth is centred a little above its middle and falls off towards the edges.
  const bed = d.rad(
    [
      [0, '#34BE98'],
      [0.5, '#15806A'],
      [1, '#063A2E'],
    ],
    'cx=".5" cy=".42" r=".62"',
  )
  // A far pocket, flattened because it is seen at a slant. The dark ellipse is smaller and sits 1
  // lower, which leaves more brass at the back.
  const hole = (x: number) =>
    `<ellipse cx="${x}" cy="270" rx="17" ry="9.5" fill="${d.lin(BRASS)}"/><ellipse cx="${x}" cy="271" rx="14" ry="7.5" fill="#050302"/>`
  const sights = [130, 200, 270].map(x => `<path d="M${x} 258.5l5 2.5-5 2.5-5-2.5Z" fill="#EDE6DA"/>`)
  // Shadow, rail, cushion and cloth are trapezoids laid inside one another, so the order matters.
  // Their near edges lie at the picture's lower end, 402 or beyond, and the rail reaches past both
  // sides, so the table seems to go on towards the viewer. The pockets come last, at 76 and 324,
  // equally far from the middle at 200.
  return (
    `<path d="M44 262H356L470 410H-70Z" opacity=".6" ${d.blur(9)}/><path d="M56 254H344L456 402H-56Z" fill="${wood}"/>` +
    `<path d="M56 254H344" stroke="#FFC98A" stroke-opacity=".7" stroke-width="1.5"/>${sights.join('')}` +
    `<path d="M72 267H328L424 402H-24Z" fill="${cushion}"/><path d="M84 280H316L398 402H2Z" fill="${bed}"/>${hole(76)}${hole(324)}`
  )
}

/** Lamps in a row over the table. */
const lamps = (count: number): Graphic =>
  group(
    ...Array.from({ length: count }, (_, i) => {
      // Keeps the row centred on 200: one lamp hangs there, four hang at 74, 158, 242 and 326.
      const x = 200 + (i - (count - 1) / 2) * 84
      // The glow of 180 is centred on the lamp's opening at y = 112, since 22 + 90 = 112, and lies
      // behind the shade.
      return group(place(x - 90, 22, glow(180, '#FFD98A', 0.8)), d => {
        // Brightest at 40% of the width and darker to both sides, so the shade looks round.
        const shade = d.lin(
          [
            [0, '#0A4A38'],
            [0.4, '#1F8A6A'],
            [1, '#062A20'],
          ],
          'x2="1" y2="0"',
        )
        return (
          `<path d="M${x} 0V86" stroke="#1A0E08" stroke-width="2.5"/><path d="M${x - 35} 112C${x - 32} 96 ${x - 14} 86 ${x} 86S${x + 32} 96 ${x + 35} 112Z" fill="${shade}"/>` +
          `<ellipse cx="${x}" cy="112" rx="35" ry="5.5" fill="#FFF6DC" stroke="${d.lin(BRASS)}" stroke-width="2.5"/>`
        )
      })
    }),
  )

/** An online room: a piece of the lounge in a light of its own, the table in front. */
const room = (wall: string, tint: string, count: number): Graphic =>
  group(
    plain(`<image width="400" height="402" preserveAspectRatio="none" xlink:href="${wall}"/>`),
    d =>
      `<rect width="400" height="402" fill="${d.lin([
        [0, '#0B0705', 0.55],
        [0.35, tint, 0.3],
        [0.7, tint, 0.45],
        [1, '#0B0705', 0.8],
      ])}"/>`,
    lamps(count),
    farEnd,
    lyingBall(8, 160, 318, 54),
    lyingBall(3, 244, 304, 47),
    lyingBall(0, 214, 356, 62),
  )

/** A piece of the lounge's wall from `left` on, as a picture within a drawing. */
async function wallFrom(panorama: Buffer, left: number): Promise<string> {
  // The panorama must be at least 470 high and reach 470 beyond `left`, or sharp refuses to cut.
  // The piece becomes 800 by 800 pixels, twice the 400 units it fills in `room`.
  const piece = sharp(panorama).extract({ left, top: 0, width: 470, height: 470 }).resize(800)
  // Multiplies the brightness by 1.35 before the tint darkens it again. Light compression saves
  // time, as these bytes only pass into the drawing.
  const bright = await piece.linear(1.35).png({ compressionLevel: 1 }).toBuffer()
  // The picture is embedded as text, so the SVG needs no file beside it.
  return `data:image/png;base64,${bright.toString('base64')}`
}

/**
 * The cues start at x = 62 and at 348, which is 410 - 62, and their angles of -40 and -140 degrees
 * mirror each other, so they cross in the middle. Fading them as a group keeps the crossing from
 * showing through.
 */
const famous: Graphic = group(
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

export async function build(out: Output): Promise<void> {
  const file = (name: string) => `images/stages/${name}.png`
  for (const [i, things] of stages.entries()) {
    // Two digits, counted from 1: the first card is 01 and the tenth 10.
    const number = `${i + 1}`.padStart(2, '0')
    // The corner comes first, so the things lie on it. The card with the mirrored corner lays that
    // one over this.
    await writeImage(file(`icon_stage${number}`), W, H, group(corner(W, H), ...things), out)
  }
  await writeImage(file('icon_stage_vs'), W, H, famous, out)
  for (const [i, graphic] of gameKeys.entries())
    await writeImage(file(`img_gpgame${i + 1}`), 636, 198, graphic, out)
  // This button is 635 wide, not 636. The plate and the file have to agree on it, or the right
  // edge would be cut or leave a gap.
  const king = wide(['#12705A', '#041F19'], group(spotlights, ...triangle(3, 92, 62, 44)), 635)
  await writeImage(file('bg_over147king'), 635, 198, king, out)
  const panorama = await lounge()
  // Where each room's piece of the panorama begins, in pixels, and the colour of its light.
  const rooms: [left: number, tint: string][] = [
    [2060, '#7A3E16'],
    [1560, '#1F6A72'],
    [3080, '#8A2418'],
    [2590, '#5A30A8'],
  ]
  // The number in the file name is also the number of lamps: the first room has one, the fourth
  // has four.
  for (const [i, [left, tint]] of rooms.entries()) {
    const graphic = room(await wallFrom(panorama, left), tint, i + 1)
    await writeImage(file(`img_pvproom${i + 1}`), 400, 402, graphic, out)
  }
}
