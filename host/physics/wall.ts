import { wake } from './cloth.ts'
import { spinDown } from './collision.ts'
import { type Field, OUT } from './field.ts'

/** Fraction of the slip that friction can transfer, for a solid sphere. */
const GRIP = 2 / 7

/** Ball i meets fixed body `wall`; `f.normal` holds the unit normal towards the ball. */
export function bounce(f: Field, i: number, wall: number): void {
  const n = f.normal
  const s = -(f.vx[i] * n[0] + f.vy[i] * n[1] + f.vz[i] * n[2])
  const v2 = f.vx[i] * f.vx[i] + f.vy[i] * f.vy[i]
  const isResting = s < f.cad_min_dotv[i] || v2 < f.cad_min_speed[i] * f.cad_min_speed[i]
  if (f.listener && !reportWall(f, i, wall, s, isResting)) return
  if (s <= 0) return
  const last = f.now - f.wallTick[i] <= 1 ? f.wallSpeed[i] : 0
  f.wallTick[i] = f.now
  f.wallSpeed[i] = s
  if (isResting) {
    restingContact(f, i, s, last > f.cad_min_old_dotv[i])
    return
  }
  const e = f.restitution[i] * f.restitution[wall]
  const j = (1 + e) * s
  f.vx[i] += n[0] * j
  f.vy[i] += n[1] * j
  f.vz[i] += n[2] * j
  const flat = Math.sqrt(n[0] * n[0] + n[1] * n[1])
  if (flat > 1e-6) {
    const tx = -n[1] / flat
    const ty = n[0] / flat
    if (hasCushionModel(f, i, wall)) cushion(f, i, wall, s, e, tx, ty)
    else applyWallFriction(f, i, wall, j, tx, ty)
    spinDown(f, i, wall)
  }
  wake(f, i)
}

/** False when a script has taken the ball away from the contact. A resting contact is reported once a tick. */
export function reportWall(f: Field, i: number, wall: number, s: number, isResting: boolean): boolean {
  const at = i * f.capacity + wall
  const last = f.lastContactTick[at]
  f.lastContactTick[at] = f.now
  if ((isResting && last === f.now) || (f.reportsContacts[i] | f.reportsContacts[wall]) === 0) return true
  const revision = f.revision[i]
  const n = f.normal
  const r = f.r[i]
  f.listener?.contact(i, wall, f.x[i] - n[0] * r, f.y[i] - n[1] * r, f.z[i] - n[2] * r, n[0], n[1], n[2])
  if (f.now - last > 1) f.listener?.touch(i, wall, s)
  return f.revision[i] === revision && f.mode[i] !== OUT && f.mode[wall] !== OUT
}

function restingContact(f: Field, i: number, s: number, clings: boolean): void {
  const n = f.normal
  f.vx[i] += n[0] * s
  f.vy[i] += n[1] * s
  f.vz[i] += n[2] * s
  if (!clings) return
  // Right after a bounce, removes the roll that presses the ball against the wall.
  const w = f.wx[i] * n[1] - f.wy[i] * n[0]
  f.wx[i] -= n[1] * w
  f.wy[i] += n[0] * w
}

const hasCushionModel = (f: Field, i: number, wall: number) =>
  f.cadBall[i] === 1 &&
  f.cadFactor[i] * f.cadFactor[wall] > 0 &&
  (f.cadGroup[i] & f.cadMask[wall]) !== 0 &&
  (f.cadGroup[wall] & f.cadMask[i]) !== 0

/** The cushion slows the ball along its face and trades its side spin. */
function cushion(f: Field, i: number, wall: number, s: number, e: number, tx: number, ty: number): void {
  const r = f.r[i]
  const old = f.vx[i] * tx + f.vy[i] * ty
  const w = f.wz[i]
  const max = f.cadFactor[i] * f.cadFactor[wall] * (1 + e) * s
  let lost = (1 - e) * Math.abs(old)
  if (lost < 0) lost = 0
  else if (lost > max) lost = max
  let v = old > 0 ? old - lost : old + lost
  let faster = 1
  const side = Math.abs(w) - f.cad_angz_speed_gap[i]
  if (side > 0) {
    let q = GRIP * r * side
    if (q > max) q = max
    if (w < 0) q = -q
    // One part turns the rebound, the rest only makes it faster or slower.
    v += f.cad_angz_speed_factor[i] * q
    const ax = f.vx[i] + tx * (v - old)
    const ay = f.vy[i] + ty * (v - old)
    const k = ((1 - f.cad_angz_speed_factor[i]) * q * v) / (ax * ax + ay * ay)
    faster = k < -0.5 ? 0.5 : 1 + k
  }
  f.vx[i] = (f.vx[i] + tx * (v - old)) * faster
  f.vy[i] = (f.vy[i] + ty * (v - old)) * faster
  const press = s < f.cad_angz_acc_topdotv[i] ? s / f.cad_angz_acc_topdotv[i] : 1
  f.wz[i] = w * (1 - f.cad_z_ang_daming[i]) + (old / r - w) * 0.1 * f.cad_angz_acc_factor[i] * press
  f.wx[i] *= 1 - f.cad_xy_ang_daming[i]
  f.wy[i] *= 1 - f.cad_xy_ang_daming[i]
}

/** Plain friction along a face. */
function applyWallFriction(f: Field, i: number, wall: number, j: number, tx: number, ty: number): void {
  const max = f.friction[i] * f.friction[wall] * j
  if (max === 0) return
  const r = f.r[i]
  let g = GRIP * (f.vx[i] * tx + f.vy[i] * ty - r * f.wz[i])
  if (g > max) g = max
  else if (g < -max) g = -max
  f.vx[i] -= tx * g
  f.vy[i] -= ty * g
  f.wz[i] += (2.5 * g) / r
}
