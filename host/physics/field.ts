import type { Table } from './table.ts'
import type { FixedDef, Listener, TriggerDef } from './types.ts'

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
/** A single upright post: block or shield. It can move without a new table. */
export const POST = 5

/** What a body is doing. From STILL on it touches others, from MOVING on it has a speed. */
export const OUT = 0
export const DOWN = 1
export const SINKING = 2
export const STILL = 3
export const MOVING = 4
export const FLYING = 5

/** Whether a shot has to wait for a ball that does this. */
export const goesOn = (mode: number) => mode >= MOVING || mode === SINKING

/** Most pairs of balls in one blow. */
const MAX_PAIRS = 256

const reals = (n: number) => new Float64Array(n)
const whole = (n: number) => new Int32Array(n)

/** One literal without spreads: engines look up the fields of a record made otherwise much more slowly. */
function blank(gravity: number, room: number) {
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
    /** Height of a post's top above its place. */
    top: reals(room),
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
    posts: whole(room),
    /** A ball's place in `balls`. */
    rank: whole(room),
    /** Tick of the last contact of a with b, at a * room + b. */
    met: whole(room * room).fill(-9),
    /** Balls that move in the running step. */
    moving: whole(room),
    /** Pairs of balls that can meet in the running tick while no ball is faster than `cap`. */
    nearA: whole((room * room) / 2),
    nearB: whole((room * room) / 2),
    /** `bt_info` of every body, `ex_physics` of the balls. */
    mass: reals(room),
    restitution: reals(room),
    friction: reals(room),
    rolling_friction: reals(room),
    linear_damping: reals(room),
    angular_damping: reals(room),
    linear_sleeping_threshold: reals(room),
    angular_sleeping_threshold: reals(room),
    cad_min_speed: reals(room),
    cad_min_dotv: reals(room),
    cad_min_old_dotv: reals(room),
    cad_z_ang_daming: reals(room),
    cad_xy_ang_daming: reals(room),
    cad_angz_acc_topdotv: reals(room),
    cad_angz_acc_factor: reals(room),
    cad_angz_speed_gap: reals(room),
    cad_angz_speed_factor: reals(room),
    mov_stop_speed: reals(room),
    mov_stop_angspeed: reals(room),
    mov_rowf_delta_gap: reals(room),
    mov_rowf_big_speed: reals(room),
    mov_rowf_low_speed: reals(room),
    mov_rowf_big_factor: reals(room),
    mov_rowf_mid_factor: reals(room),
    mov_rowf_low_factor: reals(room),
    mov_zrot_damping: reals(room),
    mov_friction: reals(room),
    mov_friction_2_ang: reals(room),
    still_row_boost_gap: reals(room),
    still_row_boost: reals(room),
    listener: null as Listener | null,
    /** Counter for the scripts. */
    tick: 0,
    /** Ticks since the last reset: the clock of all memories. */
    now: 0,
    gravity,
    /** Bodies that the arrays hold. */
    room,
    ballCount: 0,
    triggerCount: 0,
    fixedCount: 0,
    postCount: 0,
    /** Definitions of fixed bodies and exits, from which the table is built. */
    def: [] as (FixedDef | TriggerDef | null)[],
    /** Faces, posts and pockets; null when a fixed body has changed, and the last ones that were built. */
    table: null as Table | null,
    built: null as Table | null,
    /** Largest radius of a ball so far. */
    widest: 0.6,
    /** 1 while a tick runs. */
    running: 0,
    /** 1: something may move in the next tick. */
    awake: 0,
    /** Watched bodies that move, as of the last tick's end. */
    movers: 0,
    /** 1 while an end of motion is still to be reported. */
    due: 0,
    /** Number of pairs in `nearA`, the speed for which they hold, and 1 when a script has changed something. */
    nearCount: 0,
    cap: 0,
    stale: 1,
    /** The aim line's first contact, for the next stroke; `cue` is the ball that was struck. */
    ghost: { on: 0, cue: -1, ball: -1, x: 0, y: 0, dx: 0, dy: 0 },
    /** Next contact: 0 time, 1 kind, 2 ball, 3 other, 4 and 5 a wall's normal. Doubles in an array are not boxed. */
    next: reals(6),
    /** From a ball to something round: 0 to 2 the way, 3 the ball's upward speed or the thing's top, 4 distance of contact. */
    way: reals(5),
    /** Unit normal of the running wall contact, towards the ball. */
    normal: reals(3),
    /** The running blow: for each pair its balls, their `touched`, normal, time, closing speed, impulse, bounce, order. */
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

export type Field = ReturnType<typeof blank>

export function makeField(gravity: number): Field {
  if (!Number.isFinite(gravity)) throw new Error(`gravity is ${gravity}, not a finite number`)
  return blank(gravity, 64)
}

/** Makes room for as many bodies again. */
export function enlarge(f: Field): void {
  const old = f.room
  const { met } = f
  resize(f, old * 2)
  f.met.fill(-9)
  for (let a = 0; a < old; a++) f.met.set(met.subarray(a * old, (a + 1) * old), a * f.room)
}

/** Gives each array that depends on the number of bodies its new length; longer ones keep what they hold. */
function resize(f: Field, room: number): void {
  const other = blank(f.gravity, room)
  for (const key in other) {
    const to = other[key as 'x']
    const from = f[key as 'x']
    if (!ArrayBuffer.isView(to) || to.length === from.length) continue
    if (to.length > from.length) to.set(from)
    f[key as 'x'] = to
  }
  f.room = room
}

/** Makes `to` a copy of `from` to try strokes on. It keeps its own listener. */
export function copyField(to: Field, from: Field): void {
  if (to === from) return
  if (to.room !== from.room) resize(to, from.room)
  const { listener, ghost } = to
  for (const key in from) {
    const value = from[key as keyof Field]
    if (ArrayBuffer.isView(value)) (to[key as 'x'] as Float64Array).set(value as Float64Array)
    else if (Array.isArray(value)) copyList(to[key as 'def'], value as Field['def'])
    else (to as Record<string, unknown>)[key] = value
  }
  to.listener = listener
  to.ghost = Object.assign(ghost, from.ghost)
  to.running = 0
}

function copyList<T>(to: T[], from: T[]): void {
  to.length = from.length
  for (let i = 0; i < from.length; i++) to[i] = from[i]
}
