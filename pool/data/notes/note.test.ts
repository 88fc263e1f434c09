/*
 * Follows one player's notes into a friend's feed: posting, unread and seen notes, paging, a like,
 * deletion and a restart. The steps build on each other, since later ones count on the eight notes
 * posted first and on what the friend has already seen.
 */
import { afterAll, expect, test } from 'vitest'
import { befriend, onlinePlayer, testServer } from '../fixture.ts'

const server = await testServer()
afterAll(() => server.close())

test('friends see each other’s notes, the unread ones first, page by page', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  await befriend(here, there)
  const { note } = there.data
  const told: string[] = []
  for (const topic of ['FeedEntry', 'FeedList', `Notes_${here.main.userId}`] as const)
    note.addHubView(topic, there.h, event => told.push(event))
  const post = async (text: string) => {
    let end: unknown[] = []
    here.data.note.NT_PostNote({ text }, (event, reply) => (end = [event, reply.code]), here.h)
    await here.h.live(() => end.length)
    return end
  }
  // "DONE" says only that a reply came; the code tells whether the note was accepted.
  expect(await post('x')).toEqual(['DONE', -92])
  for (let i = 0; i < 8; i++) expect(await post(`note ${i}`)).toEqual(['DONE', 0])
  await there.h.live(() => note.newFeedItem?.text === 'note 7' && !note.isNTLoading)
  // Cuts off "note ", so that notes 7 to 3 read "76543".
  const texts = (list: readonly { text: string }[]) => list.map(({ text }) => text.slice(5)).join('')
  expect([texts(note.newFeedItemArray), texts(note.feeds)]).toEqual(['76543', ''])
  expect(told).toContain('NewFeed')

  note.openNoteList()
  note.reloadFeed()
  // Opening the list moved `newFeedTime` up to note 7, so the reload puts all five into `feeds`.
  await there.h.live(() => note.feeds.length === 5)
  note.loadMoreFeed(5)
  // Ignored while the first request runs; otherwise notes 2 to 0 could be appended twice.
  note.loadMoreFeed(5)
  await there.h.live(() => note.feeds.length > 5)
  expect([texts(note.feeds), note.newFeedItemArray]).toEqual(['76543210', []])
  note.uiCloseFeeds()
  expect([note.feeds.length, note.feedTime]).toEqual([5, note.feeds[4]!.time])

  note.reloadUserNotes(here.main.userId!)
  await there.h.live(() => note.userNotes.length)
  expect(texts(note.userNotes)).toBe('76543210')
  there.main.ask('Laud', { noteId: note.userNotes[0]!._id }, 10, () => {}, there.h)
  await here.h.live(() => here.data.note.feeds[0]?.laudnum === 1)
  const codes: number[] = []
  note.NT_DelFeed(note.userNotes[0]!, ({ code }) => codes.push(code), there.h)
  await there.h.live(() => codes.length)
  here.data.note.NT_DelFeed(note.userNotes[0]!, ({ code }) => codes.push(code), here.h)
  await here.h.live(() => codes.length > 1)
  // Only the author may delete the note.
  expect(codes).toEqual([-1, 0])

  there.h.restart()
  const again = there.h.page.appEnv.data.note
  again.load()
  expect([texts(again.feeds), again.newFeedTime]).toEqual(['76543', note.newFeedTime])
})
