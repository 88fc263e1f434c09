import type { Aim } from './aim.ts'
import type { Ghost } from './ghost.ts'
import type { Lines } from './lines.ts'
import type { Mark } from './mark.ts'
import type { ObjectMover } from './mover.ts'
import type { ModelNode } from './node.ts'
import type { ObjDef, Placed } from './types.ts'
import type { World } from './world.ts'

/** The host's state of a placed object; scripts hold its `handle`. */
export interface Entity {
  readonly world: World
  readonly handle: Placed
  readonly def: ObjDef
  /** Render key; the next 1000 values are reserved for its parts. */
  readonly key: number
  /** Physics body id, -1 without a body. */
  body: number
  /** Group and mask that a script has set before the body was added. */
  group: number
  mask: number
  /** Current pose; with a body, as it was when last read. */
  readonly pos: number[]
  readonly rot: number[]
  readonly speed: number[]
  /** Radius of the sphere that ray and overlap tests use for this object. */
  readonly radius: number
  shown: boolean
  dead: boolean
  /** True while the object is picked up for placing. */
  held: boolean
  readonly tint: number[]
  node: ModelNode | null
  readonly movers: ObjectMover[]
  /** What has stopped the object's last ray test. */
  rayHit: Entity | null
  readonly lines: Lines | null
  readonly aim: Aim | null
  readonly mark: Mark | null
  ghost: Ghost | null
}
