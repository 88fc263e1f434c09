import type { Form, Handle } from '#host/types.ts'

/** Timers that count ticks, and that can be cancelled together. */
export class FrameTimers {
  readonly #pending = new Set<Handle>()

  constructor(readonly form: Form) {}

  /** Calls `func` after some ticks; 0 is the next tick. */
  after(ticks: number, func: () => void) {
    const fire = () => {
      this.#pending.delete(handle)
      func()
    }
    const handle = this.form.setFrameout(ticks, fire, this)
    this.#pending.add(handle)
  }
  /** Calls `step` at each tick, for as long as it returns true. */
  eachTick(step: () => boolean) {
    this.after(0, () => step() && this.eachTick(step))
  }
  cancel() {
    for (const handle of this.#pending) this.form.clearTimeout(handle)
    this.#pending.clear()
  }
}
