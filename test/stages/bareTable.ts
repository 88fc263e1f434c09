/*
 * Plays single shots at a coin layout on the physics field and reports what is left and how near
 * the balls came to pockets and coins. The constructor lays every object once in an empty field;
 * `#setUp` copies that and takes out what a position no longer has; `shoot` copies the result
 * again and runs it tick by tick. Object ids from the first field are used in all three. An
 * outcome is itself a position, so it can be handed to the next shot.
 */
import { DOWN, SINKING } from '#host/physics/field.ts'
import { layBall, place, poolObjects, poolTable } from '#host/physics/fixture/pool.ts'
import * as physics from '#host/physics/index.ts'
import { tableOf } from '#host/physics/table.ts'
import type { CoinLayout } from '#pool/data/dlc/coinLayout.ts'
import { SHIELD_PLACES } from '#pool/ixo/Pool/game/coinTable/shields.ts'
import { type BallSlot, onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { collisions } from '#pool/ixo/Pool/game/scenes/groups.ts'
import { laserWallDef } from '#pool/ixo/Pool/game/solo/laserWalls.ts'
import { MOD_JUMP, MOD_STD } from '#pool/ixo/Pool/ui/aim/camera.ts'
import { strokeOf } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import type { CueStroke } from '../table/shotRun.ts'

export type Point = readonly [x: number, y: number]

/** Where a ball of the real table lies. */
export const pointOf = (ball: BallSlot): Point | null =>
  onTable(ball) ? [ball.getPos()[0], ball.getPos()[1]] : null

export interface Position {
  /** By number; null when potted. */
  balls: readonly (Point | null)[]
  /** A bit for each coin that is still there. */
  coins: number
  shieldCharges: number
}
export interface Outcome extends Position {
  isFoul: boolean
  /** How near each ball came to a pocket, and any ball to each coin. */
  pocketMisses: number[]
  coinMisses: number[]
}

/**
 * The order matters: `shoot` works out an index into this list, with two entries for each x, the
 * lower y first.
 */
export const POCKETS: readonly Point[] = [33.6, 50, 66.4].flatMap(x => [41.6, 58.4].map((y): Point => [x, y]))
const R = 0.55
const MAX_TICKS = 1500
const [COIN, BOMB, BLOCK, SHIELD] = [26, 27, 28, 34].map(object => poolObjects[object])
const groups = collisions('standard')

/** A layout on the physics alone, many times faster than through the rules. Moving coins are left out. */
export class BareTable {
  readonly start: Position
  /**
   * Only coins that can be collected, without bombs, blocks or movers. The index here is also the
   * coin's bit in `Position.coins` and its index in `coinMisses`.
   */
  readonly coins: Point[] = []
  /** Sees every ball in every tick. */
  trace: ((ball: number, x: number, y: number) => void) | null = null
  readonly #empty = poolTable()
  readonly #before = poolTable()
  readonly #field = poolTable()
  readonly #ballIds: number[]
  readonly #coinIds: number[] = []
  readonly #bombIds: number[] = []
  readonly #shieldIds: number[]
  #position: Position | null = null

  constructor(layout: CoinLayout) {
    const f = this.#empty
    const balls = (layout.balls ?? layout.initBalls ?? []).map((ball): Point | null =>
      ball?.pos ? [ball.pos[0], ball.pos[1]] : null,
    )
    // A missing ball is still laid, at the centre, so that ids keep step with ball numbers.
    // `#setUp` takes it out before any shot.
    this.#ballIds = balls.map(ball => layBall(f, ...(ball ?? [50, 50])))
    for (const {
      pos: [x, y],
      block,
      bomb,
      mover,
    } of layout.coins ?? layout.initCoins ?? []) {
      if (mover) continue
      const id = place(f, block ? BLOCK : bomb ? BOMB : COIN, [x, y, R])
      if (block) continue
      if (bomb) this.#bombIds.push(id)
      else {
        this.#coinIds.push(id)
        this.coins.push([x, y])
      }
    }
    this.#shieldIds = SHIELD_PLACES.map(([x, y]) => place(f, SHIELD, [x, y, R]))
    for (const wall of layout.eWalls ?? []) {
      const middle = wall.pos1.map((n, i) => (n + wall.pos2[i]) / 2)
      if (wall.sim) place(f, laserWallDef(groups, wall, 'EWall'), middle)
    }
    // One set bit for each coin: three coins give 2 ** 3 - 1 = 7.
    this.start = { balls, coins: 2 ** this.coins.length - 1, shieldCharges: layout.shield ?? 0 }
  }

  #setUp(position: Position) {
    const f = this.#before
    this.#position = position
    physics.copyField(f, this.#empty)
    this.#ballIds.forEach((id, i) => {
      const ball = position.balls[i]
      if (ball) physics.resetPose(f, id, [...ball, R])
      else physics.takeOut(f, id)
    })
    for (const [i, id] of this.#coinIds.entries()) if (!(position.coins & (1 << i))) physics.takeOut(f, id)
    if (!position.shieldCharges) for (const id of this.#shieldIds) physics.takeOut(f, id)
    physics.resetField(f)
    tableOf(f)
  }

  /** A foul ends the shot at once. */
  shoot(position: Position, { angle, power, spin = [0, 0], elevation }: CueStroke): Outcome {
    // Compared by identity, so many shots from one position pay for its set-up once. A position
    // must not be changed in place after it has been shot from, or the old set-up would be used.
    if (position !== this.#position) this.#setUp(position)
    const f = this.#field
    const ids = this.#ballIds
    let { coins } = position
    let isFoul = false
    let usedShield = false
    physics.copyField(f, this.#before)
    f.listener = {
      contact: (_ball, other) => {
        const coin = this.#coinIds.indexOf(other)
        // With coins 0, 1 and 2 left (7), touching coin 1 leaves 5. Touching it again changes
        // nothing.
        if (coin >= 0) coins &= ~(1 << coin)
        isFoul ||= this.#bombIds.includes(other)
        usedShield ||= this.#shieldIds.includes(other)
      },
      touch() {},
      struck() {},
      rest() {},
    }
    const camMode = elevation ? MOD_JUMP : MOD_STD
    const view = { camMode, camAngleZ: angle + Math.PI, camAngleY: elevation ?? 0, ballRadius: R } as const
    const { speed, trq } = strokeOf(view, 0, [...spin, 0], power)
    physics.strike(f, ids[0], speed, trq)

    // Reads the live field, so the answer can change from tick to tick. Balls that the position
    // lacked count as gone from the start.
    const isGone = (i: number) => !position.balls[i] || f.mode[ids[i]] === SINKING || f.mode[ids[i]] === DOWN
    const pocketMisses = ids.map(() => Number.POSITIVE_INFINITY)
    const coinMisses = this.coins.map(() => Number.POSITIVE_INFINITY)
    // Keeps squared distances, which compare the same way; the roots are taken once, at the end.
    const lower = (misses: number[], i: number, [x, y]: Point, id: number) => {
      misses[i] = Math.min(misses[i], (f.x[id] - x) ** 2 + (f.y[id] - y) ** 2)
    }
    // The first tick runs whatever `awake` says. After it, the shot ends when the field sleeps, on
    // a foul or at the tick limit.
    for (let n = 0; n < MAX_TICKS && !isFoul && (n === 0 || f.awake); n++) {
      physics.tick(f)
      isFoul ||= isGone(0)
      for (let i = 0; i < ids.length; i++) {
        const id = ids[i]
        // Balls at rest are skipped after the first tick, which measures them once, so every ball
        // still on the table then gets a finite pocket distance.
        if ((n > 0 && !f.vx[id] && !f.vy[id]) || isGone(i)) continue
        this.trace?.(i, f.x[id], f.y[id])
        // A ball that has left the table counts as a foul here, so that no line relies on it.
        isFoul ||= Math.abs(f.x[id] - 50) > 18.5 || Math.abs(f.y[id] - 50) > 10.5
        if (n % 2) continue
        // Only the pocket nearest by region is measured. A ball at x 60, y 45 gives 4 + 0, the
        // pocket at [66.4, 41.6].
        lower(
          pocketMisses,
          i,
          POCKETS[(f.x[id] < 42 ? 0 : f.x[id] < 58 ? 2 : 4) + (f.y[id] < 50 ? 0 : 1)],
          id,
        )
        for (let k = 0; k < coinMisses.length; k++) lower(coinMisses, k, this.coins[k], id)
      }
    }
    // After a foul or at the tick limit, balls may still be rolling, and these are their places at
    // that moment. However many shields are touched, a shot costs one charge; with none left the
    // shields are not on the field, so the count stays at 0 or above.
    return {
      balls: ids.map((id, i) => (isGone(i) ? null : [f.x[id], f.y[id]])),
      coins,
      shieldCharges: position.shieldCharges - (usedShield ? 1 : 0),
      isFoul,
      pocketMisses: pocketMisses.map(Math.sqrt),
      coinMisses: coinMisses.map(Math.sqrt),
    }
  }
}
