/*
 * Shows the menu of offline games: a scrolling list with one row chosen, and a table for that row
 * behind it. Entering restores the remembered row from a cookie, reads the best score and rebuilds
 * the list. Choosing a row ends in showOfflineMenu, which keeps the chosen row, its type and the
 * cookie in step. Buttons inside the rows call back through QuickStarts, and each start writes its
 * log entry before it opens the game or the search. The list is looked up in init, so init has to
 * run before enter.
 */
import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import { UIXS } from '#pool/ui/css/style.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { AGAIN_DELAY, Menu, type MenuVO } from '../menu.ts'
import { boxQuick, type QuickRow, type QuickStarts } from './rows.ts'
import { challenge, type GameType, type Preset, quickAR, type RowType } from './starts.ts'

const LOGO = { w: 406, h: 156 }
/** Top of the list, below the logo. */
const LIST_Y = 163
const SELECT_TICKS = 20
const SCORES = 'ZUVOziv'

/** Practice: games for which no server is needed. */
class muQuick extends Menu implements QuickStarts {
  readonly name = 'muQuick'
  readonly modIdx = 1
  curOfflineType: RowType = '8Ball'
  /**
   * Null before the first enter and while the rows are rebuilt; otherwise the row that belongs to
   * curOfflineType.
   */
  hotBtn: QuickRow | null = null
  /** Best score of the challenge. */
  quickHiScore = 0
  #list!: ScrollBox

  protected layout(): ItemDesc[] {
    const { txtPzgmSpl } = this.cssLib
    return [
      // A dark gradient behind the names; the table shows at the right.
      {
        type: 'icon',
        w: 640,
        h: 'FH',
        ui_event: 0,
        obj: {
          type: 'image',
          spl: UIXS,
          image: 'img_sidemask_l',
          color: [0.03, 0.02, 0.015, 0.86],
        },
      },
      {
        type: 'icon',
        id: 'Logo',
        pos: ['FW/2', LIST_Y / 2],
        ...LOGO,
        anchor_h: 1,
        anchor_v: 1,
        ui_event: 0,
        obj: { type: 'image', spl: txtPzgmSpl, image: 'img_logo' },
      },
      { type: 'scrollbox', id: 'List', pos: [0, LIST_Y], w: 'FW', h: `FH-${LIST_Y}`, clip: 1 },
    ]
  }
  override init() {
    super.init()
    this.#list = this.uiBox.requireItem<ScrollBox>('List')
  }

