import * as physics from '../physics/index.ts'
import { stepAim } from './aim.ts'
import { tell } from './calls.ts'
import { checkDef, checkScene } from './check.ts'
import { RunningEffects } from './effects.ts'
import { stepMark } from './mark.ts'
import { ModelNode } from './node.ts'
import { ScenePicture } from './picture.ts'
import { moveThing, removeThing } from './placed.ts'
import { listenTo, SceneSim } from './simulation.ts'
import { playSound } from './sounds.ts'
import { real } from './space.ts'
import { addDef, addMark, SceneStage } from './stage.ts'
import { TouchGate } from './touch.ts'
import type { Effects, Game, MarkDef, ObjDef, SceneVO, SimFeild, Stage, ViewDef } from './types.ts'
import { makeView, SceneView } from './view.ts'
import type { House, World } from './world.ts'

const empty: SceneVO = { objs: [], stage: { view: {} } }
const GRAVITY = 15

/** One game object. Scripts hang members of their own on it and take them off again, so its state is private. */
export class SceneGame implements Game {
  readonly #house: House
  #world!: World
  #stage!: Stage
  #sim!: SimFeild
  /** Simulation steps a tick, and all that were made. */
  #pace = 1
  #steps = 0

  constructor(house: House) {
    this.#house = house
    this.#settle(empty)
    this.#world.loading = 2
  }

  static world(game: SceneGame): World {
    return game.#world
  }

  applyFrom(vo: SceneVO) {
    checkScene(vo)
    const names = namesOf(vo)
    vo.objs.forEach((def, i) => {
      checkDef(def, names, `object ${i}`)
    })
    if (!this.#world.dead) endWorld(this.#world)
    this.#pace = 1
    this.#settle(vo)
    load(this.#world)
  }

  /** Brings a description into being. */
  #settle(vo: SceneVO) {
    this.#world = makeWorld(this.#house, this, vo)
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
    const pace = real(steps, 'setUpdateTime')
    if (pace < 0 || !Number.isInteger(pace)) throw new Error(`setUpdateTime: ${steps} is no number of steps`)
    this.#pace = pace
  }
  getUpdateTime(): number {
    return this.#pace
  }
  playAudio(index: number, volume: number) {
    playSound(this.#world, index, real(volume ?? 256, 'playAudio: volume'))
  }
  addObjJSDef(def: ObjDef): number {
    return addDef(this.#world, def)
  }
  addMarkJSDef(mark: MarkDef): number {
    return addMark(this.#world, mark)
  }

  static tick(game: SceneGame) {
    const world = game.#world
    reportLoaded(world)
    const pace = game.#pace
    // A callback may replace the scene or free the game.
    for (let i = 0; i < pace && !world.dead; i++) {
      game.#steps++
      step(world)
    }
    if (pace > 0 && !world.dead) animate(world)
    if (world.dead) return
    const { views } = world
    for (let i = 0; i < views.length; i++) SceneView.state(views[i]).lens.glide()
    tidy(world)
  }

  static free(game: SceneGame) {
    if (!game.#world.dead) endWorld(game.#world)
  }
}

function namesOf(vo: SceneVO) {
  return {
    meshes: new Map(vo.anis?.map(mesh => [mesh.name, mesh.x3d])),
    marks: new Map(vo.marks?.map(mark => [mark.name, mark])),
  }
}

function makeWorld(house: House, game: Game, vo: SceneVO): World {
  const { stage } = vo
  const gravity = stage.sim_feild?.g_force ?? GRAVITY
  const view = (def: ViewDef, spring?: number) => makeView(def, spring, house)
  const main = view(stage.view, stage.cam_spring)
  const world: World = {
    house,
    game,
    vo,
    dead: false,
    defs: [...vo.objs],
    ...namesOf(vo),
    awaited: new Set(),
    loading: 0,
    things: [],
    untidy: false,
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
    touch: new TouchGate(SceneView.state(main).lens, house, stage.touch_box),
    effects: new RunningEffects(house, vo.effects ?? []),
    picture: new ScenePicture(),
    soundNames: new Map(vo.audios?.map((sound, i) => [sound.name, i])),
    played: [],
  }
  world.field.listener = listenTo(world)
  return world
}

/** Everything ends; things keep their last values for whoever still holds them. */
function endWorld(world: World) {
  world.dead = true
  for (const thing of world.things) removeThing(thing)
  world.effects.stop()
  world.things = []
  world.contact = null
  world.rest = null
  for (const view of world.views) {
    const state = SceneView.state(view)
    state.active = false
    state.picture = null
  }
}

function load(world: World) {
  const { vo, awaited, house } = world
  for (const { x3d } of vo.anis ?? []) awaited.add(x3d)
  for (const { spl } of vo.marks ?? []) awaited.add(spl)
  for (const { audio } of vo.audios ?? []) awaited.add(audio)
  for (const def of vo.objs) {
    for (const file of [
      def.node_dot,
      def.node_ring,
      def.node_head,
      def.node_cue,
      def.mesh_cue,
      def.dot_spl,
    ]) {
      if (file) awaited.add(file)
    }
  }
  // An answer may come inside the request.
  for (const file of [...awaited]) house.ports.load(file)
}

/** The scene's callback runs once, a tick after `applyFrom` at the earliest. */
function reportLoaded(world: World) {
  if (world.loading === 0) world.loading = 1
  else if (world.loading === 1 && world.awaited.size === 0) {
    world.loading = 2
    tell(world.house, 'OnResLoaded', world.vo.OnResLoaded, world.game)
  }
}

/** Movers first, then the balls. */
function step(world: World) {
  const { things } = world
  for (let i = 0; i < things.length; i++) if (!things[i].dead) moveThing(things[i])
  if (world.simulates && !world.dead) physics.tick(world.field)
}

function animate(world: World) {
  const { things } = world
  for (let i = 0; i < things.length; i++) {
    const thing = things[i]
    if (thing.dead) continue
    if (thing.aim) stepAim(thing)
    if (thing.lines) thing.lines.turn += thing.lines.turnSpeed
    if (thing.node) ModelNode.step(thing.node)
    if (thing.mark) stepMark(thing.mark)
  }
  world.effects.step()
}

function tidy(world: World) {
  if (!world.untidy) return
  world.untidy = false
  let kept = 0
  for (const thing of world.things) if (!thing.dead) world.things[kept++] = thing
  world.things.length = kept
}
