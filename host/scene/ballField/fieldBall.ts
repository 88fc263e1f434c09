import type { Entity } from '../entity.ts'
import { commitEntity, PlacedObject, removeBody } from '../placed.ts'
import type { FieldBall, V3 } from '../types.ts'
import { finiteNumber, readVec3 } from '../vectors.ts'
import type { Cell } from './grid.ts'

type Phase = 'held' | 'fired' | 'placed' | 'popping' | 'falling'

/** The field's state of one of its balls. Column and line are -1 until it has had a cell. */
export interface Piece extends Cell {
  readonly entity: Entity
  readonly ball: FieldBall
  phase: Phase
  /** Position without the field's offset, once the ball was placed. */
  x: number
  y: number
  /**
   * Meaning by phase. Held: ticks left to `goal`. Fired: ticks that the ball has lain still. Popping: ticks left.
   * Falling: ticks gone.
   */
  ticks: number
  goal: V3
}

/** Ticks in which a popped ball swells and fades, and in which a loose one falls. */
export const POP_TICKS = 8
export const FALL_TICKS = 40
const TICKS_A_SECOND = 60

/** The scripts' handle of a ball of the ball field. It has a body only while it flies, or stands in sight. */
export class FieldBallObject extends PlacedObject implements FieldBall {
  colorType = 0
  puz_color = 0
  popDeep = 0
  #piece: Piece | null = null

  static piece(ball: unknown, what: string): Piece {
    if (!(ball instanceof FieldBallObject)) throw new Error(`${what}: ${ball} is no ball of the ball field`)
    return ball.#state()
  }
  #state(): Piece {
    const entity = PlacedObject.of(this, 'ball field')
    this.#piece ??= { entity, ball: this, phase: 'held', col: -1, line: -1, x: 0, y: 0, ticks: 0, goal: [] }
    return this.#piece
  }

  getGridX() {
    return this.#state().col
  }
  getGridY() {
    return this.#state().line
  }

  /** Puts the ball at `pos`. One that has a cell glides back to it. */
  override resetPose(pos: V3) {
    super.resetPose(pos)
    const piece = this.#state()
    piece.entity.world.ballField?.anchor(piece)
  }

  tgtMoveTo(pos: V3, rate: number) {
    const piece = this.#state()
    if (piece.phase !== 'held') return
    if (!(finiteNumber(rate, 'tgtMoveTo: rate') > 0)) throw new Error('tgtMoveTo: the rate must be above 0')
    piece.goal = readVec3([], pos, 'tgtMoveTo')
    piece.ticks = Math.ceil(TICKS_A_SECOND / rate)
  }

  puzShoot(speed: V3) {
    const piece = this.#state()
    if (piece.phase !== 'held') return
    // A ball that is still on its way starts from where it was going.
    if (piece.ticks > 0) this.setPos(piece.goal)
    piece.phase = 'fired'
    piece.ticks = 0
    commitEntity(piece.entity)
    this.setVSpeed(speed)
  }

  popOut(ticks: number) {
    this.#leave('popping', Math.max(1, Math.round(finiteNumber(ticks, 'popOut'))) + POP_TICKS)
  }
  dropOut() {
    this.#leave('falling', 0)
  }
  #leave(phase: Phase, ticks: number) {
    const piece = this.#state()
    if (piece.phase === 'popping' || piece.phase === 'falling') return
    const { ballField } = piece.entity.world
    removeBody(piece.entity)
    ballField?.anchor(piece)
    ballField?.grid.remove(piece)
    piece.phase = phase
    piece.ticks = ticks
  }

  override signAsDead() {
    const piece = this.#state()
    piece.entity.world.ballField?.grid.remove(piece)
    super.signAsDead()
  }
}
