/*
 * Starts effects from definitions, keeps them attached to entities, and advances them tick by
 * tick. A definition's id is its index in the list, and a started effect is known by its slot
 * index plus a tag. `#start` claims a slot, places both ends and fills in the elements; `step`
 * then moves the ends, runs emitters and bolts, and frees the slot when nothing is left to do.
 * Particles of all effects share one store, so they can outlive the run that emitted them.
 */
import { begin, type Emitter, makeEmitter, type Particles, stepEmitter, stepParticles } from './emitter.ts'
import type { Entity } from './entity.ts'
import { ModelNode } from './node.ts'
import { PlacedObject } from './placed.ts'
import type { EffectDef, Effects, LightningDef, Placed, Playing, V3 } from './types.ts'
import { copy, finiteNumber, readVec3, vec3 } from './vectors.ts'
import type { SceneContext } from './world.ts'

/** A running effect. Its slot is reused after it has ended. */
interface Run {
  /**
   * Tells successive uses of one slot apart; drawn from a counter on the context.
   */
  tag: number
  /**
   * Null marks the slot as free.
   */
  def: EffectDef | null
  /** The entity that the effect follows, and the bone on it. */
  target: Entity | null
  bone: ModelNode | null
  second: Entity | null
  /**
   * Relative to the entity at that end, or the point itself when there is none.
   */
  readonly offset: number[]
  readonly offset2: number[]
  /** Current places of both ends. */
  readonly from: number[]
  readonly to: number[]
  readonly emitters: Emitter[]
  readonly bolts: Bolt[]
  /**
   * Looping sounds only; they keep the run alive until it is ended.
   */
  readonly sounds: Playing[]
}

interface Bolt {
  readonly def: LightningDef
  age: number
}

/** The effects of one applied scene. */
export class RunningEffects implements Effects {
  readonly #context: SceneContext
  readonly #defs: EffectDef[] = []
  readonly #runs: Run[] = []
  readonly #particles: Particles

  constructor(context: SceneContext, defs: readonly EffectDef[]) {
    this.#context = context
    this.#particles = { list: [], count: 0, direction: vec3(), random: context.ports.random }
    for (const def of defs) this.addEffectDef(def)
  }

  static runs(effects: RunningEffects): readonly Run[] {
    return effects.#runs
  }
  static particles(effects: RunningEffects): Particles {
    return effects.#particles
  }

  addEffectDef(def: EffectDef): number {
    if (!Array.isArray(def?.elements))
      throw new Error(`addEffectDef: "${def?.name}" has no list \`elements\``)
    this.#defs.push(def)
    return this.#defs.length - 1
  }
  getEffectDef(name: string): number {
    // The last definition of a name wins. An unknown name gives -1, for which `#start` finds no
    // definition and starts nothing.
    return this.#defs.findLastIndex(def => def.name === name)
  }

  addEffect(id: number, from: V3, to: V3): number {
    return this.#start(id, null, null, null, from, to ?? from)
  }
  addEffectOn(id: number, target: Placed | object, offset: V3, second: V3): number {
    const entity = entityOf(target)
    // A node whose part id is not above 0 counts as the entity itself, without a bone offset.
    const bone = target instanceof ModelNode && ModelNode.part(target).id > 0 ? target : null
    return this.#start(id, entity, bone, entity, offset, second ?? [0, 0, 0])
  }
  addEffectOnAt(id: number, a: Placed, offsetA: V3, b: Placed, offsetB: V3): number {
    return this.#start(id, entityOf(a), null, entityOf(b), offsetA, offsetB)
  }

