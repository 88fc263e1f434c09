import type { Comment, Note } from '#protocol/records.ts'
import type { PushOf } from '../../nt/pushes.ts'
import type { Events } from '../hub/data_viewhub.ts'

export type NotePush = PushOf<'Note'>

export interface NoteTopics {
  FeedList: Events<'ReloadStart' | 'Reload' | 'ReloadError', object> & {
    Append: { list: Note[] }
    Del: { feedId: string }
  }
  /** The notes of the user with that id. */
  [topic: `Notes_${string}`]: Events<'Reload' | 'Append', { list: Note[] }> & {
    ReloadError: { info: string }
    Del: { feedId: string }
  }
  /** "NewFeed" carries the author's id. */
  FeedEntry: { NewFeed: string; OpenNoteList: object }
  CmntList: Events<'NewComment' | 'NewLaud', NotePush> &
    Events<'ReloadStart' | 'ReloadError' | 'DelStart', object> & {
      /** User id of the newest unseen comment's author, or else of the last comment's. */
      Reload: string | undefined
      Append: { list: Comment[] }
      NTError: undefined
    }
  /** The dock subscribes to "NewLaud", but it is published on "CmntList". */
  LaudList: Events<'ReloadLaudStart' | 'ReloadLaudError', object> & {
    NewLaud: NotePush
    ReloadLaud: { laud: readonly string[] }
  }
}
