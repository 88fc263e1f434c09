import { blend, type Material, type Part, type Rgb, rgb, tint } from '../render/material.ts'
import { clamp, ease, ellipsoid, type Field, limb, smoothMax, smoothMin, type Vec3 } from '../render/sdf.ts'

/** What makes one face differ from another. Lengths are head units, shares are about 1. */
export interface Face {
  skin: string
  /** Width of the whole head, of the jaw, and how far the chin reaches down. */
  slim: number
  jaw: number
  chin: number
  cheeks: number
  eye: number
  /** How far eyes stand apart, and how their outer corners are raised. */
  apart: number
  /** How deep eyes lie. */
  deep: number
  slant: number
  /** Opening of the upper and the lower lid, 0 to 1. */
  lid: number
  under: number
  iris: string
  /** Length of the lashes, with colour on the lids from 0.5 up. */
  lash: number
  /** Height of the brow at its inner end, its middle and its outer end, and its thickness. */
  brow: readonly [inner: number, middle: number, outer: number, thick: number]
  /** Raises one brow. */
  raised: number
  brows: string
  nose: number
  noseLong: number
  mouth: number
  /** Half width of the mouth and how far its corners go up. */
  wide: number
  smile: number
  /** How far the mouth is open: teeth show. */
  open: number
  lips: number
  lipstick: string
  ears: number
  blush: number
  freckles: number
  /** Shadow of a beard. */
  stubble: number
  /** Folds of age. */
  age: number
  neck: number
}

export const plainFace: Face = {
  skin: '#e2a580',
  slim: 1,
  jaw: 1,
  chin: 0,
  cheeks: 1,
  eye: 0.215,
  apart: 0.3,
  deep: 0,
  slant: 0.06,
  lid: 0.54,
  under: 0.55,
  iris: '#6b4020',
  lash: 0.15,
  brow: [0.3, 0.37, 0.33, 0.042],
  raised: 0,
  brows: '#2a1810',
  nose: 1,
  noseLong: 1,
  mouth: -0.45,
  wide: 0.24,
  smile: 1,
  open: 0,
  lips: 0.5,
  lipstick: '',
  ears: 1,
  blush: 0.4,
  freckles: 0,
  stubble: 0,
  age: 0,
  neck: 0.3,
}

const { abs, atan2, exp, max, min, sin, sqrt } = Math

/** Shape and colours of a head; hair, beard and glasses lie on it. */
export class Head {
  readonly #eye: Vec3
  /** Caches the last point and its distance: several parts share the face. */
  readonly #last = [Number.NaN, 0, 0, 0]
  readonly #nose: Field
  readonly #neck: Field

  constructor(readonly face: Face) {
    this.#eye = [face.apart, 0.02, 0.62 - face.deep - (face.eye - 0.215) * 0.6]
    const tip = -0.02 - 0.15 * face.noseLong
    this.#nose = limb([0, 0.1, 0.745], [0, tip, 0.92], 0.05, 0.088 * face.nose)
    this.#neck = limb([0, -0.6, -0.14], [0, -1.5, -0.2], face.neck, face.neck * 1.12)
  }

  /** Height of the line between the lips. */
  mouthLine(x: number): number {
    const { mouth, smile, wide } = this.face
    return mouth + smile * 0.9 * x * x * (0.25 / wide)
  }

