import type { AimTool, Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { onTable } from '../../game/rules/types.ts'
import type { ShootVO } from '../aim/types.ts'

/** Distance from the ball's centre at which the cue stops, and the cue's acceleration. */
const AT_BALL = 0.55
const STROKE = 0.8
const UPRIGHT = [0, 0, 0, 1]

/** Moves the cue forward, and calls `hit` when it reaches the ball. */
export function swingCue(aimObj: AimTool, hit: () => void) {
  aimObj.setShootCueAcc(STROKE)
  aimObj.startCueShoot(AT_BALL, hit)
}

/** Gives the cue ball its speed and spin, in a fresh simulation. */
export function strikeCueBall(ixo: Ixo, { speed, trq, cuePos, gostVO }: ShootVO) {
  const { cueBall, balls } = ixo.gameLogic
  resetSimulation(ixo)
  if (cuePos) cueBall.resetPose(cuePos)
  const struck = gostVO ? balls[gostVO.ball] : null
  if (gostVO && struck?.getPos)
    cueBall.setGost(gostVO.ball ? struck : null, gostVO.pos, gostVO.dit, gostVO.ballDit, gostVO.nm)
  ixo.gameEnv.simFeild.setSimTimer(0)
  cueBall.cueShoot(speed, trq)
}

/** Clears the simulation, and adds all objects in a fixed order, so that a stroke ends the same on all devices. */
function resetSimulation({ gameEnv, gameLogic: logic }: Ixo) {
  const radius = logic.ballRadius
  gameEnv.staticSenceObjs = gameEnv.staticSenceObjs.filter(part => !part.deadOut)
  const balls = [logic.cueBall, ...logic.balls.slice(1).filter(onTable)]
  const others = logic.otherBodies()
  const all: Placed[] = [...gameEnv.staticSenceObjs, ...balls, ...others]
  for (const body of all) body.holdOffSim(0)
  gameEnv.simFeild.resetSim()
  for (const body of all) body.holdOffSim(1)
  const flat = ([x, y]: V3): V3 => [x, y, radius]
  for (const ball of balls) ball.resetPose(flat(ball.getPos()))
  for (const body of others) body.setSimPoseState(flat(body.getPos()), UPRIGHT)
}
