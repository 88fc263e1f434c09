import type { Page } from '#host/types.ts'

const GROUP = 'QEVStory'

/**
 * The name under which this device keeps a part of the present player's story. The first player has the plain names;
 * each other one has his number behind them.
 */
export const storyKey = (page: Pick<Page, 'getCookie'>, name: string) => name + page.getCookie(GROUP, 'Place')

/** The players who have a story on this device, in the order in which they came. */
function readPlayers(page: Page): string[] | null {
  const players = page.tqz.fromJSON<unknown>(page.getCookie(GROUP, 'Players'))
  return Array.isArray(players) ? players.map(String) : null
}
const writePlayers = (page: Page, players: readonly string[]) =>
  page.setCookie(GROUP, 'Players', page.tqz.toJSON(players), 0)

export const hasStory = (page: Page, userId: string | null) =>
  !!userId && !!readPlayers(page)?.includes(userId)

/**
 * Opens the story of a player, and returns true if another one was open. Somebody without an id is new here, and gets it
 * with his first login. `owner` is whose story an earlier version has left, which kept only one.
 */
export function openStory(page: Page, userId: string | null, owner?: string): boolean {
  const saved = readPlayers(page)
  const players = saved ?? (owner ? [owner] : [])
  const known = userId ? players.indexOf(userId) : -1
  const index = known < 0 ? players.length : known
  if (userId) players[index] = userId
  if (!saved || known < 0) writePlayers(page, players)
  const before = page.getCookie(GROUP, 'Place')
  const place = index ? `@${index}` : ''
  page.setCookie(GROUP, 'Place', place, 0)
  return place !== before
}

/** Called when a player gets another id: his story stays his. Whoever had that id before is gone. */
export function renamePlayer(page: Page, oldId: string, newId: string) {
  const players = readPlayers(page) ?? []
  writePlayers(
    page,
    players.map(player => (player === oldId ? newId : player === newId ? '' : player)),
  )
}
