import { expect, onTestFinished, test } from 'vitest'
import type { InviteRule } from '#protocol/records.ts'
import { controlsOf } from '../walk/controls.ts'
import { OnlineGames } from './fixture.ts'

const modes: InviteRule['mode'][] = ['8Ball', '9Ball', 'Snk']

test.each(modes)(
  'the result of %s shows all badges that were earned, and the profile counts them',
  async mode => {
    const games = await OnlineGames.start()
    onTestFinished(() => games.close())
    const [ada, ben] = [await games.addPlayer(), await games.addPlayer()]
    await games.enter(`${mode}_Online`, await games.invite(ada, ben, mode), ada, ben)
    const seat = ada.ixo.gameLogic.players.findIndex(player => player.isLocalPlayer)
    Object.assign(ada.ixo.gameLogic.playerBages[seat], { passPot: 1, stopBall: 1 })
    await games.playShot(380)
    ben.match.NT_ForceEnd('SURRENDER')
    await games.until(() => ada.state === 'stOverXSPvP')
    await games.advance(5000)

    const badges = ada.ixo.utBages.genCommonBages(1, seat)
    const earned = Object.entries(badges).filter(([, num]) => num > 0)
    expect(earned.map(([code]) => code)).toEqual(expect.arrayContaining(['passPot', 'stopPot']))
    expect(controlsOf(ada.h).filter(({ name }) => name.includes('BtnBage'))).toHaveLength(earned.length)
    expect(await games.medals(ada)).toMatchObject(
      Object.fromEntries(earned.map(([codeName, num]) => [codeName, { num }])),
    )
  },
)
