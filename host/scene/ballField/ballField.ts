/*
 * Keeps a grid of balls that scrolls as one along x, and offers scripts the calls to fill, query
 * and move it. Grid positions leave out the offset, which is added to show a ball and subtracted
 * to find a cell. Every tick, step moves the offset by a damped spring and then advances each
 * living field ball, in a cell or not. Balls enter cells through one private method, whether
 * scripts create them there or a shot lands. Queries store their result and return its size, and
 * scripts fetch the balls by index before the next query replaces them.
 */
import type { Entity } from '../entity.ts'
import { PlacedObject } from '../placed.ts'
import { TouchDispatcher } from '../touch.ts'
import type { Answer, FieldBall, Handler, Placed, PuzMap, PuzMapDef, V3 } from '../types.ts'
import { finiteNumber, readVec3 } from '../vectors.ts'
import type { World } from '../world.ts'
import { FieldBallObject, type Piece } from './fieldBall.ts'
import { type Cell, COLUMNS, Grid } from './grid.ts'
import { type FieldState, showPlaced, stepPiece } from './motion.ts'

type CellDef = { readonly def_id: number }

/** The offset is a damped spring; an impulse adds this share of its x to the speed. */
const SPRING = 0.02
const DAMPING = 0.85
const IMPULSE = 0.05
/**
 * Limit for speed and distance to the target together.
 */
const AT_REST = 1e-4
/** A point this near to a cell's centre means that cell. */
const REACH = 0.8
/** Only these colours form groups. */
const LAST_COLOUR = 7

/** Balls in lines of cells that scroll along the table: for the ball shooter and the pop grid. */
export class BallField implements PuzMap, FieldState {
  readonly grid: Grid<Piece>
  /**
   * Shift of all lines along x, in table units.
   */
  offset = 0
  topBar: Entity | null = null
  readonly #world: World
  #target = 0
  /**
   * Change of the offset in one tick.
   */
  #speed = 0
  /** The last line that has ever held a ball. */
  #lastLine = 0
  /** Result of the last query, which scripts read one by one. */
  #found: readonly Piece[] = []

  constructor(world: World, def: PuzMapDef) {
    this.#world = world
    this.grid = new Grid(def)
  }

  step() {
    // The offset has to move before the balls do, so that they follow this tick's value.
    this.#speed = (this.#speed + SPRING * (this.#target - this.offset)) * DAMPING
    this.offset += this.#speed
    // Both terms are needed: at a turning point the speed is almost zero while the target is still
    // far.
    if (Math.abs(this.#speed) + Math.abs(this.#target - this.offset) < AT_REST) {
      this.offset = this.#target
      this.#speed = 0
    }
    // Goes through the world's entities, not the grid, because held, fired, popping and falling
    // balls have no cell there.
    for (const { handle, dead } of this.#world.entities) {
      if (!dead && handle instanceof FieldBallObject) stepPiece(this, FieldBallObject.piece(handle, 'step'))
    }
  }
  /** From now on a ball moves with the field, starting from where it is. */
  anchor(piece: Piece) {
    // With the offset at -2.4, a ball seen at x 35.8 is stored as 38.2.
    const [x, y] = piece.ball.getPos()
    piece.x = x - this.offset
    piece.y = y
  }

  // ------------------------------------------------------------------------------------------------- cells

  addLineWithBalls(cells: readonly (CellDef | null)[]) {
    // Read before the line is added, so the count is the new line's index.
    const line = this.getLineNum()
    this.grid.addLine()
    cells.slice(0, COLUMNS).forEach((cell, col) => {
      if (cell) this.initBallAt(col, line, cell)
    })
  }
  getLineNum() {
    return this.grid.lines.length
  }
  getBallAt(col: number, line: number): FieldBall | null {
    return this.grid.at(col, line)?.ball ?? null
  }
  initBallAt(col: number, line: number, { def_id }: CellDef): FieldBall {
    if (!Number.isInteger(col) || !Number.isInteger(line) || col < 0 || col >= COLUMNS || line < 0)
      throw new Error(`initBallAt: the field has no column ${col} in line ${line}`)
    const { grid } = this
    const pos = [grid.xOf(line) + this.offset, grid.yOf({ col, line }), grid.def.ball_z]
    const ball = this.#world.game.getStage().addActiveObj<FieldBall>(def_id, pos, 0)
    // Must come before the new ball is placed, or it would find and kill that one. Coming after
    // the creation, it leaves the old ball in its cell if creating the new one throws.
    this.removeBallAt(col, line)
    this.#place(FieldBallObject.piece(ball, `initBallAt: object ${def_id}`), { col, line })
    return ball
  }
  removeBallAt(col: number, line: number) {
    // signAsDead itself takes the ball out of the grid.
    this.getBallAt(col, line)?.signAsDead()
  }
  #place(piece: Piece, cell: Cell) {
    // The piece needs its column and line first, since grid.put gets nothing but the piece.
    Object.assign(piece, cell)
    piece.phase = 'placed'
    piece.ball.setSimStop(1)
    this.anchor(piece)
    this.grid.put(piece)
    // Only grows, so removing balls does not raise the floor that startHoverDrop settles to.
    this.#lastLine = Math.max(this.#lastLine, cell.line)
    showPlaced(this, piece)
  }

