import { readdir, readFile } from 'node:fs/promises'
import { writeSizes } from './sizes.ts'

const FILE = /^(?!.*[\s:$*{}]).+\.(spl|png|jpe?g|x3d|wav|mp3|mp4)$/i
const SPRITE =
  /^(btnr?|img\d*|icon\d*|icn|box|ui|txt|txtimg|fx|menu|dlg|bg|inner|voice|win|sys|bdys)(_[A-Za-z0-9]+)+$/

async function* scripts(): AsyncGenerator<[file: string, text: string]> {
  for (const folder of ['pool', 'host'])
    for (const file of await readdir(folder, { recursive: true }))
      if (/\.ts$/.test(file) && !/\.test\.ts$|trial/.test(file))
        yield [`${folder}/${file}`, await readFile(`${folder}/${file}`, 'utf8')]
}

/** Prints the files and sprites that the game's code names and `public/pool` lacks. */
export async function listMissing(): Promise<void> {
  const { sheets } = await writeSizes()
  const files = new Set((await readdir('public/pool', { recursive: true })).map(f => f.replaceAll('\\', '/')))
  const sprites = new Set(Object.values(sheets).flatMap(list => list.map(([name]) => name)))
  const missing = new Map<string, string>()
  for await (const [file, text] of scripts())
    for (const [, , name] of text.matchAll(/(['"`])((?:(?!\1)[^\\\n])*)\1/g)) {
      const path = name.replace(/^(pool:\/\/|pool\/)/, '')
      const known = FILE.test(name)
        ? files.has(path) || [...files].some(f => f.endsWith(`/${path}`))
        : !SPRITE.test(name) || sprites.has(name)
      if (!known && !missing.has(name)) missing.set(name, file)
    }
  for (const [name, file] of [...missing].sort()) console.log(`${name}  (${file})`)
  console.log(`${missing.size} names are missing`)
}
