/*
 * Plays the contest's rules with real strokes on seeded tables, and checks scores, golden balls,
 * the change of tables and the ways a game ends. Each contest is opened anew with its rule set
 * before the first round, since the tables are drawn from it. `straightPot` reads the balls as
 * they lie and gives `shoot` a place and an angle, so shots have to be made one after another.
 */
import { expect, test } from 'vitest'
import lgc_dpa, { type ContestRule } from '#pool/ixo/Pool/game/contest/lgc_dpa.ts'
import { contestPoints } from '#pool/ixo/Pool/game/contest/points.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { openShotRun } from '../table/shotRun.ts'
import { straightPot } from './fixture.ts'

async function openContest(rule: ContestRule) {
  const told: string[] = []
  const run = await openShotRun([game_env, lgc_dpa], { showInfo: text => void told.push(text) })
  const logic = run.ixo.lgcDpa
  // The texts that are told when a game is lost; `told` collects them.
  Object.assign(run.ixo, { txtLib: { Logic: { 无球落袋完: 'no pot', 白球落袋完: 'cue ball potted' } } })
  logic.gameRule = rule
  logic.prixMode = 'D'
  logic.initGame()
  logic.initRound({ round: 0, initState: { seed: 0 } })
  /** With the cue ball in hand, wherever it lay. */
  const shoot = ({ place, angle } = straightPot(run.ixo), spin = 0.2) => {
    logic.cueBall.resetPose(place)
    logic.logAimStart()
    return run.strike({ angle, power: 0.5, spin: [0, spin] })
  }
  return { logic, told, shoot, ixo: run.ixo }
}

test('a game is won with its last table; neighbours of a potted ball are golden for one shot', async () => {
  const { logic, shoot, ixo } = await openContest({ roundSeed: 11, roundNum: 3 })
  const golden = () => logic.getRoundState().balls.flatMap(({ idx, goldBall }) => (goldBall ? [idx] : []))
  let total = 0
  // The balls left beside the cue ball after each shot. The tables hold one, two and three balls:
  // the first shot clears one and finds 2 on the next, the third clears that and finds 3.
  for (const left of [2, 1, 3, 2, 1, 0]) {
    // Read before the shot, which changes all three.
    const [pot, wasGolden, table] = [straightPot(ixo), golden(), logic.curTabSet]
    const vo = shoot(pot)
    const lying = logic.getRoundState().balls.map(({ idx }) => idx)
    total += vo.shotScore ?? 0
    expect(lying).toHaveLength(left + 1)
    expect(vo).toMatchObject({ ballScore: 10, goldBallScore: wasGolden.includes(pot.ball) ? 5 : 0 })
    expect(vo.placeCue).toBe(logic.curTabSet > table && left ? 1 : 0)
    // After ball 3 is potted, 2 and 4 are golden if they still lie. The cue ball is number 0 and
    // would count as a neighbour of 1, hence the test of `n`.
    expect(golden()).toEqual(
      logic.curTabSet > table ? [] : lying.filter(n => n && Math.abs(n - pot.ball) === 1),
    )
  }
  expect(logic.newRndVO).toMatchObject({ gameEnd: 1, gameWin: 1, score: total })
  expect(logic.playerBages[0].winPrix).toBe('D')
})

test('a table depends on seed and number alone, and a stored round comes back as it was', async () => {
  const [a, b, other] = [
    await openContest({ roundSeed: 7 }),
    await openContest({ roundSeed: 7 }),
    await openContest({ roundSeed: 8 }),
  ]
  expect(other.logic.getRoundState().balls).not.toEqual(a.logic.getRoundState().balls)
  a.shoot()
  // `undefined` selects the default pot. The other spin sends the cue ball elsewhere, yet the next
  // table has to be the same.
  b.shoot(undefined, 0.3)
  expect(b.logic.getRoundState().balls).toEqual(a.logic.getRoundState().balls)
  a.shoot()
  const state = a.logic.getRoundState()
  b.logic.initRound({ round: 2, initState: state })
  expect(b.logic.getRoundState()).toMatchObject({ balls: state.balls, score: state.score, curTabSet: 1 })
  expect(b.logic.stateError({ ...state, curTabSet: 'x' })).toMatch(/curTabSet/)
})

test.each([
  ['no pot', 0],
  ['cue ball potted', 1],
])('%s ends the game', async (text, inHand) => {
  const { logic, shoot, told } = await openContest({ roundSeed: 7 })
  const [, ball] = logic.balls
  if (onTable(ball)) ball.resetPose([60, 46, 0.55])
  // From [50, 55] the cue ball runs either straight up into the middle pocket or along y = 55,
  // where it meets nothing; the ball moved to [60, 46] is clear of both ways.
  const vo = shoot({ ball: 0, cost: 0, place: [50, 55, 0.55], angle: inHand ? Math.PI / 2 : Math.PI })
  expect(vo).toMatchObject({ gameEnd: 1, gameWin: 0, score: 0, pickUpCue: inHand })
  expect(told).toEqual([text])
})

test('tricks add up', () => {
  const shot = { cueLost: false, refused: false, stopped: false, cushions: 0, fast: 0, dying: 0, gentle: 1 }
  expect(contestPoints({ ...shot, pots: 3, bank: true, firstHit: 1, firstPot: 2 }, 1)).toMatchObject({
    shotScore: 80,
    ballScore: 50,
    multiBallScore: 40,
  })
})
