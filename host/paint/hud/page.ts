import { Container, Matrix, Mesh, Sprite, Texture, type WebGLRenderer } from 'pixi.js'
import 'pixi.js/filters'
import type { Drawable, HudPicture, ItemPicture } from '../../hud/types.ts'
import type { Pictures } from '../pictures.ts'
import { CustomMeshes } from './customMeshes.ts'
import { type Changes, ItemNode, type Registry } from './items.ts'
import { HudParticles } from './particles.ts'
import { FLIPPED_Y, quad, TextureBoxes } from './textureBoxes.ts'
import { HudTextures, type TextureRegion } from './textures.ts'
import type { Videos } from './videos.ts'

interface LayerNode {
  container: Container
  items: Map<number, ItemNode>
  view: Mesh | null
}

/** Renders the HUD with PixiJS, in the GL context that it shares with three.js. */
export class PagePainter {
  readonly #videos: Videos
  readonly textures: HudTextures
  readonly #renderer: WebGLRenderer
  readonly #root = new Container()
  /** The page, and what is added beside it. */
  readonly stage = new Container({ children: [this.#root] })
  /** Distance from the canvas' left edge to the page, pixels. */
  #left = 0
  readonly #layers = new Map<string, LayerNode>()
  /** Texture boxes that are only shown through other items. */
  readonly #offscreen: LayerNode = { container: new Container(), items: new Map(), view: null }
  readonly #customMeshes = new CustomMeshes()
  readonly #boxes: TextureBoxes
  readonly #registry: Registry
  readonly #particles: HudParticles[] = []
  readonly #views = new Map<unknown, TextureRegion>()
  #pageH = 0
  #dirty = true

  constructor(renderer: WebGLRenderer, pictures: Pictures, videos: Videos) {
    this.#videos = videos
    videos.onFrame = () => {
      this.#dirty = true
    }
    videos.onReopened = () => this.onAssetLoaded()
    this.#renderer = renderer
    this.textures = new HudTextures(pictures)
    this.#boxes = new TextureBoxes(this.textures)
    this.#registry = {
      resources: {
        textures: this.textures,
        videos,
        customMeshes: this.#customMeshes,
        view: drawable => this.#views.get(drawable) ?? null,
      },
      scale: 1,
      waiting: new Set(),
      byKey: new Map(),
      byDrawable: new Map(),
      byRenderTexture: new Map(),
      setTextureBox: (node, picture) => this.#boxes.set(node, picture),
      removeTextureBox: node => this.#boxes.remove(node),
    }
  }

  /** Sets the size of the canvas in pixels. `scale` is the number of pixels in a page unit. */
  resize(w: number, h: number, scale: number): void {
    this.#renderer.resize(w, h, 1)
    this.#registry.scale = scale
    this.#left = Math.round((w - PAGE_W * scale) / 2)
    this.#pageH = h / scale
    this.#boxes.invalidate()
    for (const node of this.#registry.byKey.values()) node.refresh()
    this.#dirty = true
  }

  /** Draws with the two shaders of the first frame, so that the GPU compiles them while the scripts start. */
  warmUp(splashGone: Promise<void>): void {
    const corners = [0, 0, 1, 0, 1, 1]
    const texture = Texture.WHITE
    const mesh = this.#customMeshes.mesh(
      { positions: corners, uvs: corners, indices: [0, 1, 2] },
      { texture },
    )
    const container = new Container({ children: [mesh, new Sprite(texture)] })
    this.#renderer.render({ container })
    container.destroy({ children: true })
    this.#boxes.blurs = false
    void splashGone.then(() => {
      this.#boxes.blurs = true
    })
  }

  /** Whether a redraw is needed even if the HUD has not changed. */
  get dirty(): boolean {
    return this.#dirty
  }

  /** Whether an asset that the page shows is missing or still loading. */
  get incomplete(): boolean {
    return this.#registry.waiting.size > 0
  }

  /** Whether something that can be seen lacks a picture. */
  get lacksPictures(): boolean {
    return [...this.#layers.values()].some(
      ({ container, items }) => container.visible && [...items.values()].some(item => item.lacksPicture),
    )
  }

  /** Refreshes the items that wait for an asset. */
  onAssetLoaded(): void {
    for (const node of [...this.#registry.waiting]) node.refresh()
    this.#dirty = true
  }

  /** The size at which a 3D view is shown, in page units; null when nothing shows it. */
  sizeOf(target: unknown, publish: string | undefined): readonly [number, number] | null {
    if (target === 'layer') return [PAGE_W, this.#pageH]
    const node = this.#registry.byDrawable.get(target as Drawable)
    const drawable = node?.picture?.drawables.find(one => one.kind === 'image' && one.drawable === target)
    const { scale } = this.#registry
    const filmed = drawable ? this.#boxes.filmedAround(drawable) : target
    const finer = this.#boxes.scaleOf(filmed, scale) / scale
    if (node?.picture && drawable)
      return onPage(node.picture, drawable.rect.w * finer, drawable.rect.h * finer)
    const box = this.#boxes.of(target)
    if (box) return onPage(box, box.w * finer, box.h * finer)
    for (const user of this.#registry.byRenderTexture.get(publish ?? '') ?? []) {
      const { picture } = user
      if (picture) return onPage(picture, picture.w, picture.h)
    }
    return null
  }

  film(box: object, onPicture: (picture: ImageData) => void) {
    this.#dirty = true
    return this.#boxes.film(box, onPicture)
  }

  /** Binds the texture of a 3D view to its target and its published name. */
  bind(target: unknown, region: TextureRegion, publish: string | undefined): void {
    const old = this.#views.get(target)
    if (target && old?.texture !== region.texture) {
      this.#views.set(target, region)
      this.#registry.byDrawable.get(target as Drawable)?.refresh()
      this.#dirty = true
    }
    if (publish && this.textures.publish(publish, region)) this.#renamed(publish)
  }
  #renamed = (name: string): void => {
    for (const node of this.#registry.byRenderTexture.get(name) ?? []) node.refresh()
    this.#dirty = true
  }

  /** Unbinds the texture of a 3D view; false when the page still shows it. */
  release({ texture }: TextureRegion): boolean {
    const { byDrawable, byRenderTexture } = this.#registry
    const targets = [...this.#views].flatMap(([target, region]) =>
      region.texture === texture ? [target] : [],
    )
    const names = this.textures.namesOf(texture)
    const isShown =
      targets.some(one => one === 'layer' || byDrawable.has(one as Drawable) || this.#boxes.of(one)) ||
      names.some(name => byRenderTexture.get(name)?.size)
    if (isShown) return false
    for (const target of targets) this.#views.delete(target)
    for (const name of names) this.textures.forget(name)
    return true
  }

  /** Syncs with the HUD; true when a redraw is needed. */
  update(hud: HudPicture): boolean {
    let changed = this.#dirty
    this.#dirty = false
    for (const layer of hud.layers) {
      let node = this.#layers.get(layer.name)
      if (!node) {
        node = { container: new Container(), items: new Map(), view: null }
        this.#layers.set(layer.name, node)
        this.#root.addChild(node.container)
        changed = true
      }
      if (node.container.visible !== layer.shown) changed = true
      node.container.visible = layer.shown
      if (layer.scene) this.#showScene(node)
      if (layer.shown && this.#showItems(node, layer.items)) changed = true
    }
    if (this.#showItems(this.#offscreen, hud.offscreen)) changed = true
    if (this.#showParticles(hud)) changed = true
    return changed
  }

  #showScene(node: LayerNode): void {
    const region = this.#views.get('layer')
    if (!region) return
    if (!node.view) {
      node.view = new Mesh({ geometry: quad(FLIPPED_Y) })
      node.container.addChildAt(node.view, 0)
    }
    node.view.texture = region.texture
    node.view.scale.set(PAGE_W, this.#pageH)
  }

  #showItems(node: LayerNode, items: readonly ItemPicture[]): boolean {
    const { container } = node
    const next = new Map<number, ItemNode>()
    const before = [...node.items.keys()]
    let moved = items.length !== before.length
    let changed = false
    items.forEach((item, i) => {
      const known = node.items.get(item.key) ?? new ItemNode(this.#registry)
      if (before[i] !== item.key) moved = true
      next.set(item.key, known)
      if (known.show(item)) changed = true
    })
    for (const [key, known] of node.items) if (!next.has(key)) known.free()
    node.items = next
    if (!moved) return changed
    container.removeChildren()
    if (node.view) container.addChild(node.view)
    for (const known of next.values()) container.addChild(known.outer)
    return true
  }

  #showParticles({ particles }: HudPicture): boolean {
    if (particles.length === 0 && !this.#particles.some(one => one.children.length > 0)) return false
    while (this.#particles.length < particles.length)
      this.#particles.push(new HudParticles(this.textures, this.#customMeshes))
    this.#particles.forEach((batch, i) => {
      const picture = particles[i]
      if (!picture) {
        batch.clear()
        batch.removeFromParent()
        return
      }
      batch.show(picture)
      const item = picture.after === undefined ? null : this.#registry.byKey.get(picture.after)
      const host = item?.outer ?? this.#layers.get(picture.layer)?.container
      host?.addChild(batch)
    })
    return true
  }

  /** `changed`: targets and names of the views that were redrawn. `keepFrozen`: frozen boxes keep their textures. */
  render(changed: Changes, keepFrozen: boolean, seeThrough: boolean): void {
    const { scale } = this.#registry
    this.#videos.update()
    const isIdle = ({ key, texture }: ItemPicture) =>
      this.#offscreen.items.has(key) && !this.#registry.byRenderTexture.get(texture?.publish ?? '')?.size
    this.#boxes.render(this.#renderer, scale, this.#views, changed, {
      keepFrozen,
      isIdle,
      renamed: this.#renamed,
    })
    this.#renderer.render({
      container: this.stage,
      transform: new Matrix(scale, 0, 0, scale, this.#left, 0),
      clear: true,
      clearColor: [0, 0, 0, seeThrough ? 0 : 1],
    })
    this.#dirty = false
  }

  free(): void {
    for (const { items } of [this.#offscreen, ...this.#layers.values()])
      for (const item of items.values()) item.free()
    this.stage.destroy({ children: true })
  }
}

/** Width of the page, in page units. */
export const PAGE_W = 750

const onPage = ({ matrix: [a, b, c, d] }: ItemPicture, w: number, h: number) =>
  [w * Math.hypot(a, b), h * Math.hypot(c, d)] as const
