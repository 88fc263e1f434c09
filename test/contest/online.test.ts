import { expect, onTestFinished, test, vi } from 'vitest'
import { boxDPARoom, type RoomTile } from '#pool/ixo/Pool/dlc/contest/roomTile.ts'
import { standingText, timeText } from '#pool/ixo/Pool/dlc/contest/standing.ts'
import type { dataIXOGame } from '#pool/ixo/Pool/game/online/dataIXOGame.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import type { uiDpaGame } from '#pool/ixo/Pool/ui/contest/uiDpaGame.ts'
import { scripts } from '#pool/scripts.ts'
import { type AdSystem, hookAdverts } from '#pool/ui/app/platform/adverts.ts'
import { OnlineGames } from '../online/fixture.ts'
import { straightPot } from './fixture.ts'

// The server draws the seed of its contests; on these tables `straightPot` finds a pot for every shot.
vi.mock('node:crypto', async original => {
  const crypto = await original<typeof import('node:crypto')>()
  return {
    ...crypto,
    randomInt: (min: number, max: number) =>
      max === 65_536 ? 11 : max ? crypto.randomInt(min, max) : crypto.randomInt(min),
  }
})

const HOUR = 3_600_000

async function startGames() {
  const games = await OnlineGames.start()
  onTestFinished(() => games.close())
  return games
}

/** A player at the contest tab, who taps what he sees. */
async function contestant(games: OnlineGames) {
  const player = await games.addPlayer({ scripts })
  const { h, appEnv } = player
  const top = () => appEnv.getTopAppUI()
  const item = (id: string) => {
    const box =
      (appEnv.curPmt === appEnv.dlgAsk && appEnv.dlgAsk.uiBox) ||
      (appEnv.curPmt === appEnv.dlgInfo && appEnv.dlgInfo.uiBox) ||
      top()?.uiBox
    if (!box) throw new Error('there is no screen')
    return box.requireItem(id)
  }
  const settle = async () => {
    await games.advance(600)
    await games.until(() => appEnv.curPmt !== appEnv.dlgWait, 15_000)
    await games.advance(600)
  }
  const tap = async (id: string, times = 1) => {
    const [x, y] = item(id).local2Scr([10, 10])
    for (let i = 0; i < times; i++) h.tap(x, y)
    await settle()
  }
  const screen = () => top() as uiDpaGame
  const reach = (...states: string[]) =>
    games.until(() => states.includes(screen().ixo?.curState?.name ?? ''))
  await games.until(() => appEnv.uiPoolStart?.curMode)
  await settle()
  appEnv.mainUIDock?.setCurTab(0, 'Prix')
  await settle()
  return {
    games,
    player,
    item,
    tap,
    screen,
    reach,
    text: (id: string) => item(id).requireObj().getText(),
    /** Makes a stroke that pots a ball, or misses, with the cue ball put where that is easy. */
    async strike(pots = true) {
      await reach('stAim')
      await games.advance(500)
      const { ixo } = screen()
      const aim = ixo.stAim as stAimX
      const { place, angle } = straightPot(ixo)
      const pull = pots ? 260 : 40
      ixo.gameLogic.cueBall.resetPose(place)
      aim.camAngleZ = angle + (pots ? Math.PI : 0)
      aim.setCuePos([0, 0.2, 0])
      aim.resetAim()
      aim.pull.OnPowerDragStart()
      await games.advance(300)
      aim.pull.OnPowerDraging(pull)
      await games.advance(300)
      aim.pull.OnPowerDragEnd(pull)
      await reach('stShootRun')
    },
    async shoot(pots = true) {
      await this.strike(pots)
      await reach('stAim', 'stOverXSDPA')
      // Sometimes a miss pots a ball all the same, and the game goes on.
      if (!pots && screen().ixo.curState?.name === 'stAim') await this.shoot(false)
    },
    async leaveResult() {
      await games.advance(2000)
      await tap('BtnHome')
      await games.until(() => top() === appEnv.mainUIDock)
      await settle()
    },
  }
}

test('a game gets into the list with one try, and its replay ends on the listed score at any speed', async () => {
  const games = await startGames()
  const ann = await contestant(games)
  await ann.tap('day')
  expect(ann.text('TxtTicket')).toBe('Tickets today: 3/3')
  await ann.tap('BtnPlay')
  await ann.tap('Btn2', 2)
  for (let shots = 0; shots < 7; shots++) await ann.shoot()
  ann.screen().ixo.gameLogic.playerBages[0].passPot = 3
  await ann.shoot(false)
  expect(await games.medals(ann.player)).toMatchObject({ passPot: { num: 3 } })
  const score = ann.screen().showScore
  expect(score).toBeGreaterThanOrEqual(70)
  expect(ann.text('TxtRank')).toBe('Ranking: No.1')
  await ann.leaveResult()
  expect([ann.text('TxtRank'), ann.text('TxtTicket')]).toEqual([
    `Score: ${score} / Ranking: No.1`,
    'Tickets today: 2/3',
  ])

  const bob = await contestant(games)
  await bob.tap('day')
  expect(bob.text('TxtScore')).toBe(`${score}`)
  for (const [watcher, way] of [
    [bob, 'slow'],
    [bob, 'fast'],
    [ann, 'skip'],
  ] as const) {
    await watcher.tap('BtnView')
    const { ixo } = watcher.screen()
    if (way === 'fast') ixo.stAimRP.OnSpeedClk()
    for (let skips = 0; way === 'skip' && skips < 5; skips++) {
      await watcher.reach('stAimRP')
      ixo.stAimRP.OnNextClk()
    }
    await games.until(() => ixo.curState === ixo.stOverXSDPA, 300_000)
    expect([way, watcher.text('TxtRank'), ixo.lgcDpa.curScore]).toEqual([way, 'Replay finished.', score])
    expect(watcher.player.h.log.lines.filter(line => line.includes('out of sync'))).toEqual([])
    await watcher.leaveResult()
  }
}, 60_000)

