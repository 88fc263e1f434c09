import { BlurFilter, Container, Matrix, Mesh, MeshGeometry, RenderTexture, type WebGLRenderer } from 'pixi.js'
import type { DrawablePicture, ItemPicture } from '../../hud/types.ts'
import type { Changes, ItemNode } from './items.ts'
import { SliderBars } from './sliderBars.ts'
import type { HudTextures, TextureRegion } from './textures.ts'

/** Resolution factor for strongly blurred boxes. */
const BLUR_RESOLUTION = 0.25
const BLUR_FROM = 6
/** Pixels per page unit of a box that is being filmed, whatever the window. */
const FILM_SCALE = 2

const UPRIGHT = new Float32Array([0, 0, 1, 0, 1, 1, 0, 1])
/** UVs for 3D views, whose origin is at the bottom. */
export const FLIPPED_Y = new Float32Array([0, 1, 1, 1, 1, 0, 0, 0])

/** A unit quad. */
export const quad = (uvs: Float32Array) =>
  new MeshGeometry({
    positions: new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]),
    uvs: new Float32Array(uvs),
    indices: new Uint32Array([0, 1, 2, 0, 2, 3]),
  })

const isRotated = ([, b, c]: readonly number[]) => Math.abs(b) > 1e-6 || Math.abs(c) > 1e-6

/** Whether a box has geometric edges that need antialiasing; images and text don't. */
const hasEdges = ({ matrix, drawables, children }: ItemPicture): boolean =>
  isRotated(matrix) ||
  drawables.some(({ kind }) => kind === 'box' || kind === 'path' || kind === 'value') ||
  children.some(hasEdges)

/** The 3D view that fills the box, when the box shows nothing else. */
function soleView(box: ItemPicture, views: ReadonlyMap<unknown, TextureRegion>): TextureRegion | undefined {
  const { children, drawables, texture, matrix, alpha, w, h } = box
  const own = views.get(texture!.box)
  if (drawables.length > 0) return undefined
  if (children.length === 0) return own
  const [inner] = children
  const [drawable] = inner.drawables
  if (own || children.length > 1 || inner.children.length > 0 || inner.drawables.length !== 1)
    return undefined
  if (drawable.kind !== 'image' || drawable.mask || drawable.shader || drawable.tint.some(n => n !== 1))
    return undefined
  const fills = inner.w === w && inner.h === h && inner.matrix.every((n, i) => n === matrix[i])
  const upright = drawable.window.every((n, i) => n === FROM_TOP[i])
  return fills && upright && alpha === 1 && inner.alpha === 1 ? views.get(drawable.drawable) : undefined
}
/** The UV window that flips a 3D view upright. */
const FROM_TOP = [0, 1, 1, -1]

function readPixels(renderer: WebGLRenderer, { texture }: TextureRegion): ImageData {
  const { pixels, width, height } = renderer.texture.getPixels(texture)
  return new ImageData(new Uint8ClampedArray(pixels), width, height)
}

/** A render-to-texture item; other items may show its texture too. */
class TextureBoxNode {
  readonly node: ItemNode
  picture: ItemPicture
  dirty = true
  readonly #inside = new Container()
  readonly #backdrop = new Mesh({ geometry: quad(UPRIGHT) })
  readonly #shown = new Mesh({ geometry: quad(UPRIGHT) })
  #target: RenderTexture | null = null
  /** The previous texture; other items may still show it. */
  #old: RenderTexture | null = null
  #blur: BlurFilter | null = null
  #bars: SliderBars | null = null

