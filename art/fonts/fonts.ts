import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { promisify } from 'node:util'
import { round } from '../draw/svg.ts'
import type { FaceWidths, Family, Out, Widths } from '../forms.ts'
import { Face } from '../type/face.ts'
import { usedCharacters } from './used.ts'

const run = promisify(execFile)

const file = (font: string, part: string, weight: number) =>
  `node_modules/@fontsource/${font}/files/${font}-${part}-${weight}-normal.woff`

/** The alphabets of the Latin faces: plain Latin, then what is fetched when somebody types it. */
const ALPHABETS = ['latin', 'latin-ext', 'vietnamese', 'cyrillic']
const SIMPLE = ['noto-sans-sc', 'chinese-simplified'] as const
const TRADITIONAL = ['noto-sans-tc', 'chinese-traditional'] as const

/** Characters that no text of the game uses lie in files of this many. */
const SLICE = 256

const hex = (code: number) => code.toString(16).toUpperCase()

/**
 * Ranges as `unicode-range` and the cutting tool take them. They run on over characters that no other file of
 * the family has, which keeps them short.
 */
function ranges(codes: number[], others: Set<number>): string {
  const isFree = (from: number, to: number) => {
    for (let c = from + 1; c < to; c++) if (others.has(c)) return false
    return true
  }
  const parts: string[] = []
  for (let i = 0; i < codes.length; i++) {
    const from = codes[i]
    while (i + 1 < codes.length && isFree(codes[i], codes[i + 1])) i++
    parts.push(codes[i] === from ? `U+${hex(from)}` : `U+${hex(from)}-${hex(codes[i])}`)
  }
  return parts.join(',')
}

/** Cuts a font down to these characters. Kerning goes too, so that a line is as wide as the sum of its letters. */
async function cut(source: string, characters: string, target: string): Promise<void> {
  await run('pyftsubset', [
    source,
    `--unicodes=${characters}`,
    `--output-file=${target}`,
    '--flavor=woff2',
    '--layout-features=',
    '--no-hinting',
    '--desubroutinize',
  ])
}

async function installCutter(): Promise<void> {
  if (existsSync('/usr/bin/pyftsubset')) return
  await run('apt-get', ['update', '-qq'])
  await run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'fonttools', 'python3-brotli'])
}

/** One shipped file: these characters of that font. */
interface Cut {
  name: string
  source: string
  codes: number[]
}

const codesOf = (source: string) =>
  [...new Face(source).chars.keys()].filter(c => c >= 0x20).sort((a, b) => a - b)

function latinCuts(font: string, weight: number): Cut[] {
  const taken = new Set<number>()
  return ALPHABETS.map(part => ({ name: `${font}-${weight}-${part}`, source: file(font, part, weight) }))
    .filter(({ source }) => existsSync(source))
    .map(c => {
      const codes = codesOf(c.source).filter(code => !taken.has(code))
      for (const code of codes) taken.add(code)
      return { ...c, codes }
    })
}

/**
 * The characters of simplified or traditional Chinese as the old two-byte codes list them. Texts in the other script
 * are no reason to make a player's first file larger.
 */
function scriptOf(isTw: boolean): (code: number) => boolean {
  const [code, first, last] = isTw ? ['big5', 0xa4, 0xc6] : ['gbk', 0xb0, 0xf7]
  const bytes: number[] = []
  for (let a = first; a <= last; a++) for (let b = isTw ? 0x40 : 0xa1; b < 0xff; b++) bytes.push(a, b)
  const list = new Set([...new TextDecoder(code).decode(Uint8Array.from(bytes))].map(c => c.codePointAt(0)!))
  return c => c < 0x3400 || c > 0x9fff || list.has(c)
}

