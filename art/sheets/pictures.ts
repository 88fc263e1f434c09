/*
 * Draws the pool game's separate pictures, from small list icons to tall covers, and writes them
 * as image files. A drawing here is a function that takes a context `d`, asks it for gradients,
 * blurs and clips, and returns SVG text; `group` stacks such functions, with later ones on top.
 * The constants and helpers only describe drawings, and nothing is written until `build` passes
 * them with a path and a size to the output. `flags` works differently: it turns SVG files from an
 * installed package into PNGs, so it needs that package on disk.
 */
import { readdir, readFile } from 'node:fs/promises'
import sharp from 'sharp'
import { disc } from '../draw/buttons.ts'
import { BRASS, GOLD, SNOOKER } from '../draw/colours.ts'
import { emblem, struck } from '../draw/icons.ts'
import { glow, glowOval, rays, sweep } from '../draw/light.ts'
import { faded, type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { emptyDisc, star } from '../draw/symbols.ts'
import { cloth, lyingBall, tableFromAbove } from '../draw/table.ts'
import { writeImage, writePhoto } from '../sheet.ts'
import type { Output } from '../target.ts'
import { words } from '../text/words.ts'
import { logo } from './lettering.ts'

const GAME = 'ixo/Pool/images'

/** One picture of a game for lists: balls on lit cloth in a rounded square of 100. */
const game = (...balls: Graphic[]): Graphic =>
  group(
    d =>
      `<g ${d.clip('<rect width="100" height="100" rx="22"/>')}>${group(cloth(100, 100, 42, 30, 105), ...balls)(d)}</g>`,
    d =>
      `<rect x="1.5" y="1.5" width="97" height="97" rx="20.5" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`,
  )

/**
 * Ball number and centre in a square of 100, row by row from the top. The list icon uses these
 * places nearly as they are, while the title picture stretches them about the middle (50, 50), so
 * a change here moves the balls in both.
 */
const rack: [number, number, number][] = [
  [1, 50, 24],
  [11, 36, 43],
  [5, 64, 43],
  [2, 22, 62],
  [8, 50, 62],
  [14, 78, 62],
]

/**
 * The keys become part of the file names, so renaming one renames its three pictures. The drawings
 * are made for a square of 100 and scaled when written.
 */
const games: Record<string, Graphic> = {
  Pool: game(...rack.map(([n, x, y]) => lyingBall(n, x, y + 5, 35))),
  Pool_8Ball: game(lyingBall(8, 50, 50, 92)),
  Pool_9Ball: game(lyingBall(9, 50, 50, 92)),
  Pool_DPA: game(
    lyingBall(1, 30, 66, 46),
    lyingBall(3, 72, 70, 46),
    struck(emblem('trophy'), 50, 42, 76, GOLD),
  ),
  Pool_Snk: game(
    lyingBall(-1, 62, 32, 48, SNOOKER[5]),
    lyingBall(-1, 32, 56, 54, SNOOKER[0]),
    lyingBall(-1, 70, 66, 54, SNOOKER[6]),
  ),
}

/**
 * Scales a square drawing from side `from` to side `to`: 100 to 64 gives a factor of 0.64.
 */
const sized = (graphic: Graphic, from: number, to: number) => place(0, 0, graphic, to / from)

/**
 * Icon and the two colours of the disc behind it. The position in the list gives the number in the
 * file name, so the order matters.
 */
const contests: [string, [string, string]][] = [
  ['sun', ['#B23A26', '#4A0F0E']],
  ['calendar-dots', ['#1F7E8C', '#0A3038']],
  ['moon-stars', ['#6C43A0', '#28124A']],
]

/** Emblem of an online room: a chip under one to four stars. */
const room = (stars: number): Graphic =>
  group(
    disc(160),
    struck(emblem(['beer-bottle', 'martini', 'armchair', 'microphone-stage'][stars - 1]), 80, 70, 76, BRASS),
    ...Array.from({ length: stars }, (_, i) => star(80 + (i - (stars - 1) / 2) * 25, 122, 12.5)),
  )

/** A person who holds up a phone, seen from the side; (x, y) is between his feet. */
const person = (x: number, y: number, size: number, mirrored = false): Graphic => {
  // A factor of -1 turns x around the point between the feet, so a mirrored person keeps the same
  // footing and height.
  const way = mirrored ? -1 : 1
  // The limbs are thick strokes with round ends, not outlines: two legs, the trunk and the raised
  // arm. Coordinates are for a figure about 100 high with the feet near y = 0, and up is negative.
  const limbs: [width: number, path: string][] = [
    [8.5, 'M-1-43L7-23L3-4H7'],
    [8.5, 'M-3-43L-7-22L-13-4H-9'],
    [16, 'M0-67L-2-46'],
    [6.5, 'M1-69L12-55L26-63'],
  ]
  // Holds no colour, so the same limbs serve for the dark copy and for the brass one.
  const drawn = limbs.map(([width, path]) => `<path d="${path}" stroke-width="${width}"/>`).join('')
  return d => {
    // Measured in the figure's own units, from above the head to below the feet. With the usual
    // bounding box units the gradient would start anew on each limb.
    const light = d.lin(BRASS, 'gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="-98" y2="6"')
    // Paints the whole figure in one stroke colour. The head is a circle of radius 4.7 with a
    // stroke of 9.4: the stroke reaches 4.7 inwards and outwards, so it fills the circle and gives
    // a disc of radius 9.4, although the group has no fill.
    const body = (colour: string, more = '') =>
      `<g fill="none" stroke="${colour}" stroke-linecap="round" stroke-linejoin="round" ${more}>${drawn}<circle cx="4" cy="-88" r="4.7" stroke-width="9.4"/></g>`
    // The shadow on the floor lies outside the scaled group and therefore works in picture units:
    // size 190 gives 45.6 by 9.5 as its radii. Inside the group the dark copy comes first, shifted
    // by (-1.6, 1), so that it shows as an edge behind the brass one.
    return (
      `<ellipse cx="${x}" cy="${y}" rx="${size * 0.24}" ry="${size * 0.05}" opacity=".5" ${d.blur(3)}/>` +
      `<g transform="translate(${x} ${y}) scale(${(way * size) / 100} ${size / 100})">${body('#1A0E06', 'transform="translate(-1.6 1)"')}${body(light)}` +
      '<rect x="27" y="-76" width="4.6" height="19" rx="1.6" fill="#8FF0E6" stroke="#123F46" stroke-width="1" transform="rotate(-10 29 -66)"/></g>'
    )
  }
}

/** How much free floor a game needs, written along two of its edges. */
const twoMetres: Graphic = group(
  plain(
    '<path d="M262 266H488L560 452H190Z" fill="none" stroke="#FFE9BC" stroke-width="3.5" stroke-dasharray="13 9" stroke-linejoin="round"/>',
  ),
  words('2 m', 375, 488, 30),
  words('2 m', 574, 372, 30),
)

/**
 * A grid in perspective. Nine lines run towards the viewer, from 160 either side of the centre at
 * y = 250 to 368 either side at y = 500. The cross lines must end on the outer two of them, so 208
 * below is 368 - 160; change one slope and the other has to follow.
 */
const floor: Graphic = d => {
  const [cx, far] = [375, 250]
  const lines: string[] = []
  for (let i = -4; i <= 4; i++) lines.push(`M${cx + i * 40} ${far}L${cx + i * 92} 500`)
  for (let j = 0; j <= 5; j++) {
    // The power of 1.5 widens the gaps towards the viewer: the cross lines fall at about y = 250,
    // 272, 313, 366, 429 and 500.
    const t = (j / 5) ** 1.5
    lines.push(`M${round(cx - 160 - 208 * t)} ${round(far + 250 * t)}H${round(cx + 160 + 208 * t)}`)
  }
  // Fades to nothing at the rim, so the lit floor has no visible border.
  const light = d.rad([
    [0, '#2BB08C', 0.75],
    [0.7, '#0B5A48', 0.5],
    [1, '#052A22', 0],
  ])
  return `<ellipse cx="375" cy="385" rx="365" ry="135" fill="${light}"/><path d="${lines.join('')}" stroke="#9FE8CE" stroke-opacity=".45" stroke-width="2" fill="none"/>`
}

/** The table that will stand there. */
const ghostTable = (x: number, y: number, w: number): Graphic => {
  // The table top as a trapezoid, shrunk by `k` around its middle at 0.17 of `w`. With w = 200 and
  // k = 1 it reaches from y = 0 to 68; with k = 0.88 from about 4 to 64, which leaves an even
  // frame around the cloth.
  const top = (k: number, more: string) =>
    `<path d="M${-w * 0.42 * k} ${w * 0.17 * (1 - k)}H${w * 0.42 * k}L${w * 0.56 * k} ${w * (0.17 + 0.17 * k)}H${-w * 0.56 * k}Z" ${more}/>`
  // Two legs at the near side. They start at 0.36 of `w`, just under the front edge, which lies at
  // 0.34.
  const legs = [-0.5, 0.5].map(side => `M${w * side} ${w * 0.36}V${w * 0.52}`).join('')
  // Painted from back to front: legs, a dark copy of the top moved down by a twentieth of the
  // width to give it thickness, the wooden top with its brass edge, and the smaller cloth.
  return d =>
    `<g transform="translate(${x} ${y})"><path d="${legs}" stroke="#7A4B1C" stroke-width="${w * 0.05}" stroke-linecap="round"/>` +
    `<g transform="translate(0 ${w * 0.05})">${top(1, 'fill="#3A1C0C" stroke="#3A1C0C" stroke-width="9" stroke-linejoin="round"')}</g>` +
    `${top(1, `fill="#5E3218" stroke="${d.lin(BRASS)}" stroke-width="6" stroke-linejoin="round"`)}${top(
      0.88,
      `fill="${d.rad([
        [0, '#2BB08C'],
        [1, '#0B5A48'],
      ])}"`,
    )}</g>`
}

/** Three bars of an arrow head; the picture's end meets its start. */
const chevron: Graphic = plain(
  '<path d="M14 6L40 32L14 58" fill="none" stroke="#fff" stroke-width="13" stroke-linejoin="miter"/>',
)

/**
 * The table takes 88% of the width and 80% of the height, centred by margins of 6% and 10%. The
 * shade goes on last, because it has to darken table and ground together.
 */
const dimTable = (w: number, h: number): Graphic =>
  group(
    plain(`<rect width="${w}" height="${h}" fill="#0B0705"/>`),
    place(w * 0.06, h * 0.1, tableFromAbove(w * 0.88, h * 0.8)),
    d => {
      // The shade is weakest a little above the middle, at 0.45, and grows to 0.93 towards the
      // edges.
      const dark = d.rad(
        [
          [0, '#0B0705', 0.45],
          [0.5, '#0B0705', 0.66],
          [1, '#0B0705', 0.93],
        ],
        'cx=".5" cy=".42" r=".62"',
      )
      return `<rect width="${w}" height="${h}" fill="${dark}"/>`
    },
  )

/**
 * The rack is enlarged 4.4 times around the picture's centre. Ball 1 at (50, 24) lands 114.4 above
 * it, and the ball size 154 is the icon's 35 times 4.4, so the balls keep their spacing. Glow and
 * logo are shifted by half their widths, 300 and 290, to stand centred.
 */
const titlePicture = (w: number, h: number): Graphic =>
  group(
    dimTable(w, h),
    place(w / 2 - 300, h * 0.5 - 300, faded(0.55, glow(600, '#FFD98A'))),
    ...rack.map(([n, x, y]) => lyingBall(n, w / 2 + (x - 50) * 4.4, h * 0.5 + (y - 50) * 4.4, 154)),
    place(w / 2 - 290, h * 0.2, logo('en', 580, 223)),
  )

/**
 * A shade alone, with no ground beneath it: clear up to 0.35 of the way out, then darker towards
 * the corners.
 */
const edges =
  (w: number, h: number): Graphic =>
  d => {
    const dark: Stop[] = [
      [0.35, '#0B0705', 0],
      [0.75, '#0B0705', 0.55],
      [1, '#0B0705', 0.92],
    ]
    return `<rect width="${w}" height="${h}" fill="${d.rad(dark, 'cx=".5" cy=".5" r=".72"')}"/>`
  }

/**
 * Sets one word in the middle of its picture and returns it in the shape of a `streak` entry. Text
 * is placed by its baseline, so 0.355 of the size is added to half the height: for 30 high and
 * size 27 the baseline is at about 24.6.
 */
const streakWord = (file: string, text: string, w: number, h: number, size: number, lang: 'cn' | 'en') =>
  [file, w, h, words(text, w / 2, h / 2 + size * 0.355, size, { fill: GOLD, lang, fit: w - 2 })] as const

const streak: (readonly [name: string, w: number, h: number, graphic: Graphic])[] = [
  [
    'icon_medalbg',
    150,
    100,
    group(place(0, 0, glowOval(150, 100, '#FFC76A')), place(15, -10, faded(0.8, rays(120, 30, 6))), d => {
      // A horizontal paint that is clear at both ends and full between 22% and 78%, that is from x
      // = 33 to 117 on this ribbon of 150.
      const across = (middle: string, edge: string, alpha: number) =>
        d.lin(
          [
            [0, edge, 0],
            [0.22, middle, alpha],
            [0.78, middle, alpha],
            [1, edge, 0],
          ],
          'x2="1" y2="0"',
        )
      const gold = across('#FFE3AE', '#E9C27A', 1)
      // The sheen covers the ribbon's upper part only. The gold lines lie inside the band, which
      // ends at 27 + 46 = 73, just where the lower line of 1.5 ends.
      return (
        `<rect y="27" width="150" height="46" fill="${across('#A81C1E', '#6E0C10', 0.96)}"/>` +
        `<rect y="28" width="150" height="20" fill="${across('#fff', '#fff', 0.12)}"/>` +
        `<rect y="27" width="150" height="1.5" fill="${gold}"/><rect y="71.5" width="150" height="1.5" fill="${gold}"/>`
      )
    }),
  ],
  ['medal_star', 30, 31, star(15, 16, 14)],
  streakWord('medal_lian', '连', 41, 37, 36, 'cn'),
  streakWord('medal_sheng', '胜', 41, 37, 36, 'cn'),
  streakWord('medal_win', 'WIN', 72, 30, 27, 'en'),
  streakWord('medal_wins', 'WINS', 72, 30, 27, 'en'),
  ...Array.from({ length: 10 }, (_, n) => streakWord(`medal_num${n}`, `${n}`, 44, 51, 56, 'en')),
  [
    'like_icon',
    60,
    60,
    group(
      struck(emblem('heart'), 28, 30, 56, [
        [0, '#FFB59C'],
        [0.5, '#E03A2C'],
        [1, '#8C1014'],
      ]),
      plain(
        '<path d="M46 36V54M37 45H55" stroke="#3A1F0A" stroke-width="9" stroke-linecap="round"/><path d="M46 37V53M38 45H54" stroke="#FFE9BC" stroke-width="5" stroke-linecap="round"/>',
      ),
    ),
  ],
]

async function flags(out: Output): Promise<void> {
  // Relative to the working directory, so the build has to be started from the folder that holds
  // `node_modules`.
  const folder = 'node_modules/circle-flags/flags'
  // Takes names of exactly two small letters, such as `de.svg`; longer codes and other entries of
  // the folder are passed over.
  for (const file of (await readdir(folder)).filter(f => /^[a-z]{2}\.svg$/.test(f))) {
    const source = await readFile(`${folder}/${file}`)
    // Name and contents of the source are handed over together, so a changed flag differs from the
    // earlier one even under the same name. The inner `out` hides the outer one, and the file must
    // be written through the inner.
    await out.cached([file, source], async out => {
      const flag = sharp(source).resize(100, 100)
      // At 144 dots per inch, 100 pixels measure 50 points, which matches the 50 by 50 asked for
      // the globe below.
      const png = await flag.withMetadata({ density: 144 }).png({ palette: true, effort: 7 }).toBuffer()
      // Country codes are written in capitals: `de.svg` becomes `DE.png`.
      await out.file(`images/flags/${file.slice(0, 2).toUpperCase()}.png`, png)
    })
  }
  const globe = group(
    emptyDisc(50, ['#2E8CA0', '#0C3440']),
    struck(emblem('globe-hemisphere-east'), 25, 25, 58, BRASS),
  )
  await writeImage('images/flags/World.png', 50, 50, globe, out)
}

/** Stands for both seats of a game without accounts: a ball on crossed cues, 128 wide. Shown in a circle. */
const seatEmblem: Graphic = group(
  cloth(128, 128, 56, 44, 120),
  struck('<path d="M29 207 204 41a5 5 0 0 1 7 7L47 225a13 13 0 0 1-18-18Z"/>', 64, 64, 116, BRASS),
  struck('<path d="M227 207 52 41a5 5 0 0 0-7 7l164 177a13 13 0 0 0 18-18Z"/>', 64, 64, 116, BRASS),
  struck('<circle cx="128" cy="128" r="62"/>', 64, 62, 116, BRASS),
  plain('<circle cx="64" cy="62" r="17" fill="#3A1F0A"/>'),
  words('8', 64, 71.5, 27, { lang: 'en', shadow: false }),
)

/**
 * The pictures don't depend on each other, but they are written one after another, and a failure
 * stops those that follow.
 */
export async function build(out: Output): Promise<void> {
  await writeImage(`${GAME}/ai.png`, 128, 128, seatEmblem, out)
  await writeImage(`${GAME}/path_btn.png`, 64, 64, chevron, out)
  await writeImage('images/img_bagelit.png', 140, 140, sweep(140), out)
  for (const [name, graphic] of Object.entries(games))
    for (const size of [64, 128, 256])
      await writeImage(`images/ixo/${name}_${size}.png`, size, size, sized(graphic, 100, size), out)
  for (const [name, w, h, graphic] of streak)
    await writeImage(`${GAME}/bages_cn/${name}.png`, w, h, graphic, out)
  // The position counts from 0 and the file names from 01. The zero is a fixed part of the name,
  // so two digits hold for up to nine entries.
  for (const [i, [icon, colours]] of contests.entries()) {
    const emblemDisc = group(emptyDisc(256, colours), struck(emblem(icon), 128, 128, 164, BRASS))
    await writeImage(`images/stages/icon_dparoom_0${i + 1}.png`, 256, 256, emblemDisc, out)
  }
  // `room` picks its icon by `stars - 1` from a list of four, so the numbers have to stay within 1
  // to 4.
  for (const stars of [1, 2, 3, 4])
    await writeImage(`images/stages/icn_pvp${stars}.png`, 160, 160, room(stars), out)
  // The order is the depth: floor first, people last, so they stand in front of the table. In the
  // second picture two people face each other, the right one mirrored.
  const alone = group(floor, twoMetres, ghostTable(375, 318, 150), person(130, 470, 190))
  const together = group(floor, ghostTable(375, 322, 200), person(140, 450, 195), person(610, 450, 195, true))
  await writeImage(`${GAME}/img_arstart.png`, 750, 530, alone, out)
  await writeImage(`${GAME}/img_ar2.png`, 750, 530, together, out)
  await writePhoto('images/cover.png', 750, 1624, titlePicture(750, 1624), out)
  // The same dimmed table that lies under the title picture, at the same size, here without balls
  // and logo.
  await writePhoto(`${GAME}/cover.png`, 750, 1624, dimTable(750, 1624), out)
  await writePhoto(`${GAME}/cover_msk.png`, 750, 1624, edges(750, 1624), out)
  await flags(out)
}
