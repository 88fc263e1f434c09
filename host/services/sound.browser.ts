import type { SoundOutput, Voice } from './sound.ts'

/** Volumes glide over this time, s, so that a step is not heard as a click. */
const GLIDE = 0.02
/**
 * A piece of music lasts whole seconds. Its file also holds a quarter of a second of the rounds before and after,
 * since browsers differ in how much of an MP3's silent ends they cut off. Between them it goes round.
 */
const MUSIC_MARGIN = 0.25

/** Makes sounds heard. Browsers keep still until the first touch: then the track and endless sounds begin. */
export class BrowserSound implements SoundOutput {
  #context = new AudioContext()
  #buffers = new Map<string, Promise<AudioBuffer | null>>()
  #urlOf: (address: string) => string | null
  readonly #shown: Promise<void>
  /** What begins at the first touch. */
  #wanted = new Set<() => void>()

  /** `shown`: the first picture of the game, which no sound may hold up. */
  constructor(urlOf: (address: string) => string | null, shown: Promise<void>) {
    this.#urlOf = urlOf
    this.#shown = shown
    this.#context.onstatechange = () => {
      if (this.#context.state !== 'running') return
      const wanted = [...this.#wanted]
      this.#wanted.clear()
      for (const begin of wanted) begin()
    }
  }

  /** Called at each touch and key: only then may a page begin to be heard. */
  unlock() {
    if (this.#context.state !== 'running') this.#context.resume().catch(() => {})
  }

  load(address: string) {
    void this.#shown.then(() => this.#buffer(address))
  }

  #buffer(address: string) {
    const known = this.#buffers.get(address)
    if (known) return known
    const buffer = this.#fetch(address)
    // Voice clips are long, and heard once or twice.
    if (!/^(temp|https?):/.test(address)) this.#buffers.set(address, buffer)
    return buffer
  }

  async #fetch(address: string) {
    const url = this.#urlOf(address)
    try {
      const answer = url ? await fetch(url) : null
      return answer?.ok ? await this.#context.decodeAudioData(await answer.arrayBuffer()) : null
    } catch {
      return null
    }
  }

  start(address: string, sound: { volume: number; loop: number }, ended: () => void): Voice {
    return this.#play(() => this.#buffer(address), sound, 0, ended)
  }

  /** A long piece is fetched when it can be heard, and not kept for later. */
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
    /** Seconds already played, and since when it goes on. */
    let played = 0
    let since = 0
    let state: 'playing' | 'paused' | 'over' = 'playing'

    const over = () => {
      if (state === 'over') return
      state = 'over'
      this.#wanted.delete(begin)
      this.#wanted.delete(bring)
      node?.stop()
      gain.disconnect()
    }
    const begin = () => {
      if (!buffer || state !== 'playing') return
      const round = margin ? Math.floor(buffer.duration) : buffer.duration
      node = context.createBufferSource()
      node.buffer = buffer
      node.loop = sound.loop !== 1
      node.loopStart = margin
      node.loopEnd = margin + round
      node.connect(gain)
      node.onended = event => {
        if (event.target !== node || state !== 'playing') return
        over()
        ended()
      }
      since = context.currentTime
      node.start(0, played < margin ? played : margin + ((played - margin) % round))
      if (sound.loop > 1) node.stop(since + round * sound.loop - played)
    }
    const bring = () => {
      load().then(loaded => {
        buffer = loaded
        if (buffer && context.state === 'running') begin()
        else if (buffer && sound.loop < 0) this.#wanted.add(begin)
        else if (state !== 'over') {
          // Missing, or asked for before the first touch: it counts as played.
          over()
          ended()
        }
      })
    }
    if (margin && context.state !== 'running') this.#wanted.add(bring)
    else bring()
    return {
      setVolume: volume => this.#glide(gain, volume),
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
    gain.connect(this.#context.destination)
    return gain
  }

  #glide(gain: GainNode, volume: number) {
    const now = this.#context.currentTime
    gain.gain.cancelScheduledValues(now)
    gain.gain.setValueAtTime(gain.gain.value, now)
    gain.gain.linearRampToValueAtTime(volume, now + GLIDE)
  }
}
