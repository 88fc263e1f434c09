/*
 * Adds, removes, disables and re-enables the bodies of a field, and keeps the lists that hold
 * their ids. A definition is checked first, then addBody takes a free slot and fills in what the
 * kinds share, and its caller adds the size, the mode and the list entry. Disabling goes through
 * hold and release, which share a bit per reason and the mode to return to. Changes that outdate
 * derived data mark it here: pairsStale is raised for pairs, while table and built are set to null
 * for fixed geometry.
 */
import { checkBall, checkBody, finite, finiteAll } from './check.ts'
import {
  BALL,
  EXIT,
  enlarge,
  FIXED,
  type Field,
  FREE,
  isInMotion,
  OUT,
  POST,
  STILL,
  TRIGGER,
} from './field.ts'
import { checkShape } from './shape.ts'
import {
  type BallDef,
  type FixedDef,
  materialFields,
  motionFields,
  type Shape,
  type TriggerDef,
} from './types.ts'

/** Reasons for which a body is disabled, as bits. Each is cleared separately. */
const TAKEN_OUT = 1
const IN_TEST = 2
const PICKED_UP = 4

/** Stops a ball and clears its contact history. */
export function halt(f: Field, id: number): void {
  f.vx[id] = f.vy[id] = f.vz[id] = f.wx[id] = f.wy[id] = f.wz[id] = 0
  f.rotation[id * 3] = f.rotation[id * 3 + 1] = f.rotation[id * 3 + 2] = 0
  f.slowTicks[id] = 0
  f.wallTick[id] = -9
  f.wallSpeed[id] = 0
  setMode(f, id, STILL)
}

/** A body's mode; for a disabled one, the mode it will return to. */
export const stateOf = (f: Field, id: number) => (f.disabledBy[id] === 0 ? f.mode[id] : f.savedMode[id])

/** Sets the mode for a script, and cancels the body's pending contacts. */
export function setMode(f: Field, id: number, mode: number): void {
  // While a body is disabled only the saved mode changes, so release later brings it back in the
  // newest one.
  f.savedMode[id] = mode
  if (f.disabledBy[id] === 0) f.mode[id] = mode
  f.revision[id]++
  f.pairsStale = 1
  if (isInMotion(mode)) f.awake = 1
}

/**
 * Shape and motion values are checked before addBody claims a slot, so a bad definition leaves no
 * half-made ball behind. halt comes after addBody because it needs the cleared disabledBy to set
 * the mode itself.
 */
export function addBall(f: Field, def: BallDef): number {
  const shape = def.sim.shape
  checkShape('the shape of a ball', shape)
  if (shape.type !== 'ball') throw new Error(`a ball has the shape "${shape.type}"`)
  for (const name of motionFields) finite(`ex_physics.${name}`, def.ex_physics?.[name])
  const id = addBody(f, BALL, def)
  for (const name of motionFields) f[name][id] = def.ex_physics[name]
  f.r[id] = shape.r
  // The table is dropped when a ball larger than any before it arrives; maxRadius never shrinks
  // here.
  if (shape.r > f.maxRadius) {
    f.maxRadius = shape.r
    f.table = null
  }
  f.invMass[id] = inverseMass(f, id)
  // Balls report contacts unless the definition says 0; the other kinds keep addBody's rule and
  // report only on 1.
  f.reportsContacts[id] = def.lgc_cld_callback === 0 ? 0 : 1
  f.watched[id] = 1
  halt(f, id)
  enlist(f, id)
  return id
}

/**
 * A cylinder centred on the body's own x and y becomes a post, kept as a radius and a top. Other
 * shapes, and cylinders set off to the side, go through commit and keep their definition.
 */
export function addFixed(f: Field, def: FixedDef): number {
  checkShape('the shape of a fixed body', def.sim.shape)
  const { shape, offset = [0, 0, 0] } = def.sim
  if (containsShape(shape, 'ball')) throw new Error('a sphere can be a ball or a trigger, not a fixed body')
  if (shape.type !== 'cydr') return commit(f, FIXED, def)
  const own = shape.offset ?? [0, 0, 0]
  if (own[0] !== 0 || own[1] !== 0 || offset[0] !== 0 || offset[1] !== 0) return commit(f, FIXED, def)
  const id = addBody(f, POST, def)
  f.r[id] = shape.r
  // Height above the body's position, which is not added in: offset 2, own offset 1 and h 4 give 2
  // + 1 + 2 = 5.
  f.top[id] = offset[2] + own[2] + shape.h / 2
  f.posts[f.postCount++] = id
  setMode(f, id, STILL)
  return id
}

