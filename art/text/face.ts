/*
 * Reads a WOFF font and turns its letters into SVG paths. The constructor unpacks the tables and
 * prepares glyph offsets, advance widths and the map from code points to glyph numbers; outlines
 * are decoded only when a path is asked for. A path goes from character to glyph, to rings of
 * points in font units, then to scaled curves.
 */
import { readFileSync } from 'node:fs'
import { inflateSync } from 'node:zlib'
import { round } from '../draw/svg.ts'

/** A TrueType face in a .woff file: letter widths and outlines, so that words can be drawn without a browser. */
export class Face {
  readonly unitsPerEm: number
  readonly chars: Map<number, number>
  #glyf: DataView
  #loca: number[]
  #advances: number[]

  constructor(file: string) {
    const tables = unpack(readFileSync(file))
    const table = (tag: string) => {
      const t = tables.get(tag)
      if (!t) throw new Error(`${file} has no table "${tag}"`)
      return t
    }
    const head = table('head')
    const hhea = table('hhea')
    const count = table('maxp').getUint16(4)
    this.unitsPerEm = head.getUint16(18)
    const long = head.getInt16(50) === 1
    const loca = table('loca')
    // There is one offset more than there are glyphs, so that the last glyph has an end too. The
    // short form stores half of each offset, hence the doubling.
    this.#loca = Array.from({ length: count + 1 }, (_, i) =>
      long ? loca.getUint32(i * 4) : loca.getUint16(i * 2) * 2,
    )
    const hmtx = table('hmtx')
    const full = hhea.getUint16(34)
    // Only the first glyphs have a width of their own; the later ones share the last one listed,
    // as in fonts of fixed width.
    this.#advances = Array.from({ length: count }, (_, i) => hmtx.getUint16(Math.min(i, full - 1) * 4))
    this.#glyf = table('glyf')
    this.chars = readChars(table('cmap'))
  }

  has(char: string): boolean {
    return this.chars.has(char.codePointAt(0)!)
  }

  /** In em. */
  width(char: string): number {
    // A character that the face lacks gets the width of glyph 0, and its path is drawn from glyph
    // 0 as well. Call has first to tell the difference.
    return this.#advances[this.chars.get(char.codePointAt(0)!) ?? 0] / this.unitsPerEm
  }

  /** Outline as SVG path data, at this size and with its left end at x on the base line. */
  path(char: string, size: number, x: number): string {
    // Fonts count y upwards and SVG counts it downwards, hence the minus below. At size 20 with
    // 1000 units per em, a point 700 units up lands at y = -14.
    const k = size / this.unitsPerEm
    const id = this.chars.get(char.codePointAt(0)!) ?? 0
    return this.#contours(id)
      .map(ring => outline(ring.map(p => ({ x: x + p.x * k, y: -p.y * k, on: p.on }))))
      .join('')
  }

  #contours(id: number): Point[][] {
    const v = this.#glyf
    let at = this.#loca[id]
    // Two equal offsets mean a glyph without an outline, such as a space.
    if (at === this.#loca[id + 1]) return []
    const rings = v.getInt16(at)
    at += 10
    if (rings < 0) return this.#composed(at)
    const ends = Array.from({ length: rings }, (_, i) => v.getUint16(at + i * 2))
    at += rings * 2
    at += 2 + v.getUint16(at)
    const count = rings ? ends[rings - 1] + 1 : 0
    const flags: number[] = []
    while (flags.length < count) {
      const flag = v.getUint8(at++)
      flags.push(flag)
      // Bit 8 says that the next byte tells how often this flag is repeated.
      if (flag & 8) for (let n = v.getUint8(at++); n > 0; n--) flags.push(flag)
    }
    // Coordinates are stored as differences from the previous point. A short one takes a byte, and
    // the other bit gives its sign; otherwise that bit means no change, and without it two signed
    // bytes follow.
    const axis = (short: number, same: number) => {
      let value = 0
      return flags.map(flag => {
        if (flag & short) value += flag & same ? v.getUint8(at++) : -v.getUint8(at++)
        else if (!(flag & same)) {
          value += v.getInt16(at)
          at += 2
        }
        return value
      })
    }
    // All x values come before all y values, and both calls move the same read position, so this
    // order matters.
    const xs = axis(2, 16)
    const ys = axis(4, 32)
    const points = xs.map((x, i): Point => ({ x, y: ys[i], on: (flags[i] & 1) === 1 }))
    return ends.map((end, i) => points.slice(i ? ends[i - 1] + 1 : 0, end + 1))
  }

  /** A glyph put together from others, such as a letter with its accent. */
  #composed(at: number): Point[][] {
    const v = this.#glyf
    const all: Point[][] = []
    // Starting with bit 32 set lets the loop run once; after that, the bit in each part tells
    // whether another follows.
    for (let flags = 32; flags & 32; ) {
      flags = v.getUint16(at)
      const part = v.getUint16(at + 2)
      at += 4
      const words = flags & 1
      const dx = words ? v.getInt16(at) : v.getInt8(at)
      const dy = words ? v.getInt16(at + 2) : v.getInt8(at + 1)
      at += words ? 4 : 2
      // Scales are fixed-point numbers with 14 binary places: 8192 stands for 0.5. Each call also
      // moves on, so the factors must be read in their stored order.
      const f = () => {
        at += 2
        return v.getInt16(at - 2) / 16384
      }
      let [a, b, c, d] = [1, 0, 0, 1]
      if (flags & 8) a = d = f()
      else if (flags & 64) [a, d] = [f(), f()]
      else if (flags & 128) [a, b, c, d] = [f(), f(), f(), f()]
      for (const ring of this.#contours(part))
        all.push(ring.map(p => ({ x: a * p.x + c * p.y + dx, y: b * p.x + d * p.y + dy, on: p.on })))
    }
    return all
  }
}

