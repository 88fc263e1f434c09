/*
 * Defines a woman whose curls are one noisy solid instead of single locks, with brass rings and a
 * yellow top.
 */
import { earrings } from '../parts/accessories.ts'
import { brass, cloth } from '../parts/body.ts'
import { scoop } from '../parts/clothes.ts'
import { hairline, hairMaterial } from '../parts/hair.ts'
import { rgb } from '../render/material.ts'
import type { Person } from '../render/person.ts'
import { noise } from '../render/sdf.ts'

/**
 * Made once here, because the field below calls it for each point near the hair.
 */
const line = hairline(0.62, 0.2, -0.3, -0.7)

/** A cloud of curls, large rings, a sunny shirt. */
export const person: Person = {
  background: '#8a3a6a',
  turn: -0.24,
  lean: 0.04,
  face: {
    skin: '#84492c',
    slim: 0.95,
    jaw: 0.92,
    eye: 0.225,
    iris: '#3a1e10',
    lash: 0.7,
    brows: '#140b08',
    brow: [0.375, 0.42, 0.31, 0.032],
    nose: 1.05,
    open: 0.6,
    smile: 1.15,
    lips: 1.05,
    lipstick: '#a8303c',
    neck: 0.23,
  },
  build: { wide: 0.84, bust: 0.7 },
  onHead: () => [
    {
      field: (x, y, z) => {
        const d = Math.sqrt(x * x * 0.92 + (y - 0.34) ** 2 + (z + 0.2) ** 2) - 1.06
        // Far points skip the costly noise. The curl weights add up to 0.16, so noise of at most 1
        // cannot push the surface out to 0.25.
        if (d > 0.25) return d - 0.1
        const curls = 0.09 * noise(x * 7, y * 7, z * 7) + 0.07 * noise(x * 15 + 3, y * 15, z * 15)
        // The angle is 0 degrees in front, 90 at the side and 180 behind, alike for left and
        // right. The result is positive below the hairline, which cuts the hair away from the
        // face.
        const edge = line((Math.atan2(Math.abs(x), z + 0.06) * 180) / Math.PI) - y
        return Math.max(Math.max(d, z - 0.62) - curls, edge) * 0.7
      },
      material: { ...hairMaterial(rgb('#22120c')), rough: 0.7, shine: 0.04, fuzz: 0.6, relief: undefined },
      around: [0, 0.34, -0.2, 1.3],
    },
    ...earrings(brass, 0.17),
  ],
  onBody: ({ body }) => [body.skin('#84492c'), body.garment(0.03, cloth('#f0b41e'), scoop(0.52))],
}
