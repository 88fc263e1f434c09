/*
 * Handles a player's notes with their comments and likes. Writing to a note goes through openNote,
 * which refuses an unknown note or one whose author has blocked the player, while reading comments
 * and likes goes through isHidden and gives an empty list in the same cases. Daily counts are kept
 * per player and kind, under the names in limits.notes. Friends hear of a new note by a push, and
 * the people concerned hear of comments and likes.
 */
import type { notes as messages } from '#protocol/notes.ts'
import type { Note } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { invalidField, rateLimited, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { randomName } from '../secrets.ts'
import { discardPictures } from '../upload/removal.ts'
import { positionOf } from '../views.ts'

/**
 * A maxTime of 0 means no bound, so it becomes the largest exact integer and the newest entries
 * come first in line.
 */
const beforeOf = (maxTime: number) => maxTime || Number.MAX_SAFE_INTEGER

export function noteBoard(context: ServerContext): Handlers<typeof messages> {
  const { notes, relations, users, files, matches } = context.store

  const noteOf = (id: string): Note => notes.get(id) ?? refuse(-1, 'noNote')

  /** A note that the player can answer. Refuses when its author has blocked him. */
  function openNote(id: string, player: string): Note {
    const note = noteOf(id)
    return relations.blocks(note.userId, player) ? refuse(-6, 'blocked') : note
  }

  /** Whether the comments and likes of a note are hidden from a player, because its author has blocked him. */
  function isHidden(id: string, player: string): boolean {
    const author = notes.get(id)?.userId
    // A note that does not exist counts as hidden too, so a list request for a deleted note gets
    // an empty answer and no error.
    return author === undefined || relations.blocks(author, player)
  }

  const countToday = (player: string, kind: keyof typeof limits.notes) =>
    context.countToday(player, kind, limits.notes[kind])

  return {
    // The player's own id is in the list, so he finds his notes among those of his friends.
    GetFeed: ({ num, maxTime }, { player }) => ({
      feeds: notes.feed([player, ...relations.friendsOf(player)], beforeOf(maxTime), num),
    }),

    GetUserNotes({ targetId, start, num }, { player }) {
      if (relations.blocks(targetId, player)) refuse(-6, 'blocked')
      return { notes: notes.of(targetId, start, num) }
    },

    PostNote({ type, text, pic, ixo, mode, gameId, round, users: seats }, { player }) {
      const head = { _id: randomName(16), type, userId: player, text }
      const position = positionOf(users.getOrThrow(player))
      const where = position && { geoPos: position }
      if (type === 'game') {
        // An unknown or absent gameId gives an empty list, which cannot include the player, so the
        // one check below covers that case as well. The seats named by the client must all have
        // played in the match; if he names none, the match's own users are stored.
        const players = (gameId !== undefined && matches.get(gameId)?.users) || []
        if (!players.includes(player) || seats?.some(id => !players.includes(id))) invalidField('noGame')
        countToday(player, 'notes')
        notes.add({
          ...head,
          ...where,
          time: context.store.uniqueTime(),
          ixo,
          mode,
          gameId,
          round,
          users: seats ?? players,
        })
      } else {
        // Every picture is checked before the first one is marked as used. One foreign name
        // refuses the note and leaves the others as they were.
        if (pic?.some(name => !name.startsWith('nte/') || !files.isOf(name, player))) invalidField()
        for (const name of pic ?? []) files.use(name)
        countToday(player, 'notes')
        notes.add({ ...head, ...where, time: context.store.uniqueTime(), ...(pic && { pic }) })
      }
      for (const friend of relations.friendsOf(player)) context.push(friend, { unit: 'Note', msg: 'Update' })
    },

    DelNote({ feedId }, { player }) {
      // The note is read before it is deleted, because its picture names are needed afterwards.
      const note = notes.get(feedId)
      if (!note) return
      if (note.userId !== player) refuse(-1, 'notYours')
      notes.delete(feedId)
      discardPictures(context, player, note.pic ?? [])
    },

    GetComment: ({ noteId, num, maxTime }, { player }) => ({
      comments: isHidden(noteId, player) ? [] : notes.comments(noteId, player, beforeOf(maxTime), num),
    }),

    Comment({ noteId, text, to }, { player }) {
      const { userId: author, cmnt } = openNote(noteId, player)
      if (to !== undefined && !users.get(to)) invalidField()
      // If somebody floods a note with comments, the author can block him to make room again.
      const isFull =
        cmnt >= limits.comments.shown && notes.countComments(noteId, author) >= limits.comments.shown
      if (isFull || cmnt >= limits.comments.all) rateLimited()
      countToday(player, 'comments')
      const time = context.store.uniqueTime()
      notes.addComment(noteId, { id: randomName(16), userId: player, text, time, ...(to && { to }) })
      // The set keeps an author who is also the addressee from getting two pushes. The commenter
      // himself and anybody who has blocked him get none.
      for (const id of new Set([author, to])) {
        if (id && id !== player && !relations.blocks(id, player))
          context.push(id, { unit: 'Note', msg: 'NewComment', userId: player, noteId })
      }
    },

    DelComment({ noteId, cmntvo }, { player }) {
      // The comment must belong to the note given. The ownership check below trusts noteId, so a
      // lookup by comment id alone would let a player name a note of his own and delete comments
      // elsewhere.
      const comment = notes.comment(noteId, cmntvo.id)
      if (!comment) return
      if (comment.userId !== player && noteOf(noteId).userId !== player) refuse(-1, 'notYours')
      notes.deleteComment(cmntvo.id)
    },

    GetLaud: ({ noteId }, { player }) => ({ laud: isHidden(noteId, player) ? [] : notes.lauds(noteId) }),

    Laud({ noteId }, { player }) {
      const { userId: author } = openNote(noteId, player)
      // A repeated like ends here, so it neither uses the daily allowance nor notifies the author
      // again.
      if (!notes.laud(noteId, player, context.store.uniqueTime())) return
      countToday(player, 'lauds')
      if (author !== player) context.pushFrom(player, author, { unit: 'Note', msg: 'NewLaud' })
    },

    // No block is checked here, so a player can take back his like even after the author has
    // blocked him.
    DelLaud: ({ noteId }, { player }) => notes.deleteLaud(noteId, player),
  }
}
