import type { BallDef, FixedDef, Hit, Listener, Rotation, TriggerDef, V3 } from './types.ts'

export type * from './types.ts'

/** One table with its balls. */
export interface Field {
  listener: Listener | null
  /** Ticks since the start or the last `resetField`. */
  tick: number
}

// The field.
export declare function makeField(gravity: number): Field
export declare function tick(f: Field): void
/** `resetSim` */
export declare function resetField(f: Field): void
/** `setSimTimer` */
export declare function setTimer(f: Field, t: number): void
/** `getMoveObjNum` */
export declare function movingCount(f: Field): number
/** `resetMotionCounter` */
export declare function forgetMotion(f: Field): void
/** Makes `to` a copy of `from` to try strokes on; `to` keeps its own listener. */
export declare function copyField(to: Field, from: Field): void

// Bodies. Each gives the number by which the body is named from then on, until it is removed.
export declare function addBall(f: Field, def: BallDef): number
export declare function addFixed(f: Field, def: FixedDef): number
export declare function addTrigger(f: Field, def: TriggerDef): number
/** `signAsDead`. The number may name another body later. */
export declare function remove(f: Field, id: number): void
/** `holdOffSim` (0) */
export declare function takeOut(f: Field, id: number): void
/** `holdOffSim` (1) */
export declare function putIn(f: Field, id: number): void
/** `startTest` */
export declare function startTest(f: Field, id: number): void
/** `endTest` */
export declare function endTest(f: Field, id: number): void
/** `startPlace` */
export declare function pickUp(f: Field, id: number): void
/** `placeAt` */
export declare function placeAt(f: Field, id: number, pos: V3): void
/** `endPlace` */
export declare function putDown(f: Field, id: number): void

// Poses and speeds.
/** A mover, the ball field or `setPos` puts the body there; it gives way to nothing. */
export declare function drive(f: Field, id: number, pos: V3): void
/** `getSimPoseState`, also of bodies that are out */
export declare function readPose(f: Field, id: number, pos: number[], rot?: number[]): void
/** `setSimPoseState` */
export declare function setPose(f: Field, id: number, pos: V3, rot: Rotation): void
/** `resetPose` */
export declare function resetPose(f: Field, id: number, pos: V3): void
/** `setSimStop` (1) */
export declare function stop(f: Field, id: number): void
/** `getSpeed` */
export declare function speedOf(f: Field, id: number): number
/** `getVSpeed` */
export declare function readSpeed(f: Field, id: number, out: number[]): void
/** `setVSpeed` */
export declare function setSpeed(f: Field, id: number, speed: V3): void
/** `setMotionWatch`; balls are watched from the start */
export declare function watch(f: Field, id: number, on: 0 | 1): void
/** `setCldGrpMsk` */
export declare function setGroup(f: Field, id: number, group: number, mask: number): void

// Strokes and pockets.
/** `cueShoot` */
export declare function strike(f: Field, id: number, speed: V3, trq: V3): void
/** `setGost`: the struck ball (-1 for none), the cue ball's centre at the contact, the struck ball's direction. */
export declare function setGhost(f: Field, ball: number, centre: V3, dir: V3): void
/** `gostOff` */
export declare function forgetGhost(f: Field): void
/** `startHoleDrop` */
export declare function startSink(f: Field, id: number, target: V3): void
/** `stopHoleDrop` */
export declare function stopSink(f: Field, id: number): void

// Tests, which change nothing. `leave` is a body that doesn't count, -1 for none.
export declare function sweep(
  f: Field,
  r: number,
  from: V3,
  to: V3,
  mask: number,
  leave: number,
  hit: Hit,
): number
export declare function overlaps(f: Field, r: number, at: V3, mask: number, leave: number): 0 | 1
export declare function noHit(): Hit
