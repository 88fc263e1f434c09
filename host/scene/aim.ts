import { sweep } from '../physics/index.ts'
import { notify } from './calls.ts'
import type { Entity } from './entity.ts'
import { addLine, LineObject } from './lines.ts'
import { PlacedObject } from './placed.ts'
import type { AimTool, Colide, Flag, ObjDef, V3 } from './types.ts'
import { copy, finiteNumber, readVec3, set, vec3 } from './vectors.ts'

/** State of the aim tool: direction, first contact, and cue. */
export interface Aim {
  jump: boolean
  showLine: boolean
  callback: Colide | null
  /** First contact of the swept ball: its centre, the touched face's normal, the direction of the sweep. */
  readonly contact: number[]
  readonly normal: number[]
  readonly direction: number[]
  /** The ball at which the cue points, and the unit direction in space. */
  readonly ball: number[]
  readonly direction3D: number[]
  azimuth: number
  azimuthGoal: number
  /** Distance of the cue's tip from the ball's centre. */
  pull: number
  pullGoal: number
  /** The distance that a script has set last; a stroke leaves it alone. */
  pullAsked: number
  /** How steeply the cue comes down. */
  tilt: number
  tiltGoal: number
  /** Alpha of the whole tool, what it loses in a tick, and alpha of the cue. */
  alpha: number
  fading: number
  cueAlpha: number
  /** Strength of the stroke for which the flight is drawn. */
  ballSpeed: number
  acceleration: number
  tipSpeed: number
  /** The running stroke: where the tip stops and what is called then. */
  stroke: ((this: AimTool) => void) | null
  strokeEnd: number
}

export const REST_PULL = 2.5
const ACCELERATION = 0.8
/** Smoothing per tick of the cue's turn and pull. */
const TURN_RATE = 0.3
const PULL_RATE = 0.5
/** Distance at which a jump without strength comes down. */
const SHORT_JUMP = 6
/** How far before its landing a flying ball can meet something, in radii. */
const LANDING = 4.6
/** Longer than any distance on the table. */
const FAR = 100

export const makeAim = (def: ObjDef): Aim => ({
  jump: false,
  showLine: true,
  callback: (def.OnColide as Colide | undefined) ?? null,
  contact: vec3(),
  normal: vec3(),
  direction: vec3(1, 0, 0),
  ball: vec3(50, 50, 0),
  direction3D: vec3(1, 0, 0),
  azimuth: 0,
  azimuthGoal: 0,
  pull: REST_PULL,
  pullGoal: REST_PULL,
  pullAsked: REST_PULL,
  tilt: 0.2,
  tiltGoal: 0.2,
  alpha: 1,
  fading: 0,
  cueAlpha: 1,
  ballSpeed: 0,
  acceleration: ACCELERATION,
  tipSpeed: 0,
  stroke: null,
  strokeEnd: 0,
})

