/*
 * Checks the cards, maps and adviser texts of the legacy campaigns, and the stage lists of the
 * unlisted ones, against fixed expected values. Small helpers stand in for the app and for an
 * adviser with progress, so the card functions run without a real page. Several tests address runs
 * by index, so adding or removing a run in a card means adjusting them.
 */
import { expect, test } from 'vitest'
import type { TextRun } from '#host/hud/types.ts'
import { botInfoFunc, botTalkFunc, curBotFunc } from './adviserCards.ts'
import { ZellGame_en } from './challengers.ts'
import type { Adviser, LegacyStage } from './types.ts'
import { ZellLife_xs_1, ZellLife_xs_2, ZellTap } from './unlisted.ts'
import { Wendor, Wendor_tw } from './Wendor.ts'

/**
 * Returns the same cookie whatever name is asked for, which is enough because a card looks up one
 * score.
 */
const app = (cookie = '') => ({ scrSize: [750, 1334], page: { getCookie: () => cookie } })
const card = (def: LegacyStage, winNum: number, cash: number, cookie?: string) =>
  def.info.infoEx(app(cookie), { def, winNum }, cash)
/** A card as one text, with "*" for a star. */
const read = (runs: TextRun[]) =>
  runs.map(({ t, obj }) => t ?? (obj && 'image' in obj && obj.image === 'star_on' ? '*' : '')).join('')

// After 4 wins the price is 200 and the bonus 1000, so the rewards are 200 + 1000, 200 + 1500 and
// 200 + 2000. The counts 5 and 10 are the first at which the second and third bonus apply.
test.each([
  [1, [500, 1500, 2000, 2500]],
  [4, [200, 1200, 1700, 2200]],
  [5, [200, 700, 950, 1200]],
  [10, [200, 400, 500, 600]],
])('after %i wins the seventh stage shows its price and rewards', (wins, figures) => {
  const runs = card(Wendor.games[6], wins, 0)
  // Four price runs, two for the heading, 8 + 10 + 10 for the reward rows, then a gap and the
  // description make 36.
  expect(runs).toHaveLength(36)
  expect([1, 13, 23, 33].map(at => Number(runs[at].t))).toEqual(figures)
})

test('a price turns red when cash is short, and short cards show the best score', () => {
  expect([100, 99].map(cash => card(Wendor.games[3], 0, cash)[1].color)).toEqual([undefined, [1, 0, 0, 1]])
  // The list must match in length too, so this also proves that the score run is there. A stored
  // -5 is shown as 0.
  expect(card(Wendor_tw.games[25], 0, 0, '-5').slice(1)).toMatchObject([
    { t: '100' },
    {},
    {},
    {},
    { obj: { text: '高分記錄: 0' } },
  ])
  expect(card(ZellGame_en.games[0], 3, 0, '120').at(-1)?.obj).toMatchObject({ text: 'Hi-Score: 120' })
})

test('the maps link each stage to the one that opens it', () => {
  const marks = (games: readonly LegacyStage[]) => games.map(({ mark }) => mark ?? '-').join(' ')
  expect(marks(Wendor.games)).toBe(
    '- v10 v12 v01 v10 v12 v01 v11 v10 h02 v21 v10 v12 v01 v10 v12 v20 v02 v21 v10 v12 v00 v22 v21 v11 v11',
  )
  expect(marks(ZellGame_en.games)).toBe('- v10 v02 v20 v02 v20 v02 v20 v02 v20 v02 v21')
  // Collects stage numbers counted from 1; an empty array adds nothing for a stage without the
  // line E.
  const asking = Wendor.games.flatMap(({ info }, i) => (info.E ? i + 1 : []))
  expect(asking).toEqual([5, 7, 8, 9, 10, 11, 12, 19, 20, 21, 23, 24, 25, 26])
  expect(Wendor.games[12]).toMatchObject({ codeName: 'GuYuan2', pic: 'GuYuan', botCodeName: 'GuYuan' })
})

/**
 * Places count from 1. The given state is spread last, so it overrides the defaults of an unlocked
 * adviser who is neither hired nor resting.
 */
const adviser = (place: number, state: Partial<Adviser> = {}): Adviser => ({
  def: Wendor.bots[place - 1],
  locked: 0,
  winNum: 1,
  winStar: 0,
  isHired: 0,
  isUnlockable: () => false,
  checkState() {},
  isResting: () => false,
  getHireTimeLeft: () => '3小时',
  getRestTimeLeft: () => '2日',
  ...state,
})

// The third text spans two powers, because read joins the runs without anything between them.
test.each([
  [4, '准确度：*:良好 ***:优秀  ******:精准每场'],
  [2, '每场计策数：*:1次，***:2次  ****:3次  组合'],
  [7, '组合打击：*:无  ***:有翻库救球：*:无  ****:有'],
])('the card of adviser %i names the levels at which a power changes', (place, part) => {
  expect(read(botInfoFunc(app(), adviser(place), { cash: 0 }))).toContain(part)
})

test('an adviser tells how he stands', () => {
  const ask = (state: Partial<Adviser>, cash = 0, hiredBot?: Adviser) =>
    botTalkFunc(app(), adviser(1, state), { cash, hiredBot })
  // 999 and 1000 lie on either side of the unlock price, which shows that having exactly the price
  // is enough.
  const ready = { locked: 1, isUnlockable: () => true } as const
  expect(ask({ locked: 1 })).toContain('战胜1次后')
  expect(ask(ready, 999)).toContain('更多资金')
  expect(ask(ready, 1000)).toContain('是否现在就解锁')
  expect(ask({ isHired: 1 })).toContain('还剩3小时')
  expect(ask({ isResting: () => true })).toContain('还需要2日')
  expect(ask({}, 0, adviser(2))).toContain('韩墨将进入休整，休整时间一日')
  expect(read(curBotFunc(app(), adviser(13, { winStar: 2 }), { cash: 0 }))).toMatch(
    /^准确度：优秀每场计策数：3次/,
  )
})

test('the unlisted campaigns', () => {
  const tapCodes = ZellTap.games.map(stage => (typeof stage === 'string' ? stage : stage.codeName))
  // Comparing the filtered list with an empty one makes a failure print the codes that lack a
  // script.
  expect(tapCodes.filter(code => !ZellTap.scripts?.[code])).toEqual([])
  expect(ZellLife_xs_1.games).toHaveLength(125)
  expect(ZellLife_xs_1.games[50]).toEqual({ codeName: '1_1_004_o', lockGame: ZellLife_xs_1.games[48] })
  expect(ZellLife_xs_2.games).toHaveLength(137)
  expect(ZellLife_xs_2.games.filter(code => !ZellLife_xs_2.layouts?.[String(code)])).toEqual([])
})
