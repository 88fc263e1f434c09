import type { CamOps, V3 } from '#host/scene/types.ts'

/** Camera modes: behind the cue ball, behind the object ball (the master view), and for a jump shot. */
export const MOD_STD = 0
export const MOD_MASTER = 1
export const MOD_JUMP = 2
export type CamMode = typeof MOD_STD | typeof MOD_MASTER | typeof MOD_JUMP

/** Elevation of the camera at the start of a turn, and when it looks straight down; radians. */
export const START_ELEVATION = 0.85
export const START_DISTANCE = 27
export const TOP_ELEVATION = 1.55
/** Above this elevation, the camera gradually looks at the whole table instead of the cue ball; radians. */
const SLIDE_FROM = 1.2
const SLIDE = 0.2
const TOP_PIVOT: V3 = [50, 50, 5.55]
const slideAt = (elevation: number) => Math.min(Math.max((elevation - SLIDE_FROM) / SLIDE, 0), 1)

/** Share of the remaining distance that the camera covers in one tick, at a new turn and during a drag. */
export const TURN_GLIDE = 0.07
export const DRAG_GLIDE = 0.1

/** Point on a sphere around another point. */
export function orbit([x, y, z]: V3, distance: number, azimuth: number, elevation: number): V3 {
  const flat = distance * Math.cos(elevation)
  return [x + flat * Math.cos(azimuth), y + flat * Math.sin(azimuth), z + distance * Math.sin(elevation)]
}

/** Lets a camera glide to a position, or jump there. */
export function moveCamera(camera: CamOps, pos: V3, target: V3, now?: boolean | 0 | 1) {
  camera.setTgtCamPos(pos)
  camera.setTgtCamTgt(target)
  if (!now) return
  camera.setCurCamPos(pos)
  camera.setCurCamTgt(target)
}

export const TABLE_CENTRE: V3 = [50, 50, 0]
export const above = ([x, y, z]: V3): V3 => [x, y, z + 5]

/** Point at which the camera looks when the cue ball is at `cue`. */
export function pivot(cue: V3, elevation: number): V3 {
  const share = slideAt(elevation)
  return above(cue).map((from, i) => from + (TOP_PIVOT[i] - from) * share)
}

/** Distance of the camera, which grows with its elevation. In the jump view it grows faster. */
export function distanceAt(elevation: number, jump = false) {
  const beyond = Math.max(elevation - START_ELEVATION, 0)
  return 3 + 27 * elevation + beyond * (jump ? 18 : 3)
}

/** Direction of the aim for a camera at this azimuth. `rise`: angle at which the cue ball takes off in a jump shot. */
export const aimDirection = (azimuth: number, rise = 0): V3 => [
  -Math.cos(rise) * Math.cos(azimuth),
  -Math.cos(rise) * Math.sin(azimuth),
  Math.sin(rise),
]

/** Azimuth of the camera when the aim goes from one point to another. */
export const azimuthTo = (from: V3, at: V3) => Math.atan2(from[1] - at[1], from[0] - at[0])
