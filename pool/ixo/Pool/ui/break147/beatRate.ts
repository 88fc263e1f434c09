import { getInitScore, type SnookerLayout } from '../../game/snooker/position.ts'
import { MAXIMUM } from '../../game/snooker/table.ts'

/** Factor on the share of beaten players when the player has used an undo. */
const AFTER_UNDO = 0.95
/**
 * What is subtracted from the share after a win, by the number of extra stars: for each step of difficulty, and the
 * least and the most that chance takes.
 */
const WIN_LOSSES = [
  [0.01, 0.1, 0.25],
  [0.002, 0.01, 0.039],
  [0.001, 0.0001, 0.019],
]

/** The share in percent, with one decimal. */
const percent = (share: number, usedUndo: boolean) =>
  Math.round(Math.max(share, 0) * (usedUndo ? AFTER_UNDO : 1) * 1000) / 10

/** Percentage of players that a score beats. It follows from the share of the table's points that were scored. */
export function rateOfScore(layout: SnookerLayout, score: number, usedUndo: boolean) {
  const points = getInitScore(layout)
  return percent((score - (MAXIMUM - points)) / points, usedUndo)
}

/** Percentage of players that a win beats. `luck` is a random number from 0 to 1. */
export function rateOfWin(
  { difficulty = 1 }: SnookerLayout,
  [second, third]: readonly number[],
  luck: number,
) {
  const [perStep, least, most] = WIN_LOSSES[second + third]
  return percent(1 - perStep * difficulty - (least + (most - least) * luck), !third)
}
