/*
 * Opens one of two chats, depending on `fastGame`: a list of ready lines within the match, or a
 * separate chat screen that pauses the game. Incoming messages appear as short notices through
 * `showInfo`.
 */
import type { Screens } from '#pool/ui/app/screens.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { GameUI } from '../../game/screen.ts'
import type { MatchBox } from './box.ts'

export interface ChatRecord {
  userId: string
  /** Index of a line from the quick chat; -1 for a typed text. */
  textId: number
  text?: string
}

/** The chat with the opponent. A live match has quick-chat lines; other matches open the chat screen. */
export class MatchChat {
  /**
   * The list keeps its lines after closing, so filling it again would show them twice.
   */
  #filled = false

  constructor(
    readonly ixo: Ixo,
    readonly match: Match | null,
    readonly box: MatchBox,
    readonly screen: Pick<GameUI, 'showInfo' | 'hideChat'>,
  ) {}

  showChat() {
    const { ixo, match, box, screen } = this
    const { appEnv, cssLib, txtLib } = ixo
    if (match?.gameInfo?.fastGame) {
      if (!this.#filled) box.chatList.addItems(txtLib.chatTexts.map(text => cssLib.chatLine([0, 0], text)))
      this.#filled = true
      box.chatBG.toFront()
      box.chatBG.fadeIn()
      return
    }
    const { chats } = appEnv.data
    const session = match?.oppoentUserId && chats.getSsnByUser(match.oppoentUserId, 1)
    // Without an opponent or a session nothing has been paused yet, so it is enough to return.
    if (!session) return
    ixo.curState?.pause?.()
    chats.openSsn(session)
    const vo: Screens['uiChat'] = { chatSsn: session, gameChat: 1, gameUI: screen }
    // The callback closes the session and resumes the game through `hideChat`, as the counterpart
    // to `pause` above.
    appEnv.screens.open('ui', 'uiChat', uiPadFrmStack, vo, () => {
      chats.closeSsn(session)
      this.hideChat()
    })
  }
  hideChat() {
    if (this.match?.gameInfo?.fastGame) this.box.chatBG.fadeOut()
    else this.ixo.curState?.resume?.()
  }
  OnChatClick(line: number) {
    this.match?.NT_GameChat(line, 'Chat')
    this.hideChat()
  }
  OnGameChatMsg(event: 'Chat', { userId, textId, text }: ChatRecord) {
    if (event !== 'Chat') return
    const { appEnv, txtLib } = this.ixo
    // Index 0 is a valid line, hence `>= 0`. An unknown index or an empty text shows no notice.
    const words = textId >= 0 ? txtLib.chatTexts[textId] : text
    const name = appEnv.data.users.getUserInfo(userId)?.userName
    if (words) this.screen.showInfo(`${name ?? ''}: ${words}`)
  }
}
