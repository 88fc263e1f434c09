/*
 * Checks the rules of five game variants by feeding them invented collisions instead of simulating
 * a stroke. Each table row describes a position and a string of events; `play` lays the position
 * out, reports the events to the logic, lets it judge, and flattens the outcome into one object,
 * of which only the fields named in the row's `out` are compared. One opened game serves all rows
 * of a variant, so `play` starts afresh and resets what could carry over. Three separate tests
 * cover stage layouts, the players' marks and a called pocket.
 */
import { expect, test } from 'vitest'
import { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import type { SessionTopics } from '#pool/data/session/dataMain.ts'
import { openGame, type Played } from '#test/judge/table.ts'
import lgc_edit from '../editor/lgc_edit.ts'
import lgc_8ball from '../eightBall/lgc_8ball.ts'
import lgc_9ball from '../nineBall/lgc_9ball.ts'
import lgc_8ballstory from '../storyMatch/lgc_8ballstory.ts'
import lgc_9ballstory from '../storyMatch/lgc_9ballstory.ts'
import { type Ball, onTable } from './types.ts'

interface Case {
  /** Balls on the cloth; all when not given. */
  balls?: number[]
  /**
   * In the 8-ball rows 0 is the break, 1 and 2 follow with the groups still open, and at 3 the
   * choice is over.
   */
  state?: number
  /**
   * By seat: 0 is the low group, 1 the high one, 2 the last ball, -1 nothing chosen yet.
   */
  types?: [number, number]
  seat?: 0 | 1
  keep8?: 1
  /** The computer shoots. */
  isAI?: 1
  /** Pocket called. */
  call?: number
  /** "hit 3", "rail 3", "pot 3 25" with its speed, "off 3" over a cushion; pots go into pocket 5. */
  shot: string
  out: object
}

/** Lays out the table of a case, tells the rules what happened, and gives what they made of it. */
function play(game: Played, { balls, state = 3, types, seat = 0, keep8, isAI, call = -1, shot }: Case) {
  const { logic, told, ixo, h } = game
  // `initRoundX` does not touch the badges, so a new game is needed to keep one row's scores out
  // of the next.
  game.start(1, { keep8Ball: keep8 })
  const { players } = logic
  players[seat].isAI = isAI
  const all = [...logic.balls.keys()].slice(1)
  // A spacing of 1.8 keeps the balls, 1.1 across, apart: ball 0 lies at x 36, ball 1 at 37.8, ball
  // 15 at 63.
  logic.initRoundX({
    balls: [0, ...(balls ?? all)].map(idx => ({ idx, pos: [36 + 1.8 * idx, 50, 0.55], rot: [0, 0, 0, 1] })),
    placeCue: 0,
    pickUpCue: 0,
    userId: players[seat].userId,
    hitBallType: types ?? (logic.name === 'lgc8Ball' ? [0, 1] : [-1, -1]),
    lgcState: state,
  })
  // `initRoundX` has just cleared the flag, so a break must be marked afterwards.
  if (state === 0) logic.breakShot = 1
  told.length = 0
  // Also called with -1, which wipes a pocket called in the row before.
  logic.setTgtHole(call)
  // Order matters: aiming resets the cushion times of the balls, and the stroke then opens a new
  // log and sets the time from which contacts are counted.
  logic.logAimStart()
  logic.logCueShoot([10, 0, 0], [0, 0, 0])
  for (const event of shot.split(', ')) {
    const [what, number, speed = 5] = event.split(' ')
    const ball = logic.balls[Number(number)] as Ball
    // Cushion contacts count anew only after more than 3 steps. With four ticks, a `rail 0` at the
    // start has time 4 against a last touch of 0 and is logged; with three it would be lost.
    for (let i = 0; i < 4; i++) h.scenes.tick()
    if (what === 'hit') logic.cldLog(4, logic.cueBall, ball)
    else if (what === 'rail') logic.cldLog(3, ball)
    else {
      if (what === 'pot') {
        ball.resetPose([...ixo.gameEnv.holePos[5].slice(0, 2), 0.55])
        ball.setVSpeed([Number(speed), 0, 0])
        logic.cldLog(5, ball)
      }
      // Potted balls arrive here after their pocket entry; an `off` ball comes directly, so the
      // rules see it undropped and take it as gone over a cushion.
      ball.setVSpeed([0, 0, 0])
      logic.cldLog(6, ball)
    }
  }
  logic.logSimStoped()
  // Read only now, because `logCueShoot` has put a new `newRndVO` in place of the one from the
  // layout. The badges used below are those of seat 0, whoever shot.
  const { newRndVO: out, playerBages } = logic
  // A null id matches no player and gives -1, as for the winner of a game still running.
  const seatOf = (id: string | null) => players.findIndex(player => player.userId === id)
  return {
    ...out,
    ...playerBages[0],
    told: told.join(),
    next: seatOf(out.userId),
    winner: seatOf(out.winner),
    state: logic.curState,
    types: logic.players.map(player => player.hitBallType),
    left: logic.typeBallLeft,
    lying: logic.balls.filter(onTable).map(ball => ball.ballIdx),
    next9: 'curHitBall' in logic ? logic.curHitBall : null,
  }
}

/**
 * Some rows come in near pairs that fix a limit: five object balls at cushions make a weak break,
 * while six, with the cue ball's own touch, make a legal one; the 8 in pocket 5 wins when 5 is
 * called and loses when 2 is.
 */
const eightBall: Record<string, Case> = {
  'break on the 8': {
    state: 0,
    types: [-1, -1],
    shot: 'hit 8',
    out: { told: '白球撞错', next: 1, placeCue: 1, state: 1 },
  },
  'weak break': {
    state: 0,
    types: [-1, -1],
    shot: 'hit 1, rail 1, rail 2, rail 3, rail 4, rail 5',
    out: { told: '力度太轻', next: 1 },
  },
  'dry break': {
    state: 0,
    types: [-1, -1],
    shot: 'rail 0, hit 1, rail 1, rail 2, rail 3, rail 4, rail 5, rail 6',
    out: { told: '', next: 1, placeCue: 0, state: 1 },
  },
  '8 on the break': {
    state: 0,
    types: [-1, -1],
    shot: 'hit 1, pot 8',
    out: { gameEnd: 1, winner: 0, break2Win: 1, oneShootWin: 1, told: '' },
  },
  'one of each group': {
    state: 1,
    types: [-1, -1],
    shot: 'hit 3, pot 3, pot 11',
    out: { next: 0, state: 2, types: [-1, -1], multiBall: 1, comboScore: 2, shotScore: 4 },
  },
  'first contact gives the group': {
    state: 2,
    types: [-1, -1],
    shot: 'hit 12, rail 12',
    out: { told: '', next: 1, placeCue: 0, state: 3, types: [1, 0] },
  },
  'first contact with the 8 and no cushion': {
    state: 2,
    types: [-1, -1],
    shot: 'hit 8',
    out: { told: '力度太轻2', next: 1, placeCue: 1, state: 3, types: [0, 1] },
  },
  'last of the group': {
    balls: [7, 8, 9],
    shot: 'hit 7, pot 7',
    out: { next: 0, types: [2, 1], chooseHole: 1 },
  },
  'last of the group jumps off': {
    balls: [7, 8, 9],
    shot: 'hit 7, rail 7, off 7',
    out: { told: '', next: 1, types: [2, 1], left: [0, 1, 1] },
  },
  'last of the group and the 8': {
    balls: [7, 8, 9],
    shot: 'hit 7, pot 7, pot 8',
    out: { winner: 1, told: '黑8提前落袋' },
  },
  'called pocket': {
    balls: [8, 9],
    types: [2, 1],
    call: 5,
    shot: 'hit 8, pot 8',
    out: { winner: 0, told: '' },
  },
  'another pocket': {
    balls: [8, 9],
    types: [2, 1],
    call: 2,
    shot: 'hit 8, pot 8',
    out: { winner: 1, told: '黑8错袋' },
  },
  'cue ball follows the 8': {
    types: [2, 1],
    shot: 'hit 8, pot 8, pot 0',
    out: { winner: 1, told: '白球落袋' },
  },
  'cue ball follows an early 8': {
    shot: 'hit 1, pot 8, pot 0',
    out: { winner: 1, told: '白球落袋,黑8提前落袋' },
  },
  'early 8 that is kept': {
    keep8: 1,
    shot: 'hit 1, pot 8',
    out: { told: '黑8落袋重置', gameEnd: 0, next: 1, placeCue: 1, lying: expect.arrayContaining([8]) },
  },
  'last of the group and a kept 8': {
    balls: [7, 8, 9],
    keep8: 1,
    shot: 'hit 7, pot 7, pot 8',
    out: { told: '黑8落袋重置', gameEnd: 0, next: 1, types: [2, 1], lying: [0, 8, 9] },
  },
  'kept 8 jumps off': {
    keep8: 1,
    shot: 'hit 1, off 8',
    out: { told: '黑8落袋重置', gameEnd: 0, next: 1, lying: expect.arrayContaining([8]) },
  },
  '8 jumps off': { types: [2, 1], shot: 'hit 8, off 8', out: { gameEnd: 1, winner: 1, told: '黑8出台' } },
  'cue ball jumps off': {
    shot: 'hit 1, off 0',
    out: { told: '', next: 1, placeCue: 1, pickUpCue: 1, allLegal: 0, shotScore: -1, foulScore: -1 },
  },
  'bank and pass': {
    shot: 'rail 0, hit 3, pot 5',
    out: { idrtScore: 1, passScore: 1, shotScore: 41, wallPot: 1, passPot: 1 },
  },
  'fast pot': { shot: 'hit 3, pot 3 25', out: { speedBallScore: 1, shotScore: 6, powerBall: 1 } },
  'pot that just rolls in': { shot: 'hit 3, pot 3 0.1', out: { stopBallScore: 1, shotScore: 11 } },
  'the same off a cushion': { shot: 'hit 3, rail 3, pot 3 0.1', out: { stopBallScore: 0, shotScore: 1 } },
}

/**
 * Unlike the 8-ball story, where a miss in state 2 leaves the choice open, the editor moves on to
 * state 3 with both types still -1.
 */
const editor: Record<string, Case> = {
  ...eightBall,
  'a miss ends the choice of groups': {
    state: 2,
    types: [-1, -1],
    shot: 'rail 0',
    out: { told: '白球打空', next: 1, placeCue: 1, state: 3, types: [-1, -1] },
  },
  'a potted cue ball does not': {
    state: 2,
    types: [-1, -1],
    shot: 'pot 0',
    out: { told: '白球落袋', next: 1, pickUpCue: 1, state: 2 },
  },
}

/**
 * `next9` is the ball to be hit next: after a wrong first hit on the 2 it is still 1.
 */
const nineBall: Record<string, Case> = {
  'not the lowest ball': {
    state: 1,
    shot: 'hit 2, pot 2',
    out: { told: '白球撞错', next: 1, placeCue: 1, next9: 1 },
  },
  'soft break': { state: 0, shot: 'hit 1', out: { told: '力度太轻2', next: 1, state: 1 } },
  'early 9': { state: 1, shot: 'hit 1, pot 9', out: { winner: 0, shortCut: 1, break2Win: 0, told: '' } },
  '9 after a wrong ball': {
    state: 1,
    shot: 'hit 2, pot 9',
    out: { gameEnd: 1, winner: 1, told: '白球撞错', allLegal: 0 },
  },
  '9 jumps off': {
    state: 1,
    shot: 'hit 1, rail 1, off 9',
    out: { gameEnd: 0, told: '', next: 1, placeCue: 0, lying: expect.arrayContaining([9]) },
  },
  'only the 9 is left': {
    state: 1,
    balls: [8, 9],
    shot: 'hit 8, pot 8',
    out: { next: 0, types: [2, 2], next9: 9 },
  },
  'two pots, one fast, one passed': {
    state: 1,
    shot: 'hit 1, pot 3 25, pot 1',
    out: { shotScore: 2 + 20 + 1 + 2, speedBallScore: 1 },
  },
}

const open = { state: 2, types: [-1, -1] } satisfies Partial<Case>
const eightBallStory: Record<string, Case> = {
  'two pots': {
    shot: 'hit 1, pot 1, pot 2',
    out: { ballScore: 2, multiBall: 1, multiBallScore: 0, shotScore: 4 },
  },
  'fast combination off a cushion': {
    shot: 'rail 0, hit 1, pot 2 25',
    out: { idrtScore: 20, passScore: 20, speedBallScore: 5, shotScore: 46 },
  },
  "the computer's pots": {
    seat: 1,
    isAI: 1,
    shot: 'hit 9, pot 9, pot 10',
    out: { shotScore: 1, ballScore: 0, maxCombo: 0 },
  },
  'the first contact gives the group': {
    ...open,
    shot: 'hit 12, pot 3',
    out: { told: '', next: 1, state: 3, types: [1, 0] },
  },
  'also in a foul': { ...open, shot: 'hit 8', out: { told: '力度太轻2', state: 3, types: [0, 1] } },
  'a miss leaves it open': { ...open, shot: 'rail 0', out: { told: '白球打空', state: 2 } },
  'so does a scratch': { ...open, shot: 'pot 0', out: { state: 2, shotScore: -1 } },
}
/**
 * When the computer shoots, the row still checks seat 0's badges, which is where the -5 lands.
 */
const nineBallStory: Record<string, Case> = {
  'in order': { shot: 'hit 1, pot 1', out: { shotScore: 1, byOrder: 1 } },
  'two fast pots': {
    shot: 'hit 1, pot 1 25, pot 2 25',
    out: { ballScore: 1, speedBallScore: 2, shotScore: 4, byOrder: 0 },
  },
  "the computer's pot": { seat: 1, isAI: 1, shot: 'hit 1, pot 1', out: { shotScore: -5, byOrder: 0 } },
}

test.each([
  ['8-ball story', lgc_8ballstory, eightBallStory],
  ['9-ball story', lgc_9ballstory, nineBallStory],
  ['8-ball', lgc_8ball, eightBall],
  ['9-ball', lgc_9ball, nineBall],
  ['editor', lgc_edit, editor],
] as const)('%s shots', async (_, rules, cases) => {
  const game = await openGame(rules)
  // Set before `play`, since the game reads it when it is initialised.
  game.ixo.needChooseHole = rules === lgc_8ball || rules === lgc_edit ? 1 : 0
  for (const [name, one] of Object.entries(cases))
    expect({ name, ...play(game, one) }).toMatchObject({ name, ...one.out })
  // An invalid layout is only trapped and changes nothing, so a row could otherwise run on the
  // wrong table unnoticed.
  expect(game.h.traps).toEqual([])
})

test('a stage lays out its own balls; without a place for the cue ball it is in hand', async () => {
  const { logic, start, h } = await openGame(lgc_8ball)
  // Eight balls of radius 0.55 cannot all lie apart in one square unit, so the layout is tested
  // under crowding.
  const crowd = Array.from({ length: 8 }, () => ({ rndPos: 1, minX: 50, minY: 50, posW: 1, posH: 1 }))
  const balls = [null, { pos: [40, 45, 1] }, null, ...crowd, { pos: [60, 45, 1], rndPos: 0.5 }, { rndPos: 1 }]
  // Slots 1 and 3 to 12 are filled: that makes 6 low balls, 4 high ones and the 8, hence the
  // counts 6, 4, 1 below.
  start(1, { rule: { balls, seed: 3, lgcState: 3, user_hit_type: 1 } })
  const places = () => logic.balls.map(ball => onTable(ball) && ball.getPos().map(n => Math.round(n * 1e9)))
  const first = places()
  expect(logic).toMatchObject({
    curState: 3,
    curHitType: 1,
    typeBallLeft: [6, 4, 1],
    newRndVO: { placeCue: 1, pickUpCue: 1, tabMaxX: 42 },
  })
  expect(logic.players[1].hitBallType).toBe(-1)
  start(2, { rule: { balls, seed: 3 } })
  // Unseeded randomness shifts only the balls with a fixed position.
  expect(places()[5]).toEqual(first[5])
  expect(places()[1]).not.toEqual(first[1])
  expect(h.traps).toEqual([])
})

test("the shooter's mark lies on the cloth, and the own one follows a new choice", async () => {
  const { logic, ixo, start, h } = await openGame(lgc_8ball)
  const session = Object.assign(new dataViewHub<SessionTopics>(h.page), {
    userId: 'Ann',
    userInfo: { tabDecal: 'Star' },
  })
  // The session must be there before `start`, because a player's mark is tied to it when it is
  // made.
  Object.assign(ixo.appEnv.data, { main: session })
  start(1)
  const [own, other] = logic.players
  const shown = () => logic.players.map(player => player.markObj!.getDisplay())
  expect([own!.isLocalPlayer, other!.isLocalPlayer, shown()]).toEqual([1, 0, [1, 0]])
  logic.giveUpTurn()
  expect(shown()).toEqual([0, 1])

  const laid: string[] = []
  for (const { markObj, userId } of logic.players)
    markObj!.setMark = ({ spl }) => laid.push(`${userId} ${spl.split('/').at(-1)}`)
  session.notifyHubedView('UserMark', 'Changed')
  expect(laid).toEqual(['Ann spl_Star.spl'])
  // The next game has marks of its own.
  start(2)
  // `laid` would grow if the first game's mark still listened; the new one has no recording
  // `setMark`.
  session.notifyHubedView('UserMark', 'Changed')
  expect(laid).toHaveLength(1)
  expect(h.traps).toEqual([])
})

test('a turn that is given up takes its called pocket along, and the other player calls his own', async () => {
  const game = await openGame(lgc_8ball)
  const { logic } = game
  game.ixo.needChooseHole = 1
  // The 8 stays on the table and the turn passes to seat 1. Both types are 2, so seat 0 must call
  // a pocket once the turn comes back.
  play(game, { balls: [8], types: [2, 2], shot: 'hit 8, rail 8', out: {} })
  logic.setTgtHole(2)
  logic.giveUpTurn()
  expect([logic.tgtHole, logic.newRndVO.chooseHole]).toEqual([-1, 1])
})
