import type { V3 } from '#host/scene/types.ts'

/** Kinds of entries in a shot's log. All but the stroke are collisions, named for what the ball met. */
export const Log = { stroke: 0, cushion: 3, ball: 4, pocket: 5, floor: 6, coin: 9, shield: 10 } as const
export type ContactKind = (typeof Log)[Exclude<keyof typeof Log, 'stroke'>]

/** `time` counts physics steps from the stroke; for the stroke itself it is the game's timer. */
export type ShotLog = StrokeLog | CushionLog | ContactLog | PocketLog | FloorLog
interface StrokeLog {
  log: typeof Log.stroke
  time: number
  speed: V3
  /** Spin. */
  tqr: V3
}
export interface CushionLog {
  log: typeof Log.cushion
  ball: number
  speed: number
  pos: number[]
  time: number
}
/** The cue ball has met another ball. `ball1` and `ball2` stand in the order in which they were reported. */
interface ContactLog {
  log: typeof Log.ball
  ball1: number
  ball2: number
  speed1: number
  speed2: number
  /** Position of the object ball, which coin tables store. */
  pos?: number[]
  time: number
}
export interface PocketLog {
  log: typeof Log.pocket
  ball: number
  speed: number
  pos: number[]
  time: number
}
/** A ball has reached the floor, through a pocket or over a cushion. */
export interface FloorLog {
  log: typeof Log.floor
  ball: number
  time: number
}
