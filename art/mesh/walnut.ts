/*
 * Computes a picture of wood pixel by pixel and encodes it as WebP. Four noise grids shape fibres,
 * rings and pores, which set a tone between `DARK` and `LIGHT`. Every lookup spans its whole grid
 * once, so opposite edges meet.
 */
import sharp from 'sharp'
import { noise } from './noise.ts'

const W = 1024
const H = 256
const DARK = [44, 20, 10]
const LIGHT = [134, 74, 36]

/** Walnut with its grain along x: rings that the saw has cut, fibres, pores. It tiles. */
export async function walnut(): Promise<Buffer> {
  const broad = noise(3, 4, 8)
  const fine = noise(5, 16, 64)
  const finest = noise(9, 64, 256)
  const drift = noise(11, 3, 3)
  const pixels = new Uint8Array(W * H * 3)
  for (let y = 0; y < H; y++) {
    for (let x = 0; x < W; x++) {
      const u = x / W
      const v = y / H
      const streak = fine(u * 16, v * 64)
      const fibre = finest(u * 64, v * 256) * 0.6 + streak * 0.4
      const warp = broad(u * 4, v * 8) * 1.1 + streak * 0.1
      // The 9 must stay whole, or the rings break where the bottom edge meets the top.
      const phase = (v * 9 + warp * 2.2 + drift(u * 3, v * 3) * 1.2) % 1
      // Slow rise, sharp fall: phases 0.4 and 0.9 both give 0.5.
      const ring = phase < 0.8 ? phase / 0.8 : (1 - phase) / 0.2
      const tone = Math.min(1, 0.1 + 0.55 * ring * (0.6 + 0.4 * fibre) + 0.34 * fibre)
      const pore = finest(u * 64 + 31.5, v * 256 + 7.7) > 0.86 ? 0.72 : 1
      for (let c = 0; c < 3; c++) {
        pixels[(y * W + x) * 3 + c] = (DARK[c] + (LIGHT[c] - DARK[c]) * tone) * pore
      }
    }
  }
  return sharp(pixels, { raw: { width: W, height: H, channels: 3 } })
    .webp({ quality: 80 })
    .toBuffer()
}
