/*
 * Turns the entities and effects of the world into lists for each view that is active and has
 * somewhere to show. `views` starts a new picture by raising a stamp; each view then asks for the
 * drawing of its `code`, which is filled at most once per picture. Models can differ from code to
 * code, while marks, shadows, strips and particles come from the first drawing filled. The view
 * records are pooled, so a later call overwrites what an earlier one returned.
 */
import { Drawing, Pool } from './drawing.ts'
import { drawGhost, drawTool } from './drawtools.ts'
import { RunningEffects } from './effects.ts'
import { liesFlat } from './emitter.ts'
import type { Entity } from './entity.ts'
import { isBall } from './ghost.ts'
import { ModelNode, type NodePose } from './node.ts'
import type { ViewPicture } from './types.ts'
import { copy, quatFromEuler, quatMultiply, set, vec3 } from './vectors.ts'
import { SceneView, type ViewState } from './view.ts'
import type { World } from './world.ts'

/** A shadow has faded when its ball is this high above the cloth. */
const SHADOW_HEIGHT = 6
/** A ball that has sunk this far casts no shadow. */
const SUNK = 0.2
/** Height above the cloth, against z-fighting. */
const LIFT = 0.01

/** Builds the draw lists that the painter reads. It does not change the game's state. */
export class ScenePicture {
  #stamp = 0
  /** The first drawing of the present picture. */
  #first: Drawing | null = null
  /** Drawings by the `code` of their views. */
  readonly #drawings: Drawing[] = []
  /**
   * Records are used again for other views, so `#view` has to write every field, the optional ones
   * too. The lists made here are only placeholders that it replaces.
   */
  readonly #views = new Pool<ViewPicture>(() => ({
    key: 0,
    target: null,
    maxW: 0,
    maxH: 0,
    eye: vec3(),
    at: vec3(),
    up: vec3(0, 0, 1),
    fov: 0,
    near: 0,
    far: 0,
    sun: { dit: vec3(0, 0, 1), ambient: 1, specular: 0 },
    lamps: 1,
    seeThrough: false,
    surfaceZ: 0,
    meshes: [],
    flats: [],
    shadows: [],
    strips: [],
    particles: [],
  }))

  views(world: World): readonly ViewPicture[] {
    // A new number makes all drawings out of date at once; each is cleared when a view first asks
    // for it.
    this.#stamp++
    this.#first = null
    this.#views.clear()
    for (let i = 0; i < world.views.length; i++) this.#view(world, i)
    this.#views.close()
    return this.#views.list
  }

  #view(world: World, index: number) {
    const state = SceneView.state(world.views[index])
    // Only the first view of the world falls back to the layer behind the interface. Another view
    // without a drawable or box is drawn just when it has an address to publish under.
    const target = state.picture ?? state.box ?? (index === 0 ? 'layer' : null)
    if (!state.active || (target === null && !state.def.tex_url) || isTaken(world, state)) return
    const { rig } = state
    const view = this.#views.next()
    view.key = state.key
    view.target = target
    view.publish = state.def.tex_url
    view.maxW = state.w
    view.maxH = state.h
    copy(view.eye, rig.eye)
    copy(view.at, rig.at)
    rig.above(view.up)
    view.fov = rig.angle
    view.near = state.near
    view.far = state.far
    view.sun = state.sun
    view.lamps = world.context.lamps.power
    view.backdrop = state.ar?.backdrop
    view.seeThrough = state.ar?.isSeeThrough ?? false
    view.surfaceZ = state.ar?.pose.surfaceZ ?? 0
    // Has to run before `#first` is read below, since the first call in a picture is what sets it.
    view.meshes = this.#drawing(world, state.code).meshes.list
    // All views share everything but the meshes.
    const { flats, shadows, strips, particles } = this.#first!
    view.flats = flats.list
    view.shadows = shadows.list
    view.strips = strips.list
    view.particles = particles.list
  }

  #drawing(world: World, code: number): Drawing {
    let drawing = this.#drawings[code]
    if (!drawing) {
      drawing = new Drawing()
      this.#drawings[code] = drawing
    }
    // Views with the same `code` share one drawing, and the second finds it ready.
    if (drawing.stamp === this.#stamp) return drawing
    drawing.stamp = this.#stamp
    drawing.clear()
    let firstAim: Entity | null = null
    for (let i = 0; i < world.entities.length; i++) {
      const entity = world.entities[i]
      // The first entity with an aim decides for all ghosts, even when it is hidden: then none is
      // drawn. Its `seg_w` is the width of their lines.
      if (entity.aim) firstAim ??= entity
      if (isDrawn(entity)) drawEntity(drawing, entity, code)
    }
    if (firstAim?.shown) {
      // A second pass, because the aim may stand behind the ghosts' entities in the list.
      for (let i = 0; i < world.entities.length; i++) {
        const entity = world.entities[i]
        if (entity.ghost && !entity.dead) drawGhost(drawing, entity, firstAim.def.seg_w ?? 0.1)
      }
    }
    // Effects go into the first drawing alone, as the other views take only their meshes from
    // their own. The test has to come before `#first` is set, or no drawing would get them.
    if (!this.#first) drawEffects(drawing, world)
    this.#first ??= drawing
    drawing.close()
    lowestFirst(drawing.flats.list)
    return drawing
  }
}

