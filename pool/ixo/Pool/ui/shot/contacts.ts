import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { Log } from '../../game/rules/log.ts'
import type { Ball } from '../../game/rules/types.ts'
import type { GameEnv } from '../../game/table/gameEnv.ts'
import { type BodyKind, isBall, isKind } from './bodies.ts'

/** Sound of a ball that falls into a pocket. */
const POCKET = 4
const DROP_RATE = 0.3

/** Reports a collision to the rules. Returns true when the cue ball has hit another ball. */
export function logContact(ixo: Ixo, a: Placed | null, b: Placed | null): boolean {
  const { gameLogic: logic } = ixo
  if (!a || !b) {
    const body = a ?? b
    if (body) logic.cldLog(Log.cushion, body)
    return false
  }
  const either = (kind: BodyKind) => isKind(a, kind) || isKind(b, kind)
  const [ball, other] = isBall(a) ? [a, b] : [b, a]
  if (either('coin')) logic.cldLog(Log.coin, ball, other)
  else if (either('shield')) logic.cldLog(Log.shield, ball, other)
  else if (either('wall')) logic.cldLog(Log.cushion, ball, other)
  else if (!isBall(ball)) return false
  else if (either('hole')) {
    logic.cldLog(Log.pocket, ball, other)
    dropBall(ixo, ball)
  } else if (either('floor')) {
    ball.setVSpeed([0, 0, 0])
    ball.stopHoleDrop([0, 0, 0], 0)
    logic.cldLog(Log.floor, ball, other)
  } else if (isBall(a) && isBall(b) && (a.ballIdx === 0 || b.ballIdx === 0)) {
    logic.cldLog(Log.ball, a, b)
    return true
  }
  return false
}

/** Lets a ball that has reached a pocket fall into it. */
export function dropBall({ gameEnv, ixoForm }: Ixo, ball: Ball) {
  const pocket = nearestPocket(gameEnv, ball.getPos())
  const fall = () => {
    const { cldGrp, cldMsk, game } = gameEnv
    // The game may have been closed in the meantime.
    if (!game || ball.deadOut) return
    ball.setVSpeed([0, 0, 0])
    ball.setCldGrpMsk(cldGrp.FallBall, cldMsk.FallBall)
    ball.startHoleDrop(gameEnv.holeCPos[pocket], DROP_RATE)
  }
  ixoForm.setFrameout(0, fall, ball)
  gameEnv.game.playAudio(POCKET, 256)
  gameEnv.aniPocket(pocket)
}

function nearestPocket({ holePos }: GameEnv, [x, y]: V3): number {
  const distances = holePos.map(pos => Math.abs(pos[0] - x) + Math.abs(pos[1] - y))
  return distances.indexOf(Math.min(...distances))
}
