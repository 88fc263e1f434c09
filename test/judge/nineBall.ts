/*
 * Judges a 9-ball shot from the snapshot and the log alone. readShot condenses the log; a potted 9
 * then ends the game at once, and otherwise fouls and potted object balls decide who shoots next.
 */
import { type Before, readShot, type Verdict } from './shot.ts'

/** A second referee for 9-ball, who knows nothing of the game's own rules. */
export function judge9Ball(before: Before): Verdict {
  const { shooter, table, types } = before
  const other = 1 - shooter
  const { potted, jumped, first, rails, cueOff } = readShot(before)
  const lowest = Math.min(...[...table].filter(ball => ball > 0))
  const cueText = potted.includes(0) ? '白球落袋' : ''
  if (potted.includes(9)) {
    const won = !cueOff && first === lowest
    return {
      state: before.state,
      types,
      text: [cueText, first === lowest ? '' : '白球撞错'].filter(text => text).join(),
      foul: !won,
      winner: won ? shooter : other,
      next: null,
    }
  }
  const objects = potted.filter(ball => ball > 0)
  let text = cueText
  // A cue ball that left the table without being potted keeps the empty text, but is still a foul.
  if (!cueOff) {
    if (first === null) text = '白球打空'
    else if (first !== lowest) text = '白球撞错'
    else if (!objects.length && !rails) text = '力度太轻2'
  }
  const foul = cueOff || text !== ''
  // Jumped balls count as gone too. Once none of 1 to 8 is left, both players get type 2.
  const left = [...table].filter(ball => ball > 0 && ball < 9 && ![...potted, ...jumped].includes(ball))
  return {
    state: 1,
    types: left.length ? types : [2, 2],
    text,
    foul,
    winner: null,
    next: !foul && objects.length ? shooter : other,
  }
}
