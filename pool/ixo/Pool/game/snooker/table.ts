import type { V3 } from '#host/scene/types.ts'
import { SNOOKER_GAP, SNOOKER_SPOTS } from '../rules/racks.ts'
import { BED, type TablePoint } from '../rules/shotHooks.ts'

/** Ball numbers: 0 is the cue ball, 1 to 15 are reds, and the colours follow in the order of their values. */
export const REDS: readonly number[] = Array.from({ length: 15 }, (_, i) => i + 1)
export const [YELLOW, GREEN, BROWN, BLUE, PINK, BLACK] = [16, 17, 18, 19, 20, 21]
export const COLOURS: readonly number[] = [YELLOW, GREEN, BROWN, BLUE, PINK, BLACK]

export const BALL_SIZE = SNOOKER_GAP
export const BALL_RADIUS = BALL_SIZE / 2
/** The highest break. */
export const MAXIMUM = 147
/** Number of undos, unless a layout names another, and after a refill. */
export const UNDOS = 3

export const isRed = (ball: number) => ball > 0 && ball < YELLOW
export const isColour = (ball: number) => ball >= YELLOW && ball <= BLACK
export const pointsOf = (ball: number) => (isColour(ball) ? ball - 14 : 1)

/** Position of a ball in the scene's `objs`. */
export const snookerDefOf = (ball: number) => (isColour(ball) ? 8 + ball - YELLOW : ball ? 7 : 6)

/** What the player is on: the state of the rules. */
export const On = { red: 1, anyColour: 2, coloursInOrder: 3 } as const

export function spotOf(colour: number): [x: number, y: number, z: number] {
  const { x, y } = SNOOKER_SPOTS[colour - YELLOW]
  return [x, y, BALL_RADIUS]
}

/** The half circle behind the baulk line, in which a cue ball in hand is placed. */
export const D = { yellow: spotOf(YELLOW), green: spotOf(GREEN), brown: spotOf(BROWN), radius: 3.6 }

export function clampToD([x, y]: TablePoint): TablePoint {
  const { brown, radius } = D
  const [dx, dy] = [Math.min(x - brown[0], 0), y - brown[1]]
  const scale = radius / Math.max(Math.sqrt(dx * dx + dy * dy), radius)
  return [brown[0] + dx * scale, brown[1] + dy * scale]
}

const SEARCH_STEP = 0.05

/**
 * The free point of the bed that is nearest to a spot. Of equally near ones, it takes the one towards the black's end.
 */
export function nearestFreePoint(spot: V3, isFree: (point: V3) => boolean): V3 {
  const [x0, y0, z] = spot
  const columns = Math.round((2 * BED.w) / SEARCH_STEP)
  const rows = Math.round((2 * BED.h) / SEARCH_STEP)
  let [best, least] = [spot, Number.POSITIVE_INFINITY]
  for (let i = columns; i >= -columns; i--) {
    const x = x0 + i * SEARCH_STEP
    if (Math.abs(x - BED.x) > BED.w - BALL_RADIUS) continue
    for (let j = rows; j >= -rows; j--) {
      const y = y0 + j * SEARCH_STEP
      const distance = i * i + j * j
      if (distance >= least || Math.abs(y - BED.y) > BED.h - BALL_RADIUS || !isFree([x, y, z])) continue
      best = [x, y, z]
      least = distance
    }
  }
  return best
}