interface Point {
  x: number
  y: number
  on: boolean
}

function unpack(file: Buffer): Map<string, DataView> {
  const tables = new Map<string, DataView>()
  for (let i = 0, at = 44; i < file.readUInt16BE(12); i++, at += 20) {
    const [offset, packed, size] = [4, 8, 12].map(o => file.readUInt32BE(at + o))
    const raw = file.subarray(offset, offset + packed)
    // A table that compression would not make smaller is stored as it is, with equal sizes.
    const data = packed < size ? inflateSync(raw) : raw
    tables.set(
      file.toString('latin1', at, at + 4),
      new DataView(data.buffer, data.byteOffset, data.byteLength),
    )
  }
  return tables
}

/** Glyph by code point, from the widest map in the face. */
function readChars(cmap: DataView): Map<number, number> {
  const maps = Array.from({ length: cmap.getUint16(2) }, (_, i) => cmap.getUint32(8 + i * 8))
  const chars = new Map<number, number>()
  const groups = maps.find(at => cmap.getUint16(at) === 12)
  if (groups !== undefined) {
    for (let i = 0, at = groups + 16; i < cmap.getUint32(groups + 12); i++, at += 12)
      for (let c = cmap.getUint32(at), g = cmap.getUint32(at + 8); c <= cmap.getUint32(at + 4); c++, g++)
        chars.set(c, g)
    return chars
  }
  const at = maps.find(m => cmap.getUint16(m) === 4)
  if (at === undefined) throw new Error('a face without a map of characters')
  const segments = cmap.getUint16(at + 6) / 2
  for (let i = 0; i < segments; i++) {
    const end = cmap.getUint16(at + 14 + i * 2)
    const start = cmap.getUint16(at + 16 + (segments + i) * 2)
    const delta = cmap.getUint16(at + 16 + (2 * segments + i) * 2)
    const where = at + 16 + (3 * segments + i) * 2
    const range = cmap.getUint16(where)
    for (let c = start; c <= end && c < 0xffff; c++) {
      // A range offset counts from its own place in the file. Without one, the code itself is
      // shifted by delta, modulo 65536: code 65 with delta 65500 gives glyph 29.
      const g = range ? cmap.getUint16(where + range + (c - start) * 2) : c
      if (g) chars.set(c, (g + delta) & 0xffff)
    }
  }
  return chars
}

/** One ring of a glyph; between two points off the curve lies one on it. */
function outline(ring: Point[]): string {
  const mid = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, on: true })
  // Two neighbours off the curve at (0, 0) and (10, 20) get the point (5, 10) between them. So no
  // two control points remain side by side, which the Q step below relies on.
  const all = ring.flatMap((p, i) => {
    const next = ring[(i + 1) % ring.length]
    return p.on || next.on ? [p] : [p, mid(p, next)]
  })
  const first = all.findIndex(p => p.on)
  if (first < 0) return ''
  // The starting point is repeated at the end, so that a control point in last place still finds
  // the end of its curve.
  const turn = [...all.slice(first), ...all.slice(0, first + 1)]
  const at = (p: Point) => `${round(p.x)} ${round(p.y)}`
  let path = `M${at(turn[0])}`
  for (let i = 1; i < turn.length; i++)
    path += turn[i].on ? `L${at(turn[i])}` : `Q${at(turn[i])} ${at(turn[++i])}`
  return `${path}Z`
}
