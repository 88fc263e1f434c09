/*
 * Turns a point where a ray meets the figure into a colour. The exact figure supplies the detailed
 * normal and the creases, while the coarse grid supplies the costlier shadows and sky visibility.
 * Diffuse light and highlights are summed apart, because the material weights them differently at
 * the end. The result is linear light, which still has to go through the tone curve before it can
 * be displayed.
 */
import type { DistanceGrid } from './distanceGrid.ts'
import type { Figure, Near } from './figure.ts'
import type { Rgb } from './material.ts'
import { clamp, mix, type Vec3 } from './sdf.ts'

interface Lamp {
  way: Vec3
  colour: Rgb
  /** Half width as a tangent: wide lamps make soft shadows and broad lights. */
  size: number
}

const unit = (x: number, y: number, z: number): Vec3 => {
  // A zero vector stays zero instead of becoming NaN.
  const l = Math.sqrt(x * x + y * y + z * z) || 1
  return [x / l, y / l, z / l]
}
const dot = (a: Vec3, b: Vec3) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]

/** The lamps over the table, the bar at one side and the night windows at the other. */
const KEY: Lamp = { way: unit(-0.46, 0.72, 0.74), colour: [3.1, 2.62, 2.12], size: 0.32 }
const BAR: Lamp = { way: unit(-0.95, 0.22, -0.42), colour: [2.6, 1.5, 0.62], size: 0.3 }
const WINDOWS: Lamp = { way: unit(0.94, 0.36, -0.4), colour: [0.62, 1.9, 2.15], size: 0.3 }
const LAMPS = [KEY, BAR, WINDOWS]
/** Small lamps that only add highlights. */
const GLINTS: Lamp[] = [
  { way: unit(-0.4, 0.42, 0.85), colour: [14, 13, 12], size: 0.3 },
  { way: unit(0.5, -0.5, 0.75), colour: [1, 1.2, 1.3], size: 0.16 },
]

/** Ambient light: warm lamps above, cloth below. */
const sky = (x: number, y: number, z: number): Rgb => {
  const up = 0.5 + 0.5 * y
  const front = Math.max(0, 0.45 * x + 0.1 * y + 0.85 * z)
  return [
    mix(0.13, 0.4, up) + 0.3 * front,
    mix(0.11, 0.36, up) + 0.23 * front,
    mix(0.1, 0.38, up) + 0.2 * front,
  ]
}

/** Cones for ambient light: one along the normal and five around it, each with its weight. */
const CONES = [[0, 0, 1, 0.28]]
// The steps are a fifth of a turn, and 0.28 + 5 * 0.144 = 1, so a fully open point receives the
// unscaled sky.
for (let i = 0; i < 5; i++)
  CONES.push([Math.cos(i * 1.2566 + 0.3) * 0.84, Math.sin(i * 1.2566 + 0.3) * 0.84, 0.54, 0.144])

/** The surface normal. */
function slope(figure: Figure, x: number, y: number, z: number, h: number, relief: boolean): Vec3 {
  // Four corners of a tetrahedron give all three slopes, where central differences would need six
  // samples.
  const a = figure.distance(x + h, y - h, z - h, relief)
  const b = figure.distance(x - h, y - h, z + h, relief)
  const c = figure.distance(x - h, y + h, z - h, relief)
  const d = figure.distance(x + h, y + h, z + h, relief)
  return unit(a - b - c + d, c + d - a - b, b + d - a - c)
}

/** Ambient occlusion: 0 in a crease. */
const gap = (figure: Figure, x: number, y: number, z: number, n: Vec3, d: number) =>
  clamp(figure.distance(x + n[0] * d, y + n[1] * d, z + n[2] * d) / d)

