/*
 * Plays the campaign map by taps, strokes and clock steps, and checks what the player is shown and
 * charged. Tests open a map of their own with `openMap`; a reload is a second `openMap` that gets
 * the storage of the first page. A stage costs 100, and the wallet starts with 2000 unless a
 * cookie sets it, so the final cash tells how often a charge was made. Where loading itself is
 * tested, campaign scripts are swapped for broken or late ones.
 */
import { expect, test } from 'vitest'
import type { Script } from '#host/types.ts'
import { campaign } from '#pool/data/dlc/campaign/campaign.ts'
import { coinStageInfo } from '#pool/data/dlc/campaign/coinStageInfo.ts'
import { mover } from '#pool/data/dlc/coinTables/mover.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import { scripts } from '#pool/scripts.ts'
import { openMap } from './fixture.ts'

test('a stage is paid once, won, and the map goes on to the next one, also after a reload', async () => {
  const { h, map, wallet, screen, isAiming, tap } = await openMap()
  h.tap(460, map.listBox.local2Scr([0, 120])[1])
  expect(map.curStage?.stageIdx, 'a locked card takes no tap').toBe(0)
  // Tapped twice on purpose: cash of 1900 below proves that the second tap did not pay again,
  // which would leave 1800.
  tap('BtnPlay')
  tap('BtnPlay')
  h.until(isAiming)
  expect(wallet.cash).toBe(1900)
  h.tick(30)
  ;(screen()?.ixo.stAim as stAimX | undefined)?.strike(150)
  h.until(() => screen()?.ixo.curState?.name === 'stOverXS', 60_000)
  screen()?.closeGame()
  h.tick(120)
  expect([map.curStage?.stageIdx, map.gameStory?.totalStars]).toEqual([1, 3])
  const again = await openMap({ storage: h.storage })
  expect([again.map.curStage?.codeName, again.wallet.cash, h.traps]).toEqual(['f_1_002', 1900, []])
})

test('a miss of an earlier visit costs no star, and the next stage is paid once', async () => {
  const { h, map, wallet, screen, isAiming, tap } = await openMap()
  const visit = () => {
    tap('BtnPlay')
    h.until(isAiming)
    h.tick(30)
    ;(screen()?.ixo.stAim as stAimX | undefined)?.strike(150)
  }
  visit()
  // Reports the next turn by hand, with no tick since the strike, so this visit ends as a miss
  // whatever the stroke would have done.
  screen()?.startVO.OnUserTurn?.()
  screen()?.closeGame()
  h.tick(120)
  visit()
  h.until(() => screen()?.ixo.curState?.name === 'stOverXS', 60_000)
  h.tick(60)
  // The place is worked out once, before the first tap, because that tap may already change the
  // screen.
  const [x = 0, y = 0] = screen()?.ixo.stOverXS.uiBox.btnNext.local2Scr([0, 0]) ?? []
  h.tap(x, y)
  h.tap(x, y)
  h.until(isAiming)
  // Two visits to the first stage and one to the next make 2000 - 3 * 100 = 1700; a double charge
  // by the two taps would leave 1600.
  expect([map.gameStory?.totalStars, screen()?.startVO.codeName, wallet.cash]).toEqual([3, 'f_1_002', 1700])
})

test('without cash the play button gives way, until the wallet has grown or is topped up', async () => {
  const { h, map, wallet, tap } = await openMap({ cookies: { QEVStory: { Cash: '97' } } })
  const canPlay = () => !!map.uiBox.requireItem('HudBtnPlay').getDisplay()
  expect(canPlay()).toBe(false)
  // Nothing is tapped here: 97 is short of the price of 100, and time alone has to bring the
  // button back.
  h.until(canPlay, 9000)
  wallet.updateCash(-100)
  tap('BtnAddCash')
  expect([canPlay(), wallet.cash]).toEqual([true, 1000])
})

test('the group list leads to another campaign, which is remembered with its stage', async () => {
  const { h, map, tap } = await openMap({ cookies: { QEVStory: { Zell147King_HotStage: '99' } } })
  tap('BtnGroup', 200)
  h.tick(20)
  tap('Zell147King', 200)
  h.tick(30)
  // The stored stage 99 is not taken over; the campaign opens at index 0.
  expect([map.curStage?.stageIdx, h.page.appEnv.gameFrame.showGameMode]).toEqual([0, '147'])
  map.setHotStage(21)
  const again = await openMap({ storage: h.storage })
  expect([again.map.curGroup?.codeName, again.map.curStage?.stageIdx]).toEqual(['Zell147King', 21])
})

test('a campaign that does not load and a layout that makes no sense end in a message, and cost nothing', async () => {
  const broken = campaign({
    codeName: 'ZellFancy',
    games: ['mover'],
    layouts: { mover },
    subGameInfoClass: coinStageInfo(3),
  })
  const { h, map, wallet, tap } = await openMap({
    scripts: {
      ...scripts,
      'data/dlc/ZellFancy_xs': async () => ({ default: broken }),
      'data/dlc/ZellAdvance_xs': async () => ({}),
    },
  })
  const { appEnv } = h.page
  map.showGroupById('ZellAdvance')
  h.tick(30)
  expect([appEnv.curPmt === appEnv.dlgInfo, map.curGroup?.codeName]).toEqual([true, 'ZellLife'])
  // Without this the first message would still be open, and the same check further down would pass
  // without a new one.
  appEnv.closePmt()
  map.showGroupById('ZellFancy')
  h.tick(60)
  tap('BtnPlay')
  h.tick(30)
  expect([appEnv.curPmt === appEnv.dlgInfo, wallet.cash]).toEqual([true, 2000])
})

test('a map that stayed empty without a network fills up after the message, which does not follow the player', async () => {
  const life = await scripts['data/dlc/ZellLife_xs']!()
  // Read at each call of the script's `default`, so flipping it later lets the same loaded script
  // install the campaign.
  let isOnline = false
  const later: Script<never> = {
    default: (...install) => isOnline && life.default?.(...install),
  }
  const { h, map } = await openMap({ scripts: { ...scripts, 'data/dlc/ZellLife_xs': async () => later } })
  const { appEnv } = h.page
  expect([appEnv.curPmt === appEnv.dlgInfo, map.curStage]).toEqual([true, null])
  appEnv.dlgInfo.goBack()
  h.tick(60)
  expect(appEnv.curPmt, 'there is time to leave the map').toBeNull()
  // On another tab the wait may bring no message; back on the map, two ticks are enough for it.
  appEnv.mainUIDock?.setCurTab(1)
  h.advance(10_000)
  expect(appEnv.curPmt).toBeNull()
  appEnv.mainUIDock?.setCurTab(0, 'Puzzle')
  h.tick(2)
  expect(appEnv.curPmt).toBe(appEnv.dlgInfo)
  appEnv.dlgInfo.goBack()
  isOnline = true
  // No tap asks for another try: the map has to fetch its stages by itself.
  h.until(() => map.curStage, 5000)
})
