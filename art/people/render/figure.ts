import type { Part } from './material.ts'
import { Octree } from './octree.ts'
import { turned, type Vec3 } from './sdf.ts'

/** Pieces that move together: `turn` about x, y, z round the point `about`, then `move`. */
interface Limb {
  parts: Part[]
  turn?: Vec3
  about?: Vec3
  move?: Vec3
  /** Its width, as a share. */
  slim?: number
}

/** The nearest part, and the point in that part's local space. */
export interface Near {
  part: Part
  x: number
  y: number
  z: number
  turn: number[]
}

/** A whole person. */
export class Figure {
  readonly #parts: Part[] = []
  /** The limb of each piece. */
  readonly #limbs: Required<Limb>[] = []
  readonly #turns: number[][] = []
  readonly #cells: Octree
  /** The last point, in its limb's local space. */
  readonly #p = new Float64Array(3)

  constructor(limbs: Limb[]) {
    const still: Vec3 = [0, 0, 0]
    for (const some of limbs) {
      const limb = { turn: still, about: still, move: still, slim: 1, ...some }
      const matrix = turned(limb.turn)
      for (const part of limb.parts) {
        this.#parts.push(part)
        this.#limbs.push(limb)
        this.#turns.push(matrix)
      }
    }
    const p = this.#p
    this.#cells = new Octree(
      this.#parts.map((part, i) => (x, y, z) => {
        this.#enter(i, x, y, z)
        const [bx, by, bz, r] = part.around
        const dx = (part.isMirrored ? Math.abs(p[0]) : p[0]) - bx
        return Math.max(
          Math.sqrt(dx * dx + (p[1] - by) ** 2 + (p[2] - bz) ** 2) - r,
          part.field(p[0], p[1], p[2]),
        )
      }),
    )
  }

  #enter(part: number, x: number, y: number, z: number) {
    const { about, move, slim } = this.#limbs[part]
    const m = this.#turns[part]
    const ax = x - move[0] - about[0]
    const ay = y - move[1] - about[1]
    const az = z - move[2] - about[2]
    const p = this.#p
    p[0] = (m[0] * ax + m[3] * ay + m[6] * az + about[0]) / slim
    p[1] = m[1] * ax + m[4] * ay + m[7] * az + about[1]
    p[2] = m[2] * ax + m[5] * ay + m[8] * az + about[2]
  }

  /** Distance from the nearest surface, with the fine relief if asked. */
  distance(x: number, y: number, z: number, relief = false): number {
    const list = this.#cells.at(x, y, z)
    const p = this.#p
    let best = 1e3
    let matrix: number[] | undefined
    for (let i = 0; i < list.length; i++) {
      const k = list[i]
      if (this.#turns[k] !== matrix) {
        matrix = this.#turns[k]
        this.#enter(k, x, y, z)
      }
      const part = this.#parts[k]
      let d = part.field(p[0], p[1], p[2])
      if (relief && d < 0.05 && part.material.relief) d -= part.material.relief(p[0], p[1], p[2])
      if (d < best) best = d
    }
    return best
  }

  nearest(x: number, y: number, z: number): Near {
    const p = this.#p
    let best = Number.POSITIVE_INFINITY
    let near = 0
    for (const k of this.#cells.at(x, y, z)) {
      this.#enter(k, x, y, z)
      const d = this.#parts[k].field(p[0], p[1], p[2])
      if (d < best) {
        best = d
        near = k
      }
    }
    this.#enter(near, x, y, z)
    return { part: this.#parts[near], x: p[0], y: p[1], z: p[2], turn: this.#turns[near] }
  }
}
