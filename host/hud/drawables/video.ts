import { HudDrawable } from '../drawable.ts'
import type { DrawableDesc, DrawablePicture, VideoDesc } from '../types.ts'
import type { World } from '../world.ts'

/** Clips run at 30 frames a second. */
const TICKS_A_FRAME = 2

/** "video": a video clip. Only the clip that it has opened last calls the script. */
export class VideoDrawable extends HudDrawable {
  #key = 0
  #url = ''
  readonly #loops: boolean
  /** True when the file holds colours in its upper half and transparency in the lower one. */
  readonly #split: boolean
  #state: 'none' | 'coming' | 'there' | 'unplayable' = 'none'
  #playing = false
  #paused = false
  #runs = 0
  #frames = 0
  /** Ticks that this run has played. */
  #played = 0
  /** Tick of the marked frame, until that is reported. */
  #mark: number | null = null
  readonly #markWatch = { step: () => this.#countTick() }

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const video = desc as VideoDesc
    this.#loops = !!video.loop
    this.#split = !!video.alpha
    if (video.url) this.openVideo(video.url)
  }

  override openVideo(address: string) {
    const { clips, ports } = this.world
    clips.delete(this.#key)
    this.#key = this.world.nextKey()
    this.#url = address
    this.#state = 'coming'
    this.#playing = this.#paused = false
    this.#runs = 0
    this.#frames = 0
    this.#played = 0
    this.#clearMark()
    clips.set(this.#key, this)
    ports.openVideo(this.#key, address)
    this.changed()
  }
  override play() {
    if (this.#playing) return
    this.#playing = true
    if (!this.#paused) {
      this.#runs++
      this.#played = 0
    }
    this.#paused = false
    this.changed()
    if (this.#state === 'unplayable') this.#endUnseen()
  }
  override pause() {
    this.#paused ||= this.#playing
    this.#playing = false
    this.changed()
  }
  override getFrameCount() {
    return this.#frames
  }
  override setMarkedFrame(frame: number) {
    this.#mark = frame * TICKS_A_FRAME
    this.world.clock.start(this.#markWatch)
  }
  #countTick() {
    if (!this.#playing || this.#state !== 'there' || this.#mark === null) return
    if (++this.#played >= this.#mark) this.#reachMark()
  }
  #reachMark() {
    if (this.#mark !== null) this.#notify('onMarkedFrame', true)
    this.#clearMark()
  }
  #clearMark() {
    this.#mark = null
    this.world.clock.stop(this.#markWatch)
  }

  /** Called by the painter when the video has loaded or failed. A looping one that has failed may still load later. */
  loaded(ok: boolean, frames: number) {
    if (this.#state === 'unplayable' && !this.#loops) return
    this.#state = ok ? 'there' : 'unplayable'
    this.#frames = frames
    this.changed()
    if (ok || !this.#loops) this.#notify('onVideoLoadDone', true)
    if (!ok && this.#playing) this.#endUnseen()
  }
  ended() {
    if (this.#loops) return
    this.#playing = false
    this.changed()
    // The clip plays in real time. If ticks fall behind it, the marked frame is still due.
    this.#reachMark()
    this.#notify('onVideoPlayDone', true)
  }
  /** Ends a clip that cannot be played, a tick after its start. */
  #endUnseen() {
    if (this.#loops) return
    this.#playing = false
    this.#notify('onVideoPlayDone', false)
  }
  #notify(hook: string, now: boolean) {
    const key = this.#key
    const run = () => {
      if (key === this.#key) this.world.call(this, hook)
    }
    this.world.clock.report(this, hook, run, now)
  }
  override freed() {
    super.freed()
    this.#clearMark()
    this.world.clips.delete(this.#key)
  }

  protected draw(): readonly DrawablePicture[] {
    if (this.#state !== 'coming' && this.#state !== 'there') return []
    return [
      {
        kind: 'video',
        rect: this.rect(),
        tint: this.tint,
        shader: this.shader,
        blend: this.blend,
        key: this.#key,
        url: this.#url,
        split: this.#split,
        loop: this.#loops,
        playing: this.#playing,
        runs: this.#runs,
      },
    ]
  }
}
