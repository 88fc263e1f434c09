/*
 * Shows four cards in a scroll box: one starts an offline practice game, the others open the room
 * of a contest period. `layout` makes the empty box and `init` fills it, which has to happen
 * before any state is written, because `#setCard` finds the cards by id. `loadInfo` puts up a
 * loading text, then asks for the contests or waits for the login. The reply, a failure or the end
 * of the wait then replaces that text.
 */
import type { ItemDesc, Key, ScrollBox } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { ContestOutcome } from '#pool/data/lobby/requests.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { textLine } from '#pool/ui/lists/rowParts.ts'
import { practiceBest, practiceRule } from '../../game/contest/start.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { Menu, type MenuVO } from '../menu.ts'
import type { Period } from './standing.ts'

/**
 * Each value is also the id of its card and the start of a reply field: 'day' names the card 'day'
 * and the field `dayDPA`.
 */
const PERIODS: readonly Period[] = ['day', 'week', 'month']
const PRACTICE_TABLES = 10
const CARD = { w: 636, h: 198 }
const TITLE_H = 120
/** Colours of a card's state line, lit and unlit. */
const LIGHT = [1, 0.92, 0.7, 1]
const DIM = [0.8, 0.8, 0.8, 1]
/** The longest wait for the login, ms. */
const LOGIN_WAIT = 10_000

/** The prize contests: practice, and the contests of the day, the week and the month. */
class muPrix extends Menu {
  readonly name = 'muPrix'
  readonly modIdx = 3
  #loginTimer: Handle = 0

  protected layout(): ItemDesc[] {
    const { cssLib: css } = this.appEnv
    const title = css.txt.uiMu.大奖赛标题
    return [
      {
        type: 'icon',
        pos: [0, 10],
        w: 'FW-200',
        h: 100,
        obj: { type: '3x3', spl: UIXS, image: 'img_groupbar', size3x3: [32, 0, 32, 100] },
        children: [css.txtSHuge([32, 50], 'TxtTitle', title, 'FW-120', 0, WHITE, 1, 0, 1)],
      },
      {
        type: 'scrollbox',
        id: 'HudRooms',
        pos: [0, TITLE_H],
        w: 'FW',
        h: `FH-${TITLE_H}`,
        clip: 1,
      },
    ]
  }
  override init() {
    super.init()
    const { txt, scrW } = this.cssLib
    const cards = [
      boxGPGame('practice', 1, txt.DPA离线, () => this.startOffline()),
      boxGPGame('day', 2, txt.DPA每日, () => this.openRoom('day')),
      boxGPGame('week', 3, txt.DPA每周, () => this.openRoom('week')),
      boxGPGame('month', 4, txt.DPA每月, () => this.openRoom('month')),
    ]
    // On a wide page the cards are staggered towards the right.
    const room = scrW - CARD.w - 40
    // With `scrW` 1000, `room` is 324 and the step 108, so the centres are 338, 446, 554 and 662.
    // The first card then starts 20 from the left edge and the last ends at 980, 20 from the
    // right. Up to a width of 720 all are centred.
    const x = (i: number) => (scrW > 720 ? 20 + CARD.w / 2 + i * Math.floor(room / 3) : scrW / 2)
    this.uiBox.requireItem<ScrollBox>('HudRooms').addItems(
      cards.map((card, i) => ({
        w: 'FW',
        h: CARD.h + 12,
        children: [{ ...card, pos: [x(i), CARD.h / 2 + 12] }],
      })),
    )
    // The login may finish after `enter` has begun to wait. Passing true sends the request without
    // a look at `loginOK`, and `loadInfo` also stops the running wait.
    this.appEnv.data.main.addHubView('Login', this, event => {
      if (event === 'LoginDone') this.loadInfo(true)
    })
  }

  override enter(previous: entryModUI | null, vo: MenuVO) {
    super.enter(previous, vo)
    this.appEnv.gameFrame.showGame('None')
    this.loadInfo()
  }
  /** A game has closed, and may have changed what the cards say. */
  _OnFrmUnhide() {
    // This does not go through `loadInfo`, so the period cards keep their present text and stay as
    // they are until the new reply comes, instead of going back to the loading text.
    this.loadOfflineScore()
    if (this.appEnv.data.main.loginOK) this.#askContests()
  }

