import {
  ClampToEdgeWrapping,
  LinearMipmapLinearFilter,
  NoColorSpace,
  RepeatWrapping,
  SRGBColorSpace,
  Texture,
} from 'three'
import type { Fonts } from './fonts.ts'
import type { Pictures } from './pictures.ts'
import { digitAtlas } from './scene/digits.ts'
import type { SceneTextures } from './scene/renderer.ts'

const FOLDER = 'ixo/Pool/mesh/look/'
const DIGITS = '800 84px "round"'
/** Longest wait of the table for the font of the ball numbers, ms. */
const FONT_TIMEOUT = 5000

async function loadTexture(pictures: Pictures, name: string, colour: boolean): Promise<Texture> {
  const bitmap = await pictures.bitmap(FOLDER + name, { imageOrientation: 'flipY', premultiplyAlpha: 'none' })
  const texture = new Texture(bitmap)
  texture.flipY = false
  texture.colorSpace = colour ? SRGBColorSpace : NoColorSpace
  texture.wrapS = texture.wrapT = RepeatWrapping
  texture.minFilter = LinearMipmapLinearFilter
  texture.anisotropy = 8
  texture.needsUpdate = true
  return texture
}

/** Loads the textures of the table's materials and builds the atlas of ball numbers. */
export async function loadSceneTextures(pictures: Pictures, fonts: Fonts): Promise<SceneTextures> {
  const font = fonts.load(DIGITS, '0123456789')
  const late = new Promise<'late'>(give => setTimeout(give, FONT_TIMEOUT, 'late'))
  const [lounge, nap, walnut, wait] = await Promise.all([
    loadTexture(pictures, 'lounge.webp', true),
    loadTexture(pictures, 'nap.webp', false),
    loadTexture(pictures, 'walnut.webp', true),
    Promise.race([font, late]),
  ])
  lounge.wrapT = ClampToEdgeWrapping
  const digits = digitAtlas(DIGITS)
  // Until then the numbers are drawn in the browser's own font.
  if (wait === 'late')
    void font.then(() => {
      digits.image = digitAtlas(DIGITS).image
      digits.needsUpdate = true
    })
  return { lounge, nap, walnut, digits }
}
