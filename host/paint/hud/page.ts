import { Container, Matrix, Mesh, type WebGLRenderer } from 'pixi.js'
import 'pixi.js/filters'
import type { Drawable, HudPicture, ItemPicture } from '../../hud/types.ts'
import type { Files } from '../files.ts'
import { Boxes, FROM_BELOW, quad } from './boxes.ts'
import type { Films } from './films.ts'
import { Inks } from './ink.ts'
import { type Changes, ItemNode, type Register } from './items.ts'
import { type Skin, Skins } from './skins.ts'
import { Sparks } from './sparks.ts'

interface LayerNode {
  container: Container
  items: Map<number, ItemNode>
  view: Mesh | null
}

/** The interface, drawn by PixiJS into the context that three.js has opened. */
export class PagePainter {
  readonly #films: Films
  readonly skins: Skins
  readonly #renderer: WebGLRenderer
  readonly #root = new Container()
  readonly #layers = new Map<string, LayerNode>()
  /** Boxes that only others show. */
  readonly #unseen: LayerNode = { container: new Container(), items: new Map(), view: null }
  readonly #inks = new Inks()
  readonly #boxes: Boxes
  readonly #register: Register
  readonly #sparks: Sparks[] = []
  readonly #views = new Map<unknown, Skin>()
  #pageH = 0
  #fresh = true

  constructor(renderer: WebGLRenderer, files: Files, films: Films) {
    this.#films = films
    films.onFrame = () => {
      this.#fresh = true
    }
    films.onBack = () => this.arrived()
    this.#renderer = renderer
    this.skins = new Skins(files)
    this.#boxes = new Boxes(this.skins)
    this.#register = {
      studio: {
        skins: this.skins,
        films,
        inks: this.#inks,
        view: drawable => this.#views.get(drawable) ?? null,
      },
      scale: 1,
      waiting: new Set(),
      byKey: new Map(),
      byDrawable: new Map(),
      byLive: new Map(),
      boxed: (node, picture) => this.#boxes.set(node, picture),
      unboxed: node => this.#boxes.remove(node),
    }
  }

  /** Canvas pixels, and how many of them a page unit has. */
  resize(w: number, h: number, scale: number): void {
    this.#renderer.resize(w, h, 1)
    this.#register.scale = scale
    this.#pageH = h / scale
    this.#boxes.stale()
    for (const node of this.#register.byKey.values()) node.refresh()
    this.#fresh = true
  }

  /** Something new is to be drawn, whatever the interface says. */
  get fresh(): boolean {
    return this.#fresh
  }

  /** Something that it shows is absent, or on its way. */
  get waits(): boolean {
    return this.#register.waiting.size > 0
  }

  /** A picture has come: whatever waits looks again. */
  arrived(): void {
    for (const node of [...this.#register.waiting]) node.refresh()
    this.#fresh = true
  }

  /** How large a view shows, in page units; none when nothing shows it. */
  sizeOf(target: unknown, publish: string | undefined): readonly [number, number] | null {
    if (target === 'layer') return [PAGE_W, this.#pageH]
    const node = this.#register.byDrawable.get(target as Drawable)
    const look = node?.picture?.drawables.find(one => one.kind === 'image' && one.drawable === target)
    if (node?.picture && look) return onPage(node.picture, look.rect.w, look.rect.h)
    const box = this.#boxes.of(target)
    if (box) return onPage(box, box.w, box.h)
    for (const user of this.#register.byLive.get(publish ?? '') ?? []) {
      const { picture } = user
      if (picture) return onPage(picture, picture.w, picture.h)
    }
    return null
  }

  /** The picture of a 3D view, from now on. */
  bind(target: unknown, skin: Skin, publish: string | undefined): void {
    const old = this.#views.get(target)
    if (target && old?.texture !== skin.texture) {
      this.#views.set(target, skin)
      this.#register.byDrawable.get(target as Drawable)?.refresh()
      this.#fresh = true
    }
    if (publish && this.skins.publish(publish, skin)) this.#renamed(publish)
  }
  #renamed = (name: string): void => {
    for (const node of this.#register.byLive.get(name) ?? []) node.refresh()
    this.#fresh = true
  }

  /** Forgets the picture of a 3D view; false when something on the page shows it. */
  release({ texture }: Skin): boolean {
    const { byDrawable, byLive } = this.#register
    const targets = [...this.#views].flatMap(([target, skin]) => (skin.texture === texture ? [target] : []))
    const names = this.skins.namesOf(texture)
    const isShown =
      targets.some(one => one === 'layer' || byDrawable.has(one as Drawable) || this.#boxes.of(one)) ||
      names.some(name => byLive.get(name)?.size)
    if (isShown) return false
    for (const target of targets) this.#views.delete(target)
    for (const name of names) this.skins.forget(name)
    return true
  }

  /** Takes over what has changed; true when there is something new to draw. */
  update(hud: HudPicture): boolean {
    let changed = this.#fresh
    this.#fresh = false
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
    if (this.#showItems(this.#unseen, hud.offscreen)) changed = true
    if (this.#showSparks(hud)) changed = true
    return changed
  }

  #showScene(node: LayerNode): void {
    const skin = this.#views.get('layer')
    if (!skin) return
    if (!node.view) {
      node.view = new Mesh({ geometry: quad(FROM_BELOW) })
      node.container.addChildAt(node.view, 0)
    }
    node.view.texture = skin.texture
    node.view.scale.set(PAGE_W, this.#pageH)
  }

  #showItems(node: LayerNode, items: readonly ItemPicture[]): boolean {
    const { container } = node
    const next = new Map<number, ItemNode>()
    const before = [...node.items.keys()]
    let moved = items.length !== before.length
    let changed = false
    items.forEach((item, i) => {
      const known = node.items.get(item.key) ?? new ItemNode(this.#register)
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

  #showSparks({ particles }: HudPicture): boolean {
    if (particles.length === 0 && !this.#sparks.some(one => one.children.length > 0)) return false
    while (this.#sparks.length < particles.length) this.#sparks.push(new Sparks(this.skins, this.#inks))
    this.#sparks.forEach((sparks, i) => {
      const picture = particles[i]
      if (!picture) {
        sparks.clear()
        sparks.removeFromParent()
        return
      }
      sparks.show(picture)
      const item = picture.after === undefined ? null : this.#register.byKey.get(picture.after)
      const host = item?.outer ?? this.#layers.get(picture.layer)?.container
      host?.addChild(sparks)
    })
    return true
  }

  /** `changed`: targets and names of the views that have a new picture. `keeps`: frozen boxes keep theirs. */
  render(changed: Changes, keeps: boolean): void {
    const { scale } = this.#register
    this.#films.update()
    const isIdle = ({ key, texture }: ItemPicture) =>
      this.#unseen.items.has(key) && !this.#register.byLive.get(texture?.publish ?? '')?.size
    this.#boxes.render(this.#renderer, scale, this.#views, changed, { keeps, isIdle, renamed: this.#renamed })
    this.#renderer.render({
      container: this.#root,
      transform: new Matrix(scale, 0, 0, scale, 0, 0),
      clear: true,
      clearColor: [0, 0, 0, 1],
    })
    this.#fresh = false
  }

  free(): void {
    for (const { items } of [this.#unseen, ...this.#layers.values()])
      for (const item of items.values()) item.free()
    this.#root.destroy({ children: true })
  }
}

/** Page units. */
export const PAGE_W = 750

const onPage = ({ matrix: [a, b, c, d] }: ItemPicture, w: number, h: number) =>
  [w * Math.hypot(a, b), h * Math.hypot(c, d)] as const
