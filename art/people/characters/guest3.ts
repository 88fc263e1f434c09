/*
 * Defines an old woman with tousled pale hair, square glasses, a cardigan and pearls.
 */
import { glasses } from '../parts/accessories.ts'
import { cloth, gloss, knit } from '../parts/body.ts'
import { pearls, vee } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fringe, tousled } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

/** A grandmother who has played for fifty years. */
export const person: Person = {
  background: '#4a6a3a',
  turn: 0.24,
  face: {
    skin: '#eebfa2',
    slim: 0.98,
    cheeks: 1.25,
    eye: 0.2,
    iris: '#5a86a0',
    lash: 0.35,
    lid: 0.46,
    brows: '#a8a098',
    brow: [0.355, 0.42, 0.33, 0.032],
    nose: 1,
    smile: 1.2,
    lips: 0.6,
    lipstick: '#b8505a',
    age: 0.8,
    blush: 0.8,
    neck: 0.25,
  },
  build: { wide: 0.88, bust: 0.6, belly: 0.3 },
  onHead({ head }) {
    // Loose locks cover the head and a separate fringe covers the forehead; both go into one
    // `Hair` and so take the same colour.
    const locks = [
      ...tousled({ count: 34, low: 30, long: 30, lift: 0.16, thick: 0.11 }),
      ...fringe({ low: 38, sweep: -20, count: 7, thick: 0.08, lift: 0.12 }),
    ]
    return [
      new Hair(locks, crop(0.1, hairline(0.66, 0.16, -0.24, -0.5))).part('#d6cfc6'),
      ...glasses(head, gloss('#7a1c3a', 0.15), { size: 0.24, square: 1, thick: 0.024 }),
    ]
  },
  // The skin repeats the colour in `face`, so change both or the neck will not match. The knit's
  // neckline is wider and deeper than the blouse's, 0.34 and -2.4 against 0.2 and -1.9, which
  // leaves the blouse showing inside it.
  onBody: ({ body }) => [
    body.skin('#eebfa2'),
    body.garment(0.02, cloth('#f4ead8'), vee(0.2, -1.9, -1.42)),
    body.garment(0.065, knit('#7a9a4a'), vee(0.34, -2.4, -1.42)),
    ...pearls(body, -1.5, 0.16, 0.042),
  ],
}
