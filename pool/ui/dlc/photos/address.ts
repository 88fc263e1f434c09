import type { CssLib } from '../../css/app_css.ts'

/** Pixels of the longer side of a photo that is uploaded. */
export const PHOTO_SIZE = 1024

/** A stored picture's file of this size; without a size, the original. Whole addresses are checked and kept. */
export const pictureURL = (css: CssLib, name: string, size = '') =>
  !name || name.includes('://') ? css.photoURL(name, 0) : `${css.photoPrefix}${name}${size && `_${size}`}.jpg`
