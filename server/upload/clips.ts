export const MAX_CLIP_BYTES = 12_000_000
const MAX_SECONDS = 125
/** Parts of a file that are looked at; a recording has a handful. */
const MAX_PARTS = 100

/** A clip's samples under a new header, or nothing when it is no WAV file of 16-bit PCM. */
export function storedClip(bytes: Uint8Array): Uint8Array | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const name = (at: number) => String.fromCharCode(...bytes.subarray(at, at + 4))
  if (bytes.length < 44 || name(0) !== 'RIFF' || name(8) !== 'WAVE') return undefined
  let format: { channels: number; rate: number } | undefined
  for (let at = 12, parts = 0; at + 8 <= bytes.length && parts < MAX_PARTS; parts++) {
    const length = view.getUint32(at + 4, true)
    const body = at + 8
    if (name(at) === 'fmt ' && length >= 16 && body + 16 <= bytes.length) {
      const [coding, channels, bits] = [0, 2, 14].map(offset => view.getUint16(body + offset, true))
      const rate = view.getUint32(body + 4, true)
      if (coding !== 1 || bits !== 16 || channels < 1 || channels > 2 || rate < 8000 || rate > 48_000)
        return undefined
      format = { channels, rate }
    }
    if (name(at) === 'data') {
      if (!format) return undefined
      const frame = 2 * format.channels
      // Recorders that were cut short leave a length that the file does not have.
      const size = Math.floor(Math.min(length, bytes.length - body) / frame) * frame
      if (size === 0 || size > MAX_SECONDS * format.rate * frame) return undefined
      return clip(format.channels, format.rate, bytes.subarray(body, body + size))
    }
    at = body + length + (length % 2)
  }
  return undefined
}

export function clip(channels: number, rate: number, samples: Uint8Array): Uint8Array {
  const file = Buffer.alloc(44 + samples.length)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + samples.length, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(channels, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * channels * 2, 28)
  file.writeUInt16LE(channels * 2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length, 40)
  file.set(samples, 44)
  return file
}
