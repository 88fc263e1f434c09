/*
 * Maps the `type` of an animation description to a factory for the class that runs it.
 */
import type { TypeRegistry } from '../registry.ts'
import { Fade } from './fade.ts'
import { Flash } from './flash.ts'
import { Link } from './link.ts'
import { Move } from './move.ts'
import { Resize } from './size.ts'
import { Transform } from './transform.ts'

/** What descriptions of animations may name as `type`. */
export const animationKinds: TypeRegistry['animations'] = {
  // A `play_mode` of exactly 1 fades; with another value, or none, the item moves.
  std: (world, desc) => (desc.play_mode === 1 ? new Fade(world, desc) : new Move(world, desc)),
  tmfx: (world, desc) => new Transform(world, desc),
  flash: (world, desc) => new Flash(world, desc),
  link: (world, desc) => new Link(world, desc),
  size: (world, desc) => new Resize(world, desc),
}
export { animateUv } from './uv.ts'
