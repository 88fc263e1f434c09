import { DOWN, SINKING } from '#host/physics/field.ts'
import { cmpd, cushionCad, layBall, poolTable } from '#host/physics/fixture/pool.ts'
import * as physics from '#host/physics/index.ts'
import { tableOf } from '#host/physics/table.ts'
import type { CoinLayout, WallItem } from '#pool/data/dlc/coinLayout.ts'
import { SHIELD_PLACES } from '#pool/ixo/Pool/game/coinTable/shields.ts'
import { type BallSlot, onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { shieldBT } from '#pool/ixo/Pool/game/scenes/balls.ts'
import { collisions } from '#pool/ixo/Pool/game/scenes/groups.ts'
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

export const POCKETS: readonly Point[] = [33.6, 50, 66.4].flatMap(x => [41.6, 58.4].map((y): Point => [x, y]))
const R = 0.55
const MAX_TICKS = 1500
const { cldGrp, cldMsk } = collisions('standard')
const groups = (name: 'Coin' | 'Static' | 'Shield' | 'EWall') => ({
  cld_grp: cldGrp[name] ?? 0,
  cld_msk: cldMsk[name] ?? 0,
})

/** A layout on the physics alone, many times faster than through the rules. Moving coins are left out. */
export class BareTable {
  readonly start: Position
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
    this.#ballIds = balls.map(ball => layBall(f, ...(ball ?? [50, 50])))
    for (const {
      pos: [x, y],
      block,
      bomb,
      mover,
    } of layout.coins ?? layout.initCoins ?? []) {
      if (mover) continue
      if (block) this.#addPost([x, y], 'Static', 0.7, 1.4, { restitution: 0.92 })
      else {
        const sim = { ...groups('Coin'), shape: { type: 'ball', r: 0.7 } } as const
        ;(bomb ? this.#bombIds : this.#coinIds).push(physics.addTrigger(f, { pos: [x, y, R], sim }))
        if (!bomb) this.coins.push([x, y])
      }
    }
    this.#shieldIds = SHIELD_PLACES.map(([x, y]) => this.#addPost([x, y], 'Shield', 0.75, 1.1, shieldBT))
    for (const wall of layout.eWalls ?? []) if (wall.sim) this.#addWall(wall)
    this.start = { balls, coins: 2 ** this.coins.length - 1, shieldCharges: layout.shield ?? 0 }
  }
  #addPost([x, y]: Point, group: 'Static' | 'Shield', r: number, h: number, bt_info: physics.Material) {
    const sim = { ...groups(group), bt_info, shape: { type: 'cydr', r, h, offset: [0, 0, 0] } } as const
    return physics.addFixed(this.#empty, { pos: [x, y, R], sim })
  }
  #addWall({ pos1, pos2 }: WallItem) {
    const length = Math.hypot(pos2[0] - pos1[0], pos2[1] - pos1[1])
    const [x, y] = [0, 1].map(i => (pos2[i] - pos1[i]) / length)
    const box = { type: 'box', size: [length, 0.5, 1], offset: [0, 0, 0.5] } as const
    const shape = cmpd([{ tm: [x, y, 0, -y, x, 0, 0, 0, 1, 0, 0, -1], shape: box }])
    const sim = { ...groups('EWall'), bt_info: { restitution: 1, friction: 1, rolling_friction: 1 }, shape }
    physics.addFixed(this.#empty, { pos: pos1.map((n, i) => (n + pos2[i]) / 2), sim, ...cushionCad })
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

    const isGone = (i: number) => !position.balls[i] || f.mode[ids[i]] === SINKING || f.mode[ids[i]] === DOWN
    const pocketMisses = ids.map(() => Number.POSITIVE_INFINITY)
    const coinMisses = this.coins.map(() => Number.POSITIVE_INFINITY)
    const lower = (misses: number[], i: number, [x, y]: Point, id: number) => {
      misses[i] = Math.min(misses[i], (f.x[id] - x) ** 2 + (f.y[id] - y) ** 2)
    }
    for (let n = 0; n < MAX_TICKS && !isFoul && (n === 0 || f.awake); n++) {
      physics.tick(f)
      isFoul ||= isGone(0)
      for (let i = 0; i < ids.length; i++) {
        const id = ids[i]
        if ((n > 0 && !f.vx[id] && !f.vy[id]) || isGone(i)) continue
        this.trace?.(i, f.x[id], f.y[id])
        // A ball that has left the table counts as a foul here, so that no line relies on it.
        isFoul ||= Math.abs(f.x[id] - 50) > 18.5 || Math.abs(f.y[id] - 50) > 10.5
        if (n % 2) continue
        lower(
          pocketMisses,
          i,
          POCKETS[(f.x[id] < 42 ? 0 : f.x[id] < 58 ? 2 : 4) + (f.y[id] < 50 ? 0 : 1)],
          id,
        )
        for (let k = 0; k < coinMisses.length; k++) lower(coinMisses, k, this.coins[k], id)
      }
    }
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
