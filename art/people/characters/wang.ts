/*
 * Describes a heavy-set sitter with slicked-back hair, a thin moustache, square glasses and a
 * suit. `onHead` uses `head` to fit moustache and glasses to the face. `onBody` goes from shirt to
 * tie to jacket, then adds a pocket square in the tie's gold.
 */
import { glasses } from '../parts/accessories.ts'
import { moustache } from '../parts/beards.ts'
import { brass, cloth, silk } from '../parts/body.ts'
import { jacket, shirt, tie } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { brushed } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import { limb } from '../render/sdf.ts'

export const person: Person = {
  background: '#6e5312',
  turn: 0.24,
  face: {
    skin: '#dfa680',
    slim: 1.03,
    jaw: 1.14,
    cheeks: 1.2,
    iris: '#3a2214',
    eye: 0.195,
    lid: 0.36,
    brows: '#2a221e',
    brow: [0.305, 0.36, 0.29, 0.05],
    nose: 1.2,
    smile: 0.9,
    age: 0.55,
    neck: 0.37,
  },
  build: { wide: 1.12, belly: 0.6 },
  onHead({ head }) {
    return [
      new Hair(
        brushed({ high: 0.06, back: 60, wild: 0.01, count: 11, thick: 0.055 }),
        crop(0.04, hairline(0.68, 0.3, -0.14)),
      ).part('#3a332e'),
      moustache(head, '#2a221e', { long: 0.2, up: -0.02, thick: 0.03, count: 2 }),
      ...glasses(head, brass, { size: 0.25, square: 1, thick: 0.018 }),
    ]
  },
  onBody({ body }) {
    const grey = cloth('#34302e')
    // Takes a point on the chest rather than fixed coordinates, so the pocket square moves with
    // width and belly. It spans x - 0.09 to x + 0.07 with radii up to 0.05, well inside its
    // bounding radius of 0.2.
    const [x, y, z] = body.front(0.56, -2.0, 0.07)
    return [
      ...shirt(body, '#f4ecda'),
      ...tie(body, silk('#d09a20', 0.3)),
      ...jacket(body, grey, cloth('#3c3835'), { half: 0.34, low: -2.45 }),
      {
        field: limb([x - 0.09, y, z], [x + 0.07, y + 0.02, z - 0.02], 0.035, 0.05),
        material: silk('#d09a20'),
        around: [x, y, z, 0.2],
      },
    ]
  },
}
