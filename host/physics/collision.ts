import { wake } from './cloth.ts'
import { canCollide, EPSILON, isVerticallyApart } from './detection.ts'
import { type Field, FLYING, STILL, TOP_SPEED } from './field.ts'
import { clamp } from './shape.ts'

/** Contacts within this part of a beat (a quarter of a millisecond), or across this gap, are solved together. */
const SIMULTANEOUS_TIME = 1 / 1024
const SIMULTANEOUS_GAP = 0.0115
/** Closing speed below which two balls do not bounce. */
const MIN_BOUNCE_SPEED = 0.01
/**
 * The aim line is enforced only if the cue ball is this near to the ghost ball, and the angle error lies between
 * these.
 */
const GHOST_MAX_DISTANCE = 0.1
const GHOST_MIN_ANGLE = 1e-4
const GHOST_MAX_ANGLE = 0.1

/** Resolves the collision of balls i and j, together with all simultaneous contacts. */
export function collideBalls(f: Field, i: number, j: number): void {
  const n = gatherPairs(f, i, j)
  sortPairs(f, n)
  if (f.listener) for (let k = 0; k < n; k++) report(f, f.pairOrder[k])
  for (let p = 0; p < n; p++) if (isCancelled(f, p)) f.pairSpeed[p] = -1
  snapToAimLine(f, n)
  solve(f, n)
  for (let p = 0; p < n; p++) {
    if (f.pairSpeed[p] <= 0) continue
    const a = f.pairA[p]
    const b = f.pairB[p]
    const mu = f.friction[a] * f.friction[b]
    if (mu > 0) throwBalls(f, p, mu)
    spinDown(f, a, b)
    spinDown(f, b, a)
    wake(f, a)
    wake(f, b)
  }
}

/** Lists the pair and all simultaneous contacts connected to it; returns their number. */
function gatherPairs(f: Field, i: number, j: number): number {
  f.pairTime[0] = 0
  let n = addPair(f, 0, i, j)
  for (let from = 0; from < n; from++) {
    for (let side = 0; side < 2; side++) {
      const a = side ? f.pairB[from] : f.pairA[from]
      for (let k = 0; k < f.ballCount; k++) {
        const b = f.balls[k]
        if (b === a || f.mode[b] < STILL || !canCollide(f, a, b)) continue
        if (n < f.pairA.length && !isListed(f, n, a, b) && isSimultaneous(f, n, a, b)) n = addPair(f, n, a, b)
      }
    }
  }
  return n
}

function isListed(f: Field, n: number, a: number, b: number): boolean {
  for (let p = 0; p < n; p++) {
    if ((f.pairA[p] === a && f.pairB[p] === b) || (f.pairA[p] === b && f.pairB[p] === a)) return true
  }
  return false
}

/** Notes a pair, the ball of lower rank first, with the normal that it has at its time `pairTime[n]`. */
function addPair(f: Field, n: number, i: number, j: number): number {
  const inOrder = f.rank[i] < f.rank[j]
  const a = inOrder ? i : j
  const b = inOrder ? j : i
  const t = f.pairTime[n]
  const fly = f.mode[a] === FLYING || f.mode[b] === FLYING ? 1 : 0
  let nx = f.x[b] - f.x[a] - (f.vx[a] - f.vx[b]) * t
  const ny = f.y[b] - f.y[a] - (f.vy[a] - f.vy[b]) * t
  const nz = (f.z[b] - f.z[a]) * fly - (f.vz[a] - f.vz[b]) * fly * t
  let l = Math.sqrt(nx * nx + ny * ny + nz * nz)
  if (l === 0) nx = l = 1
  f.pairA[n] = a
  f.pairB[n] = b
  f.pairRevisionA[n] = f.revision[a]
  f.pairRevisionB[n] = f.revision[b]
  f.pairSpeed[n] = 0
  f.pairNormal[n * 3] = nx / l
  f.pairNormal[n * 3 + 1] = ny / l
  f.pairNormal[n * 3 + 2] = nz / l
  return n + 1
}

/**
 * True when a and b approach and will touch within the simultaneous time or gap. Sets `pairTime[n]` to the time of
 * impact.
 */
