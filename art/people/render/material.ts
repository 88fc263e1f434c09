import type { Field, Vec3 } from './sdf.ts'

/** Red, green, blue of linear light. */
export type Rgb = readonly [r: number, g: number, b: number]
/** Colour at a place of the surface. */
export type Paint = (x: number, y: number, z: number) => Rgb

/** What a surface is made of. */
export interface Material {
  colour: Rgb | Paint
  /** 0.03 a mirror, 1 dull. */
  rough: number
  /** Specular reflectance, seen from the front. */
  shine: number
  /** Subsurface scattering, for skin. */
  scatters?: boolean
  isMetal?: boolean
  /** Soft light along the edges, as on cloth and fur. */
  fuzz?: number
  /** Direction of the strands, for the highlights of hair. */
  flow?: (x: number, y: number, z: number) => Vec3
  /** Bump map: it changes the shading, not the outline. */
  relief?: Field
  /** Always shows highlights, even in shadow. */
  isWet?: boolean
  /** Emission, as a share of the colour. */
  glow?: number
}

/** One piece of a person. */
export interface Part {
  field: Field
  material: Material
  /** Bounding sphere. */
  around: readonly [x: number, y: number, z: number, radius: number]
  /** Mirrored in x; the bounding sphere is that of the right half. */
  isMirrored?: boolean
}

export const rgb = (hex: string): Rgb => {
  const [r, g, b] = [1, 3, 5].map(i => (Number.parseInt(hex.slice(i, i + 2), 16) / 255) ** 2.2)
  return [r, g, b]
}
export const blend = (a: Rgb, b: Rgb, t: number): Rgb =>
  t <= 0 ? a : t >= 1 ? b : [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t]
export const tint = (a: Rgb, by: Rgb | number): Rgb =>
  typeof by === 'number' ? [a[0] * by, a[1] * by, a[2] * by] : [a[0] * by[0], a[1] * by[1], a[2] * by[2]]
