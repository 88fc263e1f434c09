import type { Material, Part } from '../render/material.ts'
import { disc, type Field, roundBox, type Vec3 } from '../render/sdf.ts'
import { type Body, brass, cloth, gloss } from './body.ts'

const { abs, max, min, sqrt } = Math

/** A V-shaped gap at the front, `half` wide at the collar and closed at the height `low`. */
export const vee =
  (half: number, low: number, top = -1.4): Field =>
  (x, y, z) => {
    const t = max(0, (y - low) / (top - low))
    return min((half * min(1.4, t) ** 0.85 - abs(x)) * 0.85, z + 0.05)
  }

/** A round neckline of some radius, deeper at the front. */
export const scoop =
  (radius: number, deep = 0.1): Field =>
  (x, y, z) =>
    min(radius - sqrt(x * x + (z + 0.17 - deep) ** 2), (y + 1.68) * 0.7)

/** A collar that stands round the neck, open by `gap` to each side at the front. */
export const stand = (body: Body, material: Material, gap = 0, thick = 0.06): Part =>
  body.strip(thick, material, (x, y, z) =>
    max(
      y + 1.14 + 0.3 * (z + 0.17),
      sqrt(x * x + (z + 0.17) ** 2) - 0.1 - body.build.neck,
      z > 0 ? gap * (1 + 5 * max(0, y + 1.4)) - abs(x) : -1,
    ),
  )

/** A shirt's collar: a band up the neck and two leaves that fall over it. */
export function collar(body: Body, material: Material, long = 0.24): Part[] {
  const top = (y: number, z: number) => y + 1.2 + 0.24 * (z + 0.17)
  return [
    stand(body, material, 0.02, 0.045),
    body.strip(
      0.072,
      material,
      (x, y, z) => {
        const q = abs(x)
        // Cut from the middle of the neck down to the point, and from there up to the shoulder.
        const inner = 0.03 + 0.55 * max(0, -1.3 - y) - q
        const outer = -1.38 - long + 0.62 * max(0, q - 0.15) + 0.3 * max(0, 0.15 - q) - y
        const round = sqrt(x * x + (z + 0.17) ** 2) - 0.4 - 0.26 * min(1, max(0, z * 3))
        return max(top(y, z) + 0.035, round, z > 0 ? max(inner, outer) * 0.8 : -1)
      },
      0.015,
    ),
  ]
}

export function bow(material: Material, at: Vec3, size = 1): Part[] {
  const [cx, cy, cz] = at
  const wing: Field = (x, y, z) => {
    const q = (abs(x - cx) / size - 0.04) / 0.25
    const open = 0.03 + 0.085 * min(1.1, max(0, q)) ** 0.8
    const v = abs(y - cy) / size
    const w = abs(z - cz + 0.05 * q * q) / size
    const pleat = 0.012 * Math.cos(v * 50) * (1 - q)
    const d = max(v - open, w - 0.045 - 0.02 * q + pleat, (q - 1) * 0.25, -q * 0.25)
    return d * size * 0.8 - 0.014
  }
  return [
    { field: wing, material, around: [cx, cy, cz, 0.4 * size] },
    {
      field: roundBox([cx, cy, cz + 0.03], [0.05 * size, 0.062 * size, 0.06 * size], 0.03),
      material,
      around: [...at, 0.2],
    },
  ]
}

/** A tie that hangs from the collar. */
export function tie(body: Body, material: Material, y = -1.4): Part[] {
  const [, , z] = body.front(0, y - 0.05, 0.09)
  return [
    { field: roundBox([0, y, z - 0.02], [0.075, 0.075, 0.06], 0.04), material, around: [0, y, z, 0.2] },
    body.strip(
      0.05,
      material,
      (x, py, pz) => max(abs(x) - 0.06 - 0.06 * max(0, min(1, y - py)), py - y, -pz) * 0.9,
    ),
  ]
}