function isSimultaneous(f: Field, n: number, a: number, b: number): boolean {
  if (isVerticallyApart(f, a, b)) return false
  const fly = f.mode[a] === FLYING || f.mode[b] === FLYING ? 1 : 0
  const dx = f.x[b] - f.x[a]
  const dy = f.y[b] - f.y[a]
  const dz = (f.z[b] - f.z[a]) * fly
  const ux = f.vx[a] - f.vx[b]
  const uy = f.vy[a] - f.vy[b]
  const uz = (f.vz[a] - f.vz[b]) * fly
  const R = f.r[a] + f.r[b]
  const q = dx * ux + dy * uy + dz * uz
  const c = dx * dx + dy * dy + dz * dz - R * R
  if (q <= EPSILON * R) return false
  f.pairTime[n] = 0
  if (c <= 0) return true
  const near = c < 2 * R * SIMULTANEOUS_GAP
  if (!near && c > 2 * q * SIMULTANEOUS_TIME) return false
  const d = q * q - (ux * ux + uy * uy + uz * uz) * c
  if (d <= 0) return false
  f.pairTime[n] = c / (q + Math.sqrt(d))
  return near || f.pairTime[n] <= SIMULTANEOUS_TIME
}

/** Sorts the pairs for reporting: by time, then by rank. */
function sortPairs(f: Field, n: number): void {
  const o = f.pairOrder
  for (let p = 0; p < n; p++) {
    let k = p - 1
    while (k >= 0 && isBefore(f, p, o[k])) {
      o[k + 1] = o[k]
      k--
    }
    o[k + 1] = p
  }
}

function isBefore(f: Field, p: number, q: number): boolean {
  if (f.pairTime[p] !== f.pairTime[q]) return f.pairTime[p] < f.pairTime[q]
  const a = f.rank[f.pairA[p]]
  const b = f.rank[f.pairA[q]]
  return a !== b ? a < b : f.rank[f.pairB[p]] < f.rank[f.pairB[q]]
}

/** True when a script has moved, struck, stopped or removed one of the pair since the collision began. */
function isCancelled(f: Field, p: number): boolean {
  const a = f.pairA[p]
  const b = f.pairB[p]
  return (
    f.revision[a] !== f.pairRevisionA[p] ||
    f.revision[b] !== f.pairRevisionB[p] ||
    f.mode[a] < STILL ||
    f.mode[b] < STILL
  )
}

/** Reports a contact with the faster ball first. Balls that stay together are reported once. */
function report(f: Field, p: number): void {
  if (isCancelled(f, p)) return
  let a = f.pairA[p]
  let b = f.pairB[p]
  const last = f.lastContactTick[a * f.capacity + b]
  f.lastContactTick[a * f.capacity + b] = f.lastContactTick[b * f.capacity + a] = f.now
  if (f.now - last <= 1 || (f.reportsContacts[a] | f.reportsContacts[b]) === 0) return
  const speed = closingSpeed(f, p)
  const va = f.vx[a] * f.vx[a] + f.vy[a] * f.vy[a] + f.vz[a] * f.vz[a]
  const vb = f.vx[b] * f.vx[b] + f.vy[b] * f.vy[b] + f.vz[b] * f.vz[b]
  let side = -1
  if (vb > va) {
    const c = a
    a = b
    b = c
    side = 1
  }
  const nx = side * f.pairNormal[p * 3]
  const ny = side * f.pairNormal[p * 3 + 1]
  const nz = side * f.pairNormal[p * 3 + 2]
  const r = f.r[a]
  f.listener?.contact(a, b, f.x[a] - nx * r, f.y[a] - ny * r, f.z[a] - nz * r, nx, ny, nz)
  f.listener?.touch(a, b, speed)
}

