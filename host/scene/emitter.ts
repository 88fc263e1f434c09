/*
 * Turns emitter definitions into moving particles. `stepEmitter` moves an emitter, adds to its
 * particle debt and spawns the whole ones into a shared pool, while `stepParticles` ages, moves
 * and fades what the pool has in use. Expired particles are reused, so `spawn` has to overwrite
 * whatever an earlier life left behind. The pool's `direction` is scratch that `randomDirection`
 * fills and `spawn` reads before the next draw.
 */
import type { EmitterDef, V3 } from './types.ts'
import { copy, readVec3, set, vec3 } from './vectors.ts'

/** Angles of definitions count 512 for a full turn. */
const TURN = (2 * Math.PI) / 512
const FLAT = 7
/** Limit of a stretched particle's height over width. */
const MAX_ASPECT = 3

export interface Emitter {
  readonly def: EmitterDef
  age: number
  /** Fractional particles carried over to the next tick. */
  spawnDebt: number
  spawned: number
  done: boolean
  /** Current position; particles follow it when the definition says so. */
  readonly at: number[]
  /**
   * Particles hold this very array, so changing it would also bend those already in flight.
   */
  readonly gravity: number[]
}

interface Particle {
  def: EmitterDef
  emitter: Emitter | null
  /** Position. While there is an emitter to follow, it counts from the emitter's place. */
  readonly pos: number[]
  readonly speed: number[]
  gravity: readonly number[]
  age: number
  life: number
  sprite: { readonly spl: string; readonly name: string }
  birthSize: number
  endSize: number
  size: number
  alpha: number
  turn: number
  aspect: number
}

/** All particles. The first `count` are in use, the others wait to be used again. */
export interface Particles {
  readonly list: Particle[]
  count: number
  /** Scratch: the last random direction. */
  readonly direction: number[]
  random(): number
}

export const makeEmitter = (def: EmitterDef): Emitter => ({
  def,
  age: 0,
  spawnDebt: 0,
  spawned: 0,
  done: false,
  at: vec3(),
  gravity: readVec3(vec3(), def.gravity ?? [0, 0, 0], 'gravity of an emitter'),
})

export function begin(emitter: Emitter, at: V3) {
  copy(emitter.at, at)
}

/** One tick; false when it will emit no more particles. */
export function stepEmitter(emitter: Emitter, at: V3, all: Particles): boolean {
  const { def } = emitter
  copy(emitter.at, at)
  if (emitter.done) return false
  // The wait shifts the age below zero: with a wait of 3 the ages run -3, -2, -1, 0, and the
  // fourth call is the first to emit.
  const age = emitter.age++ - (def.wait ?? 0)
  if (age < 0) return true
  const life = def.emitter_life ?? -1
  // A negative life, the default, sets no end; a life of 10 emits at ages 0 to 9.
  if (life >= 0 && age >= life) return false
  // Counted in 256ths of a particle: 384 adds 1.5 a tick, so the first tick spawns one and keeps
  // 0.5, the second spawns two.
  emitter.spawnDebt += (def.item_count ?? 0) / 256
  while (emitter.spawnDebt >= 1 && def.items.length > 0) {
    emitter.spawnDebt--
    spawn(emitter, all)
  }
  return true
}

function between(all: Particles, a = 0, b = a): number {
  return a + (b - a) * all.random()
}

/** Picks a random direction within the definition's angles. */
function randomDirection(emitter: Emitter, all: Particles) {
  const { def } = emitter
  const from = def.angle_h_min ?? 0
  const to = def.angle_h_max ?? from
  // An even spread divides the range among one tick's particles: 1024 gives 4, so a range of 0 to
  // 512 yields 0, 128, 256 and 384. The upper end is left out, so a full circle does not repeat
  // its first direction. The minimum of 1 keeps the modulo from dividing by zero.
  const perTick = Math.max(1, Math.round((def.item_count ?? 0) / 256))
  const h =
    (def.spread_even
      ? from + ((to - from) * (emitter.spawned % perTick)) / perTick
      : between(all, from, to)) * TURN
  const v = between(all, def.angle_v_min, def.angle_v_max) * TURN
  set(all.direction, Math.cos(v) * Math.cos(h), Math.cos(v) * Math.sin(h), Math.sin(v))
}

