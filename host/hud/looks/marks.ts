import type { Look } from '../look.ts'

/** Marks on a shown value. Each is told when the value passes it, in the order of the way. */
export class Marks {
  readonly #look: Look
  readonly #marks = new Map<number, { value: number; tag: unknown }>()

  constructor(look: Look) {
    this.#look = look
  }

  set(index: number, value: number, tag: unknown) {
    this.#marks.set(index, { value, tag })
  }
  clear() {
    this.#marks.clear()
  }

  /** The value has gone from one to the other by itself. */
  pass(from: number, to: number) {
    if (from === to || this.#marks.size === 0) return
    const up = to > from
    const passed = [...this.#marks].filter(([, { value }]) =>
      up ? value > from && value <= to : value < from && value >= to,
    )
    passed.sort(([, a], [, b]) => (up ? a.value - b.value : b.value - a.value))
    const look = this.#look
    const { world } = look
    const direction = up ? 1 : -1
    for (const [index, mark] of passed) {
      const { tag } = mark
      world.clock.report(look, 'OnValMark', () => {
        if (this.#marks.get(index) !== mark) return
        world.call(look, 'OnValMark', index, tag, direction)
        world.call(look, 'OnCashValMark', tag, direction)
      })
    }
  }
}
