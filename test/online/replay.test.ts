/*
 * Replaces the recorded moves of a break with a long thought followed by an even turn of the cue,
 * then times its replay. The replay has to cut the thought short, keep the turn at full length and
 * stand still while the menu is open.
 */
import { expect, onTestFinished, test } from 'vitest'
import { OnlineGames } from './fixture.ts'

/** The shooter thinks for a long time, and then turns the cue evenly; ms. */
const THOUGHT = 20_000
const TURNING = 3000
const MENU = 5000

test.each([
  ['live', 1000],
  ['turn-based', 300],
])('a %s round is watched at the pace of its movements, with short pauses', async (kind, longestPause) => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const players = [await games.addPlayer(), await games.addPlayer()]
  const [ada, ben] = players
  const gameId = kind === 'live' ? (await games.seek(...players)).gameId : await games.invite(ada, ben)
  await games.enter('8Ball_Online', gameId, ...players)
  await games.playShot(380)
  ben.match.NT_ForceEnd('SURRENDER')
  await games.until(() => ada.state === 'stOverXSPvP')

  const [round] = ada.match.rounds
  const stroke = round?.curMoves.find(({ op }) => op === 'shootCue')
  if (!round || !stroke) throw new Error('the break has no stroke')
  // Thirty moves, 100 ms apart, from 20,000 to 22,900 ms; the stroke follows at 23,000.
  const turned = Array.from({ length: 30 }, (_, i) => ({
    op: 'cueAim',
    angZ: i / 100,
    time: THOUGHT + (i * TURNING) / 30,
  }))
  round.moves = round.curMoves = [...turned, { ...stroke, time: THOUGHT + TURNING }]

  ada.screen.gotoRound(0, 1)
  await games.advance(4000)
  ada.screen.OnStartRPClick()
  const begin = games.now
  // Opens the menu halfway through the turn: after 2500 ms for a live round, 1800 for a turn-based
  // one.
  await games.advance(longestPause + TURNING / 2)
  ada.screen.showMenu()
  await games.advance(MENU)
  ada.screen.hideMenu()
  await games.until(() => ada.state === 'stShootRun')
  // A live round should take 1000 + 3000 + 5000 = 9000 ms until the stroke, within 300 either way.
  const late = games.now - begin - longestPause - TURNING - MENU
  expect(Math.abs(late) < 300, `${late} ms late`).toBe(true)
})
