/*
 * Advances the field by one tick, cut into STEPS steps. Within a step, time is spent from contact
 * to contact: the searches leave the earliest one in f.next, integrate moves the balls up to it,
 * resolveContact deals with it, and the search begins again. The list of moving balls in f.moving
 * is shared by these functions and has to be renewed after each contact. The rest report comes
 * last, as it reads the modes that settling and sinking leave behind.
 */
import { applyClothFriction, settle } from './cloth.ts'
import { collideBalls } from './collision.ts'
import {
  broadPhase,
  isBroadPhaseStale,
  NONE,
  searchFixed,
  searchPairs,
  WITH_BALL,
  WITH_POCKET,
  WITH_POST,
  WITH_WALL,
} from './detection.ts'
import { enterPocket, sink } from './exits.ts'
import { BEAT, type Field, FLYING, isInMotion, MOVING, STEPS } from './field.ts'
import { land } from './flight.ts'
import { reportPersistentContacts, touchTrigger } from './persistentContacts.ts'
import { tableOf } from './table.ts'
import { bounce } from './wall.ts'

/** Number of contacts after which a step ends early. */
const MAX_CONTACTS = 400

/** One tick of 1/60 s. */
export function tick(f: Field): void {
  // Listeners are called from within a tick, so one that calls tick itself ends up here. The check
  // stands before the try, so this error does not clear the flag of the tick that is running.
  if (f.running) throw new Error('tick was called while a tick runs')
  f.running = 1
  try {
    f.tick++
    f.now++
    if (f.awake) {
      broadPhase(f)
      for (let k = 0; k < STEPS; k++) step(f)
    }
    if (f.listener && (f.awake || f.triggerCount > 0)) reportPersistentContacts(f)
    if (f.awake) {
      settle(f)
      sink(f)
    }
    if (f.awake || f.movers > 0 || f.restPending) reportRest(f)
  } finally {
    f.running = 0
  }
}

function reportRest(f: Field): void {
  let movers = 0
  f.awake = 0
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    if (!isInMotion(f.mode[i])) continue
    f.awake = 1
    movers += f.watched[i]
  }
  const before = f.movers
  f.movers = movers
  if (movers > 0 && before === 0) {
    f.restPending = 1
    f.listener?.rest(1)
  } else if (movers === 0 && f.restPending) {
    // Cleared before the call, so that a stroke made by the listener can set it again and get its
    // own report.
    f.restPending = 0
    f.listener?.rest(0)
  }
}

function step(f: Field): void {
  let moving = listMoving(f)
  for (let k = 0; k < moving; k++) if (f.mode[f.moving[k]] === MOVING) applyClothFriction(f, f.moving[k])
  // Seconds left in this step. After MAX_CONTACTS contacts the loop ends and what is left is
  // dropped, which bounds the work when balls are packed tightly.
  let left = 1 / (BEAT * STEPS)
  for (let n = 0; n < MAX_CONTACTS && moving > 0 && left > 0; n++) {
    if (isBroadPhaseStale(f, moving)) broadPhase(f)
    // The search starts from the time left, so a contact counts only if it comes before the step
    // ends. If none does, integrate uses up the whole rest.
    f.next[0] = left
    f.next[1] = NONE
    searchPairs(f)
    const t = tableOf(f)
    for (let k = 0; k < moving; k++) searchFixed(f, t, f.moving[k])
    for (let k = 0; k < moving; k++) integrate(f, f.moving[k])
    left -= f.next[0]
    if (f.next[1] === NONE) break
    resolveContact(f)
    moving = listMoving(f)
  }
  for (let k = 0; k < moving; k++) if (f.mode[f.moving[k]] === FLYING) land(f, f.moving[k])
}

function listMoving(f: Field): number {
  let n = 0
  for (let k = 0; k < f.ballCount; k++) {
    const i = f.balls[k]
    // Relies on the order of the mode numbers. Entries of f.moving from n on are left over from
    // earlier lists.
    if (f.mode[i] >= MOVING) f.moving[n++] = i
  }
  return n
}

/** Moves ball i up to the time of the next contact. */
function integrate(f: Field, i: number): void {
  const t = f.next[0]
  f.x[i] += f.vx[i] * t
  f.y[i] += f.vy[i] * t
  if (f.mode[i] === FLYING) {
    // Height comes before speed because it needs the speed at the start of t. With vz 3, gravity
    // 15 and t 0.1 the ball rises by (3 - 0.75) * 0.1 = 0.225, and vz becomes 1.5.
    f.z[i] += (f.vz[i] - 0.5 * f.gravity * t) * t
    f.vz[i] -= f.gravity * t
  }
  const j = i * 3
  f.rotation[j] += f.wx[i] * t
  f.rotation[j + 1] += f.wy[i] * t
  f.rotation[j + 2] += f.wz[i] * t
}

function resolveContact(f: Field): void {
  const { next, normal } = f
  const kind = next[1]
  const ball = next[2]
  const other = next[3]
  if (kind === WITH_BALL) collideBalls(f, ball, other)
  else if (kind === WITH_WALL || kind === WITH_POST) {
    normal[0] = next[4]
    normal[1] = next[5]
    normal[2] = 0
    // For a post, other is the body itself; for a wall it is an index into the table's faces.
    bounce(f, ball, kind === WITH_POST ? other : tableOf(f).faces[other].body)
  } else if (kind === WITH_POCKET) enterPocket(f, ball, other)
  else touchTrigger(f, ball, other)
}
