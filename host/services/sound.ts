import type { Calls } from './calls.ts'
import type { Audio, Playing, PlayOptions, TQZAudioItem } from './types.ts'

/** Most sounds at a time. */
const MAX_VOICES = 32

/** One playing sound. */
export interface Voice {
  /** Volume 1 is the file as it is. */
  setVolume(volume: number): void
  pause(): void
  resume(): void
  stop(): void
}

/** Audio output: the browser's, or a list for tests. */
export interface SoundOutput {
  /** `ended` is reported once, later: at the natural end, or soon when the file is missing. */
  start(address: string, sound: { volume: number; loop: number; group: number }, ended: () => void): Voice
  startMusic(address: string, loop: number, volume: number): Voice
  load(address: string): void
}

type Track = Parameters<Audio['playMusic']>[0]

interface Sound {
  voice: Voice
  volume: number
  group: number
  endless: boolean
  /** Called at the end. */
  end(): void
}

export class AudioItem implements TQZAudioItem {
  address = ''

  constructor(readonly output: SoundOutput) {}

  load(address: string) {
    this.address = address
    this.output.load(address)
  }

  toJSON() {
    return undefined
  }
}

/** Groups, volumes and end callbacks of all sounds of a page, for any output. */
export class Sounds implements Audio {
  #playing = new Set<Sound>()
  #byHandle = new WeakMap<object, () => void>()
  #closedGroups = new Set<number>()
  #group = 0
  #music: Voice | null = null
  #musicVolume = 0
  /** The music track that waits until it can be heard. */
  #track: Track | null = null
  #musicSuspended = false

  constructor(
    readonly calls: Calls,
    readonly output: SoundOutput,
  ) {}

  reset() {
    this.#closedGroups.clear()
    this.#group = 0
    this.#applyVolumes()
  }

  start() {}

  playItem(item?: TQZAudioItem | null) {
    return this.playItemEx(item, 1)
  }

  playItemEx(item: TQZAudioItem | null | undefined, loop: number) {
    return item instanceof AudioItem && item.address ? this.#play(item.address, 256, loop, this.#group) : null
  }

  play(address: string, options: PlayOptions = {}) {
    const { callback, object = options } = options
    const end = () => this.calls.run('the end of a sound', callback as () => unknown, object)
    return this.#play(address, options.volume ?? 256, 1, this.#group, callback && end)
  }

  /** Sounds of keys, lists and the 3D game, whatever group a script has chosen. */
  playHostSound(address: string, volume = 256, loop = false) {
    return this.#play(address, volume, loop ? -1 : 1, 0)
  }

  #play(address: string, volume: number, loop: number, group: number, onEnd?: () => void): Playing {
    this.#stealVoice()
    const sound: Sound = {
      voice: silence,
      volume: Math.min(Math.max(volume, 0), 512) / 256,
      group,
      endless: loop < 0,
      end: () => onEnd?.(),
    }
    this.#playing.add(sound)
    const effectiveVolume = this.#effectiveVolume(sound)
    sound.voice = this.output.start(address, { volume: effectiveVolume, loop, group }, () =>
      this.calls.post(() => {
        if (this.#playing.delete(sound)) sound.end()
      }),
    )
    const stop = () => {
      if (this.#playing.delete(sound)) sound.voice.stop()
    }
    const playing: Playing = {
      pause: () => sound.voice.pause(),
      resume: () => sound.voice.resume(),
      stop,
      release: () => {},
    }
    this.#byHandle.set(playing, stop)
    return playing
  }

  /** Stops the oldest sound that does not loop; its script gets the usual end callback. */
  #stealVoice() {
    if (this.#playing.size < MAX_VOICES) return
    for (const sound of this.#playing) {
      if (sound.endless) continue
      sound.voice.stop()
      this.#playing.delete(sound)
      this.calls.post(sound.end)
      return
    }
  }

  stop(playing?: Playing | null) {
    if (playing) this.#byHandle.get(playing)?.()
  }

  playMusic(track: Track) {
    this.#music?.stop()
    this.#music = null
    this.#track = track
    this.#beginMusic()
  }

  /** Tracks are long: one is fetched only when it is to be heard. */
  #beginMusic() {
    const track = this.#track
    if (!track || !this.#musicVolume || this.#musicSuspended) return
    this.#track = null
    this.#music = this.output.startMusic(track.src, track.loop, this.#musicVolume)
  }

  setMusicVolume(volume: number) {
    this.#musicVolume = Math.min(Math.max(volume, 0), 100) / 100
    this.#music?.setVolume(this.#musicVolume)
    this.#beginMusic()
  }

  /** Music is paused while the page is hidden. */
  suspendMusic(on: boolean) {
    this.#musicSuspended = on
    if (on) this.#music?.pause()
    else this.#music?.resume()
    this.#beginMusic()
  }

  setGroup(group: number) {
    this.#group = group
  }

  setGroupEnable(group: number, on: 0 | 1) {
    if (on) this.#closedGroups.delete(group)
    else this.#closedGroups.add(group)
    this.#applyVolumes()
  }

  #effectiveVolume(sound: Sound) {
    return this.#closedGroups.has(sound.group) ? 0 : sound.volume
  }

  #applyVolumes() {
    for (const sound of this.#playing) sound.voice.setVolume(this.#effectiveVolume(sound))
  }

  stopAll() {
    for (const sound of this.#playing) sound.voice.stop()
    this.#playing.clear()
    this.#music?.stop()
    this.#music = null
    this.#track = null
  }
}

const silence: Voice = { setVolume() {}, pause() {}, resume() {}, stop() {} }
