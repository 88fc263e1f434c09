/*
 * Stands in for audio output by recording each started sound in a list and timing its end on the
 * given clock. `start` works out the length from the file behind the address, then sets a timeout
 * that pausing, resuming and stopping clear or renew. Music is listed too, but gets no timer and
 * reports no end.
 */
import { readFileSync } from 'node:fs'
import { resolveAddress } from './addresses.ts'
import type { Clock } from './clock.ts'
import type { Files } from './files.ts'
import type { SoundOutput, Voice } from './sound.ts'

export interface PlayedSound {
  address: string
  /** 256 is the file as it is; 0 in a closed group. */
  volume: number
  group: number
  tick: number
  /** Times it plays; -1 without end. */
  loop: number
  /** Set for the music track. */
  music?: true
}

/** Nothing is heard: sounds are listed, and end after the length of their file. */
export function silentOutput(
  clock: Clock,
  files: Files,
  folder: string,
): SoundOutput & { sounds: PlayedSound[] } {
  const sounds: PlayedSound[] = []
  const lengths = new Map<string, number>()
  const lengthOf = (address: string) => {
    const known = lengths.get(address)
    if (known !== undefined) return known
    const place = resolveAddress(files.localOf(address), () => false)
    const file =
      place?.kind === 'package'
        ? read(`${folder}/${place.path}`)
        : place?.kind === 'device'
          ? (files.find(place.name)?.bytes ?? null)
          : null
    const length = file ? waveLength(file) : 0
    // Zero is kept as well, so a file that is missing or no WAV is looked up once per address.
    lengths.set(address, length)
    return length
  }

  return {
    sounds,
    load() {},
    start(address, { volume, loop, group }, ended) {
      const sound: PlayedSound = { address, volume: volume * 256, group, tick: clock.tick, loop }
      sounds.push(sound)
      const timer = {}
      // A clip of 1500 ms that plays 3 times lasts 4500 ms. For an endless sound the value goes
      // unused, since `resume` sets no timeout when `loop` is negative.
      let left = lengthOf(address) * Math.max(1, loop)
      let since = 0
      const resume = () => {
        if (since) return
        since = clock.elapsed
        if (loop >= 0) clock.setTimeout(left, ended, timer, timer)
      }
      resume()
      return {
        setVolume: now => {
          sound.volume = now * 256
        },
        pause: () => {
          // With 4500 ms left, a sound that went on at 2000 and pauses at 3000 keeps 3500 ms for
          // the next `resume`.
          if (since) left = Math.max(0, left - (clock.elapsed - since))
          since = 0
          clock.clearForm(timer)
        },
        resume,
        stop: () => clock.clearForm(timer),
      }
    },
    startMusic(address, loop, volume): Voice {
      const sound: PlayedSound = {
        address,
        volume: volume * 256,
        group: -1,
        tick: clock.tick,
        loop,
        music: true,
      }
      sounds.push(sound)
      return {
        setVolume: now => {
          sound.volume = now * 256
        },
        pause() {},
        resume() {},
        stop() {},
      }
    },
  }
}

function read(path: string) {
  try {
    return readFileSync(path)
  } catch {
    return null
  }
}

/** Length of a WAV file in ms; 0 for other kinds. */
function waveLength(bytes: Uint8Array): number {
  // The array may be a window into a larger buffer, hence the offset and length; the bytes are not
  // copied.
  const file = Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length)
  if (file.toString('latin1', 0, 4) !== 'RIFF') return 0
  let rate = 0
  // Chunks follow the 12-byte RIFF header, each with a 4-byte name and a 4-byte size before its
  // content.
  for (let at = 12; at + 8 <= file.length; ) {
    const name = file.toString('latin1', at, at + 4)
    const size = file.readUInt32LE(at + 4)
    // This field is the byte rate, not the sample rate: 48000 bytes of data at 32000 bytes per
    // second make 1500 ms.
    if (name === 'fmt ') rate = file.readUInt32LE(at + 16)
    if (name === 'data') return rate ? (Math.min(size, file.length - at - 8) / rate) * 1000 : 0
    // Chunks are padded to an even length, and the size field does not count the padding byte.
    at += 8 + size + (size & 1)
  }
  return 0
}
