/*
 * Works out the verdict on one 8-ball shot from the table before it and the events that `readShot`
 * finds. A lost or won 8 ends the frame at once. Otherwise the foul is settled first, since the
 * groups and the right to go on depend on it.
 */
import { type Before, readShot, type Verdict } from './shot.ts'

const LOW = 0
const HIGH = 1
const ON_8 = 2
/**
 * Not meant for 0 or 8, which belong to no group; `size` filters them out before it asks.
 */
const groupOf = (ball: number) => (ball < 8 ? LOW : HIGH)
const size = (balls: Iterable<number>, group: number) =>
  [...balls].filter(ball => ball > 0 && ball !== 8 && groupOf(ball) === group).length

/** A second referee for 8-ball, who knows nothing of the game's own rules. */
export function judge8Ball(before: Before): Verdict {
  const { shooter, state, types, keeps8, table } = before
  const other = 1 - shooter
  const shot = readShot(before)
  const { potted, jumped, first, rails, cueOff } = shot
  const objects = potted.filter(ball => ball > 0)
  const type = types[shooter]!
  const isFree = type < 0
  const mayMeet = (ball: number) =>
    isFree ? ball !== 8 : ball === 8 ? type === ON_8 : type === groupOf(ball)
  const open = { state, types: [...types] }

  const gone = potted.includes(8) || jumped.includes(8)
  // The 8 is put back when the table keeps it and the shooter still plays a group. That is a foul,
  // not the end.
  const comesBack = gone && keeps8 && (type === LOW || type === HIGH)
  if (gone && !comesBack) {
    const wrong = potted.includes(8) && shot.isWrongPocket(8)
    const rightTime = type === ON_8 || state === 0
    const rightFirst = first === null ? isFree : mayMeet(first)
    const won = potted.includes(8) && !cueOff && !wrong && rightTime && rightFirst
    const early = !rightTime ? '黑8提前落袋' : !rightFirst ? '白球撞错' : ''
    const fault = wrong ? '黑8错袋' : early
    const lost = shot.events.find(({ ball }) => (ball === 0 ? potted.includes(0) : jumped.includes(ball)))
    const texts = [!lost ? fault : lost.ball ? '黑8出台' : '白球落袋']
    // Beside a potted cue ball, the other reason is told, too.
    if (potted.includes(0) && early) texts.push(early)
    return { ...open, text: texts.join(), foul: !won, winner: won ? shooter : other, next: null }
  }

  // Fouls in the order in which players hear of them.
  const wantsRail = state === 0 ? rails < 6 : rails < 1
  let text = ''
  let foul = cueOff
  if (comesBack || potted.includes(0)) {
    const events = shot.events.filter(({ ball }) => ball === 8 || (ball === 0 && potted.includes(0)))
    text = events[0]!.ball === 8 ? '黑8落袋重置' : '白球落袋'
    foul = true
  } else if (!foul) {
    if (first === null) text = '白球打空'
    else if (!mayMeet(first) && state !== 2) text = '白球撞错'
    else if (!objects.length && wantsRail) text = state === 0 ? '力度太轻' : '力度太轻2'
    foul = text !== ''
  }

  // Groups.
  const wasGiven = [...types]
  let after = state
  const give = (group: number) => {
    wasGiven[shooter] = group
    wasGiven[other] = 1 - group
    after = 3
  }
  const mixed = size(potted, LOW) > 0 && size(potted, HIGH) > 0
  if (state === 0) after = 1
  else if (state === 1 && !foul && objects.length) {
    // Potting 3 and 11 together leaves the groups open in state 2; 3 and 5 give the shooter the
    // low ones.
    if (mixed) after = 2
    else give(groupOf(objects[0]!))
  } else if (state === 2 && first !== null && (!foul || text === '力度太轻2')) {
    if (objects.length > 1) {
      if (!mixed) give(groupOf(objects[0]!))
    } else give(first > 8 ? HIGH : LOW)
  }

  // Who goes on.
  let stays = false
  if (!foul) {
    if (state === 3) stays = objects.some(mayMeet)
    else if (state === 2 && objects.length === 1) stays = groupOf(objects[0]!) === wasGiven[shooter]
    else stays = objects.length > 0
  }
  const next = stays ? shooter : other
  const left = [...table].filter(ball => !potted.includes(ball) && !jumped.includes(ball))
  // A player whose group is cleared moves on to the 8, and that goes for both players. With 8 and
  // 9 left, types [0, 1] become [2, 1].
  const cleared = wasGiven.map(group => (group >= 0 && group < ON_8 && !size(left, group) ? ON_8 : group))
  return { state: after, types: cleared, text, foul, winner: null, next }
}
