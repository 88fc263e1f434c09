/*
 * Plays whole games with a rough random shooter and compares, after every stroke, what the game's
 * own rules decided with what an independent judge concludes. The judge gets a snapshot taken
 * before the stroke and the log read after it, and returns its verdict as plain data. The game's
 * result is brought into the same form, with seats instead of user ids, so that one comparison
 * covers text, winner, turn, state, ball type and cue ball in hand. Aim and placement draw on one
 * fixed seed.
 */
import { expect, test } from 'vitest'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import lgc_9ball from '#pool/ixo/Pool/game/nineBall/lgc_9ball.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { seededRandom } from '../table/fixture.ts'
import { judge8Ball } from './eightBall.ts'
import { judge9Ball } from './nineBall.ts'
import { placeCue, shootRoughly } from './player.ts'
import type { Before } from './shot.ts'
import { openGame, type Played } from './table.ts'

/** `GAMES=200` plays more of them, and prints statistics. */
const GAMES = Number(process.env.GAMES ?? 10)
/** Limit that turns an endless game into an error. */
const SHOTS = 1000

const ballsOnTable = ({ logic }: Played) => new Set(logic.balls.filter(onTable).map(ball => ball.ballIdx))

/** What the referee sees before the stroke. The log fills while the balls run. */
function beforeShot(game: Played): Omit<Before, 'log' | 'called'> {
  const { logic } = game
  // map and Set build new containers, so settling the shot cannot change what the judge gets as
  // the state before it.
  return {
    shooter: logic.curPlayerIdx,
    state: logic.curState,
    types: logic.players.map(player => player.hitBallType),
    table: ballsOnTable(game),
    keeps8: !!logic.listener?.keep8Ball,
  }
}

test.each([
  ['8-ball', lgc_8ball, judge8Ball],
  ['9-ball', lgc_9ball, judge9Ball],
] as const)(
  '%s: two referees agree on every shot of whole games',
  async (_, rules, judge) => {
    const game = await openGame(rules)
    const { logic, ixo, told } = game
    const random = seededRandom(11)
    const seen = new Map<string, number>()
    const count = (what: string) => seen.set(what, (seen.get(what) ?? 0) + 1)
    let shots = 0
    const start = performance.now()
    for (let n = 0; n < GAMES; n++) {
      // In 8-ball, games 0 to 3 cover all four mixes of calling pockets and keeping the 8: game 0
      // has neither, 1 has both, 2 only calls, 3 only keeps the 8.
      ixo.needChooseHole = n % 3 && rules === lgc_8ball ? 1 : 0
      game.start(n, { keep8Ball: n % 2 ? 1 : 0 })
      for (let shot = 0; !logic.newRndVO.gameEnd; shot++) {
        if (shot > SHOTS) throw new Error(`game ${n} never ends`)
        shots++
        placeCue(game, random)
        if (random() < 0.01) {
          logic.giveUpTurn()
          continue
        }
        const before = beforeShot(game)
        let called = -1
        const { setTgtHole } = logic
        // Notes the called pocket on its way into the game. Without a call the index stays -1,
        // holePos[-1] is undefined and the judge gets null.
        logic.setTgtHole = pocket => {
          called = pocket
          setTgtHole.call(logic, pocket)
        }
        shootRoughly(game, random)
        const { newRndVO: out, shootLogs: log } = logic
        const verdict = judge({ ...before, log, called: ixo.gameEnv.holePos[called] ?? null })
        const seat = (id: string | null) =>
          id === null ? null : logic.players.findIndex(one => one.userId === id)
        const over = !!out.gameEnd
        const cueOff = log.some(one => (one.log === 5 || one.log === 6) && one.ball === 0)
        const next = logic.curPlayerIdx
        // Stands on both sides of the comparison, so a mismatch prints the game and shot it
        // belongs to.
        const where = { n, shot }
        expect({
          where,
          text: told.join(),
          winner: seat(out.winner),
          next: over ? null : seat(out.userId),
          state: logic.curState,
          type: logic.curHitType,
          hand: over ? null : [out.placeCue, out.pickUpCue],
        }).toEqual({
          where,
          text: verdict.text,
          winner: verdict.winner,
          next: verdict.next,
          state: verdict.state,
          type: over ? logic.curHitType : verdict.types[next],
          hand: over ? null : [verdict.foul ? 1 : 0, verdict.foul && cueOff ? 1 : 0],
        })
        expect(logic.curPlayer).toBe(logic.players[next])
        count(
          verdict.text ||
            (verdict.foul ? 'silent foul' : over ? 'won' : verdict.next === before.shooter ? 'on' : 'passed'),
        )
      }
    }
    const each = (performance.now() - start) / GAMES
    if (process.env.GAMES)
      console.log(`${each.toFixed()} ms and ${(shots / GAMES).toFixed()} shots a game`, seen)
    expect(game.h.traps).toEqual([])
    // A run that met fewer than seven kinds of outcome has tested too little.
    expect(seen.size).toBeGreaterThan(6)
  },
  30_000 + GAMES * 1000,
)
