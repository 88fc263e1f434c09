import type { Flag } from '#host/hud/types.ts'
import { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import { DAY, HOUR, MINUTE, midnight } from '#pool/data/time.ts'
import type { AppTopics } from '../usage/usage.ts'

/** Radius of the earth, km. */
const EARTH_RADIUS = 6378.137
/** First day of each month that belongs to the next star sign. */
const ZODIAC_DAY = [20, 19, 21, 21, 21, 22, 23, 23, 23, 23, 22, 22]

/** First hour of each part of the day; before the first one it is night. */
const DAY_PARTS = [
  [23, '夜里hm'],
  [19, '晚上hm'],
  [17, '傍晚hm'],
  [13, '下午hm'],
  [12, '中午hm'],
  [8, '上午hm'],
  [5, '早上hm'],
  [3, '凌晨hm'],
] as const

const two = (n: number) => String(n).padStart(2, '0')

interface Birthday {
  year: number
  /** Month, from 1. */
  month: number
  day: number
}
/** Latitude and longitude, degrees. */
type Place = readonly number[]

const radians = (degrees: number) => (degrees * Math.PI) / 180
const haversine = (angle: number) => Math.sin(angle / 2) ** 2

/** How all screens format times, ages and distances. */
export abstract class TextFormats extends dataViewHub<AppTopics> {
  get #txt() {
    return this.page.cssLib.txt
  }
  get #now() {
    return this.page.tqz.now()
  }

  // ------------------------------------------------------------------------------------------- times

  /** Text for when somebody was last seen. */
  getLoginTimeText(time?: number | null): string {
    if (!time) return '--'
    const now = this.#now
    const date = new Date(time)
    if (now - time < MINUTE) return this.#txt.time.刚刚
    if (now - time > 2 * DAY)
      return `${date.getFullYear()}/${two(date.getMonth() + 1)}/${two(date.getDate())}`
    if (midnight(time) < midnight(now)) return this.#txt.time.昨天
    return `${date.getHours()}:${two(date.getMinutes())}`
  }
  /** Text for when something was said or done. */
  getTimeText(time?: number | null): string {
    const { time: txt } = this.#txt
    if (!time) return txt.刚刚
    const now = this.#now
    const date = new Date(time)
    const hour = date.getHours()
    const minutes = two(date.getMinutes())
    if (now - time > DAY) return txt.ydhm(date.getMonth() + 1, date.getDate(), hour, minutes)
    if (midnight(time) < midnight(now)) return txt.昨天hm(hour, minutes)
    const part = DAY_PARTS.find(([from]) => hour >= from)?.[1] ?? '夜里hm'
    return txt[part](hour, minutes)
  }
  /** Text for a length of time in ms. With `blur` it has minutes only below one day. Uncalled. */
  getDeltaTimeText(delta: number, blur?: Flag): string {
    const { time: txt } = this.#txt
    if (delta < MINUTE) return txt.小于1分钟
    const days = Math.floor(delta / DAY)
    const hours = Math.floor((delta % DAY) / HOUR)
    const minutes = Math.floor((delta % HOUR) / MINUTE)
    const showsMinutes = blur ? days === 0 : minutes > 0
    return (
      (days > 0 ? txt.d天(days) : '') +
      (hours > 0 ? txt.h小时(hours) : '') +
      (showsMinutes ? txt.m分钟(minutes) : '')
    )
  }
  /** Text for the length of a voice clip in seconds. */
  getFormatVoiceTime(seconds: number): string {
    if (seconds < 60) return `${seconds}″`
    const rest = seconds % 60
    return `${Math.floor(seconds / 60)}′${rest ? `${rest}″` : ''}`
  }

  // --------------------------------------------------------------------------------------- birthdays

  /** Splits a birthday like "1990-5-17" into its parts. */
  getFMTBirthdayVo(birthday?: string | null): Birthday {
    const parts = birthday ? birthday.split('-').map(part => Number.parseInt(part, 10)) : []
    const [year = 1980, month = 1, day = 1] = parts
    return { year, month, day }
  }
  getFMTBirthdayFromVo({ year, month, day }: Birthday) {
    return `${year}-${month}-${day}`
  }
  /** Uncalled. */
  getFormatBirthday(date: Date, separator = '-') {
    return [date.getFullYear(), date.getMonth() + 1, date.getDate()].join(separator)
  }
  /** Age as the difference of the years, whatever the month and the day. */
  getAgeByBirthday(birthday?: string | null): number {
    return birthday ? new Date(this.#now).getFullYear() - this.getFMTBirthdayVo(birthday).year : 0
  }
  getZodiacByBirthday(birthday?: string | null): string {
    if (!birthday) return '--'
    const { month, day } = this.getFMTBirthdayVo(birthday)
    return this.#txt.ZODIAC[day < (ZODIAC_DAY[month - 1] ?? 0) ? month - 1 : month] ?? '--'
  }

  // --------------------------------------------------------------------------------------- distances

  /** Distance in km, to four decimals; "" when a place is unknown. */
  getDistanceVal(from?: Place | null, to?: Place | null): number | '' {
    if (!from || !to) return ''
    const [lat1 = 0, lon1 = 0] = from.map(radians)
    const [lat2 = 0, lon2 = 0] = to.map(radians)
    const h = haversine(lat1 - lat2) + Math.cos(lat1) * Math.cos(lat2) * haversine(lon1 - lon2)
    const km = 2 * EARTH_RADIUS * Math.asin(Math.sqrt(Math.min(1, h)))
    return Math.round(km * 10_000) / 10_000
  }
  /** Text for a distance. It is coarse on purpose, so that nobody can be located by it. */
  getDistance(from?: Place | null, to?: Place | null): string {
    const { distance: txt } = this.#txt
    const km = this.getDistanceVal(from, to)
    if (km === '') return ''
    const within = [10, 50, 1000].find(limit => km <= limit)
    return within ? txt.km内(within) : txt.km外(1000)
  }
  /** Text for the distance between two points on a plane, in m. Uncalled. */
  getDistance222(from?: Place | null, to?: Place | null): string {
    if (!from || !to) return '--'
    const [x1 = 0, y1 = 0] = from
    const [x2 = 0, y2 = 0] = to
    const m = Math.hypot(x1 - x2, y1 - y2)
    return m < 1000
      ? `${Math.max(10, Math.ceil(m / 100))}米以内`
      : `${Math.max(1, Math.ceil(m / 1000))}公里以内`
  }
}
