import { readdir, readFile } from 'node:fs/promises'
import sharp from 'sharp'
import { ball } from '../draw/balls.ts'
import { BRASS, GOLD, SNOOKER } from '../draw/colours.ts'
import { emblem, struck } from '../draw/icons.ts'
import { disc } from '../draw/keys.ts'
import { glow, glowOval, rays } from '../draw/light.ts'
import { emptyDisc, star } from '../draw/signs.ts'
import { faded, group, type Ink, place, plain, round, type Stop } from '../draw/svg.ts'
import { cloth, lyingBall, tableFromAbove } from '../draw/table.ts'
import type { Family, Out } from '../forms.ts'
import { writeImage, writePhoto } from '../sheet.ts'
import { words } from '../type/words.ts'
import { logo } from './lettering.ts'

const GAME = 'ixo/Pool/images'

/** The computer as a player: a cue ball with a visor, on a dark ground. */
const robot: Ink = group(
  d =>
    `<rect width="128" height="128" fill="${d.rad(
      [
        [0, '#2E6670'],
        [1, '#0C1C20'],
      ],
      'cx=".5" cy=".35" r=".8"',
    )}"/>`,
  d =>
    `<path d="M64 30V14" stroke="${d.lin(BRASS)}" stroke-width="5"/><circle cx="64" cy="12" r="6.5" fill="#5CF0E0"/>` +
    `<rect x="9" y="56" width="14" height="30" rx="6" fill="${d.lin(BRASS)}"/><rect x="105" y="56" width="14" height="30" rx="6" fill="${d.lin(BRASS)}"/>`,
  place(4, 10, ball(-1, 120, { colour: '#F6EFDD' })),
  d => {
    const glass = d.lin([
      [0, '#2A3A40'],
      [1, '#070C0E'],
    ])
    const eye = (x: number) =>
      `<ellipse cx="${x}" cy="72" rx="8.5" ry="10.5" fill="#5CF0E0" opacity=".6" ${d.blur(3)}/><ellipse cx="${x}" cy="72" rx="6.5" ry="8.5" fill="#D6FFFA"/>`
    return (
      `<rect x="27" y="54" width="74" height="37" rx="18" fill="${glass}" stroke="${d.lin(BRASS)}" stroke-width="2.5"/>${eye(49)}${eye(79)}` +
      '<path d="M34 60q14-5 30-4" stroke="#fff" stroke-opacity=".3" stroke-width="3" fill="none" stroke-linecap="round"/>'
    )
  },
)

/** One picture of a game for lists: balls on lit cloth in a rounded square of 100. */
const game = (...balls: Ink[]): Ink =>
  group(
    d =>
      `<g ${d.clip('<rect width="100" height="100" rx="22"/>')}>${group(cloth(100, 100, 42, 30, 105), ...balls)(d)}</g>`,
    d =>
      `<rect x="1.5" y="1.5" width="97" height="97" rx="20.5" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`,
  )

const rack: [number, number, number][] = [
  [1, 50, 24],
  [11, 36, 43],
  [5, 64, 43],
  [2, 22, 62],
  [8, 50, 62],
  [14, 78, 62],
]

