/*
 * Plays shot-limit stages by pulling the cue with a finger, and checks score, coins, stars and
 * restarts. `open` starts a stage directly and closes its rules; the last test goes through the
 * map instead. `pull` makes the gesture, and `shoot` adds the wait for the balls and hands back
 * the result of the round.
 */
import { expect, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import { shotLimitStages } from '#pool/data/dlc/miniGames/shotLimitStages.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { uiVovStory } from '#pool/ixo/Pool/ui/coinTable/uiVovStory.ts'
import { openMatchPage } from '../match/fixture.ts'
import { openMap } from '../stages/fixture.ts'

function readRules(h: Headless) {
  const { appEnv } = h.page
  h.until(() => appEnv.curPmt === appEnv.dlgTalk, 10_000)
  appEnv.dlgTalk.closeDlg(1)
}
async function open(code = 'CTAJian_0_1') {
  const h = await openMatchPage()
  const { appEnv } = h.page
  const stage = shotLimitStages[code](h.page)
  h.tick(60)
  appEnv.openGame('Shk_Story', stage)
  readRules(h)
  // `stage.ui` is missing until the screen has opened, hence the optional access while waiting.
  h.until(() => stage.ui?.ixo.curState, 10_000)
  const screen = appEnv.getTopAppUI()
  if (!(screen instanceof uiVovStory)) throw new Error('no story screen')
  return { h, stage, screen, ixo: screen.ixo, logic: screen.ixo.lgcShk }
}
function pull(h: Headless, ixo: Ixo, length: number) {
  h.until(() => ixo.curState === ixo.stAim, 10_000)
  h.tick(30)
  // The cue box gives the start of the drag in screen coordinates; `length` is added to x there,
  // so it is a distance on the screen.
  const [x, y] = ixo.stAim.uiBox.boxCue.local2Scr([150, 50])
  for (const [kind, dx] of [
    ['press', 0],
    ['move', length],
    ['lift', length],
  ] as const) {
    h.input({ kind, pen: 0, x: x + dx, y })
    h.tick(3)
  }
}
function shoot(h: Headless, ixo: Ixo, length: number) {
  pull(h, ixo, length)
  // This relies on `pull` having started the run already; in any other state the wait would end at
  // once with the result of an earlier round.
  h.until(() => ixo.curState !== ixo.stShootRun, 60_000)
  return ixo.gameLogic.newRndVO
}

test('coins count only with a pot and without a foul, and the last shot ends the stage as won', async () => {
  const { h, ixo, logic, screen, stage } = await open()
  // A pull of 9 is too short to shoot and uses up no shot, while the pulls of 12 further down
  // count.
  pull(h, ixo, 9)
  expect(ixo.curState).toBe(ixo.stAim)
  expect(shoot(h, ixo, 90)).toMatchObject({ shotScore: 20, coinNum: 1 })
  expect(logic.getTgtBalls()).toEqual([1])
  // The cue ball follows the blue one into the pocket.
  expect(shoot(h, ixo, 200)).toMatchObject({ shotScore: -20, pickUpCue: 1 })
  h.until(() => ixo.curState === ixo.stAim)
  expect(logic.cueBall.getPos().slice(0, 2)).toEqual([50, 50])
  // The foul leaves the coin count at 1, the coin won by the first shot.
  expect([logic.getTgtBalls(), logic.curCoin]).toEqual([[1], 1])
  expect(logic.coins.filter(coin => coin && !coin.deadOut)).toHaveLength(1)
  // Two shots are gone, so these are numbers three to six, and just the sixth may end the game. It
  // is won although both stars are missing.
  for (let shot = 3; shot <= 6; shot++) expect(shoot(h, ixo, 12).gameEnd).toBe(shot === 6 ? 1 : 0)
  h.until(() => screen.gameResult === 1)
  expect(stage.getWinStar()).toEqual([0, 0])

  // The same screen starts over: shot 1, both target balls back, and the first star held again
  // until it is lost.
  screen.overStateDone(0)
  expect([logic.curShot, logic.getTgtBalls(), stage.getWinStar()]).toEqual([1, [2, 1], [1, 0]])
})

test('an object ball rolls through a coin', async () => {
  const { h, ixo, logic } = await open('CTDaiJueYe_0_1')
  expect(shoot(h, ixo, 250)).toMatchObject({ shotScore: 10, coinNum: 0 })
  // The pot scores 10, but a coin touched by an object ball is not collected, so both remain.
  expect(logic.coins.filter(coin => coin?.coin)).toHaveLength(2)
})

test('a restart at any moment of a shot is a fresh start', async () => {
  const { h, ixo, logic, screen } = await open()
  // The waits reach from the moment of the stroke to well after it. The 3000 that follow give
  // anything left over from the old shot time to spoil the new game.
  for (const ticks of [0, 70, 130, 200, 330]) {
    pull(h, ixo, 230)
    h.tick(ticks)
    screen.resetGame()
    h.advance(3000)
    expect([logic.curShot, screen.showScore, ixo.curState?.name]).toEqual([1, 0, 'stAim'])
  }
  pull(h, ixo, 230)
  screen.closeGame()
  h.advance(5000)
  expect(h.traps).toEqual([])
})

test.each(['CN', 'EN', 'TW'])('every shot-limit stage starts from the map in %s', async Language => {
  const { h, map, wallet, tap, screen, isAiming } = await openMap({ properties: { Language } })
  for (const code of Object.keys(shotLimitStages)) {
    // Turns a stage code into the name of its group: `CTAJian_0_1` loses everything from the first
    // underscore and becomes `ZellAJian`.
    map.showGroupById(code.replace(/^CT|_.*/g, part => (part === 'CT' ? 'Zell' : '')))
    h.tick(30)
    const stage = map.gameStory?.subGames.find(({ codeName }) => codeName === code)
    if (!stage) throw new Error(`${code} is not in its group`)
    stage.locked = 0
    wallet.updateCash(100)
    map.setHotStage(stage.stageIdx)
    h.tick(60)
    tap('BtnPlay')
    readRules(h)
    h.until(isAiming)
    expect(/\p{Script=Han}/u.test(JSON.stringify(screen()?.startVO.getStarInfo?.()))).toBe(Language !== 'EN')
    screen()?.closeGame()
    h.advance(3000)
  }
  expect(h.traps).toEqual([])
})
