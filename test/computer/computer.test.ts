/*
 * Lets computer players take turns on tables laid out ball by ball, and checks how they aim, which
 * ball they meet first, where they put the cue ball and when their moves come. One game is opened
 * for the whole run and shared, so a test that needs a turn starts with `lay`, which seats new
 * players and begins a new round. Moves arrive in `moves` through the shared `state`; with a match
 * in `ixo.data.game` they go to that match instead. What a test changes on `ixo` it has to put
 * back.
 */
import { describe, expect, test } from 'vitest'
import { aiPlaceCueSnk } from '#pool/ixo/Pool/game/ai/aiPlaceCueSnk.ts'
import type { BotMatch, ComputerMove } from '#pool/ixo/Pool/game/ai/moves.ts'
import type { CuePosVO } from '#pool/ixo/Pool/game/ai/types.ts'
import { lgcPlayerAI } from '#pool/ixo/Pool/game/computer/lgcPlayerAI.ts'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import type { Match } from '#pool/ixo/Pool/game/match.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import { openTable } from '../table/fixture.ts'
import { openComputerGames, type Spots } from './fixture.ts'

const computers = await openComputerGames(lgc_8ball)
const { h, ixo, logic, moves, state } = computers

/** Balls of the other player in the mouths of all pockets but one. */
const pocketBlockers = (open?: number): Spots => {
  const mouths = [
    [34.9, 42.9],
    [34.9, 57.1],
    [50, 42.5],
    [50, 57.5],
    [65.1, 42.9],
    [65.1, 57.1],
  ] as const
  // Pocket i gets ball 9 + i, so `pocketBlockers(5)` lays 9 to 13 and leaves the mouth at [65.1,
  // 57.1] free. Without an argument no index matches, and all six are laid.
  return Object.fromEntries(mouths.flatMap((spot, i) => (i === open ? [] : [[9 + i, spot]])))
}

// `met` is the ball that the cue ball has to touch first, which need not be the potted one: in the
// third row 0, 2 and 1 lie on one diagonal towards the open pocket, so 2 is met and 1 goes down.
test.each<[what: string, phase: string, met: number, potted: number | null, spots: Spots]>([
  ['pots a free ball', 'AimHole', 1, 1, { 0: [45, 47], 1: [58, 52] }],
  ['pots a ball in a mouth from the side', 'AimHole', 1, 1, { 0: [62, 57.3], 1: [66.1, 58] }],
  [
    'pots a ball with the one in its way',
    'AimIdrt',
    2,
    1,
    { ...pocketBlockers(5), 0: [51.5, 43.5], 2: [56, 48], 1: [62, 54] },
  ],
  [
    'touches a ball that has no pocket',
    'AimTouch',
    1,
    null,
    { ...pocketBlockers(), 0: [44, 50], 1: [60, 50] },
  ],
  [
    'meets a hidden ball off a cushion',
    'AimReflect',
    1,
    null,
    { ...pocketBlockers(), 0: [44, 50], 1: [60, 50], 8: [57, 50], 15: [57, 51.05] },
  ],
])('it %s', (_, phase, first, potted, spots) => {
  computers.lay(spots)
  const turn = computers.playTurn()
  const contact = logic.shootLogs.find(one => one.log === 4)
  // The cue ball has number 0, so the sum is the number of the other ball, whichever field holds
  // it. A stroke without contact gives 0, which no row expects.
  const met = contact?.log === 4 ? contact.ball1 + contact.ball2 : 0
  expect({ phase: turn.phase, met, foul: turn.foul }).toEqual({ phase, met: first, foul: '' })
  if (potted) expect(computers.down).toContain(potted)
})

