import { halt, inverseMass, setMode, stateOf } from './bodies.ts'
import { checkBall, checkBody, finiteAll } from './check.ts'
import { isAirborne } from './cloth.ts'
import { BALL, type Field, FLYING, MOVING, OUT, SINKING, STILL, TOP_SPEED } from './field.ts'
import type { Rotation, V3 } from './types.ts'

/** `getSimPoseState`: place and rotation of a body, even while it is out of the simulation. */
export function readPose(f: Field, id: number, pos: number[], rot?: number[]): void {
  checkBody(f, id)
  pos[0] = f.x[id]
  pos[1] = f.y[id]
  pos[2] = f.z[id]
  if (rot) for (let i = 0; i < 4; i++) rot[i] = f.q[id * 4 + i]
}

/** `setSimPoseState`: puts the body exactly at `pos`, at rest. */
export function setPose(f: Field, id: number, pos: V3, rot: Rotation): void {
  checkBody(f, id)
  finiteAll('pos', pos, 3)
  finiteAll('rot', rot, 4)
  const p = id * 4
  const { q } = f
  if (f.def[id] && (q[p] !== rot[0] || q[p + 1] !== rot[1] || q[p + 2] !== rot[2] || q[p + 3] !== rot[3])) {
    f.table = null
  }
  for (let i = 0; i < 4; i++) q[p + i] = rot[i]
  put(f, id, pos)
}

/** `resetPose`: puts the body exactly at `pos`, at rest, and keeps its rotation. A sinking ball takes no notice. */
export function resetPose(f: Field, id: number, pos: V3): void {
  checkBody(f, id)
  finiteAll('pos', pos, 3)
  if (stateOf(f, id) !== SINKING) put(f, id, pos)
}

/**
 * `placeAt`: puts a ball exactly at `pos`, at rest, even while it sinks. A ball that is picked up stays so until
 * `endPlace`.
 */
export function placeAt(f: Field, id: number, pos: V3): void {
  checkBall(f, id)
  finiteAll('pos', pos, 3)
  put(f, id, pos)
}

function put(f: Field, id: number, pos: V3): void {
  move(f, id, pos)
  if (f.kind[id] !== BALL) return
  f.invMass[id] = inverseMass(f, id)
  halt(f, id)
}

function move(f: Field, id: number, pos: V3): void {
  if (f.def[id] && (f.x[id] !== pos[0] || f.y[id] !== pos[1] || f.z[id] !== pos[2])) f.table = null
  f.x[id] = pos[0]
  f.y[id] = pos[1]
  f.z[id] = pos[2]
}

/** Moves a body for a mover, the ball field or `setPos`. A driven ball is kinematic until it is struck or placed. */
export function drive(f: Field, id: number, pos: V3): void {
  checkBody(f, id)
  finiteAll('pos', pos, 3)
  if (stateOf(f, id) === SINKING) return
  move(f, id, pos)
  if (f.kind[id] !== BALL) return
  f.invMass[id] = 0
  halt(f, id)
}

/** `setSimStop` (1): stops a ball. */
export function stop(f: Field, id: number): void {
  checkBody(f, id)
  if (f.kind[id] === BALL && stateOf(f, id) >= STILL) halt(f, id)
}

/** `getSpeed` */
export function speedOf(f: Field, id: number): number {
  checkBody(f, id)
  const vx = f.vx[id]
  const vy = f.vy[id]
  const vz = f.vz[id]
  return Math.sqrt(vx * vx + vy * vy + vz * vz)
}

/** `getVSpeed` */
export function readSpeed(f: Field, id: number, out: number[]): void {
  checkBody(f, id)
  out[0] = f.vx[id]
  out[1] = f.vy[id]
  out[2] = f.vz[id]
}

/** `setVSpeed`: sets the speed and leaves the spin, but (0, 0, 0) stops both. Only balls in play take notice. */
export function setSpeed(f: Field, id: number, speed: V3): void {
  checkBody(f, id)
  finiteAll('speed', speed, 3)
  if (f.kind[id] !== BALL || stateOf(f, id) < STILL) return
  if (speed[0] === 0 && speed[1] === 0 && speed[2] === 0) halt(f, id)
  else launch(f, id, speed)
}

/** `cueShoot`: `trq` is an angular impulse, so balls of every size get the spin that fits their inertia. */
export function strike(f: Field, id: number, speed: V3, trq: V3): void {
  checkBall(f, id)
  finiteAll('speed', speed, 3)
  finiteAll('trq', trq, 3)
  f.restPending = 1
  f.ghost.cue = id
  if (f.mode[id] !== SINKING && f.mode[id] !== OUT) {
    halt(f, id)
    launch(f, id, speed)
    const k = f.invMass[id] / (0.4 * f.r[id] * f.r[id])
    f.wx[id] = trq[0] * k
    f.wy[id] = trq[1] * k
    f.wz[id] = trq[2] * k
  }
  f.listener?.struck(id)
}

function launch(f: Field, id: number, speed: V3): void {
  f.invMass[id] = inverseMass(f, id)
  if (f.invMass[id] === 0 || f.mode[id] === OUT) return
  const v = Math.sqrt(speed[0] * speed[0] + speed[1] * speed[1] + speed[2] * speed[2])
  const k = v > TOP_SPEED ? TOP_SPEED / v : 1
  f.vx[id] = speed[0] * k
  f.vy[id] = speed[1] * k
  f.vz[id] = speed[2] * k
  f.slowTicks[id] = 0
  const flies = f.vz[id] > 0 || isAirborne(f, id)
  if (!flies) f.vz[id] = 0
  setMode(f, id, flies ? FLYING : MOVING)
}

/** `setGost`: the ball that will be struck (-1 for none), the cue ball's centre then, the struck ball's direction. */
export function setGhost(f: Field, ball: number, centre: V3, dir: V3): void {
  finiteAll('centre', centre, 2)
  finiteAll('dir', dir, 2)
  const g = f.ghost
  const length = Math.sqrt(dir[0] * dir[0] + dir[1] * dir[1])
  g.on = ball >= 0 && length > 0 ? 1 : 0
  if (!g.on) return
  checkBall(f, ball)
  g.ball = ball
  g.x = centre[0]
  g.y = centre[1]
  g.dx = dir[0] / length
  g.dy = dir[1] / length
}

/** `gostOff` */
export function forgetGhost(f: Field): void {
  f.ghost.on = 0
}
