import type { Drawable, TextureBox } from '../hud/types.ts'
import { Lens } from './lens.ts'
import { copy, real, take, unit } from './space.ts'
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
import type { House } from './world.ts'

/** Everything of a view but what stands before it. */
export interface ViewState {
  readonly key: number
  readonly lens: Lens
  readonly def: ViewDef
  readonly code: number
  readonly box: TextureBox | null
  readonly near: number
  readonly far: number
  readonly sun: SunPicture
  active: boolean
  picture: Drawable | null
  /** Grows with each binding: of two views that share a drawable the one bound last has it. */
  bound: number
  w: number
  h: number
}

/** Operations that view and stage have in common. A camera of a replaced scene keeps its last pose. */
export class CameraOps implements CamOps {
  readonly #lens: Lens
  constructor(lens: Lens) {
    this.#lens = lens
  }
  setTgtCamPos(pos: V3) {
    take(this.#lens.eyeGoal, pos, 'setTgtCamPos')
    this.#lens.release()
  }
  setTgtCamTgt(pos: V3) {
    take(this.#lens.atGoal, pos, 'setTgtCamTgt')
    this.#lens.release()
  }
  setCurCamPos(pos: V3) {
    take(this.#lens.eye, pos, 'setCurCamPos')
  }
  setCurCamTgt(pos: V3) {
    take(this.#lens.at, pos, 'setCurCamTgt')
  }
  getCurCamPos(out: number[] = []): number[] {
    return copy(out, this.#lens.eye)
  }
  getCurCamTgt(out: number[] = []): number[] {
    return copy(out, this.#lens.at)
  }
  setCamSpring(share: number) {
    const spring = springOf(share, 'setCamSpring')
    this.#lens.eyeSpring = spring
    this.#lens.atSpring = spring
  }
}

export class SceneView extends CameraOps implements View {
  readonly #state: ViewState
  readonly #house: House
  readonly #camera: Camera

  constructor(state: ViewState, house: House) {
    super(state.lens)
    this.#state = state
    this.#house = house
    this.#camera = new SceneCamera(state.lens, house.ports)
  }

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
    this.#state.bound = ++this.#house.keys
  }
  setRenderSize(w: number, h: number) {
    const state = this.#state
    state.w = size(w)
    state.h = size(h)
    state.lens.aspect = state.w / state.h
  }
  startCamShow(centre: V3, distance: number, azimuth: number, elevation: number, speed: number) {
    const lens = this.#state.lens
    const numbers = [distance, azimuth, elevation, speed].map(n => real(n, 'startCamShow'))
    take(lens.centre, centre, 'startCamShow')
    lens.release()
    ;[lens.distance, lens.azimuth, lens.elevation, lens.speed] = numbers as [number, number, number, number]
    lens.circles = true
  }
  stopCamShow() {
    this.#state.lens.circles = false
  }
  getARObj(): ARObj | null {
    return null
  }
  setARCover(_mode: number) {}
  getCamFilteredPos(pos: V3): number[] {
    return take([], pos, 'getCamFilteredPos')
  }
}

export class SceneCamera implements Camera {
  readonly #lens: Lens
  readonly #ports: ScenePorts
  constructor(lens: Lens, ports: ScenePorts) {
    this.#lens = lens
    this.#ports = ports
  }
  placeAtAndViewAt(pos: V3, at: V3, up: V3) {
    const lens = this.#lens
    take(lens.eyeGoal, pos, 'placeAtAndViewAt')
    take(lens.atGoal, at, 'placeAtAndViewAt')
    lens.release()
    take(lens.upGoal, up ?? [0, 0, 1], 'placeAtAndViewAt')
    copy(lens.eye, lens.eyeGoal)
    copy(lens.at, lens.atGoal)
    copy(lens.up, lens.upGoal)
  }
  setViewAngle(angle: number) {
    this.#lens.angle = real(angle, 'setViewAngle')
  }
  getPos(out: number[] = []): number[] {
    return copy(out, this.#lens.eye)
  }
  getDit(out: number[] = []): number[] {
    return this.#lens.direction(out)
  }
  space2Screen(point: number[]): number {
    take(point, point, 'space2Screen')
    return this.#lens.project(point) / this.#ports.pageH
  }
}

/** Lights are grey: their red is their strength. A clear gloss is none. */
function strength(light: number | Color): number {
  return typeof light === 'number' ? light : light[0] * (light[3] ?? 1)
}

function sunOf(sun: Sun | undefined): SunPicture {
  if (!sun) return { dit: [0, 0, 1], ambient: 0.6, specular: 1 }
  const dit = copy([], sun.dit)
  unit(dit)
  return { dit, ambient: strength(sun.ambient), specular: strength(sun.specular) }
}

export function makeView(def: ViewDef, atSpring: number | undefined, house: House): SceneView {
  const { ports } = house
  const lens = new Lens()
  const camera = def.camera ?? {}
  if (camera.pos) copy(lens.eyeGoal, camera.pos)
  if (camera.at) copy(lens.atGoal, camera.at)
  if (camera.up) copy(lens.upGoal, camera.up)
  copy(lens.eye, lens.eyeGoal)
  copy(lens.at, lens.atGoal)
  copy(lens.up, lens.upGoal)
  if (camera.fov !== undefined) lens.angle = (camera.fov * Math.PI) / 180
  lens.eyeSpring = springOf(def.cam_spring ?? 0.1, 'cam_spring')
  lens.atSpring = springOf(atSpring ?? def.cam_spring ?? 0.1, 'cam_spring')
  const w = def.w || 2 * ports.pageW
  const h = def.h || 2 * ports.pageH
  lens.aspect = def.w && def.h ? w / h : (camera.aspect ?? w / h)
  return new SceneView(
    {
      key: ++house.keys,
      lens,
      def,
      code: def.code ?? 0,
      box: def.r2tex_box ?? null,
      near: camera.near ?? 1,
      far: camera.far ?? 100,
      sun: sunOf(def.sun),
      active: !!def.active,
      picture: null,
      bound: 0,
      w,
      h,
    },
    house,
  )
}

function springOf(share: number, what: string): number {
  return Math.min(1, Math.max(0, real(share, what)))
}
function size(n: number): number {
  const pixels = Math.floor(real(n, 'setRenderSize'))
  if (pixels < 1) throw new Error(`setRenderSize: ${n} is no size`)
  return pixels
}
