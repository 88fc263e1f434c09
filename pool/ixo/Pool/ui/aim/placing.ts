import type { V3 } from '#host/scene/types.ts'
import { onTable } from '../../game/rules/types.ts'
import { radiusOf, type ShotLogic } from './game.ts'
import type { AimEnterVO } from './types.ts'

/** Middle and half size of the bed. */
const BED = { x: 50, y: 50, w: 16, h: 8 }
/** How far outside the bed a finger may still point. */
const AROUND = 2
/** Room between the cushion's line and a placed ball's centre. */
const INSIDE = 0.6
/** Radius of the D. */
const D = 3.6
const BROWN = 4

/** The cue ball in hand. */
interface Placing {
  minX: number
  maxX: number
  minY: number
  maxY: number
  /** Where a drag began. */
  from: V3
  /** The drag has put it somewhere. */
  moved: boolean
}

const limits = () => ({
  minX: BED.x - BED.w + INSIDE,
  maxX: BED.x + BED.w - INSIDE,
  minY: BED.y - BED.h + INSIDE,
  maxY: BED.y + BED.h - INSIDE,
})
export const newPlacing = (): Placing => ({ ...limits(), from: [0, 0, 0], moved: false })

/** The limits of a turn. */
export function limitPlacing(placing: Placing, { tabMinX, tabMaxX, tabMinY, tabMaxY }: AimEnterVO) {
  const usual = limits()
  placing.minX = tabMinX || usual.minX
  placing.maxX = tabMaxX || usual.maxX
  placing.minY = tabMinY || usual.minY
  placing.maxY = tabMaxY || usual.maxY
}

type Point = readonly [x: number, y: number]

/** The nearest place that the rules allow; null far outside the bed. */
export const allowedSpot = (logic: ShotLogic, placing: Placing, [x, y]: V3 | Point): Point | null =>
  logic.isSnk && logic.ballsPos ? intoD(logic.ballsPos[BROWN], [x, y]) : intoLimits(placing, [x, y])

/**
 * Puts the cue ball there, or as near as the rules allow, and gives its place; null when it may not lie there. `always`: it
 * has to lie somewhere, however crowded the table is.
 */
export function placeCueBall(logic: ShotLogic, placing: Placing, pos: V3, always: unknown): V3 | null {
  const radius = radiusOf(logic)
  const spot = allowedSpot(logic, placing, pos)
  if (!spot) return null
  const [x, y] = spot
  const free = logic.balls.every((ball, n) => {
    if (n === 0 || !onTable(ball)) return true
    const [bx, by] = ball.getPos()
    return (bx - x) ** 2 + (by - y) ** 2 >= (2 * radius) ** 2
  })
  if (!free && !always) return null
  const place = [x, y, radius]
  logic.cueBall.placeAt(place)
  return place
}

function intoD([dx, dy]: V3, [x, y]: Point): Point {
  const px = Math.min(x, dx)
  const way = Math.hypot(px - dx, y - dy)
  const share = way > D ? D / way : 1
  return [dx + (px - dx) * share, dy + (y - dy) * share]
}

function intoLimits({ minX, maxX, minY, maxY }: Placing, [x, y]: Point): Point | null {
  if (Math.abs(x - BED.x) > BED.w + AROUND || Math.abs(y - BED.y) > BED.h + AROUND) return null
  return [Math.min(Math.max(x, minX), maxX), Math.min(Math.max(y, minY), maxY)]
}
