import { getInitScore, type SnookerLayout } from '../../game/snooker/position.ts'
import { MAXIMUM } from '../../game/snooker/table.ts'

/** What an undo leaves of the share. */
const AFTER_UNDO = 0.95
/** By the extra stars of a win: the share lost for each step of difficulty, and the least and most lost at random. */
const WIN_LOSSES = [
  [0.01, 0.1, 0.25],
  [0.002, 0.01, 0.039],
  [0.001, 0.0001, 0.019],
]

/** In percent, with one decimal. */
const percent = (share: number, usedUndo: boolean) =>
  Math.round(Math.max(share, 0) * (usedUndo ? AFTER_UNDO : 1) * 1000) / 10

/** The share of players that a score beats: how much of the layout's points it has taken. */
export function rateOfScore(layout: SnookerLayout, score: number, usedUndo: boolean) {
  const points = getInitScore(layout)
  return percent((score - (MAXIMUM - points)) / points, usedUndo)
}

/** The share that a win beats; `luck` is from 0 to 1. */
export function rateOfWin(
  { difficulty = 1 }: SnookerLayout,
  [second, third]: readonly number[],
  luck: number,
) {
  const [perStep, least, most] = WIN_LOSSES[second + third]
  return percent(1 - perStep * difficulty - (least + (most - least) * luck), !third)
}
