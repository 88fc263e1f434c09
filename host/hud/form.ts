import { HudItem } from './item.ts'
import { itemOf } from './itemApi.ts'
import type { Effects } from './subsystems.ts'
import type { Flag, FormDesc, HudForm, Item, ItemDesc, Layer, LayerDesc } from './types.ts'
import type { World } from './world.ts'

/** A layer as scripts see it; its items are children of `root`, a box of the page's size. */
export class HudLayer implements Layer {
  readonly name: string
  /** 0 for a layer of items, 2 for the 3D scene. */
  readonly sort: number
  readonly root: HudItem
  event: boolean
  shown = true

  constructor(
    readonly world: World,
    desc: LayerDesc,
  ) {
    this.name = desc.name
    this.sort = desc.sort
    this.event = !!desc.event
    this.root = new HudItem(world, { id: desc.name, w: world.pageW, h: world.pageH })
    this.root.hold()
  }

  addHud<T extends Item = Item>(item: ItemDesc | Item): T {
    if ('appendNewChild' in item) this.root.append(itemOf(item as Item))
    else return this.world.build(item, this.root).api as T
    return item as T
  }
  addHudItem<T extends Item = Item>(item: ItemDesc | Item): T {
    return this.addHud<T>(item)
  }
  removeHudItem(item: Item) {
    this.root.remove(itemOf(item))
  }
  setDisplay(on: Flag) {
    this.shown = !!on
    if (!on) this.world.touches.lost(this.root)
  }
  getDisplay(): 0 | 1 {
    return this.shown ? 1 : 0
  }
  setUIEvent(on: Flag) {
    this.event = !!on
    if (!on) this.world.touches.lost(this.root)
  }
  /** Keeps layers out of JSON. */
  toJSON() {}
  getW() {
    return this.world.pageW
  }
  getH() {
    return this.world.pageH
  }
}

export class Form implements HudForm {
  readonly id: string
  readonly type = '3dform'
  readonly layers: readonly HudLayer[]
  /** Set by `index.ts` right after the form is made. */
  effects!: Effects
  shown = false
  /** While set, keys and items with `OnClick` take touches only in these items. */
  filter: Set<HudItem> | null = null
  readonly #listed = new Set<HudItem>()
  deadOut?: 1

  constructor(
    readonly world: World,
    desc: FormDesc,
  ) {
    this.id = desc.id
    this.layers = (desc.layers ?? []).map(layer => new HudLayer(world, layer))
    const own = this as unknown as Record<string, unknown>
    const known = new Set(['type', 'id', 'x', 'y', 'w', 'h', 'top_form', 'hud_size', 'page', 'layers'])
    for (const name in desc) if (!known.has(name)) own[name] = desc[name as keyof FormDesc]
  }

  getLayer(name: string): HudLayer {
    const layer = this.layers.find(one => one.name === name)
    if (!layer) throw new Error(`form "${this.id}" has no layer "${name}"`)
    return layer
  }
  getLayerById(index: number): HudLayer {
    const layer = this.layers[index]
    if (!layer) throw new Error(`form "${this.id}" has no layer ${index}`)
    return layer
  }
  getEffects() {
    return this.effects
  }
  /** Keeps forms out of JSON. */
  toJSON() {}
  setDisplay(on: Flag) {
    this.shown = !!on
    if (!on) for (const layer of this.layers) this.world.touches.lost(layer.root)
  }
  setUseCallbackFilter(on: Flag) {
    this.filter = on ? this.#listed : null
  }
  addCallbackFilter(item: Item) {
    this.#listed.add(itemOf(item))
  }
  clearCallbackFilters() {
    this.#listed.clear()
  }
  /** Frees the layers with their items first, the form itself last. */
  free() {
    for (const layer of this.layers) {
      layer.root.release()
    }
    this.deadOut = 1
    this.world.call(this, 'OnFree')
    this.effects.free()
  }
}
