import { MINUTE } from './days.ts'

/** Counts what happened under a name within a span of time. */
export class Attempts {
  readonly #times = new Map<string, number[]>()

  constructor(
    readonly most: number,
    readonly span: number,
    readonly now: () => number,
  ) {}

  /** Whether there were as many as may be. */
  full(name: string): boolean {
    return this.#recent(name).length >= this.most
  }

  add(name: string) {
    if (this.#times.size > 10_000) this.#clean()
    this.#times.set(name, [...this.#recent(name), this.now()])
  }

  /** Takes back the last one. */
  forgive(name: string) {
    this.#times.set(name, this.#recent(name).slice(0, -1))
  }

  #recent(name: string): number[] {
    const now = this.now()
    // What lies ahead was counted by a clock that was wrong.
    return (this.#times.get(name) ?? []).filter(time => time > now - this.span && time <= now)
  }

  #clean() {
    for (const name of this.#times.keys()) if (this.#recent(name).length === 0) this.#times.delete(name)
  }
}

/** Wrong passwords for one login name from one address: further ones are not even checked for a while. */
export const wrongAnswers = (now: () => number) => new Attempts(5, 10 * MINUTE, now)