test('a game that is given up or left half played keeps its score, and its replay ends there', async () => {
  const games = await startGames()
  const ann = await contestant(games)
  await ann.tap('month')
  for (const shots of [1, 2]) {
    await ann.tap('BtnPlay')
    await ann.tap('Btn2')
    for (let i = 0; i < shots; i++) await ann.shoot()
    const score = ann.screen().showScore
    if (shots === 1) {
      await ann.tap('BtnMenu')
      await ann.tap('Btn1')
    } else ann.screen().closeGame()
    await games.advance(3000)
    await ann.tap('BtnView')
    await ann.reach('stOverXSDPA')
    expect([ann.text('TxtRank'), ann.screen().showScore]).toEqual(['Replay finished.', score])
    await ann.leaveResult()
  }
})

test('a stroke made without a network counts once the network is back, however long that takes', async () => {
  const ann = await contestant(await startGames())
  const { h, appEnv } = ann.player
  await ann.tap('day')
  await ann.tap('BtnPlay')
  await ann.tap('Btn2')
  await ann.reach('stAim')
  h.net.down = 1
  h.net.drop()
  const shot = ann.shoot()
  for (let questions = 0; questions < 2; questions++) {
    await ann.games.until(() => appEnv.curPmt === appEnv.dlgAsk)
    await ann.games.advance(600)
    await ann.tap('Btn2')
  }
  h.net.down = 0
  await shot
  const score = ann.screen().showScore
  expect(score).toBeGreaterThan(0)
  ann.screen().closeGame()
  await ann.games.advance(3000)
  expect(ann.text('TxtRank')).toBe(`Score: ${score} / Ranking: No.1`)
})

test.each([
  ['has come too late', true],
  ['has counted, though the reply was lost', false],
])('the server has ended the game when the player is back, and his last stroke %s', async (_, isLate) => {
  const ann = await contestant(await startGames())
  const { h, appEnv } = ann.player
  await ann.tap('day')
  await ann.tap('BtnPlay')
  await ann.tap('Btn2')
  await ann.shoot()
  const before = ann.screen().showScore
  const match = ann.screen().dataGame as dataIXOGame
  const { gameDLink: link, gameInfo } = match
  if (isLate) match.NT_Break()
  await ann.strike()
  h.until(() => match.pendRoundEndVO, 60_000)
  match.NT_Break()
  // Another try ends this one, as on a second device.
  const fields = { ixo: 'Pool', gameTag: gameInfo?.dpaGameTag ?? '' } as const
  appEnv.data.main.ask('StartDPAGame', fields, 10, link.retryNT, link)
  await ann.games.until(() => gameInfo?.endTime)
  await ann.games.advance(30_000)
  const { showScore } = ann.screen()
  expect(showScore > before).toBe(!isLate)
  if (isLate) {
    expect(ann.text('TxtInfo')).toBe('Too late: the contest is over.')
    await ann.tap('Btn1')
  } else await ann.leaveResult()
  await ann.games.advance(3000)
  expect(ann.text('TxtRank')).toBe(`Score: ${showScore} / Ranking: No.1`)
})

test('a game that ends after its contest says so, and the room goes on to the next contest', async () => {
  const games = await startGames()
  const ann = await contestant(games)
  const { h } = ann.player
  const pass = async (hours: number) => {
    h.sleep(hours * HOUR)
    await games.advance(3000)
  }
  await pass(10.9)
  await ann.tap('day')
  await ann.tap('BtnPlay')
  await ann.tap('Btn2')
  await pass(1.2)
  await ann.shoot()
  await ann.shoot(false)
  expect(ann.text('TxtRank')).toBe('Too late: the contest is over.')
  await ann.leaveResult()
  await ann.tap('BtnPlay')
  await ann.tap('Btn2')
  await ann.reach('stAim')
  ann.screen().closeGame()
  await games.advance(3000)
  expect(ann.text('TxtTicket')).toBe('Tickets today: 2/3')
  await pass(12)
  await ann.tap('BtnSwitchRank1')
  await pass(12)
  expect(ann.text('TxtTicket')).toBe('Tickets today: 3/3')
})

