/*
 * Drives the snooker rules through single shots without simulating any ball movement. A case is
 * turned into a table state and loaded with `initRound`, the shot's events are fed in through
 * `cldLog`, and `logSimStoped` then judges them; the merged outcome is compared with what the case
 * expects. Two opened games, one for two players and one for the solo challenge, are shared by the
 * tests, so state that a test needs has to be set again before its shot. The later tests look at
 * re-spotting, at joining a frame late and at saving a position.
 */
import { describe, expect, it, test } from 'vitest'
import { openGame } from '#test/judge/table.ts'
import { Log } from '../rules/log.ts'
import { type Ball, onTable } from '../rules/types.ts'
import game_envsnk from '../table/game_envsnk.ts'
import lgc_147 from './lgc_147.ts'
import lgc_Snk, { type lgcSnk } from './lgc_Snk.ts'
import { checkPosition } from './position.ts'
import type { SnookerLogic } from './snookerLogic.ts'
import { BLACK, BLUE, COLOURS, On, PINK, spotOf, YELLOW } from './table.ts'

interface Case {
  /** Colours lie on their spots; all of them and two reds when not given. */
  balls?: number[]
  /**
   * One of the `On` values; a red is on when it is not given.
   */
  state?: number
  scores?: number[]
  /**
   * Points of the break before this shot. The marks depend on crossing them: 48 and a blue for 5
   * make 53, which reports 50 but not 100.
   */
  break?: number
  /** The second player is the computer. */
  ai?: true
  /** Places of balls by their number. */
  at?: Record<number, readonly number[]>
  /** "hit 1, rail 1, pot 1"; "off 1" over a cushion. */
  shot: string
}

const frame = await openGame<lgcSnk>(lgc_Snk, game_envsnk)
const solo = await openGame<SnookerLogic>(lgc_147, game_envsnk)

/** Lays out the table of a case, tells the rules what happened, and gives what they made of it. */
function play(game: typeof frame | typeof solo, given: Case) {
  const { logic, told, h } = game
  const { balls = [1, 2, ...COLOURS], state = On.red, scores = [0, 0], at = {} } = given
  game.start(1)
  // Set in both directions, because the game is shared and a computer player would otherwise stay
  // for the next case.
  logic.players[1].isAI = given.ai ? 1 : 0
  // Balls without a given place lie in a row one unit apart: the cue ball at x 45, red 1 at 46,
  // red 2 at 47.
  const place = (idx: number) => at[idx] ?? (idx >= YELLOW ? spotOf(idx) : [45 + idx, 44, 0.395])
  const initState = {
    balls: [0, ...balls].map(idx => ({ idx, pos: [...place(idx)], rot: [0, 0, 0, 1] })),
    ...({ placeCue: 0, pickUpCue: 0, userId: 'Ann', round: 1 } as const),
    hitBallType: [-1, -1],
    lgcState: state,
    playerScores: scores,
    maxCueScore: [0, 0],
    curCueScore: given.break,
  }
  // In the solo game, the `playerScores` in the state make `initRound` start from this position
  // instead of racking the balls.
  logic.initRound({ round: 1, initState })
  // Drops whatever was told during the set-up, so that `foul` holds the texts of this shot alone.
  told.length = 0
  logic.logCueShoot([1, 0, 0], [0, 0, 0])
  // An empty shot splits into one empty string. Filtering it out leaves a stroke without events,
  // which is judged as a miss.
  for (const event of given.shot.split(', ').filter(Boolean)) {
    const [kind, n] = event.split(' ')
    const ball = logic.balls[Number(n)] as Ball
    h.tick(5)
    if (kind === 'hit') logic.cldLog(Log.ball, logic.cueBall, ball)
    if (kind === 'rail') logic.cldLog(Log.cushion, ball)
    if (kind === 'pot') logic.cldLog(Log.pocket, ball)
    // A potted ball logs the pocket and then the floor. One that goes over a cushion logs the
    // floor alone, so the last black leaves the table this way without ending the frame.
    if (kind === 'pot' || kind === 'off') logic.cldLog(Log.floor, ball)
  }
  logic.logSimStoped()
  const { curState, playerScores, newRndVO, curColorBall } = logic
  const left = logic.balls.slice(1).flatMap(ball => (onTable(ball) ? [ball.ballIdx] : []))
  // The named fields come after the spread, so they win over fields of the same name in
  // `newRndVO`.
  return { ...newRndVO, foul: told.join(), state: curState, scores: playerScores, on: curColorBall, left }
}

