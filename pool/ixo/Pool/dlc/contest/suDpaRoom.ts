/*
 * Runs the screen of one contest, from loading its data to opening a game or a replay. `enter`
 * sets the period and calls `loadInfo`, whose reply goes through `OnGameInfo` and `#take` to
 * `#showContest`; the lists of the previous contest come by `LoadLastGame` and go straight to
 * `#showList`. `gameInfo` keeps the last good reply, so the room can redraw itself without asking
 * again, and `showGlobal` and `showLastRank` decide which list is drawn. A single timer brings
 * later refreshes, and `gameStarted` locks the room while a game opens.
 */
import type { Item, Key, ScrollBox } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { ContestOutcome } from '#pool/data/lobby/requests.ts'
import { IXOUI, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { contests } from '#protocol/lobby.ts'
import type { Reply } from '#protocol/message.ts'
import type { ContestStart } from '../../game/contest/start.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { RankList } from './rankList.ts'
import { emblem, iconRun, PERIODS, playPlate, roomLayout } from './roomLayout.ts'
import { endsSoon, type Period, refusalText, standingText, timeText } from './standing.ts'

type GameInfo = Reply<typeof contests.GetDPAGame>
type Lists = Reply<typeof contests.GetLastDPAGame>

/** The server's refusal when no contest came before this one. */
const NO_LAST_CONTEST = -3
const SLIDE_TICKS = 20
/** Time until the room asks again for a contest that it could not get, ms. */
const ASK_AGAIN = 5000
const GREY = [0.5, 0.5, 0.5, 1]
const CLOCK = iconRun(UIXS, 'icon_clock', 32)

/** One contest: time left, the player's standing and tries, and the top lists. It starts games and replays. */
class suDpaRoom implements entryModUI<{ game: Period }> {
  readonly name = 'suDpaRoom'
  readonly appEnv
  readonly txt
  uiBox!: Item
  period: Period = 'day'
  /** The list shows the whole world, not only the player's region. */
  showGlobal = false
  showLastRank = false
  /**
   * The rules button reads this at the moment of the tap. It holds a loading text until the
   * contest has come.
   */
  contestRulesInfo = ''
  /**
   * Null from `enter` until the first good reply. It is kept while the last contest is on show,
   * for the way back and for a failed request.
   */
  gameInfo: GameInfo | null = null
  /** A game or a replay is on its way: further taps do nothing until the room loads again. */
  gameStarted = false
  #list!: RankList
  #refreshTimer: Handle = 0

  constructor(readonly ixoEntry: uiPoolStart) {
    this.appEnv = ixoEntry.appEnv
    this.txt = ixoEntry.cssLib.txt
  }

  get #lobby() {
    return this.appEnv.data.ixos.Pool
  }
  #item<T extends Item = Item>(id: string) {
    return this.uiBox.requireItem<T>(id)
  }

  init() {
    const { appEnv, ixoEntry } = this
    const { cssLib: css } = ixoEntry
    // The box starts hidden; `loadInfo` fades it in.
    this.uiBox = ixoEntry.gameUIBox.appendNewChild({
      id: this.name,
      w: css.scrW,
      h: css.scrH,
      display: 0,
      anis: [{ type: 'std', play_mode: 1, fade_pos: [800, 0], fade_alpha: 1 }],
      children: roomLayout(css, {
        play: () => this.startGame(),
        rules: () => appEnv.tell(this.txt.DPA比赛规则, this.contestRulesInfo),
        switchList: () => this.#switch('showGlobal'),
        switchPeriod: () => this.#switch('showLastRank'),
        close: () => ixoEntry.closeSubUI(),
      }),
    })
    this.#list = new RankList(appEnv, css, this.#item<ScrollBox>('BoxRank'), id => this.showRankGame(id))
    this.#item('TxtBtnContest').setTextEx([
      iconRun(UIXS, 'icon_message', 32),
      { t: ` ${this.txt.DPA比赛规则}  `, av: 1 },
      iconRun(UIXS, 'img_dpa_arrow', 18, 26),
    ])
  }
  enter(_previous: entryModUI | null, { game }: { game: Period }) {
    const { number, title, color } = PERIODS[game]
    this.period = game
    // Without this, a failed request would bring back the contest of the period shown before.
    this.gameInfo = null
    this.showGlobal = false
    // The room is one object for all periods, so the old emblem and plate must go first. The new
    // plate has to be in place before `loadInfo`, which greys it through `#enablePlay`.
    for (const [id, look] of [
      ['HudToken', emblem],
      ['HudPlate', playPlate],
    ] as const) {
      this.#item(id).clearChildren()
      this.#item(id).appendNewChild(look(number))
    }
    this.#item('TxtTitle').setText(this.txt[title])
    this.#item('TxtTitle').setColor(color)
    this.uiBox.setUIEvent(1)
    this.loadInfo()
  }
  /**
   * The timer stops here, and the box takes no more taps while it slides out; `enter` turns them
   * on again.
   */
  leave() {
    this.appEnv.form.clearTimeout(this.#refreshTimer)
    this.uiBox.setUIEvent(0)
    this.uiBox.fadeOut(SLIDE_TICKS)
  }

  // ---------------------------------------------------------------------------------------------------- lists

  /** Called when the room opens, and when a game or a replay has closed. */
  loadInfo() {
    const { txt } = this
    this.uiBox.fadeIn(SLIDE_TICKS)
    this.gameStarted = this.showLastRank = false
    this.contestRulesInfo = txt.DPA信息Load
    this.#item('TxtRank').setText(txt.DPA排名Load)
    this.#item('TxtTicket').setText(txt.DPA挑战Load)
    this.#showTime(txt.DPA时间Load)
    this.#showLoading()
    // `#showLoading` has hidden the close button and put up the busy sign, so the callback must
    // undo both, whatever the reply.
    this.#lobby.NT_GetDPAGame(null, this.period, this.OnGameInfo, this)
  }
  LoadLastGame() {
    this.#showLoading()
    this.#lobby.NT_GetLastDPAGame(this.period, this.OnLastGameInfo, this)
  }
  /**
   * The flag is flipped first and `showLastRank` then decides for both switches. The lists of the
   * last contest are not kept, so a change of region while they are on show asks for them again;
   * the running contest is redrawn from `gameInfo`.
   */
  #switch(what: 'showGlobal' | 'showLastRank') {
    this[what] = !this[what]
    if (this.showLastRank) this.LoadLastGame()
    else if (this.gameInfo) this.#showContest(this.gameInfo)
  }

  /**
   * Answers the request that the player sees. The failure message belongs here and not in `#take`,
   * because the silent refresh shares `#take` and has no busy sign to end.
   */
  OnGameInfo(...[, reply]: ContestOutcome<'GetDPAGame'>) {
    this.appEnv.endBusy()
    if (reply.code !== 0) this.#showFailure()
    this.#take(reply)
  }
  #take(reply: ContestOutcome<'GetDPAGame'>[1]) {
    if (reply.code !== 0) this.#refreshIn(ASK_AGAIN)
    else {
      // A refresh also ends the view of the last contest, as the list now drawn is that of the
      // running one.
      this.showLastRank = false
      this.#showContest(reply)
      if (!reply.gameEnd) this.#refreshIn(reply.timeLeft)
    }
  }
  /** Asks for the running contest again, without a word and only while nothing covers the room. */
  #refreshIn(ms: number) {
    const { appEnv, ixoEntry } = this
    const refresh = () => {
      // A reply that arrives after `leave` can still set a new timer. This check ends the chain
      // once another panel is current.
      if (ixoEntry.curSubUI !== this) return
      if (appEnv.curPmt || appEnv.getTopAppUI() !== appEnv.mainUIDock) this.#refreshIn(ASK_AGAIN)
      else this.#lobby.NT_GetDPAGame(null, this.period, (...[, reply]) => this.#take(reply), this)
    }
    // Clearing first keeps one timer at most, however many replies come in.
    appEnv.form.clearTimeout(this.#refreshTimer)
    this.#refreshTimer = appEnv.form.setTimeout(ms, refresh, this)
  }
  OnLastGameInfo(...[, reply]: ContestOutcome<'GetLastDPAGame'>) {
    this.appEnv.endBusy()
    // Play stays disabled here, since `#showLoading` turned it off and `#showList` leaves it
    // alone. It comes back with `#showContest`.
    if (reply.code === 0) this.#showList(reply)
    else if (reply.code === NO_LAST_CONTEST) this.#showList({ loc: '', rank: [] })
    else this.#showFailure()
  }

  /**
   * With the close button and both switches hidden, the player cannot leave by them or send a
   * second request meanwhile. `#showList` shows all three again, `#showFailure` at least the close
   * button.
   */
  #showLoading() {
    this.#list.clear()
    this.#enablePlay(false)
    for (const id of ['BtnClose', 'BtnSwitchRank1', 'BtnSwitchRank2']) this.#item(id).setDisplay(0)
    this.appEnv.busy(this.txt.正在加载)
  }
  #showFailure() {
    const { appEnv } = this
    const { 网络错误, 检查网络 } = appEnv.cssLib.txt.error
    appEnv.tell(网络错误, 检查网络)
    // Reset before the redraw, so that the list has no header of a last contest and the switch
    // gets the right text. Without a `gameInfo` there is nothing to draw, and closing is what
    // remains.
    this.showLastRank = false
    if (this.gameInfo) this.#showContest(this.gameInfo)
    this.#item('BtnClose').setDisplay(1)
  }
  #showContest(contest: GameInfo) {
    const { appEnv, txt } = this
    const { info, play, freePlay, ticket, gameEnd, timeLeft, playerNum } = contest
    const own = { userId: appEnv.data.main.userId, score: play.score ?? 0 }
    // With 3 free games and 1 played, the line reads 2/3. Once none is left, it shows the price in
    // gems instead.
    const free = freePlay - (play.num ?? 0)
    const tickets = this.#item('TxtTicket')
    this.gameInfo = contest
    // An empty text counts as missing too, so the order is the player's language, English, then
    // nothing.
    this.contestRulesInfo = info[appEnv.clientInfo.language] || info.EN || ''
    // The place is looked up in the list on show, so it changes with the region switch.
    this.#item('TxtRank').setText(standingText(txt, own, this.#chosen(contest), playerNum))
    if (free > 0) tickets.setText(`${txt.DPAGame.今日挑战}${free}/${freePlay}`)
    else
      tickets.setTextEx([
        { t: `${txt.DPAGame.花钻挑战}${ticket} `, av: 1 },
        iconRun(IXOUI, 'icon_64_gem', 40),
      ])
    this.#showTime(gameEnd ? txt.DPAGame.已结束 : timeText(txt, timeLeft))
    this.#enablePlay(!!gameEnd || !endsSoon(timeLeft))
    this.#showList(contest)
  }
  /**
   * A reply without a list for its own `loc` gives an empty one.
   */
  #chosen(lists: Lists) {
    return this.showGlobal ? lists.rank : (lists[`rank_${lists.loc}`] ?? [])
  }
  #showList(lists: Lists) {
    const { txt, showGlobal, showLastRank } = this
    this.#list.show(this.#chosen(lists), showLastRank)
    // Each switch names the list that a tap leads to, not the one on show.
    this.#item('TxtBtnSwitchRank1').setText(showGlobal ? txt.查看本地排名 : txt.查全球地排名)
    this.#item('TxtBtnSwitchRank2').setText(showLastRank ? txt.DPAGame.返回本期 : txt.DPAGame.上一期)
    for (const id of ['BtnClose', 'BtnSwitchRank1', 'BtnSwitchRank2']) this.#item(id).setDisplay(1)
  }
  #showTime(text: string) {
    this.#item('TxtTime').setTextEx([CLOCK, { t: ` ${text}`, av: 1 }])
  }
  #enablePlay(on: boolean) {
    const button = this.#item<Key>('BtnPlay')
    button.setEnable(on)
    // The plate is a child that `enter` puts in, so the holder may be empty, hence the `?.` below.
    for (const part of [this.#item('HudPlate').firstChild, this.#item('HudRim'), this.#item('TxtPlay')])
      part?.setColor(on ? WHITE : GREY)
  }

  // ---------------------------------------------------------------------------------------------------- games

  /** A guest is asked to register first, and may play all the same. */
  startGame() {
    const { appEnv } = this
    const { error, tips, 确定: btn1, 暂不: btn2 } = appEnv.cssLib.txt
    // Choice 1 opens the login menu; any other choice goes on as a guest.
    const func = (choice: number) => {
      if (choice === 1) appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
      else this.#askStart()
    }
    if (this.gameStarted) return
    if (!appEnv.data.main.isGuest) this.#askStart()
    else
      appEnv.showPmt(appEnv.dlgAsk, {
        title: error.提示,
        info: tips.是否注册,
        btn1,
        btn2,
        func,
        funcObj: this,
      })
  }
  #askStart() {
    // Checked again because a guest's answer comes later than the tap, and the room may have
    // changed by then.
    if (!this.gameInfo || this.gameStarted) return
    this.gameStarted = true
    this.appEnv.busy(this.appEnv.cssLib.txt.tips.正在进入游戏)
    this.#lobby.NT_StartDPAGame(this.gameInfo.gameTag, this.OnStartGame, this)
  }
  OnStartGame(...[outcome, reply]: ContestOutcome<'StartDPAGame'>) {
    const { appEnv, txt } = this
    if (reply.code === 0) {
      this.#open({ gameId: reply.gameId })
      return
    }
    // Code -8 reads index 7, the text for too few gems. A code outside the table gives the text
    // for an unknown reason, and after a network error the advice to check the network replaces
    // either.
    const why = refusalText(txt, reply.code, appEnv.data.main.userId ?? '')
    this.gameStarted = false
    appEnv.endBusy()
    appEnv.tell(txt.无法进入游戏, outcome === 'NTError' ? appEnv.cssLib.txt.error.检查网络 : why)
  }
  /**
   * A replay needs no leave from the server: the game id of the row is enough to open it.
   */
  showRankGame(gameId: string) {
    if (!this.gameStarted) this.#open({ gameId, isVCR: 1 })
  }
  #open(start: ContestStart) {
    // Set before `openGame`, so that the callback has the last word whenever it runs.
    this.gameStarted = true
    this.appEnv.openGame('Dpa_Online', { ...start, round: 0, roomUI: this }, 'uiGameUIClass', () => {
      this.gameStarted = false
    })
  }
}

declare module '../../ui/entry/uiPoolStart.ts' {
  interface Panels {
    suDpaRoom: { game: Period }
  }
}
export default (entry: uiPoolStart) => {
  entry.addPanel(new suDpaRoom(entry))
}
