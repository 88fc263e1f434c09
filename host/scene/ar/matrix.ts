import { copy, finiteNumber } from '../vectors.ts'

const IDENTITY = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]

/** A rotation and a translation, column-major. Each operation acts after what is there. */
export class TQZ3DMatrix {
  /** The three axes at 0, 4 and 8, the position at 12. */
  readonly values = [...IDENTITY]

  set(values: readonly number[] = IDENTITY) {
    copy(this.values, values)
    return this
  }

  /** Turns about an axis through the origin; radians, right-handed. */
  makeRot(angle: number, x: number, y: number, z: number) {
    const length = finiteNumber(Math.hypot(x, y, z), 'makeRot: axis')
    if (length === 0) throw new Error('makeRot: the axis has no length')
    const [ax, ay, az] = [x / length, y / length, z / length]
    const [cos, sin] = [Math.cos(finiteNumber(angle, 'makeRot')), Math.sin(angle)]
    const m = this.values
    for (let i = 0; i < 16; i += 4) {
      const [px, py, pz] = [m[i], m[i + 1], m[i + 2]]
      const along = (ax * px + ay * py + az * pz) * (1 - cos)
      m[i] = px * cos + (ay * pz - az * py) * sin + ax * along
      m[i + 1] = py * cos + (az * px - ax * pz) * sin + ay * along
      m[i + 2] = pz * cos + (ax * py - ay * px) * sin + az * along
    }
    return this
  }

  transR(x: number, y: number, z: number) {
    finiteNumber(x + y + z, 'transR')
    this.values[12] += x
    this.values[13] += y
    this.values[14] += z
    return this
  }

  makeInv() {
    const m = this.values
    const old = [...m]
    for (let row = 0; row < 3; row++) {
      for (let column = 0; column < 3; column++) m[4 * column + row] = old[4 * row + column]
      m[12 + row] = -(old[4 * row] * old[12] + old[4 * row + 1] * old[13] + old[4 * row + 2] * old[14])
    }
    return this
  }

  /** Appends another transform. */
  append({ values: o }: TQZ3DMatrix) {
    const m = this.values
    for (let i = 0; i < 16; i += 4) {
      const [x, y, z, w] = [m[i], m[i + 1], m[i + 2], m[i + 3]]
      for (let k = 0; k < 3; k++) m[i + k] = o[k] * x + o[4 + k] * y + o[8 + k] * z + o[12 + k] * w
    }
    return this
  }

  transformPoint(x: number, y: number, z: number): [number, number, number] {
    const m = this.values
    const row = (k: number) => m[k] * x + m[4 + k] * y + m[8 + k] * z + m[12 + k]
    return [row(0), row(1), row(2)]
  }

  /** Rotation about y of a camera, from its right axis: stable even when it looks straight down. */
  get heading() {
    return Math.atan2(-this.values[2], this.values[0])
  }
}
