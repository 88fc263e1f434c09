/*
 * Sends and answers invitations, opens the games that follow, and gives gems. Each request shows
 * the busy sign first, and its reply takes the sign away before anything else is told. Replies to
 * an invitation's buttons all end in `#answered`, which updates the chat line, saves it and has
 * the history redraw it. Gifts differ: their outcome arrives as a notice through the view that the
 * constructor adds, not through a callback.
 */
import type { dataChatLine } from '#pool/data/chats/dataChatLine.ts'
import type { dataGifts } from '#pool/data/gifts/dataGifts.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { ReplyTo } from '#pool/data/lobby/requests.ts'
import { CODE } from '#protocol/message.ts'
import type { InviteRule } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { openOnlineGame } from '../../app/onlineGames.ts'
import { giftRefusal, inviteRefusal } from './refusals.ts'
import type { uiChat } from './uiChat.ts'

/** The reply's code when the other player's queue of invitations is full. */
const QUEUE_FULL = -3
/** The reply's code when the invitation has been answered or withdrawn. */
const CLOSED = -3

/** What a chat does beyond talking: invitations, the games that they lead to, and gems. */
export class ChatGames {
  readonly appEnv: AppEnv

  constructor(readonly ui: uiChat) {
    this.appEnv = ui.appEnv
    ui.appEnv.data.gifts.addHubView('Gift', ui, (...notice) => this.#giftPosted(...notice))
  }
  get #txt() {
    return this.appEnv.cssLib.txt
  }
  get #lobby() {
    return this.appEnv.data.ixos.Pool
  }

  /** Invites the other player to a game. A `bid` in gems buys a place in a full queue. */
  sendGameInvite(mode: InviteRule['mode'], bid = 0) {
    // When the queue is full, the reply names the least bid. Agreeing calls this method again with
    // that bid, so if the reply is again that the queue is full, the player is asked again with
    // the new amount.
    const { appEnv } = this
    const txt = this.#txt
    const title = txt.error.邀请未发出
    const done = (reply: ReplyTo<'InviteIXO'>) => {
      appEnv.endBusy()
      if (reply.code === 0) return
      // This code is tested before the refusals, as its message is built from `reply.info`.
      if (reply.code === CODE.serverError)
        return appEnv.tell(txt.error.发送游戏邀请失败, txt.error.网络或用户信息错误(reply.info))
      if (reply.code !== QUEUE_FULL) return appEnv.tell(title, inviteRefusal(txt, reply))
      const minGem = Number(reply.minGem)
      // Only choice 1 sends the invitation again. Any other answer drops it, and no gems are bid.
      const func = (choice: number) => choice === 1 && this.sendGameInvite(mode, minGem)
      const info = txt.error.花钻石加入邀请队列(minGem)
      appEnv.showPmt(appEnv.dlgAsk, { title, info, btn1: txt.是, btn2: txt.否, func, funcObj: this })
    }
    const rule = { mode, aimAid: appEnv.page.isMatchMode ? 0 : 2, uiIXO: 'Pool' } as const
    appEnv.busy(txt.tips.正在发送邀请)
    this.#lobby.NT_SendInvite(this.ui.remoteUserId, txt.tips.玩一局吧, rule, bid, done, this)
  }

  acceptInvite(line: dataChatLine) {
    // `#answered` runs first because `enterGame` may close this chat, and the line should be saved
    // and redrawn by then.
    const done = (reply: ReplyTo<'AcceptIXOInvite'>) => {
      this.#answered(line, reply, '接受', this.#txt.chat.游戏已开始)
      if (reply.code === 0) this.enterGame(reply.gameId, 0)
    }
    this.appEnv.busy(this.#txt.tips.正在接受邀请)
    this.#lobby.NT_AcceptInvite(this.ui.remoteUserId, done, this)
  }
  rejectInvite(line: dataChatLine) {
    const { tips, chat } = this.#txt
    this.appEnv.busy(tips.正在拒绝邀请)
    this.#lobby.NT_RejectInvite(
      this.ui.remoteUserId,
      reply => this.#answered(line, reply, '拒绝', chat.邀请已拒绝),
      this,
    )
  }
  cancelInvite(line: dataChatLine) {
    const { tips, chat } = this.#txt
    this.appEnv.busy(tips.正在取消邀请)
    this.#lobby.NT_CancelInvite(
      this.ui.remoteUserId,
      reply => this.#answered(line, reply, '取消', chat.邀请已取消),
      this,
    )
  }
  /**
   * Code 0 replaces the line's text with the outcome. `CLOSED` keeps the text and shows the error
   * whose key ends in "-3", such as "接受邀请失败-3".
   */
  #answered(line: dataChatLine, { code }: { code: number }, act: '接受' | '拒绝' | '取消', outcome: string) {
    this.appEnv.endBusy()
    if (code === 0) line.text = outcome
    else this.appEnv.inform(this.#txt.error[`${act}邀请失败${code === CLOSED ? '-3' : ''}`])
    // Any other failure leaves the invitation open, so its buttons still work and the player can
    // try again.
    if (code !== 0 && code !== CLOSED) return
    // Disabling comes before saving and redrawing, since both must see the settled state: the
    // redraw reads `disabled` to dim the buttons.
    line.setDisable(1)
    line.save()
    this.ui.history.redraw(line)
  }

  /** Opens a game at a round. The round is negative when the game was given up or has timed out. */
  enterGame(gameId: string, round: number) {
    if (round < 0) return
    // A chat that belongs to a game just closes, which leads back to that game. The id and round
    // are not used then.
    if (this.ui.vo.gameChat) this.ui.closeUI()
    else openOnlineGame(this.appEnv, gameId, round)
  }

  onMoreGiftBtn() {
    // Guests are turned away first, then players with less than one gem. Only after both checks
    // does the question appear, and only choice 1 posts the gift.
    const { appEnv, ui } = this
    const { main, users, gifts } = appEnv.data
    const { error, tips, chat, 请稍等 } = this.#txt
    const func = (choice: number) => {
      if (choice !== 1) return
      appEnv.busy(请稍等)
      gifts.NTPostGift(ui.remoteUserId, chat.送钻石, 'Pool', [{ type: 'gem', num: 1 }])
    }
    const info = tips.是否赠送钻石(users.getUserInfo(ui.remoteUserId).userName, 1)
    if (main.isGuest) ui.askToRegister(error.游客不能送礼)
    else if (this.#lobby.gem < 1) appEnv.inform(error.钻石不足)
    else appEnv.showPmt(appEnv.dlgAsk, { title: tips.赠送钻石, info, func, funcObj: this })
  }
  #giftPosted(...[event, reply]: HubNotice<dataGifts, 'Gift'>) {
    const { appEnv } = this
    // These three events end a post, so each must clear the busy sign set in `onMoreGiftBtn`.
    // Other events leave it alone.
    if (event === 'PostDone' || event === 'PostError' || event === 'NTError') appEnv.endBusy()
    if (event === 'NTError') appEnv.inform(this.#txt.error.检查网络)
    else if (event === 'PostError' && reply.code !== 0) appEnv.inform(giftRefusal(this.#txt, reply))
  }
}
