import { choice, integer, list, number, object, optional, orElse, text, userText } from './check.ts'
import { ixo, message, time, userId } from './message.ts'
import { comment, fileName, gameId, note } from './records.ts'

const page = { num: integer(1, 20), maxTime: orElse(time, 0), time: orElse(time, 0) }
const noteId = { noteId: text(40) }

export const notes = {
  GetFeed: message(page, { feeds: list(note, 20) }),
  GetUserNotes: message(
    { targetId: text(64), start: integer(0, 1_000_000), num: integer(1, 20) },
    { notes: list(note, 20) },
  ),
  PostNote: message(
    {
      type: choice('note', 'game'),
      text: userText(500, 2),
      pic: optional(list(fileName, 9)),
      ixo: optional(ixo),
      mode: optional(text(20)),
      gameId: optional(gameId),
      round: optional(number),
      users: optional(list(userId, 2, 1)),
    },
    {},
    { deduplicate: 1 },
  ),
  DelNote: message({ feedId: text(40) }, {}),
  GetComment: message({ ...noteId, ...page }, { comments: list(comment, 20) }),
  Comment: message({ ...noteId, text: userText(200, 1), to: optional(text(64)) }, {}, { deduplicate: 1 }),
  DelComment: message({ ...noteId, cmntvo: object({ id: text(40) }) }, {}),
  GetLaud: message(noteId, { laud: list(userId, 10_000) }),
  Laud: message(noteId, {}),
  DelLaud: message(noteId, {}),
}
