/*
 * Describes a sitter in a mint dress with a white apron, a bow and a lace headband. The lace is a
 * hand-written distance field, negative inside, returned next to the hair. On the body the apron
 * is two strips, a bib and a pair of straps, sized from the body's width so that they follow the
 * build.
 */
import { cloth, silk } from '../parts/body.ts'
import { bow, collar } from '../parts/clothes.ts'
import { crop, Hair, hairline } from '../parts/hair.ts'
import { fall, fringe } from '../parts/hairstyles.ts'
import type { Part } from '../render/material.ts'
import type { Person } from '../render/person.ts'

export const person: Person = {
  background: '#2a8a7c',
  turn: 0.26,
  lean: -0.03,
  face: {
    skin: '#f0bf9c',
    slim: 0.94,
    jaw: 0.9,
    eye: 0.23,
    iris: '#4a2a16',
    lash: 0.6,
    brows: '#1e120e',
    brow: [0.375, 0.43, 0.33, 0.03],
    nose: 0.8,
    noseLong: 0.8,
    open: 0.4,
    smile: 1.15,
    lips: 0.75,
    lipstick: '#c23a44',
    blush: 0.6,
    neck: 0.23,
  },
  build: { wide: 0.82, bust: 0.6 },
  onHead() {
    const lace: Part = {
      field: (x, y, z) => {
        const r = Math.sqrt((x / 0.9) ** 2 + ((y - 0.12) / 1.04) ** 2)
        // The absolute cosine gives 28 scallops to a full turn, each pushing the lace outwards by
        // up to 0.035.
        const wave = 0.035 * Math.abs(Math.cos(Math.atan2(x, y) * 14))
        // Intersects three limits: a ring around the ellipse, a thin slab leaning back as it
        // rises, and y above 0.25, which leaves an arch over the head. The factor 0.8 does not
        // move the surface, as zero stays zero.
        return (
          Math.max(Math.abs(r - 0.97 - wave) * 0.9 - 0.06, Math.abs(z - 0.12 + 0.1 * y) - 0.05, 0.25 - y) *
          0.8
        )
      },
      material: cloth('#f6f0e2', { deep: 0 }),
      around: [0, 0.6, 0.1, 1.1],
    }
    return [
      new Hair(
        [
          ...fall({ low: -0.62, full: 0.12, face: 58, part: 0, curl: 0.22 }),
          ...fringe({ low: 24, count: 11 }),
        ],
        crop(0.04, hairline(0.64, 0.1, -0.3)),
      ).part('#1c1210'),
      lace,
    ]
  },
  onBody({ body }) {
    const mint = cloth('#3fb8a2')
    const white = cloth('#f6f0e2', { deep: 0.6 })
    const w = body.build.wide
    // The bib starts at y = -1.96 and widens below -2.15; the straps run down to -2, so they
    // overlap it by 0.04. They also reach back to z = -0.3, over the shoulders.
    return [
      body.garment(0.03, mint, (_x, y) => y + 1.42),
      ...collar(body, white),
      body.strip(
        0.06,
        white,
        (x, y, z) => Math.max(Math.abs(x) - 0.42 * w - 0.2 * Math.max(0, -2.15 - y), y + 1.96, -z) * 0.9,
      ),
      body.strip(
        0.055,
        white,
        (x, y, z) => Math.max(Math.abs(Math.abs(x) - 0.5 * w) - 0.09, -2 - y, -z - 0.3) * 0.9,
      ),
      ...bow(silk('#c8303a'), [0, -1.5, 0.37], 0.8),
    ]
  },
}
