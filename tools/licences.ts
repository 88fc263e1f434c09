import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

const PACKAGE = /node_modules\/((?:@[\w-]+\/)?[\w.-]+)\//g
const read = (...path: string[]) => readFileSync(join(...path), 'utf8')

/**
 * What LICENCES.md has no row for: packages with code among these modules of the page, and those whose fonts and icons
 * the art takes in.
 */
export function unlicensed(modules: readonly string[]): string[] {
  const { devDependencies } = JSON.parse(read('package.json'))
  const fonts = Object.keys(devDependencies).filter(name => name.startsWith('@fontsource/'))
  const art = readdirSync('art', { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.ts'))
  const icons = art.flatMap(file => namesIn(read('art', file)))
  const names = new Set([...modules.flatMap(id => namesIn(id).slice(-1)), ...fonts, ...icons])
  const list = read('LICENCES.md')
  return [...names]
    .map(name => `${name} ${JSON.parse(read('node_modules', name, 'package.json')).version}`)
    .filter(title => !list.includes(`| ${title} |`))
}

/** Names of the packages whose files a text mentions. */
const namesIn = (text: string) => Array.from(text.matchAll(PACKAGE), ([, name]) => name)
