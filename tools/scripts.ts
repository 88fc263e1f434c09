/** Writes `pool/generated/` from the files of `pool/`. Every command that needs it calls `generate` first. */
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { basename, join, posix, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

export const POOL = fileURLToPath(new URL('../pool', import.meta.url))
export const GENERATED = join(POOL, 'generated')

/** A script's path is the first of these that holds its file, plus its name. Feature folders below don't count. */
const SCRIPT_FOLDERS = [
  'data/dlc/',
  'data/',
  'txt/',
  'ui/dlc/',
  'ixo/Pool/data/',
  'ixo/Pool/dlc/',
  'ixo/Pool/game/ai/',
  'ixo/Pool/game/',
  'ixo/Pool/txt/',
  'ixo/Pool/ui/demo/',
  'ixo/Pool/ui/',
]
/** The entry pages import these directly, so nothing loads them by path. */
const ALWAYS_LOADED = /^(ui\/(?!dlc\/)|nt\/|data\/editions\/)/
const NOT_GAME_CODE = /(\.test|bench|[fF]ixture)\.ts$|(^|\/)(fixture|generated)\//

const SCRIPT_EXPORT = /^export (default\b|(const|function) imports\b|\{[^}]*\b(default|imports)\b)/m
const START_EXPORT = /^export (const|function) atStart\b/m

/** Text of each file, by its path below `pool/`. */
type Sources = ReadonlyMap<string, string>

export function readSources(): Sources {
  const files = readdirSync(POOL, { recursive: true, encoding: 'utf8' })
    .map(file => file.replaceAll(sep, '/'))
    .filter(file => file.endsWith('.ts') && !NOT_GAME_CODE.test(file))
  return new Map(files.sort().map(file => [file, readFileSync(join(POOL, file), 'utf8')]))
}

/** File of each script, by the path that the game loads it with. */
export function findScripts(sources: Sources): Map<string, string> {
  const scripts = new Map<string, string>()
  for (const [file, text] of sources) {
    if (ALWAYS_LOADED.test(file) || !SCRIPT_EXPORT.test(text)) continue
    const folder = file.includes('/') ? SCRIPT_FOLDERS.find(folder => file.startsWith(folder)) : ''
    if (folder === undefined) throw new Error(`pool/${file} is a script outside of all script folders`)
    const path = folder + basename(file, '.ts')
    const other = scripts.get(path)
    if (other) throw new Error(`pool/${other} and pool/${file} are both the script "${path}"`)
    scripts.set(path, file)
  }
  return scripts
}

/** How a generated file imports a file of `pool/`. */
const specifier = (file: string) => JSON.stringify(posix.join('..', file))

function scriptTable(sources: Sources) {
  const scripts = [...findScripts(sources)]
  return [
    `import type { ScriptTable } from '#host/types.ts'`,
    'export type ScriptPath =',
    ...scripts.map(([path]) => `  | '${path}'`),
    'export const scripts: ScriptTable = {',
    ...scripts.map(([path, file]) => `  '${path}': () => import(${specifier(file)}),`),
    '}',
  ]
}

function startList(sources: Sources) {
  const files = [...sources].filter(([, text]) => START_EXPORT.test(text)).map(([file]) => file)
  return [
    ...files.map((file, i) => `import { atStart as start${i} } from ${specifier(file)}`),
    `export const atStart = [${files.map((_, i) => `start${i}`).join(', ')}] as const`,
  ]
}

export function generate() {
  const sources = readSources()
  write('scripts.ts', scriptTable(sources))
  write('atStart.ts', startList(sources))
}

/**
 * Writes a file only on a change, so that watchers stay quiet, and by renaming, since several commands may run at once.
 */
function write(name: string, lines: readonly string[]) {
  const file = join(GENERATED, name)
  const text = ['// Written by tools/scripts.ts. Do not edit.', ...lines, ''].join('\n')
  if (existsSync(file) && readFileSync(file, 'utf8') === text) return
  mkdirSync(GENERATED, { recursive: true })
  const draft = `${file}.${process.pid}`
  writeFileSync(draft, text)
  renameSync(draft, file)
}