/**
 * The black decides here, even with a foul: from 6:0, potting it together with the cue ball gives
 * the other player 7, and he wins 7:6.
 */
const ends = { balls: [BLACK], state: On.coloursInOrder }
/**
 * The six colours are worth 27 together. A foul that involves yellow and blue costs 5, the highest
 * value among the balls involved, and both colours come back.
 */
const clearance = { balls: [...COLOURS], state: On.coloursInOrder }

// biome-ignore format: a table
test.each<[string, Case, object]>([
  ['a miss', { shot: '' }, { foul: '白球打空', scores: [0, 4], userId: 'Bo', placeCue: 0 }],
  ['a red off the black', { shot: 'hit 21, pot 1' }, { foul: '白球撞错', scores: [0, 7] }],
  ['two reds', { shot: 'hit 1, pot 2, pot 1' }, { scores: [2, 0], state: On.anyColour, multiBall: 1, passScore: 1 }],
  ['a red, then the pink', { shot: 'hit 1, pot 1, pot 20' }, { foul: '非红球落袋', scores: [0, 6], left: [2, ...COLOURS] }],
  ['a red on a colour', { state: On.anyColour, shot: 'hit 1, pot 1' }, { foul: '红球落袋', state: On.red }],
  ['the cue ball over a cushion', { shot: 'hit 1, off 0' }, { foul: '白球落袋', placeCue: 1, pickUpCue: 1 }],
  ['a foul with the last red', { balls: [1, ...COLOURS], shot: 'hit 1, pot 1, pot 0' }, { state: On.coloursInOrder, on: YELLOW }],
  ['the colour after the last red', { ...clearance, state: On.anyColour, shot: 'hit 16, pot 16' }, { on: YELLOW, left: COLOURS }],
  ['a foul in the clearance', { ...clearance, shot: 'hit 16, pot 16, pot 19' }, { scores: [0, 5], on: YELLOW, left: COLOURS }],
  ['a break of 50', { state: On.anyColour, break: 48, shot: 'hit 19, pot 19' }, { curCueScore50: 1, curCueScore100: 0 }],
  ['in off the last black', { ...ends, scores: [6, 0], shot: 'hit 21, pot 21, pot 0' }, { gameEnd: 1, winner: 'Bo' }],
  ['the last black over a cushion', { ...ends, scores: [6, 0], shot: 'hit 21, off 21' }, { gameEnd: 0, left: [BLACK] }],
  ['a tie', { ...ends, scores: [0, 7], shot: 'hit 21, pot 21' }, { gameEnd: 0, userId: 'Ann', left: [BLACK] }],
  ['a lead that the computer concedes', { ...clearance, ai: true, scores: [53, 20], shot: 'hit 16' }, { winner: 'Ann' }],
  ['one that it does not', { ...clearance, ai: true, scores: [52, 20], shot: 'hit 16' }, { gameEnd: 0 }],
  ['a person never concedes', { ...clearance, scores: [90, 20], shot: 'hit 16' }, { gameEnd: 0 }],
])('snooker: %s', (_, given, outcome) => {
  // Fields that a case does not name are not compared, but a listed array such as `left` must
  // match in full.
  expect(play(frame, given)).toMatchObject(outcome)
})

