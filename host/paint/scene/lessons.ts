import { type Camera, type Object3D, type Scene, type WebGLRenderer, WebGLRenderTarget } from 'three'

/** Only what is being learned is on this layer. */
const LAYER = 30

/**
 * Graphics cards learn a material when they draw it first, which takes some of them long. Here they do it one by one,
 * in a picture that nobody sees, while the menus stand already.
 */
export class Lessons {
  readonly #renderer: WebGLRenderer
  /** Of the same kind as those that views are drawn into. */
  readonly #target = new WebGLRenderTarget(4, 4, { samples: 4 })
  readonly #left: Object3D[] = []

  /** All that shows in the scene as it is set now. */
  constructor(renderer: WebGLRenderer, scene: Scene) {
    this.#renderer = renderer
    scene.traverseVisible(one => {
      if ('material' in one) this.#left.push(one)
    })
  }

  /** Draws the next one; false when there is none left. */
  next(scene: Scene, camera: Camera): boolean {
    const one = this.#left.pop()
    if (!one) {
      this.#target.dispose()
      return false
    }
    one.layers.enable(LAYER)
    camera.layers.set(LAYER)
    this.#renderer.setRenderTarget(this.#target)
    this.#renderer.render(scene, camera)
    this.#renderer.setRenderTarget(null)
    camera.layers.set(0)
    one.layers.disable(LAYER)
    return true
  }
}
