import type { Filter, TextureBox } from '#host/hud/types.ts'

/** Keeps one spare filter for each name and size of box, because screens come and go. */
export class FilterPool {
  readonly #spares = new Map<string, Filter>()

  /** Adds a filter to the box, a spare one if there is any. An `alias` has spares of its own. */
  alloc(name: string, box: TextureBox, alias = name): Filter {
    const key = `${alias}-${box.getW()}-${box.getH()}`
    const spare = this.#spares.get(key)
    if (!spare) return Object.assign(box.createFilter(name, 1), { codeName: key })
    this.#spares.delete(key)
    box.addFilter(spare)
    spare.release()
    return spare
  }
  recycle(filter: Filter, box: TextureBox) {
    const key = String(filter.codeName)
    if (!this.#spares.has(key)) {
      filter.alloc()
      this.#spares.set(key, filter)
    }
    box.removeFilter(filter)
  }
  release() {
    for (const filter of this.#spares.values()) filter.release()
    this.#spares.clear()
  }
}
