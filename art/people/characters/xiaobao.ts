/*
 * Sets one person's face, build and pose by numbers, and adds short hair under a two-coloured cap
 * and the clothes on the body.
 */
import { ballCap } from '../parts/accessories.ts'
import { cloth, knit } from '../parts/body.ts'
import { stand } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#1c62a8',
  turn: -0.22,
  lean: 0.04,
  face: {
    skin: '#eab184',
    slim: 0.97,
    jaw: 0.96,
    cheeks: 1.35,
    eye: 0.25,
    iris: '#4d2a12',
    lid: 0.6,
    brows: '#20130d',
    brow: [0.405, 0.44, 0.35, 0.04],
    nose: 0.75,
    noseLong: 0.7,
    open: 0.7,
    wide: 0.25,
    smile: 1.3,
    lips: 0.3,
    blush: 0.8,
    ears: 1.2,
    neck: 0.21,
  },
  build: { wide: 0.72 },
  onHead() {
    return [
      new Hair([], crop(0.03, hairline(0.46, 0.1, -0.12))).part('#1e130d'),
      ...ballCap('#d42a22', '#f2ead8'),
    ]
  },
  // The garment covers the places where its region is negative, here those below y = -1.42: y =
  // -1.5 gives -0.08.
  onBody({ body }) {
    return [body.garment(0.03, cloth('#2f8fd0'), (_x, y) => y + 1.42), stand(body, knit('#f2ead8', 0.6))]
  },
}
