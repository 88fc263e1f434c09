import type { V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball, Coin } from '../../game/rules/types.ts'
import type { GameEnv, TablePart } from '../../game/table/gameEnv.ts'

/** Sound of a ball that falls into a pocket. */
const POCKET = 4
const DROP_RATE = 0.3

type Thing = Partial<Ball & Coin & TablePart & { shield: 1 }> | null | undefined

/** Tells the rules what two things did to each other; true when the cue ball has met another ball. */
export function logContact(ixo: Ixo, a: Thing, b: Thing): boolean {
  const { gameLogic: logic } = ixo
  const either = (kind: 'coin' | 'shield' | 'wall' | 'hole' | 'floor') => a?.[kind] || b?.[kind]
  if (!a || !b) {
    const thing = (a ?? b) as Ball | null | undefined
    if (thing) logic.cldLog(logic.log_cldBvW, thing)
    return false
  }
  const [ball, other] = (a.ball ? [a, b] : [b, a]) as [Ball, Ball]
  if (either('coin')) logic.cldLog(logic.log_cldBvC, ball, other)
  else if (either('shield')) logic.cldLog(logic.log_cldBvS, ball, other)
  else if (either('wall')) logic.cldLog(logic.log_cldBvW, ball, other)
  else if (!ball.ball) return false
  else if (either('hole')) {
    logic.cldLog(logic.log_cldBvH, ball, other)
    dropBall(ixo, ball)
  } else if (either('floor')) {
    ball.setVSpeed([0, 0, 0])
    ball.stopHoleDrop([0, 0, 0], 0)
    logic.cldLog(logic.log_cldBvF, ball, other)
  } else if (a.ball && b.ball && (a.ballIdx === 0 || b.ballIdx === 0)) {
    logic.cldLog(logic.log_cldBvB, a as Ball, b as Ball)
    return true
  }
  return false
}

/** A ball that has reached a pocket falls into it. */
function dropBall({ gameEnv, ixoForm }: Ixo, ball: Ball) {
  const pocket = nearestPocket(gameEnv, ball.getPos())
  const fall = () => {
    const { cldGrp, cldMsk, game } = gameEnv
    // The game may have been closed meanwhile.
    if (!game || ball.deadOut) return
    ball.setVSpeed([0, 0, 0])
    ball.setCldGrpMsk(cldGrp.FallBall, cldMsk.FallBall)
    ball.startHoleDrop(gameEnv.holeCPos[pocket], DROP_RATE)
  }
  ixoForm.setFrameout(0, fall, ball)
  gameEnv.game.playAudio(POCKET, 256)
  gameEnv.aniPocket(pocket)
}

export function nearestPocket({ holePos }: GameEnv, [x, y]: V3): number {
  const ways = holePos.map(pos => Math.abs(pos[0] - x) + Math.abs(pos[1] - y))
  return ways.indexOf(Math.min(...ways))
}
