import { between } from '../motion/ani.ts'
import { plainPath } from '../pictures.ts'
import type { Point } from './anchor.ts'
import { type Canvas, type Place, placeOf } from './canvas.ts'
import type { Element, Stage } from './element.ts'
import { type Fields, TURN } from './fields.ts'
import { type HomeRules, Particle } from './particle.ts'

/** Particles a tick are written as 256ths. */
const RATE = 256
/** Even angles of an emitter that never ends. */
const EVEN = 32

const OTHER_EFFECTS = 1
const FLY_HOME = 4

/** "emitter": lets particles out, sprites or other effects. */
export class Emitter implements Element {
  readonly #stage: Stage
  readonly #fields: Fields
  readonly #place: Place
  readonly #life: number
  readonly #type: number
  readonly #rate: number
  readonly #items: readonly Fields[]
  readonly #home: HomeRules | null
  readonly #inertia: number
  readonly #gravity: Point
  readonly #scaleEnd: number
  readonly #alpha: number
  readonly #alphaEnd: number
  readonly #add: boolean
  #wait: number
  #tick = 0
  #due = 0
  #born = 0
  #flying: Particle[] = []

  constructor(stage: Stage, fields: Fields) {
    this.#stage = stage
    this.#fields = fields
    this.#place = placeOf(stage, fields)
    this.#wait = fields.number('wait')
    this.#life = fields.number('emitter_life')
    this.#type = fields.number('item_type')
    const count = fields.number('item_count')
    // Those that fly home are counted one by one.
    this.#rate = this.#type === FLY_HOME ? count / Math.max(1, this.#life) : count / RATE
    this.#items = fields.list('items')
    this.#inertia = fields.number('intertia', 1)
    this.#gravity = fields.vec('gravity')
    this.#scaleEnd = fields.number('scale_end')
    this.#alpha = fields.number('alpha', 1)
    this.#alphaEnd = fields.number('fade_out') ? 0 : fields.number('alpha_end', this.#alpha)
    this.#add = fields.number('blend_add') > 0
    this.#home =
      fields.number('trace_type') === 1 && stage.target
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
    const working = !ending && (this.#life < 0 || this.#tick < this.#life)
    this.#fly()
    if (working) {
      if (this.#wait > 0) this.#wait--
      else this.#emit()
    }
    return working || this.#flying.length > 0
  }
  #emit() {
    this.#tick++
    this.#due += this.#rate
    // The last tick brings what fractions have left.
    if (this.#tick === this.#life) this.#due = Math.round(this.#due + 1e-6)
    for (; this.#due >= 1; this.#due--) this.#bear()
  }

  #fly() {
    const home = this.#home
    let died = false
    for (const one of this.#flying) {
      one.age++
      if (home && one.age > home.before) {
        if (one.home(home, this.#stage.target!.at())) one.dead = true
      } else one.free(this.#inertia, this.#gravity)
      if (one.age - (home?.before ?? 0) >= one.life) one.dead = true
      if (!one.dead) continue
      died = true
      one.carried?.end()
    }
    if (died) this.#flying = this.#flying.filter(one => !one.dead)
  }

  #lot(name: string) {
    const { random } = this.#stage.world.ports
    return between(this.#fields.number(`${name}_min`), this.#fields.number(`${name}_max`), random())
  }
  #direction(): Point {
    const fields = this.#fields
    const expected = this.#life > 0 ? this.#rate * this.#life : EVEN
    const h = fields.number('spread_even')
      ? between(fields.number('angle_h_min'), fields.number('angle_h_max'), (this.#born / expected) % 1)
      : this.#lot('angle_h')
    const angle = h * TURN + this.#stage.turn
    const flat = Math.cos(this.#lot('angle_v') * TURN)
    return [Math.cos(angle) * flat, Math.sin(angle) * flat]
  }

  #bear() {
    const fields = this.#fields
    const { random, measures } = this.#stage.world.ports
    const { anchor } = this.#stage
    const item = this.#items[Math.floor(random() * this.#items.length)]
    if (!item) return
    const direction = this.#direction()
    this.#born++
    const start = this.#start(direction)
    const [fx, fy] = fields.number('dit_mode') === 1 ? outwards(start, direction) : this.#own(direction)
    const speed = this.#lot('speed')
    const rides = fields.number('pos_mode') === 1
    const [mx, my] = fields.vec('pos')
    const [ax, ay] = rides ? [0, 0] : anchor.at()
    const others = this.#type === OTHER_EFFECTS
    const sheet = plainPath(item.text('spl'))
    const sprite = item.text('name')
    const size = others ? null : measures.sprite(sheet, sprite)
    const along = fields.number('rot_by_dit') ? Math.atan2(fy, fx) : 0
    const one = new Particle(
      rides ? anchor : null,
      ax + mx + start[0],
      ay + my + start[1],
      fx * speed,
      fy * speed,
      Math.max(1, Math.round(this.#lot('item_life'))),
      size && { sheet, sprite, w: size.w, h: size.h },
      this.#lot('rot') * TURN + along,
      this.#lot('scale'),
      null,
      anchor.item,
    )
    // Instances of other effects live their own lives where they begin.
    if (others) {
      this.#stage.start(sprite, one)
      return
    }
    const carried = fields.text('effect_sp')
    if (carried) one.carried = this.#stage.start(carried, one)
    this.#flying.push(one)
  }
  /** From the middle of the emitter. */
  #start(direction: Point): Point {
    const fields = this.#fields
    const { random } = this.#stage.world.ports
    if (fields.number('feild_type') !== 1) {
      const radius = this.#lot('radius')
      return [direction[0] * radius, direction[1] * radius]
    }
    const [x, y] = fields.vec('feild_min')
    const [u, v] = fields.vec('feild_max')
    return [between(x, u, random()), between(y, v, random())]
  }
  /** A direction of its own; even steps are those of the start. */
  #own(direction: Point): Point {
    return this.#fields.number('spread_even') ? direction : this.#direction()
  }

  draw(canvas: Canvas) {
    for (const one of this.#flying) {
      if (!one.look) continue
      const share = Math.max(0, one.age - (this.#home?.before ?? 0)) / one.life
      const alpha = between(this.#alpha, this.#alphaEnd, share)
      const scale = between(one.scale, this.#scaleEnd, share)
      if (alpha <= 0 || scale <= 0) continue
      const { sheet, sprite, w, h } = one.look
      const [x, y] = one.at()
      canvas.sprite(this.#place, {
        source: { sheet, sprite },
        x,
        y,
        w: w * scale,
        h: h * scale,
        turn: one.turn,
        tint: [1, 1, 1, alpha],
        add: this.#add,
      })
    }
  }
}

function outwards(start: Point, otherwise: Point): Point {
  const length = Math.hypot(start[0], start[1])
  return length > 0 ? [start[0] / length, start[1] / length] : otherwise
}
