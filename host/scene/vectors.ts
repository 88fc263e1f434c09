import type { V3 } from './types.ts'

/** Vectors and quaternions as arrays that are changed in place. */

export function finiteNumber(value: unknown, what: string): number {
  const n = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
  if (typeof n !== 'number' || !Number.isFinite(n)) {
    throw new Error(`${what}: ${typeof value === 'string' ? `"${value}"` : value} is not a finite number`)
  }
  return n
}

/** Validates and copies a vector from a script; coordinates may be strings. Nothing changes when one is invalid. */
export function readVec3(out: number[], v: V3, what: string): number[] {
  if (v === null || typeof v !== 'object') throw new Error(`${what}: ${v} is not a list of 3 numbers`)
  const x = finiteNumber(v[0], what)
  const y = finiteNumber(v[1], what)
  const z = finiteNumber(v[2], what)
  return set(out, x, y, z)
}

/** Reads a colour or a rotation. Without a fourth number that is 1. */
export function readVec4(out: number[], v: V3, what: string): number[] {
  readVec3(out, v, what)
  out[3] = v[3] === undefined ? 1 : finiteNumber(v[3], what)
  return out
}

export function set(out: number[], x: number, y: number, z: number): number[] {
  out[0] = x
  out[1] = y
  out[2] = z
  return out
}

/** Copies a list into another one of the same length. */
export function copy(out: number[], v: V3): number[] {
  for (let i = 0; i < v.length; i++) out[i] = v[i]
  return out
}

/**
 * Vectors that are copied in each tick. Starting with fractions makes them double arrays in the JS engine, so that
 * copying between them boxes no numbers.
 */
export const vec3 = (x = 0, y = 0, z = 0): number[] => set([0.5, 0.5, 0.5], x, y, z)
export function vec4(x = 0, y = 0, z = 0, w = 0): number[] {
  const list = set([0.5, 0.5, 0.5, 0.5], x, y, z)
  list[3] = w
  return list
}

export const dot = (a: V3, b: V3) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
export const length = (v: V3) => Math.sqrt(dot(v, v))

export const cross = (out: number[], a: V3, b: V3) =>
  set(out, a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])

/** Scales to length 1 and returns the former length. A zero vector is left as it is. */
export function normalize(v: number[]): number {
  const l = length(v)
  if (l > 0) set(v, v[0] / l, v[1] / l, v[2] / l)
  return l
}

/** Moves v towards the goal by this fraction of the distance. */
export function lerpTo(v: number[], goal: V3, fraction: number): void {
  for (let i = 0; i < goal.length; i++) v[i] = v[i] + (goal[i] - v[i]) * fraction
}

/** Rotation about x, then y, then z. */
export function quatFromEuler(out: number[], x: number, y: number, z: number): number[] {
  const sx = Math.sin(x / 2)
  const cx = Math.cos(x / 2)
  const sy = Math.sin(y / 2)
  const cy = Math.cos(y / 2)
  const sz = Math.sin(z / 2)
  const cz = Math.cos(z / 2)
  out[0] = sx * cy * cz - cx * sy * sz
  out[1] = cx * sy * cz + sx * cy * sz
  out[2] = cx * cy * sz - sx * sy * cz
  out[3] = cx * cy * cz + sx * sy * sz
  return out
}

/** The rotation b followed by a. `out` may be one of them. */
export function quatMultiply(out: number[], a: V3, b: V3): number[] {
  const ax = a[0]
  const ay = a[1]
  const az = a[2]
  const aw = a[3]
  const bx = b[0]
  const by = b[1]
  const bz = b[2]
  const bw = b[3]
  out[0] = aw * bx + ax * bw + ay * bz - az * by
  out[1] = aw * by - ax * bz + ay * bw + az * bx
  out[2] = aw * bz + ax * by - ay * bx + az * bw
  out[3] = aw * bw - ax * bx - ay * by - az * bz
  return out
}
