import {
  Color,
  Euler,
  Matrix4,
  type Mesh,
  PerspectiveCamera,
  Quaternion,
  Scene,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import type { BonePicture, MeshPicture, ViewPicture } from '../../scene/types.ts'
import type { LoadCode } from '../index.ts'
import type { Pictures } from '../pictures.ts'
import type { Backdrop } from './ar/backdrop.ts'
import { type Ball, Balls } from './balls.ts'
import { baseName, type Kind, kindOf } from './catalogue.ts'
import { Decals } from './decals.ts'
import { Hints, type Sign } from './hints.ts'
import { makeLight } from './light.ts'
import { FadeOverlay, PageMask, Vignette } from './overlays.ts'
import { PROPS, type Prop } from './props.ts'
import type { Marbles } from './puzzle/index.ts'
import { Room } from './room.ts'
import { ShaderWarmUp } from './shaderWarmUp.ts'
import { Table, type TableGeometry, tableGeometry } from './table.ts'
import { fromMiddle, MIDDLE, type TableLayout } from './tableLayouts.ts'

export interface SceneTextures {
  lounge: Texture
  nap: Texture
  walnut: Texture
  digits: Texture
}

interface Ports {
  pictures: Pictures
  loadCode: LoadCode
  report(error: unknown, where: string): void
}

/** Far plane of the camera. The lounge lies beyond the far plane that scripts set. */
const FAR = 400
/** Height of the leather round the pockets. */
const RIM_TOP = 1.2
/** Distance from a hole's middle to the farthest camera that looks across it. */
const BEHIND_POCKET = 2
/** Height between overlapping marks, against z-fighting. */
const MARK_STEP = 0.004
const MARK_LIFT = 0.02
const PLAIN_AMBIENT = 0.6
/** Longest wait for shaders to compile, ms. Those that take longer compile at their first draw. */
const COMPILE_TIMEOUT = 3000

type Known<K extends Kind['kind']> = Extract<Kind, { kind: K }>

/** Renders 3D views. All share one three.js scene, which is filled anew for each view. */
export class SceneRenderer {
  readonly #renderer: WebGLRenderer
  readonly #textures: SceneTextures
  readonly #scene = new Scene()
  readonly #camera = new PerspectiveCamera()
  readonly #light
  readonly #kinds = new Map<string, Kind | null>()
  readonly #shapes = new Map<TableLayout, Map<boolean, TableGeometry>>()
  readonly #tables = new Map<string, Table>()
  readonly #props = new Map<string, Prop[]>()
  readonly #propMakers = { ...PROPS }
  #marbles: Marbles | null = null
  readonly #used = new Map<string, number>()
  readonly #balls: Balls
  readonly #room: Room
  /** What lies behind the scene in AR. Its code is fetched for the first AR view. */
  #backdrop: Backdrop | 'loading' | null = null
  readonly #vignette = new Vignette()
  readonly #fade = new FadeOverlay()
  readonly #pageMask = new PageMask()
  readonly #hints: Hints
  readonly #decals: Decals
  #compiling: Promise<void> | null = null
  #shaderWarmUp: ShaderWarmUp | null = null
  readonly #loadCode: LoadCode
  readonly #report: Ports['report']

  constructor(renderer: WebGLRenderer, textures: SceneTextures, { pictures, loadCode, report }: Ports) {
    this.#renderer = renderer
    this.#textures = textures
    this.#loadCode = loadCode
    this.#report = report
    this.#light = makeLight(textures.lounge)
    this.#balls = new Balls(this.#light, textures.digits)
    this.#room = new Room(this.#light, textures.walnut)
    this.#decals = new Decals(pictures)
    this.#hints = new Hints(this.#light)
    this.#scene.add(this.#balls, this.#room, this.#decals, this.#hints)
    this.#scene.add(this.#vignette, this.#fade, this.#pageMask)
  }

  #kind(file: string): Kind | null {
    let kind = this.#kinds.get(file)
    if (kind === undefined) {
      kind = kindOf(file, this.#propMakers)
      if (!kind) this.#report(new Error(`no mesh "${file}"`), 'scene')
      this.#kinds.set(file, kind)
    }
    return kind
  }

  /** Builds a mesh and precompiles its shaders; false when there is no such mesh. */
  async prepare(file: string): Promise<boolean> {
    if (PUZZLE_FOLDERS.test(file)) await this.#loadPuzzleMeshes()
    const kind = this.#kind(file)
    // All tables have the same materials, so one is enough.
    if (kind?.kind === 'table' && this.#tables.size === 0) this.#table(file, kind)
    // One compile pass serves all files that are requested together.
    this.#compiling ??= Promise.resolve().then(async () => {
      this.#compiling = null
      this.#renderer.resetState()
      const ready = this.#renderer.compileAsync(this.#scene, this.#camera)
      await Promise.race([ready, new Promise(done => setTimeout(done, COMPILE_TIMEOUT))])
    })
    await this.#compiling
    return kind !== null
  }

  async #loadPuzzleMeshes() {
    const { Marbles, PUZZLE_PROPS } = await this.#loadCode('puzzle', () => import('./puzzle/index.ts'))
    if (this.#marbles) return
    Object.assign(this.#propMakers, PUZZLE_PROPS)
    // A scene may have looked for the puzzles' meshes before they were there.
    this.#kinds.clear()
    this.#marbles = new Marbles(this.#light)
    this.#scene.add(this.#marbles)
  }

  /** Whether the last view lacked a sprite that may still load. */
  get incomplete(): boolean {
    return this.#decals.incomplete
  }
  /** Whether an AR view waits for its room. Once that is there, even a view that stands still must be drawn again. */
  get isLoadingBackdrop(): boolean {
    return this.#backdrop === 'loading'
  }

  /** Warms up one more mesh of the view; false when all are done. */
  warmUp(view: ViewPicture): boolean {
    if (!this.#shaderWarmUp) {
      this.#prepare(view, 1, 1)
      this.#shaderWarmUp = new ShaderWarmUp(this.#renderer, this.#scene)
    }
    return this.#shaderWarmUp.next(this.#scene, this.#camera)
  }

  /**
   * Draws a view. `fade` is the opacity of the fade overlay, 0 to 1. With a `share` below 1, the view takes only that
   * share of the target's width, and only the scene to its left and right is drawn.
   */
  draw(view: ViewPicture, target: WebGLRenderTarget, fade: number, share = 1): void {
    this.#prepare(view, target.width / target.height, fade, share)
    this.#renderer.setRenderTarget(target)
    this.#renderer.setClearColor(0, view.seeThrough ? 0 : 1)
    this.#renderer.clear()
    this.#renderer.render(this.#scene, this.#camera)
    this.#renderer.setRenderTarget(null)
  }

  #prepare(view: ViewPicture, aspect: number, fade: number, share = 1): void {
    this.#setCamera(view, aspect, share)
    this.#pageMask.show(share)
    this.#light.uPower.value = lampPower(view)
    this.#vignette.show(view.publish === PLAY, 1 / (aspect * share))
    this.#fade.show(fade)
    this.#populate(view.backdrop === 1 ? { ...view, ...NO_SCENE } : view)
  }

  #setCamera(view: ViewPicture, aspect: number, share: number): void {
    const camera = this.#camera
    const [x, y, z] = view.eye as [number, number, number]
    camera.position.set(x - MIDDLE[0], y - MIDDLE[1], z)
    camera.up.set(...(view.up as [number, number, number]))
    camera.lookAt(view.at[0] - MIDDLE[0], view.at[1] - MIDDLE[1], view.at[2])
    // The view has the horizontal field of view, three.js takes the vertical one.
    camera.fov = (Math.atan(Math.tan(view.fov / 2) / (aspect * share)) * 360) / Math.PI
    camera.aspect = aspect
    camera.near = view.near
    camera.far = FAR
    camera.updateProjectionMatrix()
    camera.updateMatrixWorld()
    this.#room.seenFrom(z)
  }

  #populate(view: ViewPicture): void {
    for (const table of this.#tables.values()) table.visible = false
    this.#used.clear()
    this.#marbles?.reset()
    this.#room.visible = false
    this.#decals.begin(this.#camera)
    const balls: Ball[] = []
    const ghosts: MeshPicture[] = []
    const signs: Sign[] = []
    let radius = 0.55
    let holes: TableLayout['holes'] = []
    for (const mesh of view.meshes) {
      const kind = this.#kind(mesh.file)
      if (!kind) continue
      switch (kind.kind) {
        case 'ball':
          radius = kind.radius
          if (mesh.tint[3] < 1) ghosts.push(mesh)
          else balls.push(ballOf(mesh, kind))
          break
        case 'table':
          this.#setTable(mesh, kind).cue.visible = view.publish === MENUS
          holes = kind.frame.holes
          break
        case 'room':
          this.#room.visible = true
          this.#room.furnish(kind.isPalace)
          if (kind.isPalace) this.#setProp(mesh, 'fires')
          break
        case 'sign':
          signs.push([kind.shape === 'grid' ? onSurface(mesh, view) : mesh, kind.shape])
          break
        case 'marble':
          this.#marbles?.put(kind.name, mesh)
          break
        case 'prop':
          this.#setProp(mesh, kind.name)
      }
    }
    for (const [name, list] of this.#props) {
      const used = this.#used.get(name) ?? 0
      list.forEach((prop, i) => {
        prop.visible = i < used
      })
    }
    if (view.publish === INSET) this.#lookPastPocket(holes)
    this.#showBackdrop(view, holes.length > 0)
    this.#balls.show(balls, radius)
    const strips = view.strips.filter(strip => !strip.spl)
    this.#hints.show({ ghosts, signs, strips, holes, radius }, this.#camera)
    for (const strip of view.strips) {
      if (strip.spl) this.#decals.band({ ...strip, from: fromMiddle(strip.from), to: fromMiddle(strip.to) })
    }
    view.flats.forEach((mark, i) => {
      this.#decals.flat({ ...mark, pos: fromMiddle(mark.pos) }, MARK_LIFT + i * MARK_STEP)
    })
    for (const spark of view.particles) this.#decals.particle({ ...spark, pos: fromMiddle(spark.pos) })
    this.#decals.end()
  }

  /** Hides what lies between a camera behind a pocket and the hole, since that camera may stand inside the frame. */
  #lookPastPocket(holes: TableLayout['holes']): void {
    const camera = this.#camera
    const { x, y, z } = camera.position
    if (z > RIM_TOP) return
    const distance = Math.min(...holes.map(([hx, hy]) => Math.hypot(x - hx, y - hy)))
    if (distance > BEHIND_POCKET) return
    camera.near = Math.max(camera.near, distance - 0.2)
    camera.updateProjectionMatrix()
  }

  #showBackdrop(view: ViewPicture, hasTable: boolean): void {
    if (this.#backdrop === 'loading') return
    if (this.#backdrop) {
      this.#backdrop.show(view, hasTable)
      // A scene may bring a room of its own.
      if (this.#room.visible) this.#backdrop.visible = false
    } else if (view.backdrop) {
      this.#backdrop = 'loading'
      this.#loadCode('backdrop', () => import('./ar/backdrop.ts')).then(
        ({ Backdrop }) => {
          this.#backdrop = new Backdrop(this.#textures.walnut)
          this.#scene.add(this.#backdrop)
        },
        error => this.#report(error, 'the room of AR'),
      )
    }
  }

  #table(file: string, kind: Known<'table'>): Table {
    const name = baseName(file)
    let table = this.#tables.get(name)
    if (table) return table
    const shapes = this.#shapes.get(kind.frame) ?? new Map<boolean, TableGeometry>()
    this.#shapes.set(kind.frame, shapes)
    const shape = shapes.get(kind.legs) ?? tableGeometry(kind.frame, kind.legs)
    shapes.set(kind.legs, shape)
    const parts = { light: this.#light, nap: this.#textures.nap, walnut: this.#textures.walnut }
    table = new Table(shape, kind.frame, parts, kind.wood)
    this.#tables.set(name, table)
    this.#scene.add(table)
    return table
  }

  #setTable(mesh: MeshPicture, kind: Known<'table'>): Table {
    const table = this.#table(mesh.file, kind)
    table.visible = true
    const [x, y, z] = mesh.pos as [number, number, number]
    table.position.set(x - MIDDLE[0], y - MIDDLE[1], z + kind.rise)
    this.#light.uCloth.value.set(kind.cloth)
    for (const rim of table.rims) rim.set(1, 1, 1)
    for (const bone of mesh.bones) {
      const rim = table.rims[bone.id - FIRST_RIM]
      rim?.set(...(bone.scale as [number, number, number]))
    }
    return table
  }

  #setProp(mesh: MeshPicture, name: string): void {
    const list = this.#props.get(name) ?? []
    this.#props.set(name, list)
    const at = this.#used.get(name) ?? 0
    this.#used.set(name, at + 1)
    let prop = list[at]
    if (!prop) {
      prop = this.#propMakers[name](this.#light, this.#textures.walnut)
      list.push(prop)
      this.#scene.add(prop)
    }
    const [x, y, z] = mesh.pos as [number, number, number]
    prop.position.set(x - MIDDLE[0], y - MIDDLE[1], z)
    prop.quaternion.set(...(mesh.rot as [number, number, number, number]))
    prop.scale.set(...(mesh.scale as [number, number, number]))
    prop.show(mesh.tint)
    for (const [id, part] of prop.bones)
      pose(
        part,
        mesh.bones.find(bone => bone.id === id),
      )
  }
}

