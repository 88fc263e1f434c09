import { unpaidPrizes } from './contest/contest.ts'
import type { ServerContext } from './context.ts'
import type { Search } from './match/search.ts'
import type { Rooms } from './room/rooms.ts'
import { DAY, dayOf, HOUR, MINUTE, SECOND } from './time.ts'
import { removeUpload } from './upload/removal.ts'
import { dropInvitesBefore } from './user/lobby.ts'

interface Job {
  every: number
  run: (context: ServerContext) => void | Promise<void>
}

/** Periodic jobs. */
const jobsOf = (rooms: Rooms, search: Search): Job[] => [
  {
    every: SECOND,
    run: context =>
      context.transaction(() => {
        search.watch()
        rooms.watchLive()
      }),
  },
  {
    every: MINUTE,
    run: async context => {
      context.transaction(() => dropInvitesBefore(context, context.now() - 7 * DAY))
      await oneByOne(context, rooms.abandoned())
      await oneByOne(context, unpaidPrizes(context))
    },
  },
  { every: HOUR, run: cleanUp },
]

/** Thousands of games or prizes may be due at once, and no player waits for all of them. */
async function oneByOne(context: ServerContext, works: Iterable<() => void>) {
  for (const work of works) {
    context.transaction(work)
    context.flushPushes()
    await new Promise(setImmediate)
  }
}

/** Works on a long list in batches, so that no player waits for the clean-up. */
async function inBatches<T>(context: ServerContext, next: () => T[], work: (one: T) => void) {
  for (let batch = next(); batch.length > 0; batch = next()) {
    context.transaction(() => batch.forEach(work))
    await new Promise(setImmediate)
  }
}
const BATCH_SIZE = 100

async function cleanUp(context: ServerContext) {
  const { store } = context
  const now = context.now()
  context.transaction(() => {
    store.daily.deleteBefore(dayOf(now - 3 * DAY))
    store.gifts.deleteExpired(now)
    // The last contest of a month has ended at most a month ago.
    store.contests.deleteRankingsBefore(now - 32 * DAY)
  })
  while (context.transaction(() => store.replies.deleteBefore(now - HOUR)) > 0)
    await new Promise(setImmediate)
  let seen = 0
  await inBatches(
    context,
    () => store.matches.ended(seen, now - 30 * DAY, 30, BATCH_SIZE),
    ({ id, endTime, isForgotten }) => {
      seen = endTime
      if (isForgotten) store.matches.delete(id)
    },
  )
  seen = 0
  await inBatches(
    context,
    () => store.users.abandonedGuests(seen, now - 180 * DAY, 1),
    ({ id, activeTime }) => {
      seen = activeTime
      if (context.linksOf(id).length === 0) store.deleteUser(id)
    },
  )
  for (const { name } of store.files.unusedBefore(now - DAY)) await removeUpload(context, name)
}

/** Polls the clock ten times a real second, so that a test's clock may jump. */
export function startJobs(context: ServerContext, rooms: Rooms, search: Search): () => void {
  const jobs = jobsOf(rooms, search)
  // All run at the start: some servers are never up for an hour.
  const done = jobs.map(() => 0)
  const running = new Set<Job>()
  const timer = setInterval(() => {
    for (const [i, job] of jobs.entries()) {
      // A clock that was set back is no reason to wait until it has caught up.
      if (Math.abs(context.now() - done[i]) < job.every || running.has(job)) continue
      done[i] = context.now()
      running.add(job)
      Promise.resolve()
        .then(() => job.run(context))
        .catch(error => context.settings.log(`a job failed: ${error?.stack ?? error}`))
        .finally(() => running.delete(job))
    }
    context.flushPushes()
  }, 100)
  return () => clearInterval(timer)
}
