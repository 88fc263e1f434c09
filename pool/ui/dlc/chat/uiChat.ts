import type { Flag, ScrollBox } from '#host/hud/types.ts'
import type { dataChatLine } from '#pool/data/chats/dataChatLine.ts'
import type { dataChatSsn } from '#pool/data/chats/dataChatSsn.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { ChatEntry } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { showMenu } from '../../forms/pickers.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { ChatGames } from './games.ts'
import { ChatHistory } from './history.ts'
import { InputLine } from './inputLine.ts'
import { lineRefusal } from './refusals.ts'
import { VoicePlayer, VoiceRecorder } from './voice.ts'

interface ChatVO {
  /** The conversation. The caller has opened it with `openSsn`; the screen closes it. */
  chatSsn: dataChatSsn
  /** With "GameInvite", the chat opens with the games to invite to. */
  page?: 'GameInvite'
  /** With 1, the chat lies over a match, whose screen goes on afterwards. */
  gameChat?: Flag
  gameUI?: { hideChat(): void }
}

/** One conversation, with a player or a group. */
export class uiChat extends uiPadUIPage {
  readonly chatSsn: dataChatSsn
  readonly remoteUserId: string
  readonly player: VoicePlayer
  readonly games: ChatGames
  readonly history: ChatHistory
  readonly recorder: VoiceRecorder
  /** Height of the input line with what lies under it. */
  #footH = 0

  constructor(
    appEnv: AppEnv,
    readonly vo: ChatVO,
  ) {
    super(appEnv)
    const { chatSsn } = vo
    this.chatSsn = chatSsn
    this.remoteUserId = chatSsn.users[1] ?? ''
    this.player = new VoicePlayer(appEnv, line => this.history.redraw(line))
    this.games = new ChatGames(this)
    this.history = new ChatHistory(this, this.listBox)
    if (this.remoteUserId !== 'System') this.#addInputLine()
    this.recorder = new VoiceRecorder(appEnv, chatSsn, this.uiBox)
    this.history.showLast(1)
    this.#showTitle()
    chatSsn.addHubView('List', this)
    appEnv.data.users.getUserInfo(this.remoteUserId).addHubView('Item', this, this.#showTitle)
    appEnv.data.chats.addHubView('AcstEntry', this, this.#fetchStrangerLines)
    this.#fetchStrangerLines()
  }
  protected _createUI() {
    const { titleH, uiTopGap, scrH } = this.css
    const top = titleH + uiTopGap
    const box = this.newPage({ title: '' })
    // Bubbles are too bright to pass under the title: they end at a hairline below it.
    const list = box.requireItem<ScrollBox>('ListBox')
    list.setPos([0, top])
    list.setH(scrH - top)
    list.setTopSpace(14, 0)
    box.appendNewChild({
      type: 'icon',
      pos: [0, top - 2],
      w: 'FW',
      h: 2,
      obj: { type: 'box', color: [0.91, 0.76, 0.48, 0.3] },
    })
    return box
  }
  #addInputLine() {
    const input = new InputLine(this, this.uiBox)
    const { deviceType, deviceId } = this.appEnv.clientInfo
    if (this.vo.page === 'GameInvite') input.showGames()
    if (deviceType === 'IPHONE' && !deviceId) input.showNote(this.txt.chat.推送开启提醒)
  }
  #showTitle() {
    const { ssnId, showTopic } = this.chatSsn
    const { userName } = this.appEnv.data.users.getUserInfo(this.remoteUserId)
    this.uiBox.requireItem('Title').setText(ssnId ? showTopic : userName)
  }
  /** Asks for a stranger's lines, which the server sends only then. A former friend may be a stranger, too. */
  #fetchStrangerLines() {
    const { chats } = this.appEnv.data
    const mayBeStranger =
      this.chatSsn.isAcst || !this.chatSsn.chatNum || chats.acstSnap?.includes(this.remoteUserId)
    if (mayBeStranger && chats.acstHintTime > chats.acstTime) chats.NT_GetAccostLog()
  }

  override _OnFrmShowed() {
    if (this.appEnv.data.main.isGuest) this.askToRegister(this.txt.tips.是否注册)
  }
  override _OnFrmHide() {
    this.recorder.cancel()
  }
  override _OnFrmClosed() {
    super._OnFrmClosed()
    if (this.deadOut && this.vo.gameChat) this.vo.gameUI?.hideChat()
  }
  override _releaseUI() {
    if (this.deadOut) return
    this.recorder.cancel()
    this.player.stop()
    this.appEnv.data.chats.closeSsn(this.chatSsn)
    super._releaseUI()
  }

  OnDataHubNotify(...[event, record]: HubNotice<dataChatSsn, 'List'>) {
    if (event === 'newChat') {
      this.history.addChatLine(record.chat)
      this.chatSsn.markRead()
    } else if (event === 'delChat') this.history.delOneChat(record.chat)
    else if (event === 'Group') this.#showTitle()
    else if (event === 'SendError') {
      const text = lineRefusal(this.txt, record)
      if (text) this.history.addRefusal(record.chat, text)
    }
  }
  /** Tells the banner to leave out the lines of this chat. */
  checkChatDlgShow({ fm, ssnId }: Pick<ChatEntry, 'fm' | 'ssnId'>): Flag {
    const isHere = this.chatSsn.ssnId ? ssnId === this.chatSsn.ssnId : !ssnId && fm === this.remoteUserId
    return isHere ? 0 : 1
  }

  /** Keeps the newest line above the input line. */
  keepFree(footH: number) {
    if (footH === this.#footH) return
    this.#footH = footH
    this.listBox.setBottomSpace(footH + 6, 0)
    this.history.showLast(0)
  }
  askToRegister(question: string) {
    const { appEnv } = this
    appEnv.ask(question, () => appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 }))
  }

  showTextMsgMenu(line: dataChatLine) {
    showMenu(this, [
      [this.txt.复制, () => this.page.tqz.System.setPasteboardValue?.(line.text ?? '')],
      [this.txt.chat.删除, () => this.chatSsn.removeChat(line)],
    ])
  }
  /** Opens a picture. The player's own one is shown from the device until it is uploaded. */
  onChatImg({ obj, _fileObj = '' }: dataChatLine) {
    const file = obj ? null : new this.page.tqz.TQZFileObjImage(_fileObj).getResURL()
    const vo = { pics: [obj || file || ''], idx: 0, isLocal: !!file, thmbSize: '128' }
    this.appEnv.showUI('ui', 'uiPicView', uiPadFrmStack, vo)
  }
  /** Asks what to do with a line that could not be sent. */
  resend(line: dataChatLine) {
    const { appEnv, chatSsn, txt } = this
    const func = (choice: number) => {
      // The line may have arrived after all, while the question was open.
      if (!line.sendError || choice === 0) return
      if (choice === 2) chatSsn.removeChat(line)
      else if (line.type === 'photo') chatSsn.resendImageChat(line)
      else if (line.type === 'voice') chatSsn.resendFileChat(line)
      else chatSsn.resendTextChat(line)
    }
    const question = { title: txt.tips.重新发送, info: txt.tips.是否重新发送, btn3: txt.chat.删除 }
    appEnv.showPmt(appEnv.dlgAsk, { ...question, func, funcObj: this })
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiChat: ChatVO
  }
}
export default screen('uiChat', uiChat)
