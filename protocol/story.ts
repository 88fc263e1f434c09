import { integer, list, code as matching, number, object, optional, orElse, table, text } from './check.ts'
import { message, userId } from './message.ts'

const code = matching(/^\w{1,40}$/, 'a code of 1 to 40 letters, digits and "_"')
/** Each number holds four bits for each of four stages, the first stage in the lowest ones. */
const stageBits = list(integer(0, 65_535), 64)
const score = integer(0, 1_000_000_000)

/** Progress of the story campaigns. */
export const story = {
  /** One stage in `game` and `score`, or many in `scores`. */
  SetOfflineScore: message(
    { game: optional(code), score: optional(score), scores: optional(table(/^\w{1,40}$/, score, 1000)) },
    {},
  ),
  GetOfflineScore: message(
    { game: code, users: list(text(64), 50) },
    { game: text(40), scores: list(object({ userId, score: number }), 50) },
  ),
  /** `code` 1 ends the exchange. The reply spells `exInfos` with a capital. */
  UpdateOfflineStars: message(
    {
      story: code,
      stars: stageBits,
      exinfos: orElse(stageBits, []),
      totalStars: orElse(integer(0, 10_000), 0),
    },
    { stars: optional(stageBits), exInfos: optional(stageBits) },
  ),
  FinishStory: message({ story: code }, { story: text(40) }),
}
