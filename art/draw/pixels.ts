/*
 * Computes bitmaps in memory and packs them as PNG data inside an SVG image. `paint` asks a colour
 * function for every pixel, and `picture` sends the result through `png` and returns a graphic.
 * `noise` blends hashed grid values with the curve from `smooth`.
 */
import { crc32, deflateSync } from 'node:zlib'
import type { Graphic } from './svg.ts'

/** A bitmap: straight alpha, colours from 0 to 255. */
interface Pixels {
  width: number
  height: number
  data: Uint8ClampedArray
}

type Point = readonly [r: number, g: number, b: number, a: number]

/** `at` is asked at the middle of each pixel, in units from −1 to 1 across the picture. Values run from 0 to 1. */
export function paint(width: number, height: number, at: (x: number, y: number) => Point): Pixels {
  const data = new Uint8ClampedArray(width * height * 4)
  for (let y = 0, i = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const point = at(((x + 0.5) / width) * 2 - 1, ((y + 0.5) / height) * 2 - 1)
      // `i` runs on through all rows, so `at` has to return exactly four values; the clamped array
      // cuts results to 0 to 255.
      for (const value of point) data[i++] = Math.round(value * 255)
    }
  return { width, height, data }
}

function png({ width, height, data }: Pixels): Buffer {
  const chunk = (tag: string, body: Buffer) => {
    const out = Buffer.alloc(12 + body.length)
    out.writeUInt32BE(body.length)
    out.write(tag, 4, 'latin1')
    body.copy(out, 8)
    // The checksum covers tag and body but not the length in front.
    out.writeUInt32BE(crc32(out.subarray(4, 8 + body.length)), 8 + body.length)
    return out
  }
  const head = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 6, 0, 0, 0])
  head.writeUInt32BE(width)
  head.writeUInt32BE(height, 4)
  // One extra byte per row stays 0, the PNG mark for an unfiltered row, so pixels start at offset
  // 1.
  const rows = Buffer.alloc(height * (width * 4 + 1))
  for (let y = 0; y < height; y++)
    rows.set(data.subarray(y * width * 4, (y + 1) * width * 4), y * (width * 4 + 1) + 1)
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(rows, { level: 1 })),
    chunk('IEND', Buffer.alloc(0)),
  ])
}

/** Embeds a bitmap in an SVG. */
export const picture = (pixels: Pixels, x: number, y: number, w: number, h: number): Graphic => {
  // Encoded once here, not at every draw.
  const data = png(pixels).toString('base64')
  return () =>
    `<image x="${x}" y="${y}" width="${w}" height="${h}" xlink:href="data:image/png;base64,${data}"/>`
}

export const smooth = (a: number, b: number, x: number) => {
  // Clamped, so x outside the range gives 0 or 1; a and b must differ.
  const t = Math.min(1, Math.max(0, (x - a) / (b - a)))
  return t * t * (3 - 2 * t)
}

/** Seeded value noise from 0 to 1 that repeats after `period` in both directions. */
export function noise(seed: number, period: number): (x: number, y: number) => number {
  const hash = (i: number, j: number) => {
    // Wraps negative cells too: with period 4, -1 becomes 3.
    let h =
      Math.imul(((i % period) + period) % period, 374761393) +
      Math.imul(((j % period) + period) % period, 668265263)
    h = Math.imul((h ^ (h >>> 13)) + seed * 974634777, 1274126177)
    return ((h ^ (h >>> 16)) >>> 0) / 4294967296
  }
  return (x, y) => {
    const i = Math.floor(x)
    const j = Math.floor(y)
    const u = smooth(0, 1, x - i)
    const v = smooth(0, 1, y - j)
    return (
      (hash(i, j) * (1 - u) + hash(i + 1, j) * u) * (1 - v) +
      (hash(i, j + 1) * (1 - u) + hash(i + 1, j + 1) * u) * v
    )
  }
}
