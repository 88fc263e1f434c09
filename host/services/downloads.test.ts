/*
 * Checks when Downloads asks again, when it gives up and when a waiting player hears of it. The
 * clock is simulated: settle lets all pending work run and then jumps to the next sleeper, so half
 * a minute of pauses passes at once. Meanwhile watch plays the page, with a player who misses
 * something all the time.
 */
import { expect, test } from 'vitest'
import { Downloads } from './downloads.ts'

/** A network that gives these answers in turn, and a clock that goes on as soon as everything waits for it. */
function network(...answers: (number | 'lost' | 'silent')[]) {
  const asked: number[] = []
  const notices: [at: number, isWaiting: boolean][] = []
  let now = 0
  const sleepers: { at: number; wake: () => void }[] = []
  const sleep = (ms: number) => new Promise<void>(wake => sleepers.push({ at: now + ms, wake }))
  const downloads = new Downloads({
    async fetch(_, signal) {
      // push returns the new length, so the first request gets answer 0.
      const answer = answers[asked.push(now) - 1]
      if (answer === 'lost') throw new TypeError('Failed to fetch')
      if (answer === 'silent')
        await new Promise((_, fail) => signal.addEventListener('abort', () => fail(signal.reason)))
      return new Response('text', { status: Number(answer) })
    },
    now: () => now,
    sleep,
  })
  async function watch() {
    for (;;) {
      await sleep(1000)
      const isWaiting = downloads.checkWaiting(() => true)
      // Only changes are noted; before the first one the page counts as not waiting.
      if (isWaiting !== (notices.at(-1)?.[1] ?? false)) notices.push([now, isWaiting])
    }
  }
  void watch()
  async function settle<T>(work: Promise<T>) {
    let isOver = false
    const result = work.then(
      value => value,
      (error: Error) => error,
    )
    void result.then(() => {
      isOver = true
    })
    for (;;) {
      // Lets promise steps finish first, or the clock could pass a sleeper that is not in the list
      // yet.
      await new Promise(setImmediate)
      if (isOver) return result
      sleepers.sort((a, b) => a.at - b.at)
      const next = sleepers.shift()!
      now = next.at
      next.wake()
    }
  }
  return { downloads, asked, notices, settle, sleep }
}

test('a lost file is asked for until it comes, and after some seconds the player hears of it', async () => {
  const { downloads, asked, notices, settle, sleep } = network('lost', 503, 'lost', 'lost', 'lost', 200)
  const answer = await settle(downloads.file('a'))
  expect(await (answer as Response).text()).toBe('text')
  // The pauses are 1, 3, 9, 9 and 9 seconds.
  expect(asked).toEqual([0, 1000, 4000, 13_000, 22_000, 31_000])
  expect(notices).toEqual([[4000, true]])
  // The file arrives before the check of that same second has run; this gives the check its turn.
  await settle(sleep(1000))
  expect(notices[1]).toEqual([31_000, false])
})

test.each([
  ['does not exist', [404], false, [0], []],
  ['is wanted by a player who waits', Array(9).fill('lost'), true, [0, 1000, 4000, 13_000], [4000]],
  ['comes over a dead connection', ['silent', 200], false, [0, 11_000], [4000]],
])('a file that %s', async (_, answers, givesUp, times, noticed) => {
  const { downloads, asked, notices, settle } = network(...answers)
  const answer = await settle(downloads.file('a', givesUp))
  // The silent request is aborted at 10,000 and repeated after the first pause of 1000, hence
  // 11,000.
  expect(asked).toEqual(times)
  expect(answer instanceof Error).toBe(answers.at(-1) !== 200)
  expect(notices.map(([at]) => at)).toEqual(noticed)
})
