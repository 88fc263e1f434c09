/*
 * Runs one scene behind the object that scripts hold. `applyFrom` checks a description, ends the
 * current world, builds the next one and asks for its files. A tick then reports finished loading,
 * runs the simulation steps, animates once, updates the cameras and drops dead entities. State
 * lives in a `World` that is replaced as a whole, and its `dead` flag tells code still running
 * that a callback has ended it.
 */
import * as physics from '../physics/index.ts'
import { stepAim } from './aim.ts'
import { BallField } from './ballField/ballField.ts'
import { notify } from './calls.ts'
import { checkDef, checkScene } from './check.ts'
import { RunningEffects } from './effects.ts'
import { stepMark } from './mark.ts'
import { ModelNode } from './node.ts'
import { ScenePicture } from './picture.ts'
import { moveEntity, removeEntity } from './placed.ts'
import { listenTo, SceneSim } from './simulation.ts'
import { playSound } from './sounds.ts'
import { addDef, addMark, SceneStage } from './stage.ts'
import { TouchDispatcher } from './touch.ts'
import type { Effects, Game, MarkDef, ObjDef, SceneVO, SimFeild, Stage, ViewDef } from './types.ts'
import { finiteNumber } from './vectors.ts'
import { makeView, SceneView } from './view.ts'
import type { SceneContext, World } from './world.ts'

/**
 * Gives a new game a working stage and simulation before `applyFrom`. `makeWorld` copies `objs`
 * into `defs`, so games do not share that list.
 */
const empty: SceneVO = { objs: [], stage: { view: {} } }
const GRAVITY = 15

/** One game object. Scripts add members of their own to it and take them off again, so its state is private. */
export class SceneGame implements Game {
  readonly #context: SceneContext
  #world!: World
  #stage!: Stage
  #sim!: SimFeild
  /** Simulation steps a tick, and the number of all steps so far. */
  #stepsPerTick = 1
  #steps = 0

  constructor(context: SceneContext) {
    this.#context = context
    this.#createWorld(empty)
    // An empty world counts as already reported, so its ticks skip the loading states.
    this.#world.loading = 2
  }

  /**
   * Static, like `tick` and `free`, so that the host reaches the private state without a member on
   * the object scripts use.
   */
  static world(game: SceneGame): World {
    return game.#world
  }