/** Whether another view, which was bound later, shows in the same drawable. */
function isTaken(world: World, { picture, bound }: ViewState): boolean {
  if (!picture) return false
  for (let i = 0; i < world.views.length; i++) {
    const other = SceneView.state(world.views[i])
    // The strict comparison keeps a view from ruling out itself. Inactive views do not count, so
    // an older view shows again when the newer one is switched off.
    if (other.active && other.picture === picture && other.bound > bound) return true
  }
  return false
}

/** Whether an object is drawn. Also brings its pose up to date. */
function isDrawn(entity: Entity): boolean {
  if (entity.dead) return false
  // Comes before the tests because the height below must be the present one. The entity's own
  // arrays are the output, so the drawing code can read them directly.
  entity.handle.getSimPoseState(entity.pos, entity.rot)
  // `fadeOut` clears `shown` at once, so a negative step keeps the mark visible while it fades.
  // With a fade of 0.25 it shows at 0.75, 0.5 and 0.25 before it is gone.
  if (entity.mark) return entity.mark.level > 0 && (entity.shown || entity.mark.step < 0)
  // A ball in hand is hidden until it is laid somewhere.
  return entity.shown && !(entity.held && entity.pos[2] <= 0)
}

function drawEntity(drawing: Drawing, entity: Entity, code: number) {
  const { def, mark, node, world, pos, tint } = entity
  if (entity.lines) drawTool(drawing, entity)
  if (mark) {
    const flat = drawing.flats.next()
    flat.spl = mark.def.spl
    flat.sprite = mark.def.sprite
    flat.scale = mark.def.scale
    copy(flat.pos, pos)
    copy(flat.tint, tint)
    // Scales the copy, so the entity's own tint stays as the script set it.
    flat.tint[3] *= mark.level
  }
  // Views with a code above 0 may have a body of their own for the object; without one they use
  // the normal body.
  const simple = code > 0 ? def.ex_ani?.[code]?.body : undefined
  const file = world.meshes.get(simple ?? def.ani_body ?? '')
  if (node && file) drawModel(drawing, entity, node, file)
  if (def.ani_shdw && isBall(entity)) drawShadow(drawing, entity)
}

function drawModel(drawing: Drawing, entity: Entity, node: ModelNode, file: string) {
  const part = ModelNode.part(node)
  if (part.hidden) return
  const mesh = drawing.mesh(entity.key, file)
  // The offset is added along the table's axes; the entity's rotation does not turn it.
  for (let i = 0; i < 3; i++) mesh.pos[i] = entity.pos[i] + part.offset[i]
  copy(mesh.scale, part.scale)
  copy(mesh.tint, entity.tint)
  quatMultiply(mesh.rot, entity.rot, quatFromEuler(drawing.turn, part.turn[0], part.turn[1], part.turn[2]))
  const bones = ModelNode.bones(node)
  for (let i = 0; i < bones.length; i++) {
    const bone = ModelNode.part(bones[i])
    // Skipping these keeps the list short, and the painter leaves such bones as the file has them.
    if (isAtRest(bone)) continue
    const picture = drawing.bones.next()
    picture.id = bone.id
    picture.hidden = bone.hidden
    copy(picture.scale, bone.scale)
    copy(picture.turn, bone.turn)
    copy(picture.offset, bone.offset)
    mesh.bones.push(picture)
  }
}

