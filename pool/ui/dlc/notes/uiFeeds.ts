import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataNote } from '#pool/data/notes/dataNote.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { NoteListScreen } from './noteListScreen.ts'

/** The notes of the player and his friends. */
export class uiFeeds extends NoteListScreen {
  constructor(appEnv: AppEnv) {
    super(appEnv, true)
    this.dataNote.addHubView('FeedList', this)
    this.updateList()
  }
  protected notes() {
    return this.dataNote.wholeFeed
  }
  protected askReload() {
    this.dataNote.reloadFeed()
  }
  protected askMore(count: number) {
    this.dataNote.loadMoreFeed(count)
  }

  OnDataHubNotify(event: HubEvent<dataNote, 'FeedList'>) {
    if (event === 'ReloadStart') return
    this.loaded(event === 'ReloadError' ? this.txt.error.检查网络 : undefined)
    // What arrives while the feed is open counts as seen.
    if (event === 'Reload' && this.isUIOnTop()) this.dataNote.openNoteList()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiFeeds: NoRecord
  }
}
export default screen('uiFeeds', uiFeeds)
