import type { World } from '../world.ts'
import type { Anchor } from './anchor.ts'
import type { ParticleBatches } from './batches.ts'
import type { PathPoint } from './path.ts'

/** What the parts of a running effect share. */
export interface EffectContext {
  readonly world: World
  readonly anchor: Anchor
  /** Target of homing particles. */
  readonly target: Anchor | null
  /** Angle that is added to all directions, in radians. */
  readonly turn: number
  /** Points that run along a line, by their number. */
  readonly points: readonly (PathPoint | undefined)[]
  /** Starts another effect on an anchor, at once; null when the name is unknown. */
  start(name: string, anchor: Anchor): { end(): void } | null
}

/** A part of a running effect. */
export interface Element {
  /**
   * Runs one tick; false when nothing of the part is left. While the effect is `ending`, the part begins nothing new.
   */
  step(ending: boolean): boolean
  draw?(batches: ParticleBatches): void
}
