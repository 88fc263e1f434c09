/** Characters of one reply, which takes some ms to write; whoever needs more asks on after the last entry that he has got. */
const MAX_REPLY = 256 * 1024

/** The first entries that fit into a reply together, and one in any case. */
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
