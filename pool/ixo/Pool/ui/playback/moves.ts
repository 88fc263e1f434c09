import type { AimEnterVO } from '../aim/types.ts'

/** How a turn to be watched begins. */
export interface PlayVO extends AimEnterVO {
  /** The player starts the replay. */
  waitStart?: 0 | 1
}
