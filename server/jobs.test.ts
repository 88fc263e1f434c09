/*
 * Moves the clock of a running test server by seconds, days or months, and checks through its
 * links and web port what the periodic jobs have removed or kept. Each test starts and closes a
 * server of its own. The steps within a test build on each other, because the ages of games, files
 * and guests add up over the jumps of one clock. Where the clean-up matters, the test waits for a
 * complete pass before it asks.
 */
import { expect, test, vi } from 'vitest'
import {
  type AnyRecord,
  clientInfo,
  clip,
  enter,
  player,
  TestLink,
  type TestPlayer,
  type TestServer,
  testServer,
} from './fixture.ts'
import { invitedMatch, later, searching } from './room/fixture.ts'
import { FileList } from './store/playerData.ts'
import { DAY } from './time.ts'

/** Moves the clock, and waits until the hourly clean-up has run. */
async function cleanedUp(server: TestServer, ms: number) {
  // The clean-up calls this near its end, after it has deleted matches and guests, with the time
  // at which it began less one day. A call with exactly that argument comes from a run that began
  // after the jump, so an earlier run can't end the wait too soon. The spy still runs the real
  // method. A jump has to be an hour or more, or no new run is due.
  const last = vi.spyOn(FileList.prototype, 'releaseUnused')
  server.clock.now += ms
  const isDone = () => last.mock.calls.some(([time]) => time === server.clock.now - DAY)
  await vi.waitUntil(isDone, { timeout: 20_000 })
  last.mockRestore()
}

test('a clock that was a year ahead stops nothing once it is right again', async () => {
  const server = await testServer()
  const a = await player(server, 'clock')
  const claim = async () => (await a.ask('UseGift', { giftId: 'TimeGem' })).code
  const search = await TestLink.open(server.addr('match'), 'match')
  await search.ask('Login', { userId: a.id, token: a.token })
  const watcher = await searching(server, await player(server, 'sees the clock'))
  const seek = { chip: 100, room: 'Pool-8Ball-1', isAR: 0 }

  // Jobs that run now note a time one year ahead. When the clock is right again, they must run by
  // the distance to that time, not wait until it is reached.
  server.clock.wrongBy = 365 * DAY
  await later(server, 0)
  expect(await claim()).toBe(0)
  server.clock.wrongBy = 0
  expect(await claim()).toBe(0)
  // A player who stops polling is removed from the queue.
  expect((await search.ask('StartSeek', seek)).code).toBe(0)
  const queue = async () => (await watcher.link.ask('Scan')).scan.wait
  expect(await queue()).toEqual([{ userId: a.id }])
  server.clock.now += 11_000
  await expect.poll(queue).toEqual([])
  await server.close()
})

test('what nothing refers to any more is removed, the rest stays', async () => {
  const server = await testServer()
  const [a, b, lone, back] = await Promise.all(['a', 'b', 'lone', 'back'].map(name => player(server, name)))
  await a.ask('AddLike', { targetId: b.id })
  await b.ask('AddLike', { targetId: a.id })

  // Of these 33 games the oldest three are old enough to be deleted, but the second one has a note.
  const games: string[] = []
  const room = async (who: TestPlayer, gameId: string) => {
    const link = await TestLink.open(server.addr('room'), 'room')
    await link.ask('LoginIXOGame', { userId: who.id, token: who.token, ixo: 'Pool', gameId, clientInfo })
    return link
  }
  for (let i = 0; i < 33; i++) {
    const gameId = await invitedMatch(a, b, 'Snk')
    games.push(gameId)
    expect((await (await room(b, gameId)).ask('IXOGameForceEnd', { reason: 'SURRENDER' })).code).toBe(0)
  }
  const note = { type: 'game', text: 'good one', gameId: games[1], ixo: 'Pool', mode: 'Snk', round: 0 }
  expect((await a.ask('PostNote', note)).code).toBe(0)

  // Both sounds are uploaded alike, but a chat message will refer to the first alone.
  const upload = await TestLink.open(server.addr('clip'), 'clip')
  upload.send('Login', a.id, a.token)
  const names: string[] = []
  for (const id of ['kept', 'unused']) {
    const bytes = clip(1, 8000, new Uint8Array(800))
    upload.send('File', 'wav', 'a.wav', id, 0)
    upload.send('Block', id, bytes.length, bytes)
    upload.send('End', id)
    names.push(
      await upload.until(
        'the name',
        () => upload.frames.find(([name, of]) => name === 'FileDone' && of === id)?.[2] as string,
      ),
    )
  }
  await a.ask('Chat', { fm: a.id, seqId: '1', type: 'voice', obj: names[0], voice_time: 1, to: b.id })

  await cleanedUp(server, 2 * DAY)
  const status = async (name: string) =>
    (await fetch(`http://${server.addr('web')}/sound/${name}.wav`)).status
  // Polled, since the file itself is removed in a step after the one that was waited for.
  await expect.poll(() => status(names[1])).toBe(404)
  expect(await status(names[0])).toBe(200)

  // The games are now 33 days old, beyond the 30 days after which old ones may go.
  await cleanedUp(server, 31 * DAY)
  const known = async (gameId: string) => (await b.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).code
  expect([await known(games[0]), await known(games[1]), await known(games[2])]).toEqual([-1, 0, -1])

  for (const one of [a, b, lone, back]) one.link.close()
  // After 140 days nobody has reached the limit of 180. The guest who enters here starts anew, and
  // is 40 days away after the next jump, while the others reach 180.
  await cleanedUp(server, 140 * DAY)
  expect(await enter(server, { guest: 'back' })).toMatchObject({ userId: back.id })
  await cleanedUp(server, 40 * DAY)
  // One stays for his friendship, the other for his visit.
  for (const [guest, { id }] of Object.entries({ a, back }))
    expect(await enter(server, { guest })).toMatchObject({ userId: id })
  // A different id shows that the old guest was deleted and a new one made.
  const { userId }: AnyRecord = await enter(server, { guest: 'lone' })
  expect(userId).not.toBe(lone.id)
  await server.close()
})

test('an abandoned guest stays until his games and invitations have ended', async () => {
  const server = await testServer()
  const [a, plays, invited] = await Promise.all(['a', 'plays', 'invited'].map(name => player(server, name)))
  const invitation = { ixo: 'Pool', text: '', rule: { mode: 'Snk', aimAid: 2, uiIXO: 'Pool' } }
  invited.link.close()
  await cleanedUp(server, 179 * DAY)
  await a.ask('InviteIXO', { ...invitation, to: invited.id, bidGem: 5 })
  await a.ask('InviteIXO', { ...invitation, to: plays.id })
  await plays.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })
  plays.link.close()
  await cleanedUp(server, 2 * DAY)
  expect.soft((await a.ask('CancelIXOInvite', { ixo: 'Pool', to: invited.id })).code).toBe(0)
  // With the two days before, the match is now eight days old.
  server.clock.now += 6 * DAY
  await expect.poll(() => a.ask('LoginIXO', { ixo: 'Pool' })).toMatchObject({ gem: 20, win: 1, session: [] })
  await server.close()
})
