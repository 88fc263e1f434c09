import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { PlayedMove } from '../../game/moves.ts'
import { freeSpot } from '../../game/rules/spots.ts'
import { onTable } from '../../game/rules/types.ts'
import { showPlayedLine } from './line.ts'
import { stAimRP } from './stAimRP.ts'

/** Area outside of which a cue ball is ignored. Within it, the ball is moved to where it may lie in this turn. */
const REACH = { minX: 32, maxX: 68, minY: 40, maxY: 60 }
/** Radius of a pool ball, which this state uses for all games. */
const RADIUS = 0.55

/** An older state to watch a turn. It starts no computer player, and does not support snooker. No screen enters it. */
class stAimOB extends stAimRP {
  override readonly name = 'stAimOB'
  protected override readonly startsComputer = false
  protected override readonly keepsSafeArea = false

  protected override get showsLiveMoves() {
    return true
  }
  /** Waits for the stroke in the round's list of moves, and then plays it without the shooter's aim line. */
  override execFXMove(move: PlayedMove) {
    if (move.op !== 'shootCue') super.execFXMove(move)
  }
  protected override shoot(move: PlayedMove) {
    super.shoot({ ...move, gostVO: null })
  }
  override OnTestRayEvent(hit: Placed) {
    showPlayedLine(this, hit, true)
  }

  get #others() {
    return this.logic.balls.slice(1).flatMap(ball => (onTable(ball) ? [ball.getPos()] : []))
  }
  override checkCuePos([px, py]: V3): 0 | 1 {
    const { placing } = this
    if (px < REACH.minX || px > REACH.maxX || py < REACH.minY || py > REACH.maxY) return 0
    const x = Math.min(Math.max(px, placing.minX), placing.maxX)
    const y = Math.min(Math.max(py, placing.minY), placing.maxY)
    if (this.#others.some(([bx, by]) => Math.hypot(bx - x, by - y) < 2 * RADIUS)) return 0
    this.cueBall.placeAt([x, y, RADIUS])
    placing.moved = true
    return 1
  }
  protected override pickUpCue() {
    const { cueBall, logic } = this
    const { minX, maxX, minY, maxY } = this.placing
    const area = { x: minX, y: minY, w: maxX - minX, h: maxY - minY }
    cueBall.startPlace()
    this.checkCuePos(freeSpot(() => logic.random(), area, this.#others, 2 * RADIUS))
    cueBall.endPlace()
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stAimOB: stAimOB
  }
}
export default (ixo: Ixo) => ixo.addState('stAimOB', new stAimOB(ixo))
