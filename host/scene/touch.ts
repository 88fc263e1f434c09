import { notify } from './calls.ts'
import type { CameraRig } from './cameraRig.ts'
import type { Answer, Handler, StageDef, TouchBox } from './types.ts'
import { copy, finiteNumber, set, vec3 } from './vectors.ts'
import type { SceneContext } from './world.ts'

/** Only the first finger counts, so every event reports the same one. */
const POINTER_ID = 1
const PRESS = 0
const MOVE = 1
const VOLUME = 256

type Pen = Handler<unknown, [msg: number, x: number, y: number, way: number], Answer>
type Ground = Handler<unknown, [msg: number, x: number, y: number, z: number, way: number], Answer>
type Ray = Handler<unknown, [msg: number, eye: number[], direction: number[], way: number], Answer>

/** Passes touches that no item of the interface took to the scripts. */
export class TouchDispatcher implements TouchBox {
  readonly #rig: CameraRig
  readonly #context: SceneContext
  #pen: Pen = null
  #penOwner: unknown
  #ground: Ground = null
  #groundOwner: unknown
  /** Gets ground touches first. One that it takes goes no further. */
  #interceptor: Ground = null
  #ray: Ray = null
  #rayOwner: unknown

  #pressed = false
  /** True when the press has met the table's plane. `#point` is the last place on it. */
  #onPlane = false
  readonly #point = vec3()
  readonly #eye = vec3()
  readonly #direction = vec3()

  #gap: number
  #right: string
  #left: string
  #x = 0

  constructor(rig: CameraRig, context: SceneContext, def: StageDef['touch_box']) {
    this.#rig = rig
    this.#context = context
    this.#gap = def?.audio_x_gap ?? 0
    this.#right = def?.audio_xp ?? ''
    this.#left = def?.audio_xn ?? ''
    this.#ground = def?.OnGndEvent
    this.#groundOwner = this
  }

  setOnPenEvent<T>(fn: Handler<T, [msg: number, x: number, y: number, way: number], Answer>, obj?: T) {
    this.#pen = fn as Pen
    this.#penOwner = obj
  }
  setOnGndEvent<T>(
    fn: Handler<T, [msg: number, x: number, y: number, z: number, way: number], Answer>,
    obj?: T,
  ) {
    this.#ground = fn as Ground
    this.#groundOwner = obj
  }
  setOnRayEvent<T>(
    fn: Handler<T, [msg: number, eye: number[], direction: number[], way: number], Answer>,
    obj?: T,
  ) {
    this.#ray = fn as Ray
    this.#rayOwner = obj
  }
  setAudioXGap(units: number) {
    this.#gap = finiteNumber(units, 'setAudioXGap')
  }

  static intercept(dispatcher: TouchDispatcher, fn: Ground) {
    dispatcher.#interceptor = fn
  }

  /** Passes a touch to the handlers; true when one of them took it. */
  static touch(dispatcher: TouchDispatcher, msg: number, x: number, y: number): boolean {
    if (msg === PRESS) {
      dispatcher.#pressed = true
      dispatcher.#x = x
    } else if (!dispatcher.#pressed) return false
    if (msg > MOVE) dispatcher.#pressed = false
    if (msg === MOVE) dispatcher.#sound(x)
    dispatcher.#aim(msg, x, y)
    const context = dispatcher.#context
    const where = 'touch handler of the stage'
    const [px, py, pz] = dispatcher.#point
    const first = dispatcher.#onPlane ? dispatcher.#interceptor : null
    if (notify(context, where, first, null, msg, px, py, pz, POINTER_ID)) return true
    let taken = false
    if (notify(context, where, dispatcher.#pen, dispatcher.#penOwner, msg, x, y, POINTER_ID)) taken = true
    if (
      dispatcher.#onPlane &&
      notify(context, where, dispatcher.#ground, dispatcher.#groundOwner, msg, px, py, pz, POINTER_ID)
    )
      taken = true
    const [eye, direction] = [copy([], dispatcher.#eye), copy([], dispatcher.#direction)]
    if (notify(context, where, dispatcher.#ray, dispatcher.#rayOwner, msg, eye, direction, POINTER_ID))
      taken = true
    return taken
  }

  /**
   * Works out eye, direction and the point of the plane z 0 under the finger. A ray that misses the plane keeps the
   * last point.
   */
  #aim(msg: number, x: number, y: number) {
    const { pageW, pageH } = this.#context.ports
    copy(this.#eye, this.#rig.eye)
    this.#rig.ray(this.#direction, x / pageW, y / pageH)
    const way = -this.#eye[2] / this.#direction[2]
    const hitsPlane = Number.isFinite(way) && way > 0
    if (msg === PRESS) this.#onPlane = hitsPlane
    if (!hitsPlane) return
    set(this.#point, this.#eye[0] + this.#direction[0] * way, this.#eye[1] + this.#direction[1] * way, 0)
  }

  #sound(x: number) {
    if (this.#gap <= 0) return
    while (Math.abs(x - this.#x) >= this.#gap) {
      const right = x > this.#x
      this.#x += right ? this.#gap : -this.#gap
      const address = right ? this.#right : this.#left
      if (address) this.#context.ports.playSound(address, VOLUME)
    }
  }
}
