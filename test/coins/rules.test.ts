/*
 * Checks the scoring and layout rules of the coin table with real physics but no screen. One table
 * is opened for the whole run, and each test that plays lays it out anew through start, then reads
 * the judged outcome of shoot, the events told to the screen, or the logic itself. Layout faults
 * are checked without a table.
 */
import { beforeAll, expect, test } from 'vitest'
import { coinStageInfo } from '#pool/data/dlc/campaign/coinStageInfo.ts'
import { type CoinLayout, faultOfLayout } from '#pool/data/dlc/coinLayout.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { storyGameTips } from '#pool/txt/app/menus.ts'
import { en } from '#pool/txt/language.ts'
import { type CoinTable, openCoinTable, type Stroke } from './fixture.ts'

let table: CoinTable
beforeAll(async () => {
  table = await openCoinTable()
})

const at = (x: number, y: number, more = {}) => ({ pos: [x, y, 0.55], ...more })
const UP = Math.PI / 2
/** Ball 1 lies before the upper middle pocket, ball 2 out of the way. */
const balls = [at(50, 50), at(50, 55), at(38, 45)]
/**
 * The cue ball starts at [50, 50], straight below ball 1. This spin keeps it out of the pocket
 * after the pot, while -1 lets it follow the ball in.
 */
const POT: Stroke = { angle: UP, power: 0.25, spin: [0, 0.4] }
const MISS: Stroke = { angle: 0, power: 0.15 }
/**
 * Nothing lies below the cue ball in these layouts, so it drops into the lower middle pocket
 * itself.
 */
const SCRATCH: Stroke = { angle: -UP, power: 0.4 }

// Outcomes are matched partially, and events in order. A coin scores 10 only together with a pot:
// 10 + 10 = 20, but 0 after a miss. A lost cue ball makes the shot -10 even when a ball fell,
// although ballScore still says 10. The combination earns 10 for ball 2 and a passScore of 20,
// which makes 30.
test.each<[string, CoinLayout, Stroke, object, string[]]>([
  ['a pot', { balls }, POT, { shotScore: 10, gameEnd: 0 }, ['ball 1']],
  [
    'a pot with a coin',
    { balls, coins: [at(50, 52)] },
    POT,
    { shotScore: 20, coinNum: 1 },
    ['coin', 'ball 1'],
  ],
  ['a coin without a pot', { balls, coins: [at(52, 50)] }, MISS, { shotScore: 0 }, ['coin']],
  ['a bomb', { balls, coins: [at(52, 50, { bomb: 1 })] }, MISS, { shotScore: -10, gotBomb: 1 }, ['bomb']],
  ['a lost cue ball', { balls }, SCRATCH, { shotScore: -10, pickUpCue: 1, legal: 1 }, ['ball 0']],
  ['a shield', { balls, shield: 1 }, { ...SCRATCH, power: 0.11 }, { shotScore: 0, useShield: 1 }, ['shield']],
  ['the last ball', { balls: balls.slice(0, 2) }, POT, { gameEnd: 1, gameWin: 1, score: 10 }, ['ball 1']],
  [
    'a pot that the cue ball follows',
    { balls },
    { ...POT, spin: [0, -1] },
    { shotScore: -10, ballScore: 10 },
    ['ball 1', 'ball 0'],
  ],
  [
    'a combination',
    { balls: [at(50, 50), at(50, 53), at(50, 56)] },
    POT,
    { shotScore: 30, passScore: 20 },
    ['ball 2'],
  ],
])('%s', (_, rule, stroke, outcome, told) => {
  table.start({ rule })
  expect(table.shoot(stroke)).toMatchObject(outcome)
  expect(table.told).toEqual(told)
})

test('a run pays from its second ball, wasted coins never count, and the stage hears of each shot', () => {
  const { logic, shoot } = table
  const heard: unknown[] = []
  table.start({
    rule: { balls: [...balls, at(50, 45)], coins: [at(50, 52), at(62, 50)] },
    OnUserDrop: score => heard.push(score),
    OnUserTurn: () => heard.push('turn'),
  })
  shoot(POT)
  shoot({ ...POT, angle: -UP, place: [50, 50] })
  shoot({ ...MISS, place: [60, 50] })
  // The first shot pays 10 for the ball and 10 for the coin. The second has no coin, so 10 of its
  // 20 come from the run. The third takes its coin without a pot, which leaves curCoin at 1 of 2
  // and ends the run.
  expect(heard).toEqual([20, 20, 'turn'])
  expect(logic).toMatchObject({
    curScore: 40,
    curCombo: 0,
    maxCombo: 2,
    curCoin: 1,
    totalCoin: 2,
    curShot: 3,
  })
})

test('a bomb and a lost cue ball are each explained by their own text', () => {
  const layout = { balls, coins: [at(52, 50, { bomb: 1 })] }
  const stage = new (coinStageInfo(1, storyGameTips(en)))('bomb', layout, table.h.page)
  const said: string[] = []
  // The stage speaks through its ui, so a stub with showTalk is enough to collect the texts.
  Object.assign(stage, { ui: { showTalk: (text: string) => said.push(text) } })
  table.start(stage)
  table.shoot(MISS)
  table.shoot({ ...SCRATCH, place: [50, 50] })
  expect(said).toEqual([stage.talks?.userBomb, stage.talks?.userFoul].flat())
  // Two identical texts would pass the comparison above, so they must also differ.
  expect(new Set(said).size).toBe(2)
})