/** First what the game's texts use, from either font, then the rest of the first font in slices. */
function chineseCuts(weight: number, isTw: boolean, latin: Set<number>, used: Set<number>): Cut[] {
  const [first, second] = isTw ? [TRADITIONAL, SIMPLE] : [SIMPLE, TRADITIONAL]
  const source = file(first[0], first[1], weight)
  const own = codesOf(source).filter(c => !latin.has(c))
  const known = new Set(own)
  const other = file(second[0], second[1], weight)
  const missing = codesOf(other).filter(c => used.has(c) && !latin.has(c) && !known.has(c))
  const rest = own.filter(c => !used.has(c))
  return [
    { name: `${first[0]}-${weight}`, source, codes: own.filter(c => used.has(c)) },
    { name: `${second[0]}-${weight}-more`, source: other, codes: missing },
    ...Array.from({ length: Math.ceil(rest.length / SLICE) }, (_, i) => {
      const codes = rest.slice(i * SLICE, (i + 1) * SLICE)
      return { name: `${first[0]}-${weight}-${hex(codes[0])}`, source, codes }
    }),
  ].filter(({ codes }) => codes.length)
}

/** Widths of the letters that are not as wide as a Chinese character. The first face that has a letter sets it. */
function widthsOf(files: string[]): FaceWidths {
  const faces = files.filter(existsSync).map(f => new Face(f))
  const chars: Record<string, number> = {}
  for (const face of faces)
    for (const code of [...face.chars.keys()].sort((a, b) => a - b)) {
      const char = String.fromCodePoint(code)
      const width = round(face.width(char), 3)
      if (code >= 0x20 && !(char in chars) && (code < 0x2e80 || width !== 1)) chars[char] = width
    }
  return { ascent: round(faces[0].ascent, 3), descent: round(faces[0].descent, 3), chars }
}

async function build(out: Out): Promise<void> {
  await installCutter()
  const used = new Set([...(await usedCharacters()), '′', '″'].map(c => c.codePointAt(0)!))
  const rules: string[] = []
  const files = new Map<string, Cut>()
  const declare = (family: string, weight: number, cuts: Cut[]) => {
    for (const { name, source, codes } of cuts) {
      const others = new Set(cuts.flatMap(c => (c.name === name ? [] : c.codes)))
      const range = ranges(codes, others)
      rules.push(
        `@font-face{font-family:"${family}";font-weight:${weight};src:url(${name}.woff2) format("woff2");unicode-range:${range}}`,
      )
      files.set(name, { name, source, codes })
    }
  }
  const rounded = latinCuts('nunito', 800)
  const upright = latinCuts('noto-sans-sc', 500)
  // The Chinese files serve both families, so they leave out only what both Latin faces have.
  const inBoth = new Set(rounded.flatMap(c => c.codes).filter(c => upright.some(u => u.codes.includes(c))))
  for (const isTw of [false, true]) {
    const end = isTw ? '-tw' : ''
    const own = new Set([...used].filter(scriptOf(isTw)))
    const chinese = (weight: number) => chineseCuts(weight, isTw, inBoth, own)
    declare(`plain${end}`, 500, [...upright, ...chinese(500)])
    declare(`plain${end}`, 700, [...latinCuts('noto-sans-sc', 700), ...chinese(700)])
    declare(`round${end}`, 800, [...rounded, ...chinese(700)])
  }
  const left = [...files.values()]
  const work = async () => {
    for (let c = left.pop(); c; c = left.pop())
      await cut(
        c.source,
        c.codes.map(code => `U+${hex(code)}`).join(),
        await out.path(`fonts/${c.name}.woff2`),
      )
  }
  await Promise.all([work(), work(), work(), work()])
  await out.file('fonts/fonts.css', `${rules.join('\n')}\n`)

  const plain = (weight: number) =>
    widthsOf([...ALPHABETS.map(part => file('noto-sans-sc', part, weight)), file(...SIMPLE, weight)])
  const widths: Widths = {
    plain: { 500: plain(500), 700: plain(700) },
    round: {
      800: widthsOf([...ALPHABETS.map(part => file('nunito', part, 800)), file(...SIMPLE, 700)]),
    },
  }
  await out.file('fonts/widths.json', `${JSON.stringify(widths)}\n`)
}

export const fonts: Family = {
  name: 'fonts',
  sources: ['art/fonts', 'art/type/face.ts'],
  asks: async () => [...(await usedCharacters())].sort().join(''),
  build,
}
