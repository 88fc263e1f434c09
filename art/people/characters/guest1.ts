/*
 * Defines a broad, bearded man whose cap and plaid are computed here, while hair, beard and collar
 * come from shared parts.
 */
import { beard, moustache } from '../parts/beards.ts'
import { cloth, knit } from '../parts/body.ts'
import { collar } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'

/** Woollen cap, ginger beard, lumberjack's shirt. */
export const person: Person = {
  background: '#7a4a14',
  turn: 0.24,
  face: {
    skin: '#f0bf9e',
    iris: '#4a86a8',
    brows: '#8a4418',
    brow: [0.335, 0.38, 0.29, 0.05],
    nose: 1.15,
    open: 0.3,
    smile: 1.1,
    neck: 0.33,
  },
  build: { wide: 1.12 },
  onHead({ head }) {
    const wool = knit('#c8581c', 1.4)
    return [
      new Hair([], crop(0.03, hairline(0.6, 0.14, -0.2))).part('#8a4418'),
      {
        field: (x, y, z) => {
          // `k` is 1 on an ellipsoid around (0, 0.16, -0.08), less inside and more outside.
          const k = Math.sqrt((x / 0.87) ** 2 + ((y - 0.16) / 1.02) ** 2 + ((z + 0.08) / 0.95) ** 2)
          // The cuff adds its full 0.05 up to y + 0.12z = 0.62 and fades to nothing by about 0.69.
          const cuff = 0.05 * (1 - Math.min(1, Math.max(0, (y - 0.62 + 0.12 * z) * 14)))
          // The maximum cuts the cap off below y = 0.4 + 0.1z, so its rim sits higher in front
          // than behind.
          return Math.max((k - 1) * 0.87 - cuff, 0.4 + 0.1 * z - y) * 0.9 - 0.01
        },
        material: wool,
        around: [0, 0.6, -0.08, 1.1],
      },
      beard(head, '#a4521c', { thick: 0.09, cheek: -0.1 }),
      moustache(head, '#a4521c', { long: 0.28, up: -0.06, thick: 0.05 }),
    ]
  },
  onBody({ body }) {
    const plaid = cloth((x, y, z) => {
      // Stripes repeat every 0.25, with 44% of each dark; the 50 keeps the remainder positive.
      // Where two stripes cross, the factors multiply to 0.0625.
      const line = (v: number) => (Math.abs(((v * 4 + 50) % 1) - 0.5) < 0.22 ? 0.25 : 1)
      const dark = line(x + z * 0.4) * line(y)
      return [0.42 * dark, 0.035 * dark, 0.025 * dark]
    })
    return [body.garment(0.03, plaid, (_x, y) => y + 1.42), ...collar(body, plaid)]
  },
}
