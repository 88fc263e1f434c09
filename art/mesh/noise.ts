/** Seeded random numbers from 0 to 1. */
export function seededRandom(seed: number): () => number {
  let s = seed
  return () => {
    s = (Math.imul(s ^ (s >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0
    return ((s ^ (s >>> 13)) >>> 0) / 4294967296
  }
}

const ease = (t: number) => t * t * (3 - 2 * t)

/** Soft noise on a grid of `w` by `h`; it repeats, so pictures made of it tile. */
export function noise(seed: number, w: number, h: number): (x: number, y: number) => number {
  const grid = Float32Array.from({ length: w * h }, seededRandom(seed))
  return (x, y) => {
    const i = Math.floor(x)
    const j = Math.floor(y)
    const u = ease(x - i)
    const v = ease(y - j)
    const left = i % w
    const right = (left + 1) % w
    const top = (j % h) * w
    const low = ((j + 1) % h) * w
    const upper = grid[top + left] * (1 - u) + grid[top + right] * u
    return upper * (1 - v) + (grid[low + left] * (1 - u) + grid[low + right] * u) * v
  }
}
