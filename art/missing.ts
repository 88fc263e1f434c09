import { readdir, readFile } from 'node:fs/promises'
import type { Sizes } from './formats.ts'

/** Meshes are not among them: the renderer generates those from their names. */
const FILE = /^[^\s:{}]*\w[^\s:{}]*\.(spl|png|jpe?g|wav|mp3|mp4)$/i
const SPRITE =
  /^(btnr?|img\d*|icon\d*|icn|box|ui|txt|txtimg|fx|menu|dlg|bg|inner|voice_[lr]|win|sys|bdys)(_[A-Za-z0-9*]+)+$/

/** Files that players create or that the photo server holds. */
const OTHERS = [
  'userPic.jpg',
  'PhotoPice.jpg',
  'PhotoPice.png',
  '_128.jpg',
  'pool_*.mp4',
  '*avt/1200x628.png',
]

/** The files and sprites that the game's scripts name and `public/pool` lacks; what a script puts in is a `*`. */
export async function findMissing(): Promise<Map<string, string>> {
  const { sheets }: Sizes = JSON.parse(await readFile('public/pool/sheets.json', 'utf8'))
  const files = (await readdir('public/pool', { recursive: true })).map(f => f.replaceAll('\\', '/'))
  const sprites = Object.values(sheets).flatMap(list => list.map(([name]) => name))
  // Some scripts name a picture without its folder and ending.
  const stems = files.map(f => f.replace(/^.*\/|\.\w+$/g, ''))
  const isKnown = (name: string, among: string[], before: string) => {
    const form = name.replace(/[.+()[\]^$|\\]/g, '\\$&').replaceAll('*', '.*')
    const whole = new RegExp(`^(.*${before})?${form}$`)
    return among.some(one => whole.test(one))
  }
  const missing = new Map<string, string>()
  for (const script of await readdir('pool', { recursive: true })) {
    if (!script.endsWith('.ts') || /(\.test|fixture)\.ts$/.test(script)) continue
    const text = await readFile(`pool/${script}`, 'utf8')
    for (const [, , quoted] of text.matchAll(/(['"`])((?:(?!\1)[^\\\n])*)\1/g)) {
      const name = quoted.replace(/^(pool:\/\/|pool\/)/, '').replace(/\$\{[^}]*\}/g, '*')
      if (OTHERS.includes(name)) continue
      // Icons are named without their size.
      const isThere = FILE.test(name)
        ? isKnown(name, files, '/')
        : !SPRITE.test(name) || isKnown(name, [...sprites, ...stems], '_')
      if (!isThere) missing.set(name, `pool/${script}`)
    }
  }
  return missing
}
