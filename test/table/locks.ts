import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import { firstAzimuth } from '#pool/ixo/Pool/ui/aim/firstAim.ts'
import { allowsJump, allowsSpin, longestPull } from '#pool/ixo/Pool/ui/aim/locks.ts'
import { LOWEST, STEEPEST_JUMP } from '#pool/ixo/Pool/ui/aim/steering.ts'
import { CENTRE_HIT, strokeOf, WEAKEST } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import type { Stroke } from '../coins/fixture.ts'
import { viewOf } from './shotRun.ts'

/** Stored strokes are rounded. */
const ROUNDING = 1e-3

/** Whether a stage lets the player make this stroke now. `struck`: it is not the game's first. */
export function isAllowed(logic: RuleLogic, rule: AimRule, stroke: Stroke, struck: boolean): boolean {
  const { power, spin = [0, 0], elevation, place } = stroke
  const view = viewOf(logic, stroke)
  const turn = { ...view, logic, rule, cueBall: logic.cueBall }

  const speedOf = (pull: number, share = rule.powerGuide) =>
    Math.hypot(...strokeOf(view, pull, CENTRE_HIT, share).speed)
  const speed = speedOf(0, power)
  const canPull = speed > speedOf(WEAKEST) - ROUNDING && speed < speedOf(longestPull(turn)) + ROUNDING

  const canJump = !elevation || (allowsJump(turn) && elevation >= LOWEST && elevation <= STEEPEST_JUMP)

  const isNear = ([x, y]: readonly number[]) => Math.hypot(spin[0] - x, spin[1] - y) < ROUNDING
  const isOffered = rule.cuePosGuide ? isNear(rule.cuePosGuide) : Math.hypot(...spin) < 1 + ROUNDING
  const canSpin = isNear(CENTRE_HIT) || (allowsSpin(turn) && isOffered)

  const turned = view.camAngleZ - firstAzimuth(turn, struck)
  const canAim = !rule.forbidAim || Math.abs(Math.sin(turned / 2)) < ROUNDING

  // Lines break from where the cue ball lies. Later it is in hand only after a foul, which no winning line has.
  return canPull && canJump && canSpin && canAim && !place
}
