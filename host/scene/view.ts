/*
 * Builds views from their definitions and gives scripts the operations that steer them. `makeView`
 * fills one camera rig and one `ViewState`, and `SceneView` wraps both. The same rig goes to the
 * base class, to `SceneCamera` and to the `ARView` if the definition asks for one, so a change
 * made through one of them is seen by the others. The rig holds a goal pose beside the present
 * one: `setTgt…` writes the goal, `setCur…` the present pose, and `placeAtAndViewAt` both.
 */
import type { Drawable, TextureBox } from '../hud/types.ts'
import { ARView } from './ar/arView.ts'
import { CameraRig } from './cameraRig.ts'
import type {
  ARObj,
  Camera,
  CamOps,
  Color,
  Flag,
  ScenePorts,
  Sun,
  SunPicture,
  V3,
  View,
  ViewDef,
} from './types.ts'
import { copy, finiteNumber, normalize, readVec3 } from './vectors.ts'
import type { SceneContext } from './world.ts'

/** A view's camera, target and settings. */
export interface ViewState {
  readonly key: number
  readonly rig: CameraRig
  readonly def: ViewDef
  readonly code: number
  readonly box: TextureBox | null
  readonly near: number
  readonly far: number
  readonly sun: SunPicture
  readonly ar: ARView | null
  active: boolean
  picture: Drawable | null
  /** Grows with each binding: of two views that share a drawable the one bound last has it. */
  bound: number
  w: number
  h: number
}