function spawn(emitter: Emitter, all: Particles) {
  const { def } = emitter
  const p = newParticle(all, def)
  const { direction } = all
  randomDirection(emitter, all)
  if (def.feild_type === 1) {
    for (let i = 0; i < 3; i++) p.pos[i] = between(all, def.feild_min?.[i], def.feild_max?.[i])
  } else {
    const away = between(all, def.radius_min, def.radius_max)
    for (let i = 0; i < 3; i++) p.pos[i] = direction[i] * away
  }
  // The first draw placed the particle. A second one makes the flight independent of it, unless
  // `dit_mode` 1 keeps the particle flying outwards from the centre.
  if (def.dit_mode !== 1) randomDirection(emitter, all)
  else if (def.feild_type === 1) {
    // A particle exactly at the centre has length 0; dividing by 1 instead gives it no speed
    // rather than NaN.
    const l = Math.hypot(p.pos[0], p.pos[1], p.pos[2]) || 1
    for (let i = 0; i < 3; i++) direction[i] = p.pos[i] / l
  }
  const fast = between(all, def.speed_min, def.speed_max)
  const follows = def.pos_mode === 1
  for (let i = 0; i < 3; i++) {
    p.speed[i] = direction[i] * fast
    p.pos[i] += (def.pos?.[i] ?? 0) + (follows ? 0 : emitter.at[i])
  }
  p.emitter = follows ? emitter : null
  p.gravity = emitter.gravity
  p.age = 0
  p.life = Math.max(1, Math.round(between(all, def.item_life_min, def.item_life_max)))
  p.sprite = def.items[Math.floor(all.random() * def.items.length)]
  p.birthSize = between(all, def.scale_min, def.scale_max)
  p.endSize = def.scale_end ?? p.birthSize
  p.size = p.birthSize
  p.alpha = def.alpha ?? 1
  p.turn = between(all, def.rot_min, def.rot_max) * TURN
  p.aspect = def.aspect || 1
  // Counted last, so both direction draws of one particle use the same share of an even spread.
  emitter.spawned++
}

function newParticle(all: Particles, def: EmitterDef): Particle {
  let p = all.list[all.count]
  if (!p) {
    p = {
      def,
      emitter: null,
      pos: vec3(),
      speed: vec3(),
      gravity: [],
      age: 0,
      life: 1,
      sprite: def.items[0],
      birthSize: 0,
      endSize: 0,
      size: 0,
      alpha: 1,
      turn: 0,
      aspect: 1,
    }
    all.list.push(p)
  }
  all.count++
  p.def = def
  return p
}

/** One tick of all particles. */
export function stepParticles(all: Particles) {
  const { list } = all
  // Runs backwards: the particle swapped into a freed place comes from the end and has already had
  // its tick.
  for (let i = all.count - 1; i >= 0; i--) {
    const p = list[i]
    if (++p.age > p.life) {
      all.count--
      list[i] = list[all.count]
      list[all.count] = p
      continue
    }
    const { def, pos, speed, gravity } = p
    const keep = def.intertia ?? 1
    for (let k = 0; k < 3; k++) {
      speed[k] = speed[k] * keep + gravity[k]
      pos[k] += speed[k]
    }
    // The floor is at height 0. Particles that follow an emitter are left out because their height
    // counts from the emitter.
    if (def.bounce && pos[2] < 0 && speed[2] < 0 && !p.emitter) {
      pos[2] = 0
      speed[2] *= -def.bounce
    }
    // Scaling towards the end size begins at `rescale_frame`.
    const start = def.rescale_frame ?? 0
    // With a start of 10 and a life of 30, age 20 gives a share of 0.5. A life that ends by the
    // start keeps the birth size and avoids a division by zero.
    const share = p.age <= start || p.life <= start ? 0 : (p.age - start) / (p.life - start)
    p.size = p.birthSize + (p.endSize - p.birthSize) * share
    p.alpha = (def.alpha ?? 1) * (def.fade_out ? 1 - p.age / p.life : 1)
    if (def.rot_by_dit) p.turn = Math.atan2(speed[1], speed[0])
    if (def.aspect_func === 2) p.aspect = Math.min(MAX_ASPECT, p.aspect * (def.aspect_f1 ?? 1))
  }
}

export const liesFlat = (p: Particle) => p.def.item_type === FLAT
