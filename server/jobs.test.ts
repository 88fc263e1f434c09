import { expect, test, vi } from 'vitest'
import {
  type AnyRecord,
  clientInfo,
  clip,
  enter,
  player,
  TestLink,
  type TestPlayer,
  testServer,
} from './fixture.ts'
import { MainThread } from './mainThread.ts'
import { invitedMatch } from './room/fixture.ts'
import { Matches } from './store/matches.ts'
import { DAY, HOUR } from './time.ts'

test('a clock that was a year ahead stops nothing once it is right again', async () => {
  const server = await testServer()
  const a = await player(server, 'clock')
  const claim = async () => (await a.ask('UseGift', { giftId: 'TimeGem' })).code
  const search = await TestLink.open(server.addr('match'), 'match')
  await search.ask('Login', { userId: a.id, token: a.token })
  const seek = { chip: 100, room: 'Pool-8Ball-1', isAR: 0 }

  server.clock.now += 365 * DAY
  expect(await claim()).toBe(0)
  await new Promise(done => setTimeout(done, 200))
  server.clock.now -= 365 * DAY
  expect(await claim()).toBe(0)
  // The job that watches the queue drops who has fallen silent.
  expect((await search.ask('StartSeek', seek)).code).toBe(0)
  await new Promise(done => setTimeout(done, 200))
  server.clock.now += 11_000
  await new Promise(done => setTimeout(done, 300))
  expect((await search.ask('SeekGame', { ...seek, count: 0 })).code).toBe(-5)
  await server.close()
})

test('what nothing refers to any more is removed, the rest stays', async () => {
  const server = await testServer()
  const [a, b, lone, back] = await Promise.all(['a', 'b', 'lone', 'back'].map(name => player(server, name)))
  await a.ask('AddLike', { targetId: b.id })
  await b.ask('AddLike', { targetId: a.id })

  // 33 games, of which the second has a note, and the third gets one; the first is the only one that can go.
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
  const note = (gameId: string) =>
    a.ask('PostNote', { type: 'game', text: 'good one', gameId, ixo: 'Pool', mode: 'Snk', round: 0 })
  await note(games[1])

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

  const later = async (ms: number) => {
    server.clock.now += ms
    await new Promise(done => setTimeout(done, 400))
  }
  await later(2 * DAY)
  const status = async (name: string) =>
    (await fetch(`http://${server.addr('web')}/sound/${name}.wav`)).status
  expect([await status(names[0]), await status(names[1])]).toEqual([200, 404])

  // What is due for deletion has been looked for, but nothing is deleted yet.
  const { ended } = Matches.prototype
  const { run } = MainThread.prototype
  let noted: Promise<unknown> | undefined
  vi.spyOn(Matches.prototype, 'ended').mockImplementation(function (this: Matches, ...args) {
    const found = ended.apply(this, args)
    noted ??= note(games[2])
    return found
  })
  vi.spyOn(MainThread.prototype, 'run').mockImplementation(async function (this: MainThread, address, work) {
    await noted
    return run.call(this, address, work)
  })
  await later(31 * DAY)
  vi.restoreAllMocks()
  const known = async (gameId: string) => (await b.ask('GetIXOGameInfo', { ixo: 'Pool', gameId })).code
  expect([await known(games[0]), await known(games[1]), await known(games[2])]).toEqual([-1, 0, 0])

  for (const one of [a, b, lone, back]) one.link.close()
  await later(140 * DAY)
  expect(await enter(server, { guest: 'back' })).toMatchObject({ userId: back.id })
  await later(40 * DAY)
  await later(2 * HOUR)
  for (const [guest, { id }] of Object.entries({ a, back }))
    expect(await enter(server, { guest })).toMatchObject({ userId: id })
  const { userId }: AnyRecord = await enter(server, { guest: 'lone' })
  expect(userId).not.toBe(lone.id)
  await server.close()
})

test('an abandoned guest stays until his games and invitations have ended', async () => {
  const server = await testServer()
  const [a, plays, invited] = await Promise.all(['a', 'plays', 'invited'].map(name => player(server, name)))
  const invitation = { ixo: 'Pool', text: '', rule: { mode: 'Snk', aimAid: 2, uiIXO: 'Pool' } }
  const later = async (ms: number) => {
    server.clock.now += ms
    await new Promise(done => setTimeout(done, 300))
  }
  invited.link.close()
  await later(179 * DAY)
  await a.ask('InviteIXO', { ...invitation, to: invited.id, bidGem: 5 })
  await a.ask('InviteIXO', { ...invitation, to: plays.id })
  await plays.ask('AcceptIXOInvite', { ixo: 'Pool', frm: a.id })
  plays.link.close()
  await later(2 * DAY)
  expect.soft((await a.ask('CancelIXOInvite', { ixo: 'Pool', to: invited.id })).code).toBe(0)
  await later(6 * DAY)
  await expect.poll(() => a.ask('LoginIXO', { ixo: 'Pool' })).toMatchObject({ gem: 20, win: 1, session: [] })
  await server.close()
})
