import type { Flag } from '#host/hud/types.ts'
import type { StageRule } from './rules/stage.ts'

/** What a stage asks of the aiming state. */
export interface AimRule extends StageRule {
  /** How much the aim line shows beyond the first contact: 0 and 1 nothing, 2 some, 3 all. */
  aimAid?: number
  /**
   * Ball at which the first aim points, as an index of the layout. Without it, `aimAng` is the azimuth of the first
   * aim.
   */
  aimBall?: number
  aimAng?: number
  /** One shot: unless it ends the game, the table starts again, and the aim of that shot stays in sight. */
  isOST?: Flag
  forbidAim?: Flag
  noRuler?: Flag
  lockMaster?: Flag
  lockJump?: Flag
  lockSpin?: Flag
  lockTopView?: Flag
  /** 1 shows the tip for this control; 2 also darkens everything around it. */
  masterTip?: number
  spinTip?: number
  jumpTip?: number
  accTip?: number
  dragTip?: number
  /** Shows a hand that swipes to aim: to the right above 0, to the left below 0. */
  aimTip?: number
  dragPowerTip?: number
  /** Strength of every stroke, as a share of the full one. */
  powerGuide?: number
  /** Longest pull of the cue after the break, up to 380. */
  maxHitPow?: number
  /** How often the master view may be used; -1 for always. */
  limitGemNum?: number
  /** For aiming by the pull of the cue: a button opens the master view, instead of the ruler. */
  masterButton?: Flag
  /** Hit point on the cue ball to which a guide leads the player. */
  cuePosGuide?: readonly number[] | null
}
