import type { V3 } from '../../../../../host/scene/types.ts'

export interface Area {
  x: number
  y: number
  w: number
  h: number
}

const TRIES = 500

/**
 * The first drawn point that lies `gap` clear of all balls. On a crowded table it is the one with the most room after
 * 500 draws: every client draws as often and finds the same.
 */
export function freeSpot(random: () => number, area: Area, balls: readonly V3[], gap: number) {
  let best: [x: number, y: number] = [area.x, area.y]
  let room = -1
  for (let i = 0; i < TRIES && room < gap; i++) {
    const x = area.x + random() * area.w
    const y = area.y + random() * area.h
    const near = Math.min(...balls.map(pos => Math.hypot(x - pos[0]!, y - pos[1]!)), gap)
    if (near <= room) continue
    best = [x, y]
    room = near
  }
  return best
}
