/*
 * Keeps handlers in lists by event name and runs them through `Calls`, in the order they were
 * added. A change makes a new array, so a handler may add or remove handlers while `emit` walks
 * the old one.
 */
import type { Calls } from './services/calls.ts'
import type { Callback, PageEvents } from './types.ts'

interface Listener {
  func: Callback<object, never[]>
  obj: object
}

/** Events of the whole page. */
export class Events {
  #listeners: Partial<Record<keyof PageEvents, Listener[]>> = {}

  constructor(readonly calls: Calls) {}

  add(name: keyof PageEvents, func: Callback<object, never[]>, obj: object) {
    // Keeps a pair of `func` and `obj` from being listed twice.
    this.remove(name, func, obj)
    this.#listeners[name] = [...(this.#listeners[name] ?? []), { func, obj }]
  }

  remove(name: keyof PageEvents, func: Callback<object, never[]>, obj: object) {
    this.#listeners[name] = this.#listeners[name]?.filter(one => one.func !== func || one.obj !== obj)
  }

  /** Calls the handlers of an event. True when one of them took it. */
  emit<N extends keyof PageEvents>(name: N, ...args: PageEvents[N]) {
    let taken = false
    for (const { func, obj } of this.#listeners[name] ?? []) {
      const run = func as unknown as Callback<object, PageEvents[N]>
      // The later handlers still run after one took it.
      if (this.calls.run(`the event "${name}"`, run, obj, ...args) === 1) taken = true
    }
    return taken
  }
}