  getEffectTag(run: number): number {
    const running = this.#runs[run]
    return running?.def ? running.tag : -1
  }
  endEffect(run: number, tag: number) {
    const running = this.#runs[run]
    // An old tag must not end a newer effect in the same slot: if slot 0 ended with tag 7 and now
    // runs with tag 8, `endEffect(0, 7)` does nothing.
    if (running?.def && running.tag === tag) end(running)
  }
  clearEffects() {
    // Effects bound to a bone keep running here, unlike in `stop`.
    for (const run of this.#runs) if (run.def && !run.bone) end(run)
  }

  /** Ends all effects, together with the scene. */
  stop() {
    for (const run of this.#runs) if (run.def) end(run)
    this.#particles.count = 0
  }

  /** Effects on a removed entity end with it, or stay at its last position. */
  onEntityRemoved(entity: Entity) {
    for (let i = 0; i < this.#runs.length; i++) {
      const run = this.#runs[i]
      if (!run.def || (run.target !== entity && run.second !== entity)) continue
      // Must come before the links are cut, since it stores the final position that the run keeps
      // from then on.
      follow(run)
      if (run.target === entity) run.target = null
      if (run.second === entity) run.second = null
      for (const emitter of run.emitters) if (emitter.def.done_on_lost_org) emitter.done = true
    }
  }

  step() {
    for (let i = 0; i < this.#runs.length; i++) {
      const run = this.#runs[i]
      if (!run.def) continue
      follow(run)
      let busy = false
      for (let k = 0; k < run.emitters.length; k++) {
        if (stepEmitter(run.emitters[k], run.from, this.#particles)) busy = true
      }
      // Runs backwards because `splice` shifts later entries. A bolt with time 3 stays for two
      // steps and goes in the third; one with time 0 or none stays until the run ends.
      for (let k = run.bolts.length - 1; k >= 0; k--) {
        const bolt = run.bolts[k]
        if (++bolt.age < (bolt.def.time || Number.POSITIVE_INFINITY)) busy = true
        else run.bolts.splice(k, 1)
      }
      if (!busy && run.sounds.length === 0) end(run)
    }
    stepParticles(this.#particles)
  }

  #start(
    id: number,
    target: Entity | null,
    bone: ModelNode | null,
    second: Entity | null,
    from: V3,
    to: V3,
  ): number {
    const def = this.#defs[id]
    if (!def || target?.dead || second?.dead) return -1
    let index = this.#runs.findIndex(run => !run.def)
    if (index < 0) index = this.#runs.push(makeRun()) - 1
    const run = this.#runs[index]
    // Both offsets are read before `def` is set, so an error here leaves the slot free.
    readVec3(run.offset, from, `effect "${def.name}"`)
    readVec3(run.offset2, to, `effect "${def.name}"`)
    run.def = def
    run.tag = ++this.#context.tags
    run.target = target
    run.bone = bone
    run.second = second
    // An end without an entity keeps this point; `follow` overwrites the others. Both must be in
    // place before `#fill`, because emitters begin at `run.from`.
    copy(run.from, run.offset)
    copy(run.to, run.offset2)
    follow(run)
    this.#fill(run, def)
    return index
  }

  #fill(run: Run, def: EffectDef) {
    for (const element of def.elements) {
      if (element.type === 'emitter') {
        const emitter = makeEmitter(element)
        begin(emitter, run.from)
        run.emitters.push(emitter)
      } else if (element.type === 'lightning') run.bolts.push({ def: element, age: 0 })
      else if (element.type === 'audio') {
        const volume = finiteNumber(element.volume ?? 256, `effect "${def.name}": volume`)
        const playing = this.#context.ports.playSound(element.audio, volume, !!element.loop)
        // A sound that plays once is not kept, so ending the run does not stop it.
        if (playing && element.loop) run.sounds.push(playing)
      }
    }
  }
}

const makeRun = (): Run => ({
  tag: 0,
  def: null,
  target: null,
  bone: null,
  second: null,
  offset: vec3(),
  offset2: vec3(),
  from: vec3(),
  to: vec3(),
  emitters: [],
  bolts: [],
  sounds: [],
})

function end(run: Run) {
  run.def = null
  run.target = null
  run.second = null
  run.bone = null
  run.emitters.length = 0
  run.bolts.length = 0
  for (const playing of run.sounds) playing.stop()
  run.sounds.length = 0
}

function entityOf(target: unknown): Entity {
  return target instanceof ModelNode ? ModelNode.owner(target) : PlacedObject.of(target, 'addEffectOn')
}

/** Updates both ends from their entities, as long as those exist. */
function follow(run: Run) {
  if (run.target) {
    run.target.handle.getPos(run.from)
    const place = run.bone ? ModelNode.part(run.bone).place : null
    // The offset is added along the world axes, not turned with the entity: an entity at x 50 with
    // offset 2 and a bone place of 1 gives 53.
    for (let i = 0; i < 3; i++) run.from[i] += run.offset[i] + (place ? place[i] : 0)
  }
  if (run.second) {
    run.second.handle.getPos(run.to)
    for (let i = 0; i < 3; i++) run.to[i] += run.offset2[i]
  }
}
