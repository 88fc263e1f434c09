import type { Color, Matrix } from './types.ts'

/**
 * What animations add to an item's own pose when it is drawn. From the inside out an item is drawn:
 * mirrored, through `a b c d`, by its own `scale` and `rot`, by `sx sy`, then moved to `pos` plus `x y`.
 */
export class Pose {
  /** Offset along the parent's axes; offsets add. */
  x = 0
  y = 0
  /** Scales of fades multiply. */
  sx = 1
  sy = 1
  /** Turns and scales inside the item's own, in the order of the item's list. */
  a = 1
  b = 0
  c = 0
  d = 1
  alpha = 1
  /** Replaces the colour of the item's drawable. */
  tint: Color | null = null
  /** Not drawn and without touches, whatever `display` says. */
  hidden = false

  reset() {
    this.x = this.y = this.b = this.c = 0
    this.sx = this.sy = this.a = this.d = this.alpha = 1
    this.tint = null
    this.hidden = false
  }

  /** A further turn (radians, clockwise) or scale around what is there. */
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

export type Mutable = [number, number, number, number, number, number]

/** out = outer × inner; out may be one of them. */
export const combine = (out: Mutable, outer: Matrix, inner: Matrix) => {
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

/** The point that `m` brings to x, y; none when the matrix flattens everything. */
export const unapply = (m: Matrix, x: number, y: number): [number, number] | null => {
  const det = m[0] * m[3] - m[1] * m[2]
  if (Math.abs(det) < 1e-9) return null
  const u = x - m[4]
  const v = y - m[5]
  return [(m[3] * u - m[2] * v) / det, (m[0] * v - m[1] * u) / det]
}
