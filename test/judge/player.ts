/*
 * Stands in for a human at the table: placeCue handles ball in hand, then shootRoughly picks a
 * target, a pocket and a slightly wrong stroke. Both take their random source from the caller, so
 * a fixed seed makes play repeatable. placeCue has to come first, since aiming reads the cue
 * ball's position.
 */
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import type { Played } from './table.ts'

/** Puts the cue ball down where the rules let him, if they do. */
export function placeCue({ logic, place }: Played, random: () => number) {
  const { placeCue, pickUpCue, tabMaxX = 65 } = logic.newRndVO
  if (!placeCue || (!pickUpCue && random() < 0.5)) return
  const draw = () => place(35 + (tabMaxX - 35) * random(), 43 + 14 * random())
  for (let tries = 0; !draw(); tries++) if (tries > 1000) throw new Error('no room for the cue ball')
}

/** Aims roughly at a ball that he should play at, and now and then at none. */
export function shootRoughly({ logic, ixo, shoot }: Played, random: () => number) {
  const { cueBall, balls, curHitType, newRndVO } = logic
  const [x, y] = cueBall.getPos() as [number, number]
  const own = (random() < 0.95 ? logic.getTgtHitBalls(curHitType) : []).map(n => balls[n])
  const targets = (own.some(onTable) ? own : balls.slice(1)).filter(onTable)
  const target = targets[Math.floor(random() * targets.length)]!
  const [tx, ty] = target.getPos() as [number, number]
  // The straightest way into a pocket.
  const { holePos } = ixo.gameEnv
  // For each pocket, the aim point lies 1.1 behind the target on the line from the pocket. cut is
  // the cosine between the cue ball's path and the target's: 1 is straight, below 0 the cue ball
  // would come from the wrong side.
  const ways = holePos.map(([px, py]) => {
    const way = Math.hypot(px! - tx, py! - ty)
    const at = [tx - ((px! - tx) / way) * 1.1, ty - ((py! - ty) / way) * 1.1] as const
    const cut =
      ((at[0] - x) * (px! - tx) + (at[1] - y) * (py! - ty)) / (Math.hypot(at[0] - x, at[1] - y) * way)
    return { at, cut }
  })
  const best = ways.reduce((a, b) => (b.cut > a.cut ? b : a))
  if (newRndVO.chooseHole) logic.setTgtHole(random() < 0.9 ? ways.indexOf(best) : Math.floor(6 * random()))
  const angle = Math.atan2(best.at[1] - y, best.at[0] - x) + 0.03 * (random() + random() - 1)
  // Squaring favours soft strokes: a draw of 0.5 gives 3 + 22 * 0.25 = 8.5, in a range from 3 to
  // 25.
  const power = logic.breakShot && random() < 0.8 ? 28 : 3 + 22 * random() ** 2
  const lift = random() < 0.05 ? 8 * random() : 0
  shoot([Math.cos(angle) * power, Math.sin(angle) * power, lift])
}
