/*
 * Describes a sitter with short tousled hair, earrings, a choker and a magenta leather jacket. The
 * face starts from the shared `girl` settings and overrides some of them. `onBody` goes from skin
 * to top to jacket, then adds the choker around the neck.
 */
import { earrings } from '../parts/accessories.ts'
import { cloth, dull, leather, silver } from '../parts/body.ts'
import { jacket, scoop } from '../parts/clothes.ts'
import { girl } from '../parts/faces.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fringe, tousled } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

/**
 * `girl` has to stay first in `face`: later keys win, so spreading it last would undo the settings
 * given here.
 */
export const person: Person = {
  background: '#8a1658',
  turn: 0.28,
  nod: -0.04,
  face: {
    ...girl,
    skin: '#e8ae88',
    jaw: 0.96,
    eye: 0.215,
    iris: '#6a4a8a',
    lid: 0.44,
    lash: 0.8,
    slant: 0.14,
    brows: '#4a3a30',
    brow: [0.28, 0.4, 0.4, 0.034],
    raised: 0.04,
    smile: 0.8,
    lips: 0.9,
    lipstick: '#b81a50',
  },
  build: { wide: 0.86, bust: 0.7 },
  onHead() {
    const locks = [
      ...fringe({ from: -30, to: 62, low: 30, sweep: 26, count: 9, thick: 0.075, lift: 0.12 }),
      ...tousled({ count: 26, low: 40, long: 30, lift: 0.1 }),
    ]
    return [
      new Hair(locks, crop(0.05, hairline(0.6, 0.1, -0.24, -0.5))).part('#d9c08a'),
      ...earrings(silver, 0.11),
    ]
  },
  onBody({ body }) {
    // The choker is a band 0.07 high whose middle is y = -1.25 - 0.2z, so it dips in front. Having
    // no limit on z, it goes all the way round.
    return [
      body.skin('#e8ae88'),
      body.garment(0.03, cloth('#17131a'), scoop(0.52)),
      ...jacket(body, leather('#a81a62'), leather('#8a1250'), { half: 0.46, low: -2.9, wide: 0.16 }),
      body.strip(0.022, dull('#120d10'), (_x, y, z) => Math.abs(y + 1.25 + 0.2 * z) - 0.035),
    ]
  },
}
