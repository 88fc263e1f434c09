/*
 * Keeps one lobby tab in step with the game data, for whichever list its name selects. The tab
 * registers as a view of the `SsnList` hub; notices from there rebuild the list, redraw one row or
 * finish a pending deletion. Taps on rows come back to the methods here, which open games or send
 * requests. Answers to invitations return through callbacks, whereas a deletion is settled by a
 * later hub notice, so `#isDeleting` has to bridge the gap.
 */
import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { dataIXOGameSys, EndedGame, GameInvite, LiveGame } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { openOnlineGame } from '../../app/onlineGames.ts'
import { uiPadUITab } from '../../frames/uiPadUITab.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { boxGameLine, boxInviteIn, boxInviteOut, boxOverGame, ROW_H } from './rows.ts'

/**
 * The records carry no kind field; `#row` tells them apart by the presence of `curUser` or
 * `winner`.
 */
type Entry = LiveGame | EndedGame | GameInvite
/**
 * The keys double as property names of `dataGames` and the values as keys into `txt.tips`, so a
 * new list needs a match in both.
 */
const EMPTY_TEXTS = { liveGames: '没有游戏', overGames: '没有结束游戏', allInvites: '没有邀请' } as const
/** Number of items in the scroll box before the suggested players: the list's state and its rows. */
const OWN_SLOTS = 2
/** A player with this many running games gets no suggestions. */
const ENOUGH_GAMES = 3
/** The reply's code when the invitation has been answered or withdrawn meanwhile. */
const CLOSED = -3
const SLIDE = 50
/**
 * Serves as the length of a fade and as the pause before the new tab comes in, so the old one has
 * time to leave first.
 */
const SWITCH_TICKS = 5

/** One of the lobby's lists: running games, finished games or invitations. */
export class uiGameList extends uiPadUITab {
  readonly dataGames: dataIXOGameSys
  readonly rows: LazyList<Entry>
  #isDeleting = false
  readonly #state: ListState
  /**
   * Holds the record objects themselves, not player ids, so a new record from the same player
   * starts with working buttons. Being weak, the set doesn't keep dropped invitations alive.
   */
  readonly #answered = new WeakSet<GameInvite>()

