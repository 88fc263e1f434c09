import { account } from './account.ts'
import { chat, news } from './chat.ts'
import { gifts, quest, signIn } from './gifts.ts'
import { contests, lobby } from './lobby.ts'
import { notes } from './notes.ts'
import { people, relations } from './people.ts'
import { story } from './story.ts'

/** Every request to the user server. The other servers have tables of their own. */
export const userMessages = {
  ...account,
  ...people,
  ...relations,
  ...lobby,
  ...contests,
  ...story,
  ...chat,
  ...news,
  ...notes,
  ...gifts,
  ...quest,
  ...signIn,
}
export type UserMessages = typeof userMessages
