import type { Page } from '#host/types.ts'

export type Language = 'CN' | 'EN' | 'TW'

/** The player's language; an unknown one counts as simplified Chinese, as it does on the server. */
export function languageOf(page: Page): Language {
  const language = page.tqz.System.getProperty('Language')
  return language === 'EN' || language === 'TW' ? language : 'CN'
}