  constructor(node: ItemNode, picture: ItemPicture) {
    this.node = node
    this.picture = picture
    this.#inside.addChild(this.#backdrop, node.body, node.childLayer)
    node.outer.addChild(this.#shown)
  }

  /** Frees the node, but returns its texture, since other items may still show it. */
  free(): RenderTexture | null {
    if (!this.node.outer.destroyed) {
      this.node.outer.addChild(this.node.body, this.node.childLayer)
      this.#shown.destroy()
      this.#bars?.clear()
      this.#bars?.container.destroy()
    }
    this.#backdrop.destroy()
    this.#inside.destroy()
    this.releaseOld()
    return this.#target
  }
  /** Destroys the previous texture. */
  releaseOld(): void {
    this.#old?.destroy(true)
    this.#old = null
  }

  /** Creates or resizes its render texture. */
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

  /** Updates the transform of the displayed quad. */
  place(): void {
    const { matrix, w, h } = this.picture
    const [a, b, c, d, x, y] = matrix
    const placed = new Matrix(a * w, b * w, c * h, d * h, x, y)
    this.#shown.setFromMatrix(placed)
    this.#placeBars(placed)
  }
  /** While a slider runs, its bars are shown in place of the quad. */
  #placeBars(placed: Matrix): void {
    const bars = this.picture.texture?.filters.flatMap(filter => filter.bars ?? []) ?? []
    this.#shown.visible = bars.length === 0
    if (bars.length === 0 && !this.#bars) return
    this.#bars ??= new SliderBars()
    this.node.outer.addChild(this.#bars.container)
    this.#bars.container.setFromMatrix(placed)
    this.#bars.show(bars, this.#shown.texture, this.#shown.geometry.uvs[1] === 1)
  }
  /** Displays a rendered texture. */
  show({ texture, at }: Pick<TextureRegion, 'texture' | 'at'>): void {
    this.#shown.texture = texture
    this.#shown.geometry.uvs = at[1] < at[3] ? FLIPPED_Y : UPRIGHT
    this.place()
  }

  /** Renders the box and returns its texture. */
  render(
    renderer: WebGLRenderer,
    scale: number,
    views: ReadonlyMap<unknown, TextureRegion>,
    { isFilmed, blurs }: { isFilmed: boolean; blurs: boolean },
  ): TextureRegion | null {
    const { picture } = this
    const texture = picture.texture!
    const sigma = texture.filters.reduce(
      (most, { name, sigma = 0 }) => (name === 'GaussBlurAni' ? Math.max(most, sigma) : most),
      0,
    )
    // Uses a 3D view's texture without a copy, unless the box is frozen.
    const sole = sigma === 0 && !texture.frozen && !isFilmed && soleView(picture, views)
    if (sole) {
      this.show(sole)
      this.#old = this.#target
      this.#target = null
      return { ...sole, w: picture.w, h: picture.h }
    }
    const resolution = sigma >= BLUR_FROM ? BLUR_RESOLUTION : 1
    const [a, b, c, d, x, y] = picture.matrix
    // A film keeps its size while the box fades in.
    const pixels = isFilmed ? scale : scale * resolution * Math.max(Math.hypot(a, b), Math.hypot(c, d))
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
    if (sigma > 0 && blurs) {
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

/** All render-to-texture items, in drawing order. */
export class TextureBoxes {
  readonly #boxes = new Map<ItemNode, TextureBoxNode>()
  readonly #textures: HudTextures
  readonly #filmed = new Map<unknown, (picture: ImageData) => void>()
  /** Last textures of removed or hidden boxes, by the names under which they are still shown. */
  readonly #last = new Map<string, RenderTexture>()

  /** False while there is nothing to blur but the flat placeholder: the first frame doesn't wait for two shaders. */
  blurs = true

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
    box = new TextureBoxNode(node, picture)
    this.#boxes.set(node, box)
    // A frozen box that is shown again keeps its last texture.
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

  /** Hands over each new picture of this item's box, until the returned function is called. */
  film(item: unknown, onPicture: (picture: ImageData) => void) {
    this.#filmed.set(item, onPicture)
    this.invalidate()
    return () => void this.#filmed.delete(item)
  }
  /** The box that is being filmed and shows this drawable, if there is one. */
  filmedAround(drawable: DrawablePicture): unknown {
    const shows = (picture: ItemPicture | null): boolean =>
      !!picture && (picture.drawables.includes(drawable) || picture.children.some(shows))
    for (const item of this.#filmed.keys()) if (shows(this.of(item))) return item
    return null
  }
  /** Pixels per page unit with which a box is drawn. */
  scaleOf(item: unknown, scale: number) {
    return this.#filmed.has(item) ? FILM_SCALE : scale
  }

  /** The picture of this item's box; null without one. */
  of(item: unknown): ItemPicture | null {
    for (const { picture } of this.#boxes.values()) if (picture.texture?.box === item) return picture
    return null
  }

  /**
   * Renders boxes that are dirty or show a changed texture. `changed` holds this frame's changed render textures
   * and gains those that the boxes publish; `renamed` gets names that now refer to another texture. Idle boxes are
   * deferred. With `keepFrozen`, frozen boxes are skipped.
   */
  render(
    renderer: WebGLRenderer,
    scale: number,
    views: ReadonlyMap<unknown, TextureRegion>,
    changed: Changes,
    {
      keepFrozen,
      isIdle,
      renamed,
    }: { keepFrozen: boolean; isIdle(box: ItemPicture): boolean; renamed(name: string): void },
  ): void {
    const drawn = new Set<TextureBoxNode>()
    // Two passes: a box may show one that comes later.
    for (let pass = 0; pass < 2; pass++) {
      for (const [node, box] of this.#boxes) {
        const { texture } = box.picture
        if (!texture || drawn.has(box)) continue
        const fresh = changed.has(texture.box) || (changed.size > 0 && node.uses(changed))
        if (!box.dirty && ((texture.frozen && keepFrozen) || !fresh)) continue
        if (isIdle(box.picture)) {
          box.dirty = true
          continue
        }
        drawn.add(box)
        box.dirty = false
        const onPicture = this.#filmed.get(texture.box)
        const region = box.render(renderer, this.scaleOf(texture.box, scale), views, {
          isFilmed: !!onPicture,
          blurs: this.blurs,
        })
        if (region && onPicture) onPicture(readPixels(renderer, region))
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

  /** Marks all boxes dirty, after a resize. */
  invalidate(): void {
    for (const box of this.#boxes.values()) box.dirty = true
  }
}
