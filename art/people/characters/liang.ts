/*
 * Describes a sitter in a white uniform with a peaked cap. The hair has no locks, just the cropped
 * layer, and the cap is added beside it. `onBody` lays down the tunic, collar, button strip and
 * buttons, then two shoulder boards built by hand and scaled with the body's width.
 */
import { peakedCap } from '../parts/accessories.ts'
import { brass, cloth, gloss } from '../parts/body.ts'
import { buttons, stand } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Part } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { limb, type Vec3 } from '../render/sdf.ts'

export const person: Person = {
  background: '#4a6a86',
  turn: 0.26,
  face: {
    skin: '#d9a074',
    slim: 0.95,
    jaw: 1.08,
    chin: 0.05,
    iris: '#3a2416',
    lid: 0.44,
    brows: '#17110e',
    brow: [0.26, 0.33, 0.31, 0.055],
    nose: 1.05,
    noseLong: 1.15,
    smile: 0.6,
    wide: 0.23,
    neck: 0.31,
  },
  build: { wide: 1.08 },
  onHead() {
    return [
      new Hair([], crop(0.03, hairline(0.7, 0.24, -0.16))).part('#17110e'),
      ...peakedCap(cloth('#f4efe2', { deep: 0 }), cloth('#1a2740', { deep: 0 }), gloss('#12100f', 0.14)),
    ]
  },
  onBody({ body }) {
    const white = cloth('#f4efe2')
    const navy = cloth('#1a2740', { deep: 0 })
    const w = body.build.wide
    const boards = [1, -1].map((s): Part => {
      // Centre of the board and of its bounding sphere. The far end lies 0.24 * w = 0.26 away and
      // the rounding adds 0.1, which fits within the 0.4 below; a much wider build would need a
      // larger radius.
      const at: Vec3 = [s * 0.72 * w, -1.4, -0.2]
      // A round bar 0.2 thick, which the field then trims to a flat board 0.07 thick that slopes
      // down towards the arm.
      const strap = limb([s * 0.5 * w, -1.385, -0.2], [s * 0.96 * w, -1.47, -0.2], 0.1)
      return {
        field: (x, y, z) =>
          Math.max(strap(x, y, z), Math.abs(y - at[1] + 0.16 * (Math.abs(x) - 0.72 * w)) - 0.035) * 0.9,
        material: navy,
        around: [...at, 0.4],
      }
    })
    // The strip is centred on x = 0.03, the same x the buttons get, so move both together.
    return [
      body.garment(0.04, white, (_x, y) => y + 1.42),
      stand(body, white, 0.02),
      body.strip(0.05, white, (x, _y, z) => Math.max(Math.abs(x - 0.03) - 0.05, -z)),
      ...buttons(body, brass, 0.03, -1.72, 0.24, 4, 0.06),
      ...boards,
    ]
  },
}
