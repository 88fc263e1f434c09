/*
 * Checks when a tap on the adviser's button turns the aim and what the badge on it shows.
 * `openWithAdviser` starts a match and waits until a state is entered, then hands out `ask`, which
 * taps, and `count`, which reads the badge. Both act on the same button, so the order of the calls
 * within an expectation counts.
 */
import { expect, test } from 'vitest'
import type { Adviser } from '#pool/ixo/Pool/game/ai/types.ts'
import type { stAim } from '#pool/ixo/Pool/ui/aim/stAim.ts'
import { openMatchPage } from '../match/fixture.ts'

/** A game of two people with the power bar. `ask` tells whether a tap on the adviser turns the aim. */
async function openWithAdviser(more: Partial<Adviser>) {
  const h = await openMatchPage()
  const { match } = h.page
  h.page.isAimModeV = 0
  match.start('8Ball', { aiBot: { user: { userId: 'AIBot' }, def: { useNum: 1 }, ...more } })
  h.until(() => match.screen()?.ixo.curState, 10_000)
  const ixo = match.ixo()
  const aim = ixo.stAim as stAim
  const key = aim.uiBox.requireItem('BtnBot')
  const ask = () => {
    h.tick(60)
    // 9 is only a mark: if the angle still has this value after the tap, no aim came.
    aim.camAngleZ = 9
    const [x, y] = key.local2Scr([0, 0])
    h.tap(x, y)
    h.tick(300)
    return aim.camAngleZ !== 9
  }
  return { h, ixo, aim, ask, count: () => key.requireItem('GemTxt').getText() }
}

test('an adviser helps as often as he is asked, but only in so many turns', async () => {
  const { h, ixo, aim, ask, count } = await openWithAdviser({})
  // Two taps in one turn cost a single use: the badge falls from 1 to 0, yet both are answered.
  expect([count(), ask(), ask(), count()]).toEqual(['1', true, true, '0'])
  aim.strike(380)
  h.tick(2)
  h.until(() => ixo.curState === aim, 60_000)
  expect(ask()).toBe(false)
})

test.each([
  [{ isResting: 1 }, 'Resting', false],
  [{ isEmpty: 1, storyUser: { pic: 'Ch15', talk: 'Beat me first.' } }, '1', true],
] as const)('no aim comes from an adviser with %j', async (adviser, badge, talks) => {
  const { h, ask, count } = await openWithAdviser(adviser)
  const { appEnv } = h.page
  expect([ask(), count(), appEnv.curPmt === appEnv.dlgTalk]).toEqual([false, badge, talks])
})