const games: Record<string, Ink> = {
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

const sized = (ink: Ink, from: number, to: number) => place(0, 0, ink, to / from)

const contests: [string, [string, string]][] = [
  ['sun', ['#B23A26', '#4A0F0E']],
  ['calendar-dots', ['#1F7E8C', '#0A3038']],
  ['moon-stars', ['#6C43A0', '#28124A']],
]

/** Emblem of an online room: a chip under one to four stars. */
const room = (stars: number): Ink =>
  group(
    disc(160),
    struck(emblem(['beer-bottle', 'martini', 'armchair', 'microphone-stage'][stars - 1]), 80, 70, 76, BRASS),
    ...Array.from({ length: stars }, (_, i) => star(80 + (i - (stars - 1) / 2) * 25, 122, 12.5)),
  )

/** A person who holds up a phone, seen from the side, in front of a grid on the floor. */
const person = (x: number, y: number, size: number, mirrored: boolean): Ink => {
  const way = mirrored ? -1 : 1
  return d =>
    `<g transform="translate(${x} ${y}) scale(${(way * size) / 100} ${size / 100})"><g fill="${d.lin(BRASS)}" stroke="#3A1F0A" stroke-width="1">` +
    '<circle cx="0" cy="-86" r="11"/><path d="M-10-70Q0-76 9-70L14-54 32-60 34-53 11-43 8-34 11 0H2L-1-26-5 0H-14L-12-34Z"/>' +
    '</g><rect x="32" y="-72" width="5" height="20" rx="1.6" fill="#5CC6CE" transform="rotate(-8 34 -62)"/></g>'
}

const floor: Ink = d => {
  const [cx, far] = [375, 250]
  const lines: string[] = []
  for (let i = -4; i <= 4; i++) lines.push(`M${cx + i * 40} ${far}L${cx + i * 92} 500`)
  for (let j = 0; j <= 5; j++) {
    const t = (j / 5) ** 1.5
    lines.push(`M${round(cx - 160 - 208 * t)} ${round(far + 250 * t)}H${round(cx + 160 + 208 * t)}`)
  }
  const light = d.rad([
    [0, '#2BB08C', 0.75],
    [0.7, '#0B5A48', 0.5],
    [1, '#052A22', 0],
  ])
  return `<ellipse cx="375" cy="385" rx="365" ry="135" fill="${light}"/><path d="${lines.join('')}" stroke="#9FE8CE" stroke-opacity=".45" stroke-width="2" fill="none"/>`
}

const tablet =
  (x: number, y: number, w: number): Ink =>
  d =>
    `<g transform="translate(${x} ${y})"><path d="M${-w * 0.42} 0L${w * 0.42} 0L${w * 0.56} ${w * 0.34}L${-w * 0.56} ${w * 0.34}Z" fill="#178C6E" stroke="${d.lin(BRASS)}" stroke-width="7" stroke-linejoin="round"/></g>`

const sweep =
  (s: number): Ink =>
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
    return `<path d="M${s * 0.4} 0H${s * 0.86}L${s * 0.6} ${s}H${s * 0.14}Z" fill="${light}"/>`
  }

/** Three bars of an arrow head; the picture's end meets its start. */
const chevron: Ink = plain(
  '<path d="M14 6L40 32L14 58" fill="none" stroke="#fff" stroke-width="13" stroke-linejoin="miter"/>',
)

