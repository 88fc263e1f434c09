/*
 * Turns the contacts reported during a shot into log entries timed from the stroke, and keeps the
 * flags on each ball that stop a second pocket or floor entry. A potted ball passes through here
 * twice, first at the pocket and then at the floor, where `comesBack` decides whether an object
 * ball stays in play. Kinds other than cushion, ball, pocket and floor are ignored.
 */
import type { Placed } from '#host/scene/types.ts'
import { type ContactKind, Log } from './log.ts'
import type { Logic } from './logic.ts'
import type { Ball } from './types.ts'

/** Steps within which a ball that stays at a cushion counts as touching it once. */
const SAME_TOUCH = 3

/** Writes the collisions of a running shot into the rules' log, and marks the balls that leave the table. */
export class ContactRecorder {
  constructor(private readonly logic: Logic) {}

  add(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    const ball = obj1 as Ball
    const time = this.logic.gameEnv.game.getTimer() - this.logic.shootTime
    if (kind === Log.cushion) this.#touchCushion(ball, time)
    else if (kind === Log.ball) {
      const other = obj2 as Ball
      this.logic.shootLogs.push({
        log: Log.ball,
        ball1: ball.ballIdx,
        ball2: other.ballIdx,
        speed1: ball.getSpeed(),
        speed2: other.getSpeed(),
        time,
      })
    } else if (kind === Log.pocket && !ball.dropped) this.#enterPocket(ball, time)
    else if (kind === Log.floor && !ball.floored) this.#reachFloor(ball, time)
  }

  #touchCushion(ball: Ball, time: number) {
    if (time - ball.wallCldTime > SAME_TOUCH)
      this.logic.shootLogs.push({
        log: Log.cushion,
        ball: ball.ballIdx,
        speed: ball.getSpeed(),
        pos: ball.getPos(),
        time,
      })
    // Renewed for unlogged touches too, so a ball rolling along the cushion stays one touch:
    // contacts at steps 10, 12, 14 and 18 give entries at 10 and 18 only.
    ball.wallCldTime = time
  }

  #enterPocket(ball: Ball, time: number) {
    const speed = ball.getSpeed()
    ball.dropSpeed = speed
    ball.dropped = 1
    this.logic.shootLogs.push({ log: Log.pocket, ball: ball.ballIdx, speed, pos: ball.getPos(), time })
    this.logic.ixo.uiGameUI.ballDroped(ball.ballIdx)
  }

  #reachFloor(ball: Ball, time: number) {
    const { ballIdx } = ball
    const record = { log: Log.floor, ball: ballIdx, time } as const
    this.logic.shootLogs.push(record)
    if (ballIdx === 0) {
      if (!ball.dropped) {
        this.logic.page.tqz.DBOut('Cue on floor without hole drop!')
        this.logic.shootLogs.push({ ...record })
      }
      ball.startPlace()
    } else if (this.logic.comesBack(ballIdx, !!ball.dropped, this.logic.curPlayer.hitBallType)) {
      ball.setSimStop(1)
      ball.startTest()
    } else {
      ball.signAsDead()
      ball.deadOut = 1
      // A potted ball was already reported to the screen by `#enterPocket`.
      if (!ball.dropped) this.logic.ixo.uiGameUI.ballDroped(ballIdx)
    }
    // Set last, because the branches above still ask whether the ball came through a pocket. From
    // here on a ball that jumped off counts as dropped too.
    ball.dropped = ball.floored = 1
  }
}