function isAtRest({ hidden, scale, turn: t, offset }: NodePose): boolean {
  // A hidden bone must reach the painter even when its pose is untouched.
  if (hidden) return false
  for (let i = 0; i < 3; i++) if (scale[i] !== 1 || t[i] !== 0 || offset[i] !== 0) return false
  return true
}

function drawShadow(drawing: Drawing, entity: Entity) {
  const { def, pos, world, tint } = entity
  const plane = world.vo.stage.shadow_tex?.zone_z ?? 0
  const height = pos[2] - plane - (def.shadow_z ?? 0)
  if (height < -SUNK || height >= SHADOW_HEIGHT) return
  const shadow = drawing.shadows.next()
  shadow.file = world.meshes.get(def.ani_shdw ?? '') ?? ''
  set(shadow.pos, pos[0], pos[1], plane + LIFT)
  // Fades evenly with height: at 3 the alpha is 0.5, at 6 the shadow is gone. A ball slightly
  // below the plane would give more than 1, hence the limit. The tint's alpha fades the shadow
  // along with its ball.
  shadow.alpha = Math.min(1, 1 - height / SHADOW_HEIGHT) * tint[3]
}

function drawEffects(drawing: Drawing, world: World) {
  const all = RunningEffects.particles(world.effects)
  for (let i = 0; i < all.count; i++) {
    const p = all.list[i]
    const { def } = p
    const picture = drawing.particles.next()
    copy(picture.pos, p.pos)
    // Particles with an emitter are stored relative to it, so they move along with it.
    if (p.emitter) for (let k = 0; k < 3; k++) picture.pos[k] += p.emitter.at[k]
    picture.size = p.size
    picture.aspect = p.aspect
    picture.turn = p.turn
    picture.spl = p.sprite.spl
    picture.sprite = p.sprite.name
    set(picture.tint, 1, 1, 1)
    picture.tint[3] = p.alpha
    picture.blend = def.blend_add ?? 0
    picture.flat = liesFlat(p)
    // A missing `z_test` means that the depth test is on; only 0 and false switch it off.
    picture.depth = def.z_test !== 0 && def.z_test !== false
  }
  const runs = RunningEffects.runs(world.effects)
  for (let i = 0; i < runs.length; i++) {
    const { from, to, bolts } = runs[i]
    for (let k = 0; k < bolts.length; k++) {
      const { def, age } = bolts[k]
      const strip = drawing.strips.next()
      copy(strip.from, from)
      copy(strip.to, to)
      strip.width = def.width ?? 1
      strip.spl = def.spl
      strip.sprite = def.sprite
      // Age 5 at a frame speed of 0.5 gives 2.5, so frame 2.
      strip.frame = Math.floor(age * (def.frame_speed ?? 1))
      strip.loop = !!def.loop
      set(strip.c1, 1, 1, 1)
      // At age 5 of 20 the alpha is 0.75. Without a lifetime there is nothing to measure against,
      // and the bolt keeps full alpha.
      strip.c1[3] = def.fade && def.time ? 1 - age / def.time : 1
      copy(strip.c2, strip.c1)
      strip.blend = def.blend_add ?? 0
      strip.depth = def.z_test !== 0 && def.z_test !== false
    }
  }
}

/**
 * Insertion sort in place. Marks at equal height keep the order of their entities, so overlapping
 * ones do not swap from picture to picture.
 */
function lowestFirst(flats: { pos: number[] }[]) {
  for (let i = 1; i < flats.length; i++) {
    const flat = flats[i]
    let k = i
    for (; k > 0 && flats[k - 1].pos[2] > flat.pos[2]; k--) flats[k] = flats[k - 1]
    flats[k] = flat
  }
}
