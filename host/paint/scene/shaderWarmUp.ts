import { type Camera, type Object3D, type Scene, type WebGLRenderer, WebGLRenderTarget } from 'three'

/** Holds only the mesh that is being warmed up. */
const LAYER = 30

/**
 * Shader warm-up. Drivers finish compiling a shader at its first draw, which can be slow, so each mesh is drawn
 * once off screen, one at a time, while the menus are already up.
 */
export class ShaderWarmUp {
  readonly #renderer: WebGLRenderer
  /** Same format as the views' render targets. */
  readonly #target = new WebGLRenderTarget(4, 4, { samples: 4 })
  readonly #queue: Object3D[] = []

  /** Queues all meshes that are visible now. */
  constructor(renderer: WebGLRenderer, scene: Scene) {
    this.#renderer = renderer
    scene.traverseVisible(object => {
      if ('material' in object) this.#queue.push(object)
    })
  }

  /** Draws the next mesh; false when there is none left. */
  next(scene: Scene, camera: Camera): boolean {
    const object = this.#queue.pop()
    if (!object) {
      this.#target.dispose()
      return false
    }
    object.layers.enable(LAYER)
    camera.layers.set(LAYER)
    this.#renderer.setRenderTarget(this.#target)
    this.#renderer.render(scene, camera)
    this.#renderer.setRenderTarget(null)
    camera.layers.set(0)
    object.layers.disable(LAYER)
    return true
  }
}
