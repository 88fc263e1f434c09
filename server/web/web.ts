import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, resolve, sep } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { createBrotliCompress, createGzip, constants as zlib } from 'node:zlib'
import sharp from 'sharp'
import type { ServerContext } from '../context.ts'
import type { Sms } from '../gate/sms.ts'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.spl': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.avif': 'image/avif',
  '.ico': 'image/x-icon',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.m4a': 'audio/mp4',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.woff2': 'font/woff2',
}
/** The content hash in the address of the game's files. */
const CONTENT_HASH = /(?<=^\/pool)@\w+\//
/** The whole name counts: anybody can point "localhost.example.org" at this machine, and read it from his page. */
const LOCAL_HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/
const CACHE_FOREVER = 'public, max-age=31536000, immutable'
/** Revalidated on each use, which costs one request when nothing has changed. */
const REVALIDATE = 'no-cache'

/** The web port: pictures, clips, status, news, the mailbox of development, and the built game. */
export class Web {
  /** Smaller copies of built-in pictures, made when first asked for. */
  readonly #thumbnails = new Map<string, Buffer>()

  constructor(
    readonly context: ServerContext,
    readonly mailbox: readonly Sms[],
  ) {}

  async answer(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin')
    response.setHeader('X-Content-Type-Options', 'nosniff')
    const asked = pathOf(request)
    const path = asked?.replace(CONTENT_HASH, '/')
    if (request.method !== 'GET' && request.method !== 'HEAD') return end(response, 405)
    if (path === undefined) return end(response, 400)
    // Read by the game itself from other origins, all but what only this machine may see.
    if (path === '/dev/mailbox') return this.#mail(request, response)
    response.setHeader('Access-Control-Allow-Origin', '*')
    if (path === '/status') return end(response, 200, 'no', 'text/plain; charset=utf-8')
    if (path.startsWith('/images/')) return this.#picture(path.slice(8), request, response)
    if (path.startsWith('/sound/')) {
      const clip = await this.context.files.get(path.slice(7))
      if (clip) return end(response, 200, clip, types['.wav'], CACHE_FOREVER)
    }
    const { data, game } = this.context.settings
    const folders = path.startsWith('/news/') && data !== ':memory:' ? [resolve(data), ...game] : game
    const cache = path === asked ? undefined : CACHE_FOREVER
    for (const folder of folders) if (await this.#file(folder, path, request, response, cache)) return
    end(response, 404)
  }

  /** Texts that were sent, for whoever sits at this machine. */
  #mail(request: IncomingMessage, response: ServerResponse) {
    const { sms, onePort } = this.context.settings
    const here = /^(::1|127\.|::ffff:127\.)/.test(request.socket.remoteAddress ?? '')
    const isLocal = here && !request.headers['x-forwarded-for'] && LOCAL_HOST.test(request.headers.host ?? '')
    if (onePort || sms !== 'console' || !isLocal) return end(response, 404)
    end(response, 200, JSON.stringify(this.mailbox), types['.json'])
  }

  async #picture(name: string, request: IncomingMessage, response: ServerResponse) {
    const uploaded = await this.context.files.get(name)
    if (uploaded) return end(response, 200, uploaded, types['.jpg'], CACHE_FOREVER)
    // A player without a photo asks with an empty name.
    const builtIn = /^(5|avt\/user(?:[1-9]|10)?)?(_(?:512|256|128|64|640|80))?\.jpg$/.exec(name)
    const file = builtIn ? `${builtIn[1] ?? '5'}${builtIn[2] ?? ''}.jpg` : name
    for (const folder of this.context.settings.game) {
      if (await this.#file(folder, `/images/${file}`, request, response, CACHE_FOREVER)) return
    }
    const copy = builtIn && (await this.#thumbnail(builtIn[1] ?? '5', Number(builtIn[2]?.slice(1) ?? 512)))
    if (copy) return end(response, 200, copy, types['.jpg'], CACHE_FOREVER)
    end(response, 404)
  }

  /** A built-in picture in a size that the build does not provide. */
  async #thumbnail(name: string, side: number): Promise<Buffer | undefined> {
    const key = `${name} ${side}`
    const known = this.#thumbnails.get(key)
    if (known) return known
    for (const folder of this.context.settings.game) {
      const file = resolve(folder, 'images', `${name}.jpg`)
      if (!(await stat(file).catch(() => undefined))?.isFile()) continue
      const copy = await sharp(file).resize(side, side).jpeg({ quality: 88 }).toBuffer()
      this.#thumbnails.set(key, copy)
      return copy
    }
    return undefined
  }

