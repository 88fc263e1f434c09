import type { Table } from './table.ts'
import type { FixedDef, Listener, TriggerDef } from './types.ts'

/** Ticks of 1/60 s in a beat, so speed 1 covers 4 table units a second. */
export const BEAT = 15
/** Substeps per tick. */
export const STEPS = 4
/** Highest speed of a ball, in units a beat. */
export const TOP_SPEED = 100

/** Body kinds. */
export const FREE = 0
export const BALL = 1
export const FIXED = 2
/** Spheres that report and never push: coins, bombs, targets. */
export const TRIGGER = 3
/** Where balls leave: pockets and floor. */
export const EXIT = 4
/** A single upright post: block or shield. It can move without a rebuild of the table. */
export const POST = 5

/** Body modes. From STILL on a body collides, from MOVING on it has a speed. */
export const OUT = 0
export const DOWN = 1
export const SINKING = 2
export const STILL = 3
export const MOVING = 4
export const FLYING = 5

/** Whether a shot has to wait for a ball in this mode. */
export const isInMotion = (mode: number) => mode >= MOVING || mode === SINKING

/** Most pairs of balls in one simultaneous collision. */
const MAX_PAIRS = 256

const floats = (n: number) => new Float64Array(n)
const ints = (n: number) => new Int32Array(n)

