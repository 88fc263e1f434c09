import type { TQZRandom } from '#host/types.ts'

/** A ball by its number, 0 the cue ball, and its place on the cloth. */
export interface Spot {
  ball: number
  x: number
  y: number
}
export interface Rack {
  balls: Spot[]
  /** x of the ball that lies nearest to the head of the table. */
  apex: number
}

/** Places of the balls in the rack, as sideways steps and rows from the apex. */
const TRIANGLE = [0, 1, 2, 3, 4].flatMap(row =>
  Array.from({ length: row + 1 }, (_, i) => [2 * i - row, row] as const),
)
const DIAMOND = [
  [0, 0],
  [-1, 1],
  [1, 1],
  [-2, 2],
  [0, 2],
  [2, 2],
  [-1, 3],
  [1, 3],
  [0, 4],
] as const

/** Places of a rack whose balls lie `gap` apart from centre to centre. */
function places(shape: readonly (readonly [number, number])[], apex: number, gap: number) {
  const row = Math.sin(Math.PI / 3) * gap
  const step = Math.cos(Math.PI / 3) * gap
  return shape.map(([side, line]) => ({ x: apex + row * line, y: 50 + step * side }))
}

/** Distance between the centres of neighbouring balls, slightly more than a ball's diameter. */
const POOL_GAP = 1.11

/** A random number from 0 up to 1, in steps of 1 / `steps`. */
export const randomFraction = (random: TQZRandom, steps = 32768) => (random.getValue() % (steps - 1)) / steps

interface Plan {
  order: number[]
  shape: readonly (readonly [number, number])[]
  apex: number
  /** Width of the range in which the apex is shifted at random. */
  spread: number
  /** Index of the first ball in the order that is shuffled; `count` of them are. */
  from: number
  count: number
  /** Index of the ball with which the last one changes places. */
  middle: number
  /** Distance between the centres of neighbouring balls. */
  gap?: number
  /** Draws the cue ball's place. */
  cue(random: TQZRandom): { x: number; y: number }
}

/** Racks the balls. The order of the random draws is fixed, so that a seed gives the same rack on every machine. */
function rack(random: TQZRandom, plan: Plan): Rack {
  const { order, middle } = plan
  const apex = plan.apex + ((random.getValue() % 1023) / 1023 - 0.5) * plan.spread
  const swap = (a: number, b: number) => {
    ;[order[a], order[b]] = [order[b], order[a]]
  }
  const draw = () => plan.from + (random.getValue() % plan.count)
  for (let i = 0; i < 200; i++) {
    const first = draw()
    swap(first, draw())
  }
  swap(middle, order.length - 1)
  const balls = places(plan.shape, apex, plan.gap ?? POOL_GAP).map((at, i) => ({ ball: order[i], ...at }))
  balls.push({ ball: 0, ...plan.cue(random) })
  return { balls, apex }
}

/** A random place for the cue ball behind the head string, with coordinates in steps of 1 / `steps`. */
const behindHeadString = (steps?: number) => (random: TQZRandom) => ({
  x: 42 - 3 * randomFraction(random, steps),
  y: 47.5 + 5 * randomFraction(random, steps),
})

const fifteen = () =>
  ({
    order: [1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 8],
    shape: TRIANGLE,
    spread: 0.3,
    from: 0,
    count: 14,
    middle: 4,
  }) satisfies Partial<Plan>

/** The 8 lies in the middle of the third row. */
export const rack8Ball = (random: TQZRandom) =>
  rack(random, { ...fifteen(), apex: 57, cue: behindHeadString() })

/** The quick challenge has the same rack as 8-ball, but an apex that the caller sets. */
export const rackCoinTable = (random: TQZRandom, apex: number) =>
  rack(random, { ...fifteen(), apex, cue: behindHeadString(16384) })

/** The 1 lies at the apex, the 9 in the middle. */
export const rack9Ball = (random: TQZRandom, steps?: number) =>
  rack(random, {
    cue: behindHeadString(steps),
    order: [1, 2, 3, 4, 5, 6, 7, 8, 9],
    shape: DIAMOND,
    apex: 58,
    spread: 1,
    from: 1,
    count: 7,
    middle: 4,
  })

export const SNOOKER_GAP = 0.79
/** Spots of a snooker table by the number of their ball: 2 yellow to 7 black. */
export const SNOOKER_SPOTS: readonly Spot[] = [
  { ball: 2, x: 40.4, y: 46.4 },
  { ball: 3, x: 40.4, y: 53.6 },
  { ball: 4, x: 40.4, y: 50 },
  { ball: 5, x: 50, y: 50 },
  { ball: 6, x: 56.4, y: 50 },
  { ball: 7, x: 63.0844, y: 50 },
]

/** Cue ball 0, reds 1, colours 2 to 7. The first red touches the pink. */
export function rackSnooker(): Spot[] {
  const reds = places(TRIANGLE, 56.4 + SNOOKER_GAP, SNOOKER_GAP).map(at => ({ ball: 1, ...at }))
  return [{ ball: 0, x: 38.4, y: 50 }, ...SNOOKER_SPOTS, ...reds]
}

/** The reds, numbered 1 to 15, behind a pink that is shifted from `pinkX`; the cue ball lies in the D. */
export const rackReds = (random: TQZRandom, pinkX: number) =>
  rack(random, {
    ...fifteen(),
    apex: pinkX + SNOOKER_GAP,
    gap: SNOOKER_GAP,
    cue: () => ({ x: 40.4 - (randomFraction(random) + 0.2), y: 48.2 }),
  })
