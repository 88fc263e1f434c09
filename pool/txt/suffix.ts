import type { Page } from '#host/types.ts'

const SUFFIXES: Record<string, string> = { EN: 'en', TW: 'tw' }

/** The ending of the text tables in the player's language; simplified Chinese unless there is a translation. */
export const textSuffix = (page: Page) => SUFFIXES[page.tqz.System.getProperty('Language')] ?? 'chs'
