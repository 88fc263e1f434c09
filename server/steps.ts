/** Goes through everything in a set again and again, a part in each step. What is added meanwhile waits for the next time. */
export function* inSteps<T>(all: ReadonlySet<T>, steps: number): Generator<readonly T[], never> {
  for (;;) {
    const now = [...all]
    const size = Math.ceil(now.length / steps)
    for (let at = 0; at < steps; at++) yield now.slice(at * size, (at + 1) * size)
  }
}
