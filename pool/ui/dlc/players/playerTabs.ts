/*
 * Puts four player lists under one strip of tabs and keeps a red mark on the tabs for friends and
 * fans while their lists count new entries. The pages are created first and assigned to their
 * tabs, then the marks are connected, and only then is the first tab selected. Blocked players and
 * the search for a player open from the title's corners.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { dataBdyList } from '#pool/data/friends/dataBdyList.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { onTap } from '../../css/layers.ts'
import type { TabButton } from '../../css/tabs.ts'
import { TitledTabs } from '../../frames/titledTabs.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { barAction } from '../../frames/uiPadUIPage.ts'
import { uiHotUserList } from './uiHotUserList.ts'
import { uiUserList } from './uiUserList.ts'

/**
 * The order has to match the pages in the constructor; FRIENDS and FANS are indices into both.
 */
const CAPTIONS = ['推荐', '好友', '关注', '粉丝'] as const
const FRIENDS = 1
const FANS = 3

/** The content of the players tab: recommended players, friends, followed players and fans under one title. */
export class PlayerTabs extends TitledTabs {
  constructor(appEnv: AppEnv) {
    super(appEnv)
    const { bdysList, likeList, fansList } = appEnv.data.bdys
    const friends = new uiUserList(appEnv, bdysList)
    const pages = [
      new uiHotUserList(appEnv),
      friends,
      new uiUserList(appEnv, likeList),
      new uiUserList(appEnv, fansList),
    ]
    for (const [i, page] of pages.entries()) this.setTabUI(i, page)
    this.#markNew(FRIENDS, bdysList)
    this.#markNew(FANS, fansList)
    this.setCurTab(0)
    // This also asks for the players that the first page shows.
    friends.appendExtraPlayers()
  }

  protected _createUI() {
    const { cssLib: css } = this.appEnv
    const { txt, uiTopGap } = css
    const corners: ItemDesc[] = [
      barAction(css, 0, { id: 'BtnBlocked', text: txt.已屏蔽, onTap: () => this.openBlock() }),
      { css: css.btnImgUITitle(['FW-134', uiTopGap], 'BtnAdd', 1, 'add'), ...onTap(() => this.openAdd()) },
    ]
    const captions = CAPTIONS.map(caption => txt.uiMainDock[caption])
    return this.newTabs(txt.uiMainDock.玩家, captions, corners)
  }

  #markNew(index: number, list: dataBdyList) {
    // Button ids count from 1, so the fans' index 3 belongs to "btnTab4".
    const button = this.uiBox.requireItem<TabButton>(`btnTab${index + 1}`)
    const show = () => (list.newRedNum > 0 ? button.showMark() : button.hideMark())
    list.addHubView('NewRed', this, show)
    // Shows a count that was there before this view was added; later changes arrive through the
    // view.
    show()
  }
  openAdd() {
    this.appEnv.showUI('ui', 'uiAddBdy', uiPadFrmStack)
  }
  openBlock() {
    this.appEnv.showUI('ui', 'uiBlockList', uiPadFrmStack)
  }
}
