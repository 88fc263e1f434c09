/*
 * Describes a stout craftsman with a moustache, a pencil at the side of his head and a leather
 * apron. `onHead` builds the pencil from two tapering or straight limbs, and `onBody` puts shirt
 * and collar under the apron. Apron, straps and brass buttons are all scaled by the body's width
 * so that they stay lined up.
 */
import { moustache } from '../parts/beards.ts'
import { brass, cloth, dull, gloss, leather } from '../parts/body.ts'
import { buttons, collar } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'
import { limb } from '../render/sdf.ts'

export const person: Person = {
  background: '#6a431a',
  turn: 0.22,
  face: {
    skin: '#dc9870',
    slim: 1.08,
    jaw: 1.22,
    cheeks: 1.4,
    iris: '#4a2a14',
    eye: 0.2,
    lid: 0.46,
    brows: '#2c1a10',
    brow: [0.305, 0.36, 0.27, 0.06],
    nose: 1.45,
    smile: 1,
    blush: 0.8,
    ears: 1.1,
    neck: 0.42,
  },
  build: { wide: 1.26, belly: 1 },
  onHead({ head }) {
    const pencil = limb([0.86, 0.24, -0.2], [0.95, 0.3, 0.62], 0.032)
    // Starts 0.02 beyond the shaft in z; the rounded ends bridge that gap. The radius shrinks from
    // 0.03 to 0.004 for the point.
    const tip = limb([0.952, 0.3, 0.64], [0.958, 0.305, 0.72], 0.03, 0.004)
    return [
      new Hair([], crop(0.022, hairline(0.72, 0.34, -0.1))).part('#3a2416'),
      moustache(head, '#3a2416', { long: 0.36, up: -0.08, thick: 0.085 }),
      { field: pencil, material: gloss('#e0a41c', 0.3), around: [0.9, 0.27, 0.2, 0.55] },
      { field: tip, material: dull('#e8c898'), around: [0.95, 0.3, 0.68, 0.15] },
    ]
  },
  onBody({ body }) {
    const apron = leather('#7a4218')
    const w = body.build.wide
    // The strap's centre moves inwards as it rises: with w = 1.26 it is at 0.55 for y = -1.9 and
    // 0.50 for y = -1.4. It stops at -1.95, below the bib's top edge at -1.86, so there is no gap
    // between them.
    const strap = (x: number, y: number, z: number) =>
      Math.max(Math.abs(Math.abs(x) - 0.44 * w + 0.1 * (y + 1.9)) - 0.075, -1.95 - y, -z - 0.3) * 0.9
    return [
      body.garment(0.03, cloth('#3f6a92', { deep: 1.3 }), (_x, y) => y + 1.42),
      ...collar(body, cloth('#3f6a92', { deep: 0.3 })),
      body.strip(
        0.07,
        apron,
        (x, y, z) => Math.max(Math.abs(x) - 0.56 * w - 0.22 * Math.max(0, -2.2 - y), y + 1.86, -z) * 0.9,
      ),
      body.strip(0.06, apron, strap),
      ...[1, -1].flatMap(s => buttons(body, brass, s * 0.46 * w, -1.96, 1, 1, 0.075)),
    ]
  },
}
