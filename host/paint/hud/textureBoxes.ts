import { BlurFilter, Container, Matrix, Mesh, MeshGeometry, RenderTexture, type WebGLRenderer } from 'pixi.js'
import type { ItemPicture } from '../../hud/types.ts'
import type { Changes, ItemNode } from './items.ts'
import type { HudTextures, TextureRegion } from './textures.ts'

/** Blurred pictures need no more than this share of the screen's pixels. */
const BLUR_RESOLUTION = 0.25
const BLUR_FROM = 6

const UPRIGHT = new Float32Array([0, 0, 1, 0, 1, 1, 0, 1])
/** Views count their rows from below. */
export const FLIPPED_Y = new Float32Array([0, 1, 1, 1, 1, 0, 0, 0])

/** One unit wide and high. */
export const quad = (uvs: Float32Array) =>
  new MeshGeometry({
    positions: new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]),
    uvs: new Float32Array(uvs),
    indices: new Uint32Array([0, 1, 2, 0, 2, 3]),
  })

const isRotated = ([, b, c]: readonly number[]) => Math.abs(b) > 1e-6 || Math.abs(c) > 1e-6

/** Something in it has edges of its own: pictures and letters are smooth as they are. */
const hasEdges = ({ matrix, drawables, children }: ItemPicture): boolean =>
  isRotated(matrix) ||
  drawables.some(({ kind }) => kind === 'box' || kind === 'path' || kind === 'value') ||
  children.some(hasEdges)

/** The 3D view that fills the box and is all that it shows. */
function soleView(box: ItemPicture, views: ReadonlyMap<unknown, TextureRegion>): TextureRegion | undefined {
  const { children, drawables, texture, matrix, alpha, w, h } = box
  const own = views.get(texture!.box)
  if (drawables.length > 0) return undefined
  if (children.length === 0) return own
  const [inner] = children
  const [look] = inner.drawables
  if (own || children.length > 1 || inner.children.length > 0 || inner.drawables.length !== 1)
    return undefined
  if (look.kind !== 'image' || look.mask || look.shader || look.tint.some(n => n !== 1)) return undefined
  const fills = inner.w === w && inner.h === h && inner.matrix.every((n, i) => n === matrix[i])
  const upright = look.window.every((n, i) => n === FROM_TOP[i])
  return fills && upright && alpha === 1 && inner.alpha === 1 ? views.get(look.drawable) : undefined
}
/** The window that turns a view upright. */
const FROM_TOP = [0, 1, 1, -1]

/** An item that is drawn through a texture of its own, which others may show too. */
class Box {
  readonly node: ItemNode
  picture: ItemPicture
  dirty = true
  readonly #inside = new Container()
  readonly #backdrop = new Mesh({ geometry: quad(UPRIGHT) })
  readonly #shown = new Mesh({ geometry: quad(UPRIGHT) })
  #target: RenderTexture | null = null
  /** Others may still show it. */
  #old: RenderTexture | null = null
  #blur: BlurFilter | null = null

  constructor(node: ItemNode, picture: ItemPicture) {
    this.node = node
    this.picture = picture
    this.#inside.addChild(this.#backdrop, node.body, node.childLayer)
    node.outer.addChild(this.#shown)
  }

  /** Gives its texture back, for others may go on showing it. */
  free(): RenderTexture | null {
    if (!this.node.outer.destroyed) {
      this.node.outer.addChild(this.node.body, this.node.childLayer)
      this.#shown.destroy()
    }
    this.#backdrop.destroy()
    this.#inside.destroy()
    this.releaseOld()
    return this.#target
  }
  /** Nobody shows its former texture any more. */
  releaseOld(): void {
    this.#old?.destroy(true)
    this.#old = null
  }

  /** Its texture in this size. */
  #ensureTarget(w: number, h: number, smooth: boolean): RenderTexture {
    const old = this.#target
    if (old && old.source.antialias === smooth) {
      if (old.width !== w || old.height !== h) old.resize(w, h)
      return old
    }
    this.#old = old
    this.#target = RenderTexture.create({ width: w, height: h, antialias: smooth })
    return this.#target
  }

  /** Moves what it shows to where it stands now. */
  place(): void {
    const { matrix, w, h } = this.picture
    const [a, b, c, d, x, y] = matrix
    this.#shown.setFromMatrix(new Matrix(a * w, b * w, c * h, d * h, x, y))
  }
  /** Shows a finished picture. */
  show({ texture, at }: Pick<TextureRegion, 'texture' | 'at'>): void {
    this.#shown.texture = texture
    this.#shown.geometry.uvs = at[1] < at[3] ? FLIPPED_Y : UPRIGHT
    this.place()
  }

