import type { Table } from './table.ts'
import type { FixedDef, Listener, Material, Motion, TriggerDef } from './types.ts'

/** Ticks of 1/60 s in a beat, so speed 1 covers 4 table units a second. */
export const BEAT = 15
/** Steps in a tick. */
export const STEPS = 4
/** No ball is faster. */
export const TOP_SPEED = 100

/** What a number names. */
export const FREE = 0
export const BALL = 1
export const FIXED = 2
/** Spheres that report and never push: coins, bombs, targets. */
export const TRIGGER = 3
/** Where balls leave: pockets and floor. */
export const EXIT = 4

/** What a body is doing. Only STILL, MOVING and FLYING ones touch anything. */
export const OUT = 0
export const STILL = 1
export const MOVING = 2
export const FLYING = 3
export const SINKING = 4
export const DOWN = 5

/** Most pairs of balls in one blow. */
const MAX_PAIRS = 256

const reals = (n: number) => new Float64Array(n)
const whole = (n: number) => new Int32Array(n)

function arrays(room: number) {
  return {
    kind: whole(room),
    mode: whole(room),
    /** Why a body is out, as bits; and what it goes back to. */
    held: whole(room),
    kept: whole(room),
    x: reals(room),
    y: reals(room),
    z: reals(room),
    /** Quaternions x, y, z, w. */
    q: reals(room * 4),
    vx: reals(room),
    vy: reals(room),
    vz: reals(room),
    wx: reals(room),
    wy: reals(room),
    wz: reals(room),
    /** Rotation vector of the running tick. */
    turn: reals(room * 3),
    r: reals(room),
    /** 1 / mass; 0 for what gives way to nothing. */
    im: reals(room),
    group: whole(room),
    mask: whole(room),
    /** Group and mask of the definition. */
    ownGroup: whole(room),
    ownMask: whole(room),
    /** Cushion model: `cad_cld` of a ball, then group, mask and factor; factor 0: it does not apply. */
    cadBall: whole(room),
    cadGroup: whole(room),
    cadMask: whole(room),
    cadFactor: reals(room),
    /** 1: contacts are reported. */
    tells: whole(room),
    /** 1: counts for the rest report. */
    watched: whole(room),
    /** Grows whenever a script moves, strikes, stops or removes the body. */
    touched: whole(room),
    /** Ticks in a row below the sleeping thresholds. */
    slow: whole(room),
    /** Last wall contact: its tick and closing speed. */
    wallTick: whole(room),
    wallSpeed: reals(room),
    /** Where a sinking ball goes, and for how many ticks it has. */
    sinkX: reals(room),
    sinkY: reals(room),
    sinkTick: whole(room),
    /** Balls and triggers in the order in which they were taken in; fixed bodies and exits in that of commitment. */
    balls: whole(room),
    triggers: whole(room),
    fixed: whole(room),
    /** A ball's place in `balls`. */
    rank: whole(room),
    /** Tick of the last contact of a with b, at a * room + b. */
    met: whole(room * room).fill(-9),
    /** Balls that move in the running step. */
    moving: whole(room),
    /** Pairs of balls that can meet in the running tick while no ball is faster than `cap`. */
    nearA: whole((room * room) / 2),
    nearB: whole((room * room) / 2),
  }
}

