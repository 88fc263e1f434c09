import { unpaidPrizes } from './contest/contest.ts'
import type { ServerContext } from './context.ts'
import type { Search } from './match/search.ts'
import { inPieces } from './pieces.ts'
import type { Rooms } from './room/rooms.ts'
import { DAY, dayOf, HOUR, MINUTE, SECOND } from './time.ts'
import { removeReleased } from './upload/removal.ts'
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
    await context.mainThread.run('', () => context.transaction(work))
    context.flushPushes()
  }
}

async function cleanUp(context: ServerContext) {
  const { store } = context
  const now = context.now()
  for (const piece of [
    () => store.daily.deleteBefore(dayOf(now - 3 * DAY)),
    () => store.gifts.deleteExpired(now),
    // The last contest of a month has ended at most a month ago.
    () => store.contests.deleteRankingsBefore(now - 32 * DAY),
    () => store.replies.deleteBefore(now - HOUR),
  ])
    await inPieces(context, piece)

  let seen = 0
  const nextMatches = () => store.matches.ended(seen, now - 30 * DAY, 30, 100)
  for (let some = nextMatches(); some.length > 0; some = nextMatches()) {
    for (const { id, endTime, isForgotten } of some) {
      seen = endTime
      // Meanwhile somebody may have written a note about it.
      const deleteSome = () => (store.notes.showMatch(id) ? 0 : store.matches.deleteSome(id))
      if (isForgotten) await inPieces(context, deleteSome)
    }
    await new Promise(setImmediate)
  }
  // After a pause of months old guests may still be in the lists by which prizes are given just now.
  if (store.contests.due(now - 100 * DAY).length > 0) return
  // One at a time: to look through the friends of one may take long, and he may come back before it is his turn.
  const longAgo = now - 180 * DAY
  const nextGuest = (after: { id: string; activeTime: number }) => store.users.guestAway(after, longAgo)
  for (let guest = nextGuest({ id: '', activeTime: 0 }); guest; guest = nextGuest(guest)) {
    const { id, isAbandoned } = guest
    const isBack = () => context.linksOf(id).length > 0 || store.users.getOrThrow(id).tokenTime >= longAgo
    const deleteSome = () => (isBack() ? 0 : store.deleteSomeOfUser(id))
    if (isAbandoned) await inPieces(context, deleteSome)
    else await new Promise(setImmediate)
  }
  await inPieces(context, () => store.files.releaseUnused(now - DAY))
  await removeReleased(context)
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
