/*
 * Plays AR games without a browser, from the start prompt to the result. A test opens a match
 * page, starts a game and confirms its prompt; only then is there a Walker, which moves the
 * player's eye and pulls the cue by finger input. The tests read back the aim angle, the hints,
 * the stroke and the cue ball. Positions are in table units and angles in radians, where azimuth 0
 * points along +x.
 */
import { expect, test, vi } from 'vitest'
import { quickAR } from '#pool/ixo/Pool/dlc/quick/starts.ts'
import { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { FULL_POWER, speedOfPull } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import type { stShootRun } from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import { openMatchPage } from '../match/fixture.ts'
import { onePot } from '../pages/ar.ts'
import { promptOf, tap, tapReady, Walker } from './fixture.ts'

const ESCAPE = 27
/**
 * Two digits mean a difference below 0.005. The result is an array, to be compared whole or spread
 * into a longer one.
 */
const near = (...values: number[]) => values.map(value => expect.closeTo(value, 2))

/**
 * Stops at the start prompt, so a test can still turn back there; atTheTable goes on to the first
 * state.
 */
async function openQuickGame() {
  const h = await openMatchPage()
  h.tick(60)
  h.page.appEnv.openGame('8Ball_AR', quickAR())
  return h
}
async function atTheTable() {
  const player = Walker.start(await openQuickGame())
  return { player, h: player.h, ixo: player.ixo, aim: player.aim }
}
const strokeOf = ({ ixo }: Walker) => (ixo.stShootRun as stShootRun).shootVO.speed

test('a game is played to its result by walking and pulling, and frees the camera', async () => {
  const { player, h, ixo } = await atTheTable()
  expect([player.eye, h.scenes.views()[0].backdrop]).toEqual([near(20, 50, 15), 2])
  // The limit of 100 shots makes a game that never ends fail instead of running on. The first shot
  // is pulled by 300, the others by 170.
  for (let shots = 0; ixo.curState !== ixo.stOverXS; shots++) {
    expect(shots).toBeLessThan(100)
    player.playBestShot(shots ? 170 : 300)
    expect(ixo.curState).toBe(ixo.stShootRun)
    h.until(() => ixo.curState === ixo.stAim || ixo.curState === ixo.stOverXS, 600_000)
    h.tick(30)
  }
  ixo.uiGameUI.closeGame()
  h.until(() => ixo.deadOut)
  expect([h.page.appEnv.gameARObj, h.scenes.walkControls()]).toEqual([null, null])
})

test('the aim follows the player, and a hint replaces the pull when the ball is out of sight or too far', async () => {
  const { player, aim } = await atTheTable()
  const { hudDisTip, boxCue } = aim.uiBox
  const hint = () => (hudDisTip.getDisplay() ? hudDisTip.requireObj('TxtDisTip').getText() : '')
  player.standAround(2)
  // camAngleZ is the azimuth at which the player stands, seen from the cue ball. He faces, and
  // shoots, the opposite way.
  expect([aim.camAngleZ, hint(), !!boxCue.getDisplay()]).toEqual([...near(2), '', true])
  // He keeps his place but now faces 2 instead of 2 + π, so the ball is behind him.
  player.stand(player.eye, 2)
  expect([hint(), !!boxCue.getDisplay()]).toEqual(['Cue ball is not in sight.', false])
  // He looks at the ball again, but from 64 units instead of the usual 22, which brings the other
  // hint. The pull that follows must not shoot.
  player.standAround(2, 64)
  expect(hint()).toBe('Cue ball is too far to shoot.')
  player.pull(200)()
  expect(aim.isShooted).toBe(0)
})

test('a short pull is taken back; a long one shoots, turned by the finger and not by walking', async () => {
  const { player, aim } = await atTheTable()
  player.standAround(Math.PI)
  player.pull(9)()
  expect(aim.isShooted).toBe(0)
  player.h.tick(20)
  // From azimuth π the shot goes along +x. The finger is 100 units aside, which turns it by 0.1,
  // so the stroke is about (21.89, 2.20, 0). Walking to azimuth 2 before letting go must change
  // nothing.
  const letGo = player.pull(280, 100)
  player.standAround(2)
  letGo()
  expect(strokeOf(player)).toEqual(near(22 * Math.cos(0.1), 22 * Math.sin(0.1), 0))
})

test('where its button is shown, the master view holds the aim and counts its tip as followed', async () => {
  const h = await openMatchPage()
  h.tick(60)
  const stage = onePot()
  h.page.appEnv.openGame('Vov_Story_AR', { ...stage, rule: { ...stage.rule, limitGemNum: 2 } })
  const player = Walker.start(h)
  const { aim } = player
  const button = aim.uiBox.requireItem('BtnMaster')
  aim.uiBox.requireItem('BoxMaster').setDisplay(1)
  player.standAround(-Math.PI / 2)
  // No cue has been drawn yet, so this tap leaves the standard view. The same tap works after the
  // drag below.
  tap(h, button)
  expect(aim.camMode).toBe(aim.MOD_STD)
  // Only a drawn cue finds a target.
  aim.OnPowerDragStart()
  aim.OnPowerDraging(50, 0)
  h.tick(12)
  aim.OnPowerDragEnd(0)
  h.tick(30)
  tap(h, button)
  // The player walks on to azimuth 2, yet the aim must stay at the -π/2 from which the master view
  // was entered.
  player.standAround(2)
  expect([aim.camMode, aim.camAngleZ]).toEqual([aim.MOD_MASTER, ...near(-Math.PI / 2)])
  expect(h.page.getCookie('QEVPool', 'MasterTipNum')).toBe('1')
})

test('a jump shot rises three times as steeply as the device looks down, and hits as its line shows', async () => {
  const { player, h, ixo, aim } = await atTheTable()
  const { aimObj } = ixo.gameEnv
  // The spy still calls the real addSeg, so the line is drawn as usual and its last path can be
  // compared with runBallPos.
  const path = vi.spyOn(aimObj, 'addSeg')
  h.page.appEnv.gameARObj?.fakeRotUp(0.25)
  tap(h, aim.uiBox.btnJump)
  h.tick(20)
  const letGo = player.pull(100)
  // Read while the cue is still held, to compare the predicted hit with the shot that is really
  // played.
  const { gostVO, runBallPos } = aim
  expect(path.mock.lastCall?.[0]).toEqual(runBallPos)
  letGo()
  expect((ixo.stShootRun as stShootRun).shootVO).toMatchObject({ gostVO: { ball: gostVO?.ball } })
  // A pull of 280 gives full power, so 100 gives 100/280 of it. The rise of 0.9 is three times a
  // look down of 0.3, and its sine gives the upward part of the speed.
  expect(strokeOf(player)[2]).toBeCloseTo(speedOfPull((100 / 280) * FULL_POWER) * Math.sin(0.9))
})

test('the cue ball in hand goes as far as the player, within its limits; aligning anew keeps it there', async () => {
  const { player, h, ixo, aim } = await atTheTable()
  const ball = () => ixo.gameLogic.cueBall.getPos().slice(0, 2)
  const [x, y] = ball()
  // The aim state is left and entered anew, because the ball in hand and the limit of x at 42 are
  // handed over on entry.
  ixo.switchState(null, 1)
  ixo.switchState(aim, 1, { placeCue: 1, tabMaxX: 42 })
  h.tick(20)
  tap(h, aim.uiBox.btnMovCue)
  // From the first eye point (20, 50) this is a step of (-2, 3), and the carried ball makes the
  // same step.
  player.stand([18, 53], 0)
  expect(ball()).toEqual(near(x - 2, y + 3))
  player.stand([30, 53], 0)
  // The second tap on the button puts the ball down. From here on it must stay at `placed`,
  // wherever the player goes.
  tap(h, aim.uiBox.btnMovCue)
  const placed = ball()
  expect(placed[0]).toBeLessThanOrEqual(42)

  // Counted once, before both rounds, so meshes left behind by either round would add up and
  // exceed the margin of 3.
  const meshes = h.scenes.views()[0].meshes.length
  // During a game the prompt can be confirmed or dismissed, and both ways lead back to the same
  // game. The eye returns to its first place and the cue ball stays where it was put.
  for (const close of [() => tapReady(h), () => h.key(ESCAPE)]) {
    player.standAround(2)
    tap(h, aim.uiBox.requireItem('BtnResetAR'))
    promptOf(h)
    expect(h.scenes.walkControls()).toBeNull()
    close()
    h.tick(300)
    expect([player.eye, ball(), h.scenes.views()[0].backdrop]).toEqual([near(20, 50, 15), placed, 2])
    expect(h.scenes.views()[0].meshes.length).toBeLessThanOrEqual(meshes + 3)
  }
})

test.each([
  ['at the prompt', false],
  ['before the table stands', true],
])('a player who turns back %s leaves the game', async (_, ready) => {
  const h = await openQuickGame()
  promptOf(h)
  // Once the prompt is confirmed, the way out is the button of the game's own screen; before that
  // it is the Escape key.
  if (ready) tap(h, tapReady(h).uiGameUI.uiBox.requireItem('BtnLeaveSearch'))
  else h.key(ESCAPE)
  h.tick(400)
  expect(h.page.appEnv.getTopAppUI()).not.toBeInstanceOf(GameUI)
  expect(h.scenes.walkControls()).toBeNull()
})

test('a coin stage is won from the side of the table; the cue strikes after a pause', async () => {
  const h = await openMatchPage()
  h.tick(60)
  h.page.appEnv.openGame('Vov_Story_AR', onePot())
  const player = Walker.start(h)
  player.standAround(-Math.PI / 2)
  player.pull(70)()
  h.tick(50)
  // The cue has been let go more than 50 ticks ago, yet the ball still lies at its starting point.
  expect(player.ixo.gameLogic.cueBall.getPos()).toEqual(near(50, 50, 0.55))
  h.until(() => h.page.appEnv.curPmt)
  expect(player.ixo.uiGameUI.gameResult).toBe(1)
})

test('the lesson leads through carrying, aiming and pulling to a pot', async () => {
  const h = await openMatchPage()
  h.tick(60)
  h.page.appEnv.openGame('Pool_Demo_AR', {}, 'uiDemoUIClass')
  const player = Walker.start(h)
  const { ixo, aim } = player
  const { demoTxt } = ixo
  const tip = () => ixo.gameUIBox.requireObj('TipText').getText()
  // Each step is an act and the tip that must show 20 ticks later. Some pairs of steps enclose a
  // limit: at (21.1, 45) the ball is still being carried, and at (20.9, 44.1) the next tip
  // appears; an azimuth of -0.04 is not yet good enough, -0.05 is. The last step pulls by only 5
  // and lets go, which must leave the lesson where it is.
  const steps: [act: () => unknown, tip: string][] = [
    [() => player.stand([10, 50], 0), demoTxt.请近白球2],
    [() => player.stand([25, 50], 0), demoTxt.可以摆球],
    [() => tap(h, aim.uiBox.btnMovCue), demoTxt.移动白球],
    [() => player.stand([21.1, 45], 0), demoTxt.移动白球],
    [() => player.stand([20.9, 44.1], 0), demoTxt.开始瞄准],
    [() => tap(h, aim.uiBox.btnMovCue), demoTxt.瞄准黑球],
    [() => player.stand(player.eye, 2), demoTxt.请看白球],
    [() => player.standAround(-0.04), demoTxt.瞄准袋口],
    [() => player.standAround(-0.05), demoTxt.开始拉杆],
    [() => player.pull(5)(), demoTxt.开始拉杆],
  ]
  for (const [act, text] of steps) {
    act()
    h.tick(20)
    expect(tip()).toBe(text)
  }
  const letGo = player.pull(380)
  expect(tip()).toBe(demoTxt.松手击球)
  letGo()
  // This is a speed of about 4.32, at 0.125 from the -x direction. It matches neither the long
  // pull, as 280 already gives 22 in the quick game, nor the 0.05 at which the player stands.
  expect(strokeOf(player)).toEqual(near(-4.2828, 0.5382, 0))
  h.until(() => ixo.curState === ixo.stOverOffline)
  const { balls, newRndVO } = ixo.gameLogic
  expect([balls[8]?.dropped, newRndVO.legal, h.page.getCookie('QEVDEMO', 'ARDemo')]).toEqual([1, 1, 'DONE'])
  h.tick(200)
  tap(h, ixo.gameUIBox.requireItem('BtnOK'))
  h.until(() => ixo.deadOut)
})
