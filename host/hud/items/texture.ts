/*
 * Decides whether a box goes through a texture and describes that texture for the picture. Calls
 * on the script object change the mode, the freezing or the filter list of the item and mark it
 * dirty, and `texture()` reads that state when asked. Film and filters belong to the item and are
 * let go in `free`.
 */
import { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Color, Film, Filter, Flag, ItemDesc, ItemPicture, TextureBox } from '../types.ts'
import type { World } from '../world.ts'
import { BoxFilter, newFilter } from './filters.ts'

class TextureApi extends ItemApi implements TextureBox {
  isR2Tex = true
  get #box() {
    return itemOf(this) as TextureItem
  }
  setUseR2Tex(mode: number) {
    this.#box.use(mode)
  }
  needTex() {
    this.#box.need()
  }
  setFreezed(on: Flag) {
    this.#box.freeze(!!on)
  }
  recordStart(name: string, fps: number, kbit: number, sound: Flag) {
    const box = this.#box
    // A box has one film at most, so an earlier one is dropped first. Where the port offers no
    // `startFilm` the film stays null, and pausing, resuming and ending do nothing.
    box.film?.drop()
    box.film = box.world.ports.startFilm?.(this, name, { fps, kbit, sound: !!sound }) ?? null
    box.need()
  }
  recordPuase() {
    this.#box.film?.pause()
  }
  recordResume() {
    this.#box.film?.resume()
  }
  recordEnd() {
    this.#box.film?.end()
    this.#box.film = null
  }
  createFilter(name: string, flag?: number): Filter {
    const filter = newFilter(name)
    if (flag) this.addFilter(filter)
    return filter
  }
  addFilter(filter: Filter) {
    if (filter instanceof BoxFilter) filter.attach(this.#box)
    // A filter added again moves to the end instead of appearing twice. The list is replaced, not
    // changed in place, because `texture()` hands out the list itself.
    this.#box.filters = [...this.#box.filters.filter(one => one !== filter), filter]
    this.#box.markDirty()
  }
  removeFilter(filter: Filter) {
    if (filter instanceof BoxFilter) filter.attach(null)
    this.#box.filters = this.#box.filters.filter(one => one !== filter)
    this.#box.markDirty()
  }
}

const CLEAR: Color = [0, 0, 0, 0]

/** "r2tex": a box whose children are drawn into a texture, for snapshots, filters and still pictures. */
export class TextureItem extends HudItem {
  static override readonly Api = TextureApi
  static override readonly fields = new Set([
    ...HudItem.fields,
    ...'use_r2tex clear_color use_depth snap_url update'.split(' '),
  ])
  filters: Filter[] = []
  film: Film | null = null
  #used: boolean
  #frozen = false
  /** True when a picture of the box is wanted although its children are drawn directly. */
  #needed = false
  readonly #clear: Color
  readonly #publish: string | undefined

  constructor(world: World, desc: ItemDesc) {
    super(world, desc)
    this.#used = !!desc.use_r2tex
    this.#clear = desc.clear_color ?? CLEAR
    this.#publish = desc.snap_url
    if (this.#publish) world.published.add(this)
  }
  override free() {
    this.film?.drop()
    this.film = null
    // The constructor may have entered the item here; left in, the world would hold on to a freed
    // item.
    this.world.published.delete(this)
    for (const filter of this.filters) if (filter instanceof BoxFilter) filter.attach(null)
    super.free()
  }

  use(mode: number) {
    this.#used = mode !== 0
    // Switching the texture off also withdraws an earlier `need()`, so a picture wanted afterwards
    // must be asked for again.
    if (!this.#used) this.#needed = false
    this.markDirty()
  }
  need() {
    this.#needed = true
    this.markDirty()
  }
  freeze(on: boolean) {
    this.#frozen = on
    this.markDirty()
  }

  override texture(): ItemPicture['texture'] {
    // Any one of the three reasons is enough: a box with `snap_url` has a texture even after
    // `use(0)`.
    if (!this.#used && !this.#needed && !this.#publish) return undefined
    const texture = {
      frozen: this.#frozen,
      clear: this.#clear,
      filters: this.filters,
      box: this.api,
    }
    return this.#publish ? { ...texture, publish: this.#publish } : texture
  }
}
