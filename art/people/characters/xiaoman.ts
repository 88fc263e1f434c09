/*
 * Sets one person's face, build and pose by numbers, with the shared values of girl as a base that
 * later entries replace, and adds long hair with a fringe, a garment and a scarf.
 */
import { cloth, knit } from '../parts/body.ts'
import { roll } from '../parts/clothes.ts'
import { girl } from '../parts/faces.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fall, fringe } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#a8480f',
  turn: 0.24,
  lean: -0.05,
  face: {
    ...girl,
    skin: '#f2c3a2',
    iris: '#4a3a22',
    eye: 0.235,
    brows: '#4a2814',
    brow: [0.375, 0.44, 0.35, 0.028],
    smile: 1.1,
    lipstick: '#c4605a',
    blush: 0.9,
  },
  build: { wide: 0.8 },
  onHead() {
    return [
      new Hair(
        [
          ...fall({ low: -0.98, full: 0.08, face: 58, part: 0, curl: 0.05 }),
          ...fringe({ low: 24, count: 11 }),
        ],
        crop(0.04, hairline(0.64, 0.1, -0.3)),
      ).part('#5a3216'),
    ]
  },
  // The strip is the scarf's hanging end, at the front only and below y = -1.55. It is 0.34 wide
  // and drifts outward: its middle is x = 0.37 at y = -1.8 and 0.41 at y = -2.6.
  onBody({ body }) {
    const wool = knit('#e0641a', 1.7)
    return [
      body.garment(0.05, cloth('#e9dcc2'), (_x, y) => y + 1.42),
      roll(wool, 0.46, 0.16, -1.22, { lean: 0.2, back: 0.02 }),
      roll(wool, 0.52, 0.15, -1.42, { lean: 0.32, back: 0.02 }),
      body.strip(
        0.16,
        wool,
        (x, y, z) => Math.max(Math.abs(x - 0.36 + 0.05 * (y + 1.6)) - 0.17, y + 1.55, -z) * 0.9,
        0.12,
      ),
    ]
  },
}
