/*
 * Paints a night-time bar room as a 4096 by 512 panorama and returns it as WebP. Shapes are placed
 * in degrees on several `Wall` layers, each of which collects SVG and renders to a picture with a
 * clear background. The layers are stacked in order, glows by adding light and solid things by
 * covering, and the result is blurred. Lamps met on the way are only noted in a list; they are
 * drawn as discs after the blur, so their edges stay crisp.
 */
import sharp from 'sharp'
import { seededRandom } from './noise.ts'

/** Pixels per degree. The panorama goes once round and from 12 degrees below the horizon to 33 above it: the rest is dark. */
const K = 4096 / 360
const LOWEST = -12
const W = 360 * K
const H = 45 * K
const BLUR = 0.42
/**
 * Azimuth 0 lands in the middle, at pixel 2048. Nothing wraps round, so a shape that crosses 180
 * degrees is cut off at the picture's edge.
 */
const X = (azimuth: number) => (azimuth + 180) * K
/**
 * SVG counts downwards: 33 degrees is row 0, the horizon about row 375 and -12 degrees row 512.
 */
const Y = (elevation: number) => H - (elevation - LOWEST) * K

/** A lamp out of focus: azimuth, elevation, radius in degrees, colour, strength. */
type Light = [number, number, number, string, number]

const WALL_LAMPS = [-162, -130, -68, -34, 66, 100, 150]
const WINDOWS = [
  [-112, 28],
  [116, 22],
  [54, 22],
  [-22, 16],
] as const
const SHELVES = [4, 9.6, 15.2]
const BOTTLES = ['#4a180a', '#1d3a1c', '#6a320c', '#a8541a', '#14342f']
/**
 * Bare channels, because `disc` wraps them in `rgb()`; the bottles' colours go into `fill` as they
 * are.
 */
const BOTTLE_LIGHTS = ['255,190,110', '255,224,170', '255,150,70']
const CITY_LIGHTS = ['255,190,110', '120,215,220', '255,140,70', '90,170,200']

class Wall {
  #defs: string[] = []
  #body: string[] = []

  #ramp(tag: string, at: string, stops: readonly (readonly [number, string, number])[]): string {
    // Unique within one wall only. A fill from `down` must be used on the wall that made it, since
    // other walls count from g0 too.
    const id = `g${this.#defs.length}`
    const list = stops.map(([o, c, a]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`)
    this.#defs.push(`<${tag} id="${id}" ${at}>${list.join('')}</${tag}>`)
    return `url(#${id})`
  }

  down(stops: readonly (readonly [number, string])[]): string {
    return this.#ramp(
      'linearGradient',
      'x2="0" y2="1"',
      stops.map(([o, c]) => [o, c, 1]),
    )
  }

  /** A box by its lower left corner and size in degrees; two colours run from top to bottom. */
  box(azimuth: number, elevation: number, w: number, h: number, colour: string | readonly [string, string]) {
    const fill =
      typeof colour === 'string'
        ? colour
        : this.down([
            [0, colour[0]],
            [1, colour[1]],
          ])
    const place = `x="${X(azimuth)}" y="${Y(elevation + h)}" width="${w * K}" height="${h * K}"`
    this.#body.push(`<rect ${place} fill="${fill}"/>`)
  }

  glow(azimuth: number, elevation: number, rx: number, ry: number, colour: string) {
    const fill = this.#ramp('radialGradient', '', [
      [0, colour, 1],
      [0.35, colour, 0.44],
      [1, colour, 0],
    ])
    const place = `cx="${X(azimuth)}" cy="${Y(elevation)}" rx="${rx * K}" ry="${ry * K}"`
    this.#body.push(`<ellipse ${place} fill="${fill}"/>`)
  }

  /** Bokeh discs: flat, with a bright edge. */
  disc([azimuth, elevation, radius, colour, strength]: Light) {
    // The last tenth fades from full strength to nothing, which softens the rim.
    const stops = [
      [0, 0.72],
      [0.8, 0.86],
      [0.9, 1],
      [1, 0],
    ] as const
    const fill = this.#ramp(
      'radialGradient',
      '',
      stops.map(([o, a]) => [o, `rgb(${colour})`, a * strength]),
    )
    const place = `cx="${X(azimuth)}" cy="${Y(elevation)}" r="${radius * K}"`
    this.#body.push(`<circle ${place} fill="${fill}"/>`)
  }

  render(): Promise<Buffer> {
    const size = `width="${W}" height="${H}"`
    const text = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><defs>${this.#defs.join('')}</defs>${this.#body.join('')}</svg>`
    return sharp(Buffer.from(text), { unlimited: true }).png({ compressionLevel: 1 }).toBuffer()
  }
}