  constructor(
    appEnv: AppEnv,
    readonly listName: keyof typeof EMPTY_TEXTS,
  ) {
    super(appEnv)
    this.dataGames = appEnv.data.ixos.Pool
    this.#state = new ListState(appEnv.cssLib, this.listBox)
    this.rows = new LazyList(this.listBox, { height: ROW_H, row: entry => this.#row(entry) })
    // Registered after the state and the rows exist, because a notice may call `updateList`, which
    // uses both.
    this.dataGames.addHubView('SsnList', this)
    this.updateList()
  }
  get listBox() {
    return this.uiBox.requireItem<ScrollBox>('GameList')
  }
  protected _createUI() {
    const { titleH, tabH, uiTopGap, uiBottomGap } = this.appEnv.cssLib
    const space = { top_space: titleH + tabH + uiTopGap + 34, bottom_space: uiBottomGap + 40 }
    return this.newBox({
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1 }],
      children: [{ type: 'scrollbox', id: 'GameList', w: 'FW', h: 'FH', ...space }],
    })
  }
  override _onTabSwitchIn(_before: uiPadUITab | null, from: number, to: number) {
    // Going from tab 0 to tab 2, the new list enters from 50 on the right while the old one leaves
    // to 50 on the left. Going back mirrors this.
    const fade = this.#fade(to > from ? SLIDE : -SLIDE)
    fade.OnFadeDone = shown => this.uiBox.setUIEvent(shown)
    fade.fadeIn(SWITCH_TICKS)
    fade.setPause(SWITCH_TICKS)
  }
  override _onTabSwitchOut(_next: uiPadUITab | null, from: number, to: number) {
    this.#fade(to > from ? -SLIDE : SLIDE).fadeOut(SWITCH_TICKS)
  }
  /**
   * Input is switched off for the whole fade; only the incoming tab sets it again, when its fade
   * is done.
   */
  #fade(x: number) {
    const fade = this.uiBox.requireAni(0)
    this.uiBox.setUIEvent(0)
    fade.setFadePos([x, 0, 0])
    return fade
  }

  OnDataHubNotify(...[event, record]: HubNotice<dataIXOGameSys, 'SsnList'>) {
    const { appEnv } = this
    if (event === 'Reload') this.updateList()
    else if (event === 'SsnUpdate') this.rows.redraw(record)
    else if (this.#isDeleting) {
      // Cleared first, so a further notice of this sort doesn't end the busy state a second time.
      this.#isDeleting = false
      appEnv.endBusy()
      if (event === 'NTError') appEnv.inform(appEnv.cssLib.txt.error.检查网络)
      else this.updateList()
    }
  }
  updateList() {
    const { listBox, listName } = this
    const entries = this.dataGames[listName]
    this.#show(entries)
    // Removes the earlier suggestions before new ones are added, or they would pile up with each
    // update. The index stays at 2 because later items move up: with 5 items, it is removed three
    // times.
    while (listBox.getItemNum() > OWN_SLOTS) listBox.removeItem(OWN_SLOTS)
    if (listName === 'liveGames' && entries.length < ENOUGH_GAMES) this.appEnv.genShowUsersBox(listBox)
  }
  #show(entries: readonly Entry[]) {
    if (entries.length) this.#state.hide()
    else this.#state.empty(this.appEnv.cssLib.txt.tips[EMPTY_TEXTS[this.listName]])
    // Also set when empty, so that rows of an earlier state disappear.
    this.rows.setEntries(entries)
  }
  #row(entry: Entry): ItemDesc {
    const { appEnv } = this
    if ('curUser' in entry) return boxGameLine(appEnv, entry, () => this.enterGame(entry))
    if ('winner' in entry) {
      const remove = () => this.deleteIXOGame(entry)
      return boxOverGame(appEnv, entry, () => this.enterGame(entry), remove)
    }
    // Read each time the row is built, which is why a redraw is enough to turn the buttons off.
    const isAnswered = this.#answered.has(entry)
    if (entry.frm === appEnv.data.main.userId)
      return boxInviteOut(appEnv, entry, isAnswered, () => this.cancelInvite(entry))
    const accept = () => this.acceptInvite(entry)
    return boxInviteIn(appEnv, entry, isAnswered, accept, () => this.rejectInvite(entry))
  }

  /**
   * The mark is cleared on the shared record before the redraw, so the row comes back without it.
   */
  enterGame(game: LiveGame | EndedGame) {
    game.isNew = 0
    openOnlineGame(this.appEnv, game.gameId)
    this.rows.redraw(game)
  }
  deleteIXOGame(game: EndedGame) {
    this.#isDeleting = true
    this.appEnv.busy(this.appEnv.cssLib.txt.tips.正在删除游戏)
    this.dataGames.NT_DeleteGameSsn(game.gameId)
  }

  /**
   * Code 0 leads straight into the new game through the reply's `gameId`; other codes go to the
   * callback from `#answering`.
   */
  acceptInvite(invite: GameInvite) {
    const done = this.#answering(invite, '接受')
    this.dataGames.NT_AcceptInvite(
      invite.frm,
      reply => (reply.code === 0 ? openOnlineGame(this.appEnv, reply.gameId) : done(reply)),
      this,
    )
  }
  rejectInvite(invite: GameInvite) {
    this.dataGames.deleteInviteGame(invite.frm)
    this.dataGames.NT_RejectInvite(invite.frm, this.#answering(invite, '拒绝'), this)
  }
  cancelInvite(invite: GameInvite) {
    this.dataGames.NT_CancelInvite(invite.to, this.#answering(invite, '取消'), this)
  }
  /** Turns the row's buttons off and shows the busy dialog. Returns the callback for the reply, which ends the wait. */
  #answering(invite: GameInvite, verb: '接受' | '拒绝' | '取消') {
    const { appEnv } = this
    const { tips, error } = appEnv.cssLib.txt
    // Must come before the redraw, since `#row` looks the invitation up in this set.
    this.#answered.add(invite)
    this.rows.redraw(invite)
    appEnv.busy(tips[`正在${verb}邀请`])
    return ({ code }: { code: number }) => {
      appEnv.endBusy()
      // The text key is put together from the verb and the code: a failed 接受 with -3 reads
      // `接受邀请失败-3`, with other codes `接受邀请失败`. Success shows no message.
      if (code !== 0) appEnv.inform(error[`${verb}邀请失败${code === CLOSED ? '-3' : ''}`])
    }
  }
}
