import {
  type Check,
  CheckError,
  type Checked,
  choice,
  decimal,
  integer,
  list,
  number,
  object,
  optional,
  text,
} from '#protocol/check.ts'
import type { AimRule } from '../aimRule.ts'
import { BED } from '../rules/shotHooks.ts'
import { BLACK, COLOURS, isColour, isRed, On, pointsOf } from './table.ts'

const bit = choice(0, 1)
/** A count for each player. */
export const perSeat = list(integer(0, 99_999), 2, 2)

export const scoreFields = {
  playerScores: perSeat,
  maxCueScore: perSeat,
  /** Points of the running break. */
  curCueScore: optional(integer(0, 999)),
}
const scores = object(scoreFields)
export type Scores = Checked<typeof scores>

const position = object({
  /** Balls on the table. One that is not listed has been potted. */
  balls: list(
    object({ idx: integer(0, BLACK), pos: list(number, 3, 3), rot: list(decimal(-1.01, 1.01), 4, 4) }),
    22,
  ),
  lgcState: integer(On.red, On.coloursInOrder),
  hitBallType: list(integer(-1, 2), 2, 2),
  ...scoreFields,
  placeCue: optional(bit),
  pickUpCue: optional(bit),
  undoCount: optional(integer(0, 9999)),

  // The fields from here on are only in positions that were saved during play.
  /** Number of shots played so far. */
  round: optional(integer(0, 999)),
  hasResetUndo: optional(bit),
  /** The attempt's id in the usage log. */
  ixoId: optional(text(200)),
  /** The stroke that was played from here. */
  shootVO: optional(object({ camAngleZ: number })),
})

/** A table in the middle of a frame: the layout of a stage, or a saved position. */
export type Position = Checked<typeof position>
/** A stage of the 147 challenge. `difficulty` above 1 lowers the share of players whom a win beats. */
export type SnookerLayout = Position & Omit<AimRule, keyof Position> & { difficulty?: number } & EditorFields
/** Fields that the table editor writes for every table. A snooker stage does not use them. */
interface EditorFields {
  shield?: number
  coins?: readonly unknown[]
}

/** How far a ball may lie beyond the bed, in the jaws of a pocket. */
const JAWS = 1

function refuseFirst(faults: readonly (readonly [found: boolean, text: string])[]) {
  const fault = faults.find(([found]) => found)
  if (fault) throw new CheckError('balls', fault[1])
}

/** Throws unless the balls can be laid out and struck. */
export const checkTable: Check<Position> = (value, field) => {
  const checked = position(value, field)
  const { balls } = checked
  const numbers = balls.map(ball => ball.idx)
  const isOff = ([x, y, z]: number[]) =>
    Math.abs(x - BED.x) > BED.w + JAWS || Math.abs(y - BED.y) > BED.h + JAWS || z < 0 || z > 1
  refuseFirst([
    [new Set(numbers).size < numbers.length, 'a ball is listed twice'],
    [!numbers.includes(0), 'the cue ball is missing'],
    [balls.some(ball => isOff(ball.pos)), 'a ball lies off the table'],
  ])
  return checked
}

/** Throws unless a frame can be played from the position to its end. */
export const checkPosition: Check<Position> = (value, field) => {
  const checked = checkTable(value, field)
  const { balls, lgcState } = checked
  const numbers = balls.map(ball => ball.idx)
  const reds = numbers.filter(isRed).length
  const colours = numbers.filter(isColour).length
  refuseFirst([
    [lgcState === On.red && !reds, 'a red is on, but none is left'],
    [lgcState === On.coloursInOrder && reds > 0, 'reds are left in the clearance'],
    [colours < (lgcState === On.coloursInOrder ? 1 : COLOURS.length), 'a colour is missing'],
    [!numbers.includes(BLACK), 'the black is missing'],
  ])
  return checked
}

/** The points that a clearance with a black after every red scores from a position. */
export function getInitScore({ balls, lgcState }: Position) {
  const black = pointsOf(BLACK)
  const worth = (ball: number) => (isRed(ball) ? 1 + black : pointsOf(ball))
  return balls.reduce((sum, { idx }) => sum + (idx ? worth(idx) : 0), lgcState === On.anyColour ? black : 0)
}
