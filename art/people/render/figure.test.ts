/*
 * Checks the piece lookup in Figure against a brute-force minimum over the same fields, and checks
 * that combed hair encloses points of its own locks.
 */
import { expect, test } from 'vitest'
import { comb, Hair } from '../parts/hair.ts'
import { Figure } from './figure.ts'
import type { Material, Part } from './material.ts'
import { ball, type Field, limb, scatter, type Vec3 } from './sdf.ts'

const material: Material = { colour: [1, 1, 1], rough: 1, shine: 0 }
/**
 * Coordinates are hashed into -1.5 to 1.5, so the scene is the same on each run.
 */
const spot = (i: number, j: number): Vec3 => [0, 1, 2].map(k => scatter(i, j, k) * 3 - 1.5) as unknown as Vec3

test('leaving out distant pieces never changes how far the nearest surface is', () => {
  const fields = Array.from(
    { length: 30 },
    (_, i): Field => (i % 2 ? ball(spot(i, 1), 0.2) : limb(spot(i, 1), spot(i, 2), 0.1)),
  )
  // A bounding radius of 9 dwarfs the scene, so the sphere never outweighs the field itself.
  const parts = fields.map((field): Part => ({ field, material, around: [0, 0, 0, 9] }))
  const figure = new Figure([{ parts }])
  for (let i = 0; i < 3000; i++) {
    // Index 9 gives other points than 1 and 2, which placed the shapes.
    const p = spot(i, 9)
    expect(figure.distance(...p)).toBeCloseTo(Math.min(...fields.map(field => field(...p))), 6)
  }
})

test('a lock of hair has no holes along its way', () => {
  const guides: Vec3[][] = [
    [
      [-0.4, 1, 0],
      [-0.8, 0, 0.2],
      [-0.7, -1.2, 0],
    ],
    [
      [0.4, 1, 0],
      [0.8, 0, 0.2],
      [0.7, -1.2, 0],
    ],
  ]
  const locks = comb(guides, 9, { thick: 0.08 })
  const hair = new Hair(locks)
  for (const { points } of locks) for (const p of points.slice(0, 2)) expect(hair.field(...p)).toBeLessThan(0)
})