/** One literal without spreads: otherwise JS engines use dictionary mode, with much slower field access. */
function blank(gravity: number, capacity: number) {
  return {
    kind: ints(capacity),
    mode: ints(capacity),
    /** Why a body is disabled, as bits; and the mode it returns to. */
    disabledBy: ints(capacity),
    savedMode: ints(capacity),
    x: floats(capacity),
    y: floats(capacity),
    z: floats(capacity),
    /** Quaternions x, y, z, w. */
    q: floats(capacity * 4),
    vx: floats(capacity),
    vy: floats(capacity),
    vz: floats(capacity),
    wx: floats(capacity),
    wy: floats(capacity),
    wz: floats(capacity),
    /** Rotation vector of the running tick. */
    rotation: floats(capacity * 3),
    r: floats(capacity),
    /** Height of a post's top above its place. */
    top: floats(capacity),
    /** 1 / mass; 0 for immovable bodies. */
    invMass: floats(capacity),
    group: ints(capacity),
    mask: ints(capacity),
    /** Group and mask that the body's definition gives. */
    ownGroup: ints(capacity),
    ownMask: ints(capacity),
    /** Cushion model: `cad_cld` of a ball, then group, mask and factor; factor 0: it does not apply. */
    cadBall: ints(capacity),
    cadGroup: ints(capacity),
    cadMask: ints(capacity),
    cadFactor: floats(capacity),
    /** 1: contacts are reported. */
    reportsContacts: ints(capacity),
    /** 1: counts for the rest report. */
    watched: ints(capacity),
    /** Grows whenever a script moves, strikes, stops or removes the body. */
    revision: ints(capacity),
    /** Ticks in a row below the sleeping thresholds. */
    slowTicks: ints(capacity),
    /** Last wall contact: its tick and closing speed. */
    wallTick: ints(capacity),
    wallSpeed: floats(capacity),
    /** Where a sinking ball goes, and for how many ticks it has. */
    sinkX: floats(capacity),
    sinkY: floats(capacity),
    sinkTick: ints(capacity),
    /** Lists of body ids, in the order in which they were added. */
    balls: ints(capacity),
    triggers: ints(capacity),
    fixed: ints(capacity),
    posts: ints(capacity),
    /** A ball's place in `balls`. */
    rank: ints(capacity),
    /** Tick of the last contact of a with b, at a * capacity + b. */
    lastContactTick: ints(capacity * capacity).fill(-9),
    /** Balls that move in the running step. */
    moving: ints(capacity),
    /** Broad phase: pairs that can collide in this tick while no ball is faster than `speedCap`. */
    nearA: ints((capacity * capacity) / 2),
    nearB: ints((capacity * capacity) / 2),
    /** `bt_info` of every body, `ex_physics` of the balls. */
    mass: floats(capacity),
    restitution: floats(capacity),
    friction: floats(capacity),
    rolling_friction: floats(capacity),
    linear_damping: floats(capacity),
    angular_damping: floats(capacity),
    linear_sleeping_threshold: floats(capacity),
    angular_sleeping_threshold: floats(capacity),
    cad_min_speed: floats(capacity),
    cad_min_dotv: floats(capacity),
    cad_min_old_dotv: floats(capacity),
    cad_z_ang_daming: floats(capacity),
    cad_xy_ang_daming: floats(capacity),
    cad_angz_acc_topdotv: floats(capacity),
    cad_angz_acc_factor: floats(capacity),
    cad_angz_speed_gap: floats(capacity),
    cad_angz_speed_factor: floats(capacity),
    mov_stop_speed: floats(capacity),
    mov_stop_angspeed: floats(capacity),
    mov_rowf_delta_gap: floats(capacity),
    mov_rowf_big_speed: floats(capacity),
    mov_rowf_low_speed: floats(capacity),
    mov_rowf_big_factor: floats(capacity),
    mov_rowf_mid_factor: floats(capacity),
    mov_rowf_low_factor: floats(capacity),
    mov_zrot_damping: floats(capacity),
    mov_friction: floats(capacity),
    mov_friction_2_ang: floats(capacity),
    still_row_boost_gap: floats(capacity),
    still_row_boost: floats(capacity),
    listener: null as Listener | null,
    /** Tick counter for the scripts; see `setTimer`. */
    tick: 0,
    /** Ticks since the last reset: the clock for contact history. */
    now: 0,
    gravity,
    /** Number of bodies that the arrays can hold. */
    capacity,
    ballCount: 0,
    triggerCount: 0,
    fixedCount: 0,
    postCount: 0,
    /** Definitions of fixed bodies and exits, from which the table is built. */
    def: [] as (FixedDef | TriggerDef | null)[],
    /** Collision geometry, null after a fixed body has changed; and the last one built, as a cache. */
    table: null as Table | null,
    built: null as Table | null,
    /** Largest radius of a ball so far. */
    maxRadius: 0.6,
    /** 1 while a tick runs. */
    running: 0,
    /** 1: something may move in the next tick. */
    awake: 0,
    /** Watched bodies that move, as of the last tick's end. */
    movers: 0,
    /** 1 while an end of motion is still to be reported. */
    restPending: 0,
    /** Number of pairs in `nearA`, the speed for which they hold, and 1 when a script has changed something. */
    nearCount: 0,
    speedCap: 0,
    pairsStale: 1,
    /** The aim line's first contact, for the next stroke; `cue` is the ball that was struck. */
    ghost: { on: 0, cue: -1, ball: -1, x: 0, y: 0, dx: 0, dy: 0 },
    /** Next contact: 0 time, 1 kind, 2 ball, 3 other, 4 and 5 a wall's normal. Doubles in an array are not boxed. */
    next: floats(6),
    /**
     * Scratch: 0 to 2 offset from a ball to a round body, 3 the ball's upward speed or the body's top, 4 contact
     * distance.
     */
    offset: floats(5),
    /** Unit normal of the running wall contact, towards the ball. */
    normal: floats(3),
    /**
     * The current collision, per pair: balls, their `revision`, normal, time, closing speed, impulse, restitution,
     * order.
     */
    pairA: ints(MAX_PAIRS),
    pairB: ints(MAX_PAIRS),
    pairRevisionA: ints(MAX_PAIRS),
    pairRevisionB: ints(MAX_PAIRS),
    pairNormal: floats(MAX_PAIRS * 3),
    pairTime: floats(MAX_PAIRS),
    pairSpeed: floats(MAX_PAIRS),
    pairImpulse: floats(MAX_PAIRS),
    pairBounce: floats(MAX_PAIRS),
    pairOrder: ints(MAX_PAIRS),
  }
}

export type Field = ReturnType<typeof blank>

export function makeField(gravity: number): Field {
  if (!Number.isFinite(gravity)) throw new Error(`gravity is ${gravity}, not a finite number`)
  return blank(gravity, 64)
}

/** Doubles the capacity. */
export function enlarge(f: Field): void {
  const old = f.capacity
  const { lastContactTick } = f
  resize(f, old * 2)
  f.lastContactTick.fill(-9)
  for (let a = 0; a < old; a++)
    f.lastContactTick.set(lastContactTick.subarray(a * old, (a + 1) * old), a * f.capacity)
}

/** Resizes the per-body arrays; growing keeps their contents. */
function resize(f: Field, capacity: number): void {
  const other = blank(f.gravity, capacity)
  for (const key in other) {
    const to = other[key as 'x']
    const from = f[key as 'x']
    if (!ArrayBuffer.isView(to) || to.length === from.length) continue
    if (to.length > from.length) to.set(from)
    f[key as 'x'] = to
  }
  f.capacity = capacity
}

/** Copies `from` into `to`, for simulating strokes. `to` keeps its own listener. */
export function copyField(to: Field, from: Field): void {
  if (to === from) return
  if (to.capacity !== from.capacity) resize(to, from.capacity)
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
