import type { Page } from '#host/types.ts'

const TEXTS: Record<string, string> = { EN: 'en', TW: 'tw' }

/** The entry screen with the texts of its menus. */
export const imports = (page: Page) => [
  'ixo/Pool/ui/uiPoolStart',
  `ixo/Pool/txt/txt_pool_${TEXTS[page.tqz.System.getProperty('Language')] ?? 'chs'}`,
]
