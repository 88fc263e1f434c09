import { deflateSync } from 'node:zlib'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { trimPicture } from './trimPicture.ts'

const create = { width: 8, height: 8, channels: 3, background: 'red' } as const

test('a PNG loses its texts, and nothing of the picture', async () => {
  const png = await sharp({ create }).png().toBuffer()
  const text = deflateSync(Buffer.alloc(1_000_000))
  const head = Buffer.alloc(8)
  head.writeUInt32BE(text.length + 3)
  head.write('zTXt', 4)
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

test.each(['gif', 'webp'] as const)(
  'a %s of a few frames is taken, one of thousands is not',
  async format => {
    const colours = ['red', 'blue'].map(background =>
      sharp({ create: { ...create, background } })
        .png()
        .toBuffer(),
    )
    const pictures = await Promise.all(colours)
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
