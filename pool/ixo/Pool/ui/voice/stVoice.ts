import type { Item } from '#host/hud/types.ts'
import type { FileRecord } from '#host/services/types.ts'
import type { Handle } from '#host/types.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { Match, VoiceClip } from '../../game/match.ts'
import { placeRow, voiceLook } from './layout.ts'

/** Number of the sound group for voice messages. */
const VOICES = 1

/** A recording, from one press of the talk bar. */
interface Recording {
  seconds: number
  timer: Handle
  isReleased: boolean
  isCancelled: boolean
}

/**
 * Voice messages in an online match, recorded while the talk bar is pressed. This state is never the current one: the
 * screen calls `enter` and `leave` itself.
 */
class stVoice implements GameState<object> {
  readonly name = 'stVoice'
  uiBox!: Item
  /** Voice messages that came while the player was recording or sending, oldest first. */
  readonly voiceQ: VoiceClip[] = []
  /** The present recording, until the recorder has finished. */
  #recording: Recording | null = null
  #isSending = false
  #isMuted = false
  #ownMarkTimer: Handle = 0

  constructor(readonly ixo: Ixo) {}

  get #texts() {
    return this.ixo.txtLib.voice
  }

  init(ixo: Ixo) {
    const steps = [this.startVoice, this.sendVoice, this.cancelVoice]
    const look = voiceLook(ixo, { talk: msg => steps[msg]?.call(this), mute: on => this.#setMuted(on) })
    this.uiBox = ixo.gameUIBox.appendNewChild(look)
    ixo.data.game?.addHubView('Voice', this, this.OnVoiceNTMsg)
  }
  enter() {
    this.uiBox.setDisplay(1)
  }
  leave() {
    this.cancelVoice()
    this.uiBox.setDisplay(0)
  }
  /** Called at the start of a turn. The player's own aiming controls need the bottom of the page. */
  makeRoom(isAiming: boolean) {
    const { cssLib, stAim } = this.ixo
    placeRow(cssLib, this.uiBox.requireItem('VoiceRow'), isAiming, stAim.leftButtonsH)
  }
  /** Hides the talk bar while the spin dialog is open, unless the player is talking. */
  giveWay(toDialog: boolean) {
    this.uiBox.requireItem('VoiceRow').setDisplay(!toDialog || !!this.#recording)
  }
  free() {
    this.cancelVoice()
    // Voice messages must not stay muted in the next match.
    if (this.#isMuted) this.ixo.page.tqz.Audio.setGroupEnable(VOICES, 1)
  }

  // ------------------------------------------------------------------------------------------------ recording

  startVoice() {
    const { appEnv, page, data } = this.ixo
    const recorder = page.tqz.AudioRecorder
    if (!recorder) this.#warnNoMicrophone()
    else if (appEnv.data.main.isGuest) appEnv.dlgNotify.showNotify(this.#texts.游客不能发送)
    else if (data.game?.onlineFlag.includes(0)) appEnv.dlgNotify.showNotify(this.#texts.离线不能发送)
    else {
      const recording = { seconds: 0, timer: 0, isReleased: false, isCancelled: false }
      this.#recording = recording
      recorder.onRecordDone = (ok, file) => this.#recorded(recording, ok ? file : undefined)
      this.uiBox.requireItem('BoxRecord').setDisplay(1)
      this.#count(recording)
      recorder.start()
    }
  }
  #count(recording: Recording) {
    this.uiBox.requireItem('TxtTime').setText(this.#texts.秒(recording.seconds))
    const tick = () => {
      recording.seconds++
      this.#count(recording)
    }
    recording.timer = this.ixo.ixoForm.setTimeout(1000, tick, this)
  }
  sendVoice() {
    if (!this.#recording) return
    this.#recording.isReleased = true
    this.#stopCounting(this.#recording)
    this.ixo.page.tqz.AudioRecorder?.stop()
  }
  cancelVoice() {
    if (!this.#recording) return
    this.#recording.isCancelled = true
    this.sendVoice()
  }
  #stopCounting(recording: Recording) {
    this.ixo.ixoForm.clearTimeout(recording.timer)
    if (recording === this.#recording) this.uiBox.requireItem('BoxRecord').setDisplay(0)
  }
  #recorded(recording: Recording, file?: FileRecord) {
    const { ixo } = this
    if (ixo.deadOut) return
    this.#stopCounting(recording)
    if (recording === this.#recording) this.#recording = null
    if (!recording.isCancelled) {
      if (recording.isReleased && recording.seconds < 1) ixo.appEnv.dlgNotify.showNotify(this.#texts.录制太短)
      else if (!file) this.#warnNoMicrophone()
      else {
        this.#setSending(true)
        ixo.data.game?.NT_SendVoice(file, recording.seconds)
      }
    }
    this.playVoiceQ()
  }
  #warnNoMicrophone() {
    const { dlgNotify, cssLib } = this.ixo.appEnv
    dlgNotify.showNotify(cssLib.txt.chat.无法录音)
  }

  #setSending(on: boolean) {
    this.#isSending = on
    this.#showBar()
  }
  #setMuted(on: boolean) {
    this.#isMuted = on
    if (on) this.cancelVoice()
    this.ixo.page.tqz.Audio.setGroupEnable(VOICES, on ? 0 : 1)
    this.#showBar()
  }
  #showBar() {
    const { 语音已禁用, 正在发送, 按下说话 } = this.#texts
    const caption = this.#isMuted ? 语音已禁用 : this.#isSending ? 正在发送 : 按下说话
    this.uiBox.requireItem('TxtCaption').setText(caption)
    this.uiBox.requireItem('BtnTalk').setUIEvent(caption === 按下说话 ? 1 : 0)
  }

  // -------------------------------------------------------------------------------------------------- playing

  OnVoiceNTMsg(...[event, clip]: HubNotice<Match, 'Voice'>) {
    const { appEnv, ixoForm, uiGameUI: screen } = this.ixo
    if (event !== 'GotVoice') {
      this.#setSending(false)
      if (event === 'SendError') appEnv.dlgNotify.showNotify(this.#texts.发送失败)
    } else if (clip.userId === appEnv.data.main.userId) {
      screen.showUserVoice(clip.userId)
      ixoForm.clearTimeout(this.#ownMarkTimer)
      this.#ownMarkTimer = ixoForm.setTimeout(clip.time * 1000, () => screen.hideUserVoice(clip.userId), this)
      return
    } else this.voiceQ.push(clip)
    this.playVoiceQ()
  }
  /** Plays the waiting voice messages one after the other, unless the player is talking. */
  playVoiceQ() {
    const { ixo } = this
    const { Audio } = ixo.page.tqz
    const clip = this.#recording || this.#isSending ? null : this.voiceQ.shift()
    if (!clip) return
    const callback = () => {
      if (ixo.deadOut) return
      ixo.uiGameUI.hideUserVoice(clip.userId)
      this.playVoiceQ()
    }
    Audio.setGroup(VOICES)
    Audio.play(`${ixo.appEnv.soundPrefix}${clip.fileURL}.wav`, { callback, object: this })
    Audio.setGroup(0)
    ixo.uiGameUI.showUserVoice(clip.userId)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    /** Only in online matches between two players. */
    stVoice?: stVoice
  }
}
export default (ixo: Ixo) => ixo.addState('stVoice', new stVoice(ixo))
