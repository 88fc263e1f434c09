import type { Rect } from '../../hud/types.ts'

/** Which part of a whole picture a texture holds, as fractions of it, and where that part lies in the texture. */
export interface Area {
  /** Natural size of the whole picture in page units. */
  w: number
  h: number
  /** Left, top, right, bottom of the part, 0 to 1. */
  part: readonly [number, number, number, number]
  /** Left, top, right, bottom of the part in the texture. Top and bottom may be swapped. */
  at: readonly [number, number, number, number]
}

export const WHOLE: readonly [number, number, number, number] = [0, 0, 1, 1]

/** A span on the page and the span of the picture that it shows. */
type Span = readonly [to0: number, to1: number, from0: number, from1: number]

/** Cuts a span to the part of the picture from `lo` to `hi`; null when nothing is left. */
export function clipSpan([a, b, s, t]: Span, lo: number, hi: number): Span | null {
  if (s === t) return s < lo || s > hi || a === b ? null : [a, b, s, t]
  const x = (lo - s) / (t - s)
  const y = (hi - s) / (t - s)
  const begin = Math.max(0, Math.min(x, y))
  const end = Math.min(1, Math.max(x, y))
  if (begin >= end) return null
  const at = (share: number) => [a + (b - a) * share, s + (t - s) * share] as const
  const [to0, from0] = at(begin)
  const [to1, from1] = at(end)
  return to0 === to1 ? null : [to0, to1, from0, from1]
}

/** Builds textured quads and triangles: plain, nine-slice and radial fill. */
export class Patch {
  readonly positions: number[] = []
  readonly uvs: number[] = []
  readonly masks: number[] = []
  readonly indices: number[] = []

  get empty(): boolean {
    return this.indices.length === 0
  }

  #corner(x: number, y: number, u: number, v: number, area: Area): number {
    const { part, at } = area
    this.positions.push(x, y)
    const du = part[2] - part[0]
    const dv = part[3] - part[1]
    this.uvs.push(
      at[0] + ((u - part[0]) / du) * (at[2] - at[0]),
      at[1] + ((v - part[1]) / dv) * (at[3] - at[1]),
    )
    return this.positions.length / 2 - 1
  }

  /** A quad; the source spans are fractions of the image. */
  piece(across: Span, down: Span, area: Area): void {
    const x = clipSpan(across, area.part[0], area.part[2])
    const y = x && clipSpan(down, area.part[1], area.part[3])
    if (!x || !y) return
    const a = this.#corner(x[0], y[0], x[2], y[2], area)
    this.#corner(x[1], y[0], x[3], y[2], area)
    this.#corner(x[1], y[1], x[3], y[3], area)
    this.#corner(x[0], y[1], x[2], y[3], area)
    this.indices.push(a, a + 1, a + 2, a, a + 2, a + 3)
  }

  /** Draws a window of the picture over the whole rectangle. Outside of the picture there is nothing. */
  window(r: Rect, [u, v, w, h]: readonly number[], area: Area): void {
    this.piece([r.x, r.x + r.w, u, u + w], [r.y, r.y + r.h, v, v + h], area)
  }

  slices(r: Rect, borders: readonly number[], area: Area, inner?: Rect): void {
    const [left = 0, top = 0, right = 0, bottom = 0] = borders
    const across = inner
      ? around(r.x, r.x + r.w, inner.x + r.x, inner.x + inner.w + r.x, left, right, area.w)
      : cuts(r.x, r.w, left, right, area.w)
    const down = inner
      ? around(r.y, r.y + r.h, inner.y + r.y, inner.y + inner.h + r.y, top, bottom, area.h)
      : cuts(r.y, r.h, top, bottom, area.h)
    for (const x of across) for (const y of down) this.piece(x, y, area)
  }

  /** Draws the filled fraction of a ring, clockwise from the top, or with `rest` what is missing. */
  ring(r: Rect, share: number, area: Area, rest: boolean): void {
    const from = (rest ? share : 0) * Math.PI * 2
    const to = (rest ? 1 : share) * Math.PI * 2
    if (to - from < 1e-4) return
    const angles = [from]
    for (let k = 1; k < 8; k++) {
      const corner = (k * Math.PI) / 4
      if (corner > from && corner < to) angles.push(corner)
    }
    angles.push(to)
    const point = (angle: number) => {
      const x = Math.sin(angle)
      const y = -Math.cos(angle)
      const far = 0.5 / Math.max(Math.abs(x), Math.abs(y))
      const clamp = (n: number, lo: number, hi: number) => Math.min(hi, Math.max(lo, n))
      const u = clamp(0.5 + x * far, area.part[0], area.part[2])
      const v = clamp(0.5 + y * far, area.part[1], area.part[3])
      return this.#corner(r.x + u * r.w, r.y + v * r.h, u, v, area)
    }
    const middle = this.#corner(r.x + r.w / 2, r.y + r.h / 2, 0.5, 0.5, area)
    let last = point(angles[0])
    for (const angle of angles.slice(1)) {
      const next = point(angle)
      this.indices.push(middle, last, next)
      last = next
    }
  }
}

/**
 * Divides a length into three spans: the borders keep their size, the middle stretches. Too large borders shrink
 * evenly.
 */
function cuts(start: number, length: number, near: number, far: number, natural: number): Span[] {
  const shrink = near + far > length ? length / (near + far) : 1
  const n = near / natural
  const f = 1 - far / natural
  const a = start + near * shrink
  const b = start + length - far * shrink
  return [
    [start, a, 0, n],
    [a, b, n, f],
    [b, start + length, f, 1],
  ]
}

/**
 * Divides a length into five spans: a frame round a window that stands anywhere. The frame's outermost pixels reach on
 * to the ends.
 */
function around(
  start: number,
  end: number,
  from: number,
  to: number,
  near: number,
  far: number,
  natural: number,
): Span[] {
  const n = near / natural
  const f = 1 - far / natural
  const edge = 0.25 / natural
  return [
    [start, from - near, edge, edge],
    [from - near, from, 0, n],
    [from, to, n, f],
    [to, to + far, f, 1],
    [to + far, end, 1 - edge, 1 - edge],
  ]
}
