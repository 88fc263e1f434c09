import { type Field, FLYING, MOVING, STEPS, STILL } from './field.ts'

/** A ball whose centre is this much higher than its radius is above the cloth. */
const ABOVE = 0.05
/** A ball that is hit upwards faster than this leaves the cloth. */
const LIFT_OFF_SPEED = 0.2
/** Below this speed nothing moves, even where the thresholds are 0. */
const MIN_SPEED = 1e-6
/** Ticks below the sleeping thresholds after which a ball rests. */
const SLEEP_TICKS = 120

export const isAirborne = (f: Field, i: number) => f.z[i] > f.r[i] + ABOVE

/** Wakes ball i after a contact has given it speed. */
export function wake(f: Field, i: number): void {
  if (f.invMass[i] === 0 || f.mode[i] === FLYING) return
  const mode = f.vz[i] > LIFT_OFF_SPEED || isAirborne(f, i) ? FLYING : MOVING
  if (mode === MOVING) f.vz[i] = 0
  if (mode === f.mode[i]) return
  f.mode[i] = mode
  f.pairsStale = 1
}

/** Friction of the cloth on a ball that slides or rolls, for one step. */
export function applyClothFriction(f: Field, i: number): void {
  const r = f.r[i]
  const vx = f.vx[i]
  const vy = f.vy[i]
  const v2 = vx * vx + vy * vy
  if (f.mov_friction[i] > 0) {
    // Speed of the lowest point over the cloth.
    const ux = vx - r * f.wy[i]
    const uy = vy + r * f.wx[i]
    const slip = Math.sqrt(ux * ux + uy * uy)
    if (slip > f.mov_rowf_delta_gap[i]) {
      const gain = f.mov_friction_2_ang[i] * (50 / 3)
      const gap = f.still_row_boost_gap[i]
      const roll = r * Math.sqrt(f.wx[i] * f.wx[i] + f.wy[i] * f.wy[i])
      const push = v2 < gap * gap && roll > gap * (1 + gain) ? 1 + f.still_row_boost[i] : 1
      let a = (8 * f.mov_friction[i]) / STEPS
      if (a * (push + gain) > slip) a = slip / (push + gain)
      a /= slip
      f.vx[i] = vx - ux * a * push
      f.vy[i] = vy - uy * a * push
      f.wx[i] -= (uy * a * gain) / r
      f.wy[i] += (ux * a * gain) / r
      return
    }
  }
  const v = Math.sqrt(v2)
  let loss = v > f.mov_rowf_big_speed[i] ? f.mov_rowf_big_factor[i] : f.mov_rowf_mid_factor[i]
  if (v < f.mov_rowf_low_speed[i]) loss -= f.mov_rowf_low_factor[i] * (f.mov_rowf_low_speed[i] - v)
  loss /= STEPS
  const k = loss < v ? 1 - loss / v : 0
  f.vx[i] = vx * k
  f.vy[i] = vy * k
  f.wx[i] = (-vy * k) / r
  f.wy[i] = (vx * k) / r
}

/** End of a tick: balls turn, side spin fades, slow balls come to rest. */
export function settle(f: Field): void {
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    const mode = f.mode[i]
    if (mode < MOVING) continue
    rotateBall(f, i)
    dampen(f, i)
    if (mode === FLYING) f.wz[i] *= f.mov_zrot_damping[i]
    else if (comesToRest(f, i)) {
      f.vx[i] = f.vy[i] = f.vz[i] = f.wx[i] = f.wy[i] = f.wz[i] = 0
      f.slowTicks[i] = 0
      f.mode[i] = STILL
    }
  }
}

function dampen(f: Field, i: number): void {
  const linear = f.linear_damping[i]
  const angular = f.angular_damping[i]
  if (linear > 0) {
    const k = 1 - linear / 60
    f.vx[i] *= k
    f.vy[i] *= k
    f.vz[i] *= k
  }
  if (angular > 0) {
    const k = 1 - angular / 60
    f.wx[i] *= k
    f.wy[i] *= k
    f.wz[i] *= k
  }
}

function comesToRest(f: Field, i: number): boolean {
  const slow = f.linear_sleeping_threshold[i]
  const spinThreshold = f.angular_sleeping_threshold[i]
  const v2 = f.vx[i] * f.vx[i] + f.vy[i] * f.vy[i]
  const roll2 = (f.wx[i] * f.wx[i] + f.wy[i] * f.wy[i]) * f.r[i] * f.r[i]
  const stop = f.mov_stop_speed[i]
  const stands = (v2 <= stop * stop && roll2 <= 4 * stop * stop) || v2 + roll2 <= MIN_SPEED * MIN_SPEED
  f.wz[i] *= stands ? 0.9 : f.mov_zrot_damping[i]
  const side = Math.abs(f.wz[i])
  f.slowTicks[i] = v2 < slow * slow && side < spinThreshold ? f.slowTicks[i] + 1 : 0
  return (
    (stands && (side <= f.mov_stop_angspeed[i] || side <= spinThreshold || side <= MIN_SPEED)) ||
    f.slowTicks[i] >= SLEEP_TICKS
  )
}

/** Turns the ball by the tick's rotation vector: the tangent of the half angle h is taken as h + h³/3. */
function rotateBall(f: Field, i: number): void {
  const t = f.rotation
  const j = i * 3
  const s = t[j] * t[j] + t[j + 1] * t[j + 1] + t[j + 2] * t[j + 2]
  if (s === 0) return
  const k = 0.5 * (1 + s / 12)
  const a = t[j] * k
  const b = t[j + 1] * k
  const c = t[j + 2] * k
  t[j] = t[j + 1] = t[j + 2] = 0
  const q = f.q
  const p = i * 4
  const x = q[p]
  const y = q[p + 1]
  const z = q[p + 2]
  const w = q[p + 3]
  const nx = x + a * w + b * z - c * y
  const ny = y + b * w + c * x - a * z
  const nz = z + c * w + a * y - b * x
  const nw = w - a * x - b * y - c * z
  const n = 1 / Math.sqrt(nx * nx + ny * ny + nz * nz + nw * nw)
  q[p] = nx * n
  q[p + 1] = ny * n
  q[p + 2] = nz * n
  q[p + 3] = nw * n
}