  /** With `canOpen`, the rooms can be entered before the server has replied. */
  loadInfo(canOpen = false) {
    const { form, data } = this.appEnv
    this.loadOfflineScore()
    // Without `canOpen` the three cards are disabled here; a later `#setCard` call from the reply
    // or from `#showNoServer` enables them again.
    for (const period of PERIODS) this.#setCard(period, this.cssLib.txt.正在加载, false, canOpen)
    // A wait left from an earlier call would otherwise run out later and write an error over newer
    // states.
    form.clearTimeout(this.#loginTimer)
    if (data.main.loginOK || canOpen) this.#askContests()
    else this.#loginTimer = form.setTimeout(LOGIN_WAIT, this.#showNoServer, this)
  }
  loadOfflineScore() {
    // The practice card needs no server: its best score is read locally, and it is lit once that
    // score is above 0.
    const best = practiceBest(this.page)
    this.#setCard('practice', this.cssLib.txt.本机最高分(best), best > 0)
  }
  #askContests() {
    this.appEnv.data.ixos.Pool.NT_LoginDPA(this.OnDPALogin, this)
  }
  /**
   * The pattern skips the first argument and takes only the reply.
   */
  OnDPALogin(...[, reply]: ContestOutcome<'LoginDPA'>) {
    const { 已参与, 未参与 } = this.cssLib.txt
    if (reply.code !== 0) {
      this.#showNoServer()
      return
    }
    // A period missing from the reply keeps its card as it is. A score of 0 counts as not having
    // taken part, so the card is unlit but can still be opened.
    for (const period of PERIODS) {
      const best = reply[`${period}DPA`]
      if (best) this.#setCard(period, best.score ? 已参与 : 未参与, !!best.score)
    }
  }
  /** The rooms can be entered without a server: they ask it again, and say what is wrong. */
  #showNoServer() {
    const { 网络错误, 先登录 } = this.appEnv.cssLib.txt.error
    // The same failure reads differently: a player who is logged in sees a network error, anyone
    // else is told to log in first.
    const why = this.appEnv.data.main.isLogin() ? 网络错误 : 先登录
    for (const period of PERIODS) this.#setCard(period, why, false)
  }
  /**
   * `canOpen` defaults to true, so only `loadInfo` can disable a card, and the practice card is
   * enabled on each update.
   */
  #setCard(id: Period | 'practice', state: string, isLit: boolean, canOpen = true) {
    const card = this.uiBox.requireItem<Key>(id)
    card.setEnable(canOpen)
    card.requireItem('TxtInfo').setText(state)
    card.requireItem('TxtInfo').setColor(isLit ? LIGHT : DIM)
  }

  startOffline() {
    this.appEnv.openGame('Dpa_Offline', { rule: practiceRule(this.page, PRACTICE_TABLES) })
  }
  openRoom(game: Period) {
    const { appEnv, ixoEntry } = this
    // The login is checked on the tap, because the cards are also enabled when no login has taken
    // place.
    if (appEnv.data.main.isLogin()) ixoEntry.showSubUI('suDpaRoom', { game })
    else appEnv.inform(appEnv.cssLib.txt.error.先登录)
  }
}

/** A card of the list; `look` numbers its picture and its icon. */
function boxGPGame(id: string, look: number, name: string, tap: () => void): ItemDesc {
  // The text ids are the same in all four cards, so `#setCard` looks them up inside one card and
  // not in the whole box. The state line shows dashes until its first update.
  const line = (id: string, y: number, w: number, text: string, size: number) =>
    textLine(id, [-74, y], w, text, { size, font: ROUND_FONT, color: WHITE, shrink: true })
  return {
    type: 'key',
    id,
    ...CARD,
    ...MID,
    down_scale: 0.95,
    audio_up: 'audio/button2.wav',
    ...onTap(tap),
    children: [
      {
        type: 'icon',
        ...CARD,
        ...MID,
        obj: { type: 'image', tex_url: `images/stages/img_gpgame${look}.png` },
      },
      {
        type: 'icon',
        pos: [256, 42],
        w: 80,
        h: 80,
        ...MID,
        obj: { type: 'image', spl: UIXS, image: `icn_gpgame${look}` },
      },
      line('TxtName', -34, 366, name, 44),
      line('TxtInfo', 36, 270, '- - - -', 30),
    ],
  }
}

export default (entry: uiPoolStart) => {
  entry.addPanel(new muPrix(entry))
}
