import type { V3 } from '#host/scene/types.ts'
import { onTable } from '../../game/rules/types.ts'
import { azimuthTo } from './camera.ts'
import type { AimView } from './view.ts'

/** Azimuth from which a turn begins. `struck`: the game has had a stroke; until then the stage may say. */
export function firstAzimuth(view: AimView, struck: boolean): number {
  const { logic, rule, cueBall } = view
  const cue = cueBall.getPos()
  const at = firstTarget(view, struck)
  if (typeof at === 'number') return at
  if (at) return azimuthTo(cue, at)
  const aim = rule?.aimAng
  if (!struck && typeof aim === 'number') return aim
  if (!struck && rule && logic.name === 'lgc147') return azimuthTo(cue, colourOn(view) ?? [50, 50, 0])
  return azimuthTo(cue, [50, 50, 0])
}

/** What the first aim points at: a point, or the azimuth itself. */
function firstTarget(view: AimView, struck: boolean): V3 | number | null {
  const { logic, rule } = view
  const is147 = logic.name === 'lgc147'
  if (is147) {
    if (logic.shootVO?.camAngleZ) return logic.shootVO.camAngleZ
    const colour = logic.curRound ? colourOn(view) : null
    if (colour) return colour
  }
  if (!struck) {
    const { aimBall = -1, initBalls, balls } = rule ?? {}
    const spot = aimBall === 0 ? initBalls?.[0] : aimBall > 0 ? (initBalls ?? balls)?.[aimBall] : null
    return spot?.pos ?? null
  }
  if (is147 && logic.curState === logic.st_hitRedBall && logic.getRedBallNum?.() === 1)
    return logic.getOneRedBall?.()?.getPos() ?? null
  if (logic.name !== 'lgcVov') return null
  const left = logic.getTgtDropBalls(logic.curHitType)
  return left.length === 1 ? placeOf(view, left[0]) : null
}

/** The ball that a player of the 147 challenge wants after a red, or at the end. */
function colourOn(view: AimView): V3 | null {
  const { curState, st_hitColorBall, st_finColorBall, curColorBall } = view.logic
  if (curState === st_hitColorBall) return placeOf(view, 21)
  return curState === st_finColorBall ? placeOf(view, curColorBall!) : null
}
function placeOf({ logic }: AimView, n: number): V3 | null {
  const ball = logic.balls[n]
  return onTable(ball) ? ball.getPos() : null
}
