import type { TypeRegistry } from '../registry.ts'
import { BarDrawable } from './bar.ts'
import { NumberDrawable } from './number.ts'
import { ImageDrawable, NineSliceDrawable } from './picture.ts'
import { BoxDrawable, LayeredDrawable, PathDrawable, SpriteDrawable } from './shapes.ts'
import { TextDrawable } from './text.ts'
import { TimeDrawable } from './time.ts'
import { VideoDrawable } from './video.ts'

/** What descriptions of drawables may name as `type`. */
export const drawableKinds: TypeRegistry['drawables'] = {
  image: ImageDrawable,
  mskimg: ImageDrawable,
  '3x3': NineSliceDrawable,
  inner3x3: NineSliceDrawable,
  box: BoxDrawable,
  sprite: SpriteDrawable,
  smart: LayeredDrawable,
  path: PathDrawable,
  text: TextDrawable,
  valbar: BarDrawable,
  timetext: TimeDrawable,
  valtext: NumberDrawable,
  video: VideoDrawable,
}
