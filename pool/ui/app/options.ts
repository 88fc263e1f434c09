import type { Flag } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'

/** The player's options. One that is missing from the stored record counts as 0, but `aim` as 1. */
interface GameOpts {
  music?: Flag
  sound?: Flag
  /** Grade of the aiming sensitivity: 0 fast, 1 normal, 2 accurate. */
  aim?: number
}

export function readOptions(page: Page): GameOpts {
  const stored = page.tqz.fromJSON<GameOpts>(page.getCookie('QEV', 'GameOpts'))
  return stored && typeof stored === 'object' ? stored : { music: 1, sound: 1, aim: 1 }
}

/** Applies changed options and stores them. */
export function saveOptions({ page, gameOpts }: { page: Page; gameOpts: GameOpts }, choice: GameOpts) {
  page.setCookie('QEV', 'GameOpts', page.tqz.toJSON(Object.assign(gameOpts, choice)), 0)
}

/** Clamps a number to one of the three grades. */
export const gradeOf = (rate: number) => (rate <= 0 ? 0 : rate >= 2 ? 2 : 1)
