import type { Material, Paint, Part, Rgb } from '../render/material.ts'
import { rgb, tint } from '../render/material.ts'
import { type Field, limb, noise, smoothMax, smoothMin, type Vec3 } from '../render/sdf.ts'

export interface Build {
  /** Width of the shoulders, about 1. */
  wide: number
  /** Rounding of the front. */
  belly: number
  bust: number
  neck: number
}

const { abs, max, min, sin, sqrt } = Math
const EVERYWHERE: Part['around'] = [0, -2.4, -0.1, 2]

/** The upper body from the neck to the waist, and ways to dress it. The picture ends at -2.6. */
export class Body {
  readonly #arms: Field
  readonly #shoulders: Field
  readonly #neck: Field
  readonly #last = [Number.NaN, 0, 0, 0]

  constructor(readonly build: Build) {
    const { wide: w, neck } = build
    this.#neck = limb([0, -0.75, -0.15], [0, -1.6, -0.2], neck * 1.02, neck * 1.15)
    this.#shoulders = limb([0.2, -1.56, -0.2], [0.84 * w, -1.72, -0.2], 0.24, 0.235)
    this.#arms = limb([0.94 * w, -1.76, -0.2], [1.2 * w, -3, -0.04], 0.215, 0.185)
  }

  /** Distance from the bare body. */
  field: Field = (x, y, z) => {
    const last = this.#last
    if (last[0] === x && last[1] === y && last[2] === z) return last[3]
    const { wide: w, belly, bust } = this.build
    // Rounded off in the middle, so that no seam shows there.
    const q = sqrt(x * x + 0.003)
    // Chest and waist: a soft box that narrows downwards.
    const t = min(1, max(0, (-1.5 - y) / 1.2))
    const half = w * (0.7 - (bust ? 0.16 : 0.06) * sin(t * 2.2) + 0.16 * belly * t)
    const deep = 0.46 * (0.6 + 0.4 * w) + 0.16 * belly * t
    const u = x / half
    const v = (z + 0.14 - 0.16 * belly * t) / deep
    const k = sqrt(u * u * u * u * 0.55 + u * u * 0.45 + v * v)
    let d = smoothMax((k - 1) * min(half, deep) * 0.9, y + 1.44, 0.3)
    if (bust) d = smoothMin(d, Math.hypot(q - 0.32 * w, (y + 2.08) * 0.95, z - 0.2) - 0.2 - 0.1 * bust, 0.2)
    d = smoothMin(d, this.#shoulders(q, y, z), 0.26)
    d = smoothMin(d, this.#neck(x, y, z), 0.26)
    d = smoothMin(d, this.#arms(q, y, z), 0.05)
    last[0] = x
    last[1] = y
    last[2] = z
    last[3] = d
    return d
  }

  skin(colour: string): Part {
    return {
      field: this.field,
      material: { colour: rgb(colour), rough: 0.46, shine: 0.035, scatters: true },
      around: EVERYWHERE,
    }
  }

  /**
   * A garment `thick` off the body, up to the neck. `gap` is negative where it covers the body and positive where it
   * is open.
   */
  garment(thick: number, material: Material, gap?: Field, round = 0.03): Part {
    const field: Field = (x, y, z) => {
      const d = this.field(x, y, z) - thick
      const open = y + 1.26 + 0.3 * (z + 0.17)
      return d > 0.4 ? d : smoothMax(d, gap ? max(open, gap(x, y, z)) : open, round)
    }
    return { field, material, around: EVERYWHERE }
  }

  /** A strip of the same kind, where `field` is negative: lapels, pockets, borders. */
  strip(thick: number, material: Material, field: Field, round = 0.02): Part {
    return {
      field: (x, y, z) => {
        const d = this.field(x, y, z)
        return d > 0.4 ? d - thick : smoothMax(d - thick, field(x, y, z), round)
      },
      material,
      around: EVERYWHERE,
    }
  }

  /** Place on the front of the body, `out` before it. */
  front(x: number, y: number, out = 0): Vec3 {
    let z = 1.6
    for (let i = 0; i < 60; i++) {
      const d = this.field(x, y, z) - out
      if (d < 0.001) break
      z -= d * 0.9
    }
    return [x, y, z]
  }
}

/** Folds that run from the armpits, across the sleeves, and hang at the front. */
const folds: Field = (x, y, z) => {
  const q = abs(x)
  const loose = noise(q * 3 + 7, y * 3, z * 3)
  const u = q - 0.78
  const v = y + 1.98
  const r = sqrt(u * u + v * v + 0.01)
  const pit =
    sin(Math.atan2(v, u) * 6 + 5 * loose) * Math.exp(-((r - 0.34) ** 2) * 18) * min(1, max(0, r - 0.14) * 6)
  const sleeve =
    sin(y * 15 + q * 9 + 6 * loose) * min(1, max(0, (q - 0.92) * 7)) * min(1, max(0, -1.9 - y) * 3)
  const front = noise(q * 5 - y * 1.6 + 3, y * 1.3, z * 2)
  return 0.01 * pit + 0.007 * sleeve + 0.022 * front * front
}

export const cloth = (colour: string | Paint, { deep = 1, fuzz = 0.35, weave = 0 } = {}): Material => ({
  colour: typeof colour === 'string' ? rgb(colour) : colour,
  rough: 0.8,
  shine: 0.03,
  fuzz,
  relief: (x, y, z) => folds(x, y, z) * deep + 0.0012 * weave * sin(y * 90 + x * 60),
})
export const silk = (colour: string, deep = 0.7): Material => ({
  colour: rgb(colour),
  rough: 0.42,
  shine: 0.055,
  fuzz: 0.2,
  relief: (x, y, z) => folds(x, y, z) * deep,
})
export const leather = (colour: string): Material => ({
  colour: rgb(colour),
  rough: 0.3,
  shine: 0.09,
  relief: (x, y, z) => folds(x, y, z) * 1.25 + 0.0012 * noise(x * 60, y * 60, z * 60),
})
/** Rows of stitches. */
export const knit = (colour: string, size = 1): Material => ({
  colour: rgb(colour),
  rough: 0.9,
  shine: 0.02,
  fuzz: 0.6,
  relief: (x, y, z) => {
    const s = 46 / size
    return (
      folds(x, y, z) * 0.7 +
      0.006 * size * abs(sin(x * s + 0.9 * abs(sin(y * s * 0.8)))) * (0.7 + 0.3 * sin(y * s * 1.6))
    )
  },
})
export const brass: Material = { colour: [0.86, 0.56, 0.22], rough: 0.2, shine: 0.6, isMetal: true }
export const silver: Material = { colour: [0.75, 0.75, 0.76], rough: 0.18, shine: 0.6, isMetal: true }
export const gloss = (colour: string | Rgb, rough = 0.16): Material => ({
  colour: typeof colour === 'string' ? rgb(colour) : colour,
  rough,
  shine: 0.06,
})
export const dull = (colour: string): Material => ({
  colour: rgb(colour),
  rough: 0.7,
  shine: 0.03,
  fuzz: 0.2,
})
export const shade = (hex: string, by: number): Rgb => tint(rgb(hex), by)