export interface Field extends ReturnType<typeof arrays> {
  listener: Listener | null
  /** Counter for the scripts. */
  tick: number
  /** Ticks since the last reset: the clock of all memories. */
  now: number
  gravity: number
  /** Bodies that the arrays hold. */
  room: number
  ballCount: number
  triggerCount: number
  fixedCount: number
  material: Required<Material>[]
  motion: Motion[]
  /** Definitions of fixed bodies and exits, from which the table is built. */
  def: (FixedDef | TriggerDef | null)[]
  /** Faces, posts and pockets; null when a fixed body has changed. */
  table: Table | null
  /** Largest radius of a ball so far. */
  widest: number
  /** 1 while a tick runs. */
  running: 0 | 1
  /** 1: something may move in the next tick. */
  awake: 0 | 1
  /** Watched bodies that move, as of the last tick's end. */
  movers: number
  /** 1 while an end of motion is still to be reported. */
  due: 0 | 1
  /** Number of pairs in `nearA`, the speed for which they hold, and 1 when a script has changed something. */
  nearCount: number
  cap: number
  stale: 0 | 1
  /** The aim line's first contact, for the next stroke; `cue` is the ball that was struck. */
  ghost: { on: 0 | 1; cue: number; ball: number; x: number; y: number; dx: number; dy: number }
  /** Next contact: 0 time, 1 kind, 2 ball, 3 other, 4 and 5 a wall's normal. Doubles in an array are not boxed. */
  next: Float64Array
  /** From a ball to a trigger or pocket: 0 to 2 the distance, 3 upward speed of the ball, 4 distance at which they meet. */
  way: Float64Array
  /** Unit normal of the running wall contact, towards the ball. */
  normal: Float64Array
  /** The running blow: for each pair its balls, their `touched`, normal, time, closing speed, impulse, bounce, order. */
  pairA: Int32Array
  pairB: Int32Array
  pairTouchedA: Int32Array
  pairTouchedB: Int32Array
  pairNormal: Float64Array
  pairTime: Float64Array
  pairSpeed: Float64Array
  pairImpulse: Float64Array
  pairBounce: Float64Array
  pairOrder: Int32Array
}

export function makeField(gravity: number, room = 64): Field {
  if (!Number.isFinite(gravity)) throw new Error(`gravity is ${gravity}, not a finite number`)
  return {
    ...arrays(room),
    listener: null,
    tick: 0,
    now: 0,
    gravity,
    room,
    ballCount: 0,
    triggerCount: 0,
    fixedCount: 0,
    material: [],
    motion: [],
    def: [],
    table: null,
    widest: 0.6,
    running: 0,
    awake: 0,
    movers: 0,
    due: 0,
    nearCount: 0,
    cap: 0,
    stale: 1,
    ghost: { on: 0, cue: -1, ball: -1, x: 0, y: 0, dx: 0, dy: 0 },
    next: reals(6),
    way: reals(5),
    normal: reals(3),
    pairA: whole(MAX_PAIRS),
    pairB: whole(MAX_PAIRS),
    pairTouchedA: whole(MAX_PAIRS),
    pairTouchedB: whole(MAX_PAIRS),
    pairNormal: reals(MAX_PAIRS * 3),
    pairTime: reals(MAX_PAIRS),
    pairSpeed: reals(MAX_PAIRS),
    pairImpulse: reals(MAX_PAIRS),
    pairBounce: reals(MAX_PAIRS),
    pairOrder: whole(MAX_PAIRS),
  }
}

/** Makes room for as many bodies again. */
export function enlarge(f: Field): void {
  const room = f.room * 2
  const big = arrays(room)
  const { met } = f
  for (const key of Object.keys(big) as (keyof typeof big)[]) {
    if (key !== 'met') big[key].set(f[key])
  }
  for (let a = 0; a < f.room; a++) big.met.set(met.subarray(a * f.room, (a + 1) * f.room), a * room)
  Object.assign(f, big)
  f.room = room
}

/** Makes `to` a copy of `from` to try strokes on. It keeps its own listener. */
export function copyField(to: Field, from: Field): void {
  if (to === from) return
  if (to.room !== from.room) Object.assign(to, arrays(from.room))
  const { listener, ghost } = to
  for (const key in from) {
    const value = from[key as keyof Field]
    if (ArrayBuffer.isView(value)) (to[key as keyof Field] as Float64Array).set(value as Float64Array)
    else if (Array.isArray(value)) copyList(to[key as 'def'], value as Field['def'])
    else (to as unknown as Record<string, unknown>)[key] = value
  }
  to.listener = listener
  to.ghost = Object.assign(ghost, from.ghost)
  to.running = 0
}

function copyList<T>(to: T[], from: T[]): void {
  to.length = from.length
  for (let i = 0; i < from.length; i++) to[i] = from[i]
}