/** The lounge at night: blurred shapes, then every lamp as bokeh. */
export async function lounge(): Promise<Buffer> {
  const r = seededRandom(5)
  const pick = <T>(list: readonly T[]) => list[Math.floor(r() * list.length)]
  const lights: Light[] = []

  const panels = new Wall()
  // The box below runs from 55 down to -35 degrees, so an offset o lies at 55 - 90 * o. The sharp
  // step at 0.567 falls at about 4 degrees, where the strip from 3.6 to 4.2 covers it.
  const night = [
    [0, '#060403'],
    [0.26, '#140b07'],
    [0.39, '#2a160d'],
    [0.567, '#38200f'],
    [0.568, '#23130b'],
    [0.7, '#1a0e08'],
    [0.71, '#0d0705'],
    [1, '#060403'],
  ] as const
  panels.box(-180, -35, 360, 90, panels.down(night))
  for (let a = -180; a < 180; a += 9) {
    panels.box(a + 0.6, -7, 7.8, 10, '#331b0f')
    panels.box(a + 1.2, -6.3, 6.6, 8.6, '#22120a')
    panels.box(a, 3.6, 9, 0.6, '#6a3c1e')
  }
  const wallGlow = new Wall()
  for (const a of WALL_LAMPS) {
    wallGlow.glow(a, 13, 10, 16, '#905024')
    wallGlow.glow(a, 4, 8, 11, '#623211')
    wallGlow.box(a - 0.9, 8.2, 1.8, 2.6, ['#5a3a1c', '#8a5426'])
  }

  const niche = new Wall()
  niche.box(0.5, 2, 45, 20, '#2a160c')
  const nicheGlow = new Wall()
  nicheGlow.glow(23, 11, 31, 15, '#623411')

  const bar = new Wall()
  bar.box(-4, -8, 54, 8, ['#4a2814', '#1c0e08'])
  bar.box(-4.5, -0.1, 55, 0.9, '#b06a34')
  for (const shelf of SHELVES) {
    bar.box(2, shelf, 42, 4.9, ['#54290e', '#e08a34'])
    // Steps are at least 0.9 and bottles 0.8 wide, so they never overlap. The last one ends before
    // 43.8, inside the shelf's end at 44.
    for (let a = 2.3; a < 43; a += 0.9 + r() * 0.8) {
      const h = 2.6 + r() * 1.9
      bar.box(a, shelf, 0.8, h * 0.7, pick(BOTTLES))
      // The neck starts slightly below the body's top, so no gap shows between them.
      bar.box(a + 0.25, shelf + h * 0.68, 0.3, h * 0.3, '#26100a')
      if (r() < 0.4) {
        lights.push([a, shelf + 0.6 + r() * h, 0.42 + r() * 0.34, pick(BOTTLE_LIGHTS), 0.3 + r() * 0.45])
      }
    }
  }
  for (let a = -0.1; a < 47; a += 6.6) {
    bar.box(a + 0.9, -8, 0.4, 5.2, '#160b07')
    bar.box(a, -3.1, 2.4, 1, '#6e1a12')
  }
  for (const [a, w] of WINDOWS) {
    bar.box(a, 1, w, 24, ['#061018', '#1b4a5a'])
    for (let i = 0; i < 50; i++) {
      // The product of two draws leans towards 0 and crowds the lights low in the window: two
      // draws of 0.5 give 5.75 degrees, where a single one would give 9.5.
      lights.push([a + r() * w, 2 + r() * r() * 15, 0.32 + r() * 0.45, pick(CITY_LIGHTS), 0.16 + r() * 0.42])
    }
    for (const share of [0, 0.5, 1]) bar.box(a + w * share - 0.4, 1, 0.8, 24, '#150b06')
  }

  // A row of small lamps over the bar, the brightest things in the room.
  const barGlow = new Wall()
  for (let a = 2.4; a < 46; a += 5.9) {
    barGlow.glow(a, 3.2, 4.2, 4.6, '#b4642a')
    lights.push([a, 3.5, 0.72, '255,240,214', 0.95])
  }

  const discs = new Wall()
  for (const light of lights) discs.disc(light)
  // Added light brightens what lies below, and clear pixels change nothing.
  const add = async (wall: Wall) => ({ input: await wall.render(), blend: 'add' as const })
  const sharpWall = await sharp(await panels.render())
    .composite([
      await add(wallGlow),
      { input: await niche.render() },
      await add(nicheGlow),
      { input: await bar.render() },
      await add(barGlow),
    ])
    .removeAlpha()
    .png({ compressionLevel: 1 })
    .toBuffer()
  // Compositing and blurring need separate pipelines: sharp runs the steps of one pipeline in its
  // own order and would blur before it composites. The radius is 0.42 degrees, about 4.8 pixels.
  const soft = await sharp(sharpWall)
    .blur(K * BLUR)
    .png({ compressionLevel: 1 })
    .toBuffer()
  const done = await sharp(soft)
    .composite([await add(discs)])
    .removeAlpha()
    .png({ compressionLevel: 1 })
    .toBuffer()
  return sharp(done).webp({ quality: 82 }).toBuffer()
}
