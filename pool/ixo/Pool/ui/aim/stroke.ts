import type { V3 } from '#host/scene/types.ts'
import type { AimView } from './aimView.ts'
import { aimDirection, MOD_JUMP } from './camera.ts'

/** Power of the longest pull. Below `WEAKEST` no stroke is played. */
export const FULL_POWER = 380
export const WEAKEST = 10
const FULL_SPEED = 22
/** A pull that is both this short and this quick (ms) is taken for a slip of the finger. */
const SLIP = { power: 40, time: 200 }
/** Value of the power gauge at full power. The gauge itself goes further. */
const GAUGE = 150

/** Distance of the cue's tip from the ball's centre at rest, and what each unit of power adds; table units. */
const REST = 2.5
const DRAWN = 0.03

/** How steeply the cue points down, radians. */
export const CUE_ANGLE = 0.3
/** Hit point in the middle of the ball, which gives no spin. */
export const CENTRE_HIT: V3 = [0, 0, 0]

export const cueOffset = (power: number) => REST + DRAWN * (power < WEAKEST ? 0 : power)
export const gaugeOf = (power: number) => (Math.max(power - WEAKEST, 0) / (FULL_POWER - WEAKEST)) * GAUGE
export const speedOfPull = (power: number) => FULL_SPEED * (power / FULL_POWER) ** 1.3
export const isSlip = (power: number, ms: number) =>
  power < WEAKEST || (power <= SLIP.power && ms < SLIP.time)

/** Speed and spin that a stroke gives the cue ball. `share`: part of the full speed, which replaces `power`. */
export function strokeOf(
  view: Pick<AimView, 'camMode' | 'camAngleZ' | 'camAngleY' | 'ballRadius'>,
  power: number,
  [hx, hy]: V3,
  share?: number,
) {
  const s = share ? FULL_SPEED * share : speedOfPull(power)
  const jump = view.camMode === MOD_JUMP
  const speed = aimDirection(view.camAngleZ, jump ? view.camAngleY : 0).map(n => n * s)
  const [vx, vy] = speed
  // A smaller ball gets less spin.
  const size = jump ? 1 : (view.ballRadius / 0.55) ** 2
  const roll = (jump ? 4 : 1.5) * size * hy
  return { speed, trq: [vy * roll, -vx * roll, hx * s * size] }
}

/** Chooses what the inset view of the next stroke shows: the ball that will be hit, or the pocket that it runs to. */
export function aimInsetView(view: AimView) {
  const { gameEnv, runBallObj: ball, runBallPos: from, tgtBallDit: run } = view
  gameEnv.hintHitBall = gameEnv.hintCamHole = -1
  if (!ball) return
  gameEnv.hintHitBall = ball.ballIdx
  const { DynamicObj } = gameEnv.cldGrp
  ball.startTest()
  gameEnv.holePos.forEach((pocket, i) => {
    const toPocket = [pocket[0] - from[0], pocket[1] - from[1]]
    const distance = Math.hypot(toPocket[0], toPocket[1])
    const fit = (run[0] * toPocket[0] + run[1] * toPocket[1]) / distance
    if (fit <= 0.98 && !(fit > 0.8 && distance < 3)) return
    if (ball.rayTest(from, pocket, DynamicObj, DynamicObj) < 0.999) return
    gameEnv.hintCamHole = i
    if (distance < 8) gameEnv.hintHitBall = -1
  })
  ball.endTest()
}
