import type { Kinds } from '../kinds.ts'
import { BarLook } from './bar.ts'
import { NumberLook } from './number.ts'
import { ImageLook, SlicesLook } from './picture.ts'
import { BoxLook, LayeredLook, PathLook, SpriteLook } from './shapes.ts'
import { TextLook } from './text.ts'
import { TimeLook } from './time.ts'
import { VideoLook } from './video.ts'

/** What descriptions of drawables may name as `type`. */
export const lookKinds: Kinds['looks'] = {
  image: ImageLook,
  mskimg: ImageLook,
  '3x3': SlicesLook,
  inner3x3: SlicesLook,
  box: BoxLook,
  sprite: SpriteLook,
  smart: LayeredLook,
  path: PathLook,
  text: TextLook,
  valbar: BarLook,
  timetext: TimeLook,
  valtext: NumberLook,
  video: VideoLook,
}
