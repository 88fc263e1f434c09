import type { Color, Matrix } from './types.ts'

/**
 * What animations add to an item's own pose when it is drawn. From the inside out an item is drawn:
 * mirrored, through `a b c d`, by its own `scale` and `rot`, by `sx sy`, then moved to `pos` plus `x y`.
 */
export class Pose {
  /** Offset along the parent's axes; offsets add. */
  x = 0
  y = 0
  /** Scale of fades; several scales multiply. */
  sx = 1
  sy = 1
  /** Turns and scales inside the item's own, as a 2 by 2 matrix, in the order of the item's animations. */
  a = 1
  b = 0
  c = 0
  d = 1
  alpha = 1
  /** Replaces the colour of the item's drawable. */
  tint: Color | null = null
  /** True hides the item and keeps touches from it, whatever `display` says. */
  hidden = false

  reset() {
    this.x = this.y = this.b = this.c = 0
    this.sx = this.sy = this.a = this.d = this.alpha = 1
    this.tint = null
    this.hidden = false
  }

  /** Adds a turn around those that are there already; radians, clockwise. */
  turn(angle: number) {
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    const { a, b, c, d } = this
    this.a = cos * a - sin * b
    this.b = sin * a + cos * b
    this.c = cos * c - sin * d
    this.d = sin * c + cos * d
  }

  stretch(x: number, y: number) {
    this.a *= x
    this.c *= x
    this.b *= y
    this.d *= y
  }
}

export type MutableMatrix = [number, number, number, number, number, number]

/** out = outer × inner; out may be one of them. */
export function combine(out: MutableMatrix, outer: Matrix, inner: Matrix) {
  const [a, b, c, d, x, y] = outer
  const [e, f, g, h, u, v] = inner
  out[0] = a * e + c * f
  out[1] = b * e + d * f
  out[2] = a * g + c * h
  out[3] = b * g + d * h
  out[4] = a * u + c * v + x
  out[5] = b * u + d * v + y
  return out
}

export const apply = (m: Matrix, x: number, y: number): [number, number] => [
  m[0] * x + m[2] * y + m[4],
  m[1] * x + m[3] * y + m[5],
]

/** The point that `m` brings to x, y; null when the matrix flattens everything. */
export function applyInverse(m: Matrix, x: number, y: number): [number, number] | null {
  const det = m[0] * m[3] - m[1] * m[2]
  if (Math.abs(det) < 1e-9) return null
  const u = x - m[4]
  const v = y - m[5]
  return [(m[3] * u - m[2] * v) / det, (m[0] * v - m[1] * u) / det]
}

/** Numbers of an item that tell where it lies in its parent. */
interface Placed {
  readonly x: number
  readonly y: number
  readonly slotX: number
  readonly slotY: number
  readonly w: number
  readonly h: number
  readonly left: number
  readonly top: number
  readonly sx: number
  readonly sy: number
  readonly rot: number
  readonly mirrorX: boolean
  readonly mirrorY: boolean
  readonly pressScale: number
}

/** Writes the matrix from the item's anchor point to that of its parent. */
export function placeMatrix(m: MutableMatrix, item: Placed, pose: Pose) {
  const { sx, sy, pressScale } = item
  const cos = Math.cos(item.rot)
  const sin = Math.sin(item.rot)
  let a = (cos * sx * pose.a - sin * sy * pose.b) * pose.sx
  let b = (sin * sx * pose.a + cos * sy * pose.b) * pose.sy
  let c = (cos * sx * pose.c - sin * sy * pose.d) * pose.sx
  let d = (sin * sx * pose.c + cos * sy * pose.d) * pose.sy
  m[4] = item.x + item.slotX + pose.x
  m[5] = item.y + item.slotY + pose.y
  // Mirroring and `pressScale` work about the middle of the item's rectangle.
  const middleX = item.left + Math.abs(item.w) / 2
  const middleY = item.top + Math.abs(item.h) / 2
  const shrink = (x: number, y: number) => {
    m[4] += a * (1 - x) * middleX + c * (1 - y) * middleY
    m[5] += b * (1 - x) * middleX + d * (1 - y) * middleY
    a *= x
    b *= x
    c *= y
    d *= y
  }
  const flipX = item.mirrorX !== item.w < 0
  const flipY = item.mirrorY !== item.h < 0
  if (flipX || flipY || pressScale !== 1)
    shrink(flipX ? -pressScale : pressScale, flipY ? -pressScale : pressScale)
  m[0] = a
  m[1] = b
  m[2] = c
  m[3] = d
}
