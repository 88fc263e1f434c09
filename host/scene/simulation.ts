/*
 * Joins the physics field of a scene to the scripts, in both directions. `SceneSim` passes timer,
 * reset and motion calls down to the field and stores the scripts' handlers in the World. The
 * listener from `listenTo` brings contacts, touches, strokes and rest events back up. It looks the
 * handlers up in the World at each event, so a handler may be set or replaced after the listener
 * has been made.
 */
import * as physics from '../physics/index.ts'
import { notify } from './calls.ts'
import type { Entity } from './entity.ts'
import { soundContact } from './sounds.ts'
import type { ContactReport, Handler, SimFeild } from './types.ts'
import { finiteNumber } from './vectors.ts'
import type { World } from './world.ts'

export class SceneSim implements SimFeild {
  readonly #world: World
  constructor(world: World) {
    this.#world = world
  }
  initSim() {
    this.#world.simulates = true
  }
  resetSim() {
    physics.resetField(this.#world.field)
  }
  setSimTimer(tick: number) {
    physics.setTimer(this.#world.field, finiteNumber(tick, 'setSimTimer'))
  }
  setObjColideCallback<T>(fn: Handler<T, ContactReport>, obj?: T) {
    this.#world.contact = fn as World['contact']
    this.#world.contactOwner = obj
  }
  setObjMotionOverallCallback<T>(fn: Handler<T, [moving: 0 | 1]>, obj?: T) {
    this.#world.rest = fn as World['rest']
    this.#world.restOwner = obj
  }
  getMoveObjNum(): number {
    return physics.movingCount(this.#world.field)
  }
  resetMotionCounter() {
    physics.forgetMotion(this.#world.field)
  }
}

/** A collected coin is still drawn for a moment, but its contacts must not be reported any more. */
const isTaken = (entity: Entity) => (entity.handle as { coin?: unknown }).coin === 0

/** Forwards simulation events to the scripts, and plays contact sounds. */
export function listenTo(world: World): physics.Listener {
  const { bodies, context } = world
  return {
    contact(a, b, px, py, pz, nx, ny, nz) {
      const one = bodies[a]
      const two = bodies[b]
      // A body number without an entity drops the event. A taken coin is skipped here but not in
      // `touch`, so it can still sound.
      if (!world.contact || !one || !two || isTaken(one) || isTaken(two)) return
      const { contact, contactOwner } = world
      notify(
        context,
        'contact handler',
        contact,
        contactOwner,
        one.handle,
        two.handle,
        px,
        py,
        pz,
        nx,
        ny,
        nz,
      )
    },
    touch(a, b, speed) {
      const one = bodies[a]
      const two = bodies[b]
      if (one && two) soundContact(one, two, speed)
    },
    struck(a) {
      // The ghost is a forecast of the stroke, so the stroke of its ball hides it.
      const ghost = bodies[a]?.ghost
      if (ghost) ghost.shown = false
    },
    rest(moving) {
      notify(context, 'rest handler', world.rest, world.restOwner, moving)
    },
  }
}
