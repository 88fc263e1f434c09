import type { V3 } from '../records.ts'
import { TQZ3DMatrix } from './matrix.ts'
import type { ARReading } from './tracker.ts'

/** Tilt of the camera at the start, and at most; radians. */
const START_TILT = -0.55
const MAX_TILT = 1.5
/** Where walking keeps the eye, in table units: above the cloth, and from the table's centre. */
const EYE = { low: 0.3, high: 60, far: 100 }
/** Where the table stands when no surface is found, from the device; metres. */
const GUESS = { below: 0.5, ahead: 1 }

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/**
 * The camera's pose in AR space: metres, y up, the device's start at the origin, heading along -z. The offset leads
 * from there to the table, whose centre is then the origin.
 */
export class DevicePose {
  readonly #offset = new TQZ3DMatrix()
  readonly #inverse = new TQZ3DMatrix()
  /** Rotation before `#turn`: the sensors', or the tilt of the walking camera. */
  readonly #attitude = new TQZ3DMatrix()
  readonly #result = new TQZ3DMatrix()
  #position = [0, 0, 0]
  #turn = 0
  #tilt = START_TILT
  #source: 'walking' | 'sensors' | 'tracking' = 'walking'
  /** Where the table stands in a tracked session, and the heading with which the device saw it. */
  #anchor: { point: V3; heading: number } | null = null

  /** `scale`: table units to a metre. `surfaceZ`: height of the real surface, in table units. */
  constructor(
    readonly scale: number,
    readonly surfaceZ: number,
  ) {
    this.reset()
  }

  /** Goes back to the start: the table stands in front of the device again. */
  reset() {
    this.#position = [0, 0, 0]
    this.#turn = 0
    this.#anchor = null
    this.#source = 'walking'
    this.#tiltTo(START_TILT)
  }

  setOffset(values: readonly number[]) {
    this.#offset.set(values)
    this.#inverse.set(values).makeInv()
  }

  /** The pose with the offset applied. The list is reused. */
  get matrix(): readonly number[] {
    const [x, y, z] = this.#position
    return this.#result
      .set(this.#attitude.values)
      .makeRot(this.#turn, 0, 1, 0)
      .transR(x, y, z)
      .append(this.#offset).values
  }
  get isAnchored() {
    return this.#anchor !== null
  }

  // ------------------------------------------------------------------------------------------------- the device

  /** Follows a reading; one that is not finite keeps the last pose. `guess`: stop waiting for a surface. */
  follow(reading: ARReading, guess: boolean) {
    if (reading.way === 'tracked') this.#track(reading.pose, reading.surface, guess)
    else if (reading.way === 'camera') this.#orient(reading)
    else if (reading.way === 'drawn' && this.#source !== 'walking') {
      this.#turn += this.#attitude.heading
      this.#source = 'walking'
      this.#tiltTo(-Math.asin(clamp(this.#attitude.values[9], -1, 1)))
    }
  }

  #orient({ alpha, beta, gamma, screenAngle }: Extract<ARReading, { way: 'camera' }>) {
    if (!Number.isFinite(alpha + beta + gamma + screenAngle)) return
    const heading = this.#turn + this.#attitude.heading
    // The sensors' world has z up.
    this.#attitude
      .set()
      .makeRot(-screenAngle, 0, 0, 1)
      .makeRot(gamma, 0, 1, 0)
      .makeRot(beta, 1, 0, 0)
      .makeRot(alpha, 0, 0, 1)
      .makeRot(-Math.PI / 2, 1, 0, 0)
    if (this.#source !== 'sensors') this.#turn = heading - this.#attitude.heading
    this.#source = 'sensors'
  }

  #track(pose: readonly number[] | null, surface: V3 | null, guess: boolean) {
    if (!pose?.every(Number.isFinite)) return
    const [x, y, z] = pose.slice(12)
    this.#source = 'tracking'
    const { heading } = this.#attitude.set(pose).transR(-x, -y, -z)
    const ahead = [-Math.sin(heading) * GUESS.ahead, -Math.cos(heading) * GUESS.ahead]
    const guessed = [x + ahead[0], y - GUESS.below, z + ahead[1]]
    const point = surface?.every(Number.isFinite) ? surface : guess ? guessed : null
    if (point) this.#anchor ??= { point: [...point], heading }
    const anchor = this.#anchor ?? { point: guessed, heading }
    const [ax, ay, az] = anchor.point
    this.#turn = -anchor.heading
    this.#position = this.#result
      .set()
      .makeRot(this.#turn, 0, 1, 0)
      .transR(...this.#inverse.transformPoint(0, this.surfaceZ / this.scale, 0))
      .transformPoint(x - ax, y - ay, z - az)
  }

  // ---------------------------------------------------------------------------------------------------- walking

  /** Moves the camera down, and level to its right and back; metres. */
  walk(down: number, right: number, back: number) {
    if (this.#source === 'tracking') return
    const heading = this.#turn + this.#attitude.heading
    const [cos, sin] = [Math.cos(heading), Math.sin(heading)]
    const [px, py, pz] = this.#position
    const [x, y, z] = this.#offset.transformPoint(
      px + right * cos + back * sin,
      py - down,
      pz - right * sin + back * cos,
    )
    const { scale } = this
    const within = Math.min(1, EYE.far / scale / Math.hypot(x, z))
    const height = clamp(y, EYE.low / scale, EYE.high / scale)
    this.#position = this.#inverse.transformPoint(x * within, height, z * within)
  }
  turnRight(angle: number) {
    if (this.#source !== 'tracking') this.#turn -= angle
  }
  tiltUp(angle: number) {
    if (this.#source === 'walking') this.#tiltTo(this.#tilt + angle)
  }
  #tiltTo(tilt: number) {
    this.#tilt = clamp(tilt, -MAX_TILT, MAX_TILT)
    this.#attitude.set().makeRot(this.#tilt, 1, 0, 0)
  }
}
