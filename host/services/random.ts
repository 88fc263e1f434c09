import type { TQZRandom as Random } from './types.ts'

/** Stored rounds, replays and contests are generated from this sequence: it never changes. */
export class TQZRandom implements Random {
  #state = 0

  constructor(seed: number | string) {
    this.setSeed(seed)
  }

  setSeed(seed: number | string) {
    this.#state = Math.trunc(Number(seed)) >>> 0
  }

  getValue(): number {
    this.#state = (this.#state + 0x9e3779b9) >>> 0
    let z = this.#state
    z = Math.imul(z ^ (z >>> 16), 0x21f0aaad)
    z = Math.imul(z ^ (z >>> 15), 0x735a2d97)
    return (z ^ (z >>> 15)) >>> 1
  }
}
