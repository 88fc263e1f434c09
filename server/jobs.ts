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

async function cleanUp(hall: Hall) {
  const { store, files } = hall
  const now = hall.now()
  hall.change(() => {
    store.daily.deleteBefore(dayOf(now - 3 * DAY))
    store.gifts.deleteExpired(now)
    for (const id of store.matches.forgotten(now - 30 * DAY, now - 62 * DAY, 30, 500))
      store.matches.delete(id)
    for (const id of store.users.lostGuests(now - 180 * DAY, 200)) store.users.delete(id)
  })
  for (const { name, kind } of store.files.unusedBefore(now - DAY)) {
    const endings = kind === 'wav' ? ['.wav'] : pictureTags(kind).map(tag => `${tag}.jpg`)
    for (const ending of endings) await files.delete(name + ending)
    hall.change(() => store.files.delete(name))
  }
}

/** Looks at the clock ten times a real second, so that a test's clock may jump. */
export function startJobs(hall: Hall, rooms: Rooms, search: Search): () => void {
  const jobs = jobsOf(rooms, search)
  const due = jobs.map(job => hall.now() + job.every)
  const running = new Set<Job>()
  const timer = setInterval(() => {
    for (const [i, job] of jobs.entries()) {
      if (hall.now() < due[i] || running.has(job)) continue
      due[i] = hall.now() + job.every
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
