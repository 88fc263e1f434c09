import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, resolve, sep } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { promisify } from 'node:util'
import { brotliCompress, gzip, constants as zlib } from 'node:zlib'
import type { ServerContext } from '../context.ts'
import { fileAt, type StoredFile } from '../files.ts'
import type { Sms } from '../gate/sms.ts'
import { SlowWork } from '../slowWork.ts'
import { Senders } from './senders.ts'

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
/** The built-in pictures are 512 pixels wide, and have copies of 256, 128 and 64. For other sizes the next one serves. */
const BUILT_IN_TAGS: Readonly<Record<string, string>> = { _640: '', _512: '', _80: '_128' }
/** The content hash in the address of the game's files. */
const CONTENT_HASH = /(?<=^\/pool)@\w+\//
/** The whole name counts: anybody can point "localhost.example.org" at this machine, and read it from his page. */
const LOCAL_HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/
const CACHE_FOREVER = 'public, max-age=31536000, immutable'
/** Revalidated on each use, which costs one request when nothing has changed. */
const REVALIDATE = 'no-cache'

/** Pieces of files that are in memory for one address, until it has turns to get them. */
const MAX_PIECES = 16
/** Until an address that has to wait looks again, ms. */
const RETRY = 50

/** What a response says of its content. */
interface Content {
  type: string
  cache: string
}

/** The web port: pictures, clips, status, news, the mailbox of development, and the built game. */
export class Web {
  /** Compressed files that the build has not compressed, by path and encoding. */
  readonly #compressed = new Map<string, { etag: string; bytes: Promise<Buffer> }>()
  /**
   * Finding files, and reading their pieces. With more at once new connections would wait: one is accepted when all that is
   * ready has been done.
   */
  readonly #work = new SlowWork(2, Infinity)
  readonly #pieces = new SlowWork(2, Infinity)
  /** What sends the pieces for an address, and the answers that are being sent there. */
  readonly #sending = new Map<string, { senders: Senders; answers: number }>()

  constructor(
    readonly context: ServerContext,
    readonly mailbox: readonly Sms[],
  ) {}

  /** Answers when it is this address's turn. */
  answer(request: IncomingMessage, response: ServerResponse, ip: string) {
    const client = { ip, player: '', open: true }
    this.#work
      .run(client, async () => {
        if (!request.socket.destroyed) await this.#answer(request, response, ip)
      })
      .catch(error => this.#fail(response, error))
  }

  /** Waits until all that an address has asked for so far has had its turn. */
  async answered(ip: string) {
    await this.#work.run({ ip, player: '', open: true }, async () => {})
  }

  #fail(response: ServerResponse, error: Error) {
    this.context.settings.log(`fault on the web port: ${error?.stack ?? error}`)
    response.destroy()
  }

