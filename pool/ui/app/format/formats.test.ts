/*
 * Checks the text formatters against a clock fixed at noon on 1 March 2024, with Chinese or
 * English texts as the case needs. Many inputs sit right beside a limit where the wording changes,
 * so a limit that moves gives a wrong text. Times are built from local parts because the
 * formatters read local hours back.
 */
import { expect, test } from 'vitest'
import type { Page } from '#host/types.ts'
import { appTexts } from '#pool/txt/app.ts'
import { chs, en } from '#pool/txt/language.ts'
import { TextFormats } from './formats.ts'

/**
 * `month` counts from 1 and comes last, so `at(29, 23, 0, 2)` is 23:00 on 29 February, the leap
 * day before `noon`.
 */
const at = (day: number, hour = 0, minute = 0, month = 3) =>
  new Date(2024, month - 1, day, hour, minute).getTime()
const noon = at(1, 12)
const formats = (say: typeof en) =>
  new (class extends TextFormats {})({
    cssLib: { txt: appTexts(say, '') },
    tqz: { now: () => noon },
  } as unknown as Page)
const [cn, english] = [formats(chs), formats(en)]

// The two texts leave "yesterday" at different ages: 28 February 13:00 is 47 hours back, within
// the 48 of `seen` but past the 24 of `said`. Exactly 24 hours still reads as yesterday in both.
test.each([
  [undefined, '--', '刚刚'],
  [noon - 59_999, '刚刚', '上午11:59'],
  [noon - 60_000, '11:59', '上午11:59'],
  [noon + 60_000, '刚刚', '中午12:01'],
  [at(1, 0, 5), '0:05', '夜里0:05'],
  [at(1, 4), '4:00', '凌晨4:00'],
  [at(29, 23, 0, 2), '昨天', '昨天23:00'],
  [at(29, 12, 0, 2), '昨天', '昨天12:00'],
  [at(28, 13, 0, 2), '昨天', '2月28日13:00'],
  [at(5, 8, 0, 2), '2024/02/05', '2月5日8:00'],
])('a time %s reads %s where somebody was seen, %s where something was said', (time, seen, said) => {
  expect([cn.getLoginTimeText(time), cn.getTimeText(time)]).toEqual([seen, said])
})

// The rough text drops minutes from one day on, but below that it keeps even a zero, hence "1
// hour0 minute".
test.each([
  [59_999, 'Less than 1 minute', 'Less than 1 minute'],
  [3_600_000, '1 hour', '1 hour0 minute'],
  [90_060_000, '1 day1 hour1 minute', '1 day1 hour'],
])('%s ms are %s, roughly %s', (ms, exact, rough) => {
  expect([english.getDeltaTimeText(ms), english.getDeltaTimeText(ms, 1)]).toEqual([exact, rough])
})

test('clips, birthdays and signs', () => {
  expect([5, 60, 75].map(english.getFormatVoiceTime)).toEqual(['5″', '1′', '1′15″'])
  expect(english.getFMTBirthdayFromVo(english.getFMTBirthdayVo())).toBe('1980-1-1')
  expect([english.getAgeByBirthday('1990-12-31'), english.getAgeByBirthday('')]).toEqual([34, 0])
  expect(english.getFormatBirthday(new Date(noon), '/')).toBe('2024/3/1')
  // Day 19 is below 20 and picks index 0, while 22 December reaches index 12, so the list of signs
  // has to repeat Cap at its end.
  const signs = ['1990-1-19', '1990-1-20', '1990-12-21', '1990-12-22', '']
  expect(signs.map(day => english.getZodiacByBirthday(day))).toEqual(['Cap', 'Aqr', 'Sgr', 'Cap', '--'])
})

test('distances are formatted coarsely', () => {
  const from = [31, 121]
  expect(english.getDistanceVal(from, [32, 121])).toBeCloseTo(111.3195, 4)
  // The steps north are about 0, 33, 111 and 1113 km.
  const texts = [[31, 121], [31.3, 121], [32, 121], [41, 121], null].map(to => english.getDistance(from, to))
  const near = [null, [0, 0], [900, 1300]].map(to => cn.getDistance222([0, 0], to))
  expect(near).toEqual(['--', '10米以内', '2公里以内'])
  expect(texts).toEqual(['<10km', '<50km', '<1000km', '>1000km', ''])
})
