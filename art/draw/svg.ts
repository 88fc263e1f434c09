/** A graphic is an SVG fragment in page units. It gets gradients and filters from `Defs`. */
export type Graphic = (d: Defs) => string

/** A gradient stop: offset from 0 to 1, and colour. */
export type Stop = [at: number, colour: string, alpha?: number]

const DOWN = 'x2="0" y2="1"'

export class Defs {
  #list: string[] = []

  #add(write: (id: string) => string): string {
    const id = `d${this.#list.length}`
    this.#list.push(write(id))
    return `url(#${id})`
  }

  #ramp(tag: string, stops: Stop[], at: string): string {
    const body = stops.map(([o, c, a = 1]) => `<stop offset="${o}" stop-color="${c}" stop-opacity="${a}"/>`)
    return this.#add(id => `<${tag} id="${id}" ${at}>${body.join('')}</${tag}>`)
  }

  /** Gradient along a line; without `at` it runs down the shape. */
  lin(stops: Stop[], at = DOWN): string {
    return this.#ramp('linearGradient', stops, at)
  }

  rad(stops: Stop[], at = ''): string {
    return this.#ramp('radialGradient', stops, at)
  }

  /** The `filter` attribute for these filter primitives. */
  filter(steps: string): string {
    const box = 'x="-60%" y="-60%" width="220%" height="220%"'
    return `filter="${this.#add(id => `<filter id="${id}" ${box}>${steps}</filter>`)}"`
  }

  /** The attribute of a shape that is blurred by `s`. */
  blur(s: number): string {
    return this.filter(`<feGaussianBlur stdDeviation="${s}"/>`)
  }

  /** The attribute of a shape that shows only where `body` is white. */
  mask(body: string): string {
    return `mask="${this.#add(id => `<mask id="${id}" maskUnits="userSpaceOnUse" x="-2000" y="-2000" width="6000" height="6000">${body}</mask>`)}"`
  }

  clip(body: string): string {
    return `clip-path="${this.#add(id => `<clipPath id="${id}">${body}</clipPath>`)}"`
  }

  toString(): string {
    return `<defs>${this.#list.join('')}</defs>`
  }
}

/** The whole picture, `scale` pixels per unit. */
export function svg(w: number, h: number, graphic: Graphic, scale = 2): string {
  const d = new Defs()
  const body = graphic(d)
  const size = `width="${w * scale}" height="${h * scale}" viewBox="0 0 ${w} ${h}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ${size}>${d}${body}</svg>`
}

export const group =
  (...inks: Graphic[]): Graphic =>
  d =>
    inks.map(i => i(d)).join('')

/** A graphic moved to (x, y), then scaled by `k` and rotated by `turn` degrees about that point. */
export const place =
  (x: number, y: number, graphic: Graphic, k = 1, turn = 0): Graphic =>
  d =>
    `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${k})">${graphic(d)}</g>`

export const faded =
  (opacity: number, graphic: Graphic): Graphic =>
  d =>
    `<g opacity="${opacity}">${graphic(d)}</g>`

export const plain =
  (body: string): Graphic =>
  () =>
    body

export const round = (n: number, digits = 2) => Number(n.toFixed(digits))
