import { finite, finiteAll } from './check.ts'
import { type Field, STILL } from './field.ts'
import { clamp, depth } from './shape.ts'
import { tableOf } from './table.ts'
import type { Hit, V3 } from './types.ts'

/** Overlap up to this much counts as touching. */
const TOUCH = 1e-6

export const noHit = (): Hit => ({ fraction: 1, body: -1, x: 0, y: 0, nx: 0, ny: 0 })

/** A body of the mask that a sphere on the cloth can meet. */
const isCandidate = (f: Field, i: number, r: number, mask: number, ignored: number) =>
  i !== ignored && f.mode[i] >= STILL && (f.group[i] & mask) !== 0 && Math.abs(f.z[i] - r) < r + f.r[i]

/**
 * Sweeps a sphere of radius r in the plane against all bodies of the mask except `ignored` (-1 for none), and
 * returns the free fraction of the path. Initial overlaps are ignored.
 */
export function sweep(
  f: Field,
  r: number,
  from: V3,
  to: V3,
  mask: number,
  ignored: number,
  hit: Hit,
): number {
  finite('r', r)
  finiteAll('from', from, 2)
  finiteAll('to', to, 2)
  const t = tableOf(f)
  const x = from[0]
  const y = from[1]
  const vx = to[0] - x
  const vy = to[1] - y
  hit.fraction = 1
  hit.body = -1
  hit.nx = hit.ny = 0
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    if (isCandidate(f, i, r, mask, ignored)) sweepCircle(hit, i, f.x[i], f.y[i], r + f.r[i], x, y, vx, vy)
  }
  for (let k = 0; k < t.faces.length; k++) {
    const e = t.faces[k]
    if (e.body === ignored || (f.group[e.body] & mask) === 0) continue
    if (e.len === 0) {
      sweepCircle(hit, e.body, e.x, e.y, r + e.radius, x, y, vx, vy)
      continue
    }
    const v = -(vx * e.nx + vy * e.ny)
    const s = (x - e.x) * e.nx + (y - e.y) * e.ny
    if (v <= 0 || s <= r + TOUCH || s - r >= v * hit.fraction) continue
    const fraction = (s - r) / v
    const u = (x + vx * fraction - e.x) * e.tx + (y + vy * fraction - e.y) * e.ty
    if (u < 0 || u > e.len) continue
    hit.fraction = fraction
    hit.body = e.body
    hit.nx = e.nx
    hit.ny = e.ny
  }
  for (let k = 0; k < f.postCount; k++) {
    const i = f.posts[k]
    if (i === ignored || f.mode[i] < STILL || (f.group[i] & mask) === 0) continue
    sweepCircle(hit, i, f.x[i], f.y[i], r + f.r[i], x, y, vx, vy)
  }
  for (let k = 0; k < t.pockets.length; k++) {
    const p = t.pockets[k]
    if (p.body === ignored || (f.group[p.body] & mask) === 0) continue
    sweepCircle(hit, p.body, p.x, p.y, r + p.radius, x, y, vx, vy)
  }
  hit.x = x + vx * hit.fraction
  hit.y = y + vy * hit.fraction
  return hit.fraction
}

/** Notes the moment at which the sphere comes within R of (px, py), if that is the earliest so far. */
function sweepCircle(
  hit: Hit,
  body: number,
  px: number,
  py: number,
  R: number,
  x: number,
  y: number,
  vx: number,
  vy: number,
): void {
  const dx = px - x
  const dy = py - y
  const b = dx * vx + dy * vy
  const c = dx * dx + dy * dy - R * R
  if (b <= 0 || c <= 2 * R * TOUCH) return
  const d = b * b - (vx * vx + vy * vy) * c
  if (d <= 0) return
  const fraction = c / (b + Math.sqrt(d))
  if (fraction >= hit.fraction) return
  const nx = vx * fraction - dx
  const ny = vy * fraction - dy
  const l = Math.sqrt(nx * nx + ny * ny)
  hit.fraction = fraction
  hit.body = body
  hit.nx = nx / l
  hit.ny = ny / l
}

/** 1 when a sphere of radius r on the cloth at `at` would overlap something of the mask. */
export function overlaps(f: Field, r: number, at: V3, mask: number, ignored: number): 0 | 1 {
  finite('r', r)
  finiteAll('at', at, 2)
  const t = tableOf(f)
  const x = at[0]
  const y = at[1]
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    if (isCandidate(f, i, r, mask, ignored) && isNear(f.x[i] - x, f.y[i] - y, r + f.r[i])) return 1
  }
  for (const e of t.faces) {
    if (e.body === ignored || (f.group[e.body] & mask) === 0) continue
    const along = (x - e.x) * e.tx + (y - e.y) * e.ty
    const u = clamp(along, 0, e.len)
    if (isNear(e.x + e.tx * u - x, e.y + e.ty * u - y, r + e.radius)) return 1
  }
  for (let k = 0; k < f.postCount; k++) {
    const i = f.posts[k]
    if (i === ignored || f.mode[i] < STILL || (f.group[i] & mask) === 0) continue
    if (isNear(f.x[i] - x, f.y[i] - y, r + f.r[i])) return 1
  }
  for (const p of t.prisms) {
    if (p.body !== ignored && (f.group[p.body] & mask) !== 0 && depth(p.outline, x, y) > 0) return 1
  }
  for (const p of t.pockets) {
    if (p.body !== ignored && (f.group[p.body] & mask) !== 0 && isNear(p.x - x, p.y - y, r + p.radius))
      return 1
  }
  return 0
}

const isNear = (dx: number, dy: number, R: number) => dx * dx + dy * dy < (R - TOUCH) * (R - TOUCH)
