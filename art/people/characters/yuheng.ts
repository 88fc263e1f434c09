/*
 * Sets one person's face and build by numbers, and adds a bun with a band and a pin, a moustache
 * and a goatee, and a crossed robe with collar and belt.
 */
import { goatee, moustache } from '../parts/beards.ts'
import { cloth, gloss, silk } from '../parts/body.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { bun, gathered } from '../parts/hairstyles.ts'
import type { Person } from '../render/person.ts'
import { limb } from '../render/sdf.ts'

export const person: Person = {
  background: '#2e5a68',
  turn: -0.25,
  face: {
    skin: '#e6b48e',
    slim: 0.92,
    iris: '#2c1a10',
    eye: 0.2,
    lid: 0.42,
    slant: 0.1,
    brows: '#1c1512',
    brow: [0.32, 0.4, 0.37, 0.038],
    noseLong: 1.1,
    wide: 0.2,
    smile: 0.9,
    lips: 0.4,
    age: 0.2,
  },
  build: { wide: 0.96 },
  onHead({ head }) {
    const black = '#1a1411'
    const jade = gloss('#5aa58a', 0.15)
    const pin = limb([-0.42, 1.2, -0.24], [0.42, 1.24, -0.2], 0.026)
    return [
      new Hair(
        [...gathered([0, 1.05, -0.24], { count: 26, front: 6 }), ...bun([0, 1.2, -0.22], 0.22, 7)],
        crop(0.03, hairline(0.74, 0.3, -0.1)),
      ).part(black),
      {
        // A drum of radius 0.235 and half height 0.07 about the bun's axis; taking 0.02 off the
        // distance makes these 0.255 and 0.09.
        field: (x, y, z) => Math.max(Math.hypot(x, z + 0.24) - 0.235, Math.abs(y - 1.1) - 0.07) - 0.02,
        material: cloth('#2a5a72', { deep: 0 }),
        around: [0, 1.1, -0.24, 0.4],
      },
      { field: pin, material: jade, around: [0, 1.22, -0.22, 0.5] },
      moustache(head, black, { long: 0.24, up: -0.14, thick: 0.026, count: 2 }),
      goatee(head, black, -1.42),
    ]
  },
  // The layers are listed from the skin outward, and their first numbers grow with them from 0.035
  // to 0.09; a layer put between two others needs a number between theirs.
  onBody({ body }) {
    const robe = silk('#2c5f7a', 1.1)
    const white = silk('#f2ecde', 0.2)
    // The right side lies under the left one, as the robe is worn.
    const seam = (x: number, y: number) => (x + 0.34 - 0.62 * (-1.42 - y)) * 0.85
    // Mirror image of the edge above. Both move 0.62 sideways per unit down: seam is zero at x =
    // -0.34 for y = -1.42 and at x = 0.28 for y = -2.42.
    const other = (x: number, y: number) => (-x + 0.34 - 0.62 * (-1.42 - y)) * 0.85
    return [
      body.skin('#e6b48e'),
      body.garment(0.035, robe, (x, y, z) => Math.min(other(x, y), z)),
      body.strip(0.05, white, (x, y, z) => Math.max(Math.abs(other(x, y) + 0.05) - 0.05, -z)),
      body.garment(0.065, robe, (x, y, z) => Math.min(seam(x, y), z)),
      body.strip(0.08, white, (x, y, z) => Math.max(Math.abs(seam(x, y) + 0.055) - 0.055, -z)),
      body.strip(0.09, silk('#7a2f22', 0.2), (x, y) =>
        Math.max(Math.abs(y + 2.62) - 0.12, Math.abs(x) - 0.8),
      ),
    ]
  },
}
