/*
 * Tests notes, comments and likes by requests to one test server, mostly through reply codes and
 * what each player can read afterwards. The first test follows two friends and an outsider from
 * posting to blocking and deletion. The second fills one note to its limits, the last part by
 * writing to the store directly. The players differ from test to test, so neither depends on the
 * other's notes.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { type AnyRecord, player, type TestPlayer, type TestServer, testServer } from '../fixture.ts'
import { Notes } from '../store/notes.ts'

let server: TestServer
beforeAll(async () => {
  server = await testServer()
})
afterAll(() => server.close())

test('friends read, answer and like what a player notes', async () => {
  const [a, b, c] = await Promise.all(['a', 'b', 'c'].map(name => player(server, `note ${name}`)))
  // Friendship takes a like in both directions. c gets none, so his feed stays empty although the
  // others have posted.
  for (const [x, y] of [
    [a, b],
    [b, a],
  ])
    await x.ask('AddLike', { targetId: y.id })
  const post = (who: TestPlayer, fields: AnyRecord) =>
    who.ask('PostNote', { type: 'note', text: 'hello', ...fields }).then(reply => reply.code)
  expect(await post(a, {})).toBe(0)
  await b.push('Note')
  expect(await post(a, { text: 'x' })).toBe(-92)
  // The name has the right folder, but it is no picture of this player. The game below fails in a
  // similar way, as no match with that id has him among its players.
  expect(await post(a, { pic: ['nte/abcdefghijklmnopqrst'] })).toBe(-92)
  expect(
    await post(a, {
      type: 'game',
      gameId: 'abcdefghijklmnop',
      ixo: 'Pool',
      mode: '8Ball',
      round: 0,
      users: [a.id],
    }),
  ).toBe(-92)
  expect(await post(b, { text: 'second' })).toBe(0)

  const feed = (who: TestPlayer, maxTime = 0) =>
    who.ask('GetFeed', { num: 5, maxTime, time: 0 }).then(reply => reply.feeds)
  const [newest, oldest] = await feed(b)
  expect([newest.text, oldest.text]).toEqual(['second', 'hello'])
  // maxTime is exclusive: asking with the time of the newest note returns only what is older, so a
  // client can page without duplicates.
  expect(await feed(b, newest.time)).toEqual([oldest])
  expect(await feed(c)).toEqual([])

  const noteId = oldest._id
  expect((await b.ask('Comment', { noteId, text: 'hi', to: null })).code).toBe(0)
  expect(await a.push('Note', 'NewComment')).toMatchObject({ userId: b.id, noteId })
  // The second like also gets code 0 but changes nothing, as the single entry and the laudnum of 1
  // show below.
  for (let i = 0; i < 2; i++) expect((await c.ask('Laud', { noteId })).code).toBe(0)
  await a.push('Note', 'NewLaud')
  expect((await a.ask('GetLaud', { noteId })).laud).toEqual([c.id])
  expect((await feed(a))[1]).toMatchObject({ cmnt: 1, laudnum: 1 })

  const [comment] = (await c.ask('GetComment', { noteId, num: 20, maxTime: 0, time: 0 })).comments
  expect((await c.ask('DelComment', { noteId, cmntvo: comment })).code).toBe(-1)
  // Writing notes gives a player no right to delete comments on the notes of others.
  await post(c, {})
  const [own] = await feed(c)
  // c names his own note together with a comment from a's note. The comment is looked up within
  // the note given, so it is not found there and must still exist afterwards.
  await c.ask('DelComment', { noteId: own._id, cmntvo: comment })
  expect((await c.ask('GetComment', { noteId, num: 20, maxTime: 0, time: 0 })).comments).toEqual([comment])
  expect((await a.ask('DelComment', { noteId, cmntvo: comment })).code).toBe(0)
  await a.ask('AddBlock', { targetId: c.id })
  expect((await c.ask('Comment', { noteId, text: 'hi', to: null })).code).toBe(-6)
  expect((await c.ask('GetUserNotes', { targetId: a.id, start: 0, num: 20 })).code).toBe(-6)
  // Being a friend lets b read the note, but only its author can delete it.
  expect((await b.ask('DelNote', { feedId: noteId })).code).toBe(-1)
  expect((await a.ask('DelNote', { feedId: noteId })).code).toBe(0)
  expect((await b.ask('GetUserNotes', { targetId: a.id, start: 0, num: 20 })).notes).toEqual([])
})

test('strangers who fill a note make room again when its author blocks them', async () => {
  const [author, friend] = [await player(server, 'author'), await player(server, 'reader')]
  await author.ask('PostNote', { type: 'note', text: 'hello' })
  const [{ _id: noteId }] = (await author.ask('GetFeed', { num: 1, maxTime: 0, time: 0 })).feeds
  const comment = (who: TestPlayer) => who.ask('Comment', { noteId, text: 'hi', to: null })
  const strangers = await Promise.all([1, 2, 3, 4].map(n => player(server, `stranger ${n}`)))
  // Four players with 250 comments each make 1000, which fills the note for everybody. Blocking
  // the four takes their comments out of the count, and the same request from the reader then
  // succeeds.
  for (const stranger of strangers) await Promise.all(Array.from({ length: 250 }, () => comment(stranger)))
  expect((await comment(friend)).code).toBe(-93)
  for (const stranger of strangers) await author.ask('AddBlock', { targetId: stranger.id })
  expect((await comment(friend)).code).toBe(0)

  // Comments of blocked players are skipped at each look, so there is a limit for all comments, too.
  const found = vi.spyOn(Notes.prototype, 'get')
  // This request only makes the server call the spied method, whose context is the store that the
  // next lines write to.
  await comment(friend)
  const [notes] = found.mock.contexts as Notes[]
  notes.sql.write(() => {
    // All of these come from a blocked player, so the author would still see just the reader's two
    // comments. The refusal can therefore come only from the limit on the total.
    for (let time = 0; time < 4000; time++)
      notes.addComment(noteId, { id: `${time}`, userId: strangers[0].id, text: 'hi', time })
  })
  expect((await comment(friend)).code).toBe(-93)
})
