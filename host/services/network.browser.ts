/*
 * Gives the page its web sockets and HTTP requests: text frames arrive as strings, binary ones as
 * Uint8Array, and a request that fails still answers with a record.
 */
import type { OpenLink } from './channel.ts'
import type { Get } from './web.ts'

/** Channels of an encrypted page are encrypted too. */
export const openLink: OpenLink = (address, on) => {
  const socket = new WebSocket(`${location.protocol === 'https:' ? 'wss' : 'ws'}://${address}`)
  socket.binaryType = 'arraybuffer'
  socket.onopen = on.up
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) =>
    on.message(typeof data === 'string' ? data : new Uint8Array(data))
  socket.onclose = on.down
  return socket
}

export const get: Get = async (url, headers, ms) => {
  try {
    const answer = await fetch(url, { headers, signal: AbortSignal.timeout(ms), credentials: 'omit' })
    const bytes = new Uint8Array(await answer.arrayBuffer())
    return { status: answer.status, bytes, type: answer.headers.get('content-type') ?? '' }
  } catch {
    // Status 0 stands for a failed request or a timeout, also while the body is read, so callers
    // need no catch.
    return { status: 0, bytes: new Uint8Array(), type: '' }
  }
}
