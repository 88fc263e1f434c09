import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { mkdir, readFile, writeFile } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { dirname, join, normalize } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzip, constants as zlib } from 'node:zlib'
import type { Plugin, Rolldown } from 'vite'
import { first, isFirstScript } from '../pool/ahead.ts'
import { unlicensed } from './licences.ts'
import { findScripts, GENERATED, generate, POOL, readSources } from './scripts.ts'

const ART = 'public/pool'
/** Smallest file that is worth compressing. */
const MIN_COMPRESSED_BYTES = 1000

/** A hash of all art: with it in their URLs the files can be cached for ever. */
function hashOfArt(): string {
  const hash = createHash('sha256')
  for (const file of existsSync(ART) ? readdirSync(ART, { recursive: true, withFileTypes: true }) : [])
    if (file.isFile()) hash.update(file.name).update(readFileSync(join(file.parentPath, file.name)))
  return hash.digest('hex').slice(0, 8)
}

/** Files that every start reads, and the pictures of the first menu. */
function preloadedArt(): string[] {
  const surfaces = ['lounge', 'nap', 'walnut'].map(name => `ixo/Pool/mesh/look/${name}.webp`)
  return ['sheets.json', 'fonts/widths.json', 'bones.json', ...first.pictures, ...surfaces]
}

/** Keeps `pool/generated/` up to date: before a build, and whenever a file changes while developing. */
export function scriptTable(): Plugin {
  return {
    name: 'script-table',
    config: generate,
    configureServer({ watcher, config }) {
      watcher.on('all', (_, file) => {
        if (!file.startsWith(POOL) || file.startsWith(GENERATED)) return
        try {
          generate()
        } catch (error) {
          config.logger.error(String(error))
        }
      })
    },
  }
}

/** Path of each script, by its file. */
const pathsOfScripts = () =>
  new Map(Array.from(findScripts(readSources()), ([path, file]) => [join(POOL, file), path]))

/** Names of a chunk and of all that it imports. */
function withImports(
  name: string,
  chunks: ReadonlyMap<string, Rolldown.OutputChunk>,
  names = new Set<string>(),
) {
  if (names.has(name)) return names
  names.add(name)
  for (const other of chunks.get(name)?.imports ?? []) withImports(other, chunks, names)
  return names
}

/** The chunk that each dynamic import asks for: by the path of its script, or by the name of the chunk. */
function importedChunks(chunks: readonly Rolldown.OutputChunk[]) {
  const paths = pathsOfScripts()
  const imported = new Map(
    chunks
      .filter(one => one.isDynamicEntry)
      .map(one => [paths.get(normalize(one.facadeModuleId ?? '')) ?? one.name, one]),
  )
  // A script that others import too may have no chunk of its own. Then it comes from the one that holds it.
  for (const [file, path] of paths) {
    const chunk = imported.get(path) ?? chunks.find(one => one.moduleIds.some(id => normalize(id) === file))
    if (!chunk) throw new Error(`The built game lacks the script "${path}"`)
    imported.set(path, chunk)
  }
  return imported
}

