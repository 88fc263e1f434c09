/*
 * Builds the wording for dates, times of day, spans and distances. `count` and `clock` turn the
 * words of a unit or a part of the day into a formatter, and `time` combines such formatters with
 * texts written out in full. Nothing here computes or rounds: callers pass finished numbers, and
 * minutes as a string that is already padded, such as "05".
 */
import { type Say, s } from '../language.ts'

/** A number with its unit. */
export const count = (t: Say, cn: string, en: string, tw = cn) =>
  t(
    (n: number) => `${n}${cn}`,
    n => `${n}${en}${s(n)}`,
    n => `${n}${tw}`,
  )

/** A time of the day. Chinese begins with the part of the day; English has 24 hours, as all other times have. */
const clock = (t: Say, cn: string, tw = cn) =>
  t(
    (hour: number, minutes: string) => `${cn}${hour}:${minutes}`,
    (hour, minutes) => `${hour}:${minutes}`,
    (hour, minutes) => `${tw}${hour}:${minutes}`,
  )

/**
 * The caller picks the part of the day: `夜里hm(0, '05')` gives "夜里0:05", and "0:05" in English.
 * English units begin with a space because `count` joins number and unit directly, so `d天(2)`
 * gives "2 days".
 */
export const time = (t: Say) => ({
  日期: t('日期', 'Date'),
  刚刚: t('刚刚', 'Just now', '剛剛'),
  昨天: t('昨天', 'Yesterday'),
  ydhm: t(
    (month: number, day: number, hour: number, minutes: string) => `${month}月${day}日${hour}:${minutes}`,
    (month, day, hour, minutes) => `${month}-${day} ${hour}:${minutes}`,
  ),
  昨天hm: t(
    (hour: number, minutes: string) => `昨天${hour}:${minutes}`,
    (hour, minutes) => `Yesterday ${hour}:${minutes}`,
  ),
  m分钟前: t(
    (m: number) => `${m}分钟前`,
    m => `${m} minute${s(m)} ago`,
    m => `${m}分鐘前`,
  ),
  夜里hm: clock(t, '夜里', '夜裡'),
  凌晨hm: clock(t, '凌晨'),
  早上hm: clock(t, '早上'),
  上午hm: clock(t, '上午'),
  中午hm: clock(t, '中午'),
  下午hm: clock(t, '下午'),
  傍晚hm: clock(t, '傍晚'),
  晚上hm: clock(t, '晚上'),
  小于1分钟: t('小于1分钟', 'Less than 1 minute', '小於1分鐘'),
  d天: count(t, '天', ' day'),
  h小时: count(t, '小时', ' hour', '小時'),
  m分钟: count(t, '分钟', ' minute', '分鐘'),
  m秒: count(t, '秒', ' second'),
})

/**
 * Distances are bounds: for 5, `km内` gives "<5km" and `km外` gives ">5km" in English.
 */
export const distance = (t: Say) => ({
  km内: t(
    (km: number) => `${km}km内`,
    km => `<${km}km`,
    km => `${km}km內`,
  ),
  km外: t(
    (km: number) => `${km}km外`,
    km => `>${km}km`,
  ),
})
