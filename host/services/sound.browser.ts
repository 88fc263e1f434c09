import type { SoundOutput, Voice } from './sound.ts'

/** Volume changes ramp over this time, s, to avoid a click. */
const VOLUME_RAMP_S = 0.02
/**
 * A piece of music lasts whole seconds. Its file also holds a quarter of a second of the loops before and after,
 * since browsers differ in how much of an MP3's silent ends they cut off. It loops between them.
 */
const MUSIC_MARGIN = 0.25
/** An effect is not heard when its file comes later than this after its moment, ms. */
const MAX_DELAY = 1000
/** Voice clips of players. They are long and heard once or twice, so they are not kept in memory. */
const VOICE = /^(temp|https?):/

/** Downloads a file, however long the network is away, unless it `givesUp`. */
type Download = (address: string, givesUp: boolean) => Promise<Response>

/** Web Audio output. Browsers block audio until the first touch: then music and looping sounds begin. */
export class BrowserSound implements SoundOutput {
  #context = new AudioContext()
  /** All sound passes through this node, so that a film can record it. */
  readonly #output = this.#context.createGain()
  #buffers = new Map<string, Promise<AudioBuffer | null>>()
  readonly #download: Download
  readonly #shown: Promise<void>
  /** Sounds that begin at the first touch. */
  #onUnlock = new Set<() => void>()

  /** `shown` resolves with the first picture of the game, which no sound may hold up. */
  constructor(download: Download, shown: Promise<void>) {
    this.#download = download
    this.#shown = shown
    this.#output.connect(this.#context.destination)
    this.#context.onstatechange = () => {
      if (this.#context.state !== 'running') return
      const pending = [...this.#onUnlock]
      this.#onUnlock.clear()
      for (const begin of pending) begin()
    }
  }

  /** Called at each touch and key: browsers allow audio only after a user gesture. */
  unlock() {
    if (this.#context.state !== 'running') this.#context.resume().catch(() => {})
  }

  /** The sound of the game as a track for a film. Null while the browser keeps the game silent. */
  listen() {
    if (this.#context.state !== 'running') return null
    const tap = this.#context.createMediaStreamDestination()
    this.#output.connect(tap)
    return { track: tap.stream.getAudioTracks()[0], stop: () => this.#output.disconnect(tap) }
  }

  load(address: string) {
    void this.#shown.then(() => this.#buffer(address))
  }

  #buffer(address: string) {
    const known = this.#buffers.get(address)
    if (known) return known
    const buffer = this.#fetch(address)
    if (!VOICE.test(address)) this.#buffers.set(address, buffer)
    return buffer
  }

  async #fetch(address: string) {
    try {
      const answer = await this.#download(address, VOICE.test(address))
      return await this.#context.decodeAudioData(await answer.arrayBuffer())
    } catch {
      return null
    }
  }

  start(address: string, sound: { volume: number; loop: number }, ended: () => void): Voice {
    const load = () => this.#buffer(address)
    const isEffect = sound.loop === 1 && !VOICE.test(address)
    const late = () => new Promise<null>(give => setTimeout(give, MAX_DELAY, null))
    return this.#play(isEffect ? () => Promise.race([load(), late()]) : load, sound, 0, ended)
  }

  /** Plays a piece of music. Its file is fetched when it can be heard, and not kept for later. */
  startMusic(address: string, loop: number, volume: number): Voice {
    const sound = { volume, loop: loop === 1 ? 1 : -1 }
    return this.#play(
      () => this.#shown.then(() => this.#fetch(address)),
      sound,
      MUSIC_MARGIN,
      () => {},
    )
  }

  #play(
    load: () => Promise<AudioBuffer | null>,
    sound: { volume: number; loop: number },
    margin: number,
    ended: () => void,
  ): Voice {
    const context = this.#context
    const gain = this.#gain(sound.volume)
    let node: AudioBufferSourceNode | null = null
    let buffer: AudioBuffer | null = null
    /** Seconds that were played before the last pause. */
    let played = 0
    /** Time at which the sound went on, s. */
    let since = 0
    let state: 'playing' | 'paused' | 'over' = 'playing'

    const over = () => {
      if (state === 'over') return
      state = 'over'
      this.#onUnlock.delete(begin)
      this.#onUnlock.delete(loadAndPlay)
      node?.stop()
      gain.disconnect()
    }
    const begin = () => {
      if (!buffer || state !== 'playing') return
      const loopLength = margin ? Math.floor(buffer.duration) : buffer.duration
      node = context.createBufferSource()
      node.buffer = buffer
      node.loop = sound.loop !== 1
      node.loopStart = margin
      node.loopEnd = margin + loopLength
      node.connect(gain)
      node.onended = event => {
        if (event.target !== node || state !== 'playing') return
        over()
        ended()
      }
      since = context.currentTime
      node.start(0, played < margin ? played : margin + ((played - margin) % loopLength))
      if (sound.loop > 1) node.stop(since + loopLength * sound.loop - played)
    }
    const loadAndPlay = () => {
      load().then(loaded => {
        buffer = loaded
        if (buffer && context.state === 'running') begin()
        else if (buffer && sound.loop < 0) this.#onUnlock.add(begin)
        else if (state !== 'over') {
          // The file is missing, or the sound was due before the first touch: it counts as played.
          over()
          ended()
        }
      })
    }
    if (margin && context.state !== 'running') this.#onUnlock.add(loadAndPlay)
    else loadAndPlay()
    return {
      setVolume: volume => this.#rampVolume(gain, volume),
      pause: () => {
        if (state !== 'playing') return
        state = 'paused'
        if (node) played += context.currentTime - since
        node?.stop()
        node = null
      },
      resume: () => {
        if (state !== 'paused') return
        state = 'playing'
        begin()
      },
      stop: over,
    }
  }

  #gain(volume: number) {
    const gain = this.#context.createGain()
    gain.gain.value = volume
    gain.connect(this.#output)
    return gain
  }

  #rampVolume(gain: GainNode, volume: number) {
    const now = this.#context.currentTime
    gain.gain.cancelScheduledValues(now)
    gain.gain.setValueAtTime(gain.gain.value, now)
    gain.gain.linearRampToValueAtTime(volume, now + VOLUME_RAMP_S)
  }
}
