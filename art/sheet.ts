import sharp from 'sharp'
import { type Graphic, svg } from './draw/svg.ts'
import type { Region, Sheet, Sprite } from './formats.ts'
import type { Output } from './target.ts'

export type Borders = [left: number, top: number, right: number, bottom: number]

/** A sprite before it is drawn. */
export interface Drawing {
  name: string
  w: number
  h: number
  /** One picture, or all of an animated sprite. */
  graphic: Graphic[]
  speed?: number
  /** The nine-slice borders that scripts use. */
  borders?: Borders[]
  /** Neither the menu nor a first game shows it. */
  isLate?: boolean
}

export interface SheetSource {
  file: string
  /** Pixels per unit where it is not 2: soft lights need fewer. */
  scale?: number
  /** Out of 100; plain shapes compress well at less than the default. */
  quality?: number
  sprites: Drawing[]
}

export const still = (name: string, w: number, h: number, graphic: Graphic): Drawing => ({
  name,
  w,
  h,
  graphic: [graphic],
})

export const moving = (name: string, w: number, h: number, speed: number, graphic: Graphic[]): Drawing => ({
  name,
  w,
  h,
  graphic,
  speed,
})

export const late = (...sprites: Drawing[]): Drawing[] => sprites.map(s => ({ ...s, isLate: true }))

/**
 * A sprite that is cut into nine. A side that is not given is as long as its borders and 16 between them.
 * The picture is even along the way it is stretched.
 */
export function sliced(
  name: string,
  size: { w?: number; h?: number },
  borders: Borders[],
  graphic: (w: number, h: number) => Graphic,
): Drawing {
  const w = size.w ?? Math.max(...borders.map(c => c[0] + c[2])) + 16
  const h = size.h ?? Math.max(...borders.map(c => c[1] + c[3])) + 16
  return { name, w, h, graphic: [graphic(w, h)], borders }
}

interface Bitmap {
  width: number
  height: number
  data: Buffer
}

const SCALE = 2
const PAGE = 2048
const PACKING = { effort: 2, chromaSubsampling: '4:4:4' }
/**
 * Pixels around each region that belong to it. Small pictures are drawn from mipmaps down to a quarter of the
 * page's size: there four pixels are one, and the next one over still shows at the edge.
 */
const MARGIN = 4
/** Regions are aligned to the pixels of the smallest mipmap. */
const whole = (n: number) => Math.ceil(n / MARGIN) * MARGIN

export async function draw(w: number, h: number, graphic: Graphic, scale = SCALE): Promise<Bitmap> {
  const image = sharp(Buffer.from(svg(w, h, graphic, scale)), { unlimited: true })
  const { data, info } = await image.ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  return { width: info.width, height: info.height, data }
}

/** The bounding box of the pixels that are not transparent. */
function opaqueBounds({ width, height, data }: Bitmap) {
  let [left, top, right, bottom] = [width, height, 0, 0]
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      if (data[(y * width + x) * 4 + 3]) {
        left = Math.min(left, x)
        right = Math.max(right, x + 1)
        top = Math.min(top, y)
        bottom = y + 1
      }
  return right ? { ox: left, oy: top, pw: right - left, ph: bottom - top } : { ox: 0, oy: 0, pw: 0, ph: 0 }
}

/**
 * Copies a region onto its page. Where the picture reaches to its own edge, its last pixels go on into the margin: so the
 * edge stays full when the renderer smooths it.
 */
function blit(page: Bitmap, from: Bitmap, region: Region) {
  const more = (edge: boolean) => (edge ? MARGIN : 0)
  const left = more(region.ox === 0)
  const top = more(region.oy === 0)
  const right = more(region.ox + region.pw === from.width)
  const bottom = more(region.oy + region.ph === from.height)
  for (let y = -top; y < region.ph + bottom; y++)
    for (let x = -left; x < region.pw + right; x++) {
      const sx = region.ox + Math.min(region.pw - 1, Math.max(0, x))
      const sy = region.oy + Math.min(region.ph - 1, Math.max(0, y))
      const at = (sy * from.width + sx) * 4
      from.data.copy(page.data, ((region.y + y) * page.width + region.x + x) * 4, at, at + 4)
    }
}

/**
 * Bleeds colours into transparent pixels: lossy compression mixes neighbours, and a black background would
 * leave dark specks along every edge.
 */
function bleed({ width, height, data }: Bitmap) {
  const far = 8
  let front: number[] = []
  const seen = new Uint8Array(width * height)
  for (let i = 0; i < seen.length; i++)
    if (data[i * 4 + 3]) {
      seen[i] = 1
      front.push(i)
    }
  for (let step = 0; step < far; step++) {
    const next: number[] = []
    for (const i of front)
      for (const j of [i % width ? i - 1 : i, (i + 1) % width ? i + 1 : i, i - width, i + width])
        if (j >= 0 && j < seen.length && !seen[j]) {
          seen[j] = 1
          data.copy(data, j * 4, i * 4, i * 4 + 3)
          next.push(j)
        }
    front = next
  }
}

