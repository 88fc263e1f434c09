import { execFile, execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter } from 'node:path'
import { promisify } from 'node:util'
import { round } from '../draw/svg.ts'
import type { FaceWidths, Widths } from '../formats.ts'
import type { Output, Target } from '../target.ts'
import { Face } from '../text/face.ts'
import { usedCharacters } from './used.ts'

const run = promisify(execFile)

const file = (font: string, part: string, weight: number) =>
  `node_modules/@fontsource/${font}/files/${font}-${part}-${weight}-normal.woff`

/** The alphabets of the Latin faces: plain Latin, then what is fetched when somebody types it. */
const ALPHABETS = ['latin', 'latin-ext', 'vietnamese', 'cyrillic']
const SIMPLE = ['noto-sans-sc', 'chinese-simplified'] as const
const TRADITIONAL = ['noto-sans-tc', 'chinese-traditional'] as const

/** Code points per range file of a Chinese font: about 250 characters, 45 kB. */
const RANGE = 0x300
const rangeStart = (code: number) => code - (code % RANGE)

const hex = (code: number) => code.toString(16).toUpperCase()

/** The CSS `unicode-range` of the characters that a subset owns. To stay short it spans those that nobody owns. */
function unicodeRange(subset: Subset, owners: Map<number, Subset>): string {
  const codes = subset.codes.filter(code => owners.get(code) === subset)
  const isFree = (from: number, to: number) => {
    for (let c = from + 1; c < to; c++) if (owners.has(c)) return false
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

/** Kerning is dropped, so that a line is as wide as the sum of its characters. */
async function writeSubset({ name, source, codes }: Subset, out: Output): Promise<void> {
  const options = [
    source,
    `--unicodes=${codes.map(hex).join()}`,
    '--flavor=woff2',
    '--layout-features=',
    '--no-hinting',
    '--desubroutinize',
  ]
  await out.cached([name, options, await readFile(source)], async out => {
    installFontTools()
    const folder = await mkdtemp(`${tmpdir()}/font-`)
    try {
      await run('pyftsubset', [...options, `--output-file=${folder}/subset`])
      await out.file(`fonts/${name}.woff2`, await readFile(`${folder}/subset`))
    } finally {
      await rm(folder, { recursive: true })
    }
  })
}

/** Blocks, so that subsets made side by side do not install it twice. */
function installFontTools(): void {
  if (process.env.PATH?.split(delimiter).some(folder => existsSync(`${folder}/pyftsubset`))) return
  execFileSync('apt-get', ['update', '-qq'])
  execFileSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'fonttools', 'python3-brotli'])
}

/** One shipped file: these characters of that font. */
interface Subset {
  name: string
  source: string
  codes: number[]
}

const codesOf = (source: string) =>
  [...new Face(source).chars.keys()].filter(c => c >= 0x20).sort((a, b) => a - b)

function latinSubsets(font: string, weight: number): Subset[] {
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
 * The characters of simplified or traditional Chinese as GB 2312 and Big5 list them. Texts in the other script
 * are no reason to make a player's first file larger.
 */
function scriptOf(isTw: boolean): (code: number) => boolean {
  const [code, first, last] = isTw ? ['big5', 0xa4, 0xc6] : ['gbk', 0xb0, 0xf7]
  const bytes: number[] = []
  for (let a = first; a <= last; a++) for (let b = isTw ? 0x40 : 0xa1; b < 0xff; b++) bytes.push(a, b)
  const list = new Set([...new TextDecoder(code).decode(Uint8Array.from(bytes))].map(c => c.codePointAt(0)!))
  return c => c < 0x3400 || c > 0x9fff || list.has(c)
}

/**
 * The characters that the texts use, then the whole font by fixed ranges. The range files hold the used characters
 * too, so a new text never changes them.
 */
function chineseSubsets(weight: number, isTw: boolean, latin: Set<number>, used: Set<number>): Subset[] {
  const [main, fallback] = isTw ? [TRADITIONAL, SIMPLE] : [SIMPLE, TRADITIONAL]
  const stem = `${main[0]}-${weight}`
  const source = file(main[0], main[1], weight)
  const codes = codesOf(source).filter(c => !latin.has(c))
  const known = new Set(codes)
  const other = file(fallback[0], fallback[1], weight)
  const missing = codesOf(other).filter(c => used.has(c) && !latin.has(c) && !known.has(c))
  const starts = new Set(codes.map(rangeStart))
  return [
    { name: `${stem}-texts`, source, codes: codes.filter(c => used.has(c)) },
    { name: `${stem}-fallback`, source: other, codes: missing },
    ...[...starts].map(start => ({
      name: `${stem}-${hex(start).padStart(4, '0')}`,
      source,
      codes: codes.filter(c => rangeStart(c) === start),
    })),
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
  return { chars }
}

async function build(out: Output): Promise<void> {
  const used = new Set([...usedCharacters(), '′', '″'].map(c => c.codePointAt(0)!))
  const rules: string[] = []
  const files = new Map<string, Subset>()
  // `document.fonts.load` fetches every file that is declared for a character, so only the first one is.
  const declare = (family: string, weight: number, subsets: Subset[]) => {
    const owners = new Map<number, Subset>()
    for (const subset of subsets)
      for (const code of subset.codes) if (!owners.has(code)) owners.set(code, subset)
    for (const subset of subsets) {
      files.set(subset.name, subset)
      const range = unicodeRange(subset, owners)
      if (range)
        rules.push(
          `@font-face{font-family:"${family}";font-weight:${weight};src:url(${subset.name}.woff2) format("woff2");unicode-range:${range}}`,
        )
    }
  }
  const rounded = latinSubsets('nunito', 800)
  const upright = latinSubsets('noto-sans-sc', 500)
  // The Chinese files serve both targets, so they leave out only what both Latin faces have.
  const inBoth = new Set(rounded.flatMap(c => c.codes).filter(c => upright.some(u => u.codes.includes(c))))
  for (const isTw of [false, true]) {
    const end = isTw ? '-tw' : ''
    const own = new Set([...used].filter(scriptOf(isTw)))
    const chinese = (weight: number) => chineseSubsets(weight, isTw, inBoth, own)
    declare(`plain${end}`, 500, [...upright, ...chinese(500)])
    // Bold text is names, keys and titles: its Latin letters are the round ones on every screen.
    declare(`plain${end}`, 700, [...rounded, ...chinese(700)])
    declare(`round${end}`, 800, [...rounded, ...chinese(700)])
  }
  const left = [...files.values()]
  const work = async () => {
    for (let subset = left.pop(); subset; subset = left.pop()) await writeSubset(subset, out)
  }
  await Promise.all([work(), work(), work(), work()])
  await out.file('fonts/fonts.css', `${rules.join('\n')}\n`)

  const widths: Widths = {
    regular: widthsOf([...ALPHABETS.map(part => file('noto-sans-sc', part, 500)), file(...SIMPLE, 500)]),
    bold: widthsOf([...ALPHABETS.map(part => file('nunito', part, 800)), file(...SIMPLE, 700)]),
  }
  await out.file('fonts/widths.json', `${JSON.stringify(widths)}\n`)
}

export const fonts: Target = {
  name: 'fonts',
  sources: ['art/fonts', 'art/text/face.ts'],
  inputs: () => [...usedCharacters()].sort().join(''),
  build,
}
