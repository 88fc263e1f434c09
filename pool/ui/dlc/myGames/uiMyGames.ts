/*
 * Shows the player's game lists as tabs and keeps their captions and marks in step with the lobby
 * data. The constructor fills the tabs, takes the marks from the lobby's counters and then listens
 * for the lobby's notices. One index ties a tab to its list, caption, mark and seen-method. A tap
 * on a tab travels through `OnTabCheck` back to the lobby.
 */
import type { dataIXOGameSys } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { type Screens, screen } from '../../app/screens.ts'
import { onTap } from '../../css/layers.ts'
import { TitledTabs } from '../../frames/titledTabs.ts'
import type { GroupButton } from '../../frames/uiPadUITabGrp.ts'
import { uiGameList } from './uiGameList.ts'

/**
 * The position in this list is the tab index, so `MARK_AS_SEEN`, the captions and the counters in
 * the constructor must keep the same order.
 */
const LISTS = ['liveGames', 'overGames', 'allInvites'] as const
const MARK_AS_SEEN = ['doLiveGamesData', 'doOverGamesData', 'doInviteGamesData'] as const

/** The player's running games, finished games and invitations, a tab for each. */
class uiMyGames extends TitledTabs<Screens['uiMyGames']> {
  readonly dataGames: dataIXOGameSys

  constructor(appEnv: AppEnv) {
    super(appEnv)
    const lobby = appEnv.data.ixos.Pool
    this.dataGames = lobby
    for (const [i, list] of LISTS.entries()) this.setTabUI(i, new uiGameList(appEnv, list))
    this.setCurTab(0)
    for (const [i, count] of [lobby.newGameNum, lobby.newOverNum, lobby.newInviteNum].entries())
      this.setTabMark(i, count)
    // The lobby announces each reload of the lists with the new counts.
    lobby.addHubView('GamesEntry', this, this.OnNewItemNum)
  }

  protected _createUI() {
    const { cssLib: css } = this.appEnv
    const back = {
      css: css.btnImgUITitle([8, css.uiTopGap], 'BtnBack', 0, 'back'),
      ...onTap(() => this.goBack()),
    }
    return this.newTabs(css.txt.chat.玩家互动, this.#captions(), [back])
  }
  /**
   * A list with entries gets its length in the caption, an empty one the plain text. The finished
   * games carry no number in either case.
   */
  #captions() {
    const { chat } = this.appEnv.cssLib.txt
    const { liveGames, allInvites } = this.dataGames
    return [
      liveGames.length ? chat.当前游戏x(liveGames.length) : chat.当前游戏,
      chat.已结束游戏,
      allInvites.length ? chat.游戏邀请x(allInvites.length) : chat.游戏邀请,
    ]
  }
  resetTabNum() {
    for (const [i, caption] of this.#captions().entries()) this.tabBtns[i]?.setText(caption)
  }
  OnNewItemNum() {
    for (const i of LISTS.keys()) this.setTabMark(i, 0)
    this.resetTabNum()
  }
  /** Marks a list as seen when its tab is tapped. Opening the screen does not. */
  override OnTabCheck(button: GroupButton) {
    super.OnTabCheck(button)
    this.dataGames[MARK_AS_SEEN[button.tabIdx]]()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiMyGames: { ixo: string }
  }
}
export default screen('uiMyGames', uiMyGames)
