import { canCollide } from './detection.ts'
import { reachFloor } from './exits.ts'
import { type Field, MOVING, OUT, TOP_SPEED } from './field.ts'
import { clamp } from './shape.ts'
import { CENTRE, cellAt, type Table, tableOf } from './table.ts'
import { bounce } from './wall.ts'

/** Distance from a pocket's axis within which there is no rail. */
const MOUTH = 1.41
/** Least speed at which a ball leaves the rail outwards. */
const OFF_RAIL = 2
/** Falling speed above which a ball bounces on the rail. */
const RAIL_BOUNCE_SPEED = 1

/** End of a step for a flying ball: top edges, cloth, rail, floor. */
export function land(f: Field, i: number): void {
  const t = tableOf(f)
  if (meetsEdge(f, t, i) || f.vz[i] > 0) return
  const r = f.r[i]
  const x = f.x[i]
  const y = f.y[i]
  const inside = x >= t.left && x <= t.right && y >= t.low && y <= t.high
  if (inside || isInMouth(f, t, i)) {
    if (f.z[i] > r) return
    f.z[i] = r
    f.vz[i] = 0
    f.mode[i] = MOVING
    return
  }
  const overRail = Math.abs(x - CENTRE) < 20 && Math.abs(y - CENTRE) < 10 && f.z[i] > 0
  if (overRail && !isAtPocket(t, x, y)) {
    if (f.z[i] <= t.rail + r) slideOff(f, t, i)
  } else if (f.z[i] <= t.floor + r) {
    f.z[i] = t.floor + r
    reachFloor(f, i)
  }
}

/** Bounces ball i off a top edge that is within its radius and comes closer. False when there is none. */
function meetsEdge(f: Field, t: Table, i: number): boolean {
  const offset = f.offset
  for (let k = 0; k < f.postCount; k++) {
    const post = f.posts[k]
    offset[0] = f.x[i] - f.x[post]
    offset[1] = f.y[i] - f.y[post]
    offset[2] = f.z[i] - f.z[post] - f.top[post]
    offset[4] = f.r[post]
    if (f.mode[post] !== OUT && hitsEdge(f, i, post)) return true
  }
  const cell = cellAt(f.x[i], f.y[i])
  if (cell < 0) return false
  const near = t.near[cell]
  for (let k = 0; k < near.length; k++) {
    const e = t.faces[near[k]]
    const px = f.x[i] - e.x
    const py = f.y[i] - e.y
    if (e.len > 0 && px * e.nx + py * e.ny < 0) continue
    const u = clamp(px * e.tx + py * e.ty, 0, e.len)
    offset[0] = px - e.tx * u
    offset[1] = py - e.ty * u
    offset[2] = f.z[i] - e.top
    offset[4] = e.radius
    if (hitsEdge(f, i, e.body)) return true
  }
  return false
}

/**
 * Bounces ball i off an edge of radius `offset[4]`, from whose axis it lies at `offset`. False when it does not touch
 * the edge, or moves away.
 */
function hitsEdge(f: Field, i: number, body: number): boolean {
  const { offset, normal } = f
  const up = offset[2]
  if (up <= 0 || up >= f.r[i] || !canCollide(f, i, body)) return false
  const l = Math.sqrt(offset[0] * offset[0] + offset[1] * offset[1])
  const k = l > offset[4] ? (l - offset[4]) / l : 0
  const dx = offset[0] * k
  const dy = offset[1] * k
  const d = Math.sqrt(dx * dx + dy * dy + up * up)
  if (d >= f.r[i] || f.vx[i] * dx + f.vy[i] * dy + f.vz[i] * up >= 0) return false
  normal[0] = dx / d
  normal[1] = dy / d
  normal[2] = up / d
  bounce(f, i, body)
  return true
}

const isNear = (x: number, y: number, px: number, py: number) =>
  (x - px) * (x - px) + (y - py) * (y - py) <= MOUTH * MOUTH

function isAtPocket(t: Table, x: number, y: number): boolean {
  for (let k = 0; k < t.pockets.length; k++) if (isNear(x, y, t.pockets[k].x, t.pockets[k].y)) return true
  return false
}

/** Whether ball i is between a pocket's axis and the bed, where it comes down on cloth, not on the rail. */
function isInMouth(f: Field, t: Table, i: number): boolean {
  for (let k = 0; k < t.pockets.length; k++) {
    const p = t.pockets[k]
    const inwards = (f.x[i] - p.x) * (CENTRE - p.x) + (f.y[i] - p.y) * (CENTRE - p.y) > 0
    if (inwards && isNear(f.x[i], f.y[i], p.x, p.y)) return true
  }
  return false
}

/** Lets a ball that has come down on the rail slide off outwards. */
function slideOff(f: Field, t: Table, i: number): void {
  f.z[i] = t.rail + f.r[i]
  f.vz[i] = f.vz[i] < -RAIL_BOUNCE_SPEED ? -0.5 * f.vz[i] : 0
  const v = f.x[i] < t.left || f.x[i] > t.right ? f.vx : f.vy
  const back = f.x[i] < t.left || (f.x[i] <= t.right && f.y[i] < t.low)
  v[i] = back ? clamp(v[i], -TOP_SPEED, -OFF_RAIL) : clamp(v[i], OFF_RAIL, TOP_SPEED)
}