export function addTrigger(f: Field, def: TriggerDef): number {
  const shape = def.sim.shape
  checkShape('the shape of a trigger', shape)
  if (shape.type !== 'ball') {
    if (containsShape(shape, 'ball') || containsShape(shape, 'hull')) {
      throw new Error('a trigger is a sphere, or upright cylinders for pockets, or a box for the floor')
    }
    // Pockets and floor join the fixed list under the kind EXIT; only spheres go on the trigger
    // list.
    return commit(f, EXIT, def)
  }
  const id = addBody(f, TRIGGER, def)
  f.r[id] = shape.r
  setMode(f, id, STILL)
  enlist(f, id)
  return id
}

function commit(f: Field, kind: number, def: FixedDef | TriggerDef): number {
  const id = addBody(f, kind, def)
  // A kept definition marks the body as part of the table: remove, hold and release test it to
  // decide whether to drop the table.
  f.def[id] = def
  f.fixed[f.fixedCount++] = id
  setMode(f, id, STILL)
  f.table = f.built = null
  return id
}

const containsShape = (shape: Shape, type: Shape['type']): boolean =>
  shape.type === type ||
  (shape.type === 'cmpd' && shape.subShapes.some(part => containsShape(part.shape, type)))

/**
 * Every check stands before the slot is taken, so a throw leaves the field as it was.
 */
function addBody(f: Field, kind: number, def: FixedDef): number {
  const { sim, pos, rot = [0, 0, 0, 1] } = def
  finiteAll('pos', pos, 3)
  finiteAll('rot', rot, 4)
  finite('cld_grp', sim.cld_grp)
  finite('cld_msk', sim.cld_msk)
  if (sim.offset) finiteAll('offset', sim.offset, 3)
  const material = sim.bt_info ?? {}
  for (const name of materialFields) finite(`bt_info.${name}`, material[name] ?? 0)
  const cad = [def.cad_cld_grp ?? 0, def.cad_cld_msk ?? 0, def.cad_cld_factor ?? 0]
  finiteAll('cad_cld_grp, cad_cld_msk and cad_cld_factor', cad, 3)
  // The lowest free id wins. If none is free, the search stops at the old capacity, which is the
  // first new slot once the field is enlarged.
  let id = 0
  while (id < f.capacity && f.kind[id] !== FREE) id++
  if (id === f.capacity) enlarge(f)
  f.kind[id] = kind
  f.disabledBy[id] = 0
  f.x[id] = pos[0]
  f.y[id] = pos[1]
  f.z[id] = pos[2]
  for (let i = 0; i < 4; i++) f.q[id * 4 + i] = rot[i]
  f.group[id] = f.ownGroup[id] = sim.cld_grp
  f.mask[id] = f.ownMask[id] = sim.cld_msk
  f.cadBall[id] = def.cad_cld === 1 ? 1 : 0
  f.cadGroup[id] = cad[0]
  f.cadMask[id] = cad[1]
  f.cadFactor[id] = cad[2]
  f.reportsContacts[id] = def.lgc_cld_callback === 1 ? 1 : 0
  f.watched[id] = 0
  for (const name of materialFields) f[name][id] = material[name] ?? 0
  // Clears the row and the column of this id, so that a reused id does not inherit contacts of the
  // body that had it before.
  for (let other = 0; other < f.capacity; other++)
    f.lastContactTick[id * f.capacity + other] = f.lastContactTick[other * f.capacity + id] = -9
  return id
}

/**
 * A mass of 0 or less gives 0, which makes the ball immovable to impulses.
 */
export const inverseMass = (f: Field, id: number) => (f.mass[id] > 0 ? 1 / f.mass[id] : 0)

/** Moves a ball or a trigger to the end of its list. */
function enlist(f: Field, id: number): void {
  // Leaving the list first prevents a double entry when the body is already on it.
  delist(f, id)
  if (f.kind[id] === BALL) f.balls[f.ballCount++] = id
  else f.triggers[f.triggerCount++] = id
  rankBalls(f)
}

