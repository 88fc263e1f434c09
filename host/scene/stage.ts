/*
 * Places a scene's objects and hands scripts its views, touch box and ball field. A placement goes
 * from an index in `defs` through `makeEntity`, which builds the entity and its handle, to
 * `place`, which sets position and turn, lists the entity in the World and then runs OnInit. A new
 * entity has body -1; committing its collision data is a separate call. Camera calls on the stage
 * act on the rig of the main view, `views[0]`, which must exist before the stage is built.
 */
import { AimObject, makeAim } from './aim.ts'
import { FieldBallObject } from './ballField/fieldBall.ts'
import { run } from './calls.ts'
import { checkDef } from './check.ts'
import type { Entity } from './entity.ts'
import { isBall } from './ghost.ts'
import { LineObject, makeLines } from './lines.ts'
import { makeMark } from './mark.ts'
import { ModelNode } from './node.ts'
import { commitEntity, PlacedObject } from './placed.ts'
import type { MarkDef, ObjDef, ObjKind, Placed, PuzMap, Stage, TouchBox, V3, View } from './types.ts'
import { finiteNumber, quatFromEuler, readVec3, vec3, vec4 } from './vectors.ts'
import { CameraOps, makeView, SceneView } from './view.ts'
import type { World } from './world.ts'

/** Views beyond those of the description are created on demand. */
const MAX_VIEWS = 5
const SPARE_VIEW = { w: 360, h: 480 }

export class SceneStage extends CameraOps implements Stage {
  readonly #world: World

  constructor(world: World) {
    super(SceneView.state(world.views[0]).rig)
    this.#world = world
  }

  addLargeObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T {
    return place(this.#world, def, pos, turn ?? 0) as T
  }
  addActiveObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T {
    return place(this.#world, def, pos, turn ?? 0) as T
  }
  commitActiveObjCldInfo(obj: Placed) {
    // Balls of the ball field get their bodies from the field.
    if (!(obj instanceof FieldBallObject)) commitEntity(PlacedObject.of(obj, 'commitActiveObjCldInfo'))
  }
  // Nothing to do: the static collision geometry is rebuilt on demand.
  submitStaticCldInfo() {}
  commitStaticCldInfo() {}

  getMajorView(): View {
    return this.#world.views[0]
  }
  getExView(index: number): View | null {
    const { views, vo, context } = this.#world
    const model = vo.stage.ex_views?.[1]
    // View 0 is the main one, so extra view n lies at n + 1. With 3 views present, index 3 adds
    // two views, at 3 and 4. Index 5 adds none and gives null unless the description has that
    // many. Without a second extra view as the model, nothing is added either.
    while (model && Number.isInteger(index) && index < MAX_VIEWS && views.length <= index + 1) {
      // The later spreads win: a spare view keeps the model's other fields, but has its own size
      // and no texture box.
      const def = { ...model, ...SPARE_VIEW, r2tex_box: null }
      views.push(makeView(def, undefined, context))
    }
    return index >= 0 ? (views[index + 1] ?? null) : null
  }
  getTouchBox(): TouchBox {
    return this.#world.touch
  }
  getPuzMap(): PuzMap {
    const { ballField } = this.#world
    if (!ballField) throw new Error('getPuzMap: this scene has no ball field')
    return ballField
  }
  setTraceObj(ball: Placed | null) {
    const { rig } = SceneView.state(this.#world.views[0])
    // Release comes first, so null, a dead object or one that is no ball simply ends the
    // following.
    rig.release()
    if (!ball) return
    const entity = PlacedObject.of(ball, 'setTraceObj')
    if (!entity.dead && isBall(entity)) rig.followed = entity
  }
}

function place(world: World, index: number, pos: V3, turn: number): Placed {
  const def = world.defs[index]
  if (!def) throw new Error(`placing: the scene has no object ${index}, only 0 to ${world.defs.length - 1}`)
  const entity = makeEntity(world, def)
  readVec3(entity.pos, pos, `placing "${def.name ?? index}"`)
  quatFromEuler(entity.rot, 0, 0, finiteNumber(turn, `placing "${def.name ?? index}": turn`))
  // A dead world still returns a handle, so late scripts need no null check, but the entity is not
  // listed and OnInit does not run.
  if (world.dead) {
    entity.dead = true
    return entity.handle
  }
  world.entities.push(entity)
  run(world.context, `OnInit of "${def.name}"`, entity.handle.OnInit, entity.handle)
  return entity.handle
}

const HANDLES: Partial<Record<ObjKind, typeof PlacedObject>> = {
  aim_pool: AimObject,
  tool_line: LineObject,
  field_ball: FieldBallObject,
}

function makeEntity(world: World, def: ObjDef): Entity {
  const aims = def.type === 'aim_pool'
  const draws = aims || def.type === 'tool_line'
  // Kinds without a class of their own, and definitions without a type, get a plain
  // `PlacedObject`.
  const handle = new (HANDLES[def.type ?? 'obj'] ?? PlacedObject)()
  const mark = def.type === 'mark' ? world.marks.get(def.mark ?? '') : undefined
  const { context } = world
  context.keys += 1000
  const entity: Entity = {
    world,
    handle,
    def,
    key: context.keys,
    body: -1,
    group: def.sim?.cld_grp ?? 0,
    mask: def.sim?.cld_msk ?? 0,
    pos: vec3(),
    rot: vec4(0, 0, 0, 1),
    speed: vec3(),
    radius: radiusOf(def),
    shown: true,
    dead: false,
    held: false,
    tint: vec4(1, 1, 1, 1),
    node: null,
    movers: [],
    rayHit: null,
    lines: draws ? makeLines(def) : null,
    aim: aims ? makeAim(def) : null,
    mark: mark ? makeMark(mark) : null,
    ghost: null,
  }
  const file = def.ani_body ? world.meshes.get(def.ani_body) : undefined
  if (file) entity.node = new ModelNode(entity, context.ports.bones(file))
  PlacedObject.attach(handle, entity)
  // Copied last, so a member of `ex_attr` hides a handle's method of the same name; this is also
  // how OnInit gets onto the handle. The copy is shallow: objects inside `ex_attr` are shared by
  // everything placed from this definition.
  Object.assign(handle, def.ex_attr)
  return entity
}

/** Radius of the sphere for this object's ray and overlap tests. */
function radiusOf(def: ObjDef): number {
  // Only balls and cylinders bring a radius. Other shapes, and objects without a body, use
  // `shadow_z`, or 0 without it.
  const shape = def.sim?.shape
  return shape?.type === 'ball' || shape?.type === 'cydr' ? shape.r : (def.shadow_z ?? 0)
}

export function addDef(world: World, def: ObjDef): number {
  // Checked before the push, so a definition that makes the check throw takes no index.
  checkDef(def, world, `object ${world.defs.length}`)
  return world.defs.push(def) - 1
}

/** Adds a mark's definition. The newest one of a name counts, but marks that are placed keep their picture. */
export function addMark(world: World, mark: MarkDef): number {
  if (!mark?.name) throw new Error('addMarkJSDef: the mark has no name')
  finiteNumber(mark.scale, `addMarkJSDef "${mark.name}": scale`)
  world.marks.set(mark.name, mark)
  world.context.ports.load(mark.spl)
  return world.marks.size - 1
}
