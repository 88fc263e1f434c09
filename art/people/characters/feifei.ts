/*
 * Defines a girl with glasses, two plaits and a knitted top over a cream blouse, built on the
 * shared `girl` face.
 */
import { glasses } from '../parts/accessories.ts'
import { cloth, gloss, knit } from '../parts/body.ts'
import { stand, vee } from '../parts/clothes.ts'
import { girl } from '../parts/faces.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fringe, gathered, plait } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#65509c',
  turn: -0.25,
  lean: 0.05,
  face: {
    ...girl,
    skin: '#f0c0a0',
    iris: '#6a4422',
    brows: '#3a2012',
    brow: [0.405, 0.45, 0.36, 0.028],
    eye: 0.22,
    smile: 1,
    lipstick: '#c86a62',
    blush: 0.7,
  },
  build: { wide: 0.78, bust: 0.5 },
  onHead({ head }) {
    // The plaits start close to the points where the locks below are gathered, at x = ±0.74 and
    // ±0.78 and the same height, so the hair seems to run on into them.
    const tails = [1, -1].flatMap(s => plait([s * 0.74, -0.3, -0.02], [s * 0.72, -1.75, 0.36], 0.15, 8))
    // The filter drops locks that start on the other side or within 0.02 of the middle, so the two
    // sets do not cross.
    const sides = [1, -1].flatMap(s =>
      gathered([s * 0.78, -0.3, -0.04], { count: 26 }).filter(l => l.points[0][0] * s > 0.02),
    )
    return [
      new Hair(
        [...sides, ...tails, ...fringe({ low: 29, count: 9, thick: 0.05 })],
        crop(0.03, hairline(0.66, 0.2, -0.2)),
      ).part('#40220f'),
      ...glasses(head, gloss('#3a1208', 0.15), { size: 0.275, thick: 0.026 }),
    ]
  },
  onBody({ body }) {
    // Blouse and collar share the offset 0.02, and both garments use the height -1.42; change such
    // pairs together.
    return [
      body.garment(0.02, cloth('#f4ecdc'), (_x, y) => y + 1.42),
      body.garment(0.07, knit('#8f74cc'), vee(0.3, -2.3, -1.42)),
      stand(body, cloth('#f4ecdc', { deep: 0.2 }), 0.02),
    ]
  },
}
