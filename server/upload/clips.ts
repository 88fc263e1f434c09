export const MAX_CLIP_BYTES = 12_000_000
const MAX_SECONDS = 125
/** Parts of a file that are looked at; a recording has a handful. */
const MAX_PARTS = 100

/**
 * A clip's samples under a new header, or nothing when it is no WAV file of 16-bit PCM. It comes and goes in blocks:
 * joining them would take time and twice the memory.
 */
export function storedClip(blocks: readonly Uint8Array[]): Uint8Array[] | undefined {
  const end = totalLength(blocks)
  const read = (from: number, to: number) => Buffer.concat(span(blocks, from, Math.min(to, end)))
  if (end < 44 || !/^RIFF.{4}WAVE$/s.test(read(0, 12).toString('latin1'))) return undefined
  let format: { channels: number; rate: number } | undefined
  for (let at = 12, parts = 0; at + 8 <= end && parts < MAX_PARTS; parts++) {
    const body = at + 8
    const part = read(at, body + 16)
    const name = part.toString('latin1', 0, 4)
    const length = part.readUInt32LE(4)
    if (name === 'fmt ' && length >= 16 && part.length === 24) {
      const [coding, channels, bits] = [0, 2, 14].map(offset => part.readUInt16LE(8 + offset))
      const rate = part.readUInt32LE(12)
      if (coding !== 1 || bits !== 16 || channels < 1 || channels > 2 || rate < 8000 || rate > 48_000)
        return undefined
      format = { channels, rate }
    }
    if (name === 'data') {
      if (!format) return undefined
      const frame = 2 * format.channels
      // Recorders that were cut short leave a length that the file does not have.
      const size = Math.floor(Math.min(length, end - body) / frame) * frame
      if (size === 0 || size > MAX_SECONDS * format.rate * frame) return undefined
      return [clipHeader(format.channels, format.rate, size), ...span(blocks, body, body + size)]
    }
    at = body + length + (length % 2)
  }
  return undefined
}

export const totalLength = (pieces: readonly Uint8Array[]) =>
  pieces.reduce((sum, { length }) => sum + length, 0)

/** The bytes between two places. */
function span(blocks: readonly Uint8Array[], from: number, to: number): Uint8Array[] {
  let at = 0
  return blocks.flatMap(block => {
    const start = at
    at += block.length
    return start < to && at > from ? [block.subarray(Math.max(0, from - start), to - start)] : []
  })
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
