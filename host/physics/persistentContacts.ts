/*
 * Reports contacts that outlast an impact: a ball overlapping a trigger, and a ball running along
 * a wall. Both paths consult lastContactTick, indexed by ball and other body, so that a pair
 * already stamped in the current tick is skipped. Trigger contacts go to the listener here, while
 * wall contacts pass to reportWall with the face's normal left in f.normal.
 */
import { canCollide } from './detection.ts'
import { type Field, MOVING, OUT, STILL } from './field.ts'
import { cellAt, tableOf } from './table.ts'
import { reportWall } from './wall.ts'

/** Distance from a face up to which a ball runs along it. */
const ALONG = 0.002

/** Ball i comes to touch trigger s, or still does. */
export function touchTrigger(f: Field, i: number, s: number): void {
  const at = i * f.capacity + s
  // Read before the stamp is renewed: after a last contact at tick 10, tick 11 continues it, but
  // tick 12 counts as a new touch.
  const last = f.lastContactTick[at]
  f.lastContactTick[at] = f.now
  if (!f.listener || (f.reportsContacts[i] | f.reportsContacts[s]) === 0) return
  const dx = f.x[i] - f.x[s]
  const dy = f.y[i] - f.y[s]
  const dz = f.z[i] - f.z[s]
  const l = Math.sqrt(dx * dx + dy * dy + dz * dz) || 1
  const speed = Math.sqrt(f.vx[i] * f.vx[i] + f.vy[i] * f.vy[i])
  f.listener.contact(i, s, f.x[s], f.y[s], f.z[s], dx / l, dy / l, dz / l)
  // The contact callback may have cleared the listener, hence the second check.
  if (f.now - last > 1) f.listener?.touch(i, s, speed)
}

/** Contacts that last are reported once a tick: balls on triggers, balls that run along a wall. */
export function reportPersistentContacts(f: Field): void {
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    for (let l = 0; l < f.triggerCount; l++) {
      const s = f.triggers[l]
      // Tested again for each trigger, because the listener may have changed the ball's mode
      // during the previous report.
      if (f.mode[i] < STILL) break
      if (f.mode[s] === OUT || !canCollide(f, i, s) || f.lastContactTick[i * f.capacity + s] === f.now)
        continue
      const dx = f.x[i] - f.x[s]
      const dy = f.y[i] - f.y[s]
      const dz = f.z[i] - f.z[s]
      const R = f.r[i] + f.r[s]
      if (dx * dx + dy * dy + dz * dz < R * R) touchTrigger(f, i, s)
    }
    if (f.mode[i] === MOVING) reportWalls(f, i)
  }
}

function reportWalls(f: Field, i: number): void {
  const t = tableOf(f)
  const cell = cellAt(f.x[i], f.y[i])
  if (cell < 0) return
  const near = t.near[cell]
  for (let k = 0; k < near.length; k++) {
    const e = t.faces[near[k]]
    if (e.len === 0 || !canCollide(f, i, e.body) || f.lastContactTick[i * f.capacity + e.body] === f.now)
      continue
    const px = f.x[i] - e.x
    const py = f.y[i] - e.y
    const s = px * e.nx + py * e.ny
    const u = px * e.tx + py * e.ty
    if (s < 0 || s > f.r[i] + ALONG || u < 0 || u > e.len) continue
    f.normal[0] = e.nx
    f.normal[1] = e.ny
    f.normal[2] = 0
    if (!reportWall(f, i, e.body, 0, true)) return
  }
}
