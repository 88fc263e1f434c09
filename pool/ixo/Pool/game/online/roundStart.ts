import type { Page } from '#host/types.ts'

/**
 * When the open round of a live match began, ms since 1970. The device keeps it, so that nobody gains time by loading
 * the page anew. `latest`: it has begun by then at the latest.
 */
export function roundStart(page: Page, gameId: string, round: number, latest: number) {
  const name = `${gameId}/${round}`
  const saved = page.tqz.fromJSON<{ name: string; time: number }>(page.getCookie('QEVPool', 'RoundStart'))
  if (saved?.name === name && saved.time <= latest) return saved.time
  page.setCookie('QEVPool', 'RoundStart', page.tqz.toJSON({ name, time: latest }), 0)
  return latest
}
