import type { MoverRecord, Quat, V3 } from '#host/scene/types.ts'
import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import type { SpotVO } from '#pool/ixo/Pool/game/rules/stage.ts'
import { type Check, CheckError, choice, decimal, list, number, object, optional } from '#protocol/check.ts'

/** Balls, coins and laser walls beyond this many of each stay off the table. */
export const MAX_ITEMS = 16

/** A ball's place in the list is its number, 0 for the cue ball. Only previews and the editor read `ballId`. */
interface BallItem extends SpotVO {
  ballId?: number
  rotq?: Quat
}

/** A block, a bomb, or without either mark a coin. */
export interface CoinItem {
  coinId?: number
  /** Position of the object; for a coin that circles, the centre of the circle. */
  pos: V3
  rotq?: Quat
  /** Largest random offset on each axis. */
  rndPos?: number
  block?: number
  bomb?: number
  mover?: MoverRecord | null
  /** Hides the coin's base. */
  hover?: number
}

export interface WallItem {
  pos1: V3
  pos2: V3
  /** Balls bounce off the wall. Without this they pass through the beam. */
  sim?: number
  /** The wall is red instead of blue. */
  bombed?: number
}

/**
 * A coin table as a stage begins. The cloth spans x 34 to 66 and y 42 to 58; everything lies at z 0.55. Without a list
 * of balls, fifteen are racked.
 */
export interface CoinLayout extends AimRule {
  balls?: readonly (BallItem | null | undefined)[]
  coins?: readonly CoinItem[]
  /** Other names for `balls` and `coins`. */
  initBalls?: CoinLayout['balls']
  initCoins?: CoinLayout['coins']
  eWalls?: readonly WallItem[]
  /** Laser walls between two entries of the coin list, in games without a cue. */
  initEWalls?: readonly { bomb1: number; bomb2: number; bombed?: number }[]
  /** Number of shots in which shields keep the cue ball out of the pockets. */
  shield?: number
  /** Seed of a series of `roundNum` random tables. */
  roundSeed?: number
  roundNum?: number
}

const maybe = optional(number)
const items = <T>(item: Check<T>) => optional(list(optional(item), 64))
/** A point on the table or its frame. */
const point: Check<unknown> = (value, field) => {
  const [x, y] = list(number, 3, 2)(value, field)
  decimal(32, 68)(x, `${field}[0]`)
  decimal(40, 60)(y, `${field}[1]`)
  return value
}

const MOVERS = {
  circle: object({ radius: number, speed_ang: number, init_ang: maybe, min_ang: maybe, max_ang: maybe }),
  '2pos': object({ pos1: point, pos2: point, speed_ang: number, init_ang: maybe }),
  path: object({ points: list(point, 64, 1), speed: number, hit_range: maybe, tgt_point: maybe }),
}
const mover: Check<unknown> = (value, field) =>
  MOVERS[object({ type: choice('circle', '2pos', 'path') })(value, field).type](value, field)

const hitPoint: Check<unknown> = (value, field) => {
  if (Math.hypot(...list(number, 2, 2)(value, field)) > 1.001)
    throw new CheckError(field, 'a point on the cue ball is wanted')
}

const balls = items(
  object({ pos: optional(point), rndPos: maybe, minX: maybe, minY: maybe, posW: maybe, posH: maybe }),
)
const coins = items(object({ pos: optional(point), rndPos: maybe, mover: optional(mover) }))
const layout = object({
  balls,
  initBalls: balls,
  coins,
  initCoins: coins,
  eWalls: items(object({ pos1: point, pos2: point })),
  seed: maybe,
  powerGuide: optional(decimal(0, 2)),
  cuePosGuide: optional(hitPoint),
})

/** Says why a layout cannot be played; "" when it can. Unknown keys do no harm. */
export function faultOfLayout(value: unknown): string {
  try {
    const checked = layout(value, '')
    const spots = checked.balls ?? checked.initBalls
    if (!spots) return ''
    const [cueBall] = spots
    return cueBall?.pos || cueBall?.rndPos ? '' : 'balls[0]: a cue ball is wanted'
  } catch (error) {
    if (error instanceof CheckError) return error.message
    throw error
  }
}
