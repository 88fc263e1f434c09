/*
 * Lets out particles at a steady rate, moves and ages them, and hands them to the batches for
 * drawing. Each step first moves the particles that exist and then spawns new ones, so a newborn
 * is drawn at its starting place with age 0. Homing particles drift for a while and then steer to
 * the context's target; others only drift. An item can also name another effect, which is started
 * in the particle's place and isn't kept here. The emitter lasts until it has stopped spawning and
 * its last particle has died.
 */
import { between } from '../animation/base.ts'
import { normalizePath } from '../pictures.ts'
import type { Point } from './anchor.ts'
import { type DrawTarget, drawTargetOf, type ParticleBatches } from './batches.ts'
import type { EffectContext, Element } from './element.ts'
import { type Fields, TURN } from './fields.ts'
import { type HomingRules, Particle } from './particle.ts'

/** `item_count` gives the particles a tick in 256ths. */
const RATE = 256
/** Number of directions over which an emitter without end spreads its particles evenly. */
const EVEN_SPREAD_COUNT = 32

const OTHER_EFFECTS = 1
const HOMING = 4

/** "emitter": lets particles out, sprites or other effects. */
export class Emitter implements Element {
  readonly #context: EffectContext
  readonly #fields: Fields
  readonly #drawTarget: DrawTarget
  readonly #life: number
  readonly #type: number
  readonly #rate: number
  readonly #items: readonly Fields[]
  readonly #homing: HomingRules | null
  readonly #inertia: number
  readonly #gravity: Point
  readonly #scaleEnd: number
  readonly #alpha: number
  readonly #alphaEnd: number
  readonly #additive: boolean
  #wait: number
  #tick = 0
  /**
   * Particles owed but not yet let out. The fraction carries over, so a rate of 1/8 gives one
   * every eighth tick.
   */
  #due = 0
  #spawned = 0
  #particles: Particle[] = []

  constructor(context: EffectContext, fields: Fields) {
    this.#context = context
    this.#fields = fields
    this.#drawTarget = drawTargetOf(context, fields)
    this.#wait = fields.number('wait')
    this.#life = fields.number('emitter_life')
    this.#type = fields.number('item_type')
    const count = fields.number('item_count')
    // For homing particles, `item_count` is their number in all.
    this.#rate = this.#type === HOMING ? count / Math.max(1, this.#life) : count / RATE
    this.#items = fields.list('items')
    this.#inertia = fields.number('intertia', 1)
    this.#gravity = fields.vec('gravity')
    this.#scaleEnd = fields.number('scale_end')
    this.#alpha = fields.number('alpha', 1)
    // `fade_out` wins over `alpha_end`; without either, alpha stays the same for the whole life.
    this.#alphaEnd = fields.number('fade_out') ? 0 : fields.number('alpha_end', this.#alpha)
    this.#additive = fields.number('blend_add') > 0
    // Null also when the effect has no target, so `#moveParticles` can rely on the target whenever
    // these rules exist.
    this.#homing =
      fields.number('trace_type') === 1 && context.target
        ? {
            before: fields.number('pre_trace_time'),
            turn: fields.number('rot_speed'),
            turnGap: fields.number('rot_gap', 1),
            speed: fields.number('tgt_speed'),
            gain: fields.number('acc_speed'),
            ease: fields.number('easy_speed_factor', 1),
            range: fields.number('hit_range'),
          }
        : null
  }

