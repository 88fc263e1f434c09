import type { Placed, V3 } from '#host/scene/types.ts'
import type { ContactKind, GostVO } from './types.ts'

/** A point to aim at, or the camera's azimuth itself. */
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
  /** When a turn begins with no ball that can be potted, the screen suggests an undo. */
  readonly suggestsUndo: boolean
  /** The shot that ends the game shows its score pop-ups before the result. */
  readonly scoresLastShot: boolean
  /** Share of its level's aiming error that the computer makes on this table. */
  readonly aimErrorScale: number

  /**
   * Where a turn's aim points first; null for the nearest ball that may be struck. `stageAim` is what the stage asks
   * for, and always null once the game has had a stroke (`struck`).
   */
  firstAim(stageAim: AimTarget | null, struck: boolean): AimTarget | null
  /** The allowed spot for a cue ball in hand that is nearest to this one; null to ignore the request. */
  nearestCueSpot(spot: TablePoint, limits: PlaceLimits): TablePoint | null
  /** While a finger is on the table, and after it. */
  hideCoin(): void
  unhideCoin(): void
  /** A coin and a ball have collided while the player aims. */
  aimCldLog(kind: ContactKind, ball: Placed, coin: Placed): void
  /** The player has struck. Not called for a stroke with a called pocket. */
  saveShootVO(stroke: AimedStroke): void
  /** Moving bodies other than balls, in the same order on every device. */
  otherBodies(): Placed[]
}

/** Middle and half size of the table bed. */
export const BED = { x: 50, y: 50, w: 16, h: 8 }
/** How far outside the bed a finger may still point. */
const MARGIN = 2

export function clampToLimits(
  [x, y]: TablePoint,
  { minX, maxX, minY, maxY }: PlaceLimits,
): TablePoint | null {
  if (Math.abs(x - BED.x) > BED.w + MARGIN || Math.abs(y - BED.y) > BED.h + MARGIN) return null
  return [Math.min(Math.max(x, minX), maxX), Math.min(Math.max(y, minY), maxY)]
}
