import { type Check, CheckError, integer, list, number, object, optional, text } from '#protocol/check.ts'

const bit = integer(0, 1)
const roundState = object({
  balls: list(object({ idx: integer(0, 21), pos: list(number, 3, 3), rot: list(number, 4, 4) }), 22),
  placeCue: optional(bit),
  pickUpCue: optional(bit),
  chooseHole: optional(bit),
  userId: text(200),
  hitBallType: list(integer(-1, 2), 2, 2),
  lgcState: integer(-1, 9),
})

/** Says why the check refuses a value; "" when it accepts it. */
export function errorOf(check: Check<unknown>, value: unknown): string {
  try {
    check(value, '')
    return ''
  } catch (error) {
    return (error as Error).message
  }
}

/** Says why a round state from outside cannot be used; "" when it can. `ballNum` includes the cue ball. */
export function roundStateError(state: unknown, ballNum: number) {
  return errorOf((value, field) => {
    const balls = roundState(value, field).balls.map(({ idx }) => idx)
    if (balls.some(ball => ball >= ballNum)) throw new CheckError('balls', 'one is not of this game')
    if (new Set(balls).size < balls.length) throw new CheckError('balls', 'one lies there twice')
    if (!balls.includes(0)) throw new CheckError('balls', 'the cue ball is missing')
  }, state)
}