  override enter(previous: entryModUI | null, vo: MenuVO) {
    const { page } = this
    super.enter(previous, vo)
    page.setCookie('QEVStart', 'CurMode', 'Quick', 0)
    const types = this.#types()
    const stored = page.getCookie('QEV', 'CurOfflineType')
    // The cookie may name a row that is not offered now: a stored 'AR' without AR support falls
    // back to the first type. That one exists, as the list begins with three games.
    this.curOfflineType = types.find(type => type === stored) ?? types[0]!
    // Must come before the rows are added: if 'Quick' is restored, its score line is written from
    // this value at once.
    this.getQuickHiScore()
    this.#addRows(types)
  }
  /** The edition's own game comes first. */
  #types(): RowType[] {
    const { page, cssLib } = this
    const games: RowType[] = page.isSnkMode ? ['Snk', '8Ball', '9Ball'] : ['8Ball', '9Ball', 'Snk']
    return [...games, 'Quick', ...(cssLib.isAR ? (['AR'] as const) : []), 'Demo']
  }
  #addRows(types: readonly RowType[]) {
    const { cssLib: css, page } = this
    const { games } = css.txt
    const titles = { '8Ball': games['8球'], '9Ball': games['9球'], Snk: games.斯诺克, Quick: games.限时赛 }
    const titleOf = { ...titles, AR: games.AR, Demo: games.教程 }
    const icons = { '8Ball': '8ball', '9Ball': '9ball', Snk: 'snk', Quick: 'quick', AR: 'ar', Demo: 'demo' }
    const isDesktop = page.tqz.System.getProperty('DeviceType') === 'PC'
    this.#list.clearItems()
    for (const type of types) {
      const row = { type, icon: `icon_${icons[type]}`, title: titleOf[type] }
      const onTap = (button: QuickRow) => this.showOfflineMenu(button, type)
      this.#list.addItem(boxQuick(css, row, this, { isDesktop, isLast: type === types.at(-1), onTap }))
    }
    // The old row went with clearItems. If it were kept here, showOfflineMenu would try to put
    // back a row that has left the list.
    this.hotBtn = null
    // Rows were added in the order of types, so an index there is also an index in the list.
    const chosen = types.indexOf(this.curOfflineType)
    this.showOfflineMenu(this.#list.itemAt<QuickRow>(chosen)!, this.curOfflineType, 1)
  }

  override leave(next: string | null, fadeDir?: number) {
    this.page.setCookie('QEV', 'CurOfflineType', this.curOfflineType, 0)
    this.appEnv.faceToFace = null
    super.leave(next, fadeDir)
  }
  /** A finished challenge may have raised the best score; a face-to-face match may have ended in "again". */
  _OnFrmUnhide() {
    const { appEnv } = this
    this.getQuickHiScore()
    this.#showHiScore()
    // The delayed call comes after the record is cleared below and makes a fresh one, so one wish
    // leads to one rematch.
    if (appEnv.faceToFace?.userWantAgain) appEnv.form.setTimeout(AGAIN_DELAY, this.showAROnlineSubUI, this)
    appEnv.faceToFace = null
  }

  /** The best score that the server or this device remembers. */
  getQuickHiScore() {
    const { page, appEnv } = this
    const { userId, userInfo } = appEnv.data.main
    const own = userId ? page.getCookie(SCORES, `TopScore${userId}`) : ''
    // The player's own score takes precedence over the one stored for the device, even if it is
    // lower. With no own score, '420' on the device and 300 from the server give 420. Missing or
    // unreadable text parses to NaN and counts as 0.
    const local = Number.parseInt(own || page.getCookie(SCORES, 'TopScore'), 10) || 0
    this.quickHiScore = Math.max(userInfo?.quickHiScore ?? 0, local)
  }
  #showHiScore() {
    this.#list.findItemById('HiScore')?.setText(this.cssLib.txt.最高分(this.quickHiScore))
  }

  /** Chooses a row and shows its table behind the menu; with `entering`, without animation. */
  showOfflineMenu(row: QuickRow, type: RowType, entering?: 1) {
    // A tap on the row that is already chosen must stop here, or the row would be closed and
    // opened again at once.
    if (row === this.hotBtn) return
    const ticks = entering ? 0 : SELECT_TICKS
    this.hotBtn?.choose(false, ticks)
    row.choose(true, ticks)
    this.#list.showItem(this.#list.indexOf(row), entering ?? 0)
    if (type === 'Quick') this.#showHiScore()
    this.hotBtn = row
    this.curOfflineType = type
    this.page.setCookie('QEV', 'CurOfflineType', type, 0)
    // 'Quick', 'AR' and 'Demo' have no table of their own and show the 8-ball one.
    this.appEnv.gameFrame.showGame(type === '9Ball' || type === 'Snk' ? type : '8Ball')
  }

  // ------------------------------------------------------------------------------------------------- starts

  startOfflineGame(type: GameType, { rule, keep8Ball }: Preset) {
    const { appEnv } = this
    appEnv.createUserFBLogVO(`MenuStartCustom_${type}_${rule.codeName}`)
    // PRESETS is shared by all kinds of games. The copy lets the game change fields of its rule
    // without altering the preset for the next start.
    appEnv.openGame(`${type}_Offline`, { rule: { ...rule }, keep8Ball })
  }
  #logMenu(act: string, event: LogKey) {
    this.appEnv.userActLogs.logFirstAct('Menu', act)
    this.appEnv.createUserFBLogVO(event)
  }
  startChallenge() {
    this.#logMenu('OfflineQuick', 'MenuStartQuick')
    this.appEnv.openGame('Vov_Offline', challenge(this.cssLib.txt))
  }
  startAR() {
    this.#logMenu('OfflineQuickAR', 'MenuStartARQuick')
    this.appEnv.openGame('8Ball_AR', quickAR())
  }
  startLesson(kind: 'first' | 'further' | 'AR') {
    const { appEnv, cssLib } = this
    if (kind === 'AR') {
      this.#logMenu('OfflineQuick', 'MenuStartARDemo')
      appEnv.createUserFBLogVO('StartARDemo')
      appEnv.openGame('Pool_Demo_AR', { rule: { aimAid: 2, ai: 2, dizzy: 0.03 } }, 'uiDemoUIClass')
      return
    }
    appEnv.createUserFBLogVO('StartDemo')
    appEnv.openGame('Pool_Demo', kind === 'further' ? { demo: 1 } : {}, 'uiDemoUIClass')
    appEnv.dlgWait.setInfo(cssLib.txt.进入指导)
  }
  /** A face-to-face match: two players at one table in AR, each with his own device. */
  showAROnlineSubUI() {
    const { appEnv, ixoEntry, cssLib } = this
    const { error } = cssLib.txt
    // Without a login the method stops before it makes a face-to-face record, so coming back to
    // this menu starts no rematch.
    if (!appEnv.data.main.loginOK) {
      appEnv.tell(error.提示, error.先登录)
      return
    }
    appEnv.createUserFBLogVO('MenuStartOnline')
    appEnv.faceToFace = { userWantAgain: 0 }
    const roomInfo = { name: 'Pool-8Ball-1', chip: 100 }
    ixoEntry.showSubUI('suGameScanXS', { game: '8Ball', AR: 1, roomInfo })
  }
}

export default (entry: uiPoolStart) => {
  entry.addPanel(new muQuick(entry))
}