/** Buttons down the front. */
export function buttons(
  body: Body,
  material: Material,
  x: number,
  from: number,
  step: number,
  count: number,
  out = 0.05,
): Part[] {
  return Array.from({ length: count }, (_, i) => {
    const [px, py, pz] = body.front(x, from - i * step, out)
    return { field: disc([px, py, pz], 0.042, 0.022, 0.016), material, around: [px, py, pz, 0.08] }
  })
}

/** A jacket over whatever the body wears, with lapels. */
export function jacket(
  body: Body,
  material: Material,
  lapel: Material,
  { half = 0.36, low = -2.5, wide = 0.2, thick = 0.06 } = {},
): Part[] {
  const gap = vee(half, low)
  const edge = (x: number, y: number, z: number) => -gap(x, y, z)
  const width = (y: number) => wide * min(1, max(0, (y - low - 0.05) / 0.7)) * (y > -1.86 ? 1 : 0.86)
  return [
    body.garment(thick, material, gap),
    body.strip(thick + 0.028, lapel, (x, y, z) => {
      const front = max(edge(x, y, z) - width(y), 0.004 - edge(x, y, z), -z, y + 1.4)
      // The collar lies round the back of the neck and runs into the lapels.
      const round = sqrt(x * x + (z + 0.17) ** 2) - 0.5
      const back = max(round, y + 1.22 + 0.34 * (z + 0.17), z - 0.14, 0.004 - edge(x, y, z))
      return min(front, back) * 0.8
    }),
  ]
}

export function waistcoat(body: Body, material: Material, trim: Material = brass): Part[] {
  const gap = vee(0.34, -2.32, -1.46)
  const sleeves: Field = (x, y, z) => {
    const hole = abs(x) - 0.7 * body.build.wide - 0.07 * Math.sin((y + 1.4) * 2.2)
    return max(gap(x, y, z), hole, min(0.43 - sqrt(x * x + (z + 0.17) ** 2), y + 1.62))
  }
  return [
    body.garment(0.045, material, sleeves),
    body.strip(0.056, trim, (x, y, z) => max(abs(gap(x, y, z) + 0.02) - 0.009, -z - 0.02)),
    ...buttons(body, trim, 0, -2.4, 0.2, 2, 0.055),
  ]
}

export const shirt = (body: Body, colour = '#efe6d4') => [
  body.garment(0.02, cloth(colour), (_x, y) => y + 1.36),
  ...collar(body, cloth(colour, { deep: 0.2 })),
]

/** Small round things in a row round the neck. */
export function pearls(
  body: Body,
  y: number,
  dip: number,
  size: number,
  material = gloss('#f4ead8', 0.12),
): Part[] {
  const spots = Array.from({ length: 19 }, (_, i) => {
    const a = ((i - 9) / 9) * 1.5
    return body.front(0.36 * Math.sin(a), y - dip * Math.cos(a) ** 2, size * 0.7)
  })
  const beads: Field = (x, py, z) => {
    let d = 1e3
    for (const [a, b, c] of spots) d = min(d, (x - a) ** 2 + (py - b) ** 2 + (z - c) ** 2)
    return sqrt(d) - size
  }
  return [{ field: beads, material, around: [0, y - dip / 2, 0.1, 0.7] }]
}

/** A ring of thick cloth round the neck: a hood that lies on the back, a roll, a scarf. */
export function roll(
  material: Material,
  radius: number,
  thick: number,
  y: number,
  { lean = 0.4, back = 0.06 } = {},
): Part {
  return {
    field: (x, py, z) => {
      const w = z + 0.17
      const r = sqrt(x * x * 0.88 + w * w)
      const v = py - y + lean * w
      return (sqrt((r - radius) ** 2 + v * v) - thick - back * max(0, min(1, -w * 2))) * 0.9
    },
    material,
    around: [0, y, -0.15, radius + thick + back + 0.2],
  }
}
