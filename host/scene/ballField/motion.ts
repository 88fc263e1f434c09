import * as physics from '../../physics/index.ts'
import { notify } from '../calls.ts'
import type { Entity } from '../entity.ts'
import { commitEntity, removeBody } from '../placed.ts'
import { playSound } from '../sounds.ts'
import { lerpTo } from '../vectors.ts'
import { FALL_TICKS, type Piece, POP_TICKS } from './fieldBall.ts'
import type { Grid } from './grid.ts'

/** What the balls' motion needs of their field. */
export interface FieldState {
  readonly grid: Grid<Piece>
  readonly offset: number
  readonly topBar: Entity | null
}

/** A ball glides this fraction of the way to its cell in a tick, and at most this far. */
const GLIDE = 0.2
const GLIDE_LIMIT = 0.35
/** Distance from its cell at which a ball has arrived. */
const ARRIVED = 1e-3
/** Acceleration of a falling ball, in units a tick². */
const FALL_ACCELERATION = 0.02
const POP_SCALE = [1.3, 1.3, 1.3]
/** A fired ball is lost beyond this x, below this z, or after lying still for so many ticks. */
const LOST = { x: 67, z: -1, ticks: 30 }
const FULL_VOLUME = 256

/** One tick of a ball. */
export function stepPiece(field: FieldState, piece: Piece) {
  switch (piece.phase) {
    case 'held':
      return stepHeld(piece)
    case 'fired':
      return stepFired(field, piece)
    case 'placed':
      return stepPlaced(field, piece)
    case 'popping':
      return stepPopping(field, piece)
    case 'falling':
      return stepFalling(field, piece)
  }
}

/** Moves a ball to its goal. It slows down, and arrives in its last tick. */
function stepHeld(piece: Piece) {
  if (piece.ticks > 0) lerpTo(piece.entity.pos, piece.goal, 2 / (1 + piece.ticks--))
}

function stepFired({ grid, offset, topBar }: FieldState, piece: Piece) {
  const { ball, entity } = piece
  const { world } = entity
  const [x, y, z] = ball.getPos(entity.pos)
  piece.ticks = ball.getSpeed() > 0 ? 0 : piece.ticks + 1
  if (x > LOST.x || z < LOST.z || piece.ticks >= LOST.ticks) {
    ball.signAsDead()
    notify(world.context, 'OnShootBallDrop', world.game.OnShootBallDrop, world.game)
  } else if (topBar && x < grid.xOf(0) + offset) {
    // The field has moved away from the bar, so its first line is the ceiling now.
    world.field.listener?.contact(entity.body, topBar.body, x - entity.radius, y, z, 1, 0, 0)
  }
}

function stepPlaced(field: FieldState, piece: Piece) {
  const { grid } = field
  const dx = grid.xOf(piece.line) - piece.x
  const dy = grid.yOf(piece) - piece.y
  const way = Math.sqrt(dx * dx + dy * dy)
  const share = way < ARRIVED ? 1 : Math.min(GLIDE, GLIDE_LIMIT / way)
  piece.x += dx * share
  piece.y += dy * share
  showPlaced(field, piece)
}

/** Brings a ball in a cell, and its body, to where the field has it. */
export function showPlaced(field: FieldState, piece: Piece) {
  const { entity } = piece
  const moved = follow(field, piece)
  const { solid_x } = field.grid.def
  if (solid_x === undefined || entity.pos[0] < solid_x) removeBody(entity)
  else if (moved || entity.body < 0) {
    commitEntity(entity)
    if (entity.body >= 0) physics.drive(entity.world.field, entity.body, entity.pos)
  }
}

/** Puts a ball where the field has it; true when it has moved. */
function follow({ grid, offset }: FieldState, { entity, x, y }: Piece): boolean {
  const { pos } = entity
  const moved = pos[0] !== x + offset || pos[1] !== y
  pos[0] = x + offset
  pos[1] = y
  entity.shown = pos[0] >= grid.def.shown_x
  return moved
}

function stepPopping(field: FieldState, piece: Piece) {
  const { ball, entity } = piece
  follow(field, piece)
  piece.ticks--
  if (piece.ticks === POP_TICKS && entity.shown) burst(field, entity)
  entity.tint[3] = Math.min(1, piece.ticks / POP_TICKS)
  if (piece.ticks <= 0) ball.signAsDead()
}

function burst({ grid }: FieldState, { node, world, pos }: Entity) {
  const { pop_effect = '', pop_audio = '' } = grid.def
  node?.newAni({ type: 'tmfx', mode: 'scale' }).startAni(1, POP_SCALE, POP_TICKS)
  world.effects.addEffect(world.effects.getEffectDef(pop_effect), pos, pos)
  playSound(world, world.soundNames.get(pop_audio) ?? -1, FULL_VOLUME)
}

function stepFalling(field: FieldState, piece: Piece) {
  const ticks = ++piece.ticks
  // Neighbours start a little apart and spread, so that they do not fall as one block.
  const scatter = ((piece.col * 7 + piece.line * 3) % 5) / 2 - 1
  piece.x += FALL_ACCELERATION * (ticks + 2 * scatter)
  piece.y += 0.02 * scatter
  follow(field, piece)
  piece.entity.tint[3] = 1 - (ticks / FALL_TICKS) ** 3
  if (ticks >= FALL_TICKS) piece.ball.signAsDead()
}
