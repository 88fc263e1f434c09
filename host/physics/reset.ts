import { halt, stateOf } from './bodies.ts'
import { finite } from './check.ts'
import { BALL, DOWN, type Field, isInMotion, STILL, TRIGGER } from './field.ts'

/** `resetSim`: resets everything but poses. Ranks then follow the body ids. */
export function resetField(f: Field): void {
  f.tick = f.now = f.movers = f.restPending = f.ghost.on = 0
  f.lastContactTick.fill(-9)
  f.ballCount = f.triggerCount = 0
  for (let id = 0; id < f.capacity; id++) {
    if (f.kind[id] === TRIGGER) f.triggers[f.triggerCount++] = id
    if (f.kind[id] !== BALL) continue
    f.rank[id] = f.ballCount
    f.balls[f.ballCount++] = id
    if (stateOf(f, id) >= STILL) halt(f, id)
    else if (f.disabledBy[id]) f.savedMode[id] = DOWN
    else f.mode[id] = DOWN
  }
}

/** `setSimTimer`: sets the counter that scripts read. Nothing in the simulation depends on it. */
export function setTimer(f: Field, t: number): void {
  f.tick = finite('t', t)
}

/** `getMoveObjNum`: number of watched bodies that move. */
export function movingCount(f: Field): number {
  let n = 0
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    if (isInMotion(f.mode[i])) n += f.watched[i]
  }
  return n
}

/** `resetMotionCounter`: drops a report of rest that is still due. */
export function forgetMotion(f: Field): void {
  f.movers = f.restPending = 0
}
