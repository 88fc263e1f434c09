import { type Material, type Part, rgb } from '../render/material.ts'
import { disc, ellipsoid, limb, smoothMin, type Vec3 } from '../render/sdf.ts'
import { brass, gloss } from './body.ts'
import { Head } from './head.ts'

const { abs, max, min, sqrt } = Math

/** A smooth grey head for players without a photo. */
export class Bust extends Head {
  override parts(): Part[] {
    const stone: Material = { colour: rgb('#85807b'), rough: 0.55, shine: 0.04, fuzz: 0.15 }
    const neck = limb([0, -0.6, -0.14], [0, -1.5, -0.2], this.face.neck, this.face.neck * 1.1)
    return [
      {
        field: (x, y, z) =>
          smoothMin(
            ellipsoid(x, y - 0.13, z + 0.06, 0.765, 0.87, 0.85),
            ellipsoid(x, y + 0.36, z - 0.1, 0.58, 0.56, 0.58),
            0.4,
          ),
        material: stone,
        around: [0, -0.1, 0, 1.15],
      },
      { field: neck, material: stone, around: [0, -1, -0.15, 0.9] },
    ]
  }
}

/** The computer: a friendly machine that smiles on a screen. */
export class RobotHead extends Head {
  override parts(): Part[] {
    const shell = (x: number, y: number, z: number, grow: number) => {
      // A rounded box: the power 3.4 lies between an ellipsoid (2) and a sharp box. Scaling by the
      // smallest half axis keeps the result from exceeding the true distance: 0.9 outside the side
      // wall it gives (2 - 1) * 0.76 = 0.76.
      const [u, v, w] = [abs(x) / (0.9 + grow), abs(y - 0.08) / (0.76 + grow), abs(z + 0.04) / (0.78 + grow)]
      return ((u ** 3.4 + v ** 3.4 + w ** 3.4) ** (1 / 3.4) - 1) * (0.76 + grow)
    }
    const window = (x: number, y: number) => {
      const [u, v] = [max(0, abs(x) - 0.42), max(0, abs(y - 0.06) - 0.2)]
      return sqrt(u * u + v * v) - 0.24
    }
    const light = rgb('#5ce6ee')
    const face = (x: number, y: number) => {
      const q = abs(x)
      const eye = sqrt(max(0, abs(y - 0.14) - 0.07) ** 2 + (q - 0.27) ** 2) - 0.085
      // The second term keeps only the part of the ring below y = -0.06, which leaves a smiling
      // arc.
      const smile = max(abs(sqrt(x * x + (y - 0.04) ** 2) - 0.22) - 0.028, y + 0.06)
      return min(eye, smile)
    }
    const glass: Material = {
      colour: (x, y) => (face(x, y) < 0 ? light : [0.006, 0.012, 0.016]),
      rough: 0.09,
      shine: 0.05,
      glow: 1.1,
    }
    const ivory = gloss('#efe6d2', 0.22)
    const cap: Vec3 = [0, 1.22, -0.04]
    return [
      {
        // Without 0.3 - z the window would be cut through the back of the shell too.
        field: (x, y, z) => max(shell(x, y, z, 0), -max(window(x, y), 0.3 - z)),
        material: ivory,
        around: [0, 0.08, 0, 1.3],
      },
      {
        // Starts at 0.2, behind the cut's end at 0.3, so no gap opens behind the window.
        field: (x, y, z) => max(shell(x, y, z, -0.035), 0.2 - z),
        material: glass,
        around: [0, 0.08, 0.3, 1.1],
      },
      {
        field: (x, y, z) => max(abs(window(x, y)) - 0.022, shell(x, y, z, 0.012), 0.3 - z) * 0.8,
        material: brass,
        around: [0, 0.08, 0.5, 0.95],
      },
      {
        field: (x, y, z) => disc([0, 0, 0], 0.24, 0.09, 0.04)(z + 0.04, y - 0.08, abs(x) - 0.92),
        material: brass,
        around: [0.92, 0.08, -0.04, 0.3],
        isMirrored: true,
      },
      {
        field: limb([0, 0.78, -0.04], [0, 1.1, -0.04], 0.03),
        material: brass,
        around: [0, 0.94, -0.04, 0.24],
      },
      {
        field: (x, y, z) => sqrt(x * x + (y - cap[1]) ** 2 + (z - cap[2]) ** 2) - 0.17,
        material: {
          colour: (x, y, z) =>
            z > 0 && sqrt(x * x + (y - cap[1]) ** 2) < 0.095 ? [0.85, 0.8, 0.7] : [0.012, 0.012, 0.014],
          rough: 0.08,
          shine: 0.05,
        },
        around: [...cap, 0.2],
      },
      {
        // Adding 50 keeps the remainder positive for the negative heights here; ribs repeat every
        // 1/9 and swell the radius from 0.27 to 0.3.
        field: (x, y, z) => sqrt(x * x + (z + 0.1) ** 2) - 0.27 - 0.03 * abs(((y * 9 + 50) % 1) - 0.5) * 2,
        material: gloss('#2a2523', 0.35),
        around: [0, -1, -0.1, 0.8],
      },
    ]
  }
}