test('shields go with their last charge', () => {
  table.start({ rule: { balls, shield: 1 } })
  table.shoot({ ...SCRATCH, power: 0.11 })
  // The single charge went with the first shot, so the same path now loses the cue ball.
  expect(table.shoot({ ...SCRATCH, place: [50, 50] }).pickUpCue).toBe(1)
})

/**
 * The wall crosses the cue ball's path at x = 53, from y = 46 to 54.
 */
const wall = (sim: number) => ({ eWalls: [{ pos1: [53, 46, 0.55], pos2: [53, 54, 0.55], sim }] })
test.each<[string, CoinLayout, boolean]>([
  ['a block', { coins: [at(53, 50, { block: 1 })] }, true],
  ['a solid laser wall', wall(1), true],
  ['a mere beam', wall(0), false],
])('%s throws the cue ball back or not', (_, more, bounces) => {
  table.start({ rule: { balls, ...more } })
  table.shoot({ angle: 0, power: 0.1 })
  // The ball starts at 50 and meets the obstacle at 53. Below 52 it has come back; otherwise it
  // has gone through.
  expect(table.logic.cueBall.getPos()[0] < 52).toBe(bounces)
})

test('a moving coin turns back at a ball while the player aims', () => {
  const mover = {
    type: '2pos',
    pos1: [44, 55, 0.55],
    pos2: [56, 55, 0.55],
    init_ang: 0,
    speed_ang: 0.02,
    start: 1,
  }
  table.start({ rule: { balls, coins: [at(44, 55, { mover })] } })
  table.shoot({ angle: 0, power: 0.01, wait: 110 })
  // Ball 1 stands at [50, 55], midway between the ends of the coin's path, 44 and 56. The coin
  // must still be on its own side.
  expect(table.logic.coins[0]?.getPos()[0]).toBeLessThan(49)
})

test('a seed repeats a rack and a random layout', () => {
  const places = (rule: CoinLayout) => {
    table.start({ rule }, 7)
    return table.logic.balls.filter(onTable).map(ball => ball.getPos()[1])
  }
  for (const rule of [{}, { seed: 3, balls: [at(40, 50, { rndPos: 0.5 }), { rndPos: 1 }] }])
    expect(places(rule)).toEqual(places(rule))
  // A layout without balls gives a full rack: 15 balls and the cue ball.
  expect(places({})).toHaveLength(16)
})

test('a restored round has its blocks, bombs, shields and score', () => {
  const { logic } = table
  table.start({
    rule: { balls, shield: 2, coins: [at(60, 50, { block: 1 }), at(62, 50, { bomb: 1 }), at(50, 52)] },
  })
  table.shoot(POT)
  // Cloned, so that restoring and playing on cannot alter the expected state.
  const state = structuredClone(logic.getRoundState())
  logic.initRound({ round: 1, initState: state })
  expect(logic.getRoundState()).toEqual({ ...state, chooseHole: undefined })
  // The pot took the third coin, which leaves the block and the bomb. Six shields stand although
  // the layout asks for 2 charges, so their number is not the number of charges.
  expect([state.coins?.length, logic.shields.length, logic.curScore]).toEqual([2, 6, 20])
})

test.each([
  [{ balls }, ''],
  [{ balls: [] }, 'balls[0]'],
  [{ balls: [at(50, 500)] }, 'balls[0].pos[1]'],
  [{ balls, coins: [at(50, 52, { mover: { type: 'circle' } })] }, 'coins[0].mover.radius'],
  [{ balls, cuePosGuide: [1, 1] }, 'cuePosGuide'],
])('the fault of layout %#', (layout, field) => {
  // The message begins with the path of the faulty field, up to a colon. A sound layout gives an
  // empty string.
  expect(faultOfLayout(layout).split(':')[0]).toBe(field)
})

test('a seeded series has one ball more on each table, and ends after the last', () => {
  const { logic } = table
  const places = () => logic.balls.filter(onTable).map(ball => ball.getPos())
  const clear = () => {
    // The balls are marked as dropped by hand; the soft shot after it merely gets the table
    // judged. Index 0 is the cue ball and stays.
    for (const ball of logic.balls.slice(1)) if (ball) ball.dropped = 1
    return [table.shoot({ angle: 0, power: 0.02 }).gameEnd, places().length]
  }
  const start = () => {
    table.start({ rule: { roundSeed: 7, roundNum: 2 } })
    return places()
  }
  logic.isDPAGame = 1
  expect(start()).toEqual(start())
  // After the first table the series goes on with the cue ball and two others. After the second it
  // ends, and the cue ball is left alone.
  expect([clear(), clear()]).toEqual([
    [0, 3],
    [1, 1],
  ])
  // The table is shared, so the flag must not stay set for later tests.
  logic.isDPAGame = 0
})
