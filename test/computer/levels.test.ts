import { expect, test } from 'vitest'
import { PRESETS } from '#pool/ixo/Pool/dlc/quick/starts.ts'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import lgc_9ball from '#pool/ixo/Pool/game/nineBall/lgc_9ball.ts'
import { openComputerGames } from './fixture.ts'

/** `GAMES=200` plays so many between all neighbouring levels, and prints statistics. */
const GAMES = Number(process.env.GAMES ?? 0)
/** Ray tests in a tick: each takes some microseconds on a full table, and a frame has room for 8 ms. */
const MAX_RAY_TESTS = 200

const levels = PRESETS.filter(({ rule }) => rule.ai > 0)
const [weakest, ...stronger] = levels
const strongest = stronger.at(-1)!
const pairs = GAMES
  ? stronger.map((strong, i) => [strong, levels[i]] as const)
  : [[strongest, weakest] as const]
const kinds = [
  ['8-ball', lgc_8ball],
  ['9-ball', lgc_9ball],
] as const

test.each(kinds.flatMap(([kind, rules]) => pairs.map(([strong, weak]) => ({ kind, rules, strong, weak }))))(
  '$kind: $strong.rule.codeName is a match for $weak.rule.codeName, and no search blocks a frame',
  async ({ kind, rules, strong, weak }) => {
    const computers = await openComputerGames(rules)
    const { logic } = computers
    computers.ixo.needChooseHole = rules === lgc_8ball ? 1 : 0
    let tests = 0
    let most = 0
    computers.start(0)
    const placed = Object.getPrototypeOf(logic.cueBall) as typeof logic.cueBall
    const { rayTest } = placed
    placed.rayTest = function (...args) {
      tests++
      return rayTest.apply(this, args)
    }
    computers.onSearchTick = () => {
      most = Math.max(most, tests)
      tests = 0
    }
    const games = GAMES || 20
    let wins = 0
    let shots = 0
    for (let n = 0; n < games; n++) {
      // Each rack is broken by both.
      const isFirst = n % 2
      const players = isFirst ? [strong.rule, weak.rule] : [weak.rule, strong.rule]
      const { winner, turns } = computers.play(
        n >> 1,
        players as [typeof weak.rule, typeof weak.rule],
        weak.keep8Ball,
      )
      if (winner === (isFirst ? 0 : 1)) wins++
      shots += turns.length
    }
    placed.rayTest = rayTest
    if (GAMES) {
      const names = `${strong.rule.codeName} against ${weak.rule.codeName}`
      console.log(`${kind}, ${names}: ${wins} of ${games}, ${(shots / games).toFixed(1)} shots a game`)
    }
    // The two upper levels aim alike: there the player has less help, not a better opponent.
    const alike = strong.rule.ai === weak.rule.ai && strong.rule.dizzy === weak.rule.dizzy
    if (!alike) expect(wins).toBeGreaterThan(games / 2)
    expect(most).toBeLessThan(MAX_RAY_TESTS)
    expect(computers.h.traps).toEqual([])
  },
  60_000 + GAMES * 2000,
)
