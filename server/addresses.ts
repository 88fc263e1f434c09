import type { IncomingMessage } from 'node:http'
import { isIPv6 } from 'node:net'

const hostPattern = /^(\[[0-9a-f:.]+\]|[a-z0-9]([a-z0-9.-]*[a-z0-9])?)(:\d{1,5})?$/i

/** The `Host` header of a request, or undefined when it is missing or malformed. */
export function hostOf(request: IncomingMessage): string | undefined {
  const host = request.headers.host ?? ''
  return host.length <= 255 && hostPattern.test(host) ? host : undefined
}

/** The client's address, as limits count it. Behind a proxy it is the last one in `X-Forwarded-For`. */
export function ipOf(request: IncomingMessage, hasProxy: boolean): string {
  const forwarded = hasProxy ? String(request.headers['x-forwarded-for'] ?? '') : ''
  return household(forwarded.split(',').at(-1)?.trim() || request.socket.remoteAddress)
}

/** What limits count as one client: an IPv4 address, or the first 64 bits of an IPv6 address, as a household has. */
export function household(ip = ''): string {
  const mapped = /^::ffff:([\d.]+)$/i.exec(ip)
  if (mapped) return mapped[1]
  if (!isIPv6(ip)) return ip
  const [head, tail] = ip.split('::')
  const groups = head.split(':')
  const missing = tail === undefined ? 0 : 8 - groups.length - tail.split(':').length
  return [...groups, ...Array(missing).fill('0'), ...(tail?.split(':') ?? [])].slice(0, 4).join(':')
}
