import type { View } from '#host/scene/types.ts'

const MIDDLE = [50, 50, 0]
/** The slow walk round the table: distance, elevation, radians a tick. */
const WALK = { distance: 38, elevation: 0.75, speed: 0.0015 }
/** A finger turns the table from this distance. */
const REACH = 30
const LOWEST = 0.3
const HIGHEST = 1.45

const clamp = (low: number, value: number, high: number) => Math.min(high, Math.max(low, value))

/** The menu's camera: walks round the table by itself, or follows a finger. */
export class Orbit {
  #finger: { x: number; y: number; azimuth: number } | null = null
  /** Where the finger has turned the camera to. */
  #azimuth = 0

  constructor(readonly view: View) {}

  /** Starts the walk on this side of the table; the camera glides into it. */
  walk(azimuth: number) {
    this.view.startCamShow(MIDDLE, WALK.distance, azimuth, WALK.elevation, WALK.speed)
  }

  press(x: number, y: number) {
    const { view } = this
    view.stopCamShow()
    const [eyeX, eyeY] = view.getCurCamPos() as [number, number]
    const [atX, atY] = view.getCurCamTgt() as [number, number]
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
    const e = clamp(LOWEST, WALK.elevation + (y - finger.y) * 0.002, HIGHEST)
    const flat = REACH * Math.cos(e)
    view.setTgtCamPos([
      50 + flat * Math.cos(this.#azimuth),
      50 + flat * Math.sin(this.#azimuth),
      REACH * Math.sin(e),
    ])
  }

  lift() {
    if (!this.#finger) return
    this.#finger = null
    this.walk(this.#azimuth)
    this.view.setCamSpring(0.01)
  }
}