test("a contest's end interrupts nothing, and the room finds the next one as soon as it can", async () => {
  const games = await startGames()
  const ann = await contestant(games)
  const { h, appEnv } = ann.player
  await ann.tap('day')
  const room = appEnv.uiPoolStart?.panels.suDpaRoom as object as { gameInfo: { gameTag: string } }
  const after = async (hours: number) => {
    h.sleep(hours * HOUR)
    await games.advance(20_000)
    return [appEnv.curPmt, room.gameInfo.gameTag]
  }
  await ann.tap('BtnContest')
  expect(await after(12)).toEqual([appEnv.dlgInfo, 'D20240301'])
  await ann.tap('Btn1')
  await games.advance(6000)
  h.net.down = 1
  h.net.drop()
  expect(await after(24)).toEqual([null, 'D20240302'])
  h.net.down = 0
  await games.advance(60_000)
  expect([appEnv.curPmt, room.gameInfo.gameTag]).toEqual([null, 'D20240303'])
})

test('a video gives one second chance, which the server takes and the replay follows', async () => {
  const games = await startGames()
  const ann = await contestant(games)
  const { h, appEnv } = ann.player
  const ads: AdSystem = {
    hasRewardedVideo: () => true,
    showRewardedVideo() {
      ads.onRewarded?.()
      ads.onVideo?.(false)
    },
  }
  Object.assign(h.page.tqz, { AdSystem: ads })
  hookAdverts(appEnv)
  await ann.tap('day')
  await ann.tap('BtnPlay')
  await ann.tap('Btn2')
  await ann.shoot()
  const { ixo } = ann.screen()
  await ann.reach('stAim')
  // Straight into a pocket: the second chance begins with the cue ball in hand.
  const scratch = { speed: [-8, -8, 0], trq: [0, 0, 0], cuePos: [36, 44, 0.55], gostVO: null }
  ixo.data.game?.NT_SubmitMove({ op: 'shootCue', type: 'key', ...scratch }, 0)
  ixo.switchState(ixo.stShootRun, 1, scratch)
  await games.until(() => appEnv.curPmt === appEnv.dlgAsk)
  await games.advance(600)
  await ann.tap('Btn1')
  await ann.reach('stAim')
  expect(ixo.lgcDpa.newRndVO).toMatchObject({ gameEnd: 0, placeCue: 1 })
  await ann.shoot()
  await ann.shoot(false)
  const score = ann.screen().showScore
  expect([ann.text('TxtRank'), score >= 20]).toEqual(['Ranking: No.1', true])
  await ann.leaveResult()
  await ann.tap('BtnView')
  await games.until(() => ann.screen().ixo.curState?.name === 'stOverXSDPA', 120_000)
  expect(ann.screen().showScore).toBe(score)
  expect(h.log.lines.filter(line => line.includes('out of sync'))).toEqual([])
})

test('a room tile makes its entrance and takes a state', async () => {
  const { player, item, tap } = await contestant(await startGames())
  const tapped = vi.fn()
  const tile = item('muPrix').appendNewChild<RoomTile>(boxDPARoom([300, 400], 1, 'Day', tapped))
  tile.showInit()
  player.h.tick(120)
  for (const enable of [false, true]) {
    tile.setBtnEnable(enable, 'Played')
    await tap('BtnRoom')
  }
  expect([tile.getPos().slice(0, 2), tapped.mock.calls.length]).toEqual([[300, 400], 1])
})

test('without a server the room says so and can be left, and practice keeps its best score', async () => {
  const games = await OnlineGames.start()
  const ann = await contestant(games)
  const { appEnv } = ann.player
  await games.close()
  await ann.tap('week')
  expect(appEnv.curPmt).toBe(appEnv.dlgInfo)
  await ann.tap('Btn1')
  await ann.tap('BtnClose')
  await ann.tap('practice')
  await ann.shoot()
  await ann.shoot(false)
  const score = ann.screen().showScore
  expect(ann.text('TxtRank')).toBe('New high score!')
  await ann.leaveResult()
  expect(ann.text('TxtInfo')).toBe(`High score: ${score}`)
})

test('the room words the time left and a place beyond the list', async () => {
  const { player } = await contestant(await startGames())
  const txt = player.h.page.uiPoolStart.txtLib
  expect([53.2, 24, 1.5, 3, 0.99].map(hours => timeText(txt, hours * HOUR))).toEqual([
    'Time left: 2 days 5 hours',
    'Time left: 1 day',
    'Time left: 1 hour 30 minutes',
    'Time left: 3 hours',
    'The contest will end soon.',
  ])
  const list = Array.from({ length: 50 }, (_, i) => ({ userId: `u${i}`, score: 100 }))
  expect([80, 120].map(score => standingText(txt, { userId: 'me', score }, list, 1050))).toEqual([
    'Score: 80 / Ranking: approx No.65',
    'Score: 120 / Ranking: approx No.51',
  ])
})