/** Operations that view and stage have in common. A camera of a replaced scene keeps its last pose. */
export class CameraOps implements CamOps {
  readonly #rig: CameraRig
  constructor(rig: CameraRig) {
    this.#rig = rig
  }
  /**
   * The vector is read first, so an invalid one throws before the goal changes or the rig is
   * released.
   */
  setTgtCamPos(pos: V3) {
    readVec3(this.#rig.eyeGoal, pos, 'setTgtCamPos')
    this.#rig.release()
  }
  setTgtCamTgt(pos: V3) {
    readVec3(this.#rig.atGoal, pos, 'setTgtCamTgt')
    this.#rig.release()
  }
  /**
   * Moves only the present eye. The goal stays and the rig is not released.
   */
  setCurCamPos(pos: V3) {
    readVec3(this.#rig.eye, pos, 'setCurCamPos')
  }
  setCurCamTgt(pos: V3) {
    readVec3(this.#rig.at, pos, 'setCurCamTgt')
  }
  getCurCamPos(out: number[] = []): number[] {
    return copy(out, this.#rig.eye)
  }
  getCurCamTgt(out: number[] = []): number[] {
    return copy(out, this.#rig.at)
  }
  /**
   * Sets both springs alike, even where `makeView` gave eye and target different ones.
   */
  setCamSpring(share: number) {
    const spring = springOf(share, 'setCamSpring')
    this.#rig.eyeSpring = spring
    this.#rig.atSpring = spring
  }
}

export class SceneView extends CameraOps implements View {
  readonly #state: ViewState
  readonly #context: SceneContext
  readonly #camera: Camera

  constructor(state: ViewState, context: SceneContext) {
    super(state.rig)
    this.#state = state
    this.#context = context
    this.#camera = new SceneCamera(state.rig, context.ports)
  }

  /**
   * Hands out the live state, not a copy, so later calls on the view show up in it.
   */
  static state(view: SceneView): ViewState {
    return view.#state
  }

  getCamera(): Camera {
    return this.#camera
  }
  setActive(on: Flag) {
    this.#state.active = !!on
  }
  bind2GraphicImg(img: Drawable | null) {
    this.#state.picture = img ?? null
    // The counter only grows, so this number beats that of every earlier binding. Passing null
    // counts as a binding too.
    this.#state.bound = ++this.#context.keys
  }
  setRenderSize(w: number, h: number) {
    const state = this.#state
    state.w = size(w)
    state.h = size(h)
    state.rig.aspect = state.w / state.h
  }
  startCamShow(centre: V3, distance: number, azimuth: number, elevation: number, speed: number) {
    const rig = this.#state.rig
    // All four numbers and then the centre are checked before the rig is released, so a bad
    // argument leaves a running orbit as it was.
    const numbers = [distance, azimuth, elevation, speed].map(n => finiteNumber(n, 'startCamShow'))
    readVec3(rig.centre, centre, 'startCamShow')
    rig.release()
    ;[rig.distance, rig.azimuth, rig.elevation, rig.speed] = numbers as [number, number, number, number]
    rig.orbiting = true
  }
  stopCamShow() {
    this.#state.rig.orbiting = false
  }
  getARObj(): ARObj | null {
    return this.#state.ar?.object ?? null
  }
  setARCover(mode: number) {
    // Checked before looking for AR, so a wrong mode throws even in a view without it. A valid
    // mode does nothing there.
    if (mode !== 1 && mode !== 2 && mode !== 3) throw new Error(`setARCover: ${mode} is no cover mode`)
    if (this.#state.ar) this.#state.ar.cover = mode
  }
  getCamFilteredPos(pos: V3): number[] {
    return readVec3([], pos, 'getCamFilteredPos')
  }
}

export class SceneCamera implements Camera {
  readonly #rig: CameraRig
  readonly #ports: ScenePorts
  constructor(rig: CameraRig, ports: ScenePorts) {
    this.#rig = rig
    this.#ports = ports
  }
  placeAtAndViewAt(pos: V3, at: V3, up: V3) {
    const rig = this.#rig
    readVec3(rig.eyeGoal, pos, 'placeAtAndViewAt')
    readVec3(rig.atGoal, at, 'placeAtAndViewAt')
    rig.release()
    readVec3(rig.upGoal, up ?? [0, 0, 1], 'placeAtAndViewAt')
    // Present pose equals goal from here on, so the camera jumps instead of gliding. Copying comes
    // last: an invalid `up` throws before the picture moves.
    copy(rig.eye, rig.eyeGoal)
    copy(rig.at, rig.atGoal)
    copy(rig.up, rig.upGoal)
  }
  setViewAngle(angle: number) {
    this.#rig.angle = finiteNumber(angle, 'setViewAngle')
  }
  getPos(out: number[] = []): number[] {
    return copy(out, this.#rig.eye)
  }
  getDit(out: number[] = []): number[] {
    return this.#rig.direction(out)
  }
  space2Screen(point: number[]): number {
    // Reading the point into itself turns string coordinates into numbers before the projection
    // overwrites them.
    readVec3(point, point, 'space2Screen')
    return this.#rig.project(point) / this.#ports.pageW
  }
}

/** Intensity of a grey light: its red times its alpha. */
function strength(light: number | Color): number {
  // A colour of red 0.5 and alpha 0.5 gives 0.25; without alpha it gives 0.5.
  return typeof light === 'number' ? light : light[0] * (light[3] ?? 1)
}

function sunOf(sun: Sun | undefined): SunPicture {
  if (!sun) return { dit: [0, 0, 1], ambient: 0.6, specular: 1 }
  // `normalize` works in place, so it gets a copy and the scene's definition keeps its own vector.
  const dit = copy([], sun.dit)
  normalize(dit)
  return { dit, ambient: strength(sun.ambient), specular: strength(sun.specular) }
}

export function makeView(def: ViewDef, atSpring: number | undefined, context: SceneContext): SceneView {
  const { ports } = context
  const rig = new CameraRig()
  const camera = def.camera ?? {}
  if (camera.pos) copy(rig.eyeGoal, camera.pos)
  if (camera.at) copy(rig.atGoal, camera.at)
  if (camera.up) copy(rig.upGoal, camera.up)
  copy(rig.eye, rig.eyeGoal)
  copy(rig.at, rig.atGoal)
  copy(rig.up, rig.upGoal)
  // Definitions give degrees, the rig takes radians: 90 becomes about 1.571.
  if (camera.fov !== undefined) rig.angle = (camera.fov * Math.PI) / 180
  rig.eyeSpring = springOf(def.cam_spring ?? 0.1, 'cam_spring')
  // The target's spring falls back to the eye's, then to 0.1. A spring of 0 is kept, since `??`
  // skips only null and undefined.
  rig.atSpring = springOf(atSpring ?? def.cam_spring ?? 0.1, 'cam_spring')
  // Here 0 counts as missing as well: a page 640 wide gives 1280.
  const w = def.w || 2 * ports.pageW
  const h = def.h || 2 * ports.pageH
  // The size decides the aspect only if the definition gives both sides. With just one,
  // `camera.aspect` goes first.
  rig.aspect = def.w && def.h ? w / h : (camera.aspect ?? w / h)
  return new SceneView(
    {
      key: ++context.keys,
      rig,
      def,
      code: def.code ?? 0,
      box: def.r2tex_box ?? null,
      near: camera.near ?? 1,
      far: camera.far ?? 100,
      sun: sunOf(def.sun),
      ar: def.ar_obj ? new ARView(def.ar_obj, def, rig, context) : null,
      active: !!def.active,
      picture: null,
      bound: 0,
      w,
      h,
    },
    context,
  )
}

/**
 * Limits the share to 0 to 1, so 1.5 becomes 1 and the camera can't overshoot its goal. NaN and
 * infinity throw instead of being limited.
 */
function springOf(share: number, what: string): number {
  return Math.min(1, Math.max(0, finiteNumber(share, what)))
}
/**
 * Rounds down before the check: 300.9 gives 300, while 0.5 gives 0 and throws. The aspect
 * therefore never divides by 0.
 */
function size(n: number): number {
  const pixels = Math.floor(finiteNumber(n, 'setRenderSize'))
  if (pixels < 1) throw new Error(`setRenderSize: ${n} is no size`)
  return pixels
}
