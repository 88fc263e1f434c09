import type { V3 } from '#host/scene/types.ts'
import { PUSH, pushLogicOf } from '#pool/ixo/Pool/game/push/pushLogic.ts'
import type { Puzzle } from '../puzzles/fixture.ts'

/** A point at which the cue ball is to stop, or the number of a ball to pot. */
export type Step = readonly [x: number, y: number] | number

/** A push of speed v rolls a resting ball about `ROLL` × v² far. */
const ROLL = 3
/** How near to a point is near enough, and the pushes that a step may take. */
const NEAR = 1
const TRIES = 4

/** Plays a tap stage with a finger, one push from rest to rest. */
export class TapPlayer {
  constructor(readonly game: Puzzle) {}

  get logic() {
    return pushLogicOf(this.game.ixo)
  }
  distanceTo([x, y]: V3) {
    const [cueX, cueY] = this.logic.cueBall.getPos()
    return Math.hypot(x - cueX, y - cueY)
  }

  /** Taps behind the cue ball, so that it gains this speed towards a point. */
  push(to: V3, speed: number) {
    const [x, y] = this.logic.cueBall.getPos()
    const behind = (Math.min(speed, PUSH.most) / PUSH.perUnit + PUSH.deadZone) / this.distanceTo(to)
    this.game.tap([x - behind * (to[0] - x), y - behind * (to[1] - y)])
  }
  roll(to: V3, length = this.distanceTo(to)) {
    const { h, ixo, screen } = this.game
    this.push(to, Math.sqrt(length / ROLL))
    h.until(() => screen.gameOver || !ixo.gameEnv.simFeild.getMoveObjNum(), 60_000)
  }
  /** Hits the ball towards its nearest pocket, just hard enough. */
  #strike(ball: V3) {
    const away = ([x, y]: V3) => Math.hypot(x - ball[0], y - ball[1])
    const pocket = this.game.ixo.gameEnv.holePos.toSorted((a, b) => away(a) - away(b))[0]
    const way = away(pocket)
    // A ball in a pocket's mouth needs no exact line.
    const contact = way < 1 ? ball : [0, 1].map(i => ball[i] - (1.1 * (pocket[i] - ball[i])) / way)
    this.roll(contact, this.distanceTo(contact) + 2 * way + 2)
  }

  follow(route: readonly Step[]) {
    for (const step of route)
      for (let n = 0; n < TRIES && !this.game.screen.gameOver; n++) {
        const ball = typeof step === 'number' ? this.logic.balls[step] : null
        if (ball?.getPos && !ball.dropped) this.#strike(ball.getPos())
        else if (typeof step !== 'number' && this.distanceTo(step) > NEAR) this.roll(step)
      }
  }
}
