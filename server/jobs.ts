import { payPrizes } from './contest/contest.ts'
import type { ServerContext } from './context.ts'
import type { Search } from './match/search.ts'
import type { Rooms } from './room/rooms.ts'
import { DAY, dayOf, HOUR, MINUTE, SECOND } from './time.ts'
import { removeReleased } from './upload/removal.ts'
import { dropInvitesBefore } from './user/lobby.ts'

/** A job in small steps. Each is a transaction of its own, and players' messages are handled in between. */
type Work = Iterable<() => void>

interface Job {
  every: number
  work: (context: ServerContext) => Work
}

const jobsOf = (rooms: Rooms, search: Search): Job[] => [
  {
    every: SECOND,
    *work() {
      yield* search.overdue()
      yield* rooms.overdue()
    },
  },
  {
    every: MINUTE,
    *work(context) {
      yield () => dropInvitesBefore(context, context.now() - 7 * DAY)
      yield* rooms.abandoned()
      for (const { tag } of context.store.contests.due(context.now()))
        yield* untilNone(context, () => payPrizes(context, tag))
    },
  },
  { every: HOUR, work: cleanUp },
]

/** Repeats a step until it returns 0, for nothing left to do. If the step fails, the rest waits for the next run. */
function* untilNone(context: ServerContext, doSome: () => number): Work {
  let done = 1
  while (done > 0)
    yield () => {
      context.onRollback(() => {
        done = 0
      })
      done = doSome()
    }
}

function* cleanUp(context: ServerContext): Work {
  const { store } = context
  const now = context.now()
  for (const [owner, log] of store.lines.takeGrown()) yield () => store.lines.shorten(owner, log)
  yield* untilNone(context, () => store.daily.deleteBefore(dayOf(now - 3 * DAY)))
  yield* untilNone(context, () => store.gifts.deleteExpired(now))
  // Players can still look at the last month's ranking.
  yield* untilNone(context, () => store.contests.deleteRankingsBefore(now - 32 * DAY))
  yield* untilNone(context, () => store.replies.deleteBefore(now - HOUR))
  let endTime = 0
  yield* untilNone(context, () => {
    endTime = store.matches.deleteForgotten(endTime, now - 30 * DAY, 30)
    return endTime
  })
  // When the server was off for months, old guests may still be due for prizes. They stay until all have been paid.
  if (store.contests.due(now - 100 * DAY).length === 0) yield* deleteGuests(context, now - 180 * DAY)
  yield* untilNone(context, () => store.files.releaseUnused(now - DAY))
  yield () => context.afterCommit(() => void removeReleased(context))
}

/** Deletes guests who have not been online since a time, and who have no friends, running matches or invitations. */
function* deleteGuests(context: ServerContext, since: number): Work {
  const { store } = context
  let guest = store.users.guestAway({ id: '', activeTime: 0 }, since)
  for (; guest; guest = store.users.guestAway(guest, since)) {
    const { id, isAbandoned } = guest
    const isBack = context.linksOf(id).length > 0 || store.users.getOrThrow(id).tokenTime >= since
    yield () => isAbandoned && !isBack && store.deleteUser(id)
  }
}

/** Starts the periodic jobs. The clock is checked ten times a second of real time, because a test's clock can jump. */
export function startJobs(context: ServerContext, rooms: Rooms, search: Search): () => void {
  const jobs = jobsOf(rooms, search)
  // All jobs run at the start, since some servers are never up for an hour.
  const done = jobs.map(() => 0)
  const running = new Set<Job>()
  let isStopped = false

  const failed = (error: unknown) => context.settings.log(`a job failed: ${(error as Error)?.stack ?? error}`)

  async function run(job: Job) {
    for (const piece of job.work(context)) {
      try {
        context.transaction(piece)
      } catch (error) {
        failed(error)
      }
      context.flushPushes()
      await new Promise(setImmediate)
      if (isStopped) return
    }
  }

  const timer = setInterval(() => {
    for (const [i, job] of jobs.entries()) {
      // If the clock was set back, a job must not wait until it has caught up.
      if (Math.abs(context.now() - done[i]) < job.every || running.has(job)) continue
      done[i] = context.now()
      running.add(job)
      run(job)
        .catch(failed)
        .finally(() => running.delete(job))
    }
  }, 100)
  return () => {
    isStopped = true
    clearInterval(timer)
  }
}
