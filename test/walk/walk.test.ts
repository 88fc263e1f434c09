/** `STEPS=5000 MINUTES=60` is the long run; `SEED` takes other ways. */
import { expect, test } from 'vitest'
import { type Visitor, Walker } from './walker.ts'

const STEPS = Number(process.env.STEPS ?? 250)
const MINUTES = Number(process.env.MINUTES ?? 2)
const SEED = Number(process.env.SEED ?? 1)
/**
 * Any STEPS makes the run long, even a small number; MINUTES alone does not.
 */
const IS_LONG = !!process.env.STEPS

const LANGUAGES = ['CN', 'TW', 'EN'] as const
/**
 * With three languages and three accounts, SEED 1 gives the seeds 10 to 18 and SEED 2 starts at
 * 20, so no two visitors share one.
 */
const ACCOUNTS = ['guest', 'member', 'offline'] as const
/** The short run has each language and each kind of account once. */
const visitors: Visitor[] = LANGUAGES.flatMap((language, i) =>
  ACCOUNTS.map((account, j) => ({ language, account, seed: SEED * 10 + i * 3 + j })).filter(
    (_, j) => IS_LONG || i === j,
  ),
)

/**
 * The walker must be home before memory is checked, since open screens would count as kept. Faults
 * are compared only after the close, so a failing walk still ends its server.
 */
async function walk(visitor: Visitor, run: (walker: Walker) => Promise<void>) {
  const walker = await Walker.start(visitor)
  try {
    await run(walker)
    await walker.goHome()
    await walker.checkMemory()
  } finally {
    await walker.close()
  }
  if (IS_LONG) console.log(visitor, [...walker.places].sort().join(', '))
  expect([...walker.faults].map(([fault, steps]) => `${fault}\n  ${steps}`).join('\n\n')).toBe('')
}

test.for(visitors)('every control works: $language, $account', { timeout: STEPS * 500 }, visitor =>
  walk(visitor, async walker => {
    for (let i = 0; i < STEPS; i++) await walker.explore()
  }),
)

test.for(visitors)(
  'random touches break nothing: $language, $account',
  { timeout: MINUTES * 60_000 },
  visitor =>
    walk(visitor, async walker => {
      // The end is set on the game's clock, while the test's timeout runs in real time.
      const end = walker.h.tqz.now() + MINUTES * 60_000
      while (walker.h.tqz.now() < end) await walker.stumble()
    }),
)
