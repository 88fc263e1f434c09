/*
 * Describes a sitter in a red shirt under an open leather jacket. `face` and `build` hold plain
 * settings, `onHead` returns one hair part made of brushed locks over a cropped cap, and `onBody`
 * lists the clothes from the skin outwards. The skin colour appears in `face` and again in
 * `body.skin`, and the two must match or the neck will differ from the face.
 */
import { cloth, leather } from '../parts/body.ts'
import { jacket, scoop } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { brushed } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#7a1c14',
  turn: -0.27,
  face: {
    skin: '#dc9f74',
    slim: 0.95,
    jaw: 1.06,
    chin: 0.04,
    iris: '#5f7a3a',
    lid: 0.44,
    brows: '#22140d',
    brow: [0.27, 0.35, 0.33, 0.052],
    raised: -0.05,
    nose: 1.05,
    noseLong: 1.1,
    smile: 0.9,
    wide: 0.25,
    stubble: 0.6,
    neck: 0.31,
  },
  build: { wide: 1.06 },
  onHead() {
    return [
      new Hair(
        brushed({ sweep: -20, high: 0.34, wild: 0.1, count: 9, tip: 0.12 }),
        crop(0.03, hairline(0.6, 0.22, -0.2)),
      ).part('#2c180e'),
    ]
  },
  onBody({ body }) {
    return [
      body.skin('#dc9f74'),
      body.garment(0.025, cloth('#b8241c'), scoop(0.42)),
      ...jacket(body, leather('#1a1514'), leather('#221c1a'), { half: 0.42, low: -2.8, wide: 0.22 }),
    ]
  },
}
