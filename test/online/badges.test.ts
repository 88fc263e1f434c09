/*
 * Plays online matches between two pages and a server and follows the badges from the game logic
 * to the result screen and the profile. Counters are written into playerBages, a shot is played,
 * and ben gives up so that ada reaches the result. The server's count, read through medals, is the
 * final word.
 */
import { expect, onTestFinished, test } from 'vitest'
import type { InviteRule } from '#protocol/records.ts'
import { controlsOf } from '../walk/controls.ts'
import { OnlineGames } from './fixture.ts'

/**
 * Each name also gives the mode to open, for instance "Snk" opens "Snk_Online".
 */
const modes: InviteRule['mode'][] = ['8Ball', '9Ball', 'Snk']

test.each(modes)(
  'the result of %s shows all badges that were earned, and the profile counts them',
  async mode => {
    const games = await OnlineGames.start()
    onTestFinished(() => games.close())
    const [ada, ben] = [await games.addPlayer(), await games.addPlayer()]
    await games.enter(`${mode}_Online`, await games.invite(ada, ben, mode), ada, ben)
    const seat = ada.ixo.gameLogic.players.findIndex(player => player.isLocalPlayer)
    // Set before the shot and the surrender, because the result is built from these counters. The
    // logic's stopBall turns up as stopPot among the badges.
    Object.assign(ada.ixo.gameLogic.playerBages[seat], { passPot: 1, stopBall: 1 })
    await games.playShot(380)
    ben.match.NT_ForceEnd('SURRENDER')
    await games.until(() => ada.state === 'stOverXSPvP')
    await games.advance(5000)

    // The real shot may earn more badges than the two set by hand, so the expected number of
    // buttons is worked out here and not fixed.
    const badges = ada.ixo.utBages.genCommonBages(1, seat)
    const earned = Object.entries(badges).filter(([, num]) => num > 0)
    expect(earned.map(([code]) => code)).toEqual(expect.arrayContaining(['passPot', 'stopPot']))
    expect(controlsOf(ada.h).filter(({ name }) => name.includes('BtnBage'))).toHaveLength(earned.length)
    expect(await games.medals(ada)).toMatchObject(
      Object.fromEntries(earned.map(([codeName, num]) => [codeName, { num }])),
    )
  },
)

test('badges of a match by turns count in all visits, and a round that is watched again adds none', async () => {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  const [ada, ben] = [await games.addPlayer(), await games.addPlayer()]
  const gameId = await games.invite(ada, ben, '9Ball')
  await games.enter('9Ball_Online', gameId, ada, ben)
  // Both pages keep their own logic, so the counter has to be set on each for them to agree.
  for (const { ixo } of [ada, ben]) ixo.gameLogic.playerBages[0].passPot = 2
  await games.playShot(60)
  for (const { screen } of [ada, ben]) screen.closeGame()
  await games.until(() => ada.ixo.deadOut && ben.ixo.deadOut)

  for (const player of [ada, ben]) player.open('9Ball_Online', gameId, 1)
  // The games were opened anew at round 1, so the 2 from the first visit must have come back with
  // the stored match.
  await games.playShot(60)
  const counted = { passPot: 2, lostBallRight: 1 }
  expect(ada.ixo.gameLogic.playerBages[0]).toMatchObject(counted)
  ben.match.NT_ForceEnd('SURRENDER')
  await games.until(() => ada.state === 'stOverXSPvP')
  expect(await games.medals(ada)).toMatchObject({ passPot: { num: 2 } })

  // Raises the counter to 3 and goes to the same round again. Being back at 2 shows that watching
  // restores the counts and does not add to them.
  ada.ixo.gameLogic.playerBages[0].passPot++
  ada.screen.gotoRound(1)
  expect(ada.ixo.gameLogic.playerBages[0]).toMatchObject(counted)
})