const dimTable = (w: number, h: number): Ink =>
  group(
    plain(`<rect width="${w}" height="${h}" fill="#0B0705"/>`),
    place(w * 0.06, h * 0.1, tableFromAbove(w * 0.88, h * 0.8)),
    d => {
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

const titlePicture = (w: number, h: number): Ink =>
  group(
    dimTable(w, h),
    place(w / 2 - 300, h * 0.5 - 300, faded(0.55, glow(600, '#FFD98A'))),
    ...rack.map(([n, x, y]) => lyingBall(n, w / 2 + (x - 50) * 4.4, h * 0.5 + (y - 50) * 4.4, 154)),
    place(w / 2 - 290, h * 0.2, logo('en', 580, 223)),
  )

const edges =
  (w: number, h: number): Ink =>
  d => {
    const dark: Stop[] = [
      [0.35, '#0B0705', 0],
      [0.75, '#0B0705', 0.55],
      [1, '#0B0705', 0.92],
    ]
    return `<rect width="${w}" height="${h}" fill="${d.rad(dark, 'cx=".5" cy=".5" r=".72"')}"/>`
  }

const streakWord = (file: string, text: string, w: number, h: number, size: number, lang: 'cn' | 'en') =>
  [file, w, h, words(text, w / 2, h / 2 + size * 0.355, size, { fill: GOLD, lang, fit: w - 2 })] as const

const streak: (readonly [name: string, w: number, h: number, ink: Ink])[] = [
  [
    'icon_medalbg',
    150,
    100,
    group(place(0, 6, glowOval(150, 88, '#FFC76A')), place(25, 0, faded(0.6, rays(100, 18, 6))), d => {
      const ribbon = d.lin(
        [
          [0, '#8E161A', 0],
          [0.25, '#A81C1E', 0.95],
          [0.75, '#A81C1E', 0.95],
          [1, '#8E161A', 0],
        ],
        'x2="1" y2="0"',
      )
      return `<rect y="30" width="150" height="42" fill="${ribbon}"/>`
    }),
  ],
  ['medal_star', 30, 31, star(15, 16, 14)],
  streakWord('medal_lian', '连', 41, 37, 36, 'cn'),
  streakWord('medal_sheng', '胜', 41, 37, 36, 'cn'),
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

async function flags(out: Out): Promise<void> {
  const folder = 'node_modules/circle-flags/flags'
  for (const file of (await readdir(folder)).filter(f => /^[a-z]{2}\.svg$/.test(f))) {
    const flag = sharp(await readFile(`${folder}/${file}`)).resize(100, 100)
    const png = await flag.withMetadata({ density: 144 }).png({ palette: true, effort: 7 }).toBuffer()
    await out.file(`images/flags/${file.slice(0, 2).toUpperCase()}.png`, png)
  }
  const globe = group(
    emptyDisc(50, ['#2E8CA0', '#0C3440']),
    struck(emblem('globe-hemisphere-east'), 25, 25, 48, BRASS),
  )
  await writeImage('images/flags/World.png', 50, 50, globe, out)
}

async function build(out: Out): Promise<void> {
  await writeImage(`${GAME}/ai.png`, 128, 128, robot, out)
  await writeImage(`${GAME}/path_btn.png`, 64, 64, chevron, out)
  await writeImage('images/img_bagelit.png', 140, 140, sweep(140), out, true)
  for (const [name, ink] of Object.entries(games))
    for (const size of [64, 128, 256])
      await writeImage(`images/ixo/${name}_${size}.png`, size, size, sized(ink, 100, size), out)
  for (const [name, w, h, ink] of streak)
    await writeImage(`${GAME}/bages_cn/${name}.png`, w, h, ink, out, name === 'icon_medalbg')
  for (const [i, [icon, colours]] of contests.entries()) {
    const emblemDisc = group(emptyDisc(256, colours), struck(emblem(icon), 128, 128, 164, BRASS))
    await writeImage(`images/stages/icon_dparoom_0${i + 1}.png`, 256, 256, emblemDisc, out)
  }
  for (const stars of [1, 2, 3, 4])
    await writeImage(`images/stages/icn_pvp${stars}.png`, 160, 160, room(stars), out)
  const alone = group(floor, person(375, 500, 150, false), tablet(375, 300, 190))
  const together = group(
    floor,
    person(120, 450, 185, false),
    person(630, 450, 185, true),
    tablet(375, 350, 230),
  )
  await writeImage(`${GAME}/img_arstart.png`, 750, 530, alone, out)
  await writeImage(`${GAME}/img_ar2.png`, 750, 530, together, out)
  await writePhoto('images/cover.png', 750, 1624, titlePicture(750, 1624), out)
  await writePhoto(`${GAME}/cover.png`, 750, 1624, dimTable(750, 1624), out)
  await writePhoto(`${GAME}/cover_msk.png`, 750, 1624, edges(750, 1624), out)
  await flags(out)
}

export const pictures: Family = {
  name: 'pictures',
  sources: ['art/draw', 'art/type', 'art/sheet.ts', 'art/sheets/lettering.ts', 'art/sheets/pictures.ts'],
  build,
}
