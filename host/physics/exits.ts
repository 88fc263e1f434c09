import { setMode } from './bodies.ts'
import { checkBall, finiteAll } from './check.ts'
import { DOWN, type Field, SINKING, STILL } from './field.ts'
import { tableOf } from './table.ts'
import type { V3 } from './types.ts'

/** Ticks that a ball needs to sink to the floor, and the fraction of its way to the pocket's axis in each. */
const SINK_TICKS = 18
const SINK_SHARE = 0.3

/** Ball i reaches a pocket. It sinks, unless a script puts it elsewhere in the report. */
export function enterPocket(f: Field, i: number, pocket: number): void {
  const p = tableOf(f).pockets[pocket]
  const { body } = p
  const dx = f.x[i] - p.x
  const dy = f.y[i] - p.y
  const away = Math.sqrt(dx * dx + dy * dy)
  const l = away || 1
  const revision = f.revision[i]
  if (f.listener && (f.reportsContacts[i] | f.reportsContacts[body]) !== 0) {
    const speed = Math.sqrt(f.vx[i] * f.vx[i] + f.vy[i] * f.vy[i])
    f.listener.contact(i, body, f.x[i], f.y[i], f.z[i], dx / l, dy / l, 0)
    f.listener?.touch(i, body, speed)
  }
  if (f.revision[i] !== revision) {
    const ex = f.x[i] - p.x
    const ey = f.y[i] - p.y
    if (ex * ex + ey * ey > away * away) return
  }
  if (f.mode[i] >= STILL) sinkTo(f, i, p.x, p.y)
}

function sinkTo(f: Field, i: number, x: number, y: number): void {
  f.vx[i] = f.vy[i] = f.vz[i] = f.wx[i] = f.wy[i] = f.wz[i] = 0
  f.sinkX[i] = x
  f.sinkY[i] = y
  f.sinkTick[i] = 0
  f.mode[i] = SINKING
}

/** `startHoleDrop`: a ball in play sinks towards the target, at the field's own pace. */
export function startSink(f: Field, id: number, target: V3): void {
  checkBall(f, id)
  finiteAll('target', target, 2)
  if (f.mode[id] < STILL) return
  setMode(f, id, SINKING)
  sinkTo(f, id, target[0], target[1])
}

/** `stopHoleDrop`: a sinking ball stays where it is, and counts as down. */
export function stopSink(f: Field, id: number): void {
  checkBall(f, id)
  if (f.mode[id] === SINKING) f.mode[id] = DOWN
}

/** Moves all sinking balls on. They go down the same way whatever scripts do meanwhile. */
export function sink(f: Field): void {
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    if (f.mode[i] !== SINKING) continue
    const n = ++f.sinkTick[i]
    const low = tableOf(f).floor + f.r[i]
    if (n < SINK_TICKS) {
      const part = n / SINK_TICKS
      f.x[i] += (f.sinkX[i] - f.x[i]) * SINK_SHARE
      f.y[i] += (f.sinkY[i] - f.y[i]) * SINK_SHARE
      f.z[i] = f.r[i] + (low - f.r[i]) * part * part
    } else {
      f.x[i] = f.sinkX[i]
      f.y[i] = f.sinkY[i]
      f.z[i] = low
      reachFloor(f, i)
    }
  }
}

/** Ball i lies on the floor: it is out of play, unless a script puts it elsewhere in the report. */
export function reachFloor(f: Field, i: number): void {
  const { floor, floorBody } = tableOf(f)
  f.mode[i] = DOWN
  const revision = f.revision[i]
  if (f.listener && floorBody >= 0 && (f.reportsContacts[i] | f.reportsContacts[floorBody]) !== 0) {
    const speed = Math.abs(f.vz[i])
    f.listener.contact(i, floorBody, f.x[i], f.y[i], floor, 0, 0, 1)
    f.listener?.touch(i, floorBody, speed)
  }
  if (f.revision[i] === revision) f.vx[i] = f.vy[i] = f.vz[i] = f.wx[i] = f.wy[i] = f.wz[i] = 0
}
