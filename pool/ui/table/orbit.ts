import type { View } from '#host/scene/types.ts'

const MIDDLE = [50, 50, 0]
/** The slow orbit round the table: distance, elevation in radians, and speed in radians a tick. */
const ORBIT = { distance: 38, elevation: 0.75, speed: 0.0015 }
/** Distance of the camera while a finger turns the table. */
const DRAG_DISTANCE = 30
const MIN_ELEVATION = 0.3
const MAX_ELEVATION = 1.45

const clamp = (low: number, value: number, high: number) => Math.min(high, Math.max(low, value))

/** The menu's camera: circles the table by itself, or follows a finger. */
export class Orbit {
  #finger: { x: number; y: number; azimuth: number } | null = null
  /** Angle to which the finger has turned the camera. */
  #azimuth = 0

  constructor(readonly view: View) {}

  /** Starts the orbit at this angle. The camera glides into it. */
  circle(azimuth: number) {
    this.view.startCamShow(MIDDLE, ORBIT.distance, azimuth, ORBIT.elevation, ORBIT.speed)
  }

  press(x: number, y: number) {
    const { view } = this
    view.stopCamShow()
    const [eyeX = 0, eyeY = 0] = view.getCurCamPos()
    const [atX = 0, atY = 0] = view.getCurCamTgt()
    this.#azimuth = Math.atan2(eyeY - atY, eyeX - atX)
    this.#finger = { x, y, azimuth: this.#azimuth }
    view.setCamSpring(0.2)
  }

  move(x: number, y: number) {
    const { view } = this
    const finger = this.#finger
    if (!finger) return
    const dx = x - finger.x
    this.#azimuth = finger.azimuth + Math.sign(dx) * Math.abs(dx) ** 1.2 * 0.003
    const e = clamp(MIN_ELEVATION, ORBIT.elevation + (y - finger.y) * 0.002, MAX_ELEVATION)
    const flat = DRAG_DISTANCE * Math.cos(e)
    view.setTgtCamPos([
      50 + flat * Math.cos(this.#azimuth),
      50 + flat * Math.sin(this.#azimuth),
      DRAG_DISTANCE * Math.sin(e),
    ])
  }

  lift() {
    if (!this.#finger) return
    this.#finger = null
    this.circle(this.#azimuth)
    this.view.setCamSpring(0.01)
  }
}
