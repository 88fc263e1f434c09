/*
 * Records the first round of an online match as a video, through the menu as a player would. One
 * test lets the recording finish, compares the filmed end position with the real one and shares
 * the file; the other disturbs it with the back key and the end of the match.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { Headless } from '#host/headless.ts'
import { controlsOf } from '../walk/controls.ts'
import { OnlineGames } from './fixture.ts'

function tap(h: Headless, id: RegExp) {
  // Takes the last match when several controls fit the pattern.
  const control = controlsOf(h).findLast(({ name }) => id.test(name))
  if (!control) throw new Error(`nothing to tap for ${id}: ${controlsOf(h).map(({ name }) => name)}`)
  h.tap(control.x, control.y)
  h.tick(40)
}

async function afterTheBreak() {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const [ada, ben] = [await games.addPlayer(), await games.addPlayer()]
  await games.enter('8Ball_Online', await games.invite(ada, ben), ada, ben)
  await games.playShot(380)
  await games.until(() => ada.match.curRound === 1)
  return { games, ada, ben }
}

function recordFirstRound({ h, screen, appEnv }: Awaited<ReturnType<OnlineGames['addPlayer']>>) {
  screen.showMenu()
  h.tick(40)
  tap(h, /BtnMenuShare/)
  appEnv.dlgMenu.OnBtnClick('Video')
  h.tick(40)
  tap(h, /RndList.*Btn/)
}

test.each([
  ['a stroke', true],
  ['no stroke', false],
])('a round with %s becomes a video, and waits to be played again', async (_, hasStroke) => {
  const { games, ada } = await afterTheBreak()
  const { h, ixo, match } = ada
  // Where the balls lay after the real break, without the first entry, the cue ball.
  const table = ixo.gameLogic
    .getRoundState()
    .balls.slice(1)
    .map(({ pos }) => pos)
  const first = match.rounds[0]
  if (first && !hasStroke) first.moves = first.moves?.filter(({ op }) => op !== 'shootCue')

  recordFirstRound(ada)
  let filmed: unknown
  // The condition runs again and again, and each pass in `stShootRunVCR` overwrites `filmed`. What
  // remains is the position near the end of the shot. Dropped balls are left out, as the list
  // above holds those on the table.
  await games.until(() => {
    if (ada.state === 'stShootRunVCR')
      filmed = ixo.gameLogic.balls.slice(1).flatMap(ball => (ball?.dropped ? [] : [ball?.getPos?.()]))
    return ada.appEnv.curPmt === ada.appEnv.dlgAsk
  })
  if (hasStroke) expect(filmed).toEqual(table.map(pos => pos.map(n => expect.closeTo(n, 3))))
  // The replay is back at round 0 and waits for the player to start it.
  expect([ada.state, match.curRound, ixo.stAimRP.waitStart]).toEqual(['stAimRP', 0, 1])
  // Answering the question with 1 is what leads to the share call checked next.
  ada.appEnv.dlgAsk.closeDlg(1)
  h.tick(40)
  expect(h.device.at(-1)).toEqual({
    name: 'share',
    args: [expect.stringMatching(/^temp:\/\/pool_\d+\.mp4$/)],
  })
  expect(h.traps).toEqual([])
})

test('a recording ignores the back key, and gives way to the result', async () => {
  const { games, ada, ben } = await afterTheBreak()
  const { h, screen } = ada
  recordFirstRound(ada)
  await games.until(() => ada.state === 'stAimVCR')
  // The recording was started from the menu, so that one has to be gone before the back key can
  // show whether it opens the menu again.
  await games.until(() => !screen.hud.menuBG.getDisplay())
  screen.goBack()
  h.tick(10)
  expect(screen.hud.menuBG.getDisplay()).toBe(0)
  ben.match.NT_ForceEnd('SURRENDER')
  await games.until(() => ada.state?.startsWith('stOver'))
  h.tick(100)
  expect([screen.hud.VcrBG.getDisplay(), h.traps]).toEqual([0, []])
})
