/*
 * Checks how counted feats turn into badges and how these fill a list. The first tests call plain
 * functions with hand-made counters and rounds. The last one runs on a headless page, with test
 * data assigned to the objects that the list code reads. Its steps share that page, so the wins in
 * a row set by one step stay until the next one sets them.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import type { Item, ScrollBox } from '#host/hud/types.ts'
import badges from '#test/pages/badges.ts'
import type { Match } from '../../game/match.ts'
import type { Bages } from '../../game/rules/types.ts'
import { bagOf } from './bag.ts'
import { nineBallBadges } from './nineBall.ts'

const earned = (counters: Partial<Bages>, countsBreaks = 0) =>
  Object.entries(bagOf(counters, countsBreaks))
    .filter(([, num]) => num)
    .map(([code, num]) => `${code} ${num}`)
    .join()

// Some steps add up and others replace each other: powerBall 5 also gives speed3 and speed5, while
// quickScore 999 gives timeMaster1 alone, as the next step starts at 1000.
test.each([
  [{ maxCombo: 2 }, ''],
  [{ maxCombo: 10 }, 'combo3 1,combo5 1,combo7 1,combo10 1'],
  [{ powerBall: 5, stopBall: 2 }, 'powerBall 5,stopPot 2,speed3 1,speed5 1'],
  [{ quickScore: 599 }, ''],
  [{ quickScore: 999, quickTime: 45 }, 'timeMaster1 1,fastMaster2 1'],
  [
    { quickScore: 1200, winPrix: 'W', maxGold: 12 },
    'timeMaster3 1,goldMaster1 1,goldMaster2 1,prixMaster2 1',
  ],
] as const)('%o earn "%s"', (counters, codes) => {
  expect(earned(counters)).toBe(codes)
})

test('high breaks earn badges only under rules that count breaks', () => {
  expect([earned({ maxCueScore: 100 }), earned({ maxCueScore: 100 }, 1)]).toEqual([
    '',
    'score50 1,score100 1',
  ])
})

// Each word is a stroke: the first character is the player, each further digit a potted ball. In
// 'a12' balls 1 and 2 fall together, which spoils byOrder.
test.each([
  ['a1 b2 a9', 'shortCut'],
  ['a1 b a2 a3 a4 a5 a6 a7 a8 a9', 'byOrder'],
  ['a1 b2 a3 a4 a5 a6 a7 a8 a9', ''],
  ['a12 a3 a4 a5 a6 a7 a8 a9', ''],
  ['a1 a2', ''],
])('9-ball that a wins by "%s" earns "%s"', (strokes, badge) => {
  let left = [1, 2, 3, 4, 5, 6, 7, 8, 9]
  const state = () => ({ balls: left.map(idx => ({ idx })) })
  const rounds: object[] = strokes.split(' ').map(([user, ...potted]) => {
    const initState = state()
    left = left.filter(ball => !potted.includes(`${ball}`))
    return { user, initState }
  })
  // Potted balls follow from the difference between two tables, so the last stroke needs a closing
  // table after it.
  rounds.push({ user: 'a', initState: state() })
  const earned = Object.entries(nineBallBadges({ rounds } as Pick<Match, 'rounds'>, 'a'))
  expect(earned.flatMap(([code, num]) => (num ? [code] : [])).join()).toBe(badge)
})

test('a list has at least two full rows; the wins in a row stand first', async () => {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({ default: badges }) } })
  h.tick(2)
  const { utBages, uiGameUI } = Object.assign(h.page.badges, {
    gameEnv: { gameLogic: { playerBages: [{ maxCombo: 3 }] } },
  })
  // At width 640 a row holds floor(640 / 120) - 1 = 4 boxes. Nine boxes thus need 3 rows, whether
  // they are 9 badges or 8 badges after the box for wins in a row.
  const list = h.page.form.getLayer('hud').addHud<ScrollBox>({ type: 'scrollbox', w: 640, h: 500 })
  const rows = (wins: number, count: number) => {
    utBages.winCombo = wins
    list.clearItems()
    utBages.addBages(list, Object.fromEntries(Array.from({ length: count }, (_, i) => [`b${i}`, 1])))
    return [list.getItemNum(), !!list.itemAt<Item>(0)!.findItemById('TxtWins')]
  }
  expect([rows(0, 0), rows(0, 9), rows(4, 7), rows(4, 8)]).toEqual([
    [2, false],
    [3, false],
    [2, true],
    [3, true],
  ])

  const match = { fastGame: 1, chip: 10 }
  Object.assign(uiGameUI, { dataGame: { gameInfo: match } })
  Object.assign(h.page.badges.appEnv.data, { ixos: { Pool: { curWinCombo: 5 } } })
  expect(utBages.genCommonBages(1)).toMatchObject({ combo3: 1, winCombo3: 0, winCombo5: 1 })
  expect(utBages.winCombo).toBe(5)
  expect(utBages.genCommonBages(0)).not.toHaveProperty('winCombo5')
  expect(utBages.winCombo).toBe(0)
})
