/*
 * Shows one of three player lists, told apart by the list's codeName, and keeps it in step with
 * the data. Single changes arrive as 'List' events and alter the present rows, while other events
 * and the 'list' hub of bdys lead to a full updateList. Both ways end in #show, which chooses
 * between the rows and the hint for an empty list. Suggestions may follow below the rows; once
 * they have been added, updateList rebuilds them as well.
 */
import type { dataBdyList } from '#pool/data/friends/dataBdyList.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { type dataUserInfo, RELATION } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { boxContactLine } from './contactRow.ts'
import { ListTab } from './listTab.ts'

/** A player with this many friends gets no more suggestions. */
const ENOUGH_FRIENDS = 10
/** Number of items in the scroll box before the suggestions: the list's state and its rows. */
const OWN_SLOTS = 2

/** The player's friends, those he follows, or his fans. */
export class uiUserList extends ListTab {
  readonly rows: LazyList<dataUserInfo>
  readonly #state: ListState
  /**
   * Set by the first appendExtraPlayers and never cleared, so that later updates know there are
   * suggestions to rebuild.
   */
  #hasExtraPlayers = false

  constructor(
    appEnv: AppEnv,
    readonly userList: dataBdyList,
  ) {
    super(appEnv)
    // The state and then the rows must be the first two items in the box, because OWN_SLOTS counts
    // on them when the suggestions are removed.
    this.#state = new ListState(appEnv.cssLib, this.listBox)
    this.rows = new LazyList(this.listBox, { height: appEnv.cssLib.cntctBoxH, row: user => this.#row(user) })
    userList.addHubView('List', this)
    userList.bdys.addHubView('list', this, this.updateList)
    this.updateList()
  }

  OnDataHubNotify(...[event, record]: HubNotice<dataBdyList, 'List'>) {
    const { entries } = this.rows
    // The added player goes to the front without sorting; the order by name is made in updateList
    // alone.
    if (event === 'Add') this.#show([record, ...entries])
    else if (event === 'Remove') this.#show(entries.filter(user => user !== record))
    else if (event === 'UpdateFans') this.rows.redraw(record)
    else this.updateList()
  }

  /** Shows the list: friends by name, the others with the newest first. */
  updateList() {
    // The map makes a new array, so the reverse below does not disturb the data's own order.
    // Entries A, B, C are shown as C, B, A.
    const users = this.userList.list.map(({ userInfo }) => userInfo)
    this.rows.setEntries([])
    this.#show(this.userList.codeName === 'Bdys' ? this.#byName(users) : users.reverse())
    if (!this.#hasExtraPlayers) return
    const { listBox } = this
    // Removing at a fixed index works because the later items move up: with five items, three
    // removals at index 2 leave items 0 and 1.
    while (listBox.getItemNum() > OWN_SLOTS) listBox.removeItem(OWN_SLOTS)
    // Nine friends still get suggestions, ten do not. The flag stays set, so they return if an
    // update finds fewer again.
    if (users.length < ENOUGH_FRIENDS) this.appendExtraPlayers()
  }
  #byName(users: readonly dataUserInfo[]) {
    const { System } = this.page.tqz
    // Each spelling key is worked out once, before sorting. The comparison gives 0 - 1 = -1 for
    // 'ANNA' against 'BOB', and 0 for equal keys, which keep their order.
    return users
      .map(user => ({ user, key: System.getSpellString(user.userName).toLocaleUpperCase() }))
      .sort((a, b) => Number(a.key > b.key) - Number(a.key < b.key))
      .map(({ user }) => user)
  }
  /** Appends friends of the social channel, who can be invited, and recommended players. */
  appendExtraPlayers() {
    this.#hasExtraPlayers = true
    if (this.page.CHANNEL.platform?.isLogined?.()) this.appEnv.genFBInviteUserBox(this.listBox)
    this.appEnv.genShowUsersBox(this.listBox)
  }

  #show(users: readonly dataUserInfo[]) {
    if (users.length) this.#state.hide()
    else this.#showTip()
    this.rows.setEntries(users)
  }
  #showTip() {
    const { appEnv } = this
    const { tips } = appEnv.cssLib.txt
    const { codeName } = this.userList
    // Only the empty friends list offers this button; the other two show a text alone.
    const add = { text: tips.添加好友, onTap: () => appEnv.showUI('ui', 'uiAddBdy', uiPadFrmStack) }
    if (codeName === 'Bdys') this.#state.empty(tips.没有好友, 'fb', add)
    else this.#state.empty(codeName === 'Fans' ? tips.没有粉丝 : tips.没有关注, 'ui_icon_fansinfo')
  }

  #row(user: dataUserInfo) {
    const { userList } = this
    const { bdyInfo } = user
    // The new mark is read from a property named after the list, such as isNewFans for 'Fans'. The
    // friend mark is left out in the friends list, where it would tell nothing.
    return boxContactLine(this.appEnv, user, {
      isNew: !!bdyInfo?.[`isNew${userList.codeName}`]?.time,
      isFriend: userList.codeName !== 'Bdys' && user.relation === RELATION.FRIENDS,
      onOpen: () => {
        // Marked as seen before the redraw, so that the redrawn row reads the updated state. A
        // user without bdyInfo has nothing to mark.
        if (bdyInfo) userList.seen(bdyInfo)
        this.rows.redraw(user)
      },
    })
  }
}
