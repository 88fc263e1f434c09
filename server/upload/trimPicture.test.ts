/*
 * Builds small real pictures with sharp, swells them with packed chunks, repeated parts or many
 * frames, and checks what `trimPicture` makes of them. Ordinary pictures must come back byte for
 * byte, and swollen PNGs must shrink to the original. The other formats must give undefined above
 * their limits.
 */
import { deflateSync } from 'node:zlib'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { trimPicture } from './trimPicture.ts'

const create = { width: 8, height: 8, channels: 3, background: 'red' } as const

test.each(['zTXt', 'iCCP'])('a PNG loses its %s, and nothing of the picture', async name => {
  const png = await sharp({ create }).png().toBuffer()
  const text = deflateSync(Buffer.alloc(1_000_000))
  // Chunk length and name. The 3 counts the bytes "a\0\0" before the packed data: a keyword, its
  // end and the compression method.
  const head = Buffer.alloc(8)
  head.writeUInt32BE(text.length + 3)
  head.write(name, 4)
  // After the chunk that every PNG begins with.
  const packed = Buffer.concat([
    png.subarray(0, 33),
    head,
    Buffer.from('a\0\0'),
    text,
    Buffer.alloc(4),
    png.subarray(33),
  ])
  expect(trimPicture(packed)).toEqual(png)
})

test('a JPEG of thousands of empty parts or scans is refused, one of several scans is taken', async () => {
  const jpeg = await sharp({ create })
    .jpeg({ progressive: true })
    .withExif({ IFD0: { Artist: 'x' } })
    .toBuffer()
  expect(trimPicture(jpeg)).toEqual(jpeg)
  const at = jpeg.indexOf(Buffer.from([0xff, 0xda]))
  const scan = jpeg.subarray(at, jpeg.indexOf(0xff, at + 1))
  // An empty part has length 2, since the length counts its own two bytes. 2000 copies exceed both
  // limits, 1000 parts and 100 scans.
  for (const part of [Buffer.from([0xff, 0xe1, 0, 2]), scan]) {
    const parts = Buffer.concat(Array(2000).fill(part))
    expect(trimPicture(Buffer.concat([jpeg.subarray(0, at), parts, jpeg.subarray(at)]))).toBeUndefined()
  }
})

test.each(['gif', 'webp'] as const)(
  'a %s of a few frames is taken, one of thousands is not',
  async format => {
    const colours = ['red', 'blue'].map(background =>
      sharp({ create: { ...create, background } })
        .png()
        .toBuffer(),
    )
    const pictures = await Promise.all(colours)
    // Neighbouring frames differ in colour, since an encoder may merge equal ones.
    const frames = (count: number) =>
      sharp(
        Array.from({ length: count }, (_, i) => pictures[i % 2]),
        { join: { animated: true } },
      )
        .toFormat(format, { loop: 0 })
        .toBuffer()
    const few = await frames(3)
    expect((await sharp(few).metadata()).pages).toBe(3)
    expect(trimPicture(Buffer.from(few))).toEqual(few)
    expect(trimPicture(await frames(1100))).toBeUndefined()
  },
)
