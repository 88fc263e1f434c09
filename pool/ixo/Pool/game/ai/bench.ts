import { openComputerGames } from '#test/computer/fixture.ts'
import lgc_8ball from '../eightBall/lgc_8ball.ts'

const GAMES = 30

/** The longest tick while the computer searches, including everything else that runs in it. */
async function computerThinks() {
  const computers = await openComputerGames(lgc_8ball)
  const times: number[] = []
  let start = 0
  computers.h.tick = (tick => () => {
    start = performance.now()
    tick.call(computers.h)
  })(computers.h.tick)
  computers.onSearchTick = () => void times.push(performance.now() - start)
  for (let n = 0; n < GAMES; n++) computers.play(n, [{ ai: 2 }, { ai: 2, dizzy: 0.03 }])
  // The first game warms up; whatever else runs on the machine can only lengthen a tick.
  const sorted = times.slice(times.length / GAMES).sort((a, b) => b - a)
  const value = sorted[Math.floor(sorted.length / 1000)]
  return [{ name: 'computer-thinks', value, unit: 'ms in its longest ticks', atMost: 8 }]
}

export const benches = [computerThinks]
