/*
 * Describes an elderly sitter with a topknot, beard and moustache in a dark silk robe. Hair, beard
 * and moustache share one grey, while the brows have their own. `onHead` needs `head` to fit the
 * beard and moustache, and `onBody` uses `body` to place a row of brass fastenings down the front.
 */
import { beard, moustache } from '../parts/beards.ts'
import { brass, silk } from '../parts/body.ts'
import { stand } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bun, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import { limb } from '../render/sdf.ts'

export const person: Person = {
  background: '#5a4c34',
  turn: -0.24,
  face: {
    skin: '#d9a07a',
    iris: '#3a2213',
    eye: 0.2,
    lid: 0.34,
    under: 0.45,
    brows: '#d8d2c6',
    brow: [0.3, 0.36, 0.24, 0.062],
    nose: 1.2,
    noseLong: 1.15,
    lips: 0.3,
    age: 0.8,
    blush: 0.5,
    ears: 1.15,
    smile: 0.8,
  },
  build: { wide: 0.96, belly: 0.2 },
  onHead({ head }) {
    const grey = '#cfc8bb'
    // The gathering point lies 0.1 below the centre of the bun, so the bun covers the place where
    // the locks meet.
    const locks = [...gathered([0, 1.04, -0.3], { front: 6, count: 22 }), ...bun([0, 1.14, -0.3], 0.2, 7)]
    return [
      new Hair(locks, crop(0.03, hairline(0.74, 0.3))).part(grey),
      beard(head, grey, { thick: 0.07, low: -1.62, cheek: -0.08 }),
      moustache(head, grey, { long: 0.36, up: -0.12, thick: 0.055 }),
    ]
  },
  onBody({ body }) {
    // Four fastenings at y = -1.85, -2.09, -2.33 and -2.57, each giving two parts, hence
    // `flatMap`. The depth is asked for anew at each height, so the row follows the belly. The bar
    // sits 0.025 behind the knot, and the knot's larger radius of 0.042 lets it stand out in
    // front.
    const knots = [0, 1, 2, 3].flatMap(i => {
      const [, y, z] = body.front(0, -1.85 - i * 0.24, 0.05)
      const bar = limb([-0.14, y, z - 0.025], [0.14, y, z - 0.025], 0.02)
      const knot = limb([0, y, z], [0, y, z + 0.01], 0.042)
      return [
        { field: bar, material: brass, around: [0, y, z, 0.2] as const },
        { field: knot, material: brass, around: [0, y, z, 0.1] as const },
      ]
    })
    return [
      body.garment(0.03, silk('#4a2416'), (_x, y) => y + 1.4),
      stand(body, silk('#c89a4a'), 0.02),
      body.strip(0.042, silk('#3a1a10'), (x, _y, z) => Math.max(Math.abs(x) - 0.02, -z)),
      ...knots,
    ]
  },
}
