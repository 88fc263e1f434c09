/*
 * Describes a sitter with brushed-up hair, a sweatband and a striped track top. `onHead` returns
 * the hair and a hand-written band, and `onBody` stacks skin, shirt, top, zip and collar. Stripes
 * and zip are worked out from a point's position, with the stripes scaled by the body's width.
 */
import { cloth, knit, shade, silver } from '../parts/body.ts'
import { scoop, stand, vee } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { brushed } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#16479a',
  turn: 0.26,
  tall: 0.14,
  face: {
    skin: '#d99a6c',
    slim: 0.9,
    jaw: 1,
    chin: 0.05,
    iris: '#42240f',
    lid: 0.5,
    brows: '#17100d',
    brow: [0.345, 0.36, 0.28, 0.05],
    nose: 1,
    noseLong: 1.15,
    open: 0.35,
    wide: 0.25,
    neck: 0.3,
  },
  build: { wide: 1.08 },
  onHead() {
    const locks = [...brushed({ high: 0.36, back: 30, wild: 0.13, tip: 0.05, count: 10, sweep: -8 })]
    // The conditional type picks out the element type of the array `onHead` returns, so the
    // literal is checked as one part.
    const sweat: Person['onHead'] extends (f: infer _F) => (infer P)[] ? P : never = {
      field: (x, y, z) => {
        const k = Math.sqrt((x / 0.735) ** 2 + ((y - 0.13) / 0.92) ** 2 + ((z + 0.06) / 0.9) ** 2)
        // Cuts a slab out of a slightly swollen ellipsoid. The slab's middle is y = 0.5 - 0.1z, so
        // the band sits at 0.41 in front (z = 0.9) and 0.59 behind. Taking off 0.012 at the end
        // rounds the edges and thickens the band a little.
        return Math.max((k - 1) * 0.75 - 0.012, Math.abs(y - 0.5 + 0.1 * z) - 0.075) * 0.9 - 0.012
      },
      material: knit('#f4efe4', 0.6),
      around: [0, 0.5, 0, 1],
    }
    return [new Hair(locks, crop(0.035, hairline(0.6, 0.2, -0.16))).part('#1b1310'), sweat]
  },
  onBody({ body }) {
    const [blue, white] = [shade('#1c54c8', 1), shade('#f4efe4', 1)]
    const w = body.build.wide
    const stripes = cloth((x, y) => {
      // Distance from the stripe line, mirrored by `abs`. With w = 1.08 the line stays at 1.00
      // down to y = -1.75, then drifts out to 1.18 at y = -3. White falls where q is 0.023 to
      // 0.067 on either side of it, giving a pair of stripes.
      const q = Math.abs(x) - (0.93 + 0.16 * Math.max(0, (-1.75 - y) / 1.25)) * w
      return Math.abs(q - 0.045) < 0.022 || Math.abs(q + 0.045) < 0.022 ? white : blue
    })
    return [
      body.skin('#d99a6c'),
      body.garment(0.02, cloth('#f4efe4'), scoop(0.38, 0.04)),
      body.garment(0.06, stripes, vee(0.2, -2.0, -1.4)),
      body.strip(0.074, silver, (x, y, z) => Math.max(Math.abs(x) - 0.014, y + 2, -z)),
      stand(body, cloth('#1c54c8', { deep: 0.3 }), 0.06),
    ]
  },
}