  step(ending: boolean): boolean {
    // Taken before `#emit` raises the tick, so the last working tick still returns true. A
    // negative life has no end, and ticks spent waiting don't count towards the life.
    const working = !ending && (this.#life < 0 || this.#tick < this.#life)
    this.#moveParticles()
    if (working) {
      if (this.#wait > 0) this.#wait--
      else this.#emit()
    }
    return working || this.#particles.length > 0
  }
  #emit() {
    this.#tick++
    this.#due += this.#rate
    // In the last tick, fractions that are left are rounded to whole particles.
    if (this.#tick === this.#life) this.#due = Math.round(this.#due + 1e-6)
    for (; this.#due >= 1; this.#due--) this.#spawn()
  }

  #moveParticles() {
    const homing = this.#homing
    let died = false
    for (const one of this.#particles) {
      one.age++
      if (homing && one.age > homing.before) {
        if (one.steer(homing, this.#context.target!.at())) one.dead = true
      } else one.drift(this.#inertia, this.#gravity)
      // Life counts from the start of homing: with `before` at 60 and a life of 100, a particle
      // dies at age 160 unless it arrives earlier.
      if (one.age - (homing?.before ?? 0) >= one.life) one.dead = true
      if (!one.dead) continue
      died = true
      // The attached effect is a run of its own, so it has to be told to end.
      one.attachedEffect?.end()
    }
    if (died) this.#particles = this.#particles.filter(one => !one.dead)
  }

  /**
   * Reads the pair `name_min` and `name_max`. A missing bound is 0, so a maximum alone spans the
   * range from 0.
   */
  #randomIn(name: string) {
    const { random } = this.#context.world.ports
    return between(this.#fields.number(`${name}_min`), this.#fields.number(`${name}_max`), random())
  }
  #direction(): Point {
    const fields = this.#fields
    // 2 a tick for 4 ticks make 8 expected, so an even spread stands at 0/8 to 7/8 of the angle
    // range. The end is left out, which keeps a full turn from having two particles in one
    // direction.
    const expected = this.#life > 0 ? this.#rate * this.#life : EVEN_SPREAD_COUNT
    const h = fields.number('spread_even')
      ? between(fields.number('angle_h_min'), fields.number('angle_h_max'), (this.#spawned / expected) % 1)
      : this.#randomIn('angle_h')
    const angle = h * TURN + this.#context.turn
    // The vertical angle only shortens the direction, so such particles start nearer to the middle
    // and fly slower.
    const flat = Math.cos(this.#randomIn('angle_v') * TURN)
    return [Math.cos(angle) * flat, Math.sin(angle) * flat]
  }

  #spawn() {
    const fields = this.#fields
    const { random, measures } = this.#context.world.ports
    const { anchor } = this.#context
    // An empty list gives undefined here, and nothing is spawned.
    const item = this.#items[Math.floor(random() * this.#items.length)]
    if (!item) return
    // Taken before `#spawned` goes up, so that an even spread begins at the minimum angle.
    const direction = this.#direction()
    this.#spawned++
    const start = this.#start(direction)
    const [fx, fy] =
      fields.number('dit_mode') === 1 ? outwards(start, direction) : this.#ownDirection(direction)
    const speed = this.#randomIn('speed')
    const followsAnchor = fields.number('pos_mode') === 1
    const [mx, my] = fields.vec('pos')
    // A following particle keeps its position relative to the anchor, which `Particle.at` adds
    // later; adding it here too would count it twice.
    const [ax, ay] = followsAnchor ? [0, 0] : anchor.at()
    const others = this.#type === OTHER_EFFECTS
    const sheet = normalizePath(item.text('spl'))
    const sprite = item.text('name')
    const size = others ? null : measures.sprite(sheet, sprite)
    const along = fields.number('rot_by_dit') ? Math.atan2(fy, fx) : 0
    const one = new Particle(
      followsAnchor ? anchor : null,
      ax + mx + start[0],
      ay + my + start[1],
      fx * speed,
      fy * speed,
      Math.max(1, Math.round(this.#randomIn('item_life'))),
      size && { sheet, sprite, w: size.w, h: size.h },
      this.#randomIn('rot') * TURN + along,
      this.#randomIn('scale'),
      null,
      anchor.item,
    )
    // Emitted effects run on their own from where they spawn.
    if (others) {
      // The particle serves only as an anchor and isn't put into `#particles`, so it is neither
      // moved nor marked dead. The new effect has to end through its own parts or its item.
      this.#context.start(sprite, one)
      return
    }
    const attachedEffect = fields.text('effect_sp')
    // Started after the particle is built, since the particle is its anchor. Stays null when the
    // name is unknown or effects are nested too deep.
    if (attachedEffect) one.attachedEffect = this.#context.start(attachedEffect, one)
    this.#particles.push(one)
  }
  /** Where a particle starts, relative to the middle of the emitter. */
  #start(direction: Point): Point {
    const fields = this.#fields
    const { random } = this.#context.world.ports
    // Type 1 scatters starts over a rectangle, whatever the direction; otherwise the start lies
    // along the direction at a random radius.
    if (fields.number('feild_type') !== 1) {
      const radius = this.#randomIn('radius')
      return [direction[0] * radius, direction[1] * radius]
    }
    const [x, y] = fields.vec('feild_min')
    const [u, v] = fields.vec('feild_max')
    return [between(x, u, random()), between(y, v, random())]
  }
  /** Direction in which a particle flies. With an even spread it is that of its start, else a random one. */
  #ownDirection(direction: Point): Point {
    return this.#fields.number('spread_even') ? direction : this.#direction()
  }

  draw(batches: ParticleBatches) {
    for (const one of this.#particles) {
      if (!one.image) continue
      // Stays 0 until homing begins, so growing and fading fill only the life after it. Age 2 of
      // 10 gives 0.2. Life is at least 1, so the division holds.
      const share = Math.max(0, one.age - (this.#homing?.before ?? 0)) / one.life
      const alpha = between(this.#alpha, this.#alphaEnd, share)
      const scale = between(one.scale, this.#scaleEnd, share)
      if (alpha <= 0 || scale <= 0) continue
      const { sheet, sprite, w, h } = one.image
      const [x, y] = one.at()
      batches.sprite(this.#drawTarget, {
        source: { sheet, sprite },
        x,
        y,
        w: w * scale,
        h: h * scale,
        turn: one.turn,
        tint: [1, 1, 1, alpha],
        add: this.#additive,
      })
    }
  }
}

function outwards(start: Point, otherwise: Point): Point {
  const length = Math.hypot(start[0], start[1])
  // A start in the very middle has no outward direction, and dividing by its length would give
  // NaN.
  return length > 0 ? [start[0] / length, start[1] / length] : otherwise
}
