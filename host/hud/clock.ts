/**
 * The tick of the interface: what moves, and what is reported.
 *
 * Whoever moves hands itself to `start`. It first steps in the tick after that, then in each tick until `stop`.
 * A new start puts it behind the others, so that reports come in the order in which things were started.
 * Reports made while stepping run right after all steps of this tick; those made at any other time a tick later.
 */
export interface Moving {
  /** One tick's movement. It may start and stop anything, itself included. */
  step(): void
}

/** Owner of a report: with `deadOut` set the report is dropped. */
interface Owner {
  deadOut?: 1
}

interface Report {
  since: number
  owner: Owner | null
  where: string
  run: () => void
}

export class Clock {
  /** Number of the running tick. All that happens between two ticks belongs to the later one. */
  tick = 1
  #moving = new Map<Moving, number>()
  #reports: Report[] = []
  #stepping = false
  #trap: (error: unknown, where: string) => void

  constructor(trap: (error: unknown, where: string) => void) {
    this.#trap = trap
  }

  start(moving: Moving) {
    this.#moving.delete(moving)
    this.#moving.set(moving, this.tick)
  }

  stop(moving: object) {
    this.#moving.delete(moving as Moving)
  }

  runs(moving: Moving) {
    return this.#moving.has(moving)
  }

  /** `now` is for answers from outside (loads, clips): they are due in this tick already. */
  report(owner: Owner | null, where: string, run: () => void, now = false) {
    this.#reports.push({ since: this.#stepping || now ? this.tick - 1 : this.tick, owner, where, run })
  }

  /** First third of a tick. */
  move() {
    this.#stepping = true
    for (const [moving, since] of this.#moving) {
      if (since === this.tick) continue
      try {
        moving.step()
      } catch (error) {
        this.#moving.delete(moving)
        this.#trap(error, 'movement')
      }
    }
    this.#stepping = false
  }

  /** Second third: callbacks, one at a time. */
  tell() {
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
          this.#trap(error, report.where)
        }
      }
    }
    this.#reports = later.concat(this.#reports)
  }

  end() {
    this.tick++
  }
}
