/*
 * Plays tap and gravity stages on a match page and checks speed, score, shots, results and what
 * remains after leaving. `open` wraps a rule written by the test in a `MiniStage`; the other tests
 * take finished stages from `tapStages` or `gravityStage`. The tests act, let the game run through
 * `tick`, `advance` or `until`, and then read the logic object and the screen.
 */
import { expect, test } from 'vitest'
import { MiniStage } from '#pool/data/dlc/miniGames/miniStage.ts'
import { gravityStage, tapStages } from '#pool/data/dlc/miniGames/tapStages.ts'
import { pushLogicOf } from '#pool/ixo/Pool/game/push/pushLogic.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import type { MiniGameStage } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import { tap, Walker } from '../ar/fixture.ts'
import { openMatchPage } from '../match/fixture.ts'
import { Puzzle } from '../puzzles/fixture.ts'
import { TapPlayer } from './player.ts'

const at = (x: number, y: number, more = {}) => ({ pos: [x, y, 0.55], ...more })

/**
 * `plan` is spread last, so a test can add settings of the stage itself, such as `forgivesFouls`,
 * while balls, coins and walls go into `rule`.
 */
async function open(rule: MiniGameStage['rule'], plan = {}) {
  const h = await openMatchPage()
  h.tick(60)
  const stage = new MiniStage(h.page, { codeName: 'test', mode: 'Tap', host: 'XiaoLi', rule, ...plan })
  const game = Puzzle.open(h, stage)
  const player = new TapPlayer(game)
  return { h, game, player, logic: player.logic }
}

test('a tap pushes by its distance, adds to the motion, and costs a point', async () => {
  const { game, logic } = await open({ initBalls: [at(45, 50), at(60, 56)] })
  const speed = () => logic.cueBall.getVSpeed()[0]
  logic.curScore = 2
  // A tap 0.3 from the ball falls in the dead zone: no speed, yet the shot counts.
  game.tap([45.3, 50])
  expect([speed(), logic.curShot]).toEqual([0, 1])
  game.tap([41, 50])
  // 1.05, less two ticks of sliding.
  expect(speed()).toBeCloseTo(0.86, 1)
  game.tap([28, 50])
  expect(speed()).toBeCloseTo(3.7, 0)
  game.tap([28, 50])
  // Four shots against two points: the score goes 2, 1, 0 and then stays at 0.
  expect([logic.curShot, logic.curScore, game.screen.showScore]).toEqual([4, 0, 0])
})

test.each([
  [1, 5],
  [0, 0],
])('a wall with bombed %i blocks and costs %i, until one of its bombs goes off', async (bombed, cost) => {
  // Walls name their bombs by place in `initCoins`. The second wall names 7, which this list of
  // two does not have, and play must still go on.
  const { player, logic, game, h } = await open({
    initBalls: [at(45, 50), at(60, 56)],
    initCoins: [at(50, 46, { bomb: 1 }), at(50, 54, { bomb: 1 })],
    initEWalls: [
      { bomb1: 0, bomb2: 1, bombed },
      { bomb1: 0, bomb2: 7 },
    ],
  })
  const crosses = () => {
    logic.cueBall.resetPose([45, 50, 0.55])
    h.tick(60)
    player.roll([55, 50])
    return logic.cueBall.getPos()[0] > 50
  }
  logic.curScore = 100
  expect([crosses(), logic.curScore]).toEqual([false, 99 - cost])
  logic.cueBall.resetPose([50, 56.5, 0.55])
  player.push([50, 54], 1)
  h.until(() => logic.curBomb)
  // Of the 22 points lost since the first try, two pay for the two pushes; the other 20 go with
  // the bomb.
  expect([crosses(), logic.curScore]).toEqual([true, 77 - cost])
  expect(game.screen.showScore).toBe(logic.curScore)
})

test.each([
  [false, -1],
  [true, -2],
])('a potted cue ball comes back; forgiven: %s', async (forgivesFouls, gameResult) => {
  const { player, logic, game, h } = await open({ initBalls: [at(50, 54), at(60, 50)] }, { forgivesFouls })
  logic.curScore = 50
  player.push([50, 58], 2)
  h.until(() => logic.cueBall.dropped)
  game.tap([50, 50])
  h.advance(5000)
  // Forgiving changes the result alone: score and shots come out the same in both cases.
  expect([game.screen.gameResult, logic.curScore, logic.curShot]).toEqual([gameResult, 29, 2])
  expect(logic.cueBall.dropped).toBe(0)
  if (forgivesFouls) expect(logic.cueBall.getPos()[2]).toBeCloseTo(0.55)
})

