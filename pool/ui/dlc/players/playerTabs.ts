import type { ItemDesc } from '#host/hud/types.ts'
import type { dataBdyList } from '#pool/data/friends/dataBdyList.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { TabBar, TabButton } from '../../css/tabs.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { barAction, VEIL } from '../../frames/uiPadUIPage.ts'
import { uiPadUITabGrp } from '../../frames/uiPadUITabGrp.ts'
import { onTap } from '../me/groups.ts'
import { uiHotUserList } from './uiHotUserList.ts'
import { uiUserList } from './uiUserList.ts'

const CAPTIONS = ['推荐', '好友', '关注', '粉丝'] as const
const FRIENDS = 1
const FANS = 3
/** Between the strip of tabs and each side of the page. */
const MARGIN = 15

/** The content of the players tab: recommended players, friends, followed players and fans under one title. */
export class PlayerTabs extends uiPadUITabGrp {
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

  get #tabW() {
    return (this.appEnv.cssLib.scrW - 2 * MARGIN) / CAPTIONS.length
  }
  protected _createUI() {
    const { cssLib: css } = this.appEnv
    const { txt, titleH, tabH, uiTopGap } = css
    const tabs = CAPTIONS.map((caption, i) =>
      css.btnUITab(
        [MARGIN + this.#tabW * (i + 0.5), 'FH/2'],
        `btnTab${i + 1}`,
        this.#tabW,
        i,
        txt.uiMainDock[caption],
      ),
    )
    const corners: ItemDesc[] = [
      barAction(css, 0, { id: 'BtnBlocked', text: txt.已屏蔽, onTap: () => this.openBlock() }),
      { css: css.btnImgUITitle(['FW-134', uiTopGap], 'BtnAdd', 1, 'add'), ...onTap(() => this.openAdd()) },
    ]
    return this.newBox({
      children: [
        VEIL,
        { id: 'TabUIBox' },
        {
          css: css.boxUITab([0, 0], 'TitleBox', txt.uiMainDock.玩家, tabs.length),
          ui_event: 1,
          OnClick() {},
        },
        // The title of a tab bar stands 20 higher than a plain one.
        { pos: [0, -20], w: 'FW', h: titleH + uiTopGap, children: corners },
        { pos: [0, titleH + uiTopGap + 8], w: 'FW', h: tabH, children: tabs },
      ],
    })
  }

  #markNew(index: number, list: dataBdyList) {
    const button = this.uiBox.requireItem<TabButton>(`btnTab${index + 1}`)
    const show = () => (list.newRedNum > 0 ? button.showMark() : button.hideMark())
    list.addHubView('NewRed', this, show)
    show()
  }
  override setCurTab(index: number) {
    super.setCurTab(index)
    const { boxHot } = this.uiBox.requireItem<TabBar>('TitleBox')
    boxHot.adMove.startAniEx([this.#tabW * index, 0], 1, 1, 10, 1)
  }
  openAdd() {
    this.appEnv.showUI('ui', 'uiAddBdy', uiPadFrmStack)
  }
  openBlock() {
    this.appEnv.showUI('ui', 'uiBlockList', uiPadFrmStack)
  }
}
