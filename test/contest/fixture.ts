import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'

/** Where a cue ball in hand has a straight pot: behind the ball that lies nearest to a pocket, with nothing in the way. */
export function straightPot({ gameLogic, gameEnv }: Ixo) {
  const balls = gameLogic.balls.slice(1).filter(onTable)
  const pots = balls.flatMap(ball =>
    gameEnv.holePos.map(([hx, hy]) => {
      // The middle of the pocket's mouth.
      const [px, py] = [Math.min(Math.max(hx, 34.3), 65.7), Math.min(Math.max(hy, 42.3), 57.7)]
      const [x, y] = ball.getPos()
      const distance = Math.hypot(px - x, py - y)
      const [dx, dy] = [(px - x) / distance, (py - y) / distance]
      const place = [x - 2 * dx, y - 2 * dy, 0.55]
      const isInTheWay = ([ox, oy]: readonly number[]) => {
        const along = (ox - x) * dx + (oy - y) * dy
        return along > -3.2 && along < distance && Math.abs((ox - x) * dy - (oy - y) * dx) < 1.3
      }
      const isOpen = Math.abs(px - 50) > 2 || Math.abs(dy) > 0.75
      const fits = Math.abs(place[0] - 50) < 15.4 && Math.abs(place[1] - 50) < 7.4
      const isFree = isOpen && fits && !balls.some(other => other !== ball && isInTheWay(other.getPos()))
      return { ball: ball.ballIdx, place, angle: Math.atan2(dy, dx), cost: distance + (isFree ? 0 : 100) }
    }),
  )
  return pots.reduce((best, pot) => (pot.cost < best.cost ? pot : best))
}