/** The main gameplay view. */
export const PLAY = 'PoolView://PoolCam'
/** The table behind the menus. */
export const MENUS = 'ShowView://PoolCam'
/** Picture-in-picture view of a far pocket or ball. */
const INSET = 'PoolView://SubCam'
const PUZZLE_FOLDERS = /\/mesh\/(puzzle|diff)\//
const FIRST_RIM = 101
const NO_SCENE = { meshes: [], flats: [], strips: [], particles: [] }

/** Puts the marker of the AR surface onto that surface, wherever a script has placed it. */
const onSurface = (mesh: MeshPicture, { surfaceZ }: ViewPicture): MeshPicture => ({
  ...mesh,
  pos: [mesh.pos[0], mesh.pos[1], surfaceZ + 0.1],
})

/**
 * Rotation of each ball's print: the number faces the player at first, and no two are alike, as in a real rack.
 * Visual only.
 */
const PRINT_ROTATIONS = Array.from({ length: 16 }, (_, ball) => {
  const scatter = (step: number) => (ball * step) % 1
  return new Quaternion().setFromEuler(
    new Euler(0.9 * scatter(0.324) - 0.45, 0.6 + 0.4 * scatter(0.618), 0.9 * scatter(0.755) - 0.45, 'ZYX'),
  )
})

