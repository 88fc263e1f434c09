/*
 * Plays random strokes on one table and repeats each on others, which must end in the same round
 * state. The watcher follows from the start of each game, while the late table is rebuilt before
 * each shot from the state sent after the previous one. Only the cue ball's place, the stroke and
 * that state pass between tables.
 */
import { expect, test } from 'vitest'
import type { V3 } from '#host/scene/types.ts'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import lgc_9ball from '#pool/ixo/Pool/game/nineBall/lgc_9ball.ts'
import type { RoundStateVO } from '#pool/ixo/Pool/game/rules/types.ts'
import { seededRandom } from '../table/fixture.ts'
import { placeCue, shootRoughly } from './player.ts'
import { openGame, type Played } from './table.ts'

const SHOTS = 40
const sent = (state: RoundStateVO): RoundStateVO => JSON.parse(JSON.stringify(state))

test.each([
  ['8-ball', lgc_8ball],
  ['9-ball', lgc_9ball],
] as const)(
  '%s: a device that sees the strokes, and one that joins late, come to the same table',
  async (_, rules) => {
    const [own, watcher, late] = (await Promise.all([rules, rules, rules].map(one => openGame(one)))) as [
      Played,
      Played,
      Played,
    ]
    const random = seededRandom(5)
    // What the watcher did before must not matter.
    watcher.start(99)
    let seed = 0
    let before: RoundStateVO | null = null
    for (let shot = 0; shot < SHOTS; shot++) {
      // A new game starts on these two only; late sits out its first shot, having no earlier state
      // to join from.
      if (!before) for (const { start } of [own, watcher]) start(seed)
      placeCue(own, random)
      const cuePos = own.logic.cueBall.getPos()
      let stroke: V3 = []
      const player: Played = {
        ...own,
        // Keeps the stroke for the other tables while still playing it here.
        shoot(speed) {
          stroke = speed
          own.shoot(speed)
        },
      }
      shootRoughly(player, random)
      const state = sent(own.logic.getRoundState())
      const others = [watcher]
      if (before) {
        late.logic.initGame()
        late.logic.initRound({ round: shot, initState: before })
        others.push(late)
      }
      for (const { logic, place, shoot } of others) {
        place(cuePos[0]!, cuePos[1]!)
        logic.tgtHole = -1
        shoot(stroke)
        expect({ shot, same: logic.chkRoundState(state) }).toEqual({ shot, same: 1 })
      }
      before = own.logic.newRndVO.gameEnd ? null : state
      if (!before) seed++
    }
    expect([own, watcher, late].flatMap(({ h }) => h.traps)).toEqual([])

    // Positions must match bit for bit.
    const state = sent(own.logic.getRoundState())
    // Doubles between 32 and 64 lie about 7e-15 apart, so there this moves x to its neighbour. The
    // check must then return 0 and leave the one trap.
    state.balls[1]!.pos[0]! += 1e-14
    expect(own.logic.chkRoundState(state)).toBe(0)
    expect(own.h.traps).toHaveLength(1)
  },
)
