import type { Referee, Shot } from '../rules/referee.ts'
import { bonusOf, clearScore, finishScore, type Points, scoreOfPots } from '../rules/score.ts'

/** Points that a story match gives, beside those for tricks and runs. */
export interface StoryPoints extends Points {
  /** Points for this number of pots by the player. `computerPot` is for a shot in which the computer pots. */
  pots(pots: number): number
  computerPot: number
  /** Points that the pop-up for several balls in one shot shows. */
  several: number
}

/** Writes the shot's points into `newRndVO` and adds them to the score, which stays at 0 or above. */
export function scoreStoryShot(logic: Referee & { curScore: number }, shot: Shot, points: StoryPoints) {
  const { newRndVO: vo } = logic
  clearScore(vo)
  vo.ballScore = 0
  if (logic.players[shot.seat].isAI) {
    logic.curCombo = 0
    finishScore(logic, shot.legal && shot.pots ? points.computerPot : 0)
  } else {
    const pots = scoreOfPots(logic, shot)
    if (pots > 0) vo.ballScore = points.pots(pots)
    if (pots > 1) vo.multiBallScore = points.several
    finishScore(logic, pots > 0 ? vo.ballScore + bonusOf(logic, shot, points) : pots)
  }
  logic.curScore = Math.max(logic.curScore + (vo.shotScore ?? 0), 0)
}
