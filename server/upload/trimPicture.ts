/** More parts than any picture of a player has: thousands of frames, or of tiny chunks, only cost time and memory. */
const MAX = { frames: 1000, parts: 100_000 }

const nameAt = (bytes: Buffer, at: number) => bytes.toString('latin1', at, at + 4)

/** Texts in a PNG may be packed, and fill the memory when they are read. */
function pngWithoutTexts(png: Buffer): Buffer | undefined {
  let end = 8
  let parts = 0
  for (let at = 8; at + 12 <= png.length; parts++) {
    const next = at + 12 + png.readUInt32BE(at)
    if (parts > MAX.parts) return undefined
    if (!['tEXt', 'zTXt', 'iTXt'].includes(nameAt(png, at + 4))) {
      png.copyWithin(end, at, next)
      end += Math.min(next, png.length) - at
    }
    at = next
  }
  return png.subarray(0, end)
}

function hasFewGifFrames(gif: Buffer): boolean {
  const tableSize = (flags: number) => (flags & 0x80 ? 3 << ((flags & 7) + 1) : 0)
  let at = 13 + tableSize(gif[10])
  let [frames, parts] = [0, 0]
  while (gif[at] === 0x21 || gif[at] === 0x2c) {
    if (gif[at] === 0x21) at += 2
    else {
      if (++frames > MAX.frames) return false
      at += 11 + tableSize(gif[at + 9])
    }
    for (; gif[at] > 0; at += 1 + gif[at]) if (++parts > MAX.parts) return false
    at++
  }
  return true
}

function hasFewWebpFrames(webp: Buffer): boolean {
  let [frames, parts] = [0, 0]
  for (let at = 12; at + 8 <= webp.length; at += 8 + 2 * Math.ceil(webp.readUInt32LE(at + 4) / 2)) {
    if (nameAt(webp, at) === 'ANMF') frames++
    if (frames > MAX.frames || ++parts > MAX.parts) return false
  }
  return true
}

/** An upload as it may be given to the decoder, or nothing when it is made to be expensive. May change the bytes. */
export function trimPicture(bytes: Buffer): Buffer | undefined {
  const head = nameAt(bytes, 0)
  if (head === '\x89PNG') return pngWithoutTexts(bytes)
  if (head === 'GIF8') return hasFewGifFrames(bytes) ? bytes : undefined
  if (head === 'RIFF') return hasFewWebpFrames(bytes) ? bytes : undefined
  return bytes
}
