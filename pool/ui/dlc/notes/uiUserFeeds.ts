import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { NoteListScreen } from './noteListScreen.ts'

/** User id of the game itself, the author of its own notices. */
const GAME = '0'

/** The notes of one user. */
class uiUserFeeds extends NoteListScreen {
  readonly userId: string

  constructor(appEnv: AppEnv, { userId }: { userId: string | null }) {
    super(appEnv, false)
    const { dataNote, uiBox } = this
    const { uiMainDock } = this.txt
    const isOwn = userId === appEnv.data.main.userId
    this.userId = userId ?? ''
    if (isOwn || userId === GAME)
      uiBox.requireItem('Title').setText(isOwn ? uiMainDock.个人情报 : uiMainDock.游戏情报)
    uiBox.requireItem('BtnAdd').setDisplay(isOwn)
    dataNote.addHubView(`Notes_${this.userId}`, this, (event, record) =>
      this.loaded(event === 'ReloadError' ? record.info : undefined),
    )
    // After a post the session reloads only the feed, not this list.
    if (isOwn) dataNote.addHubView('FeedList', this, event => event === 'Reload' && this.#fetchNewPost())
    this.updateList()
    if (!this.notes().length) this.state.loading()
    this.refresh()
  }
  /** The user's notes. The data may still hold those of the user who was looked at before. */
  protected notes() {
    return this.dataNote.userNotes.filter(note => note.userId === this.userId)
  }
  protected askReload() {
    this.dataNote.reloadUserNotes(this.userId)
  }
  protected askMore(count: number) {
    this.dataNote.loadUserMoreNotes(this.userId, count)
  }
  #fetchNewPost() {
    const newest = this.notes()[0]?.time ?? 0
    if (this.dataNote.feeds.some(({ userId, time }) => userId === this.userId && time > newest))
      this.askReload()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiUserFeeds: { userId: string | null }
  }
}
export default screen('uiUserFeeds', uiUserFeeds)
