/*
 * Shows recommended players in rows of four and adds nearby players on request, up to three pages.
 * Two sources feed it: the shared record of recommended players and a nearby search of its own.
 * Their events change the collected state, and updateList then derives the whole grid, the notice
 * and the button from it. The first request for recommended players isn't made here, only the
 * repeated one after a failure.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { HubEvent, HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { dataNearPlayer } from '#pool/data/nearby/dataNearPlayer.ts'
import type { dataShowUsers } from '#pool/data/users/dataShowUsers.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { flagOf } from '../../css/boxes.ts'
import { centredButton, MID, onTap } from '../../css/layers.ts'
import { appendRow, LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { genderSign, NAME, portrait, textLine } from '../../lists/rowParts.ts'
import { followingUser, loadMoreRow } from './contactRow.ts'
import { ListTab } from './listTab.ts'
import { newNearSearch } from './nearSearch.ts'

const COLUMNS = 4
const CELL_W = 180
const CELL_H = 220
const PICTURE = 130
/** Number of pages of nearby players that may follow the recommended ones. */
const MAX_PAGES = 3
/** Names that are wider than this end in dots, as they would shrink too much. */
const MAX_SHRUNK_W = 250

/** Recommended players in a grid, followed by nearby ones page by page. */
export class uiHotUserList extends ListTab {
  /**
   * Nearby players of the pages found so far. This list and the page count belong together and are
   * reset together.
   */
  nearbyList: dataUserInfo[] = []
  findMoreCount = 0
  readonly dataNearPlayer: dataNearPlayer
  readonly #state: ListState
  readonly #grid: LazyList<readonly dataUserInfo[]>
  readonly #more: Item

  constructor(appEnv: AppEnv) {
    super(appEnv)
    const { cssLib: css, data } = appEnv
    this.#state = new ListState(css, this.listBox)
    // An entry of this list is a whole row of up to four players, not a single player.
    this.#grid = new LazyList(this.listBox, { height: CELL_H, row: users => this.#row(users) })
    this.#more = appendRow(
      this.listBox,
      loadMoreRow(css, () => this.getNearbyPlayers()),
    )
    this.dataNearPlayer = newNearSearch(appEnv)
    this.dataNearPlayer.addHubView('Near', this)
    data.dataShowUsers.addHubView('ShowUsers', this, this.OnShowUsersDone)
    this.updateList()
  }

  OnShowUsersDone(event: HubEvent<dataShowUsers, 'ShowUsers'>) {
    if (event === 'Users') {
      // New recommendations start the list afresh, so the next tap on the button begins a new
      // search at its first page.
      this.nearbyList = []
      this.findMoreCount = 0
      // A failed request is reported only while the grid is empty; otherwise the players already
      // shown stay.
      this.updateList()
    } else if (!this.#grid.entries.length) this.#state.failed(() => this.#reload())
  }
  #reload() {
    this.#state.loading()
    this.appEnv.data.dataShowUsers.NTGetUsers(1)
  }

  getNearbyPlayers() {
    // A count of 0 means that no page has arrived yet, so a first search that failed is started
    // again rather than continued.
    if (this.findMoreCount) this.dataNearPlayer.findNearPlayerMore()
    else this.dataNearPlayer.findNearPlayer()
  }
  OnDataHubNotify(...[event, record]: HubNotice<dataNearPlayer, 'Near'>) {
    const { appEnv, listBox } = this
    const { tips, error } = appEnv.cssLib.txt
    if (event === 'Finding') {
      appEnv.busy(tips.正在加载)
      // Leaves before endBusy, since the search is still running; the other events end the busy
      // notice first.
      return
    }
    appEnv.endBusy()
    if (event === 'Find' || event === 'FindMore') {
      // Counted before updateList, which hides the button once the count reaches 3.
      this.findMoreCount++
      this.nearbyList.push(...record)
      this.updateList()
      listBox.showItem(listBox.indexOf(this.#more), 0)
    } else if (event === 'NoMore' || event === 'CantFind') appEnv.inform(error.附近没有人)
    else appEnv.inform(event === 'NTError' ? error.检查网络 : error.定位失败)
  }

  updateList() {
    const { data, cssLib } = this.appEnv
    const { curUsers, updateTime } = data.dataShowUsers
    const recommended = curUsers.map(one =>
      data.users.getUserInfo(typeof one === 'string' ? one : one.userId),
    )
    // The set compares the record objects themselves. A player who is both recommended and nearby
    // keeps the earlier, recommended place.
    const users = [...new Set([...recommended, ...this.nearbyList])]
    // Without players, an update time tells an empty answer from one that hasn't come yet.
    if (users.length) this.#state.hide()
    else if (updateTime) this.#state.empty(cssLib.txt.error.附近没有人)
    else this.#state.loading()
    const rowOf = (_: unknown, i: number) => users.slice(i * COLUMNS, (i + 1) * COLUMNS)
    // Ten players make ceil(10 / 4) = 3 rows, the last one with two.
    this.#grid.setEntries(Array.from({ length: Math.ceil(users.length / COLUMNS) }, rowOf))
    this.#more.setDisplay(this.findMoreCount < MAX_PAGES)
  }

  #row(users: readonly dataUserInfo[]): ItemDesc {
    // On a screen 750 wide a column takes 187, so the first two cells are centred at 93.5 and
    // 280.5.
    const columnW = Math.floor(this.appEnv.cssLib.scrW / COLUMNS)
    return {
      w: 'FW',
      h: CELL_H,
      children: users.map((user, i) => this.boxHotUser(columnW * (i + 0.5), user)),
    }
  }
  boxHotUser(x: number, user: dataUserInfo): ItemDesc {
    const { appEnv } = this
    // Built anew at each change of the record, so the name is measured again. It has 180 - 12 =
    // 168 to fit in; at the limit of 250 it shrinks to about two thirds.
    const details = (): ItemDesc[] => [
      genderSign([-50, -74], 46, user.gender),
      {
        type: 'icon',
        id: 'HudZone',
        pos: [50, -74],
        w: 40,
        h: 40,
        ...MID,
        obj: { type: 'image', tex_url: flagOf(user.loc) },
      },
      textLine('TextName', [6 - CELL_W / 2, 74], CELL_W - 12, user.userName, {
        ...NAME,
        size: 28,
        align: 1,
        shrink: appEnv.getTextSize(user.userName, 28, 0, 0).w <= MAX_SHRUNK_W,
      }),
    ]
    return {
      ...centredButton([x, CELL_H / 2], `User${user.userId}`, CELL_W, CELL_H),
      down_scale: 0.95,
      audio_down: 'audio/button2.wav',
      children: [portrait(appEnv.cssLib, [0, -24], PICTURE, user), followingUser(user, details)],
      ...onTap(() => appEnv.showUserCard(user)),
    }
  }
}
