/*
 * Shows the feed in two stages: at first the earlier notes alone, then, once the list counts as
 * loaded, the whole feed. `#showsUnread` is the switch between them: `loaded` sets it and nothing
 * here clears it. With unread notes at the start, a timer and the hub's events both lead to
 * `loaded`, and the first to come ends the wait.
 */
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataNote } from '#pool/data/notes/dataNote.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { NoteListScreen } from './noteListScreen.ts'

/** Time until the unread notes are shown with the earlier ones, ms. */
const UNREAD_DELAY = 800

/** The notes of the player and his friends. */
class uiFeeds extends NoteListScreen {
  #showsUnread = false

  constructor(appEnv: AppEnv) {
    super(appEnv, true)
    this.dataNote.addHubView('FeedList', this)
    this.updateList()
    if (this.dataNote.newFeedItemArray.length) this.loadNewFeedsList()
  }

  loadNewFeedsList() {
    this.state.hide()
    this.showWait()
    // Does nothing if the screen has gone or an event has already called `loaded`.
    this.appEnv.form.setTimeout(UNREAD_DELAY, () => this.deadOut || this.#showsUnread || this.loaded(), this)
  }
  protected override loaded(failure?: string) {
    this.#showsUnread = true
    super.loaded(failure)
  }
  protected notes() {
    return this.#showsUnread ? this.dataNote.wholeFeed : [...this.dataNote.feeds]
  }
  protected askReload() {
    this.dataNote.reloadFeed()
  }
  protected askMore(count: number) {
    this.dataNote.loadMoreFeed(count)
  }

  OnDataHubNotify(event: HubEvent<dataNote, 'FeedList'>) {
    if (event === 'ReloadStart') return
    // A failed reload passes through here too, so it also ends the first stage.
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