describe('it places the cue ball', () => {
  test('where a pot is on, or at least where there is room', () => {
    for (let n = 0; n < 20; n++) {
      computers.lay({ 0: [40, 50], 1: [58, 52], 9: [52, 46] }, 1)
      expect(computers.playTurn()).toMatchObject({ placed: true, phase: 'AimHole', foul: '' })
    }
    // No ball to play at can be seen from anywhere.
    const ring = Array.from({ length: 6 }, (_, i) => {
      // Steps of 60 degrees at a radius of 1.11 put the six balls 1.11 from ball 1 and from each
      // other, a closed ring around it.
      const angle = (i * Math.PI) / 3
      return [9 + i, [50 + 1.11 * Math.cos(angle), 50 + 1.11 * Math.sin(angle)]] as const
    })
    computers.lay({ 0: [40, 50], 1: [50, 50], ...Object.fromEntries(ring) }, 1)
    // Only the placing is checked, since no clear shot exists. `playTurn` itself throws if the
    // chosen spot has no room.
    expect(computers.playTurn().placed).toBe(true)
  })

  test('in the D on a snooker table, however full it is', () => {
    const table = openTable('snooker')
    // Runs one search for a place. The first of `balls` is the cue ball, and `targets` are the
    // numbers it may play at; an empty list leaves nothing to aim for.
    const place = (balls: readonly (readonly [x: number, y: number])[], targets: number[]) => {
      let found: CuePosVO | undefined
      const placed = balls.map(([x, y], i) =>
        Object.assign(table.ball(6 + i, x, y), { ball: 1, ballIdx: i, wallCldTime: 0 }),
      )
      const rules = {
        ixo,
        gameEnv: ixo.gameEnv,
        balls: placed,
        ballSize: 0.79,
        getTgtHitBalls: () => targets,
      }
      const seeker = {
        hitBallType: 0,
        setAIPlace: ([best]: CuePosVO[]) => {
          found = best
        },
      }
      new aiPlaceCueSnk(rules as object as RuleLogic, seeker).startAI()
      h.until(() => found)
      // Both searches use the same table, so the balls of the first must be gone before the second
      // lays its own.
      for (const ball of placed) ball.signAsDead()
      const [x, y] = found!.cuePos
      const room = Math.min(...balls.slice(1).map(([bx, by]) => Math.hypot(x - bx, y - by)))
      // The D is the half circle of radius 3.6 around [40.4, 50] on the side of low x; the extra
      // 0.001 allows for rounding on its edge.
      return { ...found!, inD: x < 40.401 && Math.hypot(x - 40.4, y - 50) < 3.601, room }
    }
    expect(
      place(
        [
          [45, 50],
          [55, 47],
        ],
        [1],
      ),
    ).toMatchObject({ tgtBall: 1, inD: true })
    // All the line and the arc are taken.
    const crowd = [46.4, 47.3, 48.2, 49.1, 50, 50.9, 51.8, 52.7, 53.6].map(y => [40.4, y] as const)
    // Steps of 1/11 of the half circle leave out its two ends, [40.4, 46.4] and [40.4, 53.6],
    // where `crowd` already has balls. Neighbours are about 1.02 apart, too close for another ball
    // of 0.79 between them.
    const arc = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map(i => {
      const angle = (i * Math.PI) / 11
      return [40.4 - 3.6 * Math.sin(angle), 50 - 3.6 * Math.cos(angle)] as const
    })
    const full = place([[45, 50], ...crowd, ...arc], [])
    expect(full.inD).toBe(true)
    expect(full.room).toBeGreaterThan(0.79)
  })
})

test('a pause delays its turn, and a state that was left gets no more moves', () => {
  computers.lay({ 0: [45, 47], 1: [58, 52] })
  const player = logic.curPlayer as lgcPlayerAI
  const ask = () => {
    // Emptied in place, because `state.execMove` pushes to this very array.
    moves.length = 0
    player.OnAIAimCue(state)
  }
  ask()
  state.isPaused = 1
  h.tick(300)
  expect(moves).toEqual([])
  state.isPaused = 0
  h.until(() => moves.length === 2, 3000)
  ask()
  h.until(() => moves.length === 1)
  const { curState } = ixo
  // The search has given its first move and is still under way. With another current state its
  // remaining moves must not arrive.
  ixo.curState = null
  h.tick(120)
  expect(moves.map(({ op }) => op)).toEqual(['cueAim'])
  ixo.curState = curState
})

test('as a bot it plans its turn like a person, and calls the pocket after the stroke', () => {
  const planned: [time: number, move: ComputerMove][] = []
  const match: BotMatch = {
    ixoSys: { chip: 100 },
    NT_SubmitMoveBOT: (time, move) => void planned.push([time, move]),
  }
  ixo.data.game = match as Match
  for (let n = 0; n < 30; n++) {
    computers.lay({ 0: [40, 44], 8: [58, 52], 9: [52, 46] }, 1)
    // Has to follow `lay`, which begins the round that this flag belongs to.
    logic.newRndVO.chooseHole = 1
    const player = new lgcPlayerAI(logic, { userId: 'Bo', userName: 'Bo' }, 0, 0.01)
    player.setBallType(2)
    planned.length = 0
    player.OnAIPlaceCue(state)
    h.until(() => planned.length)
    // Takes the moves out of `planned`, so that the next wait ends with the aiming and not at once
    // with these.
    const places = planned.splice(0)
    player.OnAIAimCue(state)
    h.until(() => planned.length)
    const times = [...places, ...planned].map(([time]) => time)
    expect(times[0]).toBe(1000)
    // Placing and aiming share one timeline. The copy matters: `sort` works in place, and `times`
    // would otherwise be compared with itself.
    expect(times).toEqual([...times].sort((a, b) => a - b))
    const spots = places.flatMap(([, move]) => (move.op === 'cuePos' ? [move.pos] : []))
    expect(spots.every(([x, y]) => x >= 34 && x <= 66 && y >= 42 && y <= 58)).toBe(true)
    expect(places.at(-1)![1]).toEqual({ op: 'cuePosDone', pos: spots.at(-1) })
    const end = planned.slice(-4)
    expect(end.map(([, { op }]) => op)).toEqual(['hitPow', 'shootCue', 'chooseHole', 'chooseHoleDone'])
    expect(end[1][0] - end[0][0]).toBeGreaterThan(3500)
    expect(end[3][1]).toMatchObject({ hole: player.tgtHole })
  }
  ixo.data.game = null
})