function delist(f: Field, id: number): void {
  if (f.kind[id] === BALL) f.ballCount = without(f.balls, f.ballCount, id)
  else if (f.kind[id] === TRIGGER) f.triggerCount = without(f.triggers, f.triggerCount, id)
  else if (f.kind[id] === POST) f.postCount = without(f.posts, f.postCount, id)
  else f.fixedCount = without(f.fixed, f.fixedCount, id)
  rankBalls(f)
}

/**
 * Closes the gap in place, keeps the order and returns the new count: 3, 5, 7 without 5 becomes 3,
 * 7 with count 2. An id that is not listed changes nothing.
 */
function without(list: Int32Array, count: number, id: number): number {
  let n = 0
  for (let k = 0; k < count; k++) if (list[k] !== id) list[n++] = list[k]
  return n
}

function rankBalls(f: Field): void {
  for (let k = 0; k < f.ballCount; k++) f.rank[f.balls[k]] = k
  f.pairsStale = 1
}

/** `signAsDead`: removes a body. Its id may be reused. */
export function remove(f: Field, id: number): void {
  checkBody(f, id)
  // Must run while the kind is still set, since the kind picks the list.
  delist(f, id)
  if (f.def[id]) f.table = f.built = null
  f.def[id] = null
  setMode(f, id, OUT)
  f.mode[id] = OUT
  f.kind[id] = FREE
}

/**
 * The mode is saved for the first reason only; a second hold would otherwise save OUT. Taken out
 * and then in a test, a body has bits 1 | 2 = 3; endTest leaves 1 and it stays disabled until
 * putIn.
 */
function hold(f: Field, id: number, why: number): void {
  if (f.disabledBy[id] === 0) f.savedMode[id] = f.mode[id]
  f.disabledBy[id] |= why
  f.mode[id] = OUT
  if (f.def[id]) f.table = null
}

function release(f: Field, id: number, why: number): void {
  if ((f.disabledBy[id] & why) === 0) return
  f.disabledBy[id] &= ~why
  if (f.disabledBy[id] !== 0) return
  f.mode[id] = f.savedMode[id]
  f.awake = 1
  f.pairsStale = 1
  if (f.def[id]) f.table = null
}

/** `holdOffSim` (0): disables the body; the pose is kept. */
export function takeOut(f: Field, id: number): void {
  checkBody(f, id)
  // Halting before the hold makes STILL the mode that is saved.
  if (f.kind[id] === BALL) halt(f, id)
  hold(f, id, TAKEN_OUT)
}

/** `holdOffSim` (1): enables it again, at rest and last in rank; fixed bodies keep their rank. */
export function putIn(f: Field, id: number): void {
  checkBody(f, id)
  release(f, id, TAKEN_OUT)
  if (f.kind[id] === BALL) {
    f.invMass[id] = inverseMass(f, id)
    halt(f, id)
  }
  // Runs even if another reason still disables the body, so its new rank is settled already.
  if (f.kind[id] === BALL || f.kind[id] === TRIGGER) enlist(f, id)
}

/** `startTest`: disabled until `endTest`, then it goes on as before. */
export function startTest(f: Field, id: number): void {
  checkBody(f, id)
  hold(f, id, IN_TEST)
}

/**
 * Speed and spin were not cleared by startTest, so a moving ball resumes its motion.
 */
export function endTest(f: Field, id: number): void {
  checkBody(f, id)
  release(f, id, IN_TEST)
}

/** `startPlace`: disabled and at rest, with the group and mask of its definition. */
export function pickUp(f: Field, id: number): void {
  checkBall(f, id)
  halt(f, id)
  f.group[id] = f.ownGroup[id]
  f.mask[id] = f.ownMask[id]
  hold(f, id, PICKED_UP)
}

/** `endPlace`: puts a ball down on the table where it lies. */
export function putDown(f: Field, id: number): void {
  checkBall(f, id)
  release(f, id, PICKED_UP)
}

/** `setMotionWatch`: whether the ball counts for the rest report. Balls do from the start. */
export function watch(f: Field, id: number, on: 0 | 1): void {
  checkBody(f, id)
  f.watched[id] = on
}

/** `setCldGrpMsk`: sets the collision group and mask. */
export function setGroup(f: Field, id: number, group: number, mask: number): void {
  checkBody(f, id)
  // ownGroup and ownMask stay untouched, which lets pickUp undo this change.
  f.group[id] = finite('group', group)
  f.mask[id] = finite('mask', mask)
  f.pairsStale = 1
}
