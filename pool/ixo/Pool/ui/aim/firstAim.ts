import type { AimRule } from '../../game/aimRule.ts'
import type { AimTarget } from '../../game/rules/shotHooks.ts'
import type { AimView } from './aimView.ts'
import { azimuthTo, TABLE_CENTRE } from './camera.ts'

/** Azimuth with which a turn begins. `struck`: the game has had a stroke; until then the stage may choose. */
export function firstAzimuth(
  { logic, rule, cueBall }: Pick<AimView, 'logic' | 'rule' | 'cueBall'>,
  struck: boolean,
): number {
  const target = logic.firstAim(rule && !struck ? stageAim(rule) : null, struck) ?? TABLE_CENTRE
  return typeof target === 'number' ? target : azimuthTo(cueBall.getPos(), target)
}

function stageAim({ aimBall = -1, aimAng, initBalls, balls }: AimRule): AimTarget | null {
  const spot = (balls ?? initBalls)?.[aimBall]
  return spot?.pos ?? aimAng ?? null
}
