import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { Award } from './scoreQueue.ts'

type Texts = Ixo['txtLib']['ZUVOziv']

/** The pop-ups for the points of a shot, in their order. `run`: number of balls that were potted in a row. */
export function earnedAwards(t: Texts, vo: RndVO, run: number): Award[] {
  const part = (
    points: number | undefined,
    text: (points: number) => string,
    more?: Partial<Award>,
  ): Award[] => (points && points > 0 ? [{ text: text(points), points, ...more }] : [])
  const { coinNum: coins = 0, dropBallNum = 0 } = vo
  return [
    ...part(vo.coinScore, points => t.金币奖励(coins, points), { coins }),
    ...part(vo.ballScore, points => t.落袋奖励(dropBallNum, points)),
    ...part(vo.idrtScore, t.反弹奖励),
    ...part(vo.passScore, t.组合奖励),
    // The points for several balls in one shot are already part of the points for potting them.
    ...part(vo.multiBall, () => t.一杆多球(vo.multiBallScore ?? 0), { points: 0 }),
    ...part(vo.justBallScore, t.慢球奖励),
    ...part(vo.stopBallScore, t.千钧一发),
    ...part(vo.speedBallScore, t.快球奖励),
    ...part(vo.goldBallScore, points => t.金球奖励(vo.goldBallNum ?? 0, points)),
    ...part(vo.comboScore, points => t.连杆奖励(run, points)),
  ]
}

/** The pop-up for a penalty. Fouls of a stage's own rules have none. */
export function penaltyAward(t: Texts, { shotScore: points = 0, pickUpCue, gotBomb }: RndVO): Award | null {
  if (points >= 0 || !(pickUpCue || gotBomb)) return null
  return { text: pickUpCue ? t.白球落袋(points) : t.触发炸弹(points), points, red: true }
}
