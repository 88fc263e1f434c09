/** What an address refers to. */
type ResolvedAddress =
  /** A file of the package, its path as in "images/ui.spl". */
  | { kind: 'package'; path: string }
  /** A file kept on this device. */
  | { kind: 'device'; name: string }
  | { kind: 'web'; url: string }
  /** Pictures that the host makes itself, and shaders. */
  | { kind: 'host'; address: string }

const HOST_SCHEMES = new Set(['res', 'shader', 'snap', 'ShowView', 'PoolView'])

/** Address of a file of the package. A path with "://" is an address already. */
export function pageURL(path: string): string {
  return path.includes('://') ? path : `pool://${path.replace(/^pool\//, '')}`
}

/**
 * What an address stands for. Null for a file that cannot be: unknown schemes, path traversal, foreign servers without
 * encryption.
 */
export function resolveAddress(address: string, isOwn: (url: string) => boolean): ResolvedAddress | null {
  const [, scheme, rest] = /^(\w+):\/\/(.+)$/s.exec(pageURL(address)) ?? []
  if (!scheme || !rest || /(^|[/\\])\.\.([/\\]|$)/.test(rest)) return null
  if (scheme === 'pool') return { kind: 'package', path: rest.replace(/^pool\//, '') }
  if (scheme === 'temp') return { kind: 'device', name: rest }
  if (scheme === 'https' || (scheme === 'http' && isOwn(address))) return { kind: 'web', url: address }
  return HOST_SCHEMES.has(scheme) ? { kind: 'host', address } : null
}

/** Whether a URL is on the game's own servers, which all share one host. `server` is the property. */
export function isOwnServer(url: string, server = ''): boolean {
  const own = server.replace(/[:/].*$/s, '')
  try {
    const { protocol, hostname } = new URL(url)
    return own !== '' && hostname === own && /^https?:$/.test(protocol)
  } catch {
    return false
  }
}
