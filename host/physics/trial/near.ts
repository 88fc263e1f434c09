import { expect } from 'vitest'

export const near = (value: number, expected: number, tolerance: number) =>
  expect(Math.abs(value - expected), `${value} is not ${expected} ± ${tolerance}`).toBeLessThanOrEqual(
    tolerance,
  )

/** A hit so low that the ball rolls at once. */
export const ROLL = -0.7333

/** Angle in degrees of a ball's way from +x. */
export const heading = (vx: number, vy: number) => (Math.atan2(vy, vx) / Math.PI) * 180
