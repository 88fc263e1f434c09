import type { AimView } from './aimView.ts'
import { MOD_JUMP } from './camera.ts'
import { FULL_POWER } from './stroke.ts'

// What the stage and the rules allow in a turn.

export const allowsJump = ({ rule, logic }: Pick<AimView, 'rule' | 'logic'>) =>
  logic.allowsJump && !rule?.lockJump

/** Whether the player can choose the hit point. A jump shot always hits the middle. */
export const allowsSpin = ({ rule, camMode }: Pick<AimView, 'rule' | 'camMode'>) =>
  camMode !== MOD_JUMP && !rule?.lockSpin

/** The strongest pull. A stage can limit it for all strokes after the break. */
export const longestPull = ({ rule, logic }: Pick<AimView, 'rule' | 'logic'>) =>
  (logic.curState > 0 && rule?.maxHitPow) || FULL_POWER
