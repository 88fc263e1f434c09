/*
 * Collects the sizes of all sprites and loose pictures under `POOL`, writes them to `sheets.json`
 * and returns them. Sheets are read first, because the pages they name must be left out of the
 * loose pictures.
 */
import { readdir, readFile } from 'node:fs/promises'
import sharp from 'sharp'
import type { Sheet, Sizes, SpriteSize } from './formats.ts'
import { POOL, writeIfChanged } from './output.ts'

/** 144000/1000 dots per inch, as a WebP picture tells them. */
const DOUBLE = Buffer.from('80320200e8030000', 'hex')

/**
 * Moving sprites get two more fields, the number of frames and the speed.
 */
const sizeOf = ({ name, w, h, frames, speed }: Sheet['sprites'][number]): SpriteSize =>
  frames ? [name, w, h, frames.length, speed] : [name, w, h]

/** Writes `sheets.json` from all sheets and pictures in the folder. */
export async function writeSizes(): Promise<Sizes> {
  // Sorting and forward slashes make the result independent of folder order and platform.
  const files = (await readdir(POOL, { recursive: true })).map(f => f.replaceAll('\\', '/')).sort()
  const sizes: Sizes = { sheets: {}, images: {} }
  const pages = new Set<string>()
  for (const file of files.filter(f => f.endsWith('.spl'))) {
    const sheet: Sheet = JSON.parse(await readFile(`${POOL}/${file}`, 'utf8'))
    sizes.sheets[file] = sheet.sprites.map(sizeOf)
    for (const page of sheet.pages) pages.add(file.replace(/[^/]*$/, page))
  }
  // Pages were stored with their sheet's folder in front, so they match these paths.
  const images = files.filter(f => /\.(png|avif|webp|jpe?g)$/i.test(f) && !pages.has(f))
  const headers = await Promise.all(images.map(file => sharp(`${POOL}/${file}`).metadata()))
  for (const [i, file] of images.entries()) {
    const { width, height, density, exif } = headers[i]
    // Pictures of double density count at half their pixels: 200 by 100 is listed as 100 by 50.
    const scale = density === 144 || exif?.includes(DOUBLE) ? 2 : 1
    sizes.images[file] = [width / scale, height / scale]
  }
  const rows = (list: Record<string, unknown>) =>
    `{${Object.entries(list)
      .map(([name, value]) => `\n${JSON.stringify(name)}:${JSON.stringify(value)}`)
      .join(',')}}`
  writeIfChanged(`${POOL}/sheets.json`, `{"sheets":${rows(sizes.sheets)},"images":${rows(sizes.images)}}\n`)
  return sizes
}
