import {
  BlurFilter,
  Container,
  Matrix,
  Mesh,
  MeshGeometry,
  RenderTexture,
  type Texture,
  type WebGLRenderer,
} from 'pixi.js'
import type { Drawable, ItemPicture } from '../../hud/types'
import type { ItemNode } from './items'
import type { Skin, Skins } from './skins'

/** Blurred pictures need no more than this share of the screen's pixels. */
const BLURRED = 0.25
const BLUR_FROM = 6

const quad = () =>
  new MeshGeometry({
    positions: new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]),
    uvs: new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]),
    indices: new Uint32Array([0, 1, 2, 0, 2, 3]),
  })
const UPRIGHT = new Float32Array([0, 0, 1, 0, 1, 1, 0, 1])
const FROM_BELOW = new Float32Array([0, 1, 1, 1, 1, 0, 0, 0])

/** An item that is drawn through a texture of its own, which others may show too. */
class Box {
  readonly node: ItemNode
  picture: ItemPicture
  dirty = true
  readonly #inside = new Container()
  readonly #ground = new Mesh({ geometry: quad() })
  readonly #shown = new Mesh({ geometry: quad() })
  #target: RenderTexture | null = null
  #blur: BlurFilter | null = null

  constructor(node: ItemNode, picture: ItemPicture) {
    this.node = node
    this.picture = picture
    this.#inside.addChild(this.#ground, node.body, node.kids)
    node.outer.addChild(this.#shown)
  }

  /** Gives its texture back, for others may go on showing it. */
  free(): RenderTexture | null {
    if (!this.node.outer.destroyed) {
      this.node.outer.addChild(this.node.body, this.node.kids)
      this.#shown.destroy()
    }
    this.#ground.destroy()
    this.#inside.destroy()
    return this.#target
  }

  #show(texture: Texture, fromBelow: boolean): void {
    const { matrix, w, h } = this.picture
    const [a, b, c, d, x, y] = matrix
    this.#shown.texture = texture
    this.#shown.geometry.uvs = fromBelow ? FROM_BELOW : UPRIGHT
    this.#shown.setFromMatrix(new Matrix(a * w, b * w, c * h, d * h, x, y))
  }

  /** Draws what is new and gives the picture that others may show. */
  render(renderer: WebGLRenderer, scale: number, view: Skin | undefined): Skin | null {
    const { picture } = this
    const texture = picture.texture!
    const sigma = texture.filters.reduce(
      (most, { name, sigma = 0 }) => (name === 'GaussBlurAni' ? Math.max(most, sigma) : most),
      0,
    )
    // Nothing but a 3D view: its own texture serves without a copy.
    if (view && sigma === 0 && picture.children.length === 0 && picture.drawables.length === 0) {
      this.#show(view.texture, true)
      return { ...view, w: picture.w, h: picture.h }
    }
    const finer = sigma >= BLUR_FROM ? BLURRED : 1
    const [a, b, c, d, x, y] = picture.matrix
    const pixels = scale * finer * Math.max(Math.hypot(a, b), Math.hypot(c, d))
    const w = Math.max(1, Math.round(picture.w * pixels))
    const h = Math.max(1, Math.round(picture.h * pixels))
    if (picture.w <= 0 || picture.h <= 0) return null
    if (!this.#target) this.#target = RenderTexture.create({ width: w, height: h, antialias: finer === 1 })
    else if (this.#target.width !== w || this.#target.height !== h) this.#target.resize(w, h)

    this.#ground.visible = !!view
    if (view) {
      this.#ground.texture = view.texture
      this.#ground.geometry.uvs = FROM_BELOW
      this.#ground.setFromMatrix(new Matrix(a * picture.w, b * picture.w, c * picture.h, d * picture.h, x, y))
    }
    if (sigma > 0) {
      this.#blur ??= new BlurFilter({ quality: 3 })
      this.#blur.strength = sigma * pixels
      this.#blur.repeatEdgePixels = true
      this.#inside.filters = [this.#blur]
    } else this.#inside.filters = []

    const transform = new Matrix(a, b, c, d, x, y).invert().scale(w / picture.w, h / picture.h)
    const [r, g, bl, alpha = 1] = texture.clear
    renderer.render({
      container: this.#inside,
      target: this.#target,
      transform,
      clear: true,
      clearColor: [r ?? 0, g ?? 0, bl ?? 0, alpha],
    })
    this.#show(this.#target, false)
    return { texture: this.#target, w: picture.w, h: picture.h, part: [0, 0, 1, 1], at: [0, 1, 1, 0] }
  }
}

/** All items with textures of their own, in the order in which they must be drawn. */
export class Boxes {
  readonly #boxes = new Map<ItemNode, Box>()
  readonly #skins: Skins
  /** Last pictures of boxes that are gone or hidden, by the names under which they are still shown. */
  readonly #last = new Map<string, RenderTexture>()

  constructor(skins: Skins) {
    this.#skins = skins
  }

  set(node: ItemNode, picture: ItemPicture): void {
    const box = this.#boxes.get(node)
    if (!box) this.#boxes.set(node, new Box(node, picture))
    else {
      box.picture = picture
      box.dirty = true
    }
  }
  remove(node: ItemNode): void {
    const box = this.#boxes.get(node)
    if (!box) return
    this.#boxes.delete(node)
    const name = box.picture.texture?.publish
    const texture = box.free()
    if (name && texture) this.#last.set(name, texture)
    else texture?.destroy(true)
  }

  /** The picture of the box that is this item. */
  of(item: unknown): ItemPicture | null {
    for (const { picture } of this.#boxes.values()) if (picture.texture?.box === item) return picture
    return null
  }

  /**
   * Draws boxes that are new or show something that is. `changed` holds the live pictures of this frame and takes
   * in those that the boxes publish; `renamed` is told names that now stand for another texture.
   */
  render(
    renderer: WebGLRenderer,
    scale: number,
    views: ReadonlyMap<unknown, Skin>,
    changed: Set<string | Drawable>,
    renamed: (name: string) => void,
  ): void {
    const drawn = new Set<Box>()
    // A box may show one that comes later.
    for (let pass = 0; pass < 2; pass++) {
      for (const [node, box] of this.#boxes) {
        const { texture } = box.picture
        if (!texture || drawn.has(box)) continue
        const view = views.get(texture.box)
        const fresh =
          changed.has(texture.box as unknown as Drawable) || (changed.size > 0 && node.uses(changed))
        if (!box.dirty && (texture.frozen || !fresh)) continue
        drawn.add(box)
        box.dirty = false
        const skin = box.render(renderer, scale, view)
        if (!texture.publish || !skin) continue
        changed.add(texture.publish)
        if (!this.#skins.publish(texture.publish, skin)) continue
        renamed(texture.publish)
        this.#last.get(texture.publish)?.destroy(true)
        this.#last.delete(texture.publish)
      }
    }
  }

  /** Everything again, for sizes have changed. */
  stale(): void {
    for (const box of this.#boxes.values()) box.dirty = true
  }
}
