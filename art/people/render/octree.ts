import type { Field, Vec3 } from './sdf.ts'

/** The bounds of the octree; each root cell is subdivided `DEPTH` times. */
const LOW: Vec3 = [-1.95, -2.85, -1.65]
const CELL = 0.2
const [NX, NY, NZ] = [20, 24, 17]
const DEPTH = 2
const FINE = 2 ** DEPTH
/** Half a cell's diagonal by its side, and some more, since fields are not exact. */
const REACH = 0.87 * 1.25

interface List {
  shapes: Uint16Array
  /** No surface is near, so that smaller cells are not worth lists of their own. */
  isFar: boolean
}

/**
 * The indices of the shapes that can be nearest to a point, blending ones included. Lists are made when a place
 * is first asked for, each from that of the larger cell around it.
 */
export class Octree {
  readonly #levels = Array.from(
    { length: DEPTH + 1 },
    (_, depth): (List | undefined)[] => new Array(NX * NY * NZ * 8 ** depth),
  )
  readonly #finest = this.#levels[DEPTH]
  readonly #all: List
  readonly #far: Float64Array

  constructor(
    readonly shapes: Field[],
    readonly smoothUnion = 0,
  ) {
    this.#all = { shapes: Uint16Array.from(shapes, (_, i) => i), isFar: false }
    this.#far = new Float64Array(shapes.length)
  }

  at(x: number, y: number, z: number): Uint16Array {
    const i = inside(((x - LOW[0]) / CELL) * FINE, NX * FINE)
    const j = inside(((y - LOW[1]) / CELL) * FINE, NY * FINE)
    const k = inside(((z - LOW[2]) / CELL) * FINE, NZ * FINE)
    return (this.#finest[(k * NY * FINE + j) * NX * FINE + i] ?? this.#list(DEPTH, i, j, k)).shapes
  }

  #list(depth: number, i: number, j: number, k: number): List {
    if (depth < 0) return this.#all
    const split = 2 ** depth
    const at = (k * NY * split + j) * NX * split + i
    const known = this.#levels[depth][at]
    if (known) return known
    const around = this.#list(depth - 1, i >> 1, j >> 1, k >> 1)
    const list = around.isFar ? around : this.#choose(around.shapes, i, j, k, CELL / split)
    this.#levels[depth][at] = list
    return list
  }

  #choose(from: Uint16Array, i: number, j: number, k: number, size: number): List {
    const far = this.#far
    let near = 1e3
    for (const s of from) {
      far[s] = this.shapes[s](LOW[0] + (i + 0.5) * size, LOW[1] + (j + 0.5) * size, LOW[2] + (k + 0.5) * size)
      if (far[s] < near) near = far[s]
    }
    return {
      shapes: from.filter(s => far[s] <= near + 2 * REACH * size + this.smoothUnion),
      isFar: Math.abs(near) > 2 * size,
    }
  }
}

const inside = (v: number, n: number) => (v < 0 ? 0 : v >= n ? n - 1 : v | 0)
