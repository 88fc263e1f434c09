/*
 * Keeps a tree of Pixi containers in step with the tree of item pictures. `show` enters at a node,
 * updates its transform, visuals, children and clip in that order, and calls itself for each
 * child. Nodes and visuals are reused where key or drawable is the same, and what is left over is
 * destroyed. All nodes share one `Registry`, whose tables lead from a key, drawable or render
 * texture back to the node, so each node must enter and remove itself there.
 */
import { Container, Graphics, Matrix } from 'pixi.js'
import type { Drawable, Item, ItemPicture } from '../../hud/types.ts'
import { destroyNode, type HudResources, type Visual, VisualBuilder } from './visuals.ts'

/** Render textures that changed in this frame: by name, or by the drawable or box that shows them. */
export type Changes = Set<string | Drawable | Item>

/** Shared resources and lookup tables of all item nodes. */
export interface Registry {
  resources: HudResources
  /** Device pixels per page unit. */
  scale: number
  /** Items that wait for an asset or a 3D view, and are refreshed when one arrives. */
  readonly waiting: Set<ItemNode>
  readonly byKey: Map<number, ItemNode>
  /**
   * Holds one node per drawable, the one that entered it last.
   */
  readonly byDrawable: Map<Drawable, ItemNode>
  readonly byRenderTexture: Map<string, Set<ItemNode>>
  /** Called for a render-to-texture item that is new or has changed. */
  setTextureBox(node: ItemNode, picture: ItemPicture): void
  /**
   * Called when an item loses its texture and when its node is freed.
   */
  removeTextureBox(node: ItemNode): void
}

/** Display node of one HUD item: its visuals, then its children. Matrices are absolute, not inherited. */
export class ItemNode {
  readonly outer = new Container()
  readonly #body = new Container()
  /** Children, under a mask where the item clips them. */
  readonly #childLayer = new Container()
  #clip: Graphics | null = null
  /**
   * Width and height of the rectangle that `#clip` holds at present.
   */
  #clipped = ''
  #visuals: Visual[] = []
  /**
   * The order of this map is the drawing order; `#syncChildren` compares against it.
   */
  #children = new Map<number, ItemNode>()
  #version = -1
  #picture: ItemPicture | null = null
  #hasTextureBox = false
  readonly #builder: VisualBuilder
  readonly #registry: Registry

