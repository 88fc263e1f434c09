/*
 * Lists the strangers' chats held in `liveAcsts`, on top of the sorting and redrawing of
 * `SessionScreen`. Stored chats are loaded on construction, and the server is asked for more
 * whenever the screen is shown or uncovered. Changes come back through the `AcstList` view.
 */
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { ListState } from '../../lists/listState.ts'
import { SessionScreen } from './sessionScreen.ts'

/** Number of chats that are loaded from the device's storage. */
const LOADED = 10

/** The chats that strangers have begun, until the player answers. */
class uiAcstList extends SessionScreen {
  readonly #state: ListState

  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.#state = new ListState(this.css, this.listBox)
    appEnv.data.chats.addHubView('AcstList', this, this.refresh)
    appEnv.data.chats.loadAcstList(LOADED)
    this.showLines()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.chat.陌生人的消息 })
  }
  protected lines() {
    const { liveAcsts, acstHintTime, acstTime } = this.appEnv.data.chats
    // While `acstHintTime` is ahead of `acstTime` there are lines still to be fetched, so the list
    // is not called empty yet.
    if (liveAcsts.length || acstHintTime > acstTime) this.#state.hide()
    else this.#state.empty(this.txt.chat.没有消息, 'emoji')
    // A copy, because `showLines` sorts the array in place.
    return [...liveAcsts]
  }

  override _OnFrmShowed() {
    const { appEnv } = this
    appEnv.busy(this.txt.正在加载)
    appEnv.data.chats.NT_GetAccostLog(appEnv.endBusy, appEnv)
  }
  override _OnFrmUnhide() {
    this.appEnv.data.chats.NT_GetAccostLog()
  }
  override _OnFrmClosed() {
    this.appEnv.data.chats.closeAcstList()
    super._OnFrmClosed()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiAcstList: NoRecord
  }
}
export default screen('uiAcstList', uiAcstList)
