/*
 * Defines a gentleman with brushed copper hair, a moustache, a monocle and evening dress.
 */
import { monocle } from '../parts/accessories.ts'
import { moustache } from '../parts/beards.ts'
import { cloth, silk } from '../parts/body.ts'
import { bow, jacket, shirt } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { brushed } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#43206a',
  turn: 0.27,
  nod: -0.05,
  face: {
    skin: '#eebfa0',
    slim: 0.9,
    jaw: 0.96,
    chin: 0.05,
    iris: '#3a78a8',
    lid: 0.36,
    under: 0.5,
    brows: '#7a3f14',
    brow: [0.32, 0.4, 0.3, 0.045],
    raised: 0.07,
    nose: 1.1,
    noseLong: 1.3,
    wide: 0.19,
    smile: 0.5,
    lips: 0.4,
  },
  build: { wide: 0.98 },
  onHead({ head }) {
    // Hair and moustache share this colour; the brows have a darker one of their own in `face`.
    const copper = '#8a4a18'
    // `moustache` gives a single part and `monocle` a list, hence the spread on one only. Both are
    // fitted to `head`.
    return [
      new Hair(brushed({ sweep: 24, high: 0.3, count: 9 }), crop(0.05, hairline(0.56, 0.12, -0.24))).part(
        copper,
      ),
      moustache(head, copper, { long: 0.42, up: 0.2, thick: 0.052 }),
      ...monocle(head),
    ]
  },
  onBody({ body }) {
    // `shirt` gets no colour here, so its default applies.
    return [
      ...shirt(body),
      ...jacket(body, cloth('#3c1c5c'), silk('#120a18')),
      ...bow(silk('#d8a22a'), [0, -1.5, 0.36], 0.95),
    ]
  },
}
