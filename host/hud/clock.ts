/** Something that moves. `Clock.start` has it stepped from the next tick on, until `Clock.stop`. */
export interface Steppable {
  /** One tick's movement. It may start and stop anything, itself included. */
  step(): void
}

/** Owner of a callback, which is dropped once `deadOut` is set. */
interface Owner {
  deadOut?: 1
}

interface Report {
  since: number
  owner: Owner | null
  where: string
  run: () => void
}

/**
 * The tick of the interface: it steps what moves, and runs queued callbacks. A new `start` puts an object behind the
 * others, so that callbacks come in the order in which things were started. Callbacks queued while stepping run right
 * after all steps of this tick; those queued at any other time run a tick later.
 */
export class Clock {
  /** Number of the running tick. All that happens between two ticks belongs to the later one. */
  tick = 1
  #active = new Map<Steppable, number>()
  #reports: Report[] = []
  #stepping = false
  #onError: (error: unknown, where: string) => void

  constructor(reportOnce: (error: unknown, where: string) => void) {
    this.#onError = reportOnce
  }

  start(steppable: Steppable) {
    this.#active.delete(steppable)
    this.#active.set(steppable, this.tick)
  }

  stop(steppable: object) {
    this.#active.delete(steppable as Steppable)
  }

  runs(steppable: Steppable) {
    return this.#active.has(steppable)
  }

  /** Queues a callback. `now` is for answers from outside (loads, clips), which are due in this tick already. */
  report(owner: Owner | null, where: string, run: () => void, now = false) {
    this.#reports.push({ since: this.#stepping || now ? this.tick - 1 : this.tick, owner, where, run })
  }

  /** Phase 1 of a tick: steps everything that is active. */
  move() {
    this.#stepping = true
    for (const [steppable, since] of this.#active) {
      if (since === this.tick) continue
      try {
        steppable.step()
      } catch (error) {
        this.#active.delete(steppable)
        this.#onError(error, 'movement')
      }
    }
    this.#stepping = false
  }

  /** Phase 2: runs the queued callbacks, one at a time. */
  runCallbacks() {
    const all = this.#reports
    if (all.length === 0) return
    this.#reports = []
    const later: Report[] = []
    for (const report of all) {
      if (report.since >= this.tick) later.push(report)
      else if (!report.owner?.deadOut) {
        try {
          report.run()
        } catch (error) {
          this.#onError(error, report.where)
        }
      }
    }
    this.#reports = later.concat(this.#reports)
  }

  end() {
    this.tick++
  }
}
