import type { Placed, PlacedAttributes } from '#host/scene/types.ts'
import type { RuleLogic } from './types.ts'

/** The sheet's picture as it lies on the cloth. */
export const decalMark = (name: string, spl: string) => ({
  name,
  spl,
  sprite: 'mark',
  scale: 0.04,
  fade: 0.05,
})

/** Lays a player's large, faint mark on the middle of the cloth. It shows while he shoots. */
export function layDecal(
  { gameEnv, stage }: RuleLogic,
  seat: number,
  spl: string,
  ex_attr?: PlacedAttributes,
): { markDefIdx: number; markObj: Placed } {
  const name = `UserMark_${seat}`
  const markDefIdx = gameEnv.game.addMarkJSDef(decalMark(name, spl))
  const def = gameEnv.game.addObjJSDef({ name, type: 'mark', mark: name, ex_attr })
  const markObj = stage.addLargeObj(def, [50, 50, 0.08], 0)
  markObj.setColor([1, 1, 1, 0.1])
  markObj.setDisplay(0)
  return { markDefIdx, markObj }
}
