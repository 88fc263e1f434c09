/*
 * Lists the blocked players and follows the block list while it changes. Each change rebuilds the
 * entries from the whole list, so a player whose block is lifted elsewhere drops out here too.
 */
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { boxContactLine } from './contactRow.ts'

/** The players whom the player has blocked; their cards lift the block. */
class uiBlockList extends uiPadUIPage {
  readonly #state: ListState
  readonly #rows: LazyList<dataUserInfo>

  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.#state = new ListState(this.css, this.listBox)
    this.#rows = new LazyList(this.listBox, {
      height: this.css.cntctBoxH,
      row: user => boxContactLine(appEnv, user),
    })
    appEnv.data.bdys.blockList.addHubView('List', this, this.addUsers)
    // The view reports only later changes, so the first fill needs its own call.
    this.addUsers()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.屏蔽玩家 })
  }

  addUsers() {
    const users = this.appEnv.data.bdys.blockList.list.map(({ userInfo }) => userInfo)
    if (users.length) this.#state.hide()
    else this.#state.empty(this.txt.tips.没有被屏蔽的玩家)
    // An empty list is passed on as well, which takes away the last row beneath the empty notice.
    this.#rows.setEntries(users)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiBlockList: NoRecord
  }
}
export default screen('uiBlockList', uiBlockList)
