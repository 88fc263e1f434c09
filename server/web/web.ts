import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join } from 'node:path'
import send from 'send'
import type { ServerContext } from '../context.ts'
import type { Sms } from '../gate/sms.ts'

/** Built-in pictures are 512 pixels wide, with copies of 256, 128 and 64. Other sizes are served from these. */
const BUILT_IN_TAGS: Readonly<Record<string, string>> = { _640: '', _512: '', _80: '_128' }
/** Content hash in the path of the game's files. */
const CONTENT_HASH = /(?<=^\/pool)@\w+\//
/** Matches the whole host name, since anybody can point "localhost.example.org" at this machine to read from it. */
const LOCAL_HOST = /^(localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/
const CACHE_FOREVER = 'public, max-age=31536000, immutable'
/** The browser keeps the file, and asks at each use whether it has changed. */
const REVALIDATE = 'no-cache'

/** File types that the build compresses. */
const COMPRESSED_TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.spl': 'application/json; charset=utf-8',
}

/** A place where a file may be, and extra headers for it. */
interface Place {
  folder: string
  path: string
  headers?: Record<string, string>
}

/** The web port: pictures, clips, status, news, the mailbox of development, and the built game. */
export class Web {
  constructor(
    readonly context: ServerContext,
    readonly mailbox: readonly Sms[],
  ) {}

  answer(request: IncomingMessage, response: ServerResponse) {
    response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin')
    response.setHeader('X-Content-Type-Options', 'nosniff')
    if (request.method !== 'GET' && request.method !== 'HEAD') return refuse(response, 405)
    const asked = (request.url ?? '').split('?')[0]
    const path = asked.replace(CONTENT_HASH, '/')
    // The game reads files from other origins, too. Only the mailbox is restricted to this machine.
    if (path === '/dev/mailbox') return this.#mail(request, response)
    response.setHeader('Access-Control-Allow-Origin', '*')
    if (path === '/status') return answer(response, 'text/plain', 'no')

    const isLasting = path !== asked || /^\/(images|sound)\/|^\/assets\/.*-[\w-]{8}\./.test(path)
    sendFirst(request, response, isLasting ? CACHE_FOREVER : REVALIDATE, this.#placesOf(path, request))
  }

  #placesOf(path: string, request: IncomingMessage): Place[] {
    const { data, game } = this.context.settings
    const uploads = this.context.files.folder
    const inGame = (file: string): Place[] => game.map(folder => ({ folder, path: file }))
    if (path.startsWith('/sound/')) return [{ folder: uploads, path: path.slice(7) }, ...inGame(path)]
    if (path.startsWith('/images/')) {
      const name = path.slice(8)
      return [{ folder: uploads, path: name }, ...inGame(`/images/${builtIn(name)}`)]
    }
    const page = path.endsWith('/') ? `${path}index.html` : path
    const built = inGame(page).flatMap(place => [...compressed(place, request), place])
    return path.startsWith('/news/') ? [{ folder: join(data, 'news'), path: page.slice(5) }, ...built] : built
  }

  /** The text messages that were sent, for a browser on this machine. */
  #mail(request: IncomingMessage, response: ServerResponse) {
    const { sms, onePort } = this.context.settings
    const here = /^(::1|127\.|::ffff:127\.)/.test(request.socket.remoteAddress ?? '')
    const isLocal = here && !request.headers['x-forwarded-for'] && LOCAL_HOST.test(request.headers.host ?? '')
    if (onePort || sms !== 'console' || !isLocal) return refuse(response, 404)
    answer(response, 'application/json', JSON.stringify(this.mailbox))
  }
}

/** File name of a built-in picture. Players without a photo have an empty name. */
const builtIn = (name: string) =>
  name.replace(
    /^(5|avt\/user\d*)?(_\d+)?\.jpg$/,
    (_, picture = '5', tag = '') => `${picture}${BUILT_IN_TAGS[tag] ?? tag}.jpg`,
  )

/** The compressed versions of a file that the browser accepts. */
function compressed({ folder, path }: Place, { headers }: IncomingMessage): Place[] {
  const type = Object.hasOwn(COMPRESSED_TYPES, extname(path)) && COMPRESSED_TYPES[extname(path)]
  const accepted = String(headers['accept-encoding'] ?? '')
  const encodings = type ? ['br', 'gzip'].filter(encoding => accepted.includes(encoding)) : []
  return encodings.map(encoding => ({
    folder,
    path: `${path}.${encoding === 'br' ? 'br' : 'gz'}`,
    headers: { 'Content-Encoding': encoding, 'Content-Type': `${type}` },
  }))
}

/** Sends the first file that exists. */
function sendFirst(request: IncomingMessage, response: ServerResponse, cache: string, places: Place[]) {
  const [first, ...others] = places
  if (!first) return refuse(response, 404)
  const headers = { 'Cache-Control': cache, Vary: 'Accept-Encoding', ...first.headers }
  send(request, first.path, { root: first.folder, index: false, cacheControl: false })
    .on('headers', () => response.setHeaders(new Map(Object.entries(headers))))
    .on('stream', () => {
      // Sent in chunks, a compressed file has a mark at its end. Firefox goes by that alone: it takes a shorter file than
      // the length says for a whole one.
      if (first.headers) response.removeHeader('Content-Length')
    })
    .on('directory', () => refuse(response, 404))
    .on('error', ({ status }: { status: number }) => {
      // When a part has been sent already, the response can only be cut off.
      if (response.headersSent) response.destroy()
      else if (status === 404) sendFirst(request, response, cache, others)
      else refuse(response, status)
    })
    .pipe(response)
}

function answer(response: ServerResponse, type: string, body: string) {
  response.writeHead(200, { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-store' }).end(body)
}

function refuse(response: ServerResponse, status: number) {
  response.writeHead(status, { 'Content-Length': 0, 'Cache-Control': 'no-store' }).end()
}
