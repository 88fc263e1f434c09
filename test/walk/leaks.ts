import { heapInUse } from '../heap.ts'

/** Closed screens of one kind that may stay in memory: a dialog or a reused frame remembers its last one. */
const MAX_KEPT_SCREENS = 3
/** The engine's caches, and the tabs and dialogs that stay once built, take up to 10 in the first half hour; MB. */
const MAX_GROWTH = 15

/** Tells what a walk has left in memory. */
export class LeakDetector {
  readonly #heapAtStart = heapInUse()
  readonly #screens: WeakRef<object>[] = []
  readonly #known = new WeakSet<object>()

  watch(screen: object) {
    if (!this.#known.has(screen)) this.#screens.push(new WeakRef(screen))
    this.#known.add(screen)
  }

  async faults() {
    // A weak reference holds until the task that used it has ended.
    await new Promise(done => setImmediate(done))
    const growth = (heapInUse() - this.#heapAtStart) / 2 ** 20
    const kept = this.#screens.flatMap(screen => screen.deref()?.constructor.name ?? [])
    const leaking = [...new Set(kept)].filter(
      kind => kept.filter(one => one === kind).length > MAX_KEPT_SCREENS,
    )
    return [
      ...leaking.map(kind => `closed screens stay in memory: ${kind}`),
      ...(growth > MAX_GROWTH ? [`memory has grown by ${growth.toFixed(1)} MB`] : []),
    ]
  }
}
