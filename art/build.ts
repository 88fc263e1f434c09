/**
 * `npm run art` builds the families of art whose sources have changed into `public/pool`.
 * `npm run art -- ui fx` builds these families, changed or not; `--list` tells what the game asks for and nobody
 * has drawn yet.
 */
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { families } from './families.ts'
import type { Family, Out } from './forms.ts'
import { findMissing } from './missing.ts'
import { writeSizes } from './sizes.ts'

const POOL = 'public/pool'
/** One note for each family: the state of its sources when it was built, and its files. */
const NOTES = 'art/built'

interface Note {
  sources: string
  files: string[]
}

async function hashSources(family: Family): Promise<string> {
  const hash = createHash('sha256')
  for (const source of family.sources) {
    const isFolder = (await stat(source)).isDirectory()
    const files = isFolder
      ? (await readdir(source, { recursive: true })).sort().map(f => `${source}/${f}`)
      : [source]
    for (const file of files)
      if (!file.endsWith('.test.ts') && (await stat(file)).isFile())
        hash.update(`${file}\0`).update(await readFile(file))
  }
  if (family.asks) hash.update(await family.asks())
  return hash.digest('hex').slice(0, 16)
}

async function readNote(family: Family): Promise<Note | undefined> {
  const file = `${NOTES}/${family.name}.json`
  return existsSync(file) ? JSON.parse(await readFile(file, 'utf8')) : undefined
}

async function build(family: Family, sources: string, before: Note | undefined): Promise<void> {
  const files = new Set<string>()
  const path = async (name: string) => {
    files.add(name)
    await mkdir(dirname(`${POOL}/${name}`), { recursive: true })
    return `${POOL}/${name}`
  }
  const out: Out = { path, file: async (name, data) => writeFile(await path(name), data) }
  await family.build(out)
  for (const old of before?.files ?? []) if (!files.has(old)) await rm(`${POOL}/${old}`, { force: true })
  await mkdir(NOTES, { recursive: true })
  const note: Note = { sources, files: [...files].sort() }
  await writeFile(`${NOTES}/${family.name}.json`, `${JSON.stringify(note, null, 1)}\n`)
}

const asked = process.argv.slice(2)
if (asked.includes('--list')) {
  const missing = await findMissing()
  for (const [name, script] of [...missing].sort()) console.log(`${name}  (${script})`)
} else {
  const unknown = asked.filter(name => !families.some(f => f.name === name))
  if (unknown.length) throw new Error(`no family of art is called ${unknown.join(', ')}`)
  for (const family of families) {
    if (asked.length && !asked.includes(family.name)) continue
    const sources = await hashSources(family)
    const note = await readNote(family)
    const done = note?.sources === sources && note.files.every(f => existsSync(`${POOL}/${f}`))
    if (done && !asked.length) continue
    const start = performance.now()
    await build(family, sources, note)
    console.log(`${family.name}: ${((performance.now() - start) / 1000).toFixed(1)} s`)
  }
  await writeSizes()
}
