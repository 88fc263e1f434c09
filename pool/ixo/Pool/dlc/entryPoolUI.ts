import type { Page } from '#host/types.ts'
import { textSuffix } from '#pool/txt/suffix.ts'

/** The entry screen with the texts of its menus. */
export const imports = (page: Page) => [
  'ixo/Pool/ui/uiPoolStart',
  `ixo/Pool/txt/txt_pool_${textSuffix(page)}`,
]
