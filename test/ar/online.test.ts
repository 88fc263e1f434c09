/*
 * Plays AR matches between separate pages that share one set of online games. atPrompts seats the
 * players and opens the game for each; meet also confirms each prompt and gives every seat a
 * Walker. Time passes for the pages together through `advance` and `until`, so a test moves one
 * player and then lets the others catch up.
 */
import { expect, onTestFinished, test } from 'vitest'
import { OnlineGames, type Player } from '../online/fixture.ts'
import { tapReady, Walker } from './fixture.ts'

async function atPrompts(mode: string, count: number) {
  const games = await OnlineGames.start()
  // Registered before any player joins, so the games are closed even if a later step or the test
  // fails.
  onTestFinished(() => games.close())
  for (let i = 0; i < count; i++) await games.addPlayer()
  const { gameId, seats } = await games.seek(...games.players)
  for (const player of seats) player.open(mode, gameId)
  await games.advance(3000)
  return { games, seats }
}
async function meet(mode: string, count: number) {
  const { games, seats } = await atPrompts(mode, count)
  for (const { h } of seats) tapReady(h)
  await games.until(() => seats.every(({ state }) => state))
  await games.advance(1000)
  return { games, seats, walkers: seats.map(({ h, ixo }) => new Walker(h, ixo)) }
}
async function playToResult(games: OnlineGames) {
  // At most one player is expected to aim; while balls roll or a bot plays there may be none, and
  // the loop then only lets time pass.
  const next = () => games.players.find(({ state }) => state === 'stAim')
  const isOver = () => games.players.every(({ state }) => state === 'stOverXSPvP')
  for (let shots = 0; !isOver(); shots++) {
    expect(shots).toBeLessThan(150)
    const player = next()
    if (player) new Walker(player.h, player.ixo).playBestShot()
    await games.advance(500)
    await games.until(() => next() || isOver(), 600_000)
    await games.advance(500)
  }
}
/**
 * A dropped ball becomes null and an unused number undefined, so the comparison covers which balls
 * are left as well as where they lie.
 */
const tableOf = ({ ixo }: Player) =>
  ixo.gameLogic.balls.map(ball => (ball?.dropped ? null : ball?.getPos?.()))

test('two stand at opposite ends, see the same line and pull, and stay in step to the result', async () => {
  const { games, seats, walkers } = await meet('8Ball_OnlineAR', 2)
  expect(walkers.map(({ eye }) => eye.map(Math.round))).toEqual([
    [20, 50, 15],
    [80, 50, 15],
  ])
  // Either seat may have the first turn, so the roles follow from the state.
  const [shooter, watcher] = seats[0].state === 'stAim' ? walkers : walkers.toReversed()
  shooter.standAround(3)
  // Longer than a shot clock would run.
  await games.advance(40_000)
  expect(watcher.ixo.stAimRP.camAngleZ).toBeCloseTo(3)
  shooter.standAround(Math.PI)
  const letGo = shooter.pull(300)
  await games.advance(5000)
  // The watcher sees the cue drawn back before the shooter has let go.
  expect(watcher.ixo.gameEnv.aimObj.getCuePullPos()).toBeCloseTo(11.5)
  letGo()

  await playToResult(games)
  expect(tableOf(seats[0])).toEqual(tableOf(seats[1]))
}, 60_000)

test('a player whose opponent gives up before he is ready sees his win at once', async () => {
  const { games, seats } = await atPrompts('8Ball_OnlineAR', 2)
  const [ada, ben] = seats
  tapReady(ada.h)
  await games.until(() => ada.state === 'stAim')
  new Walker(ada.h, ada.ixo).playBestShot(300)
  // Waits until the shot has been added as a round. Ben has not confirmed his prompt all this
  // time, so his game must start straight at the result.
  await games.until(() => ada.match.rounds.length > 1, 60_000)
  ada.match.NT_ForceEnd('SURRENDER')
  await games.until(() => ben.state)
  expect([ben.state, ben.screen.gameResult, ben.appEnv.getTopAppUI()]).toEqual(['stOverXSPvP', 1, ben.screen])
})

test('a bot plays to the result', async () => {
  const { games } = await meet('8Ball_BotAR', 1)
  await playToResult(games)
}, 60_000)
