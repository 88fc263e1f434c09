/*
 * Plays the tutorial through simulated touches and checks the tips, the strokes and what is
 * credited at the end. openTutorial opens the screen and returns a learner whose gestures all go
 * through drag, while watch follows a shot to its outcome. Tips are compared by key, which keeps
 * the tests independent of their wording. The order of gestures matters, because each one acts on
 * the lesson state that the one before has left.
 */
import { expect, test } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import { GameUI, type TutorialVO } from '#pool/ixo/Pool/game/screen.ts'
import type { Lesson } from '#pool/ixo/Pool/ui/demo/lessons/lesson.ts'
import { openMatchPage } from '../match/fixture.ts'

type Point = readonly number[]
/**
 * Three digits mean a difference below 0.0005.
 */
const near = (...values: number[]) => values.map(value => expect.closeTo(value, 3))

async function openTutorial(start: TutorialVO) {
  const h = await openMatchPage()
  h.tick(60)
  const { appEnv } = h.page
  appEnv.openGame('Pool_Demo', start, 'uiDemoUIClass')
  // Looked up anew on each call, as another screen may be on top until the tutorial has opened.
  const screen = () => [appEnv.getTopAppUI()].find(ui => ui instanceof GameUI)
  h.until(() => screen()?.ixo.curState, 10_000)
  const { ixo } = screen() as GameUI
  h.tick(120)
  const item = (id: string) => ixo.gameUIBox.requireItem(id)
  const learner = {
    h,
    ixo,
    item,
    /** The key of the tip in sight. */
    tip() {
      // While the box is hidden, text takes its falsy display value instead of the words of a tip
      // that is out of sight.
      const text = item('HintBox').getDisplay() && ixo.gameUIBox.requireObj('TipText').getText()
      return Object.entries(ixo.txtLib.Demo).find(([, tip]) => tip === text)?.[0]
    },
    /** Through these offsets from the press. Returns the tip before the finger lifts. */
    drag([x, y]: Point, ...offsets: Point[]) {
      const at = ([dx, dy = 0]: Point) => ({ pen: 0, x: x + dx, y: y + dy })
      h.input({ kind: 'press', ...at([0]) })
      h.tick()
      let last: Point = [0, 0]
      for (const to of offsets) {
        // Each leg takes 40 moves, a tick apart, and starts where the last one ended: the way to
        // -200 goes in steps of 5.
        for (let n = 1; n <= 40; n++) {
          h.input({ kind: 'move', ...at([0, 1].map(i => last[i] + (((to[i] ?? 0) - last[i]) * n) / 40)) })
          h.tick()
        }
        last = [to[0], to[1] ?? 0]
      }
      // Read before the lift, which can bring another hint: pull(150, 70) shows one tip under the
      // finger and a different one afterwards.
      const tip = learner.tip()
      h.input({ kind: 'lift', ...at(last) })
      h.tick(45)
      return tip
    },
    tap: (button: Item) => learner.drag(button.local2Scr([0, 0])),
    pull: (...ways: number[]) => learner.drag([230, 1258], ...ways.map(way => [way])),
    ballAt(n: number) {
      const point = ixo.gameLogic.balls[n]?.getPos?.() ?? []
      // The result is read back from point itself, as fractions of the screen, which are then
      // scaled to 750 by 1334 pixels.
      ixo.stage.getMajorView().getCamera().space2Screen(point)
      return [point[0] * 750, point[1] * 1334]
    },
    /** Waits for what follows the shot; returns whether the 8 fell, and whether it was legal. */
    watch() {
      expect(ixo.curState).toBe(ixo.stDemoRun)
      // The verdict of an earlier shot may still be there, so it has to go before a new one is
      // awaited; otherwise the old outcome could be read.
      h.until(() => !ixo.lgcDemo.curRndVO)
      h.until(() => ixo.lgcDemo.curRndVO, 60_000)
      const outcome = [ixo.gameLogic.balls[8]?.dropped, ixo.gameLogic.newRndVO.legal]
      h.until(() => ixo.curState !== ixo.stDemoRun)
      h.tick(30)
      return outcome
    },
  }
  return learner
}