  constructor(registry: Registry) {
    this.#registry = registry
    this.#builder = new VisualBuilder(registry.resources)
    this.outer.addChild(this.#body, this.#childLayer)
  }

  get picture(): ItemPicture | null {
    return this.#picture
  }
  get childLayer(): Container {
    return this.#childLayer
  }
  get body(): Container {
    return this.#body
  }

  /** Brings the node up to date with its item; true when it needs a redraw. */
  show(picture: ItemPicture): boolean {
    // Children are not visited in this case, so a change further down arrives only if this picture
    // or its version changes too.
    if (picture.version === this.#version && this.#picture === picture) return false
    const { byKey } = this.#registry
    if (this.#picture?.key !== picture.key) byKey.set(picture.key, this)
    this.#version = picture.version
    this.#picture = picture
    this.#syncTransform(picture)
    this.#syncVisuals(picture, false)
    this.#syncChildren(picture)
    this.#syncClip(picture)
    if (picture.texture) {
      this.#hasTextureBox = true
      this.#registry.setTextureBox(this, picture)
    } else if (this.#hasTextureBox) {
      this.#hasTextureBox = false
      this.#registry.removeTextureBox(this)
    }
    return true
  }

  #syncTransform({ matrix, alpha }: ItemPicture): void {
    const [a, b, c, d, x, y] = matrix
    // Only the body gets matrix and alpha. `outer` and the child layer stay untransformed, because
    // children bring absolute matrices that would otherwise apply twice.
    this.#body.setFromMatrix(new Matrix(a, b, c, d, x, y))
    this.#body.alpha = Math.min(1, Math.max(0, alpha))
    this.#body.visible = alpha > 0.002
  }

  /** Whether the item or something below it shows one of these render textures. */
  uses(live: Changes): boolean {
    // A video always counts as changed, whatever `live` holds.
    const own = this.#visuals.some(
      ({ picture, renderTextures: names }) =>
        names.some(name => live.has(name)) ||
        picture.kind === 'video' ||
        (picture.kind === 'image' && live.has(picture.drawable)),
    )
    return own || [...this.#children.values()].some(child => child.uses(live))
  }

  /** Whether the item or something below it lacks a picture. Texts don't count: they have another font until then. */
  get lacksPicture(): boolean {
    const lacksOwn = this.#visuals.some(
      ({ picture, incomplete }) => incomplete && picture.kind !== 'text' && picture.kind !== 'video',
    )
    return lacksOwn || [...this.#children.values()].some(child => child.lacksPicture)
  }

  /** Rebuilds visuals whose assets may have loaded or gone. */
  refresh(): void {
    if (this.#picture) this.#syncVisuals(this.#picture, true)
  }

  /**
   * With `all`, visuals that are incomplete, show render textures or are images are built anew
   * even if their drawable is the same. Otherwise a visual stays as long as its drawable is the
   * same object and it fits the scale.
   */
  #syncVisuals(picture: ItemPicture, all: boolean): void {
    const [a, b, c, d] = picture.matrix
    // An item enlarged 2 times on a screen of scale 3 is built for 6; one shrunk to half still
    // gets 3.
    const scale = this.#registry.scale * Math.max(1, Math.hypot(a, b), Math.hypot(c, d))
    const old = this.#visuals
    const kept = new Set<Visual>()
    const same = picture.drawables.length === old.length
    let changed = !same
    this.#visuals = picture.drawables.map((drawable, i) => {
      // The same place is tried first, then all others, so a visual survives when drawables before
      // it come or go.
      const before = old[i]?.picture === drawable ? old[i] : old.find(visual => visual.picture === drawable)
      if (
        before &&
        !(all && (before.incomplete || before.renderTextures.length || drawable.kind === 'image')) &&
        VisualBuilder.fits(before, scale)
      ) {
        kept.add(before)
        if (before !== old[i]) changed = true
        return before
      }
      changed = true
      return this.#builder.make(drawable, picture.blend > 0, scale, a === 1 && b === 0 && c === 0 && d === 1)
    })
    if (!changed) return
    // `#drop` looks in `#visuals` for what is still in use, so the new list must already be in
    // place here.
    for (const visual of old) if (!kept.has(visual)) this.#drop(visual)
    this.#body.removeChildren()
    for (const visual of this.#visuals) {
      if (visual.nodes.length) this.#body.addChild(...visual.nodes)
      if (!kept.has(visual)) this.#enter(visual)
    }
    const { waiting } = this.#registry
    if (this.#visuals.some(visual => visual.incomplete)) waiting.add(this)
    else waiting.delete(this)
  }

  #enter(visual: Visual): void {
    const { byDrawable, byRenderTexture } = this.#registry
    if (visual.picture.kind === 'image') byDrawable.set(visual.picture.drawable, this)
    for (const name of visual.renderTextures) {
      const users = byRenderTexture.get(name) ?? new Set()
      byRenderTexture.set(name, users.add(this))
    }
  }
  /**
   * Destroys the visual's nodes and own textures. Clips, drawables and render textures may be
   * shared with another visual of this node, so they are given up only when none of the remaining
   * visuals shows them.
   */
  #drop(visual: Visual): void {
    const { byDrawable, byRenderTexture } = this.#registry
    for (const node of visual.nodes) destroyNode(node)
    for (const texture of visual.own) texture.destroy(true)
    const { picture } = visual
    if (picture.kind === 'video') {
      const { key } = picture
      const stays = this.#visuals.some(one => one.picture.kind === 'video' && one.picture.key === key)
      if (!stays) this.#registry.resources.videos.release(key)
    }
    const gone = !this.#visuals.some(
      one =>
        one.picture.kind === 'image' && picture.kind === 'image' && one.picture.drawable === picture.drawable,
    )
    // Another node may have entered the same drawable since; its entry must stay.
    if (picture.kind === 'image' && gone && byDrawable.get(picture.drawable) === this) {
      byDrawable.delete(picture.drawable)
    }
    for (const name of visual.renderTextures) {
      if (!this.#visuals.some(one => one.renderTextures.includes(name)))
        byRenderTexture.get(name)?.delete(this)
    }
  }

  #syncChildren(picture: ItemPicture): void {
    const next = new Map<number, ItemNode>()
    let moved = picture.children.length !== this.#children.size
    const before = [...this.#children.keys()]
    picture.children.forEach((child, i) => {
      // Siblings need different keys, as `next` holds one node per key.
      const node = this.#children.get(child.key) ?? new ItemNode(this.#registry)
      // Going from keys 1, 2, 3 to 1, 3, 2 keeps the count but differs at the second place, so the
      // layer is filled again in the new order.
      if (before[i] !== child.key) moved = true
      next.set(child.key, node)
      node.show(child)
    })
    for (const [key, node] of this.#children) if (!next.has(key)) node.free()
    this.#children = next
    if (!moved) return
    this.#childLayer.removeChildren()
    for (const node of next.values()) this.#childLayer.addChild(node.outer)
  }

  #syncClip(picture: ItemPicture): void {
    // An item with its own texture needs no mask, since the texture ends at the item's edges.
    if (!picture.clip || picture.texture || picture.children.length === 0) {
      if (!this.#clip) return
      this.#childLayer.mask = null
      this.#clip.destroy()
      this.#clip = null
      this.#clipped = ''
      return
    }
    if (!this.#clip) {
      this.#clip = new Graphics()
      this.outer.addChild(this.#clip)
      this.#childLayer.mask = this.#clip
    }
    const size = `${picture.w} ${picture.h}`
    // A moved item only needs the new matrix below; the rectangle is drawn again just when its
    // size changes.
    if (size !== this.#clipped) {
      this.#clipped = size
      this.#clip.clear().rect(0, 0, picture.w, picture.h).fill(0xffffff)
    }
    const [a, b, c, d, x, y] = picture.matrix
    this.#clip.setFromMatrix(new Matrix(a, b, c, d, x, y))
  }

  free(): void {
    const { byKey, waiting } = this.#registry
    if (this.#picture && byKey.get(this.#picture.key) === this) byKey.delete(this.#picture.key)
    waiting.delete(this)
    // This comes while `outer` still exists, because a box puts the body back into it when it is
    // freed.
    if (this.#hasTextureBox) this.#registry.removeTextureBox(this)
    const visuals = this.#visuals
    // The list is emptied first so that `#drop` finds no remaining user and gives up every clip,
    // drawable and render texture.
    this.#visuals = []
    for (const visual of visuals) this.#drop(visual)
    for (const node of this.#children.values()) node.free()
    this.#children.clear()
    this.outer.destroy({ children: true })
  }
}