export class AimObject extends LineObject implements AimTool {
  #aim(): Aim {
    return PlacedObject.of(this, 'aim tool').aim!
  }

  override setDisplay(on: Flag) {
    super.setDisplay(on)
    if (!on) return
    const aim = this.#aim()
    aim.alpha = 1
    aim.cueAlpha = 1
    aim.fading = 0
  }
  setShowAimLine(on: Flag) {
    this.#aim().showLine = !!on
  }
  setAimMode(mode: number) {
    this.#aim().jump = mode === 1
  }
  setAim(pos: V3, dir: V3, length: number, _extra: number, now: Flag) {
    aimAt(PlacedObject.of(this, 'setAim'), pos, dir, finiteNumber(length, 'setAim: length'), !!now)
  }
  setColideCallback(fn: Colide | null) {
    this.#aim().callback = fn ?? null
  }
  getColidePos(out: number[] = []): number[] {
    return copy(out, this.#aim().contact)
  }
  getColideNormal(out: number[] = []): number[] {
    return copy(out, this.#aim().normal)
  }
  getTestDit(out: number[] = []): number[] {
    return copy(out, this.#aim().direction)
  }

  setCuePullAng(angle: number, now: Flag) {
    const aim = this.#aim()
    aim.tiltGoal = finiteNumber(angle, 'setCuePullAng')
    if (now) aim.tilt = aim.tiltGoal
  }
  setCuePullPos(distance: number, now: Flag) {
    const aim = this.#aim()
    aim.pullAsked = aim.pullGoal = finiteNumber(distance, 'setCuePullPos')
    if (now) aim.pull = aim.pullGoal
  }
  getCuePullPos(): number {
    return this.#aim().pullAsked
  }
  setCueAlpha(alpha: number) {
    this.#aim().cueAlpha = finiteNumber(alpha, 'setCueAlpha')
  }
  setBallSpeed(speed: number) {
    this.#aim().ballSpeed = finiteNumber(speed, 'setBallSpeed')
  }
  setShootCueAcc(acc: number) {
    // Without acceleration the tip would never arrive.
    this.#aim().acceleration = finiteNumber(acc, 'setShootCueAcc') > 0 ? acc : ACCELERATION
  }
  startCueShoot(distance: number, fn: (this: AimTool) => void) {
    const aim = this.#aim()
    aim.strokeEnd = finiteNumber(distance, 'startCueShoot')
    aim.stroke = fn
    aim.tipSpeed = 0
  }
  cueFadeOut(rate: number) {
    this.#aim().fading = finiteNumber(rate, 'cueFadeOut')
  }
}

function aimAt(tool: Entity, pos: V3, dir: V3, length: number, now: boolean): void {
  if (tool.dead) return
  const { world } = tool
  const aim = tool.aim!
  const from = readVec3([], pos, 'setAim: start')
  const direction3D = readVec3([], dir, 'setAim: direction')
  const flat = Math.sqrt(direction3D[0] * direction3D[0] + direction3D[1] * direction3D[1])
  copy(aim.ball, from)
  if (flat > 0) {
    set(aim.direction, direction3D[0] / flat, direction3D[1] / flat, 0)
    const whole = Math.sqrt(flat * flat + direction3D[2] * direction3D[2])
    set(aim.direction3D, direction3D[0] / whole, direction3D[1] / whole, direction3D[2] / whole)
  }
  aim.azimuthGoal = Math.atan2(aim.direction[1], aim.direction[0])
  if (now) aim.azimuth = aim.azimuthGoal

  const lines = tool.lines!
  lines.count = 0
  const line = addLine(lines, from, aim.jump ? aim.direction3D : aim.direction, length, 0, 1)
  set(aim.normal, 0, 0, 0)

  let start = 0
  let reach = length
  if (aim.jump) {
    const landing = flightLength(aim, world.gravity)
    start = Math.max(0, landing - LANDING * tool.radius)
    reach = FAR
    if (!onBed(from[0] + aim.direction[0] * landing, from[1] + aim.direction[1] * landing)) reach = 0
  }
  const a = ahead([], from, aim.direction, start)
  const b = ahead([], from, aim.direction, start + reach)
  copy(aim.contact, b)
  const mask = tool.def.sim?.cld_msk ?? 0
  if (reach <= 0 || !mask) return
  const { hit } = world
  const share = sweep(world.field, tool.radius, a, b, mask, -1, hit)
  const struck = hit.body >= 0 ? world.bodies[hit.body] : null
  if (!struck) return
  if (!aim.jump) line.length = length * share
  set(aim.contact, hit.x, hit.y, from[2])
  set(aim.normal, hit.nx, hit.ny, 0)
  notify(
    world.context,
    'collide callback of the aim tool',
    aim.callback,
    tool.handle as AimTool,
    struck.handle,
    1,
  )
}

function ahead(out: number[], from: V3, direction: V3, distance: number): number[] {
  return set(out, from[0] + direction[0] * distance, from[1] + direction[1] * distance, from[2])
}

/** Converts a stroke's strength to ball speed, as the scripts do. */
export const strokeSpeed = (strength: number) => 22 * (strength / 3.8) ** 1.3

/** How far a jumping ball flies over the cloth. */
function flightLength(aim: Aim, gravity: number): number {
  if (!(aim.ballSpeed > 0) || !(gravity > 0)) return SHORT_JUMP
  const speed = strokeSpeed(aim.ballSpeed)
  const up = aim.direction3D[2]
  const level = Math.sqrt(1 - Math.min(1, up * up))
  return (2 * speed * speed * up * level) / gravity
}

const onBed = (x: number, y: number) => Math.abs(x - 50) <= 16 && Math.abs(y - 50) <= 8

/** One tick of the cue. The stroke also runs to its end while the tool is hidden. */
export function stepAim(tool: Entity): void {
  const aim = tool.aim!
  const turn = aim.azimuthGoal - aim.azimuth
  aim.azimuth += Math.atan2(Math.sin(turn), Math.cos(turn)) * TURN_RATE
  aim.tilt += (aim.tiltGoal - aim.tilt) * PULL_RATE
  if (aim.fading > 0) {
    aim.alpha -= aim.fading
    if (aim.alpha <= 0) {
      aim.alpha = 0
      aim.fading = 0
      tool.shown = false
    }
  }
  if (!aim.stroke) {
    aim.pull += (aim.pullGoal - aim.pull) * PULL_RATE
    return
  }
  aim.tipSpeed += aim.acceleration
  aim.pull -= aim.tipSpeed
  if (aim.pull > aim.strokeEnd) return
  aim.pull = aim.strokeEnd
  aim.pullGoal = aim.strokeEnd
  const { stroke } = aim
  aim.stroke = null
  notify(tool.world.context, 'end of the cue stroke', stroke, tool.handle as AimTool)
}
