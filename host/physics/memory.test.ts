import { expect, test } from 'vitest'
import { poolTable, rack } from './fixture/pool.ts'
import { addTrigger, copyField, makeField, strike, tick } from './index.ts'

/**
 * One boxed number per step would be 38 kB. A garbage collection spoils a single measurement, so the median is
 * used.
 */
const MAX_BYTES = 20_000
/** ms */
const JIT_TIMEOUT = 15_000

test('a tick allocates nothing', async () => {
  const start = poolTable()
  rack(start)
  addTrigger(start, {
    pos: [60, 52, 0.55],
    sim: { cld_grp: 1024, cld_msk: 516, shape: { type: 'ball', r: 0.7 } },
  })
  strike(start, start.balls[0], [0, 0, 0], [0, 0, 0])
  tick(start)
  const f = makeField(15)
  const listener = { contact() {}, touch() {}, struck() {}, rest() {} }
  /** Bytes allocated by 600 ticks of a break. */
  const breakOff = (k: number) => {
    copyField(f, start)
    f.listener = listener
    strike(f, f.balls[0], [22, 0.1 * (k % 10), k % 3], [0, 0, 0])
    const before = process.memoryUsage().heapUsed
    for (let n = 0; n < 600; n++) tick(f)
    return process.memoryUsage().heapUsed - before
  }
  const medianBytes = () => Array.from({ length: 31 }, (_, k) => breakOff(k)).sort((a, b) => a - b)[15]
  // Before the JIT has optimized the code it boxes numbers, and a busy machine optimizes late.
  let left = medianBytes()
  for (const start = performance.now(); left >= MAX_BYTES && performance.now() - start < JIT_TIMEOUT; ) {
    await new Promise(done => setTimeout(done, 50))
    left = medianBytes()
  }
  expect(left).toBeLessThan(MAX_BYTES)
})
