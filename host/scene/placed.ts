/*
 * Gives scripts a handle on an entity and passes what they do to the simulation. `body` is the
 * entity's index in the physics field and in `world.bodies`, or -1 when it has none; then the
 * values stored on the entity are all there is. With a body the simulation leads, so readers
 * refresh the stored values first and writers pass the new ones on. `commitEntity` adds the body,
 * `moveEntity` runs the movers at each step, and `removeEntity` ends it all but leaves the last
 * values readable.
 */
import * as physics from '../physics/index.ts'
import { run } from './calls.ts'
import type { Entity } from './entity.ts'
import { isBall, makeGhost, showGhost } from './ghost.ts'
import { fadeMark } from './mark.ts'
import { ObjectMover } from './mover.ts'
import type { Color, Flag, MarkDef, Mover, MoverRecord, Node3D, Placed, Quat, V3 } from './types.ts'
import { copy, length, readVec3, readVec4 } from './vectors.ts'

/** The scripts' handle of a placed object. They add members of their own to it. */
export class PlacedObject implements Placed {
  #entity!: Entity

  /** Called once, right after the object was made. */
  static attach(handle: PlacedObject, entity: Entity) {
    handle.#entity = entity
  }
  static of(handle: unknown, what: string): Entity {
    // The private field is there only on objects built by this class or a subclass, so a
    // look-alike with the same members is refused.
    if (typeof handle === 'object' && handle !== null && #entity in handle) return handle.#entity
    throw new Error(`${what}: ${handle} is not a placed object`)
  }

  // ------------------------------------------------------------------------------------------ place and look

  getPos(out: number[] = []): number[] {
    const t = this.#entity
    if (t.body >= 0) physics.readPose(t.world.field, t.body, t.pos)
    // The caller gets a copy, so changing it does not move the object.
    return copy(out, t.pos)
  }
  setPos(pos: V3) {
    const t = this.#entity
    if (t.dead) return
    readVec3(t.pos, pos, 'setPos')
    if (t.body >= 0) physics.drive(t.world.field, t.body, t.pos)
  }
  setDisplay(on: Flag) {
    const t = this.#entity
    if (t.dead) return
    t.shown = !!on
    if (t.mark) {
      // Ends a running fade: the level jumps to its end, and a step of 0 keeps `stepMark` from
      // going on.
      t.mark.level = on ? 1 : 0
      t.mark.step = 0
    }
  }
  getDisplay(): 0 | 1 {
    return this.#entity.shown ? 1 : 0
  }
  setColor(color: Color) {
    const t = this.#entity
    if (!t.dead) readVec4(t.tint, color, 'setColor')
  }
  getBodyNode(): Node3D | null {
    return this.#entity.node
  }
  signAsDead() {
    removeEntity(this.#entity)
  }

  addNewMover(record: MoverRecord): Mover {
    const t = this.#entity
    // The object's present place becomes the mover's home, which is the centre if it runs on a
    // circle.
    const mover = new ObjectMover(record, this.getPos())
    if (!t.dead) t.movers.push(mover)
    return mover
  }
  getMoverByIdx(index: number): Mover | null {
    return this.#entity.movers[index] ?? null
  }
  removeMover(mover: Mover) {
    const { movers } = this.#entity
    const i = movers.indexOf(mover as ObjectMover)
    // Later movers move down by one, so an index used with `getMoverByIdx` may now mean another
    // mover.
    if (i >= 0) movers.splice(i, 1)
  }

  setMark(mark: MarkDef) {
    const t = this.#entity
    if (t.mark && !t.dead) t.mark.def = mark
  }
  fadeIn() {
    const t = this.#entity
    if (!t.mark || t.dead) return
    t.shown = true
    // Goes on from the present level, so a fade can be reversed halfway. A mark without `fade`
    // takes a single tick.
    fadeMark(t.mark, 1)
  }
  fadeOut() {
    const t = this.#entity
    if (!t.mark || t.dead) return
    // `getDisplay` gives 0 from now on, although the mark is still drawn until its level reaches
    // 0.
    t.shown = false
    fadeMark(t.mark, -1)
  }

  // ------------------------------------------------------------------------------------------------- tests

  startTest() {
    const t = this.#entity
    if (t.body >= 0) physics.startTest(t.world.field, t.body)
  }
  endTest() {
    const t = this.#entity
    if (t.body >= 0) physics.endTest(t.world.field, t.body)
  }
  rayTest(from: V3, to: V3, _group: number, mask: number): number {
    const t = this.#entity
    const { world } = t
    // Cleared first, so that `getRayHitObj` cannot return the hit of an earlier test.
    t.rayHit = null
    if (world.dead) return 1
    const [a, b] = [readVec3([], from, 'rayTest: start'), readVec3([], to, 'rayTest: end')]
    const share = physics.sweep(world.field, t.radius, a, b, mask, t.body, world.hit)
    // `world.hit` is shared by all objects of the world and the next sweep writes to it, so the
    // entity found is kept here.
    if (world.hit.body >= 0) t.rayHit = world.bodies[world.hit.body]
    return share
  }
  getRayHitObj<T extends Placed = Placed>(): T | null {
    return (this.#entity.rayHit?.handle as T | undefined) ?? null
  }
  posTest(pos: V3, _group: number, mask: number): 0 | 1 {
    const { world, radius, body } = this.#entity
    return world.dead ? 0 : physics.overlaps(world.field, radius, readVec3([], pos, 'posTest'), mask, body)
  }

  // -------------------------------------------------------------------------------------------- simulation

  holdOffSim(on: Flag) {
    const t = this.#entity
    if (t.body < 0) return
    // True puts the body in and false takes it out. The index stays valid either way, unlike after
    // `removeBody`.
    if (on) physics.putIn(t.world.field, t.body)
    else physics.takeOut(t.world.field, t.body)
  }
  resetPose(pos: V3) {
    const t = this.#entity
    if (t.dead) return
    readVec3(t.pos, pos, 'resetPose')
    if (t.body >= 0) physics.resetPose(t.world.field, t.body, t.pos)
  }
  getSimPoseState(pos: number[], rot: number[]) {
    const t = this.#entity
    if (t.body >= 0) physics.readPose(t.world.field, t.body, t.pos, t.rot)
    copy(pos, t.pos)
    copy(rot, t.rot)
  }
  setSimPoseState(pos: V3, rot: Quat) {
    const t = this.#entity
    if (t.dead) return
    readVec3(t.pos, pos, 'setSimPoseState: position')
    readVec4(t.rot, rot, 'setSimPoseState: rotation')
    if (t.body >= 0) physics.setPose(t.world.field, t.body, t.pos, t.rot)
  }
  setSimStop(on: Flag) {
    const t = this.#entity
    if (on && t.body >= 0) physics.stop(t.world.field, t.body)
  }
  setMotionWatch(on: Flag) {
    const t = this.#entity
    if (t.body >= 0) physics.watch(t.world.field, t.body, on ? 1 : 0)
  }
  setCldGrpMsk(group: number, mask: number) {
    const t = this.#entity
    // Stored even without a body, so that `commitEntity` can apply them later.
    t.group = group
    t.mask = mask
    if (t.body >= 0) physics.setGroup(t.world.field, t.body, group, mask)
  }
  getSpeed(): number {
    const t = this.#entity
    // Without a body this is the speed that `removeBody` saved.
    return t.body >= 0 ? physics.speedOf(t.world.field, t.body) : length(t.speed)
  }
  getVSpeed(out: number[] = []): number[] {
    const t = this.#entity
    if (t.body >= 0) physics.readSpeed(t.world.field, t.body, t.speed)
    return copy(out, t.speed)
  }
  setVSpeed(speed: V3) {
    const t = this.#entity
    const v = readVec3([], speed, 'setVSpeed')
    // Without a body the speed is dropped, and `getVSpeed` goes on giving the stored one.
    if (t.body >= 0) physics.setSpeed(t.world.field, t.body, v)
  }

  // ------------------------------------------------------------------------------------------------- balls

  startHoleDrop(target: V3, _rate: number) {
    const t = this.#entity
    if (t.body >= 0 && isBall(t))
      physics.startSink(t.world.field, t.body, readVec3([], target, 'startHoleDrop'))
  }
  stopHoleDrop(_speed: V3, _ticks: number) {
    const t = this.#entity
    if (t.body >= 0 && isBall(t)) physics.stopSink(t.world.field, t.body)
  }
  startPlace() {
    const t = this.#entity
    if (t.dead) return
    // From here the picture hides the object while its height is 0 or less, until `placeAt` lifts
    // it or `endPlace` lets go.
    t.held = true
    if (t.body >= 0) physics.pickUp(t.world.field, t.body)
  }
  placeAt(pos: V3) {
    const t = this.#entity
    if (t.dead) return
    readVec3(t.pos, pos, 'placeAt')
    if (t.body < 0) return
    if (isBall(t)) physics.placeAt(t.world.field, t.body, t.pos)
    else physics.drive(t.world.field, t.body, t.pos)
  }
  endPlace() {
    const t = this.#entity
    t.held = false
    if (t.body >= 0) physics.putDown(t.world.field, t.body)
  }
  cueShoot(speed: V3, spin: V3) {
    const t = this.#entity
    if (t.dead) return
    // Only a live object gets this far; a stroke on a dead one is ignored without an error.
    if (t.body < 0 || !isBall(t)) {
      throw new Error(
        `cueShoot: "${t.def.name}" has no body in the simulation, so the stroke would never end`,
      )
    }
    physics.strike(
      t.world.field,
      t.body,
      readVec3([], speed, 'cueShoot: speed'),
      readVec3([], spin, 'cueShoot: spin'),
    )
  }
  setGost(obj: Placed | null, centre: V3, cueWay: V3, ballWay: V3, normal: V3) {
    const t = this.#entity
    if (t.dead) return
    const target = obj ? PlacedObject.of(obj, 'setGost') : null
    t.ghost ??= makeGhost()
    showGhost(t.ghost, target, centre, cueWay, ballWay, normal)
    // The script's height is replaced by the radius, so the ghost rests on a cloth at height 0.
    // This has to stand between `showGhost`, which is given the script's centre, and `setGhost`,
    // which passes the centre on.
    t.ghost.centre[2] = t.radius
    // -1 tells the simulation that no ball is aimed at, be it that there is no target or that it
    // is something else.
    const ball = target && isBall(target) ? target.body : -1
    physics.setGhost(t.world.field, ball, t.ghost.centre, t.ghost.ballPath)
  }
  gostOff() {
    const t = this.#entity
    if (t.ghost) t.ghost.shown = false
    if (!t.dead) physics.forgetGhost(t.world.field)
  }
}

/** Adds the body to the simulation as its definition says, where the object stands. */
export function commitEntity(t: Entity): void {
  const { def, world } = t
  // A second call finds a body and does nothing, so an object cannot enter the simulation twice.
  if (t.dead || t.body >= 0 || !def.sim || def.sim.test_obj) return
  const { sim, ex_physics } = def
  // Uses the present pose instead of the one in the definition, so moves made before this call
  // count. The copies keep the entity's arrays apart from what the simulation is given.
  const placed = { ...def, sim, pos: copy([], t.pos), rot: copy([], t.rot) }
  // The trigger flag goes before the shape. A ball shape without `ex_physics` is added as a fixed
  // body.
  if (sim.trigger) t.body = physics.addTrigger(world.field, placed)
  else if (sim.shape.type === 'ball' && ex_physics) {
    t.body = physics.addBall(world.field, { ...placed, ex_physics })
  } else t.body = physics.addFixed(world.field, placed)
  world.bodies[t.body] = t
  // The definition passed above holds its own group and mask, so values that `setCldGrpMsk`
  // changed earlier are applied now.
  if (t.group !== sim.cld_grp || t.mask !== sim.cld_msk) {
    physics.setGroup(world.field, t.body, t.group, t.mask)
  }
}

/** Takes the body out of the simulation for good; the entity keeps its last pose and speed. */
export function removeBody(t: Entity): void {
  if (t.body < 0) return
  const { field, bodies } = t.world
  // Pose and speed have to be read while the body still exists. The index is cleared last because
  // each call before needs it.
  physics.readPose(field, t.body, t.pos, t.rot)
  physics.readSpeed(field, t.body, t.speed)
  physics.remove(field, t.body)
  bodies[t.body] = null
  t.body = -1
}

/** Removes an entity; it keeps its last values. */
export function removeEntity(t: Entity): void {
  if (t.dead) return
  const { world, handle } = t
  removeBody(t)
  // Set before `OnFree` runs, so a script that calls `signAsDead` there returns at once instead of
  // starting over.
  t.dead = true
  t.movers.length = 0
  world.hasDead = true
  world.effects.onEntityRemoved(t)
  run(world.context, `OnFree of "${t.def.name}"`, handle.OnFree, handle)
}

/** Runs one simulation step of an object's movers. */
export function moveEntity(t: Entity): void {
  if (t.movers.length === 0) return
  const { field } = t.world
  if (t.body >= 0) physics.readPose(field, t.body, t.pos)
  let moved = false
  // All movers work on the same place in turn: a path goes on from where the one before it left
  // the object, while a circle or swing replaces x and y.
  for (let i = 0; i < t.movers.length; i++) if (t.movers[i].step(t.pos)) moved = true
  // Passed on once, after all movers. If none moved, the body is left to the simulation.
  if (moved && t.body >= 0) physics.drive(field, t.body, t.pos)
}