/** Shelf packing: in rows, the tallest first. */
function packRegions(regions: Region[]): { width: number; height: number }[] {
  if (!regions.length) return []
  const room = (size: number) => whole(size) + 2 * MARGIN
  const area = regions.reduce((sum, c) => sum + room(c.pw) * room(c.ph), 0)
  const widest = Math.max(...regions.map(c => room(c.pw)))
  const width = Math.min(PAGE, Math.max(widest, Math.ceil(Math.sqrt(area * 1.15) / 64) * 64))
  const pages: { width: number; height: number }[] = []
  let [x, y, row] = [0, PAGE, 0]
  for (const region of [...regions].sort((a, b) => b.ph - a.ph || b.pw - a.pw)) {
    if (x + room(region.pw) > width) {
      x = 0
      y += row
      row = 0
    }
    if (y + room(region.ph) > PAGE) {
      pages.push({ width, height: 0 })
      ;[x, y, row] = [0, 0, 0]
    }
    Object.assign(region, { page: pages.length - 1, x: x + MARGIN, y: y + MARGIN })
    x += room(region.pw)
    row = Math.max(row, room(region.ph))
    pages[pages.length - 1].height = y + row
  }
  return pages
}

/** Draws one picture and finds the part of it that the page must hold. */
async function drawTrimmed(
  { w, h, borders }: Drawing,
  graphic: Graphic,
  scale: number,
): Promise<{ region: Region; bitmap: Bitmap }> {
  const bitmap = await draw(w, h, graphic, scale)
  const { width, height } = bitmap
  const part = opaqueBounds(bitmap)
  const whole = borders || part.pw * part.ph > 0.75 * width * height
  return {
    region: { page: 0, x: 0, y: 0, ...(whole ? { ox: 0, oy: 0, pw: width, ph: height } : part) },
    bitmap,
  }
}

async function packSheet(
  { file, sprites, scale = SCALE, quality = 57 }: SheetSource,
  out: Output,
): Promise<void> {
  const drawn = await Promise.all(
    sprites.map(async s => {
      // Pictures that come again in an animated sprite lie on the page once.
      const once = [...new Set(s.graphic)]
      const parts = await Promise.all(once.map(graphic => drawTrimmed(s, graphic, scale)))
      return s.graphic.map(graphic => parts[once.indexOf(graphic)])
    }),
  )
  const stem = file.replace(/\.spl$/, '')
  const pages: string[] = []
  const isMoving = (s: Drawing) => s.speed !== undefined
  const kinds: [quality: number, belongs: (s: Drawing) => boolean][] = [
    [quality, s => !isMoving(s) && !s.isLate],
    // Compression artefacts do not show in animations.
    [Math.round(quality * 0.7), isMoving],
    [quality, s => !isMoving(s) && !!s.isLate],
  ]
  // Each kind has pages of its own: a page is fetched when something on it shows.
  for (const [quality, belongs] of kinds) {
    const parts = new Set(drawn.filter((_, i) => belongs(sprites[i])).flat())
    const filled = [...parts].filter(({ region }) => region.pw)
    const first = pages.length
    for (const { width, height } of packRegions(filled.map(({ region }) => region))) {
      const page: Bitmap = { width, height, data: Buffer.alloc(width * height * 4) }
      for (const { region, bitmap } of filled)
        if (region.page === pages.length - first) blit(page, bitmap, region)
      const name = `${stem}${pages.length || ''}.avif`
      await out.cached([name, width, quality, page.data], async out => {
        bleed(page)
        const image = sharp(page.data, { raw: { width, height, channels: 4 } })
        await out.file(name, await image.avif({ ...PACKING, quality }).toBuffer())
      })
      pages.push(name.slice(name.lastIndexOf('/') + 1))
    }
    for (const { region } of filled) region.page += first
  }
  const sheet: Sheet = {
    pages,
    scale,
    sprites: sprites.map(({ name, w, h, speed }, i): Sprite => {
      const frames = drawn[i].map(({ region }) => region)
      return { name, w, h, ...frames[0], ...(speed === undefined ? {} : { frames, speed }) }
    }),
  }
  await out.file(file, JSON.stringify(sheet))
}

/** Packs sprites into an atlas. An unchanged sheet is not drawn again, and an unchanged page is not encoded again. */
export function writeSheet(sheet: SheetSource, out: Output): Promise<void> {
  const sprites = sheet.sprites.map(s => ({ ...s, graphic: s.graphic.map(one => svg(s.w, s.h, one, 1)) }))
  return out.cached([{ ...sheet, sprites }], out => packSheet(sheet, out))
}

/**
 * A picture that is a file of its own, with twice as many pixels as units. It is named as the game asks for it,
 * whatever it is inside: PNG with all its colours would be five times as large, and few colours leave stains in soft
 * light.
 */
export async function writeImage(
  file: string | string[],
  w: number,
  h: number,
  graphic: Graphic,
  out: Output,
): Promise<void> {
  await out.cached([file, svg(w, h, graphic, SCALE)], async out => {
    const { width, height, data } = await draw(w, h, graphic)
    const image = sharp(data, { raw: { width, height, channels: 4 } }).withMetadata({ density: 144 })
    const packed = await image.webp({ quality: 88, smartSubsample: true, effort: 5 }).toBuffer()
    for (const name of [file].flat()) await out.file(name, packed)
  })
}

/** A picture as large as the page. It is out of focus or quiet, so that one pixel per unit is enough. */
export async function writePhoto(
  file: string,
  w: number,
  h: number,
  graphic: Graphic,
  out: Output,
): Promise<void> {
  await out.cached([file, svg(w, h, graphic, 1)], async out => {
    const { width, height, data } = await draw(w, h, graphic, 1)
    const image = sharp(data, { raw: { width, height, channels: 4 } })
    await out.file(file, await image.webp({ quality: 88, smartSubsample: true, effort: 5 }).toBuffer())
  })
}
