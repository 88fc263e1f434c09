/*
 * Plays one turn-based round in which ada shoots and ben watches through the observer state
 * installed into his game. Ben is still aiming 1.5 seconds after ada's ball is rolling, and then
 * shoots the same stroke from a `shootVO` without a `gostVO`.
 */
import { expect, onTestFinished, test } from 'vitest'
import installObserver from '#pool/ixo/Pool/ui/playback/stAimOB.ts'
import { OnlineGames } from './fixture.ts'

test('the observer playback takes the stroke from the list of the round, without its aim line', async () => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const [ada, ben] = [await games.addPlayer(), await games.addPlayer()]
  await games.enter('8Ball_Online', await games.invite(ada, ben), ada, ben)
  const { ixo } = ben
  installObserver(ixo)
  const { stAimOB, gameLogic } = ixo
  stAimOB.init()
  ixo.switchState(stAimOB, 1, {})
  // The middle place is where ball 1 lies, so `checkCuePos` has to refuse it; of the three, [33,
  // 50] alone is accepted.
  const places = [[31, 50], gameLogic.balls[1]?.getPos?.() ?? [], [33, 50]]
  expect(places.map(pos => stAimOB.checkCuePos(pos))).toEqual([0, 0, 1])
  expect(gameLogic.cueBall.getPos()[0]).toBeCloseTo(34.6)

  ada.shoot(380)
  await games.advance(1500)
  expect([ada.state, ben.state]).toEqual(['stShootRun', 'stAimOB'])
  await games.until(() => ben.state === 'stShootRun')
  expect(ixo.stShootRun).toMatchObject({
    shootVO: expect.not.objectContaining({ gostVO: expect.anything() }),
  })
  await games.until(() => ben.match.curRound === 1)
})
