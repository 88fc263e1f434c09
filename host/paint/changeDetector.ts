/** Detects changes in a record that is mutated in place, by comparing a flat snapshot of its values. */
export class ChangeDetector {
  #last: number[] = []
  #now: number[] = []

  /** True when the record differs from the last call. The member named `except` is ignored. */
  changed(record: object, except: string): boolean {
    const now = this.#now
    now.length = 0
    for (const key in record) if (key !== except) this.#visit((record as Record<string, unknown>)[key])
    const last = this.#last
    let same = now.length === last.length
    for (let i = 0; same && i < now.length; i++) same = now[i] === last[i]
    this.#last = now
    this.#now = last
    return !same
  }

  invalidate(): void {
    this.#last.length = 0
  }

  #visit(value: unknown): void {
    if (typeof value === 'number') this.#now.push(value)
    else if (typeof value === 'boolean') this.#now.push(value ? 1 : 0)
    else if (typeof value === 'string') this.#now.push(hash(value))
    else if (Array.isArray(value)) {
      this.#now.push(value.length)
      for (let i = 0; i < value.length; i++) this.#visit(value[i])
    } else if (value && typeof value === 'object') {
      for (const key in value) this.#visit((value as Record<string, unknown>)[key])
    }
  }
}

function hash(text: string): number {
  let n = text.length
  for (let i = 0; i < text.length; i++) n = (Math.imul(n, 31) + text.charCodeAt(i)) | 0
  return n
}
