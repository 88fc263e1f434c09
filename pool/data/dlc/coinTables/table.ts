/** Shorthand in which the coin tables are written. North is the long cushion at y 58, east the short one at x 66. */
import type { MoverRecord } from '#host/scene/types.ts'
import type { CoinItem, CoinLayout } from '../coinLayout.ts'

export type Point = readonly [x: number, y: number]
export type Tables = Readonly<Record<string, CoinLayout>>

/** The mouths of the pockets: a coin there marks the pocket that a ball has to run into. */
export const NW: Point = [33.5, 58.5]
export const N: Point = [50, 58.5]
export const NE: Point = [66.5, 58.5]
export const SW: Point = [33.5, 41.5]
export const S: Point = [50, 41.5]
export const SE: Point = [66.5, 41.5]
const MOUTHS = [NW, N, NE, SW, S, SE]

export const LOCKS = { lockJump: 1, lockSpin: 1, lockTopView: 1 } as const
export const ALL_LOCKS = { ...LOCKS, lockMaster: 1 } as const

const Z = 0.55
const at = ([x, y]: Point) => [x, y, Z]

export interface More extends Omit<CoinLayout, 'balls' | 'coins'> {
  bombs?: readonly Point[]
  blocks?: readonly Point[]
  movers?: readonly CoinItem[]
}

export function coinItems(
  coins: readonly Point[],
  { bombs = [], blocks = [], movers = [] }: More = {},
): CoinItem[] {
  return [
    ...coins.map(point => ({ pos: at(point) })),
    ...movers,
    ...bombs.map(point => ({ pos: at(point), bomb: 1 })),
    ...blocks.map(point => ({ pos: at(point), block: 1 })),
  ].map((item, coinId) => ({ coinId, ...item }))
}

/** A table that is played over several shots. The first aim points at ball 1, unless `aimAng` says otherwise. */
export function table(
  cue: Point,
  balls: readonly Point[],
  coins: readonly Point[],
  more: More = {},
): CoinLayout {
  const { bombs, blocks, movers, ...options } = more
  return {
    ...(options.aimAng === undefined && { aimBall: 1 }),
    aimAid: 3,
    shield: 1,
    ...options,
    balls: [cue, ...balls].map((point, ballId) => ({ ballId, pos: at(point) })),
    coins: coinItems(coins, { bombs, blocks, movers }),
  }
}
/** A table that starts again after every shot that does not clear it. */
export const oneShot: typeof table = (cue, balls, coins, more) =>
  table(cue, balls, coins, { isOST: 1, ...more })

/** The advanced copy of a table: no aid lines, no master view, and as many shots as it takes. */
export const advanced = (layout: CoinLayout): CoinLayout => ({
  ...layout,
  aimAid: 0,
  limitGemNum: 0,
  isOST: 0,
})

// ------------------------------------------------------------------------------------------------------ figures

/** `count` points at equal distances, both ends included. */
export const row = ([x, y]: Point, [toX, toY]: Point, count: number): Point[] =>
  Array.from({ length: count }, (_, i) => [
    x + ((toX - x) * i) / (count - 1),
    y + ((toY - y) * i) / (count - 1),
  ])

/** Each point and its mirror image across the table's long axis. */
export const mirrored = (...points: Point[]): Point[] =>
  points.flatMap(([x, y]): Point[] => [
    [x, y],
    [x, 100 - y],
  ])

export const mouthsBut = (open: Point) => MOUTHS.filter(mouth => mouth !== open)
/** Places for blocks that close all pockets but one. */
export const pocketsBut = (open: Point) =>
  mouthsBut(open).map(([x, y]): Point => [Math.min(Math.max(x, 34), 66), Math.min(Math.max(y, 42), 58)])

/** A laser fence: three beams above each other, of which the middle one stops the balls. */
export const fence = ([x1, y1]: Point, [x2, y2]: Point) =>
  [0.25, Z, 0.85].map(z => ({ pos1: [x1, y1, z], pos2: [x2, y2, z], sim: z === Z ? 1 : 0 }))

// ------------------------------------------------------------------------------------------------- moving coins

/** The coin moves from the start, and draws a short trail. */
const RUNNING = { track: 1, start: 1 }
const moving = (home: Point, mover: MoverRecord): CoinItem => ({ pos: at(home), mover })

/** Equal limits let a coin go all the way round its circle. */
const ALL_ROUND = [10000, 10000] as const

/**
 * A coin on a circle. It starts at `init_ang`, and goes to and fro within an arc or else all the way round. `speed_ang`
 * is per step.
 */
export const circling = (
  centre: Point,
  radius: number,
  init_ang: number,
  speed_ang: number,
  [min_ang, max_ang]: readonly [number, number] = ALL_ROUND,
) => moving(centre, { ...RUNNING, type: 'circle', radius, init_ang, speed_ang, min_ang, max_ang })

export const swinging = (from: Point, to: Point, home: Point = from) =>
  moving(home, { ...RUNNING, type: '2pos', pos1: at(from), pos2: at(to), init_ang: 0, speed_ang: 0.02 })

/** A coin that moves along the points, and from the last back to the first. */
export const walking = (points: readonly Point[], speed: number, home: Point = points[0]) =>
  moving(home, {
    ...RUNNING,
    type: 'path',
    points: points.map(at),
    speed,
    hit_range: 0.5,
    tgt_point: 1,
    dit: 1,
  })
