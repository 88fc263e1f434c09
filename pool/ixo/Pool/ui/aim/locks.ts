import type { AimView } from './aimView.ts'
import { MOD_JUMP } from './camera.ts'
import { FULL_POWER } from './stroke.ts'

// What a stage and the rules let the player do in a turn.

export const allowsJump = ({ rule, logic }: Pick<AimView, 'rule' | 'logic'>) =>
  logic.allowsJump && !rule?.lockJump

/** A raised cue always strikes the middle. */
export const allowsSpin = ({ rule, camMode }: Pick<AimView, 'rule' | 'camMode'>) =>
  camMode !== MOD_JUMP && !rule?.lockSpin

/** A stage may limit the power of every stroke after the break. */
export const longestPull = ({ rule, logic }: Pick<AimView, 'rule' | 'logic'>) =>
  (logic.curState > 0 && rule?.maxHitPow) || FULL_POWER
