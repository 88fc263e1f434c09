import type { Form } from '../form.ts'
import type { HudItem } from '../item.ts'
import type { ParticlePicture, RibbonPicture, SpritePicture } from '../types.ts'
import type { Stage } from './element.ts'
import type { Fields } from './fields.ts'

/** Where something is drawn: in front of a whole layer, or right in front of the effect's item. */
export interface Place {
  readonly layer: string
  readonly close: boolean
  readonly item: HudItem | null
}
export const placeOf = (stage: Stage, fields: Fields): Place => ({
  layer: fields.text('layer') || 'hud',
  close: fields.number('render_with_obj') !== 0,
  item: stage.anchor.item,
})

interface Heap {
  picture: ParticlePicture
  sprites: SpritePicture[]
  ribbons: RibbonPicture[]
}

/** Gathers what flies, by the place where it is drawn. */
export class Canvas {
  readonly #form: Form
  readonly #heaps = new Map<string, Heap>()
  readonly #layers = new Map<HudItem, string | null>()

  constructor(form: Form) {
    this.#form = form
  }

  /** The layer on which the item can be seen; none when it is hidden or hangs nowhere. */
  #layerOf(item: HudItem): string | null {
    let layer = this.#layers.get(item)
    if (layer !== undefined) return layer
    let top = item
    let visible = item.visible
    while (visible && top.parent) {
      top = top.parent
      visible = top.visible
    }
    const on = visible ? this.#form.layers.find(one => one.root === top) : undefined
    layer = on?.shown ? on.name : null
    this.#layers.set(item, layer)
    return layer
  }

  /** None while the item is hidden: its effects run unseen. */
  #heap({ layer, close, item }: Place): Heap | null {
    const on = item && !item.freed ? this.#layerOf(item) : layer
    if (on === null) return null
    const after = close && item && !item.freed ? item.key : undefined
    const key = after === undefined ? layer : `#${after}`
    let heap = this.#heaps.get(key)
    if (!heap) {
      const sprites: SpritePicture[] = []
      const ribbons: RibbonPicture[] = []
      const picture =
        after === undefined ? { layer, sprites, ribbons } : { layer: on, after, sprites, ribbons }
      heap = { picture, sprites, ribbons }
      this.#heaps.set(key, heap)
    }
    return heap
  }
  sprite(place: Place, sprite: SpritePicture) {
    this.#heap(place)?.sprites.push(sprite)
  }
  ribbon(place: Place, ribbon: RibbonPicture) {
    this.#heap(place)?.ribbons.push(ribbon)
  }
  pictures(): ParticlePicture[] {
    return [...this.#heaps.values()].map(heap => heap.picture)
  }
}
