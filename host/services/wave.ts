/** Samples a second of voice clips. */
export const VOICE_RATE = 16_000

/** A WAV file with one channel of 16 bits. */
export function waveFile(samples: Int16Array, rate = VOICE_RATE): Uint8Array<ArrayBuffer> {
  const file = new DataView(new ArrayBuffer(44 + samples.length * 2))
  const text = (at: number, word: string) => {
    for (let i = 0; i < 4; i++) file.setUint8(at + i, word.charCodeAt(i))
  }
  text(0, 'RIFF')
  // Counts the bytes after this field: 44 of header less the first 8, plus two for each sample.
  file.setUint32(4, 36 + samples.length * 2, true)
  text(8, 'WAVE')
  text(12, 'fmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, rate, true)
  // Bytes a second, which must follow the rate: 16000 samples make 32000.
  file.setUint32(28, rate * 2, true)
  file.setUint16(32, 2, true)
  file.setUint16(34, 16, true)
  text(36, 'data')
  file.setUint32(40, samples.length * 2, true)
  samples.forEach((sample, i) => {
    // WAV samples are little-endian; copying the array's memory would keep the machine's own byte
    // order.
    file.setInt16(44 + i * 2, sample, true)
  })
  return new Uint8Array(file.buffer)
}
