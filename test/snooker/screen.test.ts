/*
 * Plays 147 frames on the app's own screen without a browser window, and checks the score and undo
 * figures that the player reads there. `open` starts a stage from its layout and returns the
 * screen, its game object, a way to play strokes and a reader for the two figures. Strokes come
 * from the stored lines, so their scores are known beforehand. Progress lives in the `QEVSaved`
 * cookie under the stage's code, which is how a frame outlasts a restart and how a broken save can
 * be planted.
 */
import { expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import { snookerStageInfo } from '#pool/data/dlc/campaign/snookerStageInfo.ts'
import { createStageInfo } from '#pool/data/story/defs.ts'
import { rateOfScore } from '#pool/ixo/Pool/ui/break147/beatRate.ts'
import { uiPool147 } from '#pool/ixo/Pool/ui/break147/uiPool147.ts'
import { openMatchPage } from '../match/fixture.ts'
import { type CueStroke, shootVOOf } from '../table/shotRun.ts'
import { LAYOUTS, lineOf } from './lines.ts'

const ONE_RED = 'snooker_147_001'
const FAMOUS = '20080329_ChinaOpen_Vennick_Ostrey'
const MISS = { angle: 0, power: 0.01 }
const campaign = {
  codeName: '',
  uiName: '',
  playCash: 0,
  games: [],
  layouts: LAYOUTS,
  subGameInfoClass: snookerStageInfo(4),
}

function open(h: Headless, code: string) {
  const { appEnv } = h.page
  h.tick(60)
  appEnv.openGame(
    '147_Story',
    Object.assign(createStageInfo(campaign, code, h.page), { rule: LAYOUTS[code] }),
  )
  h.until(() => h.page.match.screen()?.ixo?.curState, 10_000)
  const screen = appEnv.getTopAppUI()
  if (!(screen instanceof uiPool147)) throw new Error('no 147 screen')
  const { ixo } = screen
  // Each stroke waits for the aiming state before it starts, and returns once the shot state has
  // been left. The next stroke, or the caller, may therefore find the game still on its way to
  // aiming, or over.
  const play = (...strokes: CueStroke[]) => {
    for (const stroke of strokes) {
      h.until(() => ixo.curState === ixo.stAim)
      ixo.switchState(ixo.stShootRun, 1, shootVOOf(ixo, stroke))
      h.until(() => ixo.curState !== ixo.stShootRun, 60_000)
    }
  }
  const text = (id: string) => screen.uiBox.requireItem(id).getText()
  return { screen, ixo, play, hud: () => [text('HudScore'), text('HudUndo')] }
}

test('a frame survives a reload with its score and its undos; an undo costs the third star', async () => {
  const h = await openMatchPage()
  const line = lineOf(ONE_RED)
  open(h, ONE_RED).play(...line.slice(0, 3))
  h.tick(60)
  h.restart()
  const { screen, ixo, play, hud } = open(h, ONE_RED)
  // The stage opens at 112. The three strokes add 1, 7 and 2, so the score goes 113, 120, 122, and
  // each undo steps back through the same figures.
  expect(hud()).toEqual(['122 / 147', '100'])
  screen.undoGame()
  expect(hud()).toEqual(['120 / 147', '99'])
  screen.undoGame()
  expect(hud()).toEqual(['113 / 147', '98'])
  // Two of three strokes are undone, so the line goes on from its second.
  play(...line.slice(1))
  expect(ixo.stOverXS.initVO).toMatchObject({ gameResult: 1, starVO: [1, 0] })
  expect(h.page.getCookie('QEVSaved', ONE_RED)).toBe('')
  screen.resetGame(2)
  expect(hud()).toEqual(['112 / 147', '100'])
  play(...line)
  expect(ixo.stOverXS.initVO).toMatchObject({ gameResult: 1, starVO: [1, 1] })
  expect(h.traps).toEqual([])
})

test('a lost frame goes on by undos, which are refilled once', async () => {
  const h = await openMatchPage()
  const { screen, ixo, play } = open(h, FAMOUS)
  // Each round misses on purpose and then undoes the loss. The first three undos use up the stock,
  // the fourth finds it refilled, and the seventh finds nothing, so the result is no longer -2 and
  // the entry is `false`.
  const left = Array.from({ length: 7 }, () => {
    play(MISS)
    screen.undoGame(2)
    return screen.gameResult === -2 && ixo.lgc147.undoCount
  })
  expect(left).toEqual([2, 1, 0, 2, 1, 0, false])
  expect(rateOfScore(LAYOUTS[FAMOUS], ixo.lgc147.playerScores[0], false)).toBe(0)
})

// `JSON.stringify` drops a key whose value is undefined, so the second case lacks `playerScores`
// altogether.
test.each([
  ['no JSON', '{"balls":['],
  ['no scores', JSON.stringify({ ...LAYOUTS[FAMOUS], playerScores: undefined })],
  ['no cue ball', JSON.stringify({ ...LAYOUTS[FAMOUS], balls: LAYOUTS[FAMOUS].balls.slice(1) })],
])('a saved position with %s is refused', async (_, saved) => {
  const h = await openMatchPage()
  h.page.setCookie('QEVSaved', ONE_RED, saved, 0)
  expect(open(h, ONE_RED).hud()).toEqual(['112 / 147', '100'])
})