test('the first lesson brings its hint back after a wrong gesture, pots the 8 and credits its stage', async () => {
  const stars: number[] = []
  const subGame = { winGame: (...won: number[]) => stars.push(...won) } as object as TutorialVO['subGame']
  const { h, ixo, tip, drag, pull, watch, tap, item } = await openTutorial({ subGame })
  const steps: [act: () => unknown, during: string | undefined, after: string][] = [
    [() => drag([375, 1000], [-32]), '瞄准提示1', '瞄准提示1'],
    [() => drag([375, 500], [-15]), undefined, '瞄准提示1'],
    [() => drag([375, 500], [-200]), '力度提示2', '瞄准提示2'],
    [() => drag([375, 500], [-128]), '瞄准提示2', '瞄准提示2'],
    [() => drag([375, 1150], [-128]), '力度提示2', '力度提示5'],
    [() => pull(150, 70), '力度提示4', '力度提示5'],
  ]
  // Array elements are evaluated from left to right, so the gesture is finished before the second
  // tip is read.
  for (const [act, during, after] of steps) expect([act(), tip()]).toEqual([during, after])
  expect(pull(100)).toBe('力度提示3')
  expect(ixo.stDemoRun.shootVO).toEqual({ speed: near(15.5729, 5.9381, 0), trq: [0, 0, 0] })
  expect(ixo.gameEnv.hintCamHole).toBe(5)
  expect(watch()).toEqual([1, 1])
  expect([ixo.curState, stars]).toEqual([ixo.stOverOffline, [1, 1]])
  // No video loads here, so its words are shown without it.
  h.tick(10)
  expect(item('TxtOutcome').getText()).toBe('YOU WIN')
  h.tick(200)
  tap(item('BtnOK'))
  h.until(() => ixo.deadOut)
})

test('the further lessons follow each other to the result', async () => {
  const { h, ixo, tip, drag, pull, watch, tap, item, ballAt } = await openTutorial({ demo: 1 })
  const button = (name: 'btnMaster' | 'btnJump') => (ixo.curState as Lesson).uiBox[name]
  // A drag without offsets is a plain tap, which counts here only once the touch prompt is in
  // sight.
  const readOn = () => {
    h.until(() => item('TouchText').getDisplay(), 20_000)
    drag([375, 300])
  }
  drag([375, 300])
  expect(tip()).toBe('摆球提示1')
  readOn()
  drag([100, 300], [0, 300])
  expect([tip(), ixo.gameLogic.cueBall.getPos()]).toEqual(['摆球提示2', near(50, 50, 0.55)])
  // Far beyond the cushion, and back.
  drag(ballAt(0), [0, -600])
  expect(ixo.gameLogic.cueBall.getPos()[0]).toBeCloseTo(65.4)
  h.tick(100)
  // ballAt is asked again before the second drag, because the first has moved the ball.
  for (const way of [500, 600]) drag(ballAt(0), [0, way])
  expect([tip(), ixo.gameLogic.cueBall.getPos()]).toEqual(['点球提示', near(40, 50, 0.55)])
  h.tick(100)
  drag(ballAt(8))
  tap(button('btnMaster'))
  for (const way of [-300, -300]) drag([600, 1000], [way])
  expect(tip()).toBe('力度提示')
  pull(300)
  expect(watch()).toEqual([1, 1])

  expect(tip()).toBe('大师说明')
  readOn()
  tap(button('btnJump'))
  expect(drag([375, 400], [-45])).toBe('力度提示2')
  pull(400)
  // The third number is the upward part of the speed, which is 0 in the plain stroke of the first
  // lesson.
  expect(ixo.stDemoRun.shootVO.speed).toEqual(near(13.1699, 6.1134, 16.5282))
  expect(watch()).toEqual([1, 1])

  pull(300)
  expect(tip()).toBe('军师提示1')
  tap(item('BtnBot'))
  h.until(() => tip() === '力度提示')
  expect(ixo.stDemoBot.adviser?.aiBotUseNum).toBe(1)
  pull(300)
  expect(watch()).toEqual([1, 1])
  expect(ixo.curState).toBe(ixo.stOverOffline)
})

test.each([
  ['at the start', 0],
  ['while the balls roll', 100],
])('the lessons can be skipped %s, and credit nothing', async (_, power) => {
  const stars: number[] = []
  const subGame = { winGame: (...won: number[]) => stars.push(...won) } as object as TutorialVO['subGame']
  // Without power the further lessons are opened and left untouched; with it the first lesson is
  // aimed and shot, and left while the balls roll.
  const { h, ixo, drag, pull } = await openTutorial(power ? { subGame } : { subGame, demo: 1 })
  if (power) {
    drag([375, 500], [-200])
    drag([375, 1150], [-128])
    pull(power)
    expect(ixo.curState?.name).toBe('stDemoRun')
  }
  // Leaving takes goBack, answer 1 to the dialog, and goBack once more.
  ixo.uiGameUI.goBack()
  h.tick(20)
  ixo.appEnv.dlgAsk.closeDlg(1)
  h.tick(20)
  ixo.uiGameUI.goBack()
  h.until(() => ixo.deadOut)
  // Gives anything still scheduled time to run, so that a late credit or trap would show below.
  h.tick(600)
  expect([stars, h.traps, ixo.appEnv.getTopAppUI() instanceof GameUI]).toEqual([[], [], false])
  expect(ixo.appEnv.curPmt).toBeNull()
})