/** Shades a surface point, in linear light. */
export function shine(
  figure: Figure,
  room: DistanceGrid,
  near: Near,
  p: Vec3,
  ray: Vec3,
  pixel: number,
): Rgb {
  const { material } = near.part
  const e = Math.max(0.0012, pixel * 0.5)
  const [x, y, z] = p
  const n = slope(figure, x, y, z, e, true)
  // Subsurface scattering softens the normal: most for red, least for blue.
  const wide = material.scatters ? room.slope(x, y, z) : n
  const base =
    typeof material.colour === 'function' ? material.colour(near.x, near.y, near.z) : material.colour
  // Over flat ground the distance at height d is d, which gives 1; a neighbouring surface 0.01
  // away at height 0.02 gives 0.5.
  const crease = 0.55 * gap(figure, x, y, z, n, 0.02) + 0.45 * gap(figure, x, y, z, n, 0.055)

  // Ambient light.
  const side = Math.abs(n[1]) < 0.9 ? unit(n[2], 0, -n[0]) : unit(0, -n[2], n[1])
  // Completes the frame as the cross product of normal and side. The side is built from another
  // axis when the normal is nearly vertical, where the first choice would shrink to nothing.
  const top: Vec3 = [
    n[1] * side[2] - n[2] * side[1],
    n[2] * side[0] - n[0] * side[2],
    n[0] * side[1] - n[1] * side[0],
  ]
  const soft = [0, 0, 0]
  for (const [u, v, up, share] of CONES) {
    const dx = n[0] * up + side[0] * u + top[0] * v
    const dy = n[1] * up + side[1] * u + top[1] * v
    const dz = n[2] * up + side[2] * u + top[2] * v
    // Starts slightly off the surface, so that the surface itself does not close the cone.
    const open = room.open(x + n[0] * 0.02, y + n[1] * 0.02, z + n[2] * 0.02, dx, dy, dz) * share
    const light = sky(dx, dy, dz)
    for (let i = 0; i < 3; i++) soft[i] += light[i] * open
  }

  const facing = clamp(-dot(n, ray))
  const bounced = 2 * dot(ray, n)
  const mirror: Vec3 = [ray[0] - bounced * n[0], ray[1] - bounced * n[1], ray[2] - bounced * n[2]]
  const edge = (1 - facing) ** 4
  // The flow is given in the part's local space, but lamps and ray are in world space.
  const strand = material.flow && toWorld(material.flow(near.x, near.y, near.z), near.turn)
  const sum = [0, 0, 0]
  const gleam = [0, 0, 0]
  for (const lamp of LAMPS) {
    const { way, colour, size } = lamp
    const c = dot(n, way)
    const cw = dot(wide, way)
    // Skipping loses nothing: the largest wrap is 0.24, and both highlight factors are already 0
    // below -0.3.
    if (c < -0.3 && cw < -0.3) continue
    const seen = room.lit(x + n[0] * 0.03, y + n[1] * 0.03, z + n[2] * 0.03, way, size)
    // The side lamps drop to 0.3 on surfaces facing the viewer and reach full strength at the
    // outline.
    const rim = lamp === KEY ? 1 : 0.3 + 0.7 * edge
    for (let i = 0; i < 3; i++) {
      const bleed = material.scatters ? [0.7, 0.45, 0.35][i] : 0
      const wrap = material.scatters ? [0.24, 0.13, 0.1][i] : material.fuzz ? 0.12 : 0.04
      // Wrap carries light past the terminator: with both cosines 0, scattered red still gets 0.24
      // / 1.24 = 0.19, blue 0.09.
      const fall = clamp((mix(c, cw, bleed) + wrap) / (1 + wrap))
      // Tints half shadows on skin: 0.5 becomes 0.57 in red and 0.49 in blue.
      const shade = material.scatters ? seen ** [0.8, 0.97, 1.02][i] : seen
      sum[i] += colour[i] * fall * shade * rim
    }
    if (seen > 0) {
      // Hair tints its highlights.
      const light = strand ? along(strand, way, ray, material.rough) : spot(mirror, way, size, material.rough)
      const power = light * seen * (strand ? clamp(c * 1.5 + 0.4) : clamp(c * 4))
      for (let i = 0; i < 3; i++) gleam[i] += colour[i] * power * (strand ? 0.14 + 2.4 * base[i] : 1)
    }
  }
  // These lamps cast no shadows; the openness along the mirror direction dims them instead, except
  // on wet surfaces, which keep their highlights.
  if (!strand && material.rough < 0.5) {
    const open = material.isWet ? 1 : room.open(x + n[0] * 0.02, y + n[1] * 0.02, z + n[2] * 0.02, ...mirror)
    const light = sky(...mirror)
    for (const { way, colour, size } of GLINTS) {
      const power = spot(mirror, way, size, material.rough) * open
      for (let i = 0; i < 3; i++) gleam[i] += colour[i] * power
    }
    for (let i = 0; i < 3; i++) gleam[i] += light[i] * open * (material.isWet ? 0.25 : 1 - material.rough)
  }

  // Reflectance rises towards the outline: shine 0.04 with roughness 0.2 goes from 0.04 to about
  // 0.58.
  const mirrored = material.shine + (strand ? 0 : (1 - material.shine) * edge * (1 - material.rough) * 0.7)
  const fuzz = (material.fuzz ?? 0) * (1 - facing) ** 3
  const own = material.glow ?? 0
  const out = [0, 0, 0]
  for (let i = 0; i < 3; i++) {
    const dark = material.scatters ? crease ** [0.7, 0.95, 1][i] : crease
    // Creases darken lamp light to no less than 0.6, but can remove ambient light entirely.
    const all = (sum[i] * mix(0.6, 1, dark) + soft[i] * dark) * 0.62
    out[i] =
      (material.isMetal
        ? base[i] * (gleam[i] * 1.1 + all * 0.3)
        : base[i] * (all + own) + gleam[i] * mirrored) +
      fuzz * (base[i] * 0.6 + 0.08) * all
  }
  return [out[0], out[1], out[2]]
}

