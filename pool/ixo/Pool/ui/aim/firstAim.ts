import type { V3 } from '#host/scene/types.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { AimTarget } from '../../game/rules/shotHooks.ts'
import { type Ball, onTable, type RuleLogic } from '../../game/rules/types.ts'
import type { AimView } from './aimView.ts'
import { azimuthTo, TABLE_CENTRE } from './camera.ts'

/** Azimuth of the camera at the start of a turn. Until the game has `struck` a ball, the stage can define it. */
export function firstAzimuth(
  { logic, rule, cueBall }: Pick<AimView, 'logic' | 'rule' | 'cueBall'>,
  struck: boolean,
): number {
  const target =
    logic.firstAim(rule && !struck ? stageAim(rule) : null, struck) ?? nearestTarget(logic) ?? TABLE_CENTRE
  return typeof target === 'number' ? target : azimuthTo(cueBall.getPos(), target)
}

function stageAim({ aimBall = -1, aimAng, initBalls, balls }: AimRule): AimTarget | null {
  const spot = (balls ?? initBalls)?.[aimBall]
  return spot?.pos ?? aimAng ?? null
}

/** The nearest ball that may be hit first. Balls that can be reached freely are preferred. */
function nearestTarget(logic: RuleLogic): V3 | null {
  const cue = logic.cueBall.getPos()
  const isLegal = (ball: Ball) => logic.isLegalHitBall(logic.curHitType, ball.ballIdx)
  const places = (balls: readonly Ball[]) => balls.map(ball => ball.getPos())
  const others = logic.balls.slice(1).filter(onTable)
  const targets = places(others.filter(isLegal)).sort((a, b) => between(cue, a) - between(cue, b))
  const obstacles = places(others.filter(ball => !isLegal(ball)))
  const isClear = (target: V3) => !obstacles.some(place => isInWay(cue, target, place, 2 * logic.ballRadius))
  return targets.find(isClear) ?? targets[0] ?? null
}
const between = (a: V3, b: V3) => Math.hypot(b[0] - a[0], b[1] - a[1])
/** Whether a ball that rolls from `a` to `b` would touch a ball at `c`. */
function isInWay(a: V3, b: V3, c: V3, reach: number) {
  const way = between(a, b)
  const [x, y] = [(b[0] - a[0]) / way, (b[1] - a[1]) / way]
  const [dx, dy] = [c[0] - a[0], c[1] - a[1]]
  const along = dx * x + dy * y
  return along > 0 && along < way && Math.abs(dx * y - dy * x) < reach
}
