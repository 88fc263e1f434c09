/*
 * Describes a sitter with pinned-up hair, a waistcoat, a bow and a cue in hand. The hair is combed
 * from guide curves on the skull, one set for each side, then joined by a bun and two loose
 * strands into one part. `onBody` passes `skin` on to the held cue along with a cloth for it.
 */
import { cloth, silk } from '../parts/body.ts'
import { bow, shirt, waistcoat } from '../parts/clothes.ts'
import { heldCue } from '../parts/cue.ts'
import { comb, crop, Hair, hairline, onSkull } from '../parts/hair.ts'
import { bun } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import type { Vec3 } from '../render/sdf.ts'

/**
 * Used for both brows and hair, so they change together.
 */
const chestnut = '#5a2410'

export const person: Person = {
  background: '#0d5a4a',
  turn: 0.28,
  face: {
    skin: '#eab795',
    slim: 0.94,
    jaw: 0.9,
    eye: 0.225,
    lash: 0.7,
    iris: '#2f8a5e',
    brows: chestnut,
    brow: [0.365, 0.41, 0.3, 0.028],
    nose: 0.8,
    noseLong: 0.85,
    lips: 0.8,
    lipstick: '#b8404a',
    neck: 0.235,
  },
  build: { wide: 0.84, bust: 0.7 },
  onHead() {
    // Guide curves for one side, s being 1 or -1. Both start near -12 (at -8 and -16), which puts
    // the parting off centre, and then run down opposite sides.
    const crown = (s: number) => [
      [
        onSkull(s * 4 - 12, 60, 0.02),
        onSkull(s * 36, 44, 0.09),
        onSkull(s * 70, 22, 0.08),
        onSkull(s * 108, 12, 0.05),
      ],
      [
        onSkull(s * 4 - 12, 70, 0.02),
        onSkull(s * 50, 62, 0.09),
        onSkull(s * 100, 44, 0.08),
        onSkull(s * 150, 30, 0.05),
      ],
    ]
    // The last point hangs free of the skull; without `as Vec3` it would be typed as an array of
    // numbers of unknown length.
    const strand = (s: number) => ({
      points: [onSkull(s * 60, 26, 0.07), onSkull(s * 68, 2, 0.08), [s * 0.74, -0.42, 0.34] as Vec3],
      thick: 0.035,
      flat: 1.6,
    })
    // The sides get different seeds, so one need not repeat the other's variation.
    const locks = [
      ...comb(crown(1), 7, { thick: 0.07, flat: 2.4, tip: 0.5 }, { seed: 3 }),
      ...comb(crown(-1), 7, { thick: 0.07, flat: 2.4, tip: 0.5 }, { seed: 4 }),
      ...bun([0, 1.06, -0.34], 0.34),
      strand(1),
      strand(-1),
    ]
    return [new Hair(locks, crop(0.035, hairline(0.66, 0.28, -0.1))).part(chestnut)]
  },
  onBody({ body, skin }) {
    return [
      ...shirt(body),
      ...waistcoat(body, cloth('#0d6a50')),
      ...bow(silk('#c0242c'), [0, -1.5, 0.36], 0.9),
      ...heldCue(skin, cloth('#efe6d4')),
    ]
  },
}
