/*
 * Builds the meshes for one ParticlePicture from the textures that Skins finds and the meshes that
 * Inks makes. A call to `show` replaces what the previous call drew. Sprites become turned quads
 * and ribbons become strips, both appended to heaps that share a texture and blend mode, and each
 * heap ends up as one child mesh.
 */
import { Container } from 'pixi.js'
import type { ParticlePicture } from '../../hud/types.ts'
import type { Inks } from './ink.ts'
import { destroyNode } from './looks.ts'
import type { Skin, Skins } from './skins.ts'

/**
 * The lists must grow in step: a vertex takes two positions, two uvs and four colour numbers,
 * while indices count vertices within this heap alone.
 */
interface Heap {
  skin: Skin
  add: boolean
  positions: number[]
  uvs: number[]
  colours: number[]
  indices: number[]
}

/** Particles and trails of the interface: one mesh for each page of sprites and way of mixing. */
export class Sparks extends Container {
  readonly #skins: Skins
  readonly #inks: Inks

  constructor(skins: Skins, inks: Inks) {
    super()
    this.#skins = skins
    this.#inks = inks
  }

  show(picture: ParticlePicture): void {
    this.clear()
    const heaps: Heap[] = []
    const heap = (skin: Skin, add: boolean): Heap => {
      const last = heaps.at(-1)
      if (last?.skin.texture === skin.texture && last.add === add) return last
      const next = { skin, add, positions: [], uvs: [], colours: [], indices: [] }
      heaps.push(next)
      return next
    }
    for (const { source, x, y, w, h, turn, tint, add } of picture.sprites) {
      const skin = this.#skins.of(source)
      // A source without a skin is left out of this picture; it can appear only when `show` runs
      // again.
      if (!skin) continue
      const to = heap(skin, add)
      // Vertices already in the heap come first, so indices are offset by them: after two quads,
      // `base` is 16 / 2 = 8.
      const base = to.positions.length / 2
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
      const [left, top, right, bottom] = skin.part
      const [u0, v0, u1, v1] = skin.at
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
        to.colours.push(...toned(tint, tint[3] ?? 1))
      }
      to.indices.push(base, base + 1, base + 2, base, base + 2, base + 3)
    }
    for (const { source, joints, width, tint, add } of picture.ribbons) {
      const skin = this.#skins.of(source)
      if (!skin || joints.length < 2) continue
      const to = heap(skin, add)
      const base = to.positions.length / 2
      const [u0, v0, u1, v1] = skin.at
      joints.forEach(([x, y, alpha], i) => {
        const before = joints[Math.max(0, i - 1)]
        const after = joints[Math.min(joints.length - 1, i + 1)]
        const [dx, dy] = [after[0] - before[0], after[1] - before[1]]
        const length = Math.hypot(dx, dy) || 1
        // The normal is the direction turned by a quarter and cut to half the width: for a ribbon
        // of width 4 running right it is 0, 2, which puts the two vertices at y - 2 and y + 2.
        const [nx, ny] = [(-dy / length) * (width / 2), (dx / length) * (width / 2)]
        const u = u1 + ((u0 - u1) * i) / (joints.length - 1)
        to.positions.push(x - nx, y - ny, x + nx, y + ny)
        to.uvs.push(u, v0, u, v1)
        const c = toned(tint, (tint[3] ?? 1) * alpha)
        to.colours.push(...c, ...c)
        const k = base + i * 2
        // Joins this joint's pair of vertices to the previous pair, so the first joint adds no
        // triangles. With `base` 0, the second joint gives 0, 1, 2 and 2, 1, 3.
        if (i > 0) to.indices.push(k - 2, k - 1, k, k, k - 1, k + 1)
      })
    }
    for (const { skin, add, ...ink } of heaps) {
      const mesh = this.#inks.mesh(ink, { texture: skin.texture })
      if (add) mesh.blendMode = 'add'
      this.addChild(mesh)
    }
  }

  clear(): void {
    for (const mesh of this.removeChildren()) destroyNode(mesh)
  }
}

/**
 * Multiplies the colour by the clamped alpha, so a joint whose alpha is 0 gives four zeros and the
 * ribbon fades out towards it.
 */
function toned([r, g, b]: readonly number[], alpha: number) {
  const a = Math.min(1, Math.max(0, alpha))
  return [r * a, g * a, b * a, a]
}
