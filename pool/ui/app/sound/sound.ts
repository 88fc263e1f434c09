import type { Handle, TQZAudioItem } from '#host/types.ts'
import type { AppEnv } from '../app_env.ts'

/** Steps of the volume, and the ticks between them. */
const STEP = 10
const STEP_TICKS = 10
const FULL = 100
/** Practically endless. */
const LOOPS = 10_000

/** Named sounds, and one track of music whose volume moves in small steps. */
export class AppSound {
  readonly items: Record<string, TQZAudioItem> = {}
  curMusic: string | null = null
  /** The track before the last switch. */
  lastMusic: string | null = null
  /** Starts once the volume has come down to 0. */
  nextMusic: string | null = null
  volume = 0
  target = 0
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
    if (name !== this.curMusic) {
      const { page } = this.appEnv
      page.tqz.Audio.playMusic({ src: page.genPageURL(`audio/${name}`), loop: LOOPS })
      this.curMusic = name
    }
    this.nextMusic = null
    this.setVolume(FULL)
  }
  /** Fades the track out and this one in. */
  switchMusic(name: string) {
    if (name === this.curMusic) {
      this.setVolume(FULL)
      return
    }
    this.lastMusic = this.curMusic
    this.nextMusic = name
    this.setVolume(0)
  }
  pause(now: boolean) {
    this.nextMusic = null
    if (now) this.#applyVolume(0)
    this.setVolume(0)
  }
  resume() {
    this.nextMusic = null
    this.setVolume(FULL)
  }

  /** Moves towards a volume, or to silence while the player wants no music. */
  setVolume(volume: number) {
    this.target = this.appEnv.gameOpts.music ? volume : 0
    this.#step()
  }
  #step() {
    const { form } = this.appEnv
    form.clearTimeout(this.#timer)
    this.#timer = null
    const delta = this.target - this.volume
    if (Math.abs(delta) > STEP) {
      this.#applyVolume(this.volume + Math.sign(delta) * STEP)
      this.#timer = form.setFrameout(STEP_TICKS, this.#step, this)
      return
    }
    this.#applyVolume(this.target)
    if (!this.volume && this.nextMusic) this.playMusic(this.nextMusic)
  }
  #applyVolume(volume: number) {
    this.volume = volume
    this.appEnv.page.tqz.Audio.setMusicVolume(volume)
  }
}
