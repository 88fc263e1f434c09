import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'

/** A top-level part of the project, with what it may import. */
interface Room {
  folder: string
  /** Folders and files it may import from. */
  from: readonly string[]
  /** Folders of which it may import types only. */
  types?: readonly string[]
  /** Packages it may import; node's own count as "node". */
  packages?: readonly string[] | 'all'
}

/** The deepest folder that holds a file says which room it is in. */
const ROOMS: readonly Room[] = [
  { folder: 'host/hud', from: [] },
  { folder: 'host/physics', from: [] },
  { folder: 'host/scene', from: ['host/physics'], types: ['host/hud'] },
  { folder: 'host/paint', from: ['host/hud', 'host/scene'], types: ['art'], packages: 'all' },
  { folder: 'host/ar', from: [], types: ['host/scene'] },
  { folder: 'host/services', from: ['protocol'], packages: ['idb', 'pinyin-pro'] },
  { folder: 'host', from: ['host', 'protocol'], types: ['art'] },
  { folder: 'pool', from: ['protocol'], types: ['host'] },
  { folder: 'protocol', from: [] },
  { folder: 'server', from: ['protocol'], packages: 'all' },
  { folder: 'art', from: ['host/paint/scene/lamps.ts'], types: ['pool', 'host'], packages: 'all' },
]
/** Inside a room: files of the first folder import nothing from the second, except types from the third. */
const LAYERS: readonly (readonly [lower: string, upper: string, types?: string])[] = [
  ['pool/data/', 'pool/ui/', 'pool/ui/app/'],
  ['pool/data/', 'pool/ixo/', 'pool/ixo/Pool/game/'],
  ['pool/nt/', 'pool/ui/', 'pool/ui/app/'],
  ['pool/nt/', 'pool/ixo/'],
  ['pool/ixo/Pool/game/', 'pool/ixo/Pool/ui/'],
]
/** Campaigns and stages are written for the game's rules and screens, so they belong to no layer. */
const CONTENT = 'pool/data/dlc/'
/** Files that run in Node alone may use its modules and `ws`. */
const IN_NODE = /headless\.ts$/
/** Tests, what only they use, and measurements. */
const FREE = /(\.test|bench|[fF]ixture)\.ts$|\/fixture\//

const OWN_CLOCK = /\bDate\.now\b|\bnew Date\(\s*\)|\bMath\.random\b/
/** Only the renderer and browser code may read the real clock and random numbers. */
const REAL_WORLD = /^host\/paint\/|browser/

const IMPORT = /^\s*(?:import|export)\s+(type\s)?(?:[^'"]*?\sfrom\s+)?'([^']+)'|\bimport\('([^']+)'\)/gm

/**
 * Finds what neither the compiler nor the linter knows: imports between the wrong rooms, and reads of the real clock.
 */
export function roomFaults(): string[] {
  return ['host', 'pool', 'protocol', 'server', 'art'].flatMap(filesIn).flatMap(file => {
    const text = readFileSync(file, 'utf8')
    return [
      ...(FREE.test(file) ? [] : importFaults(file, text)),
      ...(/^(host|pool)\//.test(file) && !REAL_WORLD.test(file) ? clockFaults(file, text) : []),
    ]
  })
}

function importFaults(file: string, text: string) {
  const faults: string[] = []
  const room = roomOf(file)
  if (!room) return faults
  for (const [, typeOnly, fixed, late] of text.matchAll(IMPORT)) {
    const name = fixed ?? late
    if (!/^[.#]/.test(name)) {
      const allowed = room.packages === 'all' || room.packages?.includes(name) || IN_NODE.test(file)
      if (!allowed) faults.push(`${file}: ${room.folder}/ uses no package "${name}"`)
      continue
    }
    const target = name.startsWith('#') ? name.slice(1) : normalize(join(dirname(file), name))
    for (const [lower, upper, types] of LAYERS)
      if (
        file.startsWith(lower) &&
        !file.startsWith(CONTENT) &&
        target.startsWith(upper) &&
        !(typeOnly && types && target.startsWith(types))
      )
        faults.push(`${file}: ${lower} may not import ${target}`)
    const own = room.folder === roomOf(target)?.folder
    const folders = [...room.from, ...(typeOnly ? (room.types ?? []) : [])]
    if (!own && !folders.some(folder => `${target}/`.startsWith(`${folder}/`)))
      faults.push(`${file}: ${room.folder}/ may not import ${typeOnly ? 'types of ' : ''}${target}`)
  }
  return faults
}

function clockFaults(file: string, text: string) {
  return text.split('\n').flatMap((line, i) => {
    const code = line.replace(/^\s*(\*|\/\*|\/\/).*/, '')
    return OWN_CLOCK.test(code)
      ? `${file}:${i + 1}: time and random numbers come from tqz.now() and tqz.random()`
      : []
  })
}

function roomOf(file: string) {
  return ROOMS.find(room => file.startsWith(`${room.folder}/`))
}

function filesIn(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => name.endsWith('.ts'))
    .map(name => join(folder, name))
}
