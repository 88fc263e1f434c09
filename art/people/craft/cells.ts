import type { Field, Spot } from './clay.ts'

/** The space that a figure may fill, in cells, and each cell in eight smaller ones. */
const LOW: Spot = [-1.95, -2.85, -1.65]
const CELL = 0.2
const [NX, NY, NZ] = [20, 24, 17]
/** Half a cell's diagonal by its side, and some more, since fields are not exact. */
const REACH = 0.87 * 1.25

/**
 * The numbers of those shapes that can be the nearest at a place, melting ones included. Lists are made when a place
 * is first asked for.
 */
export class Cells {
  readonly #large: (Uint16Array | undefined)[] = new Array(NX * NY * NZ)
  readonly #small: (Uint16Array | undefined)[] = new Array(NX * NY * NZ * 8)
  readonly #all: Uint16Array
  readonly #far: Float64Array

  constructor(
    readonly shapes: Field[],
    readonly melt = 0,
  ) {
    this.#all = Uint16Array.from(shapes, (_, i) => i)
    this.#far = new Float64Array(shapes.length)
  }

  at(x: number, y: number, z: number): Uint16Array {
    const i = inside(((x - LOW[0]) / CELL) * 2, NX * 2)
    const j = inside(((y - LOW[1]) / CELL) * 2, NY * 2)
    const k = inside(((z - LOW[2]) / CELL) * 2, NZ * 2)
    const small = (k * NY * 2 + j) * NX * 2 + i
    let list = this.#small[small]
    if (!list) {
      list = this.#list(this.#within(i >> 1, j >> 1, k >> 1), i, j, k, CELL / 2)
      this.#small[small] = list
    }
    return list
  }

  #within(i: number, j: number, k: number): Uint16Array {
    const large = (k * NY + j) * NX + i
    let list = this.#large[large]
    if (!list) {
      list = this.#list(this.#all, i, j, k, CELL)
      this.#large[large] = list
    }
    return list
  }

  #list(from: Uint16Array, i: number, j: number, k: number, size: number): Uint16Array {
    const far = this.#far
    let near = 1e3
    for (const s of from) {
      far[s] = this.shapes[s](LOW[0] + (i + 0.5) * size, LOW[1] + (j + 0.5) * size, LOW[2] + (k + 0.5) * size)
      if (far[s] < near) near = far[s]
    }
    return from.filter(s => far[s] <= near + 2 * REACH * size + this.melt)
  }
}

const inside = (v: number, n: number) => (v < 0 ? 0 : v >= n ? n - 1 : v | 0)
