import type { Handle, TQZAudioItem } from '#host/types.ts'
import type { AppEnv } from '../app_env.ts'

/** The volume changes by this much at a time, every `STEP_TICKS` ticks. */
const STEP = 10
const STEP_TICKS = 10
const FULL = 100
/** Number of times that a track is repeated: practically endless. */
const LOOPS = 10_000

/** Named sounds, and one track of music whose volume moves in small steps. */
export class AppSound {
  readonly items: Record<string, TQZAudioItem> = {}
  curMusic: string | null = null
  /** The track that played before the last switch. */
  lastMusic: string | null = null
  /** The track that starts once the volume has come down to 0. */
  nextMusic: string | null = null
  volume = 0
  #wanted = 0
  #timer: Handle | null = null

  constructor(readonly appEnv: AppEnv) {}

  load(name: string, path: string): TQZAudioItem {
    const { page } = this.appEnv
    let item = this.items[name]
    if (!item) {
      item = this.items[name] = new page.tqz.TQZAudioItem()
      item.load(page.genPageURL(path))
    }
    return item
  }
  play(name: string) {
    this.appEnv.page.tqz.Audio.playItem(this.items[name])
  }

  playMusic(name: string) {
    this.nextMusic = null
    this.#start(name)
    this.setVolume(FULL)
  }
  #start(name: string) {
    if (name === this.curMusic) return
    const { page } = this.appEnv
    page.tqz.Audio.playMusic({ src: page.genPageURL(`audio/${name}`), loop: LOOPS })
    this.curMusic = name
  }
  /** Fades the current track out, and then the new one in. */
  switchMusic(name: string) {
    const before = this.nextMusic ?? this.curMusic
    if (name !== before) {
      this.lastMusic = before
      this.nextMusic = name === this.curMusic ? null : name
    }
    this.setVolume(FULL)
  }
  pause(now: boolean) {
    if (now) this.#applyVolume(0)
    this.setVolume(0)
  }
  resume() {
    this.setVolume(FULL)
  }

  /** Fades the music to a volume, 0 to 100. If another track is waiting, the current one fades out first. */
  setVolume(volume: number) {
    this.#wanted = volume
    this.updateVolume()
  }
  /** The volume to fade to. It is 0 while another track is waiting, and while the player wants no music. */
  get target() {
    return this.nextMusic || !this.appEnv.gameOpts.music ? 0 : this.#wanted
  }
  updateVolume() {
    const { form } = this.appEnv
    const { target, volume } = this
    form.clearTimeout(this.#timer)
    this.#timer = null
    if (Math.abs(target - volume) > STEP) {
      this.#applyVolume(volume + Math.sign(target - volume) * STEP)
      this.#timer = form.setFrameout(STEP_TICKS, this.updateVolume, this)
      return
    }
    this.#applyVolume(target)
    if (!this.nextMusic) return
    this.#start(this.nextMusic)
    this.nextMusic = null
    this.updateVolume()
  }
  #applyVolume(volume: number) {
    this.volume = volume
    this.appEnv.page.tqz.Audio.setMusicVolume(volume)
  }
}
