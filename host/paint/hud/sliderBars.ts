import { Container, Matrix, Mesh, MeshGeometry, Sprite, Texture } from 'pixi.js'
import type { SliderBar } from '../../hud/types.ts'

/** Width of a bar's dark edges, as a share of the box's, and their alpha. */
const EDGE = 0.006
const EDGE_ALPHA = 0.4

/** A box's texture in upright bars. Its container spans the box from 0 to 1. */
export class SliderBars {
  readonly container = new Container()

  /** `flipped` is for a texture whose origin is at the bottom. */
  show(bars: readonly SliderBar[], texture: Texture, flipped: boolean): void {
    this.clear()
    const [top, bottom] = flipped ? [1, 0] : [0, 1]
    for (const { from, width, shift, alpha, shade } of bars) {
      // Only what lies within the box is drawn.
      const left = Math.max(0, from + shift)
      const right = Math.min(1, from + width + shift)
      if (left >= right) continue
      const [u, u2] = [left - shift, right - shift]
      const geometry = new MeshGeometry({
        positions: new Float32Array([left, 0, right, 0, right, 1, left, 1]),
        uvs: new Float32Array([u, top, u2, top, u2, bottom, u, bottom]),
        indices: new Uint32Array([0, 1, 2, 0, 2, 3]),
      })
      this.container.addChild(new Mesh({ geometry, texture, alpha }))
      if (shade > 0) for (const x of [left, right - EDGE]) this.#addEdge(x, shade * alpha)
    }
  }
  #addEdge(x: number, strength: number): void {
    const edge = new Sprite({ texture: Texture.WHITE, tint: 0, alpha: strength * EDGE_ALPHA })
    edge.setFromMatrix(new Matrix(EDGE, 0, 0, 1, x, 0))
    this.container.addChild(edge)
  }

  clear(): void {
    for (const child of this.container.removeChildren()) {
      const geometry = child instanceof Mesh ? child.geometry : null
      child.destroy()
      geometry?.destroy()
    }
  }
}
