import sharp from 'sharp'
import { type Ink, svg } from './draw/svg.ts'
import type { Cut, Family, Out, Sheet, Sprite } from './forms.ts'

export type Borders = [left: number, top: number, right: number, bottom: number]

/** What a sheet is made of: one sprite before it is drawn. */
export interface Drawing {
  name: string
  w: number
  h: number
  /** One picture, or all of a moving sprite. */
  ink: Ink[]
  speed?: number
  /** The ways in which scripts cut it into nine. */
  cuts?: Borders[]
  /** Neither the menu nor a first game shows it. */
  isLate?: boolean
}

export interface SheetSource {
  file: string
  /** Pixels per unit where it is not 2: soft lights need fewer. */
  scale?: number
  /** Of 100; plain shapes pack well with less than the usual. */
  quality?: number
  sprites: Drawing[]
}

export const still = (name: string, w: number, h: number, ink: Ink): Drawing => ({ name, w, h, ink: [ink] })

export const moving = (name: string, w: number, h: number, speed: number, ink: Ink[]): Drawing => ({
  name,
  w,
  h,
  ink,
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
  cuts: Borders[],
  ink: (w: number, h: number) => Ink,
): Drawing {
  const w = size.w ?? Math.max(...cuts.map(c => c[0] + c[2])) + 16
  const h = size.h ?? Math.max(...cuts.map(c => c[1] + c[3])) + 16
  return { name, w, h, ink: [ink(w, h)], cuts }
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
 * Pixels around each cut that belong to it. Small pictures are drawn from copies of the page of half and of a quarter
 * its size: there four pixels are one, and the next one over still shows at the edge.
 */
const MARGIN = 4
/** Cuts begin where a pixel of the smallest copy does. */
const whole = (n: number) => Math.ceil(n / MARGIN) * MARGIN

export async function draw(w: number, h: number, ink: Ink, scale = SCALE): Promise<Bitmap> {
  const image = sharp(Buffer.from(svg(w, h, ink, scale)), { unlimited: true })
  const { data, info } = await image.ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  return { width: info.width, height: info.height, data }
}

/** The part of a bitmap that is not clear. */
function filled({ width, height, data }: Bitmap) {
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
 * Copies a cut onto its page. Where the picture reaches to its own edge, its last pixels go on into the margin: so the
 * edge stays full when the painter smooths it.
 */
function lay(page: Bitmap, from: Bitmap, cut: Cut) {
  const more = (edge: boolean) => (edge ? MARGIN : 0)
  const left = more(cut.ox === 0)
  const top = more(cut.oy === 0)
  const right = more(cut.ox + cut.pw === from.width)
  const bottom = more(cut.oy + cut.ph === from.height)
  for (let y = -top; y < cut.ph + bottom; y++)
    for (let x = -left; x < cut.pw + right; x++) {
      const sx = cut.ox + Math.min(cut.pw - 1, Math.max(0, x))
      const sy = cut.oy + Math.min(cut.ph - 1, Math.max(0, y))
      const at = (sy * from.width + sx) * 4
      from.data.copy(page.data, ((cut.y + y) * page.width + cut.x + x) * 4, at, at + 4)
    }
}

/**
 * Lets colours run on into the clear ground beside them: lossy pictures mix neighbours, and a black ground would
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

/** Gives every cut a place: in rows, the tallest first. */
function arrange(cuts: Cut[]): { width: number; height: number }[] {
  if (!cuts.length) return []
  const room = (size: number) => whole(size) + 2 * MARGIN
  const area = cuts.reduce((sum, c) => sum + room(c.pw) * room(c.ph), 0)
  const widest = Math.max(...cuts.map(c => room(c.pw)))
  const width = Math.min(PAGE, Math.max(widest, Math.ceil(Math.sqrt(area * 1.15) / 64) * 64))
  const pages: { width: number; height: number }[] = []
  let [x, y, row] = [0, PAGE, 0]
  for (const cut of [...cuts].sort((a, b) => b.ph - a.ph || b.pw - a.pw)) {
    if (x + room(cut.pw) > width) {
      x = 0
      y += row
      row = 0
    }
    if (y + room(cut.ph) > PAGE) {
      pages.push({ width, height: 0 })
      ;[x, y, row] = [0, 0, 0]
    }
    Object.assign(cut, { page: pages.length - 1, x: x + MARGIN, y: y + MARGIN })
    x += room(cut.pw)
    row = Math.max(row, room(cut.ph))
    pages[pages.length - 1].height = y + row
  }
  return pages
}

/** Draws one picture and finds the part of it that the page must hold. */
async function cutOut(
  { w, h, cuts }: Drawing,
  ink: Ink,
  scale: number,
): Promise<{ cut: Cut; bitmap: Bitmap }> {
  const bitmap = await draw(w, h, ink, scale)
  const { width, height } = bitmap
  const part = filled(bitmap)
  const whole = cuts || part.pw * part.ph > 0.75 * width * height
  return { cut: { page: 0, x: 0, y: 0, ...(whole ? { ox: 0, oy: 0, pw: width, ph: height } : part) }, bitmap }
}

export async function writeSheet(
  { file, sprites, scale = SCALE, quality = 57 }: SheetSource,
  out: Out,
): Promise<void> {
  const drawn = await Promise.all(
    sprites.map(async s => {
      // Pictures that come again in a moving sprite lie on the page once.
      const once = [...new Set(s.ink)]
      const parts = await Promise.all(once.map(ink => cutOut(s, ink, scale)))
      return s.ink.map(ink => parts[once.indexOf(ink)])
    }),
  )
  const stem = file.replace(/\.spl$/, '')
  const pages: string[] = []
  const isMoving = (s: Drawing) => s.speed !== undefined
  const kinds: [quality: number, belongs: (s: Drawing) => boolean][] = [
    [quality, s => !isMoving(s) && !s.isLate],
    // Nobody sees in moving sprites what packing takes away.
    [Math.round(quality * 0.7), isMoving],
    [quality, s => !isMoving(s) && !!s.isLate],
  ]
  // Each kind has pages of its own: a page is fetched when something on it shows.
  for (const [quality, belongs] of kinds) {
    const parts = new Set(drawn.filter((_, i) => belongs(sprites[i])).flat())
    const filled = [...parts].filter(({ cut }) => cut.pw)
    const first = pages.length
    for (const { width, height } of arrange(filled.map(({ cut }) => cut))) {
      const page: Bitmap = { width, height, data: Buffer.alloc(width * height * 4) }
      for (const { cut, bitmap } of filled) if (cut.page === pages.length - first) lay(page, bitmap, cut)
      bleed(page)
      const image = sharp(page.data, { raw: { width, height, channels: 4 } })
      const name = `${stem}${pages.length || ''}.avif`
      const packed = image.avif({ ...PACKING, quality })
      await out.file(name, await packed.toBuffer())
      pages.push(name.slice(name.lastIndexOf('/') + 1))
    }
    for (const { cut } of filled) cut.page += first
  }
  const sheet: Sheet = {
    pages,
    scale,
    sprites: sprites.map(({ name, w, h, speed }, i): Sprite => {
      const frames = drawn[i].map(({ cut }) => cut)
      return { name, w, h, ...frames[0], ...(speed === undefined ? {} : { frames, speed }) }
    }),
  }
  await out.file(file, JSON.stringify(sheet))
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
  ink: Ink,
  out: Out,
): Promise<void> {
  const { width, height, data } = await draw(w, h, ink)
  const image = sharp(data, { raw: { width, height, channels: 4 } }).withMetadata({ density: 144 })
  const packed = await image.webp({ quality: 88, smartSubsample: true, effort: 5 }).toBuffer()
  for (const name of [file].flat()) await out.file(name, packed)
}

/** A picture as large as the page. It is out of focus or quiet, so that one pixel per unit is enough. */
export async function writePhoto(file: string, w: number, h: number, ink: Ink, out: Out): Promise<void> {
  const { width, height, data } = await draw(w, h, ink, 1)
  const image = sharp(data, { raw: { width, height, channels: 4 } })
  await out.file(file, await image.webp({ quality: 88, smartSubsample: true, effort: 5 }).toBuffer())
}

export const sheetFamily = (name: string, ...sheets: SheetSource[]): Family => ({
  name,
  sources: ['art/draw', 'art/type', 'art/sheet.ts', `art/sheets/${name}.ts`],
  build: async out => {
    for (const sheet of sheets) await writeSheet(sheet, out)
  },
})
