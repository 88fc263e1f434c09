import type { DevicePose } from './devicePose.ts'

/** Radians and metres for a page unit of a drag; metres for a notch of the wheel. */
const TURN = 0.003
const WALK = 0.002
const NOTCH = 0.05

/** Fingers and mouse move the untracked AR camera. A drag grabs the room: the picture follows the finger. */
export class WalkControls {
  readonly #pose: DevicePose
  readonly #fingers = new Map<number, { x: number; y: number }>()

  constructor(pose: DevicePose) {
    this.#pose = pose
  }

  get isDragging() {
    return this.#fingers.size > 0
  }
  press(pen: number, x: number, y: number) {
    if (this.#fingers.size < 2) this.#fingers.set(pen, { x, y })
  }
  /** One finger looks around. Two walk; spreading them sinks. */
  move(pen: number, x: number, y: number) {
    const from = this.#fingers.get(pen)
    if (!from) return
    this.#fingers.set(pen, { x, y })
    const [dx, dy] = [x - from.x, y - from.y]
    const other = [...this.#fingers].find(([id]) => id !== pen)?.[1]
    if (other) {
      const spread = Math.hypot(x - other.x, y - other.y) - Math.hypot(from.x - other.x, from.y - other.y)
      this.#pose.walk(spread * WALK, 0, 0)
      this.walk(dx / 2, dy / 2)
    } else {
      this.#pose.turnRight(-dx * TURN)
      this.#pose.tiltUp(dy * TURN)
    }
  }
  lift(pen: number) {
    this.#fingers.delete(pen)
  }
  liftAll() {
    this.#fingers.clear()
  }

  walk(dx: number, dy: number) {
    this.#pose.walk(0, -dx * WALK, -dy * WALK)
  }
  wheel(notches: number, axis: 'height' | 'sideways' | 'ahead') {
    const along = (name: typeof axis) => (axis === name ? notches * NOTCH : 0)
    this.#pose.walk(along('height'), along('sideways'), along('ahead'))
  }
}
