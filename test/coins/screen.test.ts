/*
 * Runs coin stages on the real match page, with screen, clock, pop-ups and dialogs. Each test
 * opens a stage of its own, then shoots through strike, which drives the aiming state directly,
 * and waits for the judgement or the result. Scores, remaining time and the best score in the
 * cookies show whether the screen and the table logic agree.
 */
import { expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { CoinStage } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import { uiVovStory } from '#pool/ixo/Pool/ui/coinTable/uiVovStory.ts'
import { openMatchPage } from '../match/fixture.ts'

const at = (x: number, y: number, more = {}) => ({ pos: [x, y, 0.55], ...more })
/** The first aim pots ball 1 in the upper middle pocket. */
const ONE_BALL = { balls: [at(50, 50), at(50, 55)], coins: [at(50, 52)], aimBall: 1, powerGuide: 0.15 }
/**
 * The extra ball lies off the line of the first aim, so one pot does not finish the stage.
 */
const TWO_BALLS = { ...ONE_BALL, balls: [...ONE_BALL.balls, at(38, 45)] }

async function open(stage: CoinStage) {
  const h = await openMatchPage()
  const { appEnv } = h.page
  h.tick(60)
  const tapped = h.page.tqz.now()
  // The stage comes last, so a test can override these defaults. The code name is also the cookie
  // under which the best score is kept.
  appEnv.openGame('Vov_Story', { codeName: 'test', checkWin: () => 1, hiScore: 1, showCoin: 1, ...stage })
  h.until(() => h.page.match.screen()?.ixo?.curState, 10_000)
  const screen = appEnv.getTopAppUI()
  if (!(screen instanceof uiVovStory)) throw new Error('no story screen')
  return { h, screen, ixo: screen.ixo, took: h.page.tqz.now() - tapped }
}
/**
 * Adds turn to the camera angle and shoots. It returns once the shot is running; otherwise
 * untilJudged, which waits for that state to end, would pass at once.
 */
function strike(h: Headless, ixo: Ixo, turn = 0) {
  h.until(() => ixo.curState === ixo.stAim)
  const aim = ixo.stAim as stAimX
  aim.camAngleZ += turn
  aim.resetAim()
  h.tick(2)
  aim.strike(200)
  h.until(() => ixo.curState === ixo.stShootRun)
}
const untilJudged = (h: Headless, ixo: Ixo) => h.until(() => ixo.curState !== ixo.stShootRun, 60_000)
const untilResult = (h: Headless, ixo: Ixo) => h.until(() => ixo.curState === ixo.stOverXS, 60_000)

test('a stage starts at once, pays coins and time, keeps its best, and a retry pays the same', async () => {
  // The spare 900 ms cover the time until the pot, so that ten full seconds are left to be paid.
  const { h, ixo, screen, took } = await open({ rule: ONE_BALL, timeLimit: 10_900, getWinStar: () => [1, 0] })
  expect(took).toBeLessThan(500)
  // The retry reaches the same 120 points, and an equal score is no new best.
  for (const getHiScore of [1, 0]) {
    strike(h, ixo)
    untilResult(h, ixo)
    // Ten seconds, the coin, the pot, all coins.
    expect(ixo.stOverXS.initVO).toMatchObject({
      gameResult: 1,
      starVO: [1, 0],
      score: 50 + 10 + 10 + 50,
      getHiScore,
    })
    // Still one round after the retry, so the recording starts afresh with each attempt.
    expect(screen.dataVCR.rounds).toHaveLength(1)
    screen.resetGame(2)
  }
  expect(h.page.getCookie('ZUVOziv', 'test')).toBe('120')
})

test('when the time is up one more shot is played, and then the stage is lost', async () => {
  const { h, ixo, screen } = await open({ rule: TWO_BALLS, timeLimit: 1000 })
  h.tick(120)
  expect(screen.uiBox.requireItem('HudTimeOut').getDisplay()).toBeTruthy()
  strike(h, ixo)
  untilResult(h, ixo)
  // A lost stage stores no best score, although a ball was potted.
  expect([screen.gameResult, h.page.getCookie('ZUVOziv', 'test')]).toEqual([-1, ''])
})

test('a one-shot stage is laid out again after a shot that leaves a ball', async () => {
  const { h, ixo } = await open({ rule: { ...TWO_BALLS, isOST: 1 } })
  strike(h, ixo)
  untilJudged(h, ixo)
  h.until(() => ixo.curState === ixo.stAim)
  // Ball 1 had been potted, yet two balls are to be dropped again, and its points are gone.
  expect([ixo.lgcVov.getTgtDropBalls(), ixo.lgcVov.curScore]).toEqual([[2, 1], 0])
})

test.each(['the shot', 'its pop-ups'])('a restart during %s leaves nothing behind', async during => {
  const { h, ixo, screen } = await open({ rule: ONE_BALL })
  strike(h, ixo)
  if (during !== 'the shot') untilJudged(h, ixo)
  // Far enough to be in the middle of the shot or of the pop-ups when the restart comes.
  h.tick(25)
  screen.resetGame()
  // Anything left over from the broken-off shot has time to arrive and would change the state or
  // the score.
  h.tick(400)
  expect([ixo.curState?.name, screen.showScore]).toEqual(['stAim', 0])
  strike(h, ixo)
  untilResult(h, ixo)
  // Coin 10, pot 10 and all coins 50; without a time limit no seconds are paid.
  expect(screen.showScore).toBe(70)
})

test('the quick challenge ends with its clock, and keeps the best score', async () => {
  const { h, ixo } = await open({ rule: { ...TWO_BALLS, codeName: 'Quick' }, timeLimit: 500, showCoin: 0 })
  h.tick(60)
  strike(h, ixo)
  untilResult(h, ixo)
  // One ball is still on the table, but here the end of the clock counts as a win. The score is 10
  // for the pot and 10 for the coin.
  expect(ixo.stOverXS.initVO).toMatchObject({ gameResult: 1, score: 20, getHiScore: 1 })
  expect(h.page.getCookie('ZUVOziv', 'TopScore')).toBe('20')
})

test('a run adds seconds and a coin; without a result state the character ends the stage', async () => {
  const rule = { ...ONE_BALL, coins: [], balls: [at(50, 50), at(50, 55), at(38, 45)] }
  const talks = { userWin: ['Well done'] }
  const { h, ixo, screen } = await open({
    rule,
    timeLimit: 60_000,
    timeBonus: 1,
    genCoinCombo: 3,
    showCoin: 2,
    talks,
    infoUser: 'Ch15',
  })
  // Without this state the result falls back to the character's dialog.
  Object.assign(ixo, { stOverXS: undefined })
  ixo.lgcVov.curCombo = 3
  strike(h, ixo)
  const left = screen.getTime()
  h.until(() => ixo.curState === ixo.stAim, 60_000)
  // The run was set to 3, so this pot is its fourth and adds two seconds and one coin.
  expect([Math.round((screen.getTime() - left) / 1000), ixo.lgcVov.totalCoin]).toEqual([2, 1])
  screen.showOverState({})
  const { dlgTalk } = h.page.appEnv
  h.until(() => dlgTalk.dlgVO?.talk === 'Well done' && !dlgTalk.needAddBages, 20_000)
  dlgTalk.closeDlg(0)
  h.until(() => ixo.curState === ixo.stAim)
  // Closing the dialog lays the stage out again, which also removes the coin that the run had
  // earned.
  expect([ixo.lgcVov.getTgtDropBalls(), ixo.lgcVov.totalCoin, h.traps]).toEqual([[2, 1], 0, []])
})

test('the guided dialog gives exactly its point, and only when the finger has found it', async () => {
  const { h, ixo } = await open({ rule: { ...ONE_BALL, cuePosGuide: [0, 1] } })
  const aim = ixo.stAim as stAimX
  const ballY = 1334 - 150 - ixo.cssLib.uiBottomGap
  aim.showCuePosDlg()
  // The tap 30 below the centre misses the guided point and changes nothing. The one at 50 is near
  // enough and gives exactly 1, not a value measured from the finger.
  for (const [dy, point] of [
    [30, 0],
    [50, 1],
  ]) {
    h.tick(40)
    h.tap(375, ballY + dy)
    h.tick(60)
    expect(aim.cuePos[1]).toBeCloseTo(point, 6)
  }
})

test('the menu can be answered, or left by the back key or a tap beside it, while a forced guide covers the page', async () => {
  const { h, screen } = await open({ rule: { ...ONE_BALL, spinTip: 2 } })
  const { appEnv } = h.page
  const cancel = () => {
    const [x, y] = appEnv.dlgTalk.uiBox.requireItem('Btn2').local2Scr([0, 0])
    h.tap(x, y)
  }
  // Key code 27 is Escape.
  const back = () => h.input({ kind: 'key', message: 0, key: 27, done() {} })
  for (const answer of [cancel, back, () => h.tap(375, 200)]) {
    screen.goBack()
    h.tick(40)
    answer()
    h.tick(40)
    expect([appEnv.curPmt, screen.ixo.curState?.name]).toEqual([null, 'stAim'])
  }
})

test('from its third pot on, a run earns seconds and new coins', async () => {
  const balls = [at(50, 50), ...[38, 40, 42, 44, 46].map(x => at(x, 45))]
  const rule = { balls, aimAng: -Math.PI / 2, powerGuide: 0.15, seed: 1 }
  const { h, ixo, screen } = await open({
    rule,
    timeLimit: 20_900,
    timeBonus: 1,
    genCoinCombo: 3,
    showCoin: 0,
  })
  const { lgcVov: logic } = ixo
  const earned = [1, 2, 3, 4].map(ball => {
    // Before each shot the cue ball and the next target are put on the same line, so every shot is
    // the same straight pot and the run does not break.
    logic.cueBall.resetPose([50, 50, 0.55])
    const target = logic.balls[ball]
    if (target?.getPos) target.resetPose([50, 55, 0.55])
    const aim = ixo.stAim as stAimX
    // strike adds an angle to the current one, so the difference is passed to arrive at aimAng.
    strike(h, ixo, rule.aimAng - aim.camAngleZ)
    untilJudged(h, ixo)
    h.until(() => ixo.curState === ixo.stAim)
    return [Math.floor(screen.getTime() / 1000), logic.totalCoin]
  })
  // The first two pots earn nothing, the third one second and a coin, the fourth two seconds and
  // another coin: 20, 20, 21, 23. The limit of 20.9 s leaves room for the time that passes while
  // the clock runs.
  expect(earned.join(' ')).toBe('20,0 20,0 21,1 23,2')
})
