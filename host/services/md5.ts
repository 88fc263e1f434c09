/**
 * Pads the UTF-8 bytes to whole 64-byte blocks, folds each block into four running 32-bit words,
 * and prints these as little-endian hex. The blocks must go in order, as each starts from the sums
 * left by the one before.
 */
const SHIFTS = [7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21]
/**
 * Values from 2 ** 31 up wrap to negative ones, which keeps their bits.
 */
const SINES = Int32Array.from({ length: 64 }, (_, i) => Math.floor(Math.abs(Math.sin(i + 1)) * 2 ** 32))

/** MD5 of the UTF-8 text, as 32 lower-case hex digits; "" for "". */
export function md5(text: string): string {
  if (!text) return ''
  const bytes = new TextEncoder().encode(text)
  // Leaves room for the 0x80 mark and eight length bytes: 55 bytes fit in 64, 56 need 128.
  const padded = new Uint8Array(((bytes.length + 8) >> 6) * 64 + 64)
  padded.set(bytes)
  padded[bytes.length] = 0x80
  const view = new DataView(padded.buffer)
  view.setUint32(padded.length - 8, bytes.length << 3, true)
  view.setUint32(padded.length - 4, Math.floor(bytes.length / 2 ** 29), true)

  const sum = new Int32Array([0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476])
  for (let at = 0; at < padded.length; at += 64) addBlock(sum, view, at)
  const out = new DataView(new ArrayBuffer(16))
  sum.forEach((word, i) => {
    out.setInt32(i * 4, word, true)
  })
  return Array.from(new Uint8Array(out.buffer), byte => byte.toString(16).padStart(2, '0')).join('')
}

function addBlock(sum: Int32Array, block: DataView, at: number) {
  let [a, b, c, d] = sum as unknown as [number, number, number, number]
  for (let i = 0; i < 64; i++) {
    const round = i >> 4
    const mix =
      round === 0
        ? (b & c) | (~b & d)
        : round === 1
          ? (d & b) | (~d & c)
          : round === 2
            ? b ^ c ^ d
            : c ^ (b | ~d)
    // The index is cut to its low four bits below: i = 17 gives 86, so word 6.
    const word = round === 0 ? i : round === 1 ? 5 * i + 1 : round === 2 ? 3 * i + 5 : 7 * i
    const turned = (a + mix + SINES[i]! + block.getInt32(at + (word & 15) * 4, true)) | 0
    const shift = SHIFTS[round * 4 + (i & 3)]!
    a = d
    d = c
    c = b
    // The shift >>> fills with zeros, so that a negative word rotates correctly too.
    b = (b + ((turned << shift) | (turned >>> (32 - shift)))) | 0
  }
  sum[0]! += a
  sum[1]! += b
  sum[2]! += c
  sum[3]! += d
}
