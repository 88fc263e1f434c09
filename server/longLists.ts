import { limits } from './limits.ts'

/** The first entries that fit into one reply, and at least one. */
export function firstThatFit<T>(entries: Iterable<T>): T[] {
  const fitting: T[] = []
  let left = limits.reply
  for (const entry of entries) {
    left -= JSON.stringify(entry).length
    if (left < 0 && fitting.length > 0) break
    fitting.push(entry)
  }
  return fitting
}
