/** Screens, results and the table that no menu opens. */
import { expect, onTestFinished, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import type { Item } from '#host/hud/types.ts'
import sv_game_env from '#pool/ixo/Pool/game/alternateTable/sv_game_env.ts'
import { practiceBest, practiceRule } from '#pool/ixo/Pool/game/contest/start.ts'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import lgc_player8ball from '#pool/ixo/Pool/game/rules/lgc_player8ball.ts'
import type { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { OnlineGames } from '../online/fixture.ts'
import { timeAttack } from '../pages/older.ts'
import { openShotRun } from '../table/shotRun.ts'
import { openMatchPage, shoot } from './fixture.ts'

/**
 * The mode loads first, so there may be no screen right after openGame; this waits until one is on
 * top.
 */
function screenOf(h: Headless) {
  h.until(() => h.page.appEnv.getTopAppUI())
  return h.page.appEnv.getTopAppUI() as GameUI
}
/**
 * Sends a tap to the place on the screen where the item's origin lies, instead of calling its
 * handler.
 */
function tap(h: Headless, item: Item) {
  const [x, y] = item.local2Scr([0, 0])
  h.tap(x, y)
}

test('the older match screen begins with ball in hand, and a win ends in the cup and is counted', async () => {
  const h = await openMatchPage()
  h.page.appEnv.openGame('8Ball_OB', { rule: { aimAid: 2, ai: 2 } })
  const screen = screenOf(h)
  const { ixo, uiBox } = screen
  // The top screen can exist before its game has entered a state, and stateParam is read next.
  h.until(() => ixo.curState)
  expect(ixo.stateParam).toMatchObject({ placeCue: 1, showLine: 1 })
  h.tick(30)
  // 380 is the full pull, so the run lasts long enough to look at the screen during it.
  shoot(h, ixo, 380)
  h.until(() => ixo.curState === ixo.stShootRun)
  // The speed button must be hidden while the balls of this first shot run.
  expect(uiBox.requireItem('BtnSpeed').getDisplay()).toBeFalsy()
  h.until(() => ixo.curState !== ixo.stShootRun)

  h.tick(30)
  // The win is declared by hand once the shot is over, which spares the test a whole game.
  screen.showOverState({ winner: 'NewPlayer' })
  h.advance(1000)
  // The page is new, so this is its first counted win; cookies hold text, hence '1'.
  expect([screen.gameResult, h.page.getCookie('QuickGame', 'WinNum')]).toEqual([1, '1'])
  // Takes the box of the offline result state if there is one, and the screen's own box otherwise.
  tap(h, (ixo.stOverOffline?.uiBox ?? uiBox).requireItem('BtnOK'))
  h.until(() => ixo.deadOut, 3000)
  expect(h.traps).toEqual([])
})

test('the older online result offers to follow the opponent', async () => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const { gameId, seats } = await games.seek(await games.addPlayer(), await games.addPlayer())
  // seek returns the players ordered by seat, not in the order they were added, so "ada" is
  // whoever sits first.
  const [ada, ben] = seats
  await games.enter('8Ball_OnlineOB', gameId, ada, ben)
  ben.match.NT_ForceEnd('SURRENDER')
  await games.until(() => seats.every(({ state }) => state === 'stOverOnline'))
  await games.advance(1000)
  expect([ada.screen.gameResult, ben.screen.gameResult, ada.lobby.curWinCombo]).toEqual([1, -1, 1])
  // BoxUser1 belongs to the player who looks at the screen and offers no like button; BoxUser2 is
  // the opponent's.
  const [own, other] = [1, 2].map(n => ada.screen.uiBox.requireItem(`BoxUser${n}`).requireItem('BtnLike'))
  expect([!!own.getDisplay(), !!other.getDisplay()]).toEqual([false, true])
  tap(ada.h, other)
  // Waits for both effects of the tap: the button goes, and the opponent appears in the list of
  // liked users.
  await games.until(() => !other.getDisplay() && ada.appEnv.data.bdys.likeList.findUserById(ben.id))
})

test('the older time attack tells its rules, allows a last shot after the time, and keeps the best score', async () => {
  const h = await openMatchPage()
  const { appEnv } = h.page
  appEnv.openGame('Vov_TimeAttack', timeAttack('Rules', 2000))
  const { ixo } = screenOf(h)
  h.until(() => appEnv.curPmt === appEnv.dlgTalk)
  h.tick(40)
  // No state has been entered yet: the game holds still until the rules have been confirmed.
  expect(ixo.curState).toBeNull()
  tap(h, appEnv.dlgTalk.uiBox.requireItem('Btn1'))
  h.until(() => ixo.curState === ixo.stAim)
  // Goes past the limit of 2000 given above, so the shot that follows is the one allowed after the
  // time.
  h.advance(3000)
  // Sets a score ahead of the shot, so that there is something to keep even if the shot adds
  // nothing.
  ixo.gameLogic.curScore = 70
  shoot(h, ixo, 380)
  h.until(() => appEnv.curPmt === appEnv.dlgInfo)
  // Read after the shot, since the shot itself may have changed the 70.
  const { curScore } = ixo.gameLogic
  h.tick(40)
  // Closing the dialog ends the game; the cookie is checked after that.
  appEnv.dlgInfo.closeDlg()
  h.until(() => ixo.deadOut, 3000)
  expect(h.page.getCookie('ZUVOziv', 'TopScore')).toBe(String(curScore))
})

test('the older contest result tells of a new best, and keeps it', async () => {
  const h = await openMatchPage()
  h.page.appEnv.openGame('Dpa_OB', { rule: practiceRule(h.page, 1) })
  const screen = screenOf(h)
  const { ixo } = screen
  h.until(() => ixo.curState)
  // A made-up score on a page that has played no practice before, so 150 has to count as a new
  // best.
  ixo.lgcDpa.curScore = 150
  screen.showOverState({})
  h.advance(1000)
  // The result must show the record text from the library, and practiceBest must read back the
  // same 150.
  expect(ixo.stOverDPA?.uiBox.requireItem('TxtRank').getText()).toBe(ixo.txtLib.创造记录)
  expect(practiceBest(h.page)).toBe(150)
})

test('the alternate table has a 3D game of its own, on which a break runs out', async () => {
  const { h, ixo, strike } = await openShotRun([sv_game_env, lgc_8ball, lgc_player8ball], {})
  const { gameEnv, gameLogic, data } = ixo
  // The table must not share the 3D game of the app's frame, as it is closed separately below.
  expect(gameEnv.game).not.toBe(ixo.appEnv.gameFrame.game)
  expect(gameEnv.cldMsk).toMatchObject({ Static: 772, DynamicObj: 879, CueBall: 111, CueGost: 9 })
  expect(gameEnv.gameVO.objs).toHaveLength(26)
  // The same user is entered a second time, which gives the logic two seats to fill.
  data.gameUsers.push(data.gameUsers[0])
  gameLogic.initGame()
  // The round has to be set up before a strike, because that places the balls; the fixed seed
  // repeats the same rack.
  gameLogic.initRound({ round: 0, initState: { seed: 1 } })
  const before = gameLogic.cueBall.getPos()
  strike({ angle: 0, power: 1 })
  expect(gameLogic.cueBall.getPos()).not.toEqual(before)
  // Closed twice on purpose: a repeated close must leave no trap behind either.
  gameEnv.closeGame()
  gameEnv.closeGame()
  expect(h.traps).toEqual([])
})
