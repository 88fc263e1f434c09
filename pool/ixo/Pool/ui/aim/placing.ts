import type { V3 } from '#host/scene/types.ts'
import { BED, type PlaceLimits, type TablePoint } from '../../game/rules/shotHooks.ts'
import { freeSpot } from '../../game/rules/spots.ts'
import { onTable, type RuleLogic } from '../../game/rules/types.ts'
import type { AimEnterVO } from './types.ts'

/** Least distance between a cushion and the centre of a placed ball, in table units. */
const CUSHION_GAP = 0.6

/** State of a cue ball in hand. */
export interface Placing extends PlaceLimits {
  /** The ball has moved in the present drag. */
  moved: boolean
}

/** Where the cue ball may be placed in a turn. */
export const placeLimits = ({ tabMinX, tabMaxX, tabMinY, tabMaxY }: AimEnterVO): PlaceLimits => ({
  minX: tabMinX || BED.x - BED.w + CUSHION_GAP,
  maxX: tabMaxX || BED.x + BED.w - CUSHION_GAP,
  minY: tabMinY || BED.y - BED.h + CUSHION_GAP,
  maxY: tabMaxY || BED.y + BED.h - CUSHION_GAP,
})

/**
 * Puts the cue ball on `pos` or the nearest spot that the rules allow, and returns where it is. Returns null if it
 * cannot lie there. `force`: it may overlap other balls.
 */
export function placeCueBall(logic: RuleLogic, limits: PlaceLimits, pos: V3, force: boolean): V3 | null {
  const radius = logic.ballRadius
  const spot = logic.nearestCueSpot([pos[0], pos[1]], limits)
  if (!spot) return null
  const [x, y] = spot
  const free = logic.balls.every((ball, n) => {
    if (n === 0 || !onTable(ball)) return true
    const [bx, by] = ball.getPos()
    return (bx - x) ** 2 + (by - y) ** 2 >= (2 * radius) ** 2
  })
  if (!free && !force) return null
  const place = [x, y, radius]
  logic.cueBall.placeAt(place)
  return place
}

/** Position of a ball dragged from `from`, which moves twice as far as the finger. `unit`: table units in a HUD unit. */
export function draggedSpot([x, y, z]: V3, dx: number, dy: number, unit: number, azimuth: number): V3 {
  const [cos, sin] = [Math.cos(azimuth) * 2 * unit, Math.sin(azimuth) * 2 * unit]
  return [x + dy * cos - dx * sin, y + dx * cos + dy * sin, z]
}

/** A random spot within the limits where the cue ball touches no other ball. */
export function randomCueSpot(logic: RuleLogic, limits: PlaceLimits): V3 {
  const { minX, maxX, minY, maxY } = limits
  const area = { x: minX, y: minY, w: maxX - minX, h: maxY - minY }
  const others = logic.balls.slice(1).flatMap(ball => (onTable(ball) ? [ball.getPos()] : []))
  const fit = (spot: TablePoint) => logic.nearestCueSpot(spot, limits) ?? spot
  return [...freeSpot(() => logic.random(), area, others, 2 * logic.ballRadius, fit), logic.ballRadius]
}
