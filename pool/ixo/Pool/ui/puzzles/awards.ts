import type { Ixo } from '../../game/ixo.ts'
import { miniGameOf } from '../miniGame/miniGameScreen.ts'

/** Shows the pop-ups of a move: the combo, if it has two steps or more, and the points. */
export function showAwards(ixo: Ixo, combo: number, points: number, coins = 0) {
  miniGameOf(ixo).addScoreHud(
    ...(combo > 1 ? [{ text: ixo.txtLib.ZUVOziv.连杆奖励2(combo) }] : []),
    ...(points > 0 ? [{ text: `+${points}`, points, coins }] : []),
  )
}