  /** Draws what is new and gives the picture that others may show. */
  render(
    renderer: WebGLRenderer,
    scale: number,
    views: ReadonlyMap<unknown, TextureRegion>,
  ): TextureRegion | null {
    const { picture } = this
    const texture = picture.texture!
    const sigma = texture.filters.reduce(
      (most, { name, sigma = 0 }) => (name === 'GaussBlurAni' ? Math.max(most, sigma) : most),
      0,
    )
    // The texture of a 3D view serves without a copy, unless it has to stand still.
    const sole = sigma === 0 && !texture.frozen && soleView(picture, views)
    if (sole) {
      this.show(sole)
      this.#old = this.#target
      this.#target = null
      return { ...sole, w: picture.w, h: picture.h }
    }
    const resolution = sigma >= BLUR_FROM ? BLUR_RESOLUTION : 1
    const [a, b, c, d, x, y] = picture.matrix
    const pixels = scale * resolution * Math.max(Math.hypot(a, b), Math.hypot(c, d))
    const w = Math.max(1, Math.round(picture.w * pixels))
    const h = Math.max(1, Math.round(picture.h * pixels))
    if (picture.w <= 0 || picture.h <= 0) return null
    const target = this.#ensureTarget(w, h, resolution === 1 && hasEdges(picture))

    const view = views.get(texture.box)
    this.#backdrop.visible = !!view
    if (view) {
      this.#backdrop.texture = view.texture
      this.#backdrop.geometry.uvs = FLIPPED_Y
      this.#backdrop.setFromMatrix(
        new Matrix(a * picture.w, b * picture.w, c * picture.h, d * picture.h, x, y),
      )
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
      target,
      transform,
      clear: true,
      clearColor: [r ?? 0, g ?? 0, bl ?? 0, alpha],
    })
    const region: TextureRegion = {
      texture: target,
      w: picture.w,
      h: picture.h,
      part: [0, 0, 1, 1],
      at: [0, 1, 1, 0],
    }
    this.show(region)
    return region
  }
}

/** All items with textures of their own, in the order in which they must be drawn. */
export class Boxes {
  readonly #boxes = new Map<ItemNode, Box>()
  readonly #textures: HudTextures
  /** Last pictures of boxes that are gone or hidden, by the names under which they are still shown. */
  readonly #last = new Map<string, RenderTexture>()

  constructor(textures: HudTextures) {
    this.#textures = textures
  }

  set(node: ItemNode, picture: ItemPicture): void {
    const { frozen, publish } = picture.texture!
    let box = this.#boxes.get(node)
    if (box) {
      const stays = frozen && box.picture.texture?.frozen && !box.dirty
      box.picture = picture
      if (stays) box.place()
      else box.dirty = true
      return
    }
    box = new Box(node, picture)
    this.#boxes.set(node, box)
    // It was hidden or shown just now, and keeps its last picture.
    const last = frozen && this.#textures.published(publish)
    if (!last) return
    box.show(last)
    box.dirty = false
  }
  remove(node: ItemNode): void {
    const box = this.#boxes.get(node)
    if (!box) return
    this.#boxes.delete(node)
    const name = box.picture.texture?.publish
    const texture = box.free()
    if (name && texture && this.#textures.published(name)?.texture === texture) this.#last.set(name, texture)
    else texture?.destroy(true)
  }

  /** The picture of the box that is this item. */
  of(item: unknown): ItemPicture | null {
    for (const { picture } of this.#boxes.values()) if (picture.texture?.box === item) return picture
    return null
  }

  /**
   * Draws boxes that are new or show something that is. `changed` holds the live pictures of this frame and takes
   * in those that the boxes publish; `renamed` is told names that now stand for another texture. What `isIdle` is
   * drawn later. Frozen boxes keep their pictures when `keeps` says so.
   */
  render(
    renderer: WebGLRenderer,
    scale: number,
    views: ReadonlyMap<unknown, TextureRegion>,
    changed: Changes,
    {
      keeps,
      isIdle,
      renamed,
    }: { keeps: boolean; isIdle(box: ItemPicture): boolean; renamed(name: string): void },
  ): void {
    const drawn = new Set<Box>()
    // A box may show one that comes later.
    for (let pass = 0; pass < 2; pass++) {
      for (const [node, box] of this.#boxes) {
        const { texture } = box.picture
        if (!texture || drawn.has(box)) continue
        const fresh = changed.has(texture.box) || (changed.size > 0 && node.uses(changed))
        if (!box.dirty && ((texture.frozen && keeps) || !fresh)) continue
        if (isIdle(box.picture)) {
          box.dirty = true
          continue
        }
        drawn.add(box)
        box.dirty = false
        const region = box.render(renderer, scale, views)
        const name = texture.publish
        if (name && region) {
          changed.add(name)
          if (this.#textures.publish(name, region)) {
            renamed(name)
            this.#last.get(name)?.destroy(true)
            this.#last.delete(name)
          }
        }
        box.releaseOld()
      }
    }
  }

  /** Everything again, for sizes have changed. */
  invalidate(): void {
    for (const box of this.#boxes.values()) box.dirty = true
  }
}
