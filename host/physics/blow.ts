import { rouse } from './cloth.ts'
import { type Field, FLYING, STILL, TOP_SPEED } from './field.ts'
import { FEATHER, meets, misses } from './search.ts'
import { clamp } from './shape.ts'

/** Contacts that follow within this part of a beat (a quarter of a millisecond), or across this gap, share one blow. */
const TOGETHER = 1 / 1024
const GAP = 0.0115
/** Slower than this two balls do not bounce. */
const SOFT = 0.01
/** The ghost record holds for a cue ball at most this far from the drawn place, and for a turn between these. */
const GHOST_PLACE = 0.1
const GHOST_LEAST = 1e-4
const GHOST_MOST = 0.1

/** Balls i and j meet, and with them whatever touches them in the same instant. */
export function blow(f: Field, i: number, j: number): void {
  const n = group(f, i, j)
  order(f, n)
  if (f.listener) for (let k = 0; k < n; k++) report(f, f.pairOrder[k])
  for (let p = 0; p < n; p++) if (isOff(f, p)) f.pairSpeed[p] = -1
  steer(f, n)
  solve(f, n)
  for (let p = 0; p < n; p++) {
    if (f.pairSpeed[p] <= 0) continue
    const a = f.pairA[p]
    const b = f.pairB[p]
    const mu = f.friction[a] * f.friction[b]
    if (mu > 0) throwBalls(f, p, mu)
    spinDown(f, a, b)
    spinDown(f, b, a)
    rouse(f, a)
    rouse(f, b)
  }
}

/** Lists the pair and every other that has a ball in common with the group and meets at once. */
function group(f: Field, i: number, j: number): number {
  f.pairTime[0] = 0
  let n = addPair(f, 0, i, j)
  for (let from = 0; from < n; from++) {
    for (let side = 0; side < 2; side++) {
      const a = side ? f.pairB[from] : f.pairA[from]
      for (let k = 0; k < f.ballCount; k++) {
        const b = f.balls[k]
        if (b === a || f.mode[b] < STILL || !meets(f, a, b)) continue
        if (n < f.pairA.length && !isListed(f, n, a, b) && meetsAtOnce(f, n, a, b)) n = addPair(f, n, a, b)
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
  f.pairTouchedA[n] = f.touched[a]
  f.pairTouchedB[n] = f.touched[b]
  f.pairSpeed[n] = 0
  f.pairNormal[n * 3] = nx / l
  f.pairNormal[n * 3 + 1] = ny / l
  f.pairNormal[n * 3 + 2] = nz / l
  return n + 1
}

/**
 * True when a and b approach and will touch within the time, or across the gap, that one blow spans. `pairTime[n]` is then
 * the time until they do.
 */
function meetsAtOnce(f: Field, n: number, a: number, b: number): boolean {
  if (misses(f, a, b)) return false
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
  if (q <= FEATHER * R) return false
  f.pairTime[n] = 0
  if (c <= 0) return true
  const near = c < 2 * R * GAP
  if (!near && c > 2 * q * TOGETHER) return false
  const d = q * q - (ux * ux + uy * uy + uz * uz) * c
  if (d <= 0) return false
  f.pairTime[n] = c / (q + Math.sqrt(d))
  return near || f.pairTime[n] <= TOGETHER
}

/** Reports stand in the order of time, then of rank. */
function order(f: Field, n: number): void {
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

/** True when a script has moved, struck, stopped or removed one of the pair since the blow began. */
function isOff(f: Field, p: number): boolean {
  const a = f.pairA[p]
  const b = f.pairB[p]
  return (
    f.touched[a] !== f.pairTouchedA[p] ||
    f.touched[b] !== f.pairTouchedB[p] ||
    f.mode[a] < STILL ||
    f.mode[b] < STILL
  )
}

/** The faster ball is named first. Balls that stay together are reported once. */
function report(f: Field, p: number): void {
  if (isOff(f, p)) return
  let a = f.pairA[p]
  let b = f.pairB[p]
  const last = f.met[a * f.room + b]
  f.met[a * f.room + b] = f.met[b * f.room + a] = f.now
  if (f.now - last <= 1 || (f.tells[a] | f.tells[b]) === 0) return
  const speed = closing(f, p)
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

/** First contact of the stroke: where plain physics strays from the aim line, the line holds. */
function steer(f: Field, n: number): void {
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
    if (ex * ex + ey * ey >= GHOST_PLACE * GHOST_PLACE) return
    if (turn <= GHOST_LEAST * GHOST_LEAST || turn >= GHOST_MOST * GHOST_MOST) return
    f.pairNormal[0] = g.dx * side
    f.pairNormal[1] = g.dy * side
    f.pairNormal[2] = 0
  }
}

/** Speed at which a pair comes closer. */
function closing(f: Field, p: number): number {
  const a = f.pairA[p]
  const b = f.pairB[p]
  const n = f.pairNormal
  return (
    (f.vx[a] - f.vx[b]) * n[p * 3] + (f.vy[a] - f.vy[b]) * n[p * 3 + 1] + (f.vz[a] - f.vz[b]) * n[p * 3 + 2]
  )
}

/** Impulses with which every pair of the group parts as its restitution says. */
function solve(f: Field, n: number): void {
  for (let p = 0; p < n; p++) {
    if (f.pairSpeed[p] < 0) continue
    const s = clamp(closing(f, p), 0, 2 * TOP_SPEED)
    f.pairSpeed[p] = s
    f.pairImpulse[p] = 0
    f.pairBounce[p] = s < SOFT ? 0 : f.restitution[f.pairA[p]] * f.restitution[f.pairB[p]]
  }
  for (let round = 0; round < 100; round++) {
    let most = 0
    for (let p = 0; p < n; p++) {
      if (f.pairSpeed[p] < 0) continue
      const a = f.pairA[p]
      const b = f.pairB[p]
      const share = f.im[a] + f.im[b]
      let j = (closing(f, p) + f.pairBounce[p] * f.pairSpeed[p]) / share
      if (f.pairImpulse[p] + j < 0) j = -f.pairImpulse[p]
      f.pairImpulse[p] += j
      push(f, a, p, -j * f.im[a])
      push(f, b, p, j * f.im[b])
      const change = Math.abs(j) * share
      if (change > most) most = change
    }
    if (n === 1 || most < 1e-12) return
  }
}

function push(f: Field, i: number, p: number, v: number): void {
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
  const most = mu * f.pairImpulse[p]
  let j = slip / (3.5 * (f.im[a] + f.im[b]))
  if (j > most) j = most
  else if (j < -most) j = -most
  f.vx[a] -= tx * j * f.im[a]
  f.vy[a] -= ty * j * f.im[a]
  f.vx[b] += tx * j * f.im[b]
  f.vy[b] += ty * j * f.im[b]
  f.wz[a] -= (2.5 * j * f.im[a]) / f.r[a]
  f.wz[b] -= (2.5 * j * f.im[b]) / f.r[b]
}

/** The product of both `rolling_friction`s is the share of its spin that ball i loses to the other body. */
export function spinDown(f: Field, i: number, other: number): void {
  const share = f.rolling_friction[i] * f.rolling_friction[other]
  if (share === 0) return
  const k = share > 1 ? 0 : 1 - share
  f.wx[i] *= k
  f.wy[i] *= k
  f.wz[i] *= k
}
