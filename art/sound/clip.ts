/** Sample rate of a finished sound, Hz. */
export const RATE = 22_050
/** Sounds are made at four times that rate: contacts last only some tenths of a millisecond. */
const OVER = 4
const FINE = RATE * OVER
/** -6 dB: the game plays some sounds at double strength. */
export const PEAK = 0.5

/** Numbers from -1 to 1, the same for the same seed. */
export function seeded(seed: number) {
  let s = seed
  return () => {
    s = (Math.imul(s ^ (s >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0
    return ((s ^ (s >>> 13)) >>> 0) / 2 ** 31 - 1
  }
}

interface Noise {
  /** Middle of the band, Hz; may move with the time since the start. */
  f: number | ((x: number) => number)
  /** Sharpness of the band. */
  q: number
  /** Seconds to 1/e. */
  tau: number
  gain: number
  seed?: number
  /** Seconds to full strength. */
  rise?: number
}

/** A sound being synthesized. Times in seconds, frequencies in Hz. The tail of a loop wraps around to its start. */
export class Clip {
  readonly #fine: Float64Array
  #room = { level: 0, tau: 0, dark: 0 }

  constructor(
    readonly seconds: number,
    readonly loops = false,
  ) {
    this.#fine = new Float64Array(Math.round(seconds * RATE) * OVER)
  }

  add(at: number, seconds: number, wave: (x: number) => number): this {
    const { length } = this.#fine
    const start = Math.round(at * FINE)
    const count = Math.round(seconds * FINE)
    for (let i = 0; i < count; i++) {
      if (!this.loops && start + i >= length) break
      this.#fine[(start + i) % length] += wave(i / FINE)
    }
    return this
  }

  /** A damped sine: `tau` seconds to 1/e. It may start higher by `bend` and fall within 20 ms. */
  mode(at: number, f: number, tau: number, gain: number, bend = 0, rise = 0.0003): this {
    let phase = 0
    return this.add(at, tau * 8, x => {
      phase += (2 * Math.PI * f * (1 + bend * Math.exp(-x / 0.02))) / FINE
      return gain * Math.sin(phase) * Math.exp(-x / tau) * Math.min(1, x / rise)
    })
  }

  /** Two bodies touch for some seconds: the air gets the derivative of a half sine. */
  hit(at: number, seconds: number, gain: number): this {
    return this.add(
      at,
      seconds,
      x => gain * Math.sin((2 * Math.PI * x) / seconds) * Math.sin((Math.PI * x) / seconds),
    )
  }

  noise(at: number, { f, q, tau, gain, seed = 1, rise = 0.0005 }: Noise): this {
    const next = seeded(seed)
    let low = 0
    let band = 0
    return this.add(at, rise + tau * 7, x => {
      const g = Math.tan((Math.PI * (typeof f === 'number' ? f : f(x))) / FINE)
      const high = (next() - low - (1 / q + g) * band) / (1 + g / q + g * g)
      const middle = band + g * high
      band = middle + g * high
      const bottom = low + g * middle
      low = bottom + g * middle
      const strength = x < rise ? Math.sin((Math.PI / 2) * (x / rise)) ** 2 : Math.exp(-(x - rise) / tau)
      return ((gain * 6) / q) * middle * strength
    })
  }

  /** Soft clipping. */
  press(drive: number): this {
    this.#fine.forEach((v, i) => {
      this.#fine[i] = Math.tanh(v * drive)
    })
    return this
  }

  /** Reverb; `dark` from 0 to 1 damps the highs. */
  room(level: number, tau: number, dark = 0.5): this {
    this.#room = { level, tau, dark }
    return this
  }

  /** The finished samples, -0.5 to 0.5. */
  render(): Float64Array {
    const out = this.#echo(this.#thin())
    if (!this.loops) for (let i = 0; i < 220 && i < out.length; i++) out[out.length - 1 - i] *= i / 220
    const top = out.reduce((peak, v) => Math.max(peak, Math.abs(v)), 0)
    return out.map(v => (v / top) * PEAK)
  }

  /** Low-pass filters, then downsamples by four. */
  #thin() {
    const fine = this.#fine
    const taps = 127
    const middle = (taps - 1) / 2
    const cut = 0.92 / OVER
    const filter = Float64Array.from({ length: taps }, (_, i) => {
      const k = i - middle
      const sinc = k ? Math.sin(Math.PI * cut * k) / (Math.PI * k) : cut
      return sinc * (0.54 - 0.46 * Math.cos((2 * Math.PI * i) / (taps - 1)))
    })
    return new Float64Array(fine.length / OVER).map((_, i) => {
      let sum = 0
      for (let k = 0; k < taps; k++) {
        const at = i * OVER + k - middle
        sum += filter[k] * ((this.loops ? fine.at(at % fine.length) : fine[at]) ?? 0)
      }
      return sum
    })
  }

  #echo(dry: Float64Array) {
    const { level, tau, dark } = this.#room
    if (!level) return dry
    const next = seeded(77)
    const { length } = dry
    const wet = new Float64Array(length)
    for (let t = 0.004; t < tau * 5; t += 0.0004 + 0.0006 * Math.abs(next()) + 0.002 * Math.exp(-t / 0.01)) {
      const delay = Math.round(t * RATE)
      const gain = level * Math.sign(next()) * Math.exp(-t / tau)
      for (let i = 0; i < length; i++) {
        if (!this.loops && i + delay >= length) break
        wet[(i + delay) % length] += gain * dry[i]
      }
    }
    // A loop's filter has to know its end before it begins.
    let soft = 0
    for (const v of this.loops ? wet.slice(-2000) : []) soft += (v - soft) * (1 - dark)
    return dry.map((v, i) => {
      soft += (wet[i] - soft) * (1 - dark)
      return v + soft
    })
  }
}

/** A WAV file with one channel of 16 bits. */
export function wave(samples: Float64Array): Buffer {
  const file = Buffer.alloc(44 + samples.length * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + samples.length * 2, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  samples.forEach((v, i) => {
    file.writeInt16LE(Math.round(v * 32_767), 44 + i * 2)
  })
  return file
}