  /** Sends a file of a folder. False when it has none of that name. */
  async #file(
    folder: string,
    path: string,
    request: IncomingMessage,
    response: ServerResponse,
    cache?: string,
  ) {
    const root = resolve(folder)
    const file = resolve(root, `.${path.endsWith('/') ? `${path}index.html` : path}`)
    if (!file.startsWith(root + sep) || /[/\\]\./.test(file.slice(root.length))) return false
    const found = await stat(file).catch(() => undefined)
    if (!found?.isFile()) return false

    const extension = extname(file).toLowerCase()
    const etag = `"${found.size.toString(36)}-${found.mtimeMs.toString(36)}"`
    response.setHeader('ETag', etag)
    response.setHeader(
      'Cache-Control',
      cache ?? (/^\/assets\/.*-[\w-]{8}\./.test(path) ? CACHE_FOREVER : REVALIDATE),
    )
    response.setHeader('Content-Type', types[extension] ?? 'application/octet-stream')
    if (request.headers['if-none-match'] === etag) {
      end(response, 304)
      return true
    }

    const compressible =
      /^\.(html|js|css|json|spl|svg|txt|wasm|webmanifest)$/.test(extension) && found.size > 1000
    const accepted = String(request.headers['accept-encoding'] ?? '')
    const encoding =
      compressible && (/\bbr\b/.test(accepted) ? 'br' : /\bgzip\b/.test(accepted) ? 'gzip' : '')
    const range = encoding ? undefined : rangeOf(request.headers.range, found.size)
    if (compressible) response.setHeader('Vary', 'Accept-Encoding')
    if (encoding) response.setHeader('Content-Encoding', encoding)
    else {
      response.setHeader('Accept-Ranges', 'bytes')
      response.setHeader('Content-Length', range ? range.end - range.start + 1 : found.size)
    }
    if (range) response.setHeader('Content-Range', `bytes ${range.start}-${range.end}/${found.size}`)
    response.statusCode = range ? 206 : 200
    if (request.method === 'HEAD') {
      response.end()
      return true
    }

    const precompressed = encoding && `${file}.${encoding === 'br' ? 'br' : 'gz'}`
    const hasPrecompressed = precompressed && (await stat(precompressed).catch(() => undefined))
    const content = createReadStream(hasPrecompressed ? precompressed : file, range)
    const compressor = hasPrecompressed
      ? undefined
      : encoding === 'br'
        ? createBrotliCompress({ params: { [zlib.BROTLI_PARAM_QUALITY]: 5 } })
        : encoding === 'gzip'
          ? createGzip()
          : undefined
    // A browser that goes away in the middle is not an error.
    await (compressor ? pipeline(content, compressor, response) : pipeline(content, response)).catch(() => {})
    return true
  }
}

function pathOf(request: IncomingMessage): string | undefined {
  try {
    const path = decodeURIComponent((request.url ?? '').split('?')[0])
    return path.startsWith('/') && !/\0|\.\.|\\/.test(path) ? path : undefined
  } catch {
    return undefined
  }
}

/** One span of bytes, as players of sound and video ask for it. */
function rangeOf(header: string | undefined, size: number): { start: number; end: number } | undefined {
  const asked = /^bytes=(\d*)-(\d*)$/.exec(header ?? '')
  if (!asked || (asked[1] === '' && asked[2] === '')) return undefined
  const start = asked[1] === '' ? Math.max(0, size - Number(asked[2])) : Number(asked[1])
  const end = asked[1] === '' || asked[2] === '' ? size - 1 : Math.min(Number(asked[2]), size - 1)
  return start <= end ? { start, end } : undefined
}

function end(
  response: ServerResponse,
  status: number,
  body?: string | Uint8Array,
  type?: string,
  cache = 'no-store',
) {
  response.statusCode = status
  if (type) response.setHeader('Content-Type', type)
  if (status !== 304) response.setHeader('Cache-Control', cache)
  response.end(body)
}
