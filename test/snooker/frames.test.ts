/*
 * Plays whole snooker frames in three settings: on a bare table beside a second referee, on the
 * screen against a computer, and online between two pages. The first compares the rules with
 * `SnookerJudge` after every shot, the others check the outcome of a finished frame. Shots are
 * capped where a test runs its own loop, so a frame that never ends fails with a message.
 */
import { expect, test } from 'vitest'
import { PRESETS } from '#pool/ixo/Pool/dlc/quick/starts.ts'
import aiPlaceCueSnk from '#pool/ixo/Pool/game/ai/aiPlaceCueSnk.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import lgc_Snk, { type lgcSnk } from '#pool/ixo/Pool/game/snooker/lgc_Snk.ts'
import game_envsnk from '#pool/ixo/Pool/game/table/game_envsnk.ts'
import { openComputerGames } from '../computer/fixture.ts'
import { shootRoughly } from '../judge/player.ts'
import { openMatch, playToResult } from '../match/fixture.ts'
import { OnlineGames } from '../online/fixture.ts'
import { seededRandom } from '../table/fixture.ts'
import { SnookerJudge } from './judge.ts'

/** `GAMES=100` plays more frames, and prints statistics. */
const GAMES = Number(process.env.GAMES ?? 6)
/** Limit that turns an endless frame into an error. */
const SHOTS = 400
const MINUTE = 60_000

test(
  'two referees agree on every shot of whole frames',
  async () => {
    const game = await openComputerGames(lgc_Snk, game_envsnk, aiPlaceCueSnk)
    const { ixo, told, h } = game
    const logic: lgcSnk = ixo.lgcSnk
    // A fixed seed repeats the same choices in every run, so a disagreement can be reproduced.
    const random = seededRandom(3)
    const seen = new Map<string, number>()
    for (let n = 0; n < GAMES; n++) {
      game.seat([{ ai: 2 }, { ai: 2, dizzy: 0.03 }])
      // Nobody concedes to a person.
      const computers = [[], [1], [0, 1]][n % 3]
      // Both seats are played by the computer, but the rules are told otherwise: by turns of three
      // frames no seat, seat 1 or both count as computers.
      for (const [seat, player] of logic.players.entries()) player.isAI = computers.includes(seat) ? 1 : 0
      logic.initRound({ round: 0, initState: { seed: n } })
      const judge = new SnookerJudge(computers)
      for (let shot = 0; judge.winner === null; shot++) {
        if (shot > SHOTS) throw new Error(`frame ${n} never ends`)
        // About one turn in a hundred is passed on. The judge has to be told as well, or the two
        // would disagree about the shooter from then on.
        if (!logic.newRndVO.pickUpCue && random() < 0.01) {
          logic.giveUpTurn()
          judge.passTurn()
        }
        // Rough shots bring fouls and misses that a computer player seldom makes. With the cue
        // ball in hand the computer plays, as the ball has to be placed first.
        if (!logic.newRndVO.placeCue && random() < 0.2) shootRoughly(game, random)
        else game.playTurn()
        // The judge works from the log of the shot and its own state, not from the verdict of the
        // rules.
        const { told: saying, inHand } = judge.judge(logic.shootLogs)
        const { newRndVO: out, players } = logic
        const table = logic.balls.slice(1).filter(onTable)
        // Once the frame is won, `turn` and `on` become false on both sides, as there is no next
        // shot to compare.
        const goesOn = judge.winner === null
        expect({
          where: [n, shot],
          told,
          scores: logic.playerScores,
          break: logic.curCueScore,
          winner: out.winner,
          turn: goesOn && [out.userId, out.placeCue],
          table: new Set(table.map(ball => ball.ballIdx)),
          on: goesOn && logic.getTgtBalls().filter(ball => onTable(logic.balls[ball])),
        }).toEqual({
          where: [n, shot],
          told: saying,
          scores: judge.scores,
          break: judge.break,
          winner: judge.winner === null ? null : players[judge.winner].userId,
          turn: goesOn && [players[judge.shooter].userId, inHand ? 1 : 0],
          table: judge.table,
          on: goesOn && judge.on,
        })
        // Counting the announcements shows whether the frames were eventful enough: more than five
        // different ones must have occurred.
        for (const text of told) seen.set(text, (seen.get(text) ?? 0) + 1)
      }
    }
    if (process.env.GAMES) console.log(seen)
    expect(h.traps).toEqual([])
    expect(seen.size).toBeGreaterThan(5)
  },
  30_000 + GAMES * 2000,
)

test('a frame against the weakest computer ends within half an hour', async () => {
  const { h, ixo } = await openMatch('Snk', { rule: PRESETS[0].rule })
  const start = h.tqz.now()
  playToResult(h, ixo)
  if (process.env.GAMES) console.log(`${((h.tqz.now() - start) / MINUTE).toFixed(1)} minutes`)
  // This is time on the game's own clock; the 30 seconds below limit the real duration.
  expect(h.tqz.now() - start).toBeLessThan(30 * MINUTE)
  const [own, other] = ixo.lgcSnk.playerScores
  // The sign turns the scores into a result: 60 to 45 gives 1, 45 to 60 gives -1.
  expect(ixo.stOverXS.initVO.gameResult).toBe(Math.sign(own - other))
  expect(h.traps).toEqual([])
}, 30_000)

test('two players finish a frame online in step, although one reloads his page', async () => {
  const games = await OnlineGames.start()
  const players = [await games.addPlayer(), await games.addPlayer()]
  const [first, second] = players
  const gameId = await games.invite(first, second, 'Snk')
  await games.enter('Snk_Online', gameId, ...players)
  for (let shot = 0; await games.playShot(shot ? 220 : 380); shot++) {
    if (shot > SHOTS) throw new Error('the frame never ends')
    // The reload comes after the thirteenth shot, with the frame under way. The second player must
    // be logged in again before he can reopen the game, at the round the first player has reached.
    if (shot !== 12) continue
    second.reload()
    await games.until(() => second.lobby.isIXOLogined)
    second.open('Snk_Online', gameId, first.match.curRound)
    await games.until(() => second.state)
  }
  const [scores, otherScores] = players.map(({ ixo }) => ixo.lgcSnk.playerScores)
  expect(otherScores).toEqual(scores)
  const { users = [], winner } = first.match.gameInfo ?? {}
  // `users` is in the order of the scores, so 70 to 40 makes `users[0]` the winner.
  expect(winner).toBe(users[scores[0] > scores[1] ? 0 : 1])
  expect(players.flatMap(({ h }) => h.traps)).toEqual([])
  await games.close()
}, 90_000)
