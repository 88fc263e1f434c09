/**
 * Longest reply in characters, since writing it takes some ms. For more, the client asks again from the last entry that
 * it has got.
 */
const MAX_REPLY = 256 * 1024

/** The first entries that fit into one reply, and at least one. */
export function firstThatFit<T>(entries: Iterable<T>): T[] {
  const fitting: T[] = []
  let left = MAX_REPLY
  for (const entry of entries) {
    left -= JSON.stringify(entry).length
    if (left < 0 && fitting.length > 0) break
    fitting.push(entry)
  }
  return fitting
}
