import type { HudDrawable } from '../drawable.ts'

/** Marks on a shown value. Each is reported when the value passes it, in the order in which they are passed. */
export class Marks {
  readonly #drawable: HudDrawable
  readonly #marks = new Map<number, { value: number; tag: unknown }>()

  constructor(drawable: HudDrawable) {
    this.#drawable = drawable
  }

  set(index: number, value: number, tag: unknown) {
    this.#marks.set(index, { value, tag })
  }
  clear() {
    this.#marks.clear()
  }

  /** Reports the marks that a value has passed on its way between two numbers, when it moves by itself. */
  pass(from: number, to: number) {
    if (from === to || this.#marks.size === 0) return
    const up = to > from
    const passed = [...this.#marks].filter(([, { value }]) =>
      up ? value > from && value <= to : value < from && value >= to,
    )
    passed.sort(([, a], [, b]) => (up ? a.value - b.value : b.value - a.value))
    const drawable = this.#drawable
    const { world } = drawable
    const direction = up ? 1 : -1
    for (const [index, mark] of passed) {
      const { tag } = mark
      world.clock.report(drawable, 'OnValMark', () => {
        if (this.#marks.get(index) !== mark) return
        world.call(drawable, 'OnValMark', index, tag, direction)
        world.call(drawable, 'OnCashValMark', tag, direction)
      })
    }
  }
}
