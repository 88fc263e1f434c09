/*
 * Composes the picture of an invitation in layers: a cut of the lounge, three people, the table
 * drawn in front of them, a dark veil from the left, and the logo on top. The drawn layers are
 * turned into PNG buffers by one helper, so that sharp can stack them with the finished pictures.
 */
import sharp from 'sharp'
import { BRASS } from '../draw/colours.ts'
import { type Graphic, group, place } from '../draw/svg.ts'
import { cloth, lyingBall } from '../draw/table.ts'
import { draw } from '../sheet.ts'
import type { Target } from '../target.ts'

/**
 * The output's file name carries this size as well.
 */
const [W, H] = [1200, 628]
const POOL = 'public/pool/ixo/Pool'
/** Who stands behind the table: picture, size, left edge, top. */
const guests: [code: string, size: number, left: number, top: number][] = [
  ['Ch16', 430, 360, 108],
  ['Ch14', 430, 800, 112],
  ['Ch15', 500, 560, 40],
]

/** The far rail of the table and the balls before it. */
const table = (): Graphic =>
  group(
    place(0, 526, cloth(W, 102, 740, -30, 760)),
    d => {
      const wood = d.lin([
        [0, '#8A5228'],
        [0.3, '#4A2612'],
        [1, '#2A140A'],
      ])
      const cushion = d.lin([
        [0, '#2BB08C'],
        [1, '#0A4A3B'],
      ])
      const sights = [200, 420, 640, 860, 1080]
        .map(x => `<path d="M${x} 481l9 6-9 6-9-6z" fill="#F7F0DF" opacity=".85"/>`)
        .join('')
      // From top to bottom: the brass line at 466, wood down to 508, the cushion down to 526,
      // where the cloth begins, and a blurred shadow on the cloth.
      return (
        `<rect y="468" width="${W}" height="40" fill="${wood}"/><rect y="466" width="${W}" height="3" fill="${d.lin(BRASS)}"/>${sights}` +
        `<rect y="508" width="${W}" height="18" fill="${cushion}"/><rect y="526" width="${W}" height="16" opacity=".45" ${d.blur(5)}/>`
      )
    },
    ...[
      [3, 470, 572, 78],
      [8, 552, 582, 84],
      [1, 640, 574, 80],
      [-1, 920, 580, 84],
      [12, 1080, 566, 74],
    ].map(([n, x, y, size]) => lyingBall(n, x, y, size, n < 0 ? '#F6EFDD' : undefined)),
  )

/**
 * Runs from left to right: opaque at the edge, 0.55 at x = 360 and clear from x = 528, so the logo
 * stands on dark and most of the table stays bright.
 */
const shade: Graphic = d =>
  `<rect width="${W}" height="${H}" fill="${d.lin(
    [
      [0, '#140E0B'],
      [0.3, '#140E0B', 0.55],
      [0.44, '#140E0B', 0],
    ],
    'x2="1" y2="0"',
  )}"/>`

async function layer(graphic: Graphic, w = W, h = H): Promise<Buffer> {
  const { data, width, height } = await draw(w, h, graphic, 1)
  return sharp(data, { raw: { width, height, channels: 4 } })
    .png()
    .toBuffer()
}

/** What a friend sees who is invited: the game's name, and people at the table in the lounge. */
export const invitation: Target = {
  name: 'invitation',
  sources: [
    'art/people/invitation.ts',
    'art/draw',
    'art/sheets/lettering.ts',
    `${POOL}/mesh/look/lounge.webp`,
    ...guests.map(([code]) => `${POOL}/images/Story/${code}_512.png`),
  ],
  async build(out) {
    const { logo } = await import('../sheets/lettering.ts')
    // At 942 high the picture leaves room for the cut below, which ends at 120 + 628 = 748; its
    // width has to reach 200 + 1200 = 1400.
    const lounge = await sharp(`${POOL}/mesh/look/lounge.webp`)
      .resize({ height: H * 1.5 })
      .toBuffer()
    // Later guests lie over earlier ones, so Ch15, from 560 to 1060, overlaps both others.
    const people = await Promise.all(
      guests.map(async ([code, size, left, top]) => ({
        input: await sharp(`${POOL}/images/Story/${code}_512.png`).resize(size).png().toBuffer(),
        left,
        top,
      })),
    )
    const picture = sharp(lounge)
      .extract({ left: 200, top: 120, width: W, height: H })
      .composite([
        ...people,
        { input: await layer(table()), left: 0, top: 0 },
        { input: await layer(shade), left: 0, top: 0 },
        { input: await layer(logo('en', 406, 156), 406, 156), left: 44, top: 170 },
      ])
    await out.file(
      '../images/avt/1200x628.png',
      await picture.png({ palette: true, quality: 92, dither: 0.8 }).toBuffer(),
    )
  },
}
