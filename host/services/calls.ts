import type { Log } from './log.ts'
import type { Callback } from './types.ts'

/** Calls into the game's scripts: one at a time, never on an object that is gone, and no error stops the tick. */
export class Calls {
  #waiting: (() => void)[] = []
  #closed = false

  constructor(readonly log: Log) {}

  /** Runs a function on its object now. */
  run<T extends object, A extends unknown[]>(
    where: string,
    func: Callback<T, A> | null | undefined,
    obj: T,
    ...args: A
  ): unknown {
    if (!func || this.#closed || (obj as { deadOut?: unknown } | null)?.deadOut) return undefined
    try {
      return func.apply(obj, args)
    } catch (error) {
      this.log.error(error, where)
      return undefined
    }
  }

  /** Queues a call to a script for the beginning of the next tick. */
  later<T extends object, A extends unknown[]>(
    where: string,
    func: Callback<T, A> | null | undefined,
    obj: T,
    ...args: A
  ) {
    this.post(() => this.run(where, func, obj, ...args))
  }

  /** Queues work of the host itself, which may end in calls to scripts, for the beginning of the next tick. */
  post(report: () => void) {
    this.#waiting.push(report)
  }

  /** Step 1 of a tick: runs the queue. What is queued meanwhile waits for the next tick. */
  deliver() {
    if (!this.#waiting.length) return
    const reports = this.#waiting
    this.#waiting = []
    for (const report of reports) {
      if (this.#closed) return
      report()
    }
  }

  get closed() {
    return this.#closed
  }

  /** From now on nothing reaches the scripts. */
  close() {
    this.#closed = true
    this.#waiting = []
  }
}