  /** How far a place lies below the lower edge of the mouth, measured square to that edge. */
  #belowMouth(x: number, y: number): number {
    const { open, wide } = this.face
    const u = clamp(abs(x) / wide)
    const deep = open * 0.3
    const slope = (2 * u * deep) / wide
    return (this.mouthLine(x) - deep * (1 - u * u) - y) / sqrt(1 + slope * slope)
  }

  /** Distance within the picture's plane from the open mouth; negative inside. */
  #opening(x: number, y: number): number {
    return max(y - this.mouthLine(x), this.#belowMouth(x, y), abs(x) - this.face.wide) * 0.85
  }

  /** Height of the upper and of the lower lip at a place. */
  #lipHeight(x: number, isUpper: boolean): number {
    const { lips, wide } = this.face
    const q = abs(x)
    const taper = max(0, 1 - (q / wide) ** 3)
    if (!isUpper) return (0.03 + 0.055 * lips) * taper
    return (
      (0.024 + 0.034 * lips) * taper * (1 - 0.3 * exp(-x * x * 900) + 0.12 * exp(-((q - 0.06) ** 2) * 600))
    )
  }

  /** The face without lids and with a closed mouth. */
  bare(x: number, y: number, z: number): number {
    const last = this.#last
    if (last[0] === x && last[1] === y && last[2] === z) return last[3]
    const { face } = this
    const q = abs(x)
    const c = face.chin
    let d = ellipsoid(x, y - 0.13, z + 0.06, 0.765, 0.87, 0.85)
    d = smoothMin(d, ellipsoid(x, y + 0.34 + c * 0.5, z - 0.12, 0.6 * face.jaw, 0.5 + c * 0.5, 0.6), 0.34)
    d = smoothMin(d, ellipsoid(q - 0.37, y + 0.25, z - 0.46, 0.23, 0.2, 0.24) + (1 - face.cheeks) * 0.1, 0.2)
    d = smoothMin(d, ellipsoid(x, y + 0.76 + c, z - 0.46, 0.2 * face.jaw, 0.13, 0.17), 0.18)
    // Sockets, and the ridge of the brows over them.
    d = smoothMax(d, -ellipsoid(q - face.apart - 0.01, y - 0.05, z - 0.93, 0.23, 0.17, 0.2), 0.16)
    d = smoothMin(d, this.#nose(x, y, z), 0.1)
    const low = -0.06 - 0.15 * face.noseLong
    d = smoothMin(
      d,
      ellipsoid(q - 0.078 * face.nose, y - low + 0.01, z - 0.86, 0.066 * face.nose, 0.055, 0.07),
      0.045,
    )
    if (z > 0.2) {
      const holes = ellipsoid(
        q - 0.052 * face.nose,
        y - low + 0.062,
        z - 0.895,
        0.03 * face.nose,
        0.024,
        0.045,
      )
      d = smoothMax(d, -holes, 0.02)
      if (d < 0.12 && y < 0.05 && y > -0.85) d -= this.#relief(x, y)
    }
    if (face.ears > 0) d = this.#ear(d, q, y, z)
    last[0] = x
    last[1] = y
    last[2] = z
    last[3] = d
    return d
  }

  /** Lips, corners of the mouth and folds stand a little out of the face. */
  #relief(x: number, y: number): number {
    const { lips, wide, open, age, smile } = this.face
    const q = abs(x)
    const v = y - this.mouthLine(x)
    const w = this.#belowMouth(x, y)
    const upper = this.#lipHeight(x, true) * 0.5 + 0.004
    const lower = this.#lipHeight(x, false) * 0.5 + 0.004
    let out = 0.03 * lips * ease(1.02, 0.7, q / wide) * exp(-(((v - upper) / (upper * 1.1)) ** 2))
    out += 0.038 * lips * ease(1.02, 0.75, q / wide) * exp(-(((w - lower) / (lower * 1.1)) ** 2))
    if (!open) out -= (0.02 + 0.014 * lips) * exp(-((v / 0.013) ** 2)) * ease(1.12, 0.8, q / wide)
    const corner = (q - wide) ** 2 + (y - this.mouthLine(wide) - 0.004) ** 2
    out -= 0.03 * exp(-corner * 900) * (0.5 + 0.5 * smile)
    // Below the lower lip, and from the nose past the mouth.
    out -= 0.012 * exp(-((w - 0.13) ** 2) * 500 - x * x * 40)
    const fold = q - 0.17 - 0.62 * (-0.14 - y) * (1 - 0.4 * (-0.14 - y))
    const along = ease(-0.1, -0.2, y) * ease(-0.62, -0.42, y)
    out -= 0.035 * age * exp(-((fold / 0.035) ** 2)) * along
    return out
  }

  #ear(d: number, q: number, y: number, z: number): number {
    const s = this.face.ears
    const [ex, ey, ez] = [(q - 0.765) / s, (y + 0.03) / s, (z + 0.06) / s]
    if (ex < -0.3 || abs(ey) > 0.5 || abs(ez) > 0.5) return d
    // Turned a little to the front and leaning back.
    const u = 0.88 * ex - 0.47 * ez
    const w = 0.47 * ex + 0.88 * ez - 0.12 * ey
    let ear = ellipsoid(u, ey, w, 0.07, 0.2, 0.135)
    ear = smoothMax(ear, -ellipsoid(u - 0.075, ey - 0.015, w - 0.015, 0.06, 0.135, 0.08), 0.035)
    ear = smoothMin(ear, ellipsoid(u - 0.02, ey + 0.015, w - 0.085, 0.035, 0.045, 0.025), 0.03)
    return smoothMin(d, ear * s, 0.05)
  }

  /** Place seen from the middle of the eye at its side: right, up, front, each by the eye's radius. */
  #local(x: number, y: number, z: number): [number, number, number, number] {
    const { slant } = this.face
    const [ex, ey, ez] = this.#eye
    const q = abs(x) - ex
    const v = y - ey
    const w = z - ez
    return [q + slant * v, v - slant * q, w, sqrt(q * q + v * v + w * w)]
  }

  /** How far a direction lies inside the opening between the lids; negative on the lids. */
  #between(u: number, v: number): number {
    const { lid, under } = this.face
    const t = clamp((u + 0.02) / 0.98, -1, 1)
    const arch = max(0, 1 - t * t * (1 + 0.12 * t)) ** 0.62
    const upper = lid * arch - 0.02
    const lower = -under * max(0, 1 - t * t * (1 - 0.2 * t)) ** 0.7
    return min(upper - v, v - lower) - 0.4 * ease(0.86, 1, abs(t))
  }

  skin(x: number, y: number, z: number): number {
    const { eye, open } = this.face
    let d = this.bare(x, y, z)
    if (z > 0.25 && abs(y) < 0.45) {
      const [u, v, w, r] = this.#local(x, y, z)
      if (r < 0.5 && w > -0.1) {
        const gap = this.#between(u / max(r, 0.1), v / max(r, 0.1)) * r * 0.75
        const lids = smoothMax(r - eye - 0.012 - 0.014 * ease(-0.08, 0.08, v), gap, 0.016)
        d = smoothMin(smoothMax(d, -(r - eye - 0.004), 0.01), lids, 0.07)
      }
    }
    if (open && z > 0.3 && abs(y + 0.5) < 0.4) d = smoothMax(d, -max(this.#opening(x, y), 0.35 - z), 0.03)
    return smoothMin(d, this.#neck(x, y, z), 0.14)
  }

  parts(): Part[] {
    const { face } = this
    const ball: Part['around'] = [0, -0.3, 0, 1.45]
    const front: Part['around'] = [0, 0, 0.62, 0.62]
    const parts: Part[] = [
      { field: (x, y, z) => this.skin(x, y, z), material: this.surface(), around: ball },
      {
        field: (x, y, z) => this.#local(x, y, z)[3] - face.eye,
        material: this.#eyeMaterial(),
        around: front,
      },
      { field: (x, y, z) => this.#lashes(x, y, z), material: lashes, around: front },
    ]
    if (face.brow[3])
      parts.push({
        field: (x, y, z) => this.#brows(x, y, z),
        material: brows(rgb(face.brows)),
        around: [0, 0.35, 0.5, 0.85],
      })
    if (face.open)
      parts.push(
        { field: (x, y, z) => this.#teeth(x, y, z), material: teeth, around: [0, -0.45, 0.6, 0.5] },
        { field: (x, y, z) => this.#gums(x, y, z), material: gums, around: [0, -0.45, 0.6, 0.5] },
      )
    return parts
  }

  #lashes(x: number, y: number, z: number): number {
    const { eye, lash, lid } = this.face
    const [u, v, w, r] = this.#local(x, y, z)
    if (r > eye + 0.2 || w < -0.05) return max(0.03, abs(r - eye) * 0.5)
    const s = max(r, 0.1)
    const t = clamp((u / s + 0.02) / 0.98, -1, 1)
    const upper = lid * max(0, 1 - t * t * (1 + 0.12 * t)) ** 0.62 - 0.02
    // Thicker and further out towards the outer corner, and thin at both ends.
    const wing = lash * ease(-0.4, 0.9, t)
    const thick = (0.006 + 0.008 * lash + 0.018 * wing) * min(1, (0.98 - t) * 5, (t + 1.02) * 2.5)
    const off = abs((v / s - upper - 0.03 * wing) * r) - thick
    return max(abs(r - eye - 0.018) - 0.01 - 0.022 * wing, off * 0.7) * 0.8
  }

  #brows(x: number, y: number, z: number): number {
    const { brow, raised } = this.face
    if (z < 0.1) return max(0.05, 0.1 - z)
    const [inner, middle, outer, thick] = brow
    const q = abs(x) - 0.1
    const t = clamp(q / 0.44)
    const lift = x > 0 ? raised : -raised * 0.3
    const line =
      0.03 +
      inner * (1 - t) * (1 - t) +
      2 * (middle * 1.08 - inner * 0.06) * t * (1 - t) +
      outer * t * t +
      lift
    const width = thick * (0.75 + 0.6 * t * (1 - t) - 0.55 * t * t)
    const v = y - line
    const flat = sqrt((q - t * 0.44) ** 2 + v * v) - width
    const hairs = 0.005 * sin(q * 90 - v * 70)
    return smoothMax(this.bare(x, y, z) - 0.036 + 0.015 * t - hairs, flat * 0.85, 0.03)
  }

  #teeth(x: number, y: number, z: number): number {
    const line = this.mouthLine(x)
    const low = line - min(0.115, this.face.open * 0.3 * 0.62)
    return max(this.bare(x, y, z) + 0.05, this.#opening(x, y) - 0.03, low - y, 0.3 - z)
  }

  #gums(x: number, y: number, z: number): number {
    const tongue = ellipsoid(x, y - this.face.mouth + this.face.open * 0.3 + 0.015, z - 0.5, 0.15, 0.07, 0.2)
    return min(
      max(this.bare(x, y, z) + 0.14, this.#opening(x, y) - 0.05, 0.3 - z),
      max(tongue, this.bare(x, y, z) + 0.07),
    )
  }

  /** The skin's material. */
  protected surface(): Material {
    const { face } = this
    const skin = rgb(face.skin)
    const rosy = tint(skin, [1.08, 0.6, 0.54])
    const lip = face.lipstick ? rgb(face.lipstick) : tint(skin, [0.86, 0.42, 0.4])
    const shadow = tint(skin, [0.55, 0.5, 0.52])
    const colour = (x: number, y: number, z: number): Rgb => {
      const q = abs(x)
      let c = skin
      c = blend(c, rosy, face.blush * near(q - 0.46, y + 0.25, 24) * ease(0, 0.3, z))
      c = blend(c, rosy, 0.45 * near(x, y + 0.14 * face.noseLong, 60) * ease(0.6, 0.8, z))
      if (q > 0.72) c = blend(c, rosy, 0.5 * ease(0.74, 0.88, q) * ease(-0.4, -0.2, y))
      if (z < 0.2) return c
      if (face.stubble) {
        const chin = ease(-0.2, -0.42, y + 0.3 * (1 - q)) * (1 - near(x, y - face.mouth, 70) * 0.6)
        c = blend(c, shadow, face.stubble * chin)
      }
      if (face.freckles) {
        const [i, j] = [Math.floor(x * 17), Math.floor(y * 17)]
        const dot = abs(sin(i * 12.9 + j * 78.2) * 43758.5) % 1
        const [u, v] = [0.3 + 0.4 * ((dot * 17) % 1), 0.3 + 0.4 * ((dot * 71) % 1)]
        const off = (x * 17 - i - u) ** 2 + (y * 17 - j - v) ** 2
        const where = near(q - 0.3, y + 0.17, 14) * ease(0.12, 0.03, off)
        if (dot > 0.45) c = blend(c, tint(skin, [0.72, 0.46, 0.34]), face.freckles * where)
      }
      const [u, v, , r] = this.#local(x, y, z)
      if (r < face.eye + 0.1 && z > 0.5) {
        const gap = this.#between(u / r, v / r)
        if (gap > -0.04) c = blend(c, rosy, 0.5 * ease(-0.04, 0.02, gap))
        if (face.lash > 0.4 && v > 0)
          c = blend(
            c,
            tint(skin, [0.7, 0.45, 0.45]),
            (face.lash - 0.3) * ease(face.eye + 0.08, face.eye + 0.02, r),
          )
      }
      return this.#lipColour(c, lip, x, y)
    }
    return { colour, rough: 0.46, shine: 0.035, scatters: true }
  }

  #lipColour(c: Rgb, lip: Rgb, x: number, y: number): Rgb {
    const { wide, open, lips } = this.face
    const u = abs(x) / wide
    if (u > 1.1 || abs(y - this.face.mouth) > 0.4) return c
    const v = y - this.mouthLine(x)
    const inside = min(this.#lipHeight(x, true) - v, this.#lipHeight(x, false) - this.#belowMouth(x, y))
    const painted = this.face.lipstick ? 0.9 : 0.3 + 0.4 * lips
    const seam = open ? 0 : ease(0.014, 0.004, abs(v)) * ease(1.08, 0.95, u)
    const red = blend(c, lip, ease(-0.012, 0.01, inside) * ease(1.05, 0.92, u) * painted)
    return blend(red, tint(lip, [0.35, 0.2, 0.2]), seam * 0.75)
  }

  #eyeMaterial(): Material {
    const { face } = this
    const iris = rgb(face.iris)
    const [, , ez] = this.#eye
    const colour = (x: number, y: number, z: number): Rgb => {
      const side = x > 0 ? 1 : -1
      // Both eyes look at the viewer, a little past him.
      const u = (x - side * face.apart) / face.eye + side * 0.05
      const v = (y - 0.02) / face.eye + 0.02
      if (z < ez) return [0.6, 0.5, 0.45]
      const r = sqrt(u * u + v * v)
      const white: Rgb = [0.84, 0.8, 0.76]
      if (r > 0.6) return blend(white, [0.7, 0.5, 0.45], ease(0.7, 1.05, r) * 0.7)
      const ray = 0.85 + 0.3 * abs(sin(atan2(v, u) * 11 + 3 * sin(atan2(v, u) * 4)))
      // Light that enters from above gathers in the lower half.
      const lit = 0.5 + 1.9 * ease(0.25, -0.5, v) * ease(0.2, 0.45, r)
      const ring = blend(tint(iris, ray * lit), tint(iris, 0.12), ease(0.45, 0.56, r))
      return blend(blend([0.004, 0.003, 0.003], ring, ease(0.27, 0.31, r)), white, ease(0.555, 0.6, r))
    }
    return { colour, rough: 0.05, shine: 0.08, isWet: true }
  }
}

/** 1 at a spot and less round it. */
const near = (dx: number, dy: number, k: number) => exp(-(dx * dx + dy * dy) * k)
const lashes: Material = { colour: [0.012, 0.008, 0.007], rough: 0.5, shine: 0.04 }
const teeth: Material = { colour: [0.88, 0.84, 0.77], rough: 0.22, shine: 0.05, glow: 0.22 }
const gums: Material = { colour: [0.2, 0.02, 0.022], rough: 0.3, shine: 0.05 }
const brows = (colour: Rgb): Material => ({
  colour: blend(colour, [0.3, 0.14, 0.08], 0.12),
  rough: 0.7,
  shine: 0.02,
})
