/*
 * Sets up match situations for tests: players who search for an opponent, enter a room or agree on
 * a match, and the moves, tables and round ends they can send. The players must already have an id
 * and a token, since each new link logs in with them. The id from `invitedMatch` can be passed to
 * `inRoom` as `gameId`.
 */
import { vi } from 'vitest'
import { type AnyRecord, clientInfo, TestLink, type TestPlayer, type TestServer } from '../fixture.ts'
import { Search } from '../match/search.ts'

/** Moves the clock, and waits until the job that watches searches and matches has run. */
export async function later(server: TestServer, ms: number) {
  // Spied on before the clock moves, so that a run straight after the change is counted too.
  const looks = vi.spyOn(Search.prototype, 'overdue')
  server.clock.now += ms
  await vi.waitUntil(() => looks.mock.calls.length > 0, { timeout: 20_000 })
  looks.mockRestore()
}

/** Logs a player in on the match server, where he can search for an opponent. */
export async function searching(server: TestServer, who: TestPlayer, geoPos: number[] | null = null) {
  const link = await TestLink.open(server.addr('match'), 'match')
  await link.ask('Login', { userId: who.id, token: who.token, photo: '', geoPos })
  const start = async (room = 'Pool-8Ball-1', chip = 100) =>
    (await link.ask('StartSeek', { userId: who.id, chip, room, isAR: 0 })).code
  // Chip and room are fixed to the defaults of `start`; a search started with other values is
  // still polled with these.
  const poll = (count: number, maxDis = -1) =>
    link.ask('SeekGame', { userId: who.id, chip: 100, room: 'Pool-8Ball-1', maxDis, isAR: 0, count })
  return { link, start, poll }
}

export async function inRoom(server: TestServer, who: TestPlayer, gameId: string) {
  const link = await TestLink.open(server.addr('room'), 'room')
  const match = await link.ask('LoginIXOGame', {
    userId: who.id,
    token: who.token,
    ixo: 'Pool',
    gameId,
    clientInfo,
  })
  return { link, match, ask: link.ask.bind(link), push: (msg: string) => link.push('IXOGame', msg) }
}

/** One player invites the other, who accepts and breaks. Gives the match's id. */
export async function invitedMatch(inviter: TestPlayer, invited: TestPlayer, mode: string): Promise<string> {
  const rule = { mode, aimAid: 2, uiIXO: 'Pool' }
  await inviter.ask('InviteIXO', { ixo: 'Pool', to: invited.id, text: '', rule })
  return (await invited.ask('AcceptIXOInvite', { ixo: 'Pool', frm: inviter.id })).gameId
}

/**
 * Passes `isPlausibleMove`: the speed is about 20.1, below a player's limit of 33.
 */
export const stroke = {
  op: 'shootCue',
  type: 'key',
  time: 900,
  speed: [20.1, 0.1 + 0.2, 0],
  trq: [0, 0, 0],
  cuePos: [1, 2, 3],
  gostVO: null,
}

/**
 * `table(0, 8)` leaves 14 balls, without the cue ball and the 8.
 */
export const table = (...potted: number[]) => ({
  balls: Array.from({ length: 16 }, (_, idx) => ({
    idx,
    pos: [idx / 3, 1e-17, 0.39],
    rot: [0, 0, 0, 1],
  })).filter(({ idx }) => !potted.includes(idx)),
  playerBages: [{ maxCombo: 3, powerBall: 50 }, {}],
})

/**
 * `more` is spread last, so it can replace defaults such as `gameEnd` and `winner`.
 */
export const end = (round: number, nextUser: string, nextState: object, more: AnyRecord = {}) => ({
  round,
  time: 5000,
  moveId: 1,
  nextState,
  nextUser,
  gameEnd: 0,
  winner: '',
  ...more,
})
