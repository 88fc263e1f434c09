import type { MoverRecord, V3 } from '#host/scene/types.ts'

export type MoverType = MoverRecord['type']

/** Default settings for a kind of motion. `z` is the height of its points. */
export function defaultMover(type: MoverType, z: number): MoverRecord {
  const at = (x: number, y: number) => [x, y, z]
  if (type === 'circle')
    return {
      type,
      track: 1,
      radius: 2,
      speed_ang: -0.02,
      init_ang: 0,
      min_ang: 0,
      max_ang: Math.PI / 2,
      start: 1,
    }
  if (type === '2pos')
    return { type, track: 1, pos1: at(47, 57.5), pos2: at(53, 57.5), init_ang: 0, speed_ang: 0.02, start: 1 }
  const points = [at(50, 42.5), at(50, 57.5), at(37, 50)]
  return { type, track: 1, points, speed: 0.1, hit_range: 0.5, tgt_point: 1, dit: 1, start: 1 }
}

/** Keeps the rounding errors of turns and drags out of the files. */
const tidy = (n: number) => Math.round(n * 1e6) / 1e6

export const shiftPoint = ([x, y, z]: V3, dx: number, dy: number): V3 => [tidy(x + dx), tidy(y + dy), z]

/** Counter-clockwise, from +x towards +y. */
export function getRotatePos([x, y, z]: V3, [cx, cy]: V3, angle: number): V3 {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return [tidy(cx + (x - cx) * cos - (y - cy) * sin), tidy(cy + (x - cx) * sin + (y - cy) * cos), z]
}
export const getArcPoint = (centre: V3, radius: number, angle: number) =>
  getRotatePos(shiftPoint(centre, radius, 0), centre, angle)

/**
 * The motion with its points moved by `map`. A circle has no points, as it lies around its coin: its angles grow by
 * `turn`.
 */
export function transformMover(mover: MoverRecord, map: (point: V3) => V3, turn: number): MoverRecord {
  if (mover.type === 'path') return { ...mover, points: mover.points.map(map) }
  if (mover.type === '2pos') return { ...mover, pos1: map(mover.pos1), pos2: map(mover.pos2) }
  const turned = { ...mover }
  for (const name of ['init_ang', 'min_ang', 'max_ang'] as const) {
    const angle = mover[name]
    if (angle !== undefined) turned[name] = angle + turn
  }
  return turned
}
