import { BEAT, type Field, FLYING, MOVING, OUT, STILL } from './field.ts'
import { cellAt, type Face, type Table } from './table.ts'

/** Kinds of the next contact. */
export const NONE = 0
export const WITH_BALL = 1
export const WITH_WALL = 2
export const WITH_POCKET = 3
const WITH_TRIGGER = 4
export const WITH_POST = 5

/** Closing speeds below this count as zero. */
export const EPSILON = 1e-9

export const canCollide = (f: Field, a: number, b: number) =>
  (f.group[a] & f.mask[b]) !== 0 && (f.group[b] & f.mask[a]) !== 0

/**
 * Lists the pairs that can collide before the tick ends. Pairs of resting balls are left out: the list is rebuilt
 * when one is hit.
 */
export function broadPhase(f: Field): void {
  const { balls, ballCount, mode, x, y, vx, vy, r } = f
  let fastest = 0
  for (let k = 0; k < ballCount; k++) {
    const i = balls[k]
    if (mode[i] < MOVING) continue
    const v2 = vx[i] * vx[i] + vy[i] * vy[i]
    if (v2 > fastest) fastest = v2
  }
  const cap = 1.5 * Math.sqrt(fastest) + 0.1
  const offset = (2 * cap) / BEAT
  let n = 0
  for (let k = 0; k < ballCount; k++) {
    const i = balls[k]
    if (mode[i] < STILL) continue
    const least = mode[i] === STILL ? MOVING : STILL
    for (let l = k + 1; l < ballCount; l++) {
      const j = balls[l]
      if (mode[j] < least) continue
      const dx = x[j] - x[i]
      const dy = y[j] - y[i]
      const reach = r[i] + r[j] + offset
      if (dx * dx + dy * dy >= reach * reach || !canCollide(f, i, j) || isVerticallyApart(f, i, j)) continue
      f.nearA[n] = i
      f.nearB[n++] = j
    }
  }
  f.nearCount = n
  f.speedCap = cap
  f.pairsStale = 0
}

/** True when neither ball flies and one lies wholly above the other, as on the floor below the table. */
export const isVerticallyApart = (f: Field, i: number, j: number) =>
  Math.abs(f.z[i] - f.z[j]) >= f.r[i] + f.r[j] && f.mode[i] !== FLYING && f.mode[j] !== FLYING

/** True when a ball has become too fast for the list of pairs, or a script has changed something. */
export function isBroadPhaseStale(f: Field, moving: number): boolean {
  if (f.pairsStale) return true
  const max = f.speedCap * f.speedCap
  for (let k = 0; k < moving; k++) {
    const i = f.moving[k]
    if (f.vx[i] * f.vx[i] + f.vy[i] * f.vy[i] > max) return true
  }
  return false
}

/** Earliest contact of two balls that comes before `next[0]`. */
export function searchPairs(f: Field): void {
  const { x, y, vx, vy, mode, nearA, nearB, r, next } = f
  let best = next[0]
  for (let p = 0, n = f.nearCount; p < n; p++) {
    const i = nearA[p]
    const j = nearB[p]
    const mi = mode[i]
    const mj = mode[j]
    if (mi < STILL || mj < STILL) continue
    const dx = x[j] - x[i]
    const dy = y[j] - y[i]
    const ux = vx[i] - vx[j]
    const uy = vy[i] - vy[j]
    const R = r[i] + r[j]
    let b = dx * ux + dy * uy
    let c = dx * dx + dy * dy - R * R
    let a = ux * ux + uy * uy
    if (mi === FLYING || mj === FLYING) {
      const dz = f.z[j] - f.z[i]
      const uz = f.vz[i] - f.vz[j]
      b += dz * uz
      c += dz * dz
      a += uz * uz
    }
    if (b <= EPSILON * R || c > 2 * b * best) continue
    let t = 0
    if (c > 0) {
      const d = b * b - a * c
      if (d <= 0) continue
      t = c / (b + Math.sqrt(d))
    }
    if (t < best) {
      best = t
      next[1] = WITH_BALL
      next[2] = i
      next[3] = j
    }
  }
  next[0] = best
}

/** Earliest contact of ball i with anything but balls that comes before `next[0]`. */
export function searchFixed(f: Field, t: Table, i: number): void {
  for (let k = 0; k < f.triggerCount; k++) searchTrigger(f, i, f.triggers[k])
  const cell = cellAt(f.x[i], f.y[i])
  if (cell < 0) return
  const near = t.near[cell]
  for (let k = 0; k < near.length; k++) {
    const e = t.faces[near[k]]
    if (!canCollide(f, i, e.body)) continue
    if (e.len > 0) searchFace(f, i, near[k], e)
    else searchCorner(f, i, near[k], e)
  }
  for (let k = 0; k < f.postCount; k++) searchPost(f, i, f.posts[k])
  if (t.nearPocket[cell]) searchPockets(f, t, i)
}

