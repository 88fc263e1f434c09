import type { V3 } from '#host/scene/types.ts'
import type { Ball } from '../rules/types.ts'

/** A position or a direction: x, y, z. */
export type Point = V3

export const posOf = (ball: Ball) => ball.getPos()

/** Distance between two points, and the unit direction in the plane. */
export function directionTo([x, y]: Point, [tx, ty]: Point): { dit: Point; rng: number } {
  const rng = Math.hypot(tx - x, ty - y)
  const part = rng || 1
  return { dit: [(tx - x) / part, (ty - y) / part, 0], rng }
}

/** The point at that distance in a direction, at the height of the start. */
export const along = ([x, y, z]: Point, [dx, dy]: Point, rng: number): Point => [
  x + dx * rng,
  y + dy * rng,
  z,
]

export const dot = (a: Point, b: Point) => a[0] * b[0] + a[1] * b[1]
/** The direction turned by 90 degrees to the right. */
export const sideOf = ([x, y]: Point): Point => [y, -x, 0]

/** Azimuth of a camera that looks in this direction. `directionOf` is the reverse. */
export const angleOf = ([x, y]: Point) => Math.atan2(-y, -x)
export const directionOf = (angle: number): Point => [-Math.cos(angle), -Math.sin(angle), 0]

/** 1 for things that touch, 0 for those 30 apart. */
export const closeness = (rng: number) => 1 - Math.min(rng / 30, 1)

/** Best first; equals keep their order. */
export const byScore = (a: { score?: number }, b: { score?: number }) => (b.score ?? 0) - (a.score ?? 0)