// biome-ignore format: a table
test.each<[string, Case, object]>([
  ['a pot goes on', { shot: 'rail 0, hit 1, pot 1' }, { gameEnd: 0, idrtScore: 1, ballScore: 1 }],
  ['a miss loses', { shot: 'hit 1' }, { gameEnd: 1, gameWin: 0, userId: 'Ann' }],
  ['pink and black together lose', { ...ends, balls: [PINK, BLACK], shot: 'hit 20, pot 20, pot 21' }, { gameEnd: 1, gameWin: 0 }],
  ['the last black wins, even with a foul', { ...ends, shot: 'hit 21, pot 21, pot 0' }, { gameWin: 1, scores: [0, 7] }],
])('147: %s', (_, given, outcome) => {
  expect(play(solo, given)).toMatchObject(outcome)
})

describe('a colour whose spot is taken', () => {
  const pinkAfter = (taken: readonly number[]) => {
    const reds = taken.map((_, i) => i + 1)
    // Moves the colours to x 36 to 41 at y 56, so that the reds placed below are what occupies the
    // spots.
    const aside = COLOURS.map(colour => [colour, [20 + colour, 56, 0.395]])
    const at = Object.fromEntries([...aside, ...taken.map((colour, i) => [i + 1, spotOf(colour)])])
    frame.logic.initRound({ round: 0, initState: { seed: 1 } })
    play(frame, { balls: [...reds, ...COLOURS], state: On.anyColour, at, shot: 'hit 20, pot 20' })
    return (frame.logic.balls[PINK] as Ball).getPos()
  }
  it('goes on the highest free one', () => {
    expect(pinkAfter([PINK, BLACK])[0]).toBeCloseTo(spotOf(BLUE)[0])
  })
  it('goes next to its own when all are taken', () => {
    const [x, y] = pinkAfter(COLOURS)
    // `getBallBack` wants a ball's width plus 0.1 between centres, here 0.79 + 0.1 = 0.89. The
    // search moves in steps of 0.05, so the nearest free point may lie slightly beyond that.
    const distance = Math.hypot(x - spotOf(PINK)[0], y - 50)
    expect(distance).toBeGreaterThanOrEqual(0.89)
    expect(distance).toBeLessThan(0.95)
  })
})

test('a device that joins a frame late re-spots the pink where the other does', async () => {
  const late = await openGame<lgcSnk>(lgc_Snk, game_envsnk)
  frame.start(7)
  late.logic.initGame()
  late.logic.initRound({ round: 3, initState: frame.logic.getRoundState() })
  const places = [frame, late].map(({ logic }) => {
    const pink = logic.balls[PINK] as Ball
    logic.cldLog(Log.floor, pink)
    // Takes the reds off as well, so that none of them can keep the pink from its own spot.
    for (const red of logic.balls.slice(1, 16)) logic.cldLog(Log.floor, red as Ball)
    logic.getBallBack(PINK)
    return pink.getPos()
  })
  // Shows that this rack did shift the pink's spot. Without a shift, equal places would prove
  // nothing about the device that joined late.
  expect(places[0][0]).not.toBeCloseTo(spotOf(PINK)[0], 3)
  expect(places[1]).toEqual(places[0])
})

test('a position is saved as a 147 layout, under the name that was used last', () => {
  const { h, logic } = frame
  frame.start(1)
  h.answers.saveToFile.push('opening')
  // Only one answer is queued for two saves: the first dialog gets the name, and the second must
  // already propose it.
  for (const _ of [1, 2]) {
    logic.saveRoundToFile()
    h.tick(2)
  }
  const [name, text] = h.device.find(({ name }) => name === 'saveText')?.args ?? []
  const saved = JSON.parse(String(text))
  expect([name, h.dialogs.at(-1)?.args]).toEqual(['opening.147', ['opening.147']])
  // A fresh rack has 15 reds, six colours and the cue ball, 22 in all.
  expect(checkPosition(saved, '').balls).toHaveLength(22)
  expect(saved.playerBages).toBeUndefined()
})