  applyFrom(vo: SceneVO) {
    // Checks come before anything is changed: a description that throws leaves the old scene
    // running.
    checkScene(vo)
    const names = namesOf(vo)
    vo.objs.forEach((def, i) => {
      checkDef(def, names, `object ${i}`)
    })
    if (!this.#world.dead) endWorld(this.#world)
    // The pace goes back to one step a tick, while the step count runs on across scenes.
    this.#stepsPerTick = 1
    this.#createWorld(vo)
    // Comes last because a file may be answered at once, and the answer is looked up in the game's
    // current world.
    load(this.#world)
  }

  /** Instantiates a scene description. */
  #createWorld(vo: SceneVO) {
    this.#world = makeWorld(this.#context, this, vo)
    this.#stage = new SceneStage(this.#world)
    this.#sim = new SceneSim(this.#world)
  }

  getStage(): Stage {
    return this.#stage
  }
  getSimFeild(): SimFeild {
    return this.#sim
  }
  getEffects(): Effects {
    return this.#world.effects
  }
  getTimer(): number {
    return this.#steps
  }
  setUpdateTime(steps: number) {
    const stepsPerTick = finiteNumber(steps, 'setUpdateTime')
    // 0 is allowed and stops steps and animation; -1 or 2.5 throws and leaves the pace as it was.
    if (stepsPerTick < 0 || !Number.isInteger(stepsPerTick))
      throw new Error(`setUpdateTime: ${steps} is no number of steps`)
    this.#stepsPerTick = stepsPerTick
  }
  getUpdateTime(): number {
    return this.#stepsPerTick
  }
  playAudio(index: number, volume: number) {
    playSound(this.#world, index, finiteNumber(volume ?? 256, 'playAudio: volume'))
  }
  addObjJSDef(def: ObjDef): number {
    return addDef(this.#world, def)
  }
  addMarkJSDef(mark: MarkDef): number {
    return addMark(this.#world, mark)
  }

  static tick(game: SceneGame) {
    // Keeps the world the tick began with. If a callback applies another scene, this one is dead
    // and the tick ends; the new world starts with the next tick.
    const world = game.#world
    reportLoaded(world)
    // Read once, so a change made by a callback counts from the next tick.
    const stepsPerTick = game.#stepsPerTick
    // A callback may replace the scene or free the game.
    for (let i = 0; i < stepsPerTick && !world.dead; i++) {
      game.#steps++
      step(world)
    }
    // Animation runs once a tick whatever the pace: 8 steps still turn and age things by one.
    if (stepsPerTick > 0 && !world.dead) animate(world)
    if (world.dead) return
    const { views } = world
    // Not tied to the pace, so cameras keep gliding while the simulation is held at 0.
    for (let i = 0; i < views.length; i++) SceneView.state(views[i]).rig.update()
    SceneView.state(views[0]).ar?.tick()
    removeDead(world)
  }

  static free(game: SceneGame) {
    if (!game.#world.dead) endWorld(game.#world)
  }
}

/**
 * Used for checking and again for the world, so both resolve names alike. A missing list gives an
 * empty map, and of two equal names the later one wins.
 */
function namesOf(vo: SceneVO) {
  return {
    meshes: new Map(vo.anis?.map(mesh => [mesh.name, mesh.x3d])),
    marks: new Map(vo.marks?.map(mark => [mark.name, mark])),
  }
}

function makeWorld(context: SceneContext, game: Game, vo: SceneVO): World {
  const { stage } = vo
  // A `g_force` of 0 is kept; the default applies when the value is absent.
  const gravity = stage.sim_feild?.g_force ?? GRAVITY
  const view = (def: ViewDef, spring?: number) => makeView(def, spring, context)
  const main = view(stage.view, stage.cam_spring)
  const world: World = {
    context,
    game,
    vo,
    dead: false,
    defs: [...vo.objs],
    ...namesOf(vo),
    pendingFiles: new Set(),
    loading: 0,
    entities: [],
    hasDead: false,
    field: physics.makeField(gravity),
    gravity,
    simulates: false,
    bodies: [],
    hit: physics.noHit(),
    contact: null,
    contactOwner: null,
    rest: null,
    restOwner: null,
    views: [main, ...(stage.ex_views ?? []).map(def => view(def))],
    touch: new TouchDispatcher(SceneView.state(main).rig, context, stage.touch_box),
    ballField: null,
    effects: new RunningEffects(context, vo.effects ?? []),
    picture: new ScenePicture(),
    soundNames: new Map(vo.audios?.map((sound, i) => [sound.name, i])),
    played: [],
  }
  // The listener and the ball field take the finished world, so they are attached after it exists.
  world.field.listener = listenTo(world)
  if (stage.puz_map) world.ballField = new BallField(world, stage.puz_map)
  return world
}

/** Destroys the world; entities keep their last values for scripts that still hold them. */
function endWorld(world: World) {
  // Set before the entities are removed: a callback that frees the game or applies a scene
  // meanwhile finds the world dead and does not end it twice.
  world.dead = true
  for (const entity of world.entities) removeEntity(entity)
  world.effects.stop()
  world.entities = []
  world.contact = null
  world.rest = null
  for (const view of world.views) {
    const state = SceneView.state(view)
    state.active = false
    state.picture = null
    state.ar?.stop()
  }
}

function load(world: World) {
  // The set merges repeated names, so a file used by several objects is requested once.
  const { vo, pendingFiles, context } = world
  for (const { x3d } of vo.anis ?? []) pendingFiles.add(x3d)
  for (const { spl } of vo.marks ?? []) pendingFiles.add(spl)
  for (const { audio } of vo.audios ?? []) pendingFiles.add(audio)
  for (const def of vo.objs) {
    for (const file of [
      def.node_dot,
      def.node_ring,
      def.node_head,
      def.node_cue,
      def.mesh_cue,
      def.dot_spl,
    ]) {
      if (file) pendingFiles.add(file)
    }
  }
  // Iterates over a copy: a load may finish synchronously.
  for (const file of [...pendingFiles]) context.ports.load(file)
}

/** The scene's callback runs once, a tick after `applyFrom` at the earliest. */
function reportLoaded(world: World) {
  // State 0 becomes 1 on the first tick, even with nothing pending, so the report comes on the
  // second tick or later. State 2 is set before the callback and keeps it from running again.
  if (world.loading === 0) world.loading = 1
  else if (world.loading === 1 && world.pendingFiles.size === 0) {
    world.loading = 2
    notify(world.context, 'OnResLoaded', world.vo.OnResLoaded, world.game)
  }
}

/** Runs a simulation step: movers first, then the balls. */
function step(world: World) {
  const { entities } = world
  // The length is read again each round, so an entity added by a callback is moved in the same
  // step.
  for (let i = 0; i < entities.length; i++) if (!entities[i].dead) moveEntity(entities[i])
  // A mover's callback may have ended the world, which must then not be simulated.
  if (world.simulates && !world.dead) physics.tick(world.field)
}

function animate(world: World) {
  world.ballField?.step()
  const { entities } = world
  for (let i = 0; i < entities.length; i++) {
    const entity = entities[i]
    if (entity.dead) continue
    if (entity.aim) stepAim(entity)
    if (entity.lines) entity.lines.turn += entity.lines.turnSpeed
    if (entity.node) ModelNode.step(entity.node)
    if (entity.mark) stepMark(entity.mark)
  }
  world.effects.step()
}

/**
 * Moves the living forward in place: from A, dead, B it writes B to index 1 and cuts the length to
 * 2. This keeps the order of placing, in which `endWorld` frees them. Waiting until the end of the
 * tick keeps indices stable for the loops above.
 */
function removeDead(world: World) {
  if (!world.hasDead) return
  world.hasDead = false
  let kept = 0
  for (const entity of world.entities) if (!entity.dead) world.entities[kept++] = entity
  world.entities.length = kept
}
