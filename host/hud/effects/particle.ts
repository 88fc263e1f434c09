import type { Anchor, Point } from './anchor.ts'

/** How homing particles steer to their target; see `Particle.steer`. */
export interface HomingRules {
  readonly before: number
  readonly turn: number
  readonly turnGap: number
  readonly speed: number
  readonly gain: number
  readonly ease: number
  readonly range: number
}
const MIN_SPEED = 3

/** A particle. Its position is relative to the effect's item (`base`), or to the page. */
export class Particle implements Anchor {
  readonly item
  age = 0
  dead = false
  #homingTicks = 0

  constructor(
    readonly base: Anchor | null,
    public x: number,
    public y: number,
    public vx: number,
    public vy: number,
    readonly life: number,
    readonly image: { sheet: string; sprite: string; w: number; h: number } | null,
    readonly turn: number,
    readonly scale: number,
    /** An effect that is attached to the particle. */
    public attachedEffect: { end(): void } | null,
    item: Anchor['item'],
  ) {
    this.item = item
  }

  at(): Point {
    if (!this.base) return [this.x, this.y]
    const [x, y] = this.base.at()
    return [x + this.x, y + this.y]
  }
  gone() {
    return this.dead
  }

  drift(inertia: number, gravity: Point) {
    this.vx = this.vx * inertia + gravity[0]
    this.vy = this.vy * inertia + gravity[1]
    this.x += this.vx
    this.y += this.vy
  }

  /**
   * Moves the particle, and turns it towards the target, more from tick to tick, so that it arrives. True when it has.
   */
  steer(rules: HomingRules, target: Point): boolean {
    const [x, y] = this.at()
    const dx = target[0] - x
    const dy = target[1] - y
    const distance = Math.hypot(dx, dy)
    if (distance <= rules.range) return true
    const share = 1 - (1 - rules.turn) * rules.turnGap ** ++this.#homingTicks
    const heading = Math.atan2(this.vy, this.vx)
    let off = Math.atan2(dy, dx) - heading
    if (off > Math.PI) off -= 2 * Math.PI
    else if (off < -Math.PI) off += 2 * Math.PI
    const angle = heading + off * share
    const now = Math.hypot(this.vx, this.vy)
    const wanted = now + (rules.speed - now) * rules.gain
    const speed = Math.max(MIN_SPEED, Math.min(wanted, distance * rules.ease))
    this.vx = Math.cos(angle) * speed
    this.vy = Math.sin(angle) * speed
    this.x += this.vx
    this.y += this.vy
    return distance <= speed
  }
}
