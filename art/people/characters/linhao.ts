/*
 * Describes a sitter in a yellow hooded top with headphones over tousled hair. `onHead` merges
 * loose locks and a fringe into one hair part and adds the headphones after it. `onBody` makes the
 * top, the roll of cloth round the neck and two cords, all three hung on fixed heights.
 */
import { headphones } from '../parts/accessories.ts'
import { cloth, dull, gloss } from '../parts/body.ts'
import { roll } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fringe, tousled } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import { limb } from '../render/sdf.ts'

export const person: Person = {
  background: '#8a5a10',
  turn: 0.26,
  face: {
    skin: '#e2a67a',
    slim: 0.95,
    iris: '#3f2413',
    lid: 0.4,
    brows: '#14100e',
    brow: [0.365, 0.38, 0.29, 0.046],
    nose: 0.95,
    smile: 1.1,
    wide: 0.25,
  },
  build: { wide: 0.94 },
  onHead() {
    const locks = [
      ...tousled({ count: 30, low: 40, long: 26, lift: 0.13, thick: 0.09 }),
      ...fringe({ low: 31, sweep: 18, count: 8, thick: 0.075, lift: 0.1 }),
    ]
    return [
      new Hair(locks, crop(0.05, hairline(0.58, 0.1, -0.2))).part('#16110f'),
      ...headphones(gloss('#191412', 0.22), gloss('#e8a63e', 0.2), 1.08),
    ]
  },
  onBody({ body }) {
    const yellow = cloth('#e8a51e', { deep: 1.4 })
    // Each end is placed by `body.front`, so the cords follow the chest whatever the build. The
    // term s * 0.06 makes them uneven: one ends at y = -2.26, the other at -2.14. `as const` keeps
    // `around` a tuple of four; without it the type would widen to an array of numbers.
    const cords = [1, -1].map(s => {
      const a = body.front(s * 0.17, -1.72, 0.08)
      const b = body.front(s * 0.19, -2.2 - s * 0.06, 0.07)
      return { field: limb(a, b, 0.02), material: dull('#f4ecdc'), around: [a[0], -1.95, a[2], 0.5] as const }
    })
    return [
      body.garment(0.06, yellow, (_x, y) => y + 1.5),
      roll(yellow, 0.46, 0.14, -1.34, { lean: 0.3, back: 0.14 }),
      ...cords,
    ]
  },
}
