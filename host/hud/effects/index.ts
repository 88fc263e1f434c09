/*
 * Holds the effect definitions of one form and runs the effects started from them. Starting an
 * effect on a HUD item only puts a `RunningEffect` into a numbered place and makes sure the clock
 * steps this object; its parts are made in the first step after the starting tick. Each clock step
 * runs the parts and drops what has ended, and `particles` gathers the drawings afterwards.
 * Numbers are used again, so a caller needs the tag as well to name a certain run. Effects on
 * other objects are passed on to the 3D game and only watched here.
 */
import type { Form } from '../form.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Effects } from '../subsystems.ts'
import type { EffectDesc, Item, ParticlePicture, SceneEffects, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { type Anchor, OnItem } from './anchor.ts'
import { ParticleBatches } from './batches.ts'
import type { EffectContext, Element } from './element.ts'
import { Emitter } from './emitter.ts'
import { Fields, TURN } from './fields.ts'
import { PathPoint } from './path.ts'
import { Pusher } from './pusher.ts'
import { Ribbon } from './ribbon.ts'
import { MovingSprite } from './sprite.ts'

/**
 * One shared array, so that an empty result is the same object from tick to tick.
 */
const NONE: readonly ParticlePicture[] = []
/** Depth limit for effects that emit other effects. */
const MAX_NESTING = 4

/** A running effect. It ends with its item, or when all of its parts have ended. */
class RunningEffect {
  /**
   * Only a mark: each part decides in `step` how it finishes, so live particles can play out.
   */
  #ending = false
  elements: readonly Element[]
  /**
   * Null once the parts exist, or when they were given ready made.
   */
  #begin: (() => Element[]) | null

  constructor(
    readonly tag: number,
    /** Tick in which the effect starts; its parts make their first step in the next one. */
    readonly since: number,
    readonly anchor: Anchor | null,
    /** The effect's parts, or a function that makes them when it starts. */
    parts: readonly Element[] | (() => Element[]),
  ) {
    this.#begin = typeof parts === 'function' ? parts : null
    this.elements = typeof parts === 'function' ? [] : parts
  }
  end() {
    this.#ending = true
  }
  step(now: number): boolean {
    const ending = this.#ending || (this.anchor?.gone() ?? false)
    // An effect that is ended while it waits goes without its parts being made, so its sound
    // doesn't play either.
    if (now <= this.since && this.#begin) return !ending
    if (this.#begin) {
      this.elements = ending ? [] : this.#begin()
      this.#begin = null
    }
    // Filtering keeps the order of the parts, which matters because path points must step before
    // ribbons.
    this.elements = this.elements.filter(element => element.step(ending))
    return this.elements.length > 0
  }
}

/** An effect that plays in the 3D game. */
class SceneEffect implements Element {
  readonly #tag: number
  constructor(
    readonly effects: SceneEffects,
    readonly run: number,
  ) {
    // Kept to recognise the run later: when the number no longer carries this tag, the effect is
    // over.
    this.#tag = effects.getEffectTag(run)
  }
  step(ending: boolean) {
    if (ending) this.effects.endEffect(this.run, this.#tag)
    return !ending && this.effects.getEffectTag(this.run) === this.#tag
  }
}

class FormEffects implements Effects {
  readonly #defs: EffectDesc[] = []
  /** Effects by their number. Those that have ended leave their place to new ones. */
  readonly #runs: (RunningEffect | null)[] = []
  /**
   * Number of each definition within a scene, so that it is added there only once. The map is weak
   * and doesn't keep a finished game in memory.
   */
  readonly #sceneDefs = new WeakMap<SceneEffects, Map<EffectDesc, number>>()
  /**
   * Goes up with every run, so no two runs of this form share a tag.
   */
  #tags = 0
  /**
   * Null after a step, until `particles` gathers the drawings anew.
   */
  #pictures: readonly ParticlePicture[] | null = NONE

  constructor(
    readonly world: World,
    readonly form: Form,
  ) {}

  addEffectDef(def: EffectDesc | readonly EffectDesc[]): number {
    const first = this.#defs.length
    // Definitions are only appended, so a number stays valid. Adding two to an empty list returns
    // 0, and the next call returns 2.
    this.#defs.push(...(Array.isArray(def) ? (def as EffectDesc[]) : [def as EffectDesc]))
    return first
  }
  getEffectDef(name: string): number {
    // Searched from the end, so a later definition hides an older one of the same name.
    return this.#defs.findLastIndex(def => def.name === name)
  }

  addEffectOn(id: number, item: Item | object, offset?: Vec, rot?: number | Vec): number {
    return this.addPauseEftOn(id, item, offset ?? [], rot ?? 0, 0)
  }
  addPauseEftOn(id: number, item: Item | object, offset: Vec, rot: number | Vec, ticks: number): number {
    // Anything but a HUD item is taken to be an object of the 3D game.
    if (!(item instanceof ItemApi)) {
      const second = typeof rot === 'number' ? [0, 0, 0] : rot
      return this.#inScene(id, (scene, def) => scene.addEffectOn(def, item, offset, second))
    }
    return this.#start(id, on(item, offset), null, turnOf(rot), ticks)
  }
  addEffectOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec): number {
    return this.addPauseEftOnAt(id, from, fromOffset, to, toOffset, 0)
  }
  addPauseEftOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec, ticks: number): number {
    return this.#start(id, on(from, fromOffset), on(to, toOffset), 0, ticks)
  }
  addEffect(id: number, from: Vec, to: Vec): number {
    return this.#inScene(id, (scene, def) => scene.addEffect(def, from, to))
  }
  /** Starts an effect in the newest 3D game, and adds its definition there when it is missing. */
  #inScene(id: number, start: (scene: SceneEffects, def: number) => number): number {
    const def = this.#defs[id]
    const scene = this.world.ports.sceneEffects?.()
    if (!def || !scene) return -1
    let known = this.#sceneDefs.get(scene)
    if (!known) {
      known = new Map()
      this.#sceneDefs.set(scene, known)
    }
    const sceneDef = known.get(def) ?? scene.addEffectDef(def)
    known.set(def, sceneDef)
    const running = start(scene, sceneDef)
    // A start that the scene refuses leaves no run behind.
    if (running < 0) return -1
    return this.#keep(
      new RunningEffect(++this.#tags, this.world.clock.tick, null, [new SceneEffect(scene, running)]),
    )
  }

  #start(id: number, anchor: Anchor, target: Anchor | null, turn: number, ticks: number, depth = 0): number {
    const def = this.#defs[id]
    // A failed lookup by name gives -1, which is no index of the list, so it ends here too.
    if (!def || anchor.gone()) return -1
    const now = this.world.clock.tick
    // Negative delays count as none. The function runs in the first step after the starting tick,
    // not now.
    const run = new RunningEffect(++this.#tags, now + Math.max(0, ticks), anchor, () =>
      this.#elements(def, anchor, target, turn, depth),
    )
    return this.#keep(run)
  }
  #keep(run: RunningEffect): number {
    // With runs [A, null, C] the new one gets number 1. The others must keep their numbers, since
    // callers hold them.
    const free = this.#runs.indexOf(null)
    const at = free < 0 ? this.#runs.length : free
    this.#runs[at] = run
    // `step` stops the clock when the last run is gone, so it may have to be started again.
    if (!this.world.clock.runs(this)) this.world.clock.start(this)
    return at
  }
  #elements(def: EffectDesc, anchor: Anchor, target: Anchor | null, turn: number, depth: number): Element[] {
    const points: (PathPoint | undefined)[] = []
    const context: EffectContext = {
      world: this.world,
      anchor,
      target,
      turn,
      points,
      start: (name, on) => {
        const id = this.getEffectDef(name)
        // An effect at depth 0 can lead to four more levels; at depth 4 the start is refused.
        // Without the limit, an effect that emits itself would go on without end.
        const at = depth < MAX_NESTING ? this.#start(id, on, target, turn, 0, depth + 1) : -1
        // A refused start gives -1, where the array holds nothing, so the result is null.
        return this.#runs[at] ?? null
      },
    }
    const all = def.elements.map(record => ({ type: record.type, fields: new Fields(record) }))
    const elements: Element[] = []
    // Path points are stepped first, since ribbons follow their place in this tick.
    for (const { type, fields } of all) {
      if (type !== 'path') continue
      const point = new PathPoint(fields)
      // Filled before the ribbons are made. A missing `pos_id` is 0, the point that `gen1` names.
      points[fields.number('pos_id')] = point
      elements.push(point)
    }
    for (const { type, fields } of all) {
      if (type === 'emitter') elements.push(new Emitter(context, fields))
      else if (type === 'sprite') elements.push(new MovingSprite(context, fields))
      else if (type === 'tracer2d') elements.push(new Ribbon(context, fields))
      else if (type === 'tmfx') elements.push(new Pusher(context, fields))
      else if (type === 'audio') {
        // A sound is no element: it plays once when the parts are made and doesn't keep the effect
        // running.
        this.world.ports.playSound(fields.text('audio'), fields.number('volume', 256))
      } else if (type !== 'path') this.world.reportMisuse(`unknown part "${type}"`, `effect "${def.name}"`)
    }
    return elements
  }

  getEffectTag(running: number): number {
    return this.#runs[running]?.tag ?? -1
  }
  endEffect(running: number, tag: number) {
    const run = this.#runs[running]
    // An old tag is ignored, as the number may belong to another run by now.
    if (run?.tag === tag) run.end()
  }
  clearEffects() {
    // Runs are only asked to end here and may play out, while `free` drops them at once.
    for (const run of this.#runs) run?.end()
  }

  step() {
    this.#pictures = null
    const now = this.world.clock.tick
    // Effects that begin meanwhile have their first step in the next tick.
    const count = this.#runs.length
    // Places are emptied, not removed, so that other runs keep their numbers. Comparing with
    // `false` passes over places that are already empty.
    for (let i = 0; i < count; i++) if (this.#runs[i]?.step(now) === false) this.#runs[i] = null
    // Only empty places at the end can go. Without this the list wouldn't get back to length 0,
    // and the clock would keep running.
    while (this.#runs.length > 0 && this.#runs.at(-1) === null) this.#runs.pop()
    if (this.#runs.length === 0) this.world.clock.stop(this)
  }
  particles(): readonly ParticlePicture[] {
    // Calls between two steps share one result.
    if (this.#pictures) return this.#pictures
    const batches = new ParticleBatches(this.form)
    for (const run of this.#runs) for (const element of run?.elements ?? []) element.draw?.(batches)
    const pictures = batches.pictures()
    this.#pictures = pictures.length > 0 ? pictures : NONE
    return this.#pictures
  }
  free() {
    this.#runs.length = 0
    this.#pictures = NONE
    this.world.clock.stop(this)
  }
}

const on = (item: Item, offset: Vec) => new OnItem(itemOf(item), [offset?.[0] ?? 0, offset?.[1] ?? 0])
/**
 * Of a vector only the third component counts, the turn within the page. 128 units are a quarter
 * turn.
 */
const turnOf = (rot: number | Vec) => (typeof rot === 'number' ? rot : (rot?.[2] ?? 0)) * TURN

export const createEffects = (world: World, form: Form): Effects => new FormEffects(world, form)
