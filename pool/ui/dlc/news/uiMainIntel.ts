/*
 * Builds a slide tab whose rows lead to other screens, and keeps two signs of unread news on them.
 * Notices about notes, comments and likes put a friend's picture on the feed row, while notices
 * from the main data switch a dot on the row of the game's news. Opening the game's news does not
 * touch the dot itself: it sends a notice that comes back through the constructor's subscription
 * and clears it.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { UserBox } from '../../css/boxes.ts'
import { slices } from '../../css/layers.ts'
import { UI } from '../../css/style.ts'
import { SlideTab } from '../../frames/slideTab.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'

const FLAG_SIZE = 64

/** A tab with three ways to news: the friends' notes, players nearby and the game's own page. No dock holds it. */
export class uiMainIntel extends SlideTab {
  readonly objFriendsFeed: Item
  readonly gameNote: Item
  /** The picture of the friend whose news has not been seen yet. */
  flagHud: UserBox | null = null

  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.objFriendsFeed = this.uiBox.requireItem('FriendsFeed')
    this.gameNote = this.uiBox.requireItem('GameNote')
    const { note, main } = appEnv.data
    // Every event here other than 'NewFeed' removes the flag, so a further event added to this
    // view would remove it too.
    note.addHubView('FeedEntry', this, (event, record) => {
      if (event === 'NewFeed') this.addNewFeedFlag(record)
      else this.hideNewFeedFlag()
    })
    // Comments and likes share the one flag with new notes. Other events of this view, such as
    // 'Reload', leave it alone.
    note.addHubView('CmntList', this, (event, record) => {
      if (event !== 'NewComment' && event !== 'NewLaud') return
      this.addNewFeedFlag('userId' in record ? record.userId : '')
    })
    main.addHubView('Login', this, event => {
      if (event === 'NewGameNote' || event === 'ReadGameNote') this.#markGameNote(event === 'NewGameNote')
    })
    // Loading comes after the subscriptions, so that a notice sent during the load finds its
    // handler in place.
    note.load()
  }

  protected _createUI() {
    const css = this.appEnv.cssLib
    const txt = css.txt.uiMainDock
    const row = (id: string, y: number, text: string, icon: string, onTap: () => void): ItemDesc => ({
      css: css.iconRowBtn([0, y], id, text, 1, icon),
      OnClick: msg => msg === 1 && onTap(),
    })
    // The feed row starts undisplayed and shares y 0 with the row for nearby players, which is why
    // the box below is only two rows high. The row must exist all the same, because the
    // constructor looks it up by its id and the flag is attached to it.
    const rows = [
      {
        ...row('FriendsFeed', 0, txt.好友情报, 'ui_icon_fansinfo', () => this.openFeeds()),
        display: 0 as const,
      },
      row('NearPlayer', 0, txt.附近玩家, 'ui_icon_near', () => this.openNearPlayer()),
      row('GameNote', css.rowH, txt.游戏情报, 'ui_icon_gameinfo', () => this.openGameNote()),
    ]
    return this.newSlideBox({
      id: 'CntBox',
      obj: slices(UI, 'page_bg', [32, 32, 32, 32]),
      children: [
        {
          type: 'scrollbox',
          w: 'FW',
          h: 'FH',
          top_space: css.titleH + css.uiTopGap,
          bottom_space: css.adH,
          children: [{ w: 'FW', h: 2 * css.rowH, children: rows }],
        },
        css.boxUITitle([0, 0], 'TitleBox', null, txt.情报),
      ],
    })
  }

  openFeeds() {
    this.appEnv.data.note.openNoteList()
    this.appEnv.showUI('ui', 'uiFeeds', uiPadFrmStack)
  }
  openNearPlayer() {
    this.appEnv.showUI('ui', 'uiNearPlayer', uiPadFrmStack)
  }
  /** Opens the game's own news. Simplified Chinese has no such page, but the news counts as read all the same. */
  openGameNote() {
    const { appEnv, page } = this
    const { main } = appEnv.data
    // The version is stored in the cookie and in `main` before the notice goes out, so a listener
    // that compares the two versions already finds them equal.
    page.setCookie('QEV', 'GameNoteVer', String(main.newGameNotVer), 0)
    main.gameNoteVer = main.newGameNotVer
    main.notifyHubedView('Login', 'ReadGameNote', undefined)
    // The address depends on the language in use. The desktop type is encoded because a character
    // such as "&" in it would otherwise end the parameter.
    const address = {
      TW: `index.htm?app=${encodeURIComponent(appEnv.clientInfo.desktopType)}`,
      EN: 'index_en.htm?app=Bramblet_en',
      CN: '',
    }[appEnv.cssLib.lan]
    if (address) page.tqz.Dialogs.openWebDialog(appEnv.config.network.bulletinBase + address)
  }
  /**
   * `setTextEx` gets the complete content on each call, so the caption is passed again every time
   * and the dot goes away by being left out.
   */
  #markGameNote(isNew: boolean) {
    const text = { t: this.appEnv.cssLib.txt.uiMainDock.游戏情报 }
    const dot = {
      obj: { type: 'image', spl: UI, image: 'ui_unread_mark' },
      ow: 32,
      oh: 32,
      ox: 8,
      av: 1,
    } as const
    this.gameNote.setTextEx(isNew ? [text, dot] : [text])
  }

  addNewFeedFlag(userId: string) {
    const { cssLib: css, data } = this.appEnv
    const pos = ['FW-128', (css.rowH - FLAG_SIZE) / 2]
    // One picture is created and then reused. A second piece of news replaces the user shown, so
    // the flag stands for the latest friend only.
    this.flagHud ??= this.objFriendsFeed.appendNewChild<UserBox>(css.boxUserPic(pos, 'Flag', FLAG_SIZE))
    this.flagHud.setUser(data.users.getUserInfo(userId))
    this.flagHud.showMark()
  }
  hideNewFeedFlag() {
    if (this.flagHud) this.objFriendsFeed.removeChild(this.flagHud)
    // Without this reset the next news would update the removed picture instead of appending a new
    // one.
    this.flagHud = null
  }
}

declare module '#host/types.ts' {
  interface Page {
    uiMainIntel: typeof uiMainIntel
  }
}
export default (page: Page) => {
  page.uiMainIntel = uiMainIntel
}
