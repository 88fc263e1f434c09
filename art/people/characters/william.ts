/*
 * Describes a gentleman in evening dress with a top hat. The hair is just a cropped layer with no
 * locks, and shares its grey with the moustache; the brows have a colour of their own. `onBody`
 * lists the clothes from shirt to waistcoat to jacket, and the bow comes last at a fixed point in
 * front of the neck.
 */
import { topHat } from '../parts/accessories.ts'
import { moustache } from '../parts/beards.ts'
import { brass, cloth, silk } from '../parts/body.ts'
import { bow, jacket, shirt, waistcoat } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#24407a',
  turn: -0.24,
  nod: -0.04,
  face: {
    skin: '#eec0a4',
    slim: 0.9,
    jaw: 0.94,
    chin: 0.06,
    iris: '#5a7a8a',
    lid: 0.42,
    brows: '#8a8078',
    brow: [0.31, 0.39, 0.33, 0.045],
    nose: 1.05,
    noseLong: 1.3,
    wide: 0.2,
    smile: 0.9,
    age: 0.45,
  },
  build: { wide: 0.98 },
  onHead({ head }) {
    const grey = '#8d857c'
    return [
      new Hair([], crop(0.06, hairline(0.8, 0.3, -0.42, -0.56))).part(grey),
      moustache(head, grey, { long: 0.26, up: 0.05, thick: 0.045 }),
      ...topHat(silk('#14161f', 0), silk('#4a5a8a', 0)),
    ]
  },
  onBody({ body }) {
    return [
      ...shirt(body, '#f8f2e6'),
      ...waistcoat(body, cloth('#f0e8d8'), brass),
      ...jacket(body, cloth('#151b30'), silk('#0c0f1a'), { half: 0.44, low: -2.75, thick: 0.085 }),
      ...bow(cloth('#fbf6ea', { deep: 0 }), [0, -1.5, 0.38], 0.95),
    ]
  },
}
