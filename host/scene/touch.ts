import { tell } from './calls.ts'
import type { Lens } from './lens.ts'
import { copy, real, set, triple } from './space.ts'
import type { Answer, Handler, StageDef, TouchBox } from './types.ts'
import type { House } from './world.ts'

/** Only the first finger counts, so every event reports the same one. */
const WAY = 1
const PRESS = 0
const MOVE = 1
const VOLUME = 256

type Pen = Handler<unknown, [msg: number, x: number, y: number, way: number], Answer>
type Ground = Handler<unknown, [msg: number, x: number, y: number, z: number, way: number], Answer>
type Ray = Handler<unknown, [msg: number, eye: number[], direction: number[], way: number], Answer>

/** Touches that no item of the interface took, on their way to the scripts. */
export class TouchGate implements TouchBox {
  readonly #lens: Lens
  readonly #house: House
  #pen: Pen = null
  #penOwner: unknown
  #ground: Ground = null
  #groundOwner: unknown
  #ray: Ray = null
  #rayOwner: unknown

  #pressed = false
  /** The press met the table's plane; `point` is the last place on it. */
  #onPlane = false
  readonly #point = triple()
  readonly #eye = triple()
  readonly #direction = triple()

  #gap: number
  #right: string
  #left: string
  #x = 0

  constructor(lens: Lens, house: House, def: StageDef['touch_box']) {
    this.#lens = lens
    this.#house = house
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
    this.#gap = real(units, 'setAudioXGap')
  }

  /** True when a handler took the touch. */
  static touch(gate: TouchGate, msg: number, x: number, y: number): boolean {
    if (msg === PRESS) {
      gate.#pressed = true
      gate.#x = x
    } else if (!gate.#pressed) return false
    if (msg > MOVE) gate.#pressed = false
    if (msg === MOVE) gate.#sound(x)
    gate.#aim(msg, x, y)
    const house = gate.#house
    const where = 'touch handler of the stage'
    let taken = false
    if (tell(house, where, gate.#pen, gate.#penOwner, msg, x, y, WAY)) taken = true
    const [px, py, pz] = gate.#point
    if (gate.#onPlane && tell(house, where, gate.#ground, gate.#groundOwner, msg, px, py, pz, WAY))
      taken = true
    const [eye, direction] = [copy([], gate.#eye), copy([], gate.#direction)]
    if (tell(house, where, gate.#ray, gate.#rayOwner, msg, eye, direction, WAY)) taken = true
    return taken
  }

  /** Eye, direction and the point of the plane z 0 under the finger; a ray that misses it keeps the last point. */
  #aim(msg: number, x: number, y: number) {
    const { pageW, pageH } = this.#house.ports
    copy(this.#eye, this.#lens.eye)
    this.#lens.ray(this.#direction, x / pageW, y / pageH)
    const way = -this.#eye[2] / this.#direction[2]
    const meets = Number.isFinite(way) && way > 0
    if (msg === PRESS) this.#onPlane = meets
    if (!meets) return
    set(this.#point, this.#eye[0] + this.#direction[0] * way, this.#eye[1] + this.#direction[1] * way, 0)
  }

  #sound(x: number) {
    if (this.#gap <= 0) return
    while (Math.abs(x - this.#x) >= this.#gap) {
      const right = x > this.#x
      this.#x += right ? this.#gap : -this.#gap
      const address = right ? this.#right : this.#left
      if (address) this.#house.ports.playSound(address, VOLUME)
    }
  }
}