/** For the first contact of a stroke: corrects small errors, so that the ball leaves along the aim line. */
function snapToAimLine(f: Field, n: number): void {
  const g = f.ghost
  if (!g.on) return
  for (let p = 0; p < n; p++) {
    const cueFirst = f.pairA[p] === g.cue
    if (!cueFirst && f.pairB[p] !== g.cue) continue
    g.on = 0
    if (n > 1 || (cueFirst ? f.pairB[p] : f.pairA[p]) !== g.ball) return
    const side = cueFirst ? 1 : -1
    const ex = f.x[g.cue] - g.x
    const ey = f.y[g.cue] - g.y
    const dx = f.pairNormal[0] * side - g.dx
    const dy = f.pairNormal[1] * side - g.dy
    const turn = dx * dx + dy * dy
    if (ex * ex + ey * ey >= GHOST_MAX_DISTANCE * GHOST_MAX_DISTANCE) return
    if (turn <= GHOST_MIN_ANGLE * GHOST_MIN_ANGLE || turn >= GHOST_MAX_ANGLE * GHOST_MAX_ANGLE) return
    f.pairNormal[0] = g.dx * side
    f.pairNormal[1] = g.dy * side
    f.pairNormal[2] = 0
  }
}

/** Speed at which a pair comes closer. */
function closingSpeed(f: Field, p: number): number {
  const a = f.pairA[p]
  const b = f.pairB[p]
  const n = f.pairNormal
  return (
    (f.vx[a] - f.vx[b]) * n[p * 3] + (f.vy[a] - f.vy[b]) * n[p * 3 + 1] + (f.vz[a] - f.vz[b]) * n[p * 3 + 2]
  )
}

/** Sequential impulse solver: every pair separates according to its restitution. */
function solve(f: Field, n: number): void {
  for (let p = 0; p < n; p++) {
    if (f.pairSpeed[p] < 0) continue
    const s = clamp(closingSpeed(f, p), 0, 2 * TOP_SPEED)
    f.pairSpeed[p] = s
    f.pairImpulse[p] = 0
    f.pairBounce[p] = s < MIN_BOUNCE_SPEED ? 0 : f.restitution[f.pairA[p]] * f.restitution[f.pairB[p]]
  }
  for (let round = 0; round < 100; round++) {
    let max = 0
    for (let p = 0; p < n; p++) {
      if (f.pairSpeed[p] < 0) continue
      const a = f.pairA[p]
      const b = f.pairB[p]
      const share = f.invMass[a] + f.invMass[b]
      let j = (closingSpeed(f, p) + f.pairBounce[p] * f.pairSpeed[p]) / share
      if (f.pairImpulse[p] + j < 0) j = -f.pairImpulse[p]
      f.pairImpulse[p] += j
      applyImpulse(f, a, p, -j * f.invMass[a])
      applyImpulse(f, b, p, j * f.invMass[b])
      const change = Math.abs(j) * share
      if (change > max) max = change
    }
    if (n === 1 || max < 1e-12) return
  }
}

function applyImpulse(f: Field, i: number, p: number, v: number): void {
  f.vx[i] += f.pairNormal[p * 3] * v
  f.vy[i] += f.pairNormal[p * 3 + 1] * v
  f.vz[i] += f.pairNormal[p * 3 + 2] * v
}

/** Friction between two balls: throw and passed-on side spin. */
function throwBalls(f: Field, p: number, mu: number): void {
  const a = f.pairA[p]
  const b = f.pairB[p]
  const tx = -f.pairNormal[p * 3 + 1]
  const ty = f.pairNormal[p * 3]
  const turn = f.r[a] * f.wz[a] + f.r[b] * f.wz[b]
  const slip = (f.vx[a] - f.vx[b]) * tx + (f.vy[a] - f.vy[b]) * ty + turn
  const max = mu * f.pairImpulse[p]
  let j = slip / (3.5 * (f.invMass[a] + f.invMass[b]))
  if (j > max) j = max
  else if (j < -max) j = -max
  f.vx[a] -= tx * j * f.invMass[a]
  f.vy[a] -= ty * j * f.invMass[a]
  f.vx[b] += tx * j * f.invMass[b]
  f.vy[b] += ty * j * f.invMass[b]
  f.wz[a] -= (2.5 * j * f.invMass[a]) / f.r[a]
  f.wz[b] -= (2.5 * j * f.invMass[b]) / f.r[b]
}

/** The product of both `rolling_friction`s is the fraction of its spin that ball i loses to the other body. */
export function spinDown(f: Field, i: number, other: number): void {
  const share = f.rolling_friction[i] * f.rolling_friction[other]
  if (share === 0) return
  const k = share > 1 ? 0 : 1 - share
  f.wx[i] *= k
  f.wy[i] *= k
  f.wz[i] *= k
}
