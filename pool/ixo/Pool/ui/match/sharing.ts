import type { Callback } from '#host/types.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { GameUI } from '../../game/screen.ts'
import type { RoundLineVO } from '../css/cssPoolGame.ts'
import type { MatchBox } from './box.ts'
import type { RoundList } from './rounds.ts'

declare module '#host/services/types.ts' {
  interface System {
    /** Missing on devices that cannot keep a video. */
    saveVideoToPhotosAlbum?<T extends object>(path: string, func: Callback<T, [ok: 0 | 1]>, obj: T): void
  }
}

type Choice = 'Note' | 'Video' | 'VideoWechat'
/** Ticks until the recording overlay has faded in. */
const FRAME_TICKS = 50

/** A finished round becomes a note for friends, or a video. */
export class Sharing {
  #recorded: { round: number; name: string } | null = null
  #share = false

  constructor(
    readonly ixo: Ixo,
    readonly match: Match | null,
    readonly box: MatchBox,
    readonly rounds: RoundList,
    readonly screen: GameUI,
  ) {}

  get #saveVideo() {
    const { System } = this.ixo.page.tqz
    return System.saveVideoToPhotosAlbum?.bind(System)
  }

  /** Offers what this device can do. */
  showShareMenu() {
    const { appEnv, txtLib, page } = this.ixo
    const canRecord = this.box.VcrBox.recordStart && this.#saveVideo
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
    ixo.ixoForm.setFrameout(FRAME_TICKS, () => this.startVCR(round - 1), this)
  }
  /** Plays a finished round, and records it. */
  startVCR(round: number) {
    const { ixo, box, match, screen } = this
    const { appEnv, page, stage } = ixo
    const video = box.VcrBox
    this.rounds.hide()
    screen.hideMenu()
    stage.getExView(1)?.setActive(1)
    video.setDisplay(1)
    screen.gotoRound(round, 1, 1)
    const user = match && appEnv.data.users.getUserInfo(match.curRoundInfo.user)
    if (user) video.userPic.setUser(user)
    const name = `pool_${Math.floor(page.tqz.random() * 10_000)}.mp4`
    this.#recorded = { round, name }
    video.recordStart?.(name, 30, 1024, 1)
  }
  /** The balls rest: the video is handed over, and the round waits to be played again. */
  endVCR() {
    const { ixo, box, screen } = this
    const recorded = this.#recorded
    this.#recorded = null
    if (!recorded) return
    box.VcrBox.recordEnd?.()
    ixo.stage.getExView(1)?.setActive(0)
    screen.gotoRound(recorded.round, 1)
    box.VcrBox.setDisplay(0)
    box.VcrBG.fadeOut()
    const path = `temp://${recorded.name}`
    this.#saveVideo?.(path, ok => this.#saved(path, ok), this)
  }
  #saved(path: string, ok: 0 | 1) {
    const { appEnv, txtLib, page } = this.ixo
    const { txt } = appEnv.cssLib
    const { Share } = page.tqz
    if (!ok) appEnv.tellLoadError()
    else if (this.#share) this.#shareFile(path)
    else if (Share)
      appEnv.showPmt(appEnv.dlgAsk, {
        title: txt.翠柠台球,
        info: txtLib.录像Info,
        btn1: txt.是,
        btn2: txt.否,
        func: choice => {
          if (choice === 1) this.#shareFile(path)
        },
        funcObj: this,
      })
  }
  #shareFile(path: string) {
    this.ixo.page.tqz.Share?.file(path, () => {}, this)
  }
}
