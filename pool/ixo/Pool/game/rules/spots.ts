import type { V3 } from '#host/scene/types.ts'

export interface Area {
  x: number
  y: number
  w: number
  h: number
}

type Point = readonly [x: number, y: number]

const TRIES = 500
/** Does not use `Math.hypot`, whose last digit differs between browsers. */
const distance = (dx: number, dy: number) => Math.sqrt(dx * dx + dy * dy)

/**
 * A random point that lies `gap` clear of all balls. On a crowded table it is the best of 500 draws. The number of
 * draws is the same on every client, so all find the same point. `fit` moves a point to where a ball may lie.
 */
export function freeSpot(
  random: () => number,
  area: Area,
  balls: readonly V3[],
  gap: number,
  fit = (spot: Point) => spot,
) {
  let best: Point = [area.x, area.y]
  let room = -1
  for (let i = 0; i < TRIES && room < gap; i++) {
    const x0 = area.x + random() * area.w
    const [x, y] = fit([x0, area.y + random() * area.h])
    const near = Math.min(...balls.map(pos => distance(x - pos[0], y - pos[1])), gap)
    if (near <= room) continue
    best = [x, y]
    room = near
  }
  return best
}
