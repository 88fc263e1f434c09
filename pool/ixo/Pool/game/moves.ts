import type { V3 } from '#host/scene/types.ts'
import type { GostVO } from './rules/types.ts'

type Flag = 0 | 1
type Point = readonly [x: number, y: number]

interface Steps {
  /** The aim: place of the cue ball, and the camera's azimuth, elevation and distance. */
  cueAim: { cuePos: V3; angZ: number; angY: number; dist: number }
  hitPosBegin: object
  /** Hit point on the cue ball, in units of its radius. */
  hitPos: { pos: Point }
  hitPosEnd: { pos: Point }
  hitPowBegin: { pow: 0 }
  /** Pull of the cue, 0 to 380. */
  hitPow: { pow: number }
  /** The player has let go of the cue without a stroke. */
  hitPowEnd: { pow: 0 }
  aimMode: { mode: 'Std' | 'Master' | 'Jump' }
  /** `pickUp`: the game placed a ball that was off the table. `placeEnd`: it stays there. */
  cuePos: { pos: V3; pickUp: Flag; placeEnd: Flag }
  shootCue: { speed: V3; trq: V3; cuePos: V3; gostVO: GostVO | null }
  giveUpTurn: object
  chooseHole: { hole: number }
  chooseHoleDone: { hole: number }
}

/**
 * One step of a turn, as the other player's device and every replay show it. "key" steps change the game; "fx" steps may
 * get lost. Those with `showFX` are sent at once in every match. The match adds the time.
 */
export type MoveVO = {
  [Op in keyof Steps]: { op: Op; type: 'key' | 'fx'; showFX?: 1 } & Steps[Op]
}[keyof Steps]

/** A step of somebody else's turn: from the other player, from a finished round, or from the computer. */
export interface PlayedMove {
  op: string
  type?: 'key' | 'fx'
  /** ms from the start of the round. */
  time?: number
  cuePos?: V3 | null
  angZ?: number
  angY?: number
  dist?: number
  pow?: number
  /** Place of the cue ball, or hit point on it. */
  pos?: V3
  mode?: string
  pickUp?: 0 | 1
  placeEnd?: 0 | 1
  speed?: V3
  trq?: V3
  gostVO?: GostVO | null
  /** The called pocket. */
  hole?: number
}