  async #answer(request: IncomingMessage, response: ServerResponse, ip: string) {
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
    if (path.startsWith('/images/')) return this.#picture(path.slice(8), request, response, ip)
    if (path.startsWith('/sound/')) {
      const clip = await this.context.files.find(path.slice(7))
      const content = { type: types['.wav'], cache: CACHE_FOREVER }
      if (clip) return this.#send(clip, content, request, response, ip)
    }
    const { data, game } = this.context.settings
    const folders = path.startsWith('/news/') && data !== ':memory:' ? [resolve(data), ...game] : game
    const cache = path === asked ? undefined : CACHE_FOREVER
    for (const folder of folders) if (await this.#file(folder, path, request, response, ip, cache)) return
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

  async #picture(name: string, request: IncomingMessage, response: ServerResponse, ip: string) {
    const uploaded = await this.context.files.find(name)
    const content = { type: types['.jpg'], cache: CACHE_FOREVER }
    if (uploaded) return this.#send(uploaded, content, request, response, ip)
    // A player without a photo asks with an empty name.
    const builtIn = /^(5|avt\/user(?:[1-9]|10)?)?(_(?:512|256|128|64|640|80))?\.jpg$/.exec(name)
    const tag = builtIn?.[2] ?? ''
    const file = builtIn ? `${builtIn[1] ?? '5'}${BUILT_IN_TAGS[tag] ?? tag}.jpg` : name
    for (const folder of this.context.settings.game) {
      if (await this.#file(folder, `/images/${file}`, request, response, ip, CACHE_FOREVER)) return
    }
    end(response, 404)
  }

  /** Sends a file of a folder. False when it has none of that name. */
  async #file(
    folder: string,
    path: string,
    request: IncomingMessage,
    response: ServerResponse,
    ip: string,
    cache?: string,
  ) {
    const root = resolve(folder)
    const file = resolve(root, `.${path.endsWith('/') ? `${path}index.html` : path}`)
    if (!file.startsWith(root + sep) || /[/\\]\./.test(file.slice(root.length))) return false
    const found = await fileAt(file)
    if (!found) return false

    const extension = extname(file).toLowerCase()
    const etag = `"${found.size.toString(36)}-${found.mtimeMs.toString(36)}"`
    const content = {
      type: types[extension] ?? 'application/octet-stream',
      cache: cache ?? (/^\/assets\/.*-[\w-]{8}\./.test(path) ? CACHE_FOREVER : REVALIDATE),
    }
    response.setHeader('ETag', etag)
    if (request.headers['if-none-match'] === etag) {
      response.setHeader('Cache-Control', content.cache)
      end(response, 304)
      return true
    }

    const isCompressible =
      /^\.(html|js|css|json|spl|svg|txt|wasm|webmanifest)$/.test(extension) && found.size > 1000
    if (isCompressible) response.setHeader('Vary', 'Accept-Encoding')
    const accepted = String(request.headers['accept-encoding'] ?? '')
    const encoding = /\bbr\b/.test(accepted) ? 'br' : /\bgzip\b/.test(accepted) ? 'gzip' : undefined
    if (!isCompressible || !encoding) {
      response.setHeader('Accept-Ranges', 'bytes')
      this.#send(found, content, request, response, ip)
      return true
    }
    response.setHeader('Content-Encoding', encoding)
    const ready = await fileAt(`${file}.${encoding === 'br' ? 'br' : 'gz'}`)
    if (ready) this.#send(ready, content, request, response, ip)
    else end(response, 200, await this.#compress(file, etag, encoding), content.type, content.cache)
    return true
  }

  /** A file's compressed bytes, made once for each version of it. */
  #compress(file: string, etag: string, encoding: 'br' | 'gzip'): Promise<Buffer> {
    const key = `${file} ${encoding}`
    const known = this.#compressed.get(key)
    if (known?.etag === etag) return known.bytes
    const bytes = readFile(file).then(content =>
      encoding === 'br'
        ? promisify(brotliCompress)(content, { params: { [zlib.BROTLI_PARAM_QUALITY]: 5 } })
        : promisify(gzip)(content),
    )
    this.#compressed.set(key, { etag, bytes })
    // The next one tries again.
    bytes.catch(() => this.#compressed.delete(key))
    return bytes
  }

  /** Sends a file piece by piece, as fast as the client fetches it and its address has turns. */
  #send(
    file: StoredFile,
    { type, cache }: Content,
    request: IncomingMessage,
    response: ServerResponse,
    ip: string,
  ) {
    const isWhole = response.hasHeader('Content-Encoding')
    const span = isWhole ? undefined : rangeOf(request.headers.range, file.size)
    response.setHeader('Content-Type', type)
    response.setHeader('Cache-Control', cache)
    response.setHeader('Content-Length', span ? span.end - span.start + 1 : file.size)
    if (span) response.setHeader('Content-Range', `bytes ${span.start}-${span.end}/${file.size}`)
    response.statusCode = span ? 206 : 200
    if (request.method === 'HEAD' || file.size === 0) response.end()
    else this.#stream(file.read(span), response, ip).catch(error => this.#fail(response, error))
  }

  async #stream(pieces: AsyncIterable<Uint8Array>, response: ServerResponse, ip: string) {
    const { mainThread, heldBytes } = this.context
    const client = { ip, player: '', open: true }
    const reader = pieces[Symbol.asyncIterator]()
    const sending = this.#sending.get(ip) ?? { senders: new Senders(MAX_PIECES), answers: 0 }
    this.#sending.set(ip, sending)
    sending.answers++
    const sendPiece = async () => {
      while (heldBytes.isAhead(ip) && !response.destroyed) await sleep(RETRY)
      if (response.destroyed) return
      const { value: piece, done } = await this.#pieces.run(client, () => reader.next())
      if (done) return response.end()
      await mainThread.run(ip, () => response.write(piece))
      heldBytes.grow(ip, piece.length)
    }
    try {
      // A browser that goes away in the middle is not an error.
      while (!response.destroyed && !response.writableEnded) {
        await sending.senders.run(response, sendPiece)
        await drained(response)
      }
    } finally {
      if (--sending.answers === 0) this.#sending.delete(ip)
      // Thousands may have gone together.
      await this.#pieces.run(client, async () => reader.return?.())
    }
  }
}

/** Waits until the client has fetched what was written, or has gone. */
function drained(response: ServerResponse): Promise<void> {
  if (response.destroyed || !response.writableNeedDrain) return Promise.resolve()
  return new Promise(done => {
    const settle = () => {
      response.off('drain', settle).off('close', settle)
      done()
    }
    response.on('drain', settle).on('close', settle)
  })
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
