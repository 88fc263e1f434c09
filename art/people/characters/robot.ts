/*
 * Describes a robot whose head comes whole from `RobotHead`, so `face` and `onHead` stay empty,
 * dressed in shirt, waistcoat and bow.
 */
import { cloth, gloss, silk } from '../parts/body.ts'
import { bow, shirt, waistcoat } from '../parts/clothes.ts'
import { RobotHead } from '../parts/placeholders.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#0e5a66',
  turn: 0.22,
  lean: -0.05,
  tall: -0.14,
  face: {},
  head: face => new RobotHead(face),
  onHead: () => [],
  // The red ball has a fixed place, so it won't follow a changed build.
  onBody: ({ body }) => [
    ...shirt(body),
    ...waistcoat(body, cloth('#0d6a50')),
    ...bow(silk('#c8242c'), [0, -1.5, 0.4], 1),
    {
      field: (x, y, z) => Math.hypot(x - 0.44, y + 2.1, z - 0.42) - 0.05,
      material: gloss('#d8282c'),
      around: [0.44, -2.1, 0.42, 0.06],
    },
  ],
}