const tone = new Color()
const turn = new Quaternion()
function ballOf(mesh: MeshPicture, kind: Known<'ball'>): Ball {
  const [r, g, b] = mesh.tint as [number, number, number]
  const colour = new Color(kind.colour).multiply(tone.setRGB(r, g, b))
  turn.set(...(mesh.rot as [number, number, number, number]))
  const painted = PRINT_ROTATIONS[kind.number]
  if (painted) turn.multiply(painted)
  return { pos: fromMiddle(mesh.pos), rot: turn.toArray(), number: kind.number, colour, size: mesh.scale[0] }
}

const matrix = new Matrix4()
/** Sets a bone's pose in its own space: scale, then turn about x, y and z, then offset. */
function pose(part: Mesh, bone: BonePicture | undefined): void {
  part.visible = !bone?.hidden
  part.matrixAutoUpdate = false
  part.matrix.identity()
  if (bone) {
    const [x, y, z] = bone.turn as [number, number, number]
    part.matrix.makeScale(...(bone.scale as [number, number, number]))
    part.matrix.premultiply(matrix.makeRotationX(x))
    part.matrix.premultiply(matrix.makeRotationY(y)).premultiply(matrix.makeRotationZ(z))
    part.matrix.setPosition(...(bone.offset as [number, number, number]))
  }
  part.matrixWorldNeedsUpdate = true
}

/** The scripts' sun drives the lamps: ambient 0.6 is full power. The inset view needs more light. */
const lampPower = (view: ViewPicture): number =>
  Math.min(1, view.sun.ambient / PLAIN_AMBIENT) * view.lamps * (view.publish === INSET ? 1.5 : 1)
