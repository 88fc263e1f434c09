import { BRASS, IVORY } from '../draw/colours.ts'
import { type Graphic, round, type Stop } from '../draw/svg.ts'
import { Face } from './face.ts'

/** The faces that drawn words use. Latin comes from the rounded face, the rest from the Chinese ones. */
const files = {
  latin: 'node_modules/@fontsource/nunito/files/nunito-latin-900-normal.woff',
  cn: 'node_modules/@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-700-normal.woff',
  tw: 'node_modules/@fontsource/noto-sans-tc/files/noto-sans-tc-chinese-traditional-700-normal.woff',
}
type FaceName = keyof typeof files
const faces = new Map<FaceName, Face>()

function face(name: FaceName): Face {
  let f = faces.get(name)
  if (!f) {
    f = new Face(files[name])
    faces.set(name, f)
  }
  return f
}

export type Lang = 'cn' | 'en' | 'tw'

interface Line {
  width: number
  latin: string
  chinese: string
  size: number
}

/** Sets one line with its base line at y 0, starting at x 0. All digits are as wide as the widest. */
export function set(text: string, size: number, lang: Lang = 'en', tracking = 0): Line {
  const latin = face('latin')
  const digit = Math.max(...[...'0123456789'].map(c => latin.width(c))) * size
  const line: Line = { width: -tracking * size, latin: '', chinese: '', size }
  for (const char of text) {
    const isLatin = latin.has(char)
    const f = isLatin ? latin : face(lang === 'tw' ? 'tw' : 'cn')
    if (!f.has(char)) throw new Error(`no face has "${char}" of "${text}"`)
    const own = f.width(char) * size
    const step = /\d/.test(char) ? digit : own
    const x = line.width + tracking * size
    line[isLatin ? 'latin' : 'chinese'] += f.path(char, size, x + (step - own) / 2)
    line.width = x + step
  }
  return line
}

/** Chinese has no rounded face: a stroke in its own colour rounds its corners. */
export function fillLine({ latin, chinese, size }: Line, colour: string): string {
  const soft = `stroke="${colour}" stroke-linejoin="round" stroke-width="${round(size * (size >= 48 ? 0.015 : 0.005))}"`
  return (
    (latin && `<path d="${latin}" fill="${colour}"/>`) +
    (chinese && `<path d="${chinese}" fill="${colour}" ${soft}/>`)
  )
}

interface Style {
  lang?: Lang
  fill?: string | Stop[]
  anchor?: 'left' | 'middle'
  /** Shrinks the line to this width. */
  fit?: number
  shadow?: boolean
  tracking?: number
}

/** Text with the standard shadow; (x, y) is the left end or the middle of its base line. */
export function words(text: string, x: number, y: number, size: number, style: Style = {}): Graphic {
  const { lang, fill = IVORY, anchor = 'middle', fit = Infinity, shadow = true, tracking } = style
  const line = set(text, size, lang, tracking)
  const k = Math.min(1, fit / line.width)
  const left = anchor === 'middle' ? x - (line.width * k) / 2 : x
  return d => {
    const top = `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${round(-size * 0.78)}" y2="${round(size * 0.06)}"`
    const colour = typeof fill === 'string' ? fill : d.lin(fill, top)
    const dark = shadow
      ? `<g opacity=".75" transform="translate(0 ${round(size * 0.05)})">${fillLine(line, '#000')}</g>` +
        `<g opacity=".5" ${d.blur(round(size * 0.045))}>${fillLine(line, '#000')}</g>`
      : ''
    return `<g transform="translate(${round(left)} ${y}) scale(${round(k, 4)})">${dark}${fillLine(line, colour)}</g>`
  }
}

export const title = (text: string, x: number, y: number, size: number, style: Style = {}) =>
  words(text, x, y, size, { fill: BRASS, ...style })
