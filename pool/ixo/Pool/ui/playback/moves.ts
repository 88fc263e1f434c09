import type { V3 } from '#host/scene/types.ts'
import type { GostVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'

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

/** How a turn to be watched begins. */
export interface PlayVO extends AimEnterVO {
  /** The player starts the replay. */
  waitStart?: 0 | 1
}