/** How the game's pages are built so that they start quickly. */
export function pages(): Plugin {
  let folder = ''
  let artHash = ''
  /** False for the tests' builds, which skip minifying and compression. */
  let isGame = false
  return {
    name: 'pages',
    config: (_, { command }) => {
      if (command === 'build') artHash = hashOfArt()
      const paths = pathsOfScripts()
      const isFirst = (id: string) => isFirstScript(paths.get(normalize(id)) ?? '')
      return {
        define: { 'import.meta.env.ART': JSON.stringify(artHash && `@${artHash}`) },
        build: {
          // The host fetches the files of code that it loads later.
          modulePreload: false,
          rolldownOptions: {
            // The first menu is one file instead of thirty small ones that wait for each other.
            output: {
              codeSplitting: {
                groups: [
                  { name: 'menu', test: isFirst },
                  { name: 'spelling', test: /pinyin-pro/ },
                ],
              },
            },
          },
        },
      }
    },
    configResolved({ build }) {
      folder = build.outDir
      isGame = build.minify !== false
    },
    configurePreviewServer({ middlewares }) {
      middlewares.use((request: IncomingMessage, _: unknown, next: () => void) => {
        request.url = request.url?.replace(/^\/pool@\w+/, '/pool')
        next()
      })
    },

    /** Has the page fetch at once what the first script would ask for later. */
    transformIndexHtml: {
      order: 'post',
      handler: (html, { bundle, chunk: main, path }) => {
        if (!bundle || !main || path !== '/index.html') return
        const files = Object.values(bundle)
        const chunks = new Map(files.filter(one => one.type === 'chunk').map(one => [one.fileName, one]))
        const ofMain = withImports(main.fileName, chunks)
        const first = new Set(ofMain)
        for (const { name, fileName } of chunks.values())
          if (name === 'menu' || name === 'paint') withImports(fileName, chunks, first)
        const urls = (names: Iterable<string>) => Array.from(names, name => `/${name}`)
        const others = [...first].filter(file => !ofMain.has(file))
        const start = {
          tag: 'script',
          children: `start(${JSON.stringify(urls(ofMain))}, ${JSON.stringify(urls(others))})`,
          injectTo: 'head' as const,
        }
        const art = preloadedArt().map(file => ({
          tag: 'link',
          attrs: { rel: 'preload', as: 'fetch', href: `/pool@${artHash}/${file}`, crossorigin: true },
          injectTo: 'head' as const,
        }))
        const later = Array.from(importedChunks([...chunks.values()]))
          .filter(([, { fileName }]) => !first.has(fileName))
          .map(([name, { fileName }]) => [
            name,
            urls([...withImports(fileName, chunks)].filter(file => !first.has(file))),
          ])
        const codeFiles = {
          tag: 'script',
          attrs: { type: 'application/json', id: 'code-files' },
          children: JSON.stringify(Object.fromEntries(later)),
          injectTo: 'body' as const,
        }
        // The style sheet becomes part of the page, which then looks right without any further file.
        const css = files.find(one => one.type === 'asset' && one.fileName.endsWith('.css'))
        const style = `<style>${css?.type === 'asset' ? css.source : ''}</style>`
        return {
          html: html
            .replace(/<link rel="stylesheet".*?>/, () => style)
            .replace(/<script type="module".*?<\/script>/, ''),
          tags: [start, ...art, codeFiles],
        }
      },
    },

    generateBundle(_, bundle) {
      const chunks = Object.values(bundle).filter(one => one.type === 'chunk')
      const missing = unlicensed(chunks.flatMap(one => one.moduleIds))
      if (missing.length) this.error(`LICENCES.md has no row for ${missing.join(', ')}`)
    },

    /** Writes compressed copies, which the server sends instead of compressing at each request. */
    async writeBundle(_, bundle) {
      if (!isGame) return
      const art = readdirSync(ART, { recursive: true, encoding: 'utf8' })
      await Promise.all([
        ...Object.keys(bundle).map(name => compress(join(folder, name), join(folder, name))),
        ...art
          .filter(name => /\.(json|css|spl)$/.test(name))
          .map(name => compress(join(ART, name), join(folder, 'pool', name))),
      ])
    },
  }
}

/** Writes copies of a file in both compressed formats, if it is worth it. */
async function compress(file: string, target: string) {
  const content = await readFile(file)
  if (content.length < MIN_COMPRESSED_BYTES) return
  const best = { params: { [zlib.BROTLI_PARAM_QUALITY]: 10 } }
  await mkdir(dirname(target), { recursive: true })
  await Promise.all([
    promisify(brotliCompress)(content, best).then(bytes => writeFile(`${target}.br`, bytes)),
    promisify(gzip)(content, { level: 9 }).then(bytes => writeFile(`${target}.gz`, bytes)),
  ])
}
