/*
 * Turns one ParticlePicture into Pixi meshes. `show` drops the meshes of the previous picture,
 * gathers sprites and then ribbons into vertex lists, and at the end hands these lists to
 * CustomMeshes. Since children are added in the order of the batches, ribbons lie above the
 * sprites.
 */
import { Container } from 'pixi.js'
import type { ParticlePicture } from '../../hud/types.ts'
import type { CustomMeshes } from './customMeshes.ts'
import type { HudTextures, TextureRegion } from './textures.ts'
import { destroyNode } from './visuals.ts'

interface Batch {
  region: TextureRegion
  add: boolean
  positions: number[]
  uvs: number[]
  colours: number[]
  indices: number[]
}

/** HUD particles and trails, batched by atlas page and blend mode. */
export class HudParticles extends Container {
  readonly #textures: HudTextures
  readonly #customMeshes: CustomMeshes

  constructor(textures: HudTextures, customMeshes: CustomMeshes) {
    super()
    this.#textures = textures
    this.#customMeshes = customMeshes
  }

  show(picture: ParticlePicture): void {
    this.clear()
    const batches: Batch[] = []
    // Only the newest batch is reused, which preserves the drawing order: textures A, B, A give
    // three batches, not two.
    const batch = (region: TextureRegion, add: boolean): Batch => {
      const last = batches.at(-1)
      if (last?.region.texture === region.texture && last.add === add) return last
      const next = { region, add, positions: [], uvs: [], colours: [], indices: [] }
      batches.push(next)
      return next
    }
    for (const { source, x, y, w, h, turn, tint, add } of picture.sprites) {
      const region = this.#textures.of(source)
      if (!region) continue
      const to = batch(region, add)
      const base = to.positions.length / 2
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
      // The part is in fractions of the whole picture, so a trimmed sprite still turns about the
      // untrimmed centre: a part from 0.5 to 1 with `w` 100 covers 0 to 50 to the right of `x`.
      const [left, top, right, bottom] = region.part
      const [u0, v0, u1, v1] = region.at
      const corners = [
        [left, top, u0, v0],
        [right, top, u1, v0],
        [right, bottom, u1, v1],
        [left, bottom, u0, v1],
      ]
      for (const [sx, sy, u, v] of corners) {
        const [dx, dy] = [(sx - 0.5) * w, (sy - 0.5) * h]
        to.positions.push(x + dx * cos - dy * sin, y + dx * sin + dy * cos)
        to.uvs.push(u, v)
        to.colours.push(...premultiplied(tint, tint[3] ?? 1))
      }
      to.indices.push(base, base + 1, base + 2, base, base + 2, base + 3)
    }
    for (const { source, joints, width, tint, add } of picture.ribbons) {
      const region = this.#textures.of(source)
      // A single joint has no direction, and `joints.length - 1` would make the division for `u` 0
      // / 0.
      if (!region || joints.length < 2) continue
      const to = batch(region, add)
      const base = to.positions.length / 2
      const [u0, v0, u1, v1] = region.at
      joints.forEach(([x, y, alpha], i) => {
        const before = joints[Math.max(0, i - 1)]
        const after = joints[Math.min(joints.length - 1, i + 1)]
        const [dx, dy] = [after[0] - before[0], after[1] - before[1]]
        // Where the neighbours coincide, 1 replaces the zero length, so the ribbon narrows to a
        // point there instead of getting NaN positions.
        const length = Math.hypot(dx, dy) || 1
        const [nx, ny] = [(-dy / length) * (width / 2), (dx / length) * (width / 2)]
        // The picture runs backwards along the joints: with `u0` 0 and `u1` 1, three joints get 1,
        // 0.5 and 0.
        const u = u1 + ((u0 - u1) * i) / (joints.length - 1)
        to.positions.push(x - nx, y - ny, x + nx, y + ny)
        to.uvs.push(u, v0, u, v1)
        const c = premultiplied(tint, (tint[3] ?? 1) * alpha)
        to.colours.push(...c, ...c)
        const k = base + i * 2
        if (i > 0) to.indices.push(k - 2, k - 1, k, k, k - 1, k + 1)
      })
    }
    for (const { region, add, ...meshData } of batches) {
      const mesh = this.#customMeshes.mesh(meshData, { texture: region.texture })
      if (add) mesh.blendMode = 'add'
      this.addChild(mesh)
    }
  }

  clear(): void {
    for (const mesh of this.removeChildren()) destroyNode(mesh)
  }
}

/**
 * Only alpha is clamped to 0 to 1, before it scales the colour: 1, 0.5, 0 at alpha 0.5 becomes
 * 0.5, 0.25, 0, 0.5.
 */
function premultiplied([r, g, b]: readonly number[], alpha: number) {
  const a = Math.min(1, Math.max(0, alpha))
  return [r * a, g * a, b * a, a]
}