test('a ball that jumps off the table ends the stage too, without points', async () => {
  const { logic, game, h } = await open({ initBalls: [at(45, 50), at(60, 50)] }, { overBallNum: 1 })
  // Index 0 is the cue ball, so this is the first other ball; the 12 is upward speed, which
  // carries it off the table.
  logic.balls.filter(onTable)[1].cueShoot([0, 8, 12], [0, 0, 0])
  h.until(() => game.screen.gameOver, 10_000)
  expect([game.screen.gameResult, logic.curScore]).toEqual([1, 0])
})

test.each([0, 1] as const)('a gravity stage shows sensor values only in test editions: %i', async bTest => {
  const h = await openMatchPage()
  h.tick(60)
  h.page.appEnv.bTest = bTest
  const { ixo } = Puzzle.open(h, gravityStage(h.page))
  h.advance(1500)
  const line = ixo.stGrvGame.uiBox.requireItem('LayTip')
  expect([line.getDisplay(), line.requireObj().getText().startsWith('ACC')]).toEqual([bTest, !!bTest])
})

test('an emptied gravity table is laid out again, and the game goes on', async () => {
  const h = await openMatchPage()
  h.tick(60)
  const game = Puzzle.open(h, gravityStage(h.page))
  const logic = pushLogicOf(game.ixo)
  const colours = () => logic.balls.filter(onTable).slice(1)
  const left = () => colours().length
  // Each ball lies at the edge of its pocket.
  for (const ball of colours()) {
    const [x, y] = ball.getPos()
    // Rounding x first turns a small offset from the middle into 0: a ball at 50.3 goes straight
    // across to a side pocket, one at 60 diagonally to a corner.
    ball.cueShoot([Math.sign(Math.round(x - 50)), Math.sign(y - 50), 0], [0, 0, 0])
  }
  h.until(() => !left(), 10_000)
  // Taken while the table is empty: six balls at 10 points each. The new layout must add nothing
  // to these 60.
  const { curScore } = logic
  h.until(left, 10_000)
  h.tick(120)
  expect([left(), logic.curCoin, logic.totalCoin, game.ixo.curState]).toEqual([6, 0, 6, game.ixo.stGrvGame])
  expect([curScore, logic.curScore, game.screen.showScore]).toEqual([60, 60, 60])
  game.leave()
  expect(h.traps).toEqual([])
})

test('leaving at any moment leaves nothing behind', async () => {
  const h = await openMatchPage()
  h.tick(60)
  for (const script of [tapStages.CTXiaoLi_0_1, gravityStage])
    for (const ticks of [1, 40, 75, 130]) {
      // Leaving comes 1, 40, 75 or 130 ticks after the push. All eight rounds share one page, so
      // anything left over by one would meet the next.
      const game = Puzzle.open(h, script(h.page))
      new TapPlayer(game).push([66, 58], 3)
      h.tick(ticks)
      game.leave()
      h.advance(2000)
      expect(h.page.appEnv.curPmt).toBeFalsy()
    }
  expect(h.traps).toEqual([])
})

test('in AR only the button strikes, away from the player, while the cue ball is in sight', async () => {
  const h = await openMatchPage()
  h.tick(60)
  h.page.appEnv.openGame('Tap_Story_AR', tapStages.CTXiaoLi_0_1(h.page))
  const game = Puzzle.begin(h, 'Tap_AR')
  const { ixo } = game
  const logic = pushLogicOf(ixo)
  const walker = new Walker(h, ixo)
  const button = ixo.stTapGame.uiBox.requireItem('BtnARShock')
  walker.stand([28, 50], Math.PI)
  expect(button.getDisplay()).toBeFalsy()
  walker.standAround(Math.PI)
  game.tap([46, 50])
  expect(logic.curShot).toBe(1)
  tap(h, button)
  h.advance(2000)
  // The button adds one shot to the one counted before, and the stroke ends with three coins in
  // all.
  expect([logic.curShot, logic.curCoin]).toEqual([2, 3])
  game.leave()
  expect(h.traps).toEqual([])
})
