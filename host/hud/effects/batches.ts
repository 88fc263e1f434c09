import type { Form } from '../form.ts'
import type { HudItem } from '../item.ts'
import type { ParticlePicture, RibbonPicture, SpritePicture } from '../types.ts'
import type { EffectContext } from './element.ts'
import type { Fields } from './fields.ts'

/** Where something is drawn: in front of a whole layer, or right in front of the effect's item. */
export interface DrawTarget {
  readonly layer: string
  readonly close: boolean
  readonly item: HudItem | null
}
export const drawTargetOf = (context: EffectContext, fields: Fields): DrawTarget => ({
  layer: fields.text('layer') || 'hud',
  close: fields.number('render_with_obj') !== 0,
  item: context.anchor.item,
})

interface Batch {
  picture: ParticlePicture
  sprites: SpritePicture[]
  ribbons: RibbonPicture[]
}

/** Batches sprites and ribbons by where they are drawn. */
export class ParticleBatches {
  readonly #form: Form
  readonly #batches = new Map<string, Batch>()
  readonly #layers = new Map<HudItem, string | null>()

  constructor(form: Form) {
    this.#form = form
  }

  /** The layer on which the item can be seen; null when it is hidden or has no layer. */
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

  /** The batch for a target; null while its item is hidden, since its effects run unseen. */
  #batchFor({ layer, close, item }: DrawTarget): Batch | null {
    const on = item && !item.freed ? this.#layerOf(item) : layer
    if (on === null) return null
    const after = close && item && !item.freed ? item.key : undefined
    const key = after === undefined ? layer : `#${after}`
    let batch = this.#batches.get(key)
    if (!batch) {
      const sprites: SpritePicture[] = []
      const ribbons: RibbonPicture[] = []
      const picture =
        after === undefined ? { layer, sprites, ribbons } : { layer: on, after, sprites, ribbons }
      batch = { picture, sprites, ribbons }
      this.#batches.set(key, batch)
    }
    return batch
  }
  sprite(place: DrawTarget, sprite: SpritePicture) {
    this.#batchFor(place)?.sprites.push(sprite)
  }
  ribbon(place: DrawTarget, ribbon: RibbonPicture) {
    this.#batchFor(place)?.ribbons.push(ribbon)
  }
  pictures(): ParticlePicture[] {
    return [...this.#batches.values()].map(batch => batch.picture)
  }
}
