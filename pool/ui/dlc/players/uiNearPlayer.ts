/*
 * Shows a scrolling list of nearby players and loads further pages on request. The constructor
 * builds the list and starts the first search at once. Requests go to the search object, and its
 * answers come back as 'Near' events in OnDataHubNotify, which ends the wait and then shows rows
 * or an error. The search object keeps the found players; the screen copies them into its rows
 * after a successful event.
 */
import type { Item } from '#host/hud/types.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { dataNearPlayer } from '#pool/data/nearby/dataNearPlayer.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { appendRow, LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { boxContactLine, loadMoreRow } from './contactRow.ts'
import { newNearSearch } from './nearSearch.ts'

/** The players near the player, page by page. */
class uiNearPlayer extends uiPadUIPage {
  readonly dataNearPlayer: dataNearPlayer
  readonly #state: ListState
  readonly #rows: LazyList<dataUserInfo>
  readonly #more: Item

  constructor(appEnv: AppEnv) {
    super(appEnv)
    const { css, listBox } = this
    this.dataNearPlayer = newNearSearch(appEnv)
    // Registered before the search at the end of the constructor, so that its first event finds a
    // listener.
    this.dataNearPlayer.addHubView('Near', this)
    this.#state = new ListState(css, listBox)
    this.#rows = new LazyList(listBox, { height: css.cntctBoxH, row: user => this.boxNearPlayerLine(user) })
    // The row for the next page starts hidden and appears with the first result; 'NoMore' hides it
    // again.
    this.#more = appendRow(listBox, {
      ...loadMoreRow(css, () => this.dataNearPlayer.findNearPlayerMore()),
      display: 0,
    })
    this.#search()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.uiMainDock.附近玩家 })
  }
  override _OnFrmClosed() {
    // The view taken off the geo data is the search object, not this screen.
    this.appEnv.data.geo.removeHubView('Geo', this.dataNearPlayer)
    // The browser's back button closes the screen also during a search.
    this.appEnv.endBusy()
    super._OnFrmClosed()
  }

  #search() {
    this.#state.hide()
    this.appEnv.busy(this.txt.tips.正在定位)
    this.dataNearPlayer.findNearPlayer()
  }
  OnDataHubNotify(...[event]: HubNotice<dataNearPlayer, 'Near'>) {
    const { appEnv } = this
    const { tips, error } = this.txt
    if (event === 'Finding') {
      appEnv.busy(tips.正在加载)
      return
    }
    // Every event except 'Finding' ends a request, failures included, so the busy dialog is closed
    // before the cases are told apart.
    appEnv.endBusy()
    if (event === 'Find' || event === 'FindMore') this.#showFound()
    else if (event === 'NoMore') this.#more.setDisplay(0)
    else if (event === 'NTError') this.#fail(error.检查网络)
    else this.#fail(event === 'CantFind' ? error.附近没有人 : error.定位失败)
  }
  /**
   * The set compares by object identity and keeps the first position: a list of A, B, B, C gives
   * the rows A, B, C.
   */
  #showFound() {
    // Somebody who moves between two requests may be on both pages.
    const users = [...new Set(this.dataNearPlayer.list)]
    if (users.length) this.#state.hide()
    else this.#state.empty(this.txt.error.附近没有人, 'ui_icon_near')
    this.#rows.setEntries(users)
    this.#more.setDisplay(1)
  }
  #fail(text: string) {
    // With rows on the screen a failure leaves them there and just informs the player. An empty
    // list shows the failure in its place, with a retry that starts a new search.
    if (!this.#rows.entries.length) this.#state.failed(() => this.#search(), text)
    this.appEnv.inform(text)
  }

  boxNearPlayerLine(user: dataUserInfo) {
    const { appEnv } = this
    // Either position may be missing, and any empty result is shown as '--'.
    const distance = () => appEnv.getDistance(user.geoPos, appEnv.data.geo.user?.geoPos) || '--'
    return boxContactLine(appEnv, user, { distance })
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiNearPlayer: NoRecord
  }
}
export default screen('uiNearPlayer', uiNearPlayer)
