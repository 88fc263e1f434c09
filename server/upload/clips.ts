import { limits } from '../limits.ts'

/** Largest number of chunks in a file that are read. A recording has only a few. */
const MAX_PARTS = 100

/** The samples of a clip with a new header. Undefined if it is not a WAV file with 16-bit PCM. */
export function storedClip(file: Buffer): Uint8Array[] | undefined {
  if (!/^RIFF.{4}WAVE$/s.test(file.toString('latin1', 0, 12))) return undefined
  let format: { channels: number; rate: number } | undefined
  for (let at = 12, parts = 0; at + 8 <= file.length && parts < MAX_PARTS; parts++) {
    const name = file.toString('latin1', at, at + 4)
    const length = file.readUInt32LE(at + 4)
    const body = at + 8
    if (name === 'fmt ' && length >= 16 && body + 16 <= file.length) {
      const [coding, channels, bits] = [0, 2, 14].map(offset => file.readUInt16LE(body + offset))
      const rate = file.readUInt32LE(body + 4)
      if (coding !== 1 || bits !== 16 || channels < 1 || channels > 2 || rate < 8000 || rate > 48_000)
        return undefined
      format = { channels, rate }
    }
    if (name === 'data') {
      if (!format) return undefined
      const frame = 2 * format.channels
      // If a recording was interrupted, its header may name a length that the file does not have.
      const size = Math.floor(Math.min(length, file.length - body) / frame) * frame
      if (size === 0 || size > limits.upload.clipSeconds * format.rate * frame) return undefined
      return [clipHeader(format.channels, format.rate, size), file.subarray(body, body + size)]
    }
    at = body + length + (length % 2)
  }
  return undefined
}

export function clipHeader(channels: number, rate: number, size: number): Uint8Array {
  const file = Buffer.alloc(44)
  file.write('RIFF', 0)
  file.writeUInt32LE(36 + size, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(channels, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * channels * 2, 28)
  file.writeUInt16LE(channels * 2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(size, 40)
  return file
}
