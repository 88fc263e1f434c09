import { AimThing, makeAim } from './aim.ts'
import { run } from './calls.ts'
import { checkDef } from './check.ts'
import { isBall } from './ghost.ts'
import { LineThing, makeLines } from './lines.ts'
import { makeMark } from './mark.ts'
import { ModelNode } from './node.ts'
import { commitThing, PlacedThing } from './placed.ts'
import { four, real, take, triple, turned } from './space.ts'
import type { Thing } from './thing.ts'
import type { MarkDef, ObjDef, Placed, PuzMap, Stage, TouchBox, V3, View } from './types.ts'
import { CameraOps, makeView, SceneView } from './view.ts'
import type { World } from './world.ts'

/** Views beyond those of the description come into being when they are asked for. */
const MOST_VIEWS = 5
const SPARE_VIEW = { w: 360, h: 480 }

export class SceneStage extends CameraOps implements Stage {
  readonly #world: World

  constructor(world: World) {
    super(SceneView.state(world.views[0]).lens)
    this.#world = world
  }

  addLargeObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T {
    return place(this.#world, def, pos, turn ?? 0) as T
  }
  addActiveObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T {
    return place(this.#world, def, pos, turn ?? 0) as T
  }
  commitActiveObjCldInfo(obj: Placed) {
    commitThing(PlacedThing.of(obj, 'commitActiveObjCldInfo'))
  }
  // The table's shapes are put together by themselves.
  submitStaticCldInfo() {}
  commitStaticCldInfo() {}

  getMajorView(): View {
    return this.#world.views[0]
  }
  getExView(index: number): View | null {
    const { views, vo, house } = this.#world
    const model = vo.stage.ex_views?.[1]
    while (model && Number.isInteger(index) && index < MOST_VIEWS && views.length <= index + 1) {
      const def = { ...model, ...SPARE_VIEW, r2tex_box: null }
      views.push(makeView(def, undefined, house))
    }
    return index >= 0 ? (views[index + 1] ?? null) : null
  }
  getTouchBox(): TouchBox {
    return this.#world.touch
  }
  getPuzMap(): PuzMap {
    throw new Error('getPuzMap: this scene has no ball field')
  }
  setTraceObj(ball: Placed | null) {
    const { lens } = SceneView.state(this.#world.views[0])
    lens.release()
    if (!ball) return
    const thing = PlacedThing.of(ball, 'setTraceObj')
    if (!thing.dead && isBall(thing)) lens.followed = thing
  }
}

function place(world: World, index: number, pos: V3, turn: number): Placed {
  const def = world.defs[index]
  if (!def) throw new Error(`placing: the scene has no object ${index}, only 0 to ${world.defs.length - 1}`)
  const thing = makeThing(world, def)
  take(thing.pos, pos, `placing "${def.name ?? index}"`)
  turned(thing.rot, 0, 0, real(turn, `placing "${def.name ?? index}": turn`))
  if (world.dead) {
    thing.dead = true
    return thing.face
  }
  world.things.push(thing)
  run(world.house, `OnInit of "${def.name}"`, thing.face.OnInit, thing.face)
  return thing.face
}

function makeThing(world: World, def: ObjDef): Thing {
  const aims = def.type === 'aim_pool'
  const draws = aims || def.type === 'tool_line'
  const face = aims ? new AimThing() : draws ? new LineThing() : new PlacedThing()
  const mark = def.type === 'mark' ? world.marks.get(def.mark ?? '') : undefined
  const { house } = world
  house.keys += 1000
  const thing: Thing = {
    world,
    face,
    def,
    key: house.keys,
    body: -1,
    group: def.sim?.cld_grp ?? 0,
    mask: def.sim?.cld_msk ?? 0,
    pos: triple(),
    rot: four(0, 0, 0, 1),
    speed: triple(),
    radius: radiusOf(def),
    shown: true,
    dead: false,
    held: false,
    tint: four(1, 1, 1, 1),
    node: null,
    movers: [],
    rayHit: null,
    lines: draws ? makeLines(def) : null,
    aim: aims ? makeAim(def) : null,
    mark: mark ? makeMark(mark) : null,
    ghost: null,
  }
  const file = def.ani_body ? world.meshes.get(def.ani_body) : undefined
  if (file) thing.node = new ModelNode(thing, house.ports.bones(file))
  PlacedThing.join(face, thing)
  Object.assign(face, def.ex_attr)
  return thing
}

/** What a test of this object sweeps along the cloth. */
function radiusOf(def: ObjDef): number {
  const shape = def.sim?.shape
  return shape?.type === 'ball' || shape?.type === 'cydr' ? shape.r : (def.shadow_z ?? 0)
}

export function addDef(world: World, def: ObjDef): number {
  checkDef(def, world, `object ${world.defs.length}`)
  return world.defs.push(def) - 1
}

/** The newest mark of a name counts; what is placed keeps its picture. */
export function addMark(world: World, mark: MarkDef): number {
  if (!mark?.name) throw new Error('addMarkJSDef: the mark has no name')
  real(mark.scale, `addMarkJSDef "${mark.name}": scale`)
  world.marks.set(mark.name, mark)
  world.house.ports.load(mark.spl)
  return world.marks.size - 1
}
