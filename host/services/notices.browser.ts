/*
 * Keeps local notices as one JSON list in the store, with a timer for each, so that a reload can
 * take them up again. Scheduling writes the list before it starts the timer. A timer that fires
 * removes its entry, then hands the notice to the traced callback on a visible page, or shows it
 * through the browser on a hidden one if the player has allowed that.
 */
import type { Base } from './base.ts'
import { fromJSON } from './json.ts'
import type { LocalNotice, PushService } from './types.ts'

interface Scheduled {
  notice: LocalNotice
  /** ms since 1970 */
  due: number
}
const [TABLE, GROUP, KEY] = ['device', '', 'notices'] as const

/** Notices of a page that is open; undefined where the browser shows none. */
export function browserNotices({ calls, clock, store }: Base): PushService | undefined {
  if (typeof Notification === 'undefined') return undefined
  const handles = new Map<string, number>()
  let trace: ((notice: LocalNotice) => void) | null = null

  const all = () => fromJSON<Scheduled[]>(String(store.read(TABLE, GROUP, KEY) ?? '')) ?? []
  const save = (list: Scheduled[]) => store.write(TABLE, GROUP, KEY, list.length ? JSON.stringify(list) : '')

  const schedule = ({ notice, due }: Scheduled) => {
    const fire = () => {
      // Removed first, so that a notice that has fired is not scheduled again by the next page.
      save(all().filter(scheduled => scheduled.notice.todokey !== notice.todokey))
      if (!document.hidden) trace?.(notice)
      else if (Notification.permission === 'granted') show(notice)
    }
    handles.set(notice.todokey, clock.setTimeout(due - clock.now, fire, service, service))
  }
  const service: PushService = {
    registerRemote() {
      if (Notification.permission !== 'default' || store.read(TABLE, GROUP, 'asked')) return
      const ask = () => {
        store.write(TABLE, GROUP, 'asked', '1')
        Notification.requestPermission().catch(() => {})
      }
      // The question waits for a tap, since browsers may ignore it without one; the stored mark
      // keeps later calls from asking again.
      addEventListener('pointerup', ask, { once: true })
    },
    getRemoteToken: () => '',
    setBadge(n) {
      navigator.setAppBadge?.(n).catch(() => {})
    },
    scheduleLocal(notice) {
      // A key has one notice at a time: a new one replaces the old one and its timer.
      service.cancelLocal(notice.todokey)
      // The interval is in seconds: 60 is due 60,000 ms from now.
      const scheduled = { notice, due: clock.now + notice.interval * 1000 }
      save([...all(), scheduled])
      schedule(scheduled)
    },
    cancelLocal(key) {
      clock.clear(handles.get(key))
      save(all().filter(({ notice }) => notice.todokey !== key))
    },
    cancelLocals(keys) {
      for (const key of keys) service.cancelLocal(key)
    },
    startTrace(func, obj) {
      trace = notice => calls.run('a notice', func, obj, notice)
    },
  }
  // Notices that were due while no page was open are dropped.
  const left = all().filter(({ due }) => due > clock.now)
  save(left)
  for (const scheduled of left) schedule(scheduled)
  return service
}

function show({ message }: LocalNotice) {
  try {
    const shown = new Notification(message)
    shown.onclick = () => {
      window.focus()
      shown.close()
    }
  } catch {
    // Some phones show notices of installed pages only.
  }
}
