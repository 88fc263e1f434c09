/** More parts than any picture of a player has: thousands of frames, or of tiny chunks, only cost time and memory. */
const MAX = { frames: 1000, parts: 100_000, jpegParts: 1000, scans: 100 }

const nameAt = (bytes: Buffer, at: number) => bytes.toString('latin1', at, at + 4)

/** Texts and colour profiles in a PNG may be packed, and fill the memory when they are read. */
function pngWithoutPacked(png: Buffer): Buffer | undefined {
  let end = 8
  let parts = 0
  for (let at = 8; at + 12 <= png.length; parts++) {
    const next = at + 12 + png.readUInt32BE(at)
    if (parts > MAX.parts) return undefined
    if (!['tEXt', 'zTXt', 'iTXt', 'iCCP'].includes(nameAt(png, at + 4))) {
      png.copyWithin(end, at, next)
      end += Math.min(next, png.length) - at
    }
    at = next
  }
  return png.subarray(0, end)
}

/** The decoder keeps each part, however small, and goes through the whole picture for each scan. */
function hasFewJpegParts(jpeg: Buffer): boolean {
  let [parts, scans] = [0, 0]
  for (let at = jpeg.indexOf(0xff, 2); at >= 0 && at + 4 <= jpeg.length; at = jpeg.indexOf(0xff, at)) {
    const code = jpeg[at + 1]
    if (code === 0xff) at++
    // Nothing, a restart or another single byte: these come within a scan.
    else if (code <= 0x01 || (code >= 0xd0 && code <= 0xd8)) at += 2
    else if (code === JPEG.end) return true
    else {
      if (code === JPEG.scan) scans++
      if (++parts > MAX.jpegParts || scans > MAX.scans) return false
      at += 2 + jpeg.readUInt16BE(at + 2)
    }
  }
  return true
}
const JPEG = { scan: 0xda, end: 0xd9 }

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
  if (head === '\x89PNG') return pngWithoutPacked(bytes)
  if (head.startsWith('\xff\xd8')) return hasFewJpegParts(bytes) ? bytes : undefined
  if (head === 'GIF8') return hasFewGifFrames(bytes) ? bytes : undefined
  if (head === 'RIFF') return hasFewWebpFrames(bytes) ? bytes : undefined
  return bytes
}
