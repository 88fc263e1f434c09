import sharp from 'sharp'
import { trimPicture } from './trimPicture.ts'

export type PictureKind = 'avt' | 'wal' | 'cht' | 'nte'
export const MAX_PICTURE_BYTES = 15_000_000
/** Of an upload; the page scales larger pictures down before it sends them. */
const MAX_PIXELS = 16_777_216
/** Of its longer side: some lines wait in memory together. */
const MAX_LENGTH = 8192
/** Of a stored picture and of its copies, pixels. */
const MAX_SIDE = 2048

const square = (side: number) => ({ width: side, height: side, fit: 'cover' }) as const
/** A length for the shorter side; the longer one follows up to `MAX_SIDE`, both rounded down. */
const shorter =
  (length: number, share = 1) =>
  ({ width, height }: { width: number; height: number }) => {
    const scale = Math.min(length / Math.min(width, height), MAX_SIDE / Math.max(width, height))
    const side = (pixels: number) => Math.max(1, Math.floor(Math.floor(pixels * scale + 1e-9) * share))
    return { width: side(width), height: side(height), fit: 'fill' } as const
  }

const heads = [512, 256, 128, 64].map(side => [`_${side}`, () => square(side)] as const)
const copies = {
  avt: heads,
  wal: heads,
  cht: [['_128', shorter(256)]],
  nte: [
    ['_640', shorter(640)],
    ['_80', shorter(640, 1 / 8)],
  ],
} as const satisfies Record<PictureKind, unknown>

/** JPEG, PNG, GIF and WebP by their first bytes. Nothing else reaches the decoder. */
function isPicture(bytes: Uint8Array): boolean {
  const at = (from: number, text: string) =>
    Buffer.from(bytes.subarray(from, from + text.length)).equals(Buffer.from(text, 'latin1'))
  return at(0, '\xff\xd8\xff') || at(0, '\x89PNG') || at(0, 'GIF8') || (at(0, 'RIFF') && at(8, 'WEBP'))
}

/**
 * Pixels of an upload, 0 when it is no usable picture. Those of 16 bits a colour count six times, those of a WebP and
 * those that come in several passes four times, and those of a GIF twice: they take as much more memory.
 */
export async function pixelsOf(bytes: Uint8Array): Promise<number> {
  if (!isPicture(bytes)) return 0
  const { width, height, depth, isProgressive, format } = await sharp(bytes)
    .metadata()
    .catch(() => ({ width: 0, height: 0, depth: 'uchar', isProgressive: false, format: '' }))
  const memory = format === 'webp' || isProgressive ? 4 : format === 'gif' ? 2 : 1
  const pixels = width * height * (depth === 'uchar' ? 1 : 6) * memory
  return pixels > MAX_PIXELS || Math.max(width, height) > MAX_LENGTH ? 0 : pixels
}

/**
 * The pictures to store for an upload, by the ending of their names: decoded, turned upright, on white and written
 * again, so that nothing but the picture itself is left. Nothing when it is no usable picture.
 */
export async function storedPictures(
  kind: PictureKind,
  upload: Buffer,
): Promise<Map<string, Buffer> | undefined> {
  const bytes = trimPicture(upload)
  if (!bytes || (await pixelsOf(bytes)) === 0) return undefined
  try {
    const { data, info } = await sharp(bytes, {
      limitInputPixels: MAX_PIXELS,
      failOn: 'error',
      // A colour profile of some megabytes can fill the memory. Pictures from the page have none.
      ignoreIcc: true,
    })
      .rotate()
      .flatten({ background: 'white' })
      .resize({ width: MAX_SIDE, height: MAX_SIDE, fit: 'inside', withoutEnlargement: true })
      .toColourspace('srgb')
      .removeAlpha()
      .raw()
      .toBuffer({ resolveWithObject: true })
    const picture = () =>
      sharp(data, { raw: { width: info.width, height: info.height, channels: info.channels } })
    // The best coding would make it 4 % smaller, but takes twice the memory of the whole picture.
    const jpeg = { quality: 88, optimiseCoding: false }
    const pictures = new Map([['', await picture().jpeg(jpeg).toBuffer()]])
    for (const [tag, size] of copies[kind]) {
      pictures.set(tag, await picture().resize(size(info)).jpeg({ quality: 85 }).toBuffer())
    }
    return pictures
  } catch {
    return undefined
  }
}

export const pictureTags = (kind: string): string[] =>
  Object.hasOwn(copies, kind) ? ['', ...copies[kind as PictureKind].map(([tag]) => tag)] : []
