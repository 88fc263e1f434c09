import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ball } from '../../../game/rules/types.ts'
import { dot, LINE_COLOR, showGhostBall, takeTarget } from '../../aim/aimLine.ts'
import type { AimView } from '../../aim/aimView.ts'
import { isBall } from '../../shot/bodies.ts'

/** Types of marks at the end of a path, for the object ball and for the cue ball. */
const BALL_END = 2
const CUE_END = 3
/** A hit counts as full when the aim differs from the object ball's path by less than this. Then the cue ball stops. */
const FULL_HIT = 0.01

/** Draws where the balls run after the first contact on a lesson's aim line. Returns the ball that is hit, if any. */
export function showPaths(view: AimView, hit: Placed, withCuePath: boolean): Ball | null {
  const { aimObj } = view.gameEnv
  aimObj.setSegColor(LINE_COLOR)
  if (!isBall(hit)) return null
  // Read before another segment is added.
  const contact = aimObj.getColidePos()
  const direction = aimObj.getTestDit()
  const run = takeTarget(view, hit)
  const fullness = dot(direction, run)
  const draw = (from: V3, way: V3, share: number, endMark: number) => {
    aimObj.addSeg(from, way, 2 * share + 1, 0, 0)
    aimObj.setSegColor(LINE_COLOR)
    if (withCuePath) aimObj.setSegEndMark(endMark)
  }
  draw(view.runBallPos, run, fullness, BALL_END)
  const [x, y] = [0, 1].map(axis => direction[axis] - fullness * run[axis])
  const aside = Math.hypot(x, y)
  if (withCuePath && aside > FULL_HIT) draw(contact, [x / aside, y / aside, 0], 1 - fullness, CUE_END)
  showGhostBall(view, hit, contact, direction)
  return hit
}
