/**
 * Signed distance functions: how far a point lies from the surface, negative inside. A person's head is about 1.8 high;
 * x points to the picture's right, y up, z to the viewer.
 */
export type Field = (x: number, y: number, z: number) => number
export type Vec3 = readonly [x: number, y: number, z: number]

export const { abs, sin } = Math
const { cos, max, min, sqrt } = Math

export const mix = (a: number, b: number, t: number) => a + (b - a) * t
export const clamp = (v: number, low = 0, high = 1) => min(high, max(low, v))
/** Smoothstep from `from` to `to`; `from` may be the larger one. */
export const ease = (from: number, to: number, v: number) => {
  const t = clamp((v - from) / (to - from))
  return t * t * (3 - 2 * t)
}

/** Smooth union of two distances, blended over `k`. */
export const smoothMin = (a: number, b: number, k: number) => {
  const h = max(k - abs(a - b), 0)
  return min(a, b) - (h * h) / (4 * k)
}
/** Smooth intersection of two distances, blended over `k`. */
export const smoothMax = (a: number, b: number, k: number) => -smoothMin(-a, -b, k)

/** Distance from an ellipsoid with the semi-axes a, b, c; good near its surface. */
export const ellipsoid = (x: number, y: number, z: number, a: number, b: number, c: number) => {
  const u = x / a
  const v = y / b
  const w = z / c
  const k = sqrt(u * u + v * v + w * w)
  const g = sqrt((u * u) / (a * a) + (v * v) / (b * b) + (w * w) / (c * c))
  return g < 1e-6 ? -min(a, b, c) : (k * (k - 1)) / g
}

export const ball =
  ([cx, cy, cz]: Vec3, r: number): Field =>
  (x, y, z) =>
    sqrt((x - cx) ** 2 + (y - cy) ** 2 + (z - cz) ** 2) - r

export const ellipsoidAt =
  ([cx, cy, cz]: Vec3, [a, b, c]: Vec3): Field =>
  (x, y, z) =>
    ellipsoid(x - cx, y - cy, z - cz, a, b, c)

/** A capsule, from radius `r0` at `a` to `r1` at `b`. */
export function limb(a: Vec3, b: Vec3, r0: number, r1 = r0): Field {
  const [ax, ay, az] = a
  const [dx, dy, dz] = [b[0] - ax, b[1] - ay, b[2] - az]
  const dd = dx * dx + dy * dy + dz * dz
  return (x, y, z) => {
    const px = x - ax
    const py = y - ay
    const pz = z - az
    const t = clamp((px * dx + py * dy + pz * dz) / dd)
    return sqrt((px - dx * t) ** 2 + (py - dy * t) ** 2 + (pz - dz * t) ** 2) - mix(r0, r1, t)
  }
}

/** A block with half sides and rounded edges. */
export const roundBox =
  ([cx, cy, cz]: Vec3, [a, b, c]: Vec3, round: number): Field =>
  (x, y, z) => {
    const u = abs(x - cx) - a + round
    const v = abs(y - cy) - b + round
    const w = abs(z - cz) - c + round
    return sqrt(max(u, 0) ** 2 + max(v, 0) ** 2 + max(w, 0) ** 2) + min(max(u, v, w), 0) - round
  }

/** A ring about the z axis. */
export const ring =
  ([cx, cy, cz]: Vec3, radius: number, r: number): Field =>
  (x, y, z) =>
    sqrt((sqrt((x - cx) ** 2 + (y - cy) ** 2) - radius) ** 2 + (z - cz) ** 2) - r

/** A disc about the z axis, `half` thick to each side. */
export const disc =
  ([cx, cy, cz]: Vec3, radius: number, half: number, round = 0.01): Field =>
  (x, y, z) => {
    const u = sqrt((x - cx) ** 2 + (y - cy) ** 2) - radius + round
    const w = abs(z - cz) - half + round
    return sqrt(max(u, 0) ** 2 + max(w, 0) ** 2) + min(max(u, w), 0) - round
  }

export const without =
  (k: number, field: Field, ...holes: Field[]): Field =>
  (x, y, z) => {
    let d = field(x, y, z)
    for (const hole of holes) d = smoothMax(d, -hole(x, y, z), k)
    return d
  }

/** Moves a shape that was made about the origin to `at`, after turning it by `angles` about x, then y, then z. */
export function placed(field: Field, at: Vec3, angles: Vec3 = [0, 0, 0], size = 1): Field {
  const m = turned(angles)
  const [ax, ay, az] = at
  return (x, y, z) => {
    const px = (x - ax) / size
    const py = (y - ay) / size
    const pz = (z - az) / size
    return (
      size *
      field(
        m[0] * px + m[3] * py + m[6] * pz,
        m[1] * px + m[4] * py + m[7] * pz,
        m[2] * px + m[5] * py + m[8] * pz,
      )
    )
  }
}

/** Rows of the matrix that turns about x, then y, then z. Its columns undo it. */
export function turned([a, b, c]: Vec3): number[] {
  const [sa, ca, sb, cb, sc, cc] = [sin(a), cos(a), sin(b), cos(b), sin(c), cos(c)]
  return [
    cc * cb,
    cc * sb * sa - sc * ca,
    cc * sb * ca + sc * sa,
    sc * cb,
    sc * sb * sa + cc * ca,
    sc * sb * ca - cc * sa,
    -sb,
    cb * sa,
    cb * ca,
  ]
}

/** Hashes three integers to a number from 0 to 1. */
export function scatter(i: number, j = 0, k = 0): number {
  let h =
    Math.imul(i + 374761393, 668265263) ^ Math.imul(j + 1274126177, 461845907) ^ Math.imul(k + 97, 1103515245)
  h = Math.imul(h ^ (h >>> 15), 2246822519)
  h = Math.imul(h ^ (h >>> 13), 3266489917)
  return ((h ^ (h >>> 16)) >>> 0) / 4294967296
}

/** Value noise from 0 to 1 with one cell per unit. */
export function noise(x: number, y: number, z: number): number {
  const i = Math.floor(x)
  const j = Math.floor(y)
  const k = Math.floor(z)
  const u = ease(0, 1, x - i)
  const v = ease(0, 1, y - j)
  const w = ease(0, 1, z - k)
  return mix(
    mix(row(i, j, k, u), row(i, j + 1, k, u), v),
    mix(row(i, j, k + 1, u), row(i, j + 1, k + 1, u), v),
    w,
  )
}
const row = (i: number, j: number, k: number, u: number) => mix(scatter(i, j, k), scatter(i + 1, j, k), u)
