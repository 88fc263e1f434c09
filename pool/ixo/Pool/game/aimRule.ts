import type { Flag } from '#host/hud/types.ts'
import type { StageRule } from './rules/stage.ts'

/** What a stage asks of the aiming state. */
export interface AimRule extends StageRule {
  /** How much of the ways after the contact the aim line shows: 0 and 1 nothing, 2 some, 3 all. */
  aimAid?: number
  /** Ball at which the first aim points, by its place in the layout; else its azimuth. */
  aimBall?: number
  aimAng?: number
  /** The last stroke stays in sight. */
  isOST?: Flag
  forbidAim?: Flag
  noRuler?: Flag
  lockMaster?: Flag
  lockJump?: Flag
  lockSpin?: Flag
  lockTopView?: Flag
  /** Tips; 2 also darkens all but the key. */
  masterTip?: number
  spinTip?: number
  jumpTip?: number
  accTip?: number
  dragTip?: number
  /** Its sign is the way of the hand. */
  aimTip?: number
  dragPowerTip?: number
  /** Share of the full strength that every stroke has. */
  powerGuide?: number
  /** Longest pull after the break. */
  maxHitPow?: number
  /** How often the master view may be used; -1 always. */
  limitGemNum?: number
  /** Where the cue is pulled: a button opens the master view, and the ruler does not. */
  masterButton?: Flag
  /** The hit point that the player is led to. */
  cuePosGuide?: readonly number[] | null
}
