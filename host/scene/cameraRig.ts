import type { Entity } from './entity.ts'
import type { V3 } from './types.ts'
import { copy, cross, dot, length, lerpTo, normalize, set, vec3 } from './vectors.ts'

const middle = vec3(50, 50, 0)
const upright = vec3(0, 0, 1)
/** The up direction for a camera that looks straight down: away from the head of the table. */
const along = vec3(1, 0, 0)

/** A camera with spring smoothing, orbiting and ball following. */
export class CameraRig {
  readonly eye = vec3(40, 50, 40)
  readonly at = vec3(50, 50, 0)
  readonly up = vec3(0, 0, 1)
  readonly eyeGoal = vec3(40, 50, 40)
  readonly atGoal = vec3(50, 50, 0)
  readonly upGoal = vec3(0, 0, 1)
  eyeSpring = 0.1
  atSpring = 0.1
  /** Field of view across the width, radians. */
  angle = (40 * Math.PI) / 180
  /** Width over height. */
  aspect = 1
  orbiting = false
  readonly centre = vec3(50, 50, 0)
  distance = 0
  azimuth = 0
  elevation = 0
  speed = 0
  /** The ball that the camera follows. */
  followed: Entity | null = null
  readonly #ball = vec3()
  /** Unit directions of the current view. */
  readonly #ahead = vec3()
  readonly #right = vec3()
  readonly #above = vec3()

  update() {
    if (this.orbiting) {
      this.azimuth += this.speed
      orbit(this.eyeGoal, this.centre, this.distance, this.azimuth, this.elevation)
      copy(this.atGoal, this.centre)
    }
    const ball = this.followed
    if (ball?.dead) this.release()
    else if (ball) {
      const { trace_factor: share = 0.5, trace_offset_x: x = -15, trace_offset_y: y = 0 } = ball.def
      const { trace_offset_z: z = 40, trace_up_x = 1, trace_up_y = 0, trace_up_z = 0 } = ball.def
      ball.handle.getPos(this.#ball)
      for (let i = 0; i < 2; i++) this.atGoal[i] = middle[i] + share * (this.#ball[i] - middle[i])
      this.atGoal[2] = 0
      set(this.eyeGoal, this.atGoal[0] + x, this.atGoal[1] + y, z)
      set(this.upGoal, trace_up_x, trace_up_y, trace_up_z)
    }
    lerpTo(this.eye, this.eyeGoal, this.eyeSpring)
    lerpTo(this.at, this.atGoal, this.atSpring)
    lerpTo(this.up, this.upGoal, this.eyeSpring)
  }

  /** Stops following a ball. */
  release() {
    if (!this.followed) return
    this.followed = null
    copy(this.upGoal, upright)
  }

  #look() {
    for (let i = 0; i < 3; i++) this.#ahead[i] = this.at[i] - this.eye[i]
    if (normalize(this.#ahead) === 0) set(this.#ahead, 0, 0, -1)
    cross(this.#right, this.#ahead, this.up)
    if (length(this.#right) < 1e-6) cross(this.#right, this.#ahead, along)
    if (normalize(this.#right) === 0) set(this.#right, 0, -1, 0)
    cross(this.#above, this.#right, this.#ahead)
  }

  /** Unit direction of view. */
  direction(out: number[]): number[] {
    this.#look()
    return copy(out, this.#ahead)
  }

  /** Direction that is up on the picture, at a right angle to the view. */
  above(out: number[]): number[] {
    this.#look()
    return copy(out, this.#above)
  }

  /**
   * Projects a point in place to normalized screen coordinates and depth. Returns the view's width there, 0
   * behind the camera.
   */
  project(point: number[]): number {
    this.#look()
    for (let i = 0; i < 3; i++) point[i] = point[i] - this.eye[i]
    const depth = dot(point, this.#ahead)
    if (depth <= 1e-6) {
      set(point, -1, -1, depth)
      return 0
    }
    const width = 2 * depth * Math.tan(this.angle / 2)
    set(
      point,
      0.5 + dot(point, this.#right) / width,
      0.5 - (dot(point, this.#above) * this.aspect) / width,
      depth,
    )
    return width
  }

  /** Unit direction from the eye through a point in normalized screen coordinates. */
  ray(out: number[], x: number, y: number): number[] {
    this.#look()
    const half = Math.tan(this.angle / 2)
    const sideways = (2 * x - 1) * half
    const upwards = ((1 - 2 * y) * half) / this.aspect
    for (let i = 0; i < 3; i++) {
      out[i] = this.#ahead[i] + this.#right[i] * sideways + this.#above[i] * upwards
    }
    normalize(out)
    return out
  }
}

/** Point on a sphere about the centre. */
function orbit(out: number[], centre: V3, distance: number, azimuth: number, elevation: number) {
  const flat = distance * Math.cos(elevation)
  set(
    out,
    centre[0] + flat * Math.cos(azimuth),
    centre[1] + flat * Math.sin(azimuth),
    centre[2] + distance * Math.sin(elevation),
  )
}
