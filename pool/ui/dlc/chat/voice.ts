import type { Item } from '#host/hud/types.ts'
import type { FileRecord, Handle } from '#host/types.ts'
import type { dataChatLine } from '#pool/data/chats/dataChatLine.ts'
import type { dataChatSsn } from '#pool/data/chats/dataChatSsn.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { MID } from '../../css/layers.ts'
import { UI } from '../../css/style.ts'
import { textLine } from '../../lists/rowParts.ts'

/** Length of the shortest clip, ms. */
const MINTIME = 1000
/** How long a warning stays, ms. */
const WARNING_MS = 1000
/** Length of the longest clip, s. The overlay counts down from it. */
const LIMIT = 120
/** Number of the audio group that stays on when sound effects are turned off. */
const VOICES = 1

interface Recording {
  startTime: number
  /** Length of the clip in ms, once it has been stopped. */
  haveTime?: number
  isCancelled?: boolean
}

/** Records a clip while the talk key is held, under an overlay with a countdown. */
export class VoiceRecorder {
  /** The clip in progress, from the press until the host has saved it. */
  #recording: Recording | null = null
  #timer: Handle | null = null
  readonly #box: Item

  constructor(
    readonly appEnv: AppEnv,
    readonly ssn: dataChatSsn,
    parent: Item,
  ) {
    const { scrW, scrH, chatBoxH } = appEnv.cssLib
    const sign = { type: 'image', spl: UI, image: 'ui_icon_sound' } as const
    this.#box = parent.appendNewChild({
      type: 'icon',
      id: 'VoiceState',
      pos: [scrW / 2, (scrH - chatBoxH) / 2],
      w: 400,
      h: 300,
      ...MID,
      display: 0,
      obj: {
        type: 'box',
        color: [0.04, 0.03, 0.02, 0.88],
        coner: 20,
        edge_w: 2,
        edge_color: [0.91, 0.76, 0.48, 0.4],
      },
      children: [
        { type: 'icon', id: 'VoicePic', pos: [0, -30], w: 128, h: 128, ...MID, obj: sign },
        textLine('VoiceTxt', [-180, 80], 360, '', { size: 32, align: 1, shrink: true }),
      ],
    })
  }

  /** Handles the talk key: 0 pressed, 1 lifted on the key, 2 lifted elsewhere. */
  onBtnTalk(phase: number) {
    if (phase === 0) this.#start()
    else this.#stop(phase !== 1)
  }
  /** Frees the microphone. A clip that the player has finished is still sent. */
  cancel() {
    this.#stop(true)
    this.#hide()
  }

  #start() {
    const { page, cssLib } = this.appEnv
    const recorder = page.tqz.AudioRecorder
    if (!recorder) return this.#warn(cssLib.txt.chat.无法录音)
    if (this.#recording) return
    const recording = { startTime: page.tqz.now() }
    this.#recording = recording
    recorder.onRecordDone = (ok, file) => this.#done(recording, ok ? file : undefined)
    recorder.start()
    this.#show('ui_icon_sound', '', () => this.#count(LIMIT))
  }
  #count(left: number) {
    if (left > 0)
      this.#show('ui_icon_sound', this.appEnv.getFormatVoiceTime(left), () => this.#count(left - 1))
    else this.#stop(false)
  }
  #stop(isCancelled: boolean) {
    const recording = this.#recording
    if (!recording || recording.haveTime !== undefined) return
    const { page, cssLib } = this.appEnv
    recording.haveTime = page.tqz.now() - recording.startTime
    recording.isCancelled = isCancelled
    if (recording.haveTime < MINTIME) this.#warn(cssLib.txt.chat.录制时间太短)
    else this.#hide()
    page.tqz.AudioRecorder?.stop()
  }
  #done({ haveTime, isCancelled }: Recording, file?: FileRecord) {
    const { page, cssLib } = this.appEnv
    this.#recording = null
    if (isCancelled || (haveTime !== undefined && haveTime < MINTIME)) return
    if (file && haveTime) this.ssn.sendFile('voice', new page.tqz.TQZFileObj(file), haveTime / 1000)
    else this.#warn(cssLib.txt.chat.无法录音)
  }

  #warn(text: string) {
    this.#show('ui_icon_err', text, () => this.#hide(), WARNING_MS)
  }
  #show(sprite: string, text: string, next: () => void, ms = 1000) {
    const { form } = this.appEnv
    form.clearTimeout(this.#timer)
    if (this.#box.deadOut) return
    this.#box.requireItem('VoicePic').requireObj().setSprite(sprite)
    this.#box.requireItem('VoiceTxt').setText(text)
    this.#box.setDisplay(1)
    this.#timer = form.setTimeout(ms, next, this)
  }
  #hide() {
    this.appEnv.form.clearTimeout(this.#timer)
    this.#box.setDisplay(0)
  }
}

/** Plays one clip at a time. */
export class VoicePlayer {
  /** The line whose clip is playing. */
  line: dataChatLine | null = null
  #stopSound = () => {}

  constructor(
    readonly appEnv: AppEnv,
    readonly changed: (line: dataChatLine) => void,
  ) {}

  play(line: dataChatLine) {
    const { page, soundPrefix } = this.appEnv
    const { Audio, TQZFileObj } = page.tqz
    this.stop()
    Audio.setGroup(VOICES)
    // The device may have dropped its own file since the upload.
    const isHere = !line.obj || (line._fileObj && new TQZFileObj(line._fileObj).getSize())
    const playing = Audio.play(isHere ? (line.local ?? '') : `${soundPrefix}${line.obj}.wav`, {
      callback: this.stop,
      object: this,
    })
    Audio.setGroup(0)
    this.#stopSound = () => Audio.stop(playing)
    this.line = line
    this.changed(line)
  }
  stop() {
    const { line } = this
    if (!line) return
    this.line = null
    this.#stopSound()
    this.changed(line)
  }
}
