import type { Aim } from './aim.ts'
import type { Ghost } from './ghost.ts'
import type { Lines } from './lines.ts'
import type { Mark } from './mark.ts'
import type { ObjectMover } from './mover.ts'
import type { ModelNode } from './node.ts'
import type { ObjDef, Placed } from './types.ts'
import type { World } from './world.ts'

/** What the host knows of a placed object; scripts hold its `face`. */
export interface Entity {
  readonly world: World
  readonly handle: Placed
  readonly def: ObjDef
  /** Names it for the painter, with room for 1000 parts. */
  readonly key: number
  /** Its number in the simulation, -1 without a body there. */
  body: number
  /** Group and mask that a script has set before the body was taken in. */
  group: number
  mask: number
  /** Present pose of what has no body; for the others as it was when last asked for. */
  readonly pos: number[]
  readonly rot: number[]
  readonly speed: number[]
  /** Of the sphere that its tests sweep. */
  readonly radius: number
  shown: boolean
  dead: boolean
  /** Picked up for placing. */
  held: boolean
  readonly tint: number[]
  node: ModelNode | null
  readonly movers: ObjectMover[]
  /** What stopped its last ray test. */
  rayHit: Entity | null
  readonly lines: Lines | null
  readonly aim: Aim | null
  readonly mark: Mark | null
  ghost: Ghost | null
}
