import type { Handle } from '#host/types.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { GameUI } from '../../game/screen.ts'
import { askYesNo } from '../askYesNo.ts'
import type { RoundLineVO } from '../css/cssPoolGame.ts'
import { FILM_VIEW, newFilmName } from '../playback/filmView.ts'
import type { MatchBox } from './box.ts'
import type { RoundList } from './rounds.ts'

type Choice = 'Note' | 'Video' | 'VideoWechat'
/** Ticks until the recording's overlay has faded in. */
const FRAME_TICKS = 50

/** Shares a finished round, as a note for friends or as a video. */
export class Sharing {
  #recorded: { round: number; name: string } | null = null
  #share = false
  /** Timer that starts the recording. It is set until the recording is over. */
  #timer: Handle | null = null

  constructor(
    readonly ixo: Ixo,
    readonly match: Match | null,
    readonly box: MatchBox,
    readonly rounds: RoundList,
    readonly screen: GameUI,
  ) {}

  /** Whether a recording is in progress. It begins when the player has chosen a round. */
  get isRecording() {
    return this.#timer !== null
  }

  /** Shows the ways to share that this device has. */
  showShareMenu() {
    const { appEnv, txtLib, page } = this.ixo
    const canRecord = page.tqz.VideoRecorder && this.ixo.stAimVCR
    const btn = (text: string, msg: Choice) => ({ text, color: [0, 0, 0, 1], msg })
    const btns = [
      btn(txtLib.分享1, 'Note'),
      ...(canRecord ? [btn(txtLib.分享2, 'Video')] : []),
      ...(canRecord && page.tqz.Share ? [btn(txtLib.分享3, 'VideoWechat')] : []),
    ]
    appEnv.showPmt(appEnv.dlgMenu, { btns, func: this.OnShareMenu, funcObj: this })
  }
  OnShareMenu(msg: string) {
    const { txtLib } = this.ixo
    const preBox = this.box.menuBG
    this.#share = msg === 'VideoWechat'
    if (msg === 'Note')
      this.rounds.show({
        preBox,
        btnTxt: txtLib.分享,
        func: vo => this.OnNoteRndInfo(vo),
        dlgTxt: txtLib.选分享回合,
      })
    else
      this.rounds.show({
        preBox,
        btnTxt: txtLib.录制,
        func: vo => this.OnVCRRndInfo(vo),
        dlgTxt: txtLib.选录制回合,
      })
  }

  OnNoteRndInfo({ round }: RoundLineVO) {
    const { ixo, match } = this
    this.rounds.hide(1)
    if (!match?.gameInfo) return
    const { rule, users } = match.gameInfo
    const note = {
      ixo: match.ixoCodeName,
      mode: rule?.mode,
      users,
      round: round - 1,
      gameId: match.gameId,
    }
    ixo.appEnv.showUI('ui', 'uiPostGameNote', uiPadFrmStack, note)
  }

  OnVCRRndInfo({ round }: RoundLineVO) {
    const { ixo, box } = this
    this.rounds.hide(1)
    ixo.switchState(null, 1)
    box.VcrBox.setDisplay(0)
    box.VcrBG.toFront()
    box.VcrBG.fadeIn()
    this.#timer = ixo.ixoForm.setFrameout(FRAME_TICKS, () => this.startVCR(round - 1), this)
  }
  /** Replays a finished round, and records it. */
  startVCR(round: number) {
    const { ixo, box, match, screen } = this
    const { appEnv, page, stage } = ixo
    const video = box.VcrBox
    this.rounds.hide()
    screen.hideMenu()
    stage.getExView(FILM_VIEW)?.setActive(1)
    video.setDisplay(1)
    screen.gotoRound(round, 1, 1)
    if (!this.isRecording) return
    const user = match && appEnv.data.users.getUserInfo(match.curRoundInfo.user)
    if (user) video.userPic.setUser(user)
    const name = newFilmName(page)
    this.#recorded = { round, name }
    video.recordStart(name, 30, 1024, 1)
  }
  /** Called when the balls rest. Saves the video, and prepares the round for another replay. */
  endVCR() {
    const { ixo, screen } = this
    const recorded = this.#recorded
    if (!recorded) return
    this.stopRecording()
    // Switched at once, since the state that has called this could end the recording again.
    ixo.switchState(null, 1)
    screen.gotoRound(recorded.round, 1)
    const path = `temp://${recorded.name}`
    ixo.page.tqz.System.saveVideoToPhotosAlbum(path, ok => this.#saved(path, ok), this)
  }
  /** Stops the recording and hides its overlay, without saving a video. */
  stopRecording() {
    const { ixo, box } = this
    if (!this.isRecording) return
    ixo.ixoForm.clearTimeout(this.#timer)
    this.#timer = null
    this.#recorded = null
    box.VcrBox.recordEnd()
    ixo.stage.getExView(FILM_VIEW)?.setActive(0)
    box.VcrBox.setDisplay(0)
    box.VcrBG.fadeOut()
  }
  #saved(path: string, ok: 0 | 1) {
    const { appEnv, txtLib, page, deadOut } = this.ixo
    if (deadOut) return
    const { Share } = page.tqz
    if (!ok) appEnv.inform(txtLib.录像失败)
    else if (!Share) appEnv.inform(txtLib.录像已保存)
    else if (!this.#share) this.#askToShare(path)
    // Browsers only share soon after a tap. If this fails, a question gets a new tap from the player.
    else Share.file(path, shared => shared || this.#askToShare(path), this)
  }
  #askToShare(path: string) {
    const { appEnv, txtLib, page, deadOut } = this.ixo
    if (!deadOut) askYesNo(appEnv, txtLib.录像Info, () => page.tqz.Share?.file(path, () => {}, this), this)
  }
}
