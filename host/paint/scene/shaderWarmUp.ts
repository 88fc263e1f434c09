import { type Camera, type Object3D, type Scene, type WebGLRenderer, WebGLRenderTarget } from 'three'

/** Only what is being learned is on this layer. */
const LAYER = 30

/**
 * Graphics cards learn a material when they draw it first, which takes some of them long. Here they do it one by one,
 * in a picture that nobody sees, while the menus stand already.
 */
export class ShaderWarmUp {
  readonly #renderer: WebGLRenderer
  /** Of the same kind as those that views are drawn into. */
  readonly #target = new WebGLRenderTarget(4, 4, { samples: 4 })
  readonly #queue: Object3D[] = []

  /** All that shows in the scene as it is set now. */
  constructor(renderer: WebGLRenderer, scene: Scene) {
    this.#renderer = renderer
    scene.traverseVisible(object => {
      if ('material' in object) this.#queue.push(object)
    })
  }

  /** Draws the next one; false when there is none left. */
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
