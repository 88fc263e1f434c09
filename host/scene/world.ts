import type { Field, Hit } from '../physics/types.ts'
import type { BallField } from './ballField/ballField.ts'
import type { RunningEffects } from './effects.ts'
import type { Entity } from './entity.ts'
import type { Lamps } from './lamps.ts'
import type { ScenePicture } from './picture.ts'
import type { TouchDispatcher } from './touch.ts'
import type { ContactReport, Game, Handler, MarkDef, ObjDef, ScenePorts, SceneVO } from './types.ts'
import type { SceneView } from './view.ts'

/** What all games of a page share. */
export interface SceneContext {
  readonly ports: ScenePorts
  /** Ticks of the page, for sound cooldowns. */
  tick: number
  /** Counter for render keys; each entity reserves 1000. */
  keys: number
  /** Counter for the unique tags of running effects. */
  tags: number
  readonly lamps: Lamps
  /** The page is being left: scripts get only `OnInit` and `OnFree`. */
  silent: boolean
}

/** All state of one applied scene description. */
export interface World {
  readonly context: SceneContext
  readonly game: Game
  readonly vo: SceneVO
  dead: boolean
  /** The scene's own definitions, then those added at run time. */
  readonly defs: ObjDef[]
  readonly meshes: Map<string, string>
  readonly marks: Map<string, MarkDef>
  /** Files that are still loading. */
  readonly pendingFiles: Set<string>
  /** 0: not reported; 1: may be reported on the next tick; 2: reported. */
  loading: 0 | 1 | 2
  /** Placed objects, in the order of placing. */
  entities: Entity[]
  /** True while removed entities are still in the list. */
  hasDead: boolean
  readonly field: Field
  readonly gravity: number
  /** True once `initSim` has been called. */
  simulates: boolean
  /** Entities by physics body id. */
  readonly bodies: (Entity | null)[]
  readonly hit: Hit
  contact: Handler<unknown, ContactReport>
  contactOwner: unknown
  rest: Handler<unknown, [moving: 0 | 1]>
  restOwner: unknown
  /** The main view, then the extra ones. */
  readonly views: SceneView[]
  readonly touch: TouchDispatcher
  ballField: BallField | null
  readonly effects: RunningEffects
  readonly picture: ScenePicture
  /** Indices of the scene's sounds, by name. */
  readonly soundNames: Map<string, number>
  /** Page tick at which each sound of the scene last began. */
  readonly played: number[]
}
