/*
 * Scatters 52,000 short light and dark strokes over middle grey as one SVG, which sharp turns into
 * a grey WebP.
 */
import sharp from 'sharp'
import { seededRandom } from './noise.ts'

const SIZE = 512
const FIBRES = 52_000

/** Nap of worsted cloth, grey in the middle: short fibres, most of them along x. It tiles. */
export async function nap(): Promise<Buffer> {
  // All fibres draw from one sequence, so an added or moved call of `r` changes every later fibre.
  const r = seededRandom(7)
  const lines: string[] = []
  for (let i = 0; i < FIBRES; i++) {
    const x = r() * SIZE
    const y = r() * SIZE
    const length = 2 + r() * 6
    // Up to 0.65 radians either side of the x axis; about 18% are turned a quarter further.
    const angle = (r() - 0.5) * 1.3 + (r() < 0.18 ? Math.PI / 2 : 0)
    // The text closes the colour's quote and opens the opacity's, which the path below closes.
    const graphic = r() < 0.5 ? `#fff" stroke-opacity="${(0.05 + r() * 0.1).toFixed(3)}` : dark(r())
    const way = `${(Math.cos(angle) * length).toFixed(1)} ${(Math.sin(angle) * length).toFixed(1)}`
    const width = (0.6 + r() * 0.8).toFixed(1)
    for (const dx of x < 8 ? [0, SIZE] : [0]) {
      for (const dy of y < 8 ? [0, SIZE] : [0]) {
        const start = `${(x + dx).toFixed(1)} ${(y + dy).toFixed(1)}`
        lines.push(`<path d="M${start}l${way}" stroke-width="${width}" stroke="${graphic}"/>`)
      }
    }
  }
  const body = `<rect width="${SIZE}" height="${SIZE}" fill="#808080"/><g stroke-linecap="round">${lines.join('')}</g>`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}">${body}</svg>`
  return sharp(Buffer.from(svg), { unlimited: true }).greyscale().webp({ quality: 72 }).toBuffer()
}

const dark = (share: number) => `#000" stroke-opacity="${(0.05 + share * 0.12).toFixed(3)}`
