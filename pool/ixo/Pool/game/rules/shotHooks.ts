import type { Placed, V3 } from '#host/scene/types.ts'
import type { ContactKind, GostVO } from './types.ts'

/** A point at which to aim, or the azimuth of the camera. */
export type AimTarget = V3 | number
export type TablePoint = readonly [x: number, y: number]

/** The rectangle in which a cue ball in hand may lie in this turn. */
export interface PlaceLimits {
  minX: number
  maxX: number
  minY: number
  maxY: number
}

/** The player's stroke, with the azimuth from which it was aimed. */
export interface AimedStroke {
  speed: V3
  trq: V3
  cuePos?: V3 | null
  gostVO?: GostVO | null
  fastShoot?: 0 | 1
  camAngleZ: number
}

/** What the aiming states and the shot run ask of the rules. `Logic` has a default for each. */
export interface ShotHooks {
  readonly allowsJump: boolean
  /** The screen suggests an undo when a turn begins without a ball that can be potted. */
  readonly suggestsUndo: boolean
  /** The shot that ends the game shows its score pop-ups before the result. */
  readonly scoresLastShot: boolean
  /** Factor for the computer's aiming error on this table. */
  readonly aimErrorScale: number

  /**
   * Where the aim points at the start of a turn; null for the nearest ball that may be hit. `stageAim` is what the
   * stage asks for. It is always null once there was a stroke in the game (`struck`).
   */
  firstAim(stageAim: AimTarget | null, struck: boolean): AimTarget | null
  /** The allowed place for a cue ball in hand that is nearest to this one; null to ignore the player's request. */
  nearestCueSpot(spot: TablePoint, limits: PlaceLimits): TablePoint | null
  /** Called when a finger touches the table. `unhideCoin` is called when it has left. */
  hideCoin(): void
  unhideCoin(): void
  /** Called when a coin and a ball collide while the player aims. */
  aimCldLog(kind: ContactKind, ball: Placed, coin: Placed): void
  /** Called when the player has struck, except for a stroke with a called pocket. */
  saveShootVO(stroke: AimedStroke): void
  /** Moving bodies other than balls, in the same order on every device. */
  otherBodies(): Placed[]
}

/** Middle and half size of the table bed. */
export const BED = { x: 50, y: 50, w: 16, h: 8 }
/** How far beyond the bed a finger may still point. */
const MARGIN = 2

export function clampToLimits(
  [x, y]: TablePoint,
  { minX, maxX, minY, maxY }: PlaceLimits,
): TablePoint | null {
  if (Math.abs(x - BED.x) > BED.w + MARGIN || Math.abs(y - BED.y) > BED.h + MARGIN) return null
  return [Math.min(Math.max(x, minX), maxX), Math.min(Math.max(y, minY), maxY)]
}
