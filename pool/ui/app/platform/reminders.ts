import type { Page } from '#host/types.ts'

const DAYS = [0, 1, 2, 3, 4, 5, 6, 7]
const WEEKS = [2, 3, 4, 5, 6, 7, 8]
const DAY_S = 86_400
/** Hour of the evening reminder. */
const EVENING = 21
const CASH_KEY = 'GrowthCashDone'
/** Shortest delay worth a notification, s. */
const MIN_DELAY = 15

/** Keys of all reminders that this or an earlier version may have scheduled. */
const OLD_KEYS = [
  ...[2, 4, 6, 8].map(n => `DAY_${n}`),
  ...DAYS.flatMap(n => ['12', '18', '21'].map(hour => `DAY_${n}_${hour}`)),
  ...WEEKS.map(n => `WEEK_${n}`),
]

const notification = (interval: number, message: string, todokey: string) => ({
  interval,
  message,
  action: 'Open',
  todokey,
  userdata: '',
})

/** Schedules an evening reminder for each of the next days, with one of these texts. It replaces the earlier ones. */
export function remindDaily(page: Page, texts: readonly string[]) {
  const { PushService, now, random } = page.tqz
  if (!PushService) return
  PushService.cancelLocals(OLD_KEYS)
  PushService.registerRemote()
  const time = now()
  const evening = new Date(time)
  evening.setHours(EVENING, 0)
  const first = Math.trunc((evening.getTime() - time) / 1000)
  for (const n of DAYS) {
    const interval = first + n * DAY_S
    const text = texts[Math.floor(random() * texts.length)] ?? ''
    if (interval > 0) PushService.scheduleLocal(notification(interval, text, `DAY_${n}_${EVENING}`))
  }
}

/** Schedules a push notification for when the free cash has refilled. */
export function remindOfCash(page: Page, seconds: number, text: string) {
  const { PushService } = page.tqz
  if (!PushService || !(seconds >= MIN_DELAY)) return
  PushService.cancelLocals([CASH_KEY])
  PushService.scheduleLocal(notification(seconds, text, CASH_KEY))
}

/** Schedules a push notification for when the free gems are back. */
export function remindOfGems(page: Page, seconds: number, text: string) {
  const { PushService } = page.tqz
  PushService?.registerRemote()
  PushService?.scheduleLocal(notification(seconds, text, 'GEM_GIFT'))
}