function searchTrigger(f: Field, i: number, s: number): void {
  if (f.mode[s] === OUT || !canCollide(f, i, s) || f.lastContactTick[i * f.capacity + s] === f.now) return
  const offset = f.offset
  offset[0] = f.x[s] - f.x[i]
  offset[1] = f.y[s] - f.y[i]
  offset[2] = f.z[s] - f.z[i]
  offset[3] = f.mode[i] === FLYING ? f.vz[i] : 0
  offset[4] = f.r[i] + f.r[s]
  searchSphere(f, i, WITH_TRIGGER, s)
}

function searchPockets(f: Field, t: Table, i: number): void {
  for (let k = 0; k < t.pockets.length; k++) {
    const p = t.pockets[k]
    if (f.z[i] - f.r[i] > p.top || !canCollide(f, i, p.body)) continue
    const offset = f.offset
    offset[0] = p.x - f.x[i]
    offset[1] = p.y - f.y[i]
    offset[2] = offset[3] = 0
    offset[4] = f.r[i] + p.radius
    searchSphere(f, i, WITH_POCKET, k)
  }
}

/** Time of impact of ball i with a sphere at `offset`, contact distance `offset[4]`; 0 if they overlap. */
function searchSphere(f: Field, i: number, kind: number, other: number): void {
  const { next, offset } = f
  const vx = f.vx[i]
  const vy = f.vy[i]
  const vz = offset[3]
  const b = offset[0] * vx + offset[1] * vy + offset[2] * vz
  const c = offset[0] * offset[0] + offset[1] * offset[1] + offset[2] * offset[2] - offset[4] * offset[4]
  let t = 0
  if (c > 0) {
    if (b <= 0 || c > 2 * b * next[0]) return
    const d = b * b - (vx * vx + vy * vy + vz * vz) * c
    if (d <= 0) return
    t = c / (b + Math.sqrt(d))
  }
  if (t >= next[0]) return
  next[0] = t
  next[1] = kind
  next[2] = i
  next[3] = other
}

/** A flying ball meets a wall only while its centre is not above the top. */
function searchFace(f: Field, i: number, id: number, e: Face): void {
  const next = f.next
  const v = -(f.vx[i] * e.nx + f.vy[i] * e.ny)
  if (v <= EPSILON) return
  const px = f.x[i] - e.x
  const py = f.y[i] - e.y
  const s = px * e.nx + py * e.ny
  if (s < 0) return
  const t = s > f.r[i] ? (s - f.r[i]) / v : 0
  if (t >= next[0] || (f.mode[i] === FLYING && f.z[i] + f.vz[i] * t > e.top)) return
  const u = (px + f.vx[i] * t) * e.tx + (py + f.vy[i] * t) * e.ty
  if (u < 0 || u > e.len) return
  next[0] = t
  next[1] = WITH_WALL
  next[2] = i
  next[3] = id
  next[4] = e.nx
  next[5] = e.ny
}

function searchCorner(f: Field, i: number, id: number, e: Face): void {
  const offset = f.offset
  offset[0] = e.x - f.x[i]
  offset[1] = e.y - f.y[i]
  offset[3] = e.top
  offset[4] = f.r[i] + e.radius
  searchCylinder(f, i, WITH_WALL, id)
}

function searchPost(f: Field, i: number, post: number): void {
  if (f.mode[post] === OUT || !canCollide(f, i, post)) return
  const offset = f.offset
  offset[0] = f.x[post] - f.x[i]
  offset[1] = f.y[post] - f.y[i]
  offset[3] = f.z[post] + f.top[post]
  offset[4] = f.r[i] + f.r[post]
  searchCylinder(f, i, WITH_POST, post)
}

/** Time of impact of ball i with an upright cylinder at `offset`. */
function searchCylinder(f: Field, i: number, kind: number, other: number): void {
  const { next, offset } = f
  const vx = f.vx[i]
  const vy = f.vy[i]
  const dx = offset[0]
  const dy = offset[1]
  const R = offset[4]
  const b = dx * vx + dy * vy
  const c = dx * dx + dy * dy - R * R
  if (b <= EPSILON * R || c > 2 * b * next[0]) return
  let t = 0
  if (c > 0) {
    const d = b * b - (vx * vx + vy * vy) * c
    if (d <= 0) return
    t = c / (b + Math.sqrt(d))
  }
  if (t >= next[0] || (f.mode[i] === FLYING && f.z[i] + f.vz[i] * t > offset[3])) return
  const nx = vx * t - dx
  const ny = vy * t - dy
  const l = Math.sqrt(nx * nx + ny * ny)
  if (l === 0) return
  next[0] = t
  next[1] = kind
  next[2] = i
  next[3] = other
  next[4] = nx / l
  next[5] = ny / l
}
