/*
 * Defines a person with a `Machine` head and formal clothes, closed by a small red ball on the
 * chest.
 */
import type { Person } from '../craft/person.ts'
import { Machine } from '../wardrobe/bare.ts'
import { cloth, gloss, silk } from '../wardrobe/body.ts'
import { bow, shirt, waistcoat } from '../wardrobe/dress.ts'

export const person: Person = {
  ground: '#0e5a66',
  turn: 0.22,
  lean: -0.05,
  tall: -0.14,
  face: {},
  head: face => new Machine(face),
  onHead: () => [],
  onBody: ({ body }) => [
    ...shirt(body),
    ...waistcoat(body, cloth('#0d6a50')),
    ...bow(silk('#c8242c'), [0, -1.5, 0.4], 1),
    {
      // A ball of radius 0.05; `around` repeats its centre with 0.06, so move both together.
      field: (x, y, z) => Math.hypot(x - 0.44, y + 2.1, z - 0.42) - 0.05,
      stuff: gloss('#d8282c'),
      around: [0.44, -2.1, 0.42, 0.06],
    },
  ],
}