  #cellAt(x: number, y: number) {
    return this.grid.cellAt(
      finiteNumber(x, 'ball field: x') - this.offset,
      finiteNumber(y, 'ball field: y'),
      REACH,
    )
  }
  getBallAtPos(x: number, y: number) {
    const cell = this.#cellAt(x, y)
    return cell && this.getBallAt(cell.col, cell.line)
  }
  initBallAtPos(x: number, y: number, def: CellDef) {
    const cell = this.#cellAt(x, y)
    return cell && this.initBallAt(cell.col, cell.line, def)
  }
  removeBallAtPos(x: number, y: number) {
    this.getBallAtPos(x, y)?.signAsDead()
  }

  addBall(ball: FieldBall) {
    const piece = FieldBallObject.piece(ball, 'addBall')
    // A repeated call for the same ball does nothing, because its phase is placed after the first.
    if (piece.entity.dead || (piece.phase !== 'fired' && piece.phase !== 'held')) return
    const pos = ball.getPos()
    const cell = this.grid.landingCell(pos[0] - this.offset, pos[1])
    // Without a free landing cell the ball keeps its phase and simply goes on.
    if (!cell) return
    // Makes the body immovable.
    ball.setPos(pos)
    this.#place(piece, cell)
  }
  startHoverDrop() {
    this.grid.settle(this.#lastLine)
  }

  // ------------------------------------------------------------------------------------------------ offset

  setCurPos(pos: number) {
    // Leaves the target alone, so the spring pulls back from the next tick unless setTgtPos is
    // called as well.
    this.offset = finiteNumber(pos, 'setCurPos')
    this.#speed = 0
    for (const piece of this.grid.all()) showPlaced(this, piece)
  }
  setTgtPos(pos: number) {
    this.#target = finiteNumber(pos, 'setTgtPos')
  }
  getTgtPos() {
    return this.#target
  }
  applySpeed(speed: V3) {
    // Only x counts: a speed of -3.5 adds -0.175 to the field's speed.
    this.#speed += IMPULSE * readVec3([], speed, 'applySpeed')[0]
  }

  // ----------------------------------------------------------------------------------------------- queries

  checkPopAt(ball: FieldBall) {
    const piece = FieldBallObject.piece(ball, 'checkPopAt')
    const colour = ball.puz_color
    // A ball that has left the grid keeps its old column and line, so the cell must still hold
    // this very piece. Otherwise the search starts from nothing, the stored result becomes empty
    // and 0 is returned.
    const counts = this.grid.at(piece.col, piece.line) === piece && colour >= 1 && colour <= LAST_COLOUR
    const group = this.grid.flood(counts ? [piece] : [], other => other.ball.puz_color === colour)
    // Steps from the ball asked about; a direct neighbour gets 1.
    for (const [member, steps] of group) member.ball.popDeep = steps
    return this.#keep([...group.keys()])
  }
  checkHover() {
    return this.#keep(this.grid.loose())
  }
  getBallsByRange(x: number, y: number, range: number) {
    // Compares real table positions, offset included, and ignores height; a ball exactly at the
    // range counts.
    const isNear = ({ entity: { pos } }: Piece) => (pos[0] - x) ** 2 + (pos[1] - y) ** 2 <= range * range
    return this.#keep(this.grid.all().filter(isNear))
  }
  #keep(found: readonly Piece[]) {
    this.#found = found
    return found.length
  }
  getPopBallAt(index: number): FieldBall {
    const piece = this.#found[index]
    if (!piece)
      throw new Error(`getPopBallAt: the last query found ${this.#found.length} balls, no ball ${index}`)
    return piece.ball
  }
  getMaxBallPos() {
    // Emptied lines at the end are skipped.
    const line = this.grid.lines.findLastIndex(cells => cells.some(piece => piece))
    // Uses the target, not the present offset, and so tells where the last line will come to rest:
    // 38.2 - 2.4 = 35.8. An empty field gives 0.
    return line < 0 ? 0 : this.grid.xOf(line) + this.#target
  }

  setTopBarObj(obj: Placed) {
    this.topBar = PlacedObject.of(obj, 'setTopBarObj')
  }
  setOnGndEvent<T>(fn: Handler<T, [msg: number, x: number, y: number], Answer>, obj?: T) {
    // Without a handler null is passed on, since a wrapper around it would throw at the first
    // touch.
    TouchDispatcher.intercept(this.#world.touch, fn ? (msg, x, y) => fn.call(obj as T, msg, x, y) : null)
  }
}