/** Specular highlight of a round lamp, by the surface's roughness. */
function spot(mirror: Vec3, way: Vec3, size: number, rough: number): number {
  const spread = rough * rough * 0.5
  const width = size * size * 0.5
  const away = 1 - dot(mirror, way)
  // Near mirrors show the lamp as a disc, fading from 1 to 0 between 0.875 and 1.125 of its width.
  if (rough < 0.12) return away < width * 2.2 ? clamp((width - away) / (width * 0.25) + 0.5) : 0
  // The last factor dims the highlight as roughness spreads it.
  return (Math.exp(-away / (width + spread)) * width) / (width + spread)
}

/** Anisotropic highlights of hair: a bright band, and a second one in the hair's colour. */
function along(strand: Vec3, way: Vec3, ray: Vec3, rough: number): number {
  // The ray runs towards the surface, so subtracting it adds the direction to the viewer.
  const half = unit(way[0] - ray[0], way[1] - ray[1], way[2] - ray[2])
  const t = dot(strand, half)
  const power = 16 / (rough * rough)
  const near = Math.max(0, 1 - (t + 0.06) ** 2) ** power
  return 0.75 * near + 0.35 * Math.max(0, 1 - (t - 0.12) ** 2) ** (power * 0.35)
}

/**
 * Multiplies by the rows, undoing the turn by columns with which Figure enters a limb.
 */
const toWorld = ([x, y, z]: Vec3, m: number[]): Vec3 => [
  m[0] * x + m[1] * y + m[2] * z,
  m[3] * x + m[4] * y + m[5] * z,
  m[6] * x + m[7] * y + m[8] * z,
]

/** Filmic tone mapping from linear light to display colour. */
export function shown(light: number): number {
  const c = light * 0.78
  // The curve tends to slightly more than 1, hence the clamp; light 1 comes out near 0.87.
  return clamp((c * (2.51 * c + 0.03)) / (c * (2.43 * c + 0.59) + 0.14)) ** (1 / 2.2)
}
