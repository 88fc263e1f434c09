import { settleContests } from './contest/contest.ts'
import { DAY, dayOf, HOUR, MINUTE, SECOND } from './days.ts'
import type { Hall } from './hall.ts'
import type { Search } from './match/search.ts'
import type { Rooms } from './room/rooms.ts'
import { pictureTags } from './upload/pictures.ts'
import { dropInvitesBefore } from './user/lobby.ts'

interface Job {
  every: number
  run: (hall: Hall) => void | Promise<void>
}

/** What happens by the clock alone. */
const jobsOf = (rooms: Rooms, search: Search): Job[] => [
  {
    every: SECOND,
    run: hall =>
      hall.change(() => {
        rooms.watchLive()
        search.watch()
      }),
  },
  {
    every: MINUTE,
    run: hall =>
      hall.change(() => {
        dropInvitesBefore(hall, hall.now() - 7 * DAY)
        rooms.watchTurns()
        rooms.watchContests()
        settleContests(hall)
      }),
  },
  { every: HOUR, run: cleanUp },
]

/** Works on a long list in parts, so that no player waits for the clean-up. */
async function inParts<T>(hall: Hall, next: () => T[], work: (one: T) => void) {
  for (let part = next(); part.length > 0; part = next()) {
    hall.change(() => part.forEach(work))
    await new Promise(setImmediate)
  }
}
const PART = 100

async function cleanUp(hall: Hall) {
  const { store, files } = hall
  const now = hall.now()
  hall.change(() => {
    store.answers.deleteBefore(now - HOUR)
    store.daily.deleteBefore(dayOf(now - 3 * DAY))
    store.gifts.deleteExpired(now)
    // The last contest of a month has ended at most a month ago.
    store.contests.forget(now - 32 * DAY)
  })
  let seen = 0
  await inParts(
    hall,
    () => store.matches.ended(seen, now - 30 * DAY, 30, PART),
    ({ id, endTime, isForgotten }) => {
      seen = endTime
      if (isForgotten) store.matches.delete(id)
    },
  )
  seen = 0
  await inParts(
    hall,
    () => store.users.lostGuests(seen, now - 180 * DAY, PART),
    ({ id, activeTime }) => {
      seen = activeTime
      if (hall.linksOf(id).length === 0) store.forget(id)
    },
  )
  for (const { name, kind } of store.files.unusedBefore(now - DAY)) {
    const endings = kind === 'wav' ? ['.wav'] : pictureTags(kind).map(tag => `${tag}.jpg`)
    for (const ending of endings) await files.delete(name + ending)
    hall.change(() => store.files.delete(name))
  }
}

/** Looks at the clock ten times a real second, so that a test's clock may jump. */
export function startJobs(hall: Hall, rooms: Rooms, search: Search): () => void {
  const jobs = jobsOf(rooms, search)
  // All run at the start: some servers are never up for an hour.
  const done = jobs.map(() => 0)
  const running = new Set<Job>()
  const timer = setInterval(() => {
    for (const [i, job] of jobs.entries()) {
      // A clock that was set back is no reason to wait until it has caught up.
      if (Math.abs(hall.now() - done[i]) < job.every || running.has(job)) continue
      done[i] = hall.now()
      running.add(job)
      Promise.resolve()
        .then(() => job.run(hall))
        .catch(error => hall.settings.log(`a job failed: ${error?.stack ?? error}`))
        .finally(() => running.delete(job))
    }
    hall.tell()
  }, 100)
  return () => clearInterval(timer)
}
