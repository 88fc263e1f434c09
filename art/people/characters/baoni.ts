/*
 * Defines a girl with two buns, a fringe and a knitted top, starting from the shared `girl` face
 * and overriding parts of it.
 */
import { knit } from '../parts/body.ts'
import { roll } from '../parts/clothes.ts'
import { girl } from '../parts/faces.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bun, fringe, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#a03a44',
  turn: 0.24,
  lean: -0.06,
  face: {
    ...girl,
    skin: '#f0bd98',
    iris: '#5a3013',
    brows: '#2a1610',
    brow: [0.385, 0.44, 0.33, 0.03],
    open: 0.75,
    wide: 0.25,
    smile: 1.2,
    lipstick: '#c8474a',
    blush: 0.75,
    cheeks: 1.2,
  },
  build: { wide: 0.82, bust: 0.5 },
  onHead() {
    // `s` mirrors the x positions, so one description serves both sides.
    const knots = [1, -1].flatMap(s => bun([s * 0.58, 0.95, -0.12], 0.3, 7))
    // Keeps only the locks that start on their own side: for `s` = -1, a start at x = -0.3 gives
    // 0.3 and stays, while 0.3 gives -0.3 and goes.
    const sides = [1, -1].flatMap(s =>
      gathered([s * 0.5, 0.86, -0.14], { count: 22 }).filter(l => l.points[0][0] * s > 0.02),
    )
    return [
      new Hair([...sides, ...knots, ...fringe({ low: 27, count: 11 })], crop(0.03, hairline(0.66, 0.2))).part(
        '#24130e',
      ),
    ]
  },
  onBody({ body }) {
    return [
      body.garment(0.05, knit('#e2574c'), (_x, y) => y + 1.42),
      roll(knit('#e2574c'), 0.33, 0.09, -1.38, { lean: 0.25, back: 0 }),
    ]
  },
}
