/*
 * Checks what an online match and the screen are told once a shot has come to rest. playShot
 * builds a match object that records its calls by name and answers NT_EndRound at once, lays the
 * fields of the test case over it, and pulls a shot. It returns as soon as something has been
 * recorded, the screen waits, or a prompt is open. The tests then compare the recorded calls, or
 * first answer the prompt and look at what follows.
 */
import { expect, test } from 'vitest'
import { ContestRounds } from '#pool/ixo/Pool/ui/contest/contestRounds.ts'
import { openAim } from './fixture.ts'

interface Reply {
  code: number
  info?: string
  rank?: number
  rank_loc?: number
}
/**
 * The last two members are optional because the code that shows the video has to set them; the
 * test's own adverts only call them.
 */
interface Ads {
  hasRewardedVideo(): boolean
  showRewardedVideo(): void
  onRewarded?(): void
  UIOnVideoClose?(): void
}
/** Plays a shot online, lets the server answer, and returns the calls that the match and the screen got. */
async function playShot(match: object, reply: Reply = { code: 0 }, ads?: Ads) {
  const calls: string[] = []
  const record = (name: string) => () => void calls.push(name)
  const ends: Record<string, unknown>[] = []
  const online = {
    isHostUser: 1,
    // Copies the fields as they are at this moment, so later changes to them do not show in
    // `ends`. The copy is shallow: nextState is still the shared object.
    NT_EndRound(end: Record<string, unknown>, func?: (this: unknown, reply: Reply) => void, obj?: unknown) {
      ends.push({ ...end })
      calls.push('end')
      func?.call(obj, reply)
    },
    NT_EndRoundBOT: record('bot end'),
    nextRound: record('next round'),
    ...match,
  }
  const aiming = await openAim({ online })
  const { h, ixo, log, pull } = aiming
  h.page.aiming.ended = () => {}
  if (ads) {
    // The cases with adverts are lost prize contests.
    const contest = new ContestRounds(ixo)
    ixo.uiGameUI.beforeRoundSent = (end, send) => contest.beforeRoundSent(end, send)
    ixo.uiGameUI.roundAccepted = reply => contest.roundAccepted(reply)
    Object.assign(h.tqz, { AdSystem: ads })
    // Every shot of an advert case ends as a loss to 'u2', whatever the balls do.
    ixo.gameLogic.logSimStoped = () => {
      Object.assign(ixo.gameLogic.newRndVO, { gameEnd: 1, winner: 'u2' })
    }
  }
  log.length = 0
  pull(95)
  h.until(() => calls.length || log.includes('wait') || ixo.appEnv.curPmt, 60_000)
  // This is a function because the log goes on growing: 'close' and 'next' can arrive after
  // playShot has returned.
  const screen = () => log.filter(name => ['wait', 'next', 'close'].includes(name))
  return { ...aiming, calls, ends, screen, match: ixo.data.game as { dpaRank?: number } }
}

test.each([
  ['a live match', { gameInfo: { fastGame: 1 } }, ['end'], ['wait']],
  ['the opponent of a match', { isHostUser: 0 }, [], ['wait']],
  ['a bot that is played here', { isHostUser: 0, isBotGame: 1, isSyncGame: 1 }, ['bot end'], ['wait']],
  ['a turn-based match', { gameInfo: {} }, ['end', 'next round'], ['next']],
])('the round ends: %s', async (_, match, calls, screen) => {
  const shot = await playShot(match)
  expect([shot.calls, shot.screen()]).toEqual([calls, screen])
})

test('a round that the server refuses shows the reason and closes the game', async () => {
  const { h, ixo, calls, screen } = await playShot({ gameInfo: {} }, { code: -10001, info: 'no link' })
  expect(calls).toEqual(['end'])
  expect(ixo.appEnv.curPmt?.name).toBe('dlgInfo')
  h.tick(30)
  h.tap(375, 700)
  h.tick(60)
  expect(screen()).toEqual(['close'])
})

test.each([
  ['watches to the end', 1, true, { gameEnd: 0, winner: null }],
  ['stops the video', 1, false, { gameEnd: 1, winner: 'u2' }],
  ['declines', 0, true, { gameEnd: 1, winner: 'u2' }],
] as const)('a player who has lost a prize contest %s', async (_, choice, rewarded, end) => {
  const ads: Ads = {
    hasRewardedVideo: () => true,
    // The reward comes before the close. A stopped video reports only the close, and the round is
    // then sent as lost.
    showRewardedVideo() {
      if (rewarded) ads.onRewarded!()
      ads.UIOnVideoClose!()
    },
  }
  const contest = { gameInfo: { dpaGame: 1 } }
  const shot = await playShot(contest, { code: 0, rank: 500, rank_loc: 7 }, ads)
  const { h, ixo } = shot
  expect(ixo.appEnv.curPmt?.name).toBe('dlgAsk')
  ixo.appEnv.dlgAsk.closeDlg(choice)
  h.tick(30)
  // Arrays must match in length here, so the round may be sent only once.
  expect(shot.ends).toMatchObject([{ ...end, score: 0 }])
  expect((shot.ends[0].nextState as { cheated?: 1 }).cheated).toBe(end.gameEnd ? undefined : 1)
  // The rank that is kept is rank_loc (7), not rank (500).
  expect(shot.match.dpaRank).toBe(7)
  expect(shot.screen()).toEqual(['next'])
})
