import type { PlaceBounds } from './types.ts'
import type { Point } from './vectors.ts'

/** One step of the computer's turn. */
export type ComputerMove =
  | { op: 'cuePos'; pos: Point; placeEnd?: 1 }
  | { op: 'cuePosDone'; pos: Point }
  | { op: 'cueAim'; angZ: number; angY: number; dist: number }
  | { op: 'hitPowBegin'; type: 'key'; pow: 0 }
  /** Pull of the cue, 0 to 380, which stands for a stroke speed of 28. */
  | { op: 'hitPow'; type: 'fx'; pow: number }
  | { op: 'shootCue'; speed: Point; trq: Point }
  | { op: 'chooseHole' | 'chooseHoleDone'; hole: number }

/** The state that shows the computer's turn. */
export interface TurnState extends PlaceBounds {
  /** Azimuth of the aim. */
  camAngleZ: number
  /** While paused, the state takes no moves. */
  isPaused?: 0 | 1
  execMove(move: ComputerMove): void
}

/** An online match in which this device plays the other seat. */
export interface BotMatch {
  /** The lobby, with the chips of the player at this device. */
  ixoSys?: { chip: number } | null
  /** `time`: ms from the start of the round. */
  NT_SubmitMoveBOT(time: number, move: ComputerMove, gem: 0): void
}

/** Bounds for the point from which the cue ball is carried to its place, so that it stays over the cloth. */
const AROUND = { minX: 34, maxX: 66, minY: 42, maxY: 58 }
const FULL_SPEED = 28
const FULL_BAR = 380

/** Plans a whole turn at once, with the moves and pauses of a person. */
export class BotTurn {
  /** `time` is when the next move is made, ms from the start of the round. */
  constructor(
    readonly match: BotMatch,
    readonly random: () => number,
    public time = 1000,
  ) {}

  #submit(move: ComputerMove, time = this.time) {
    this.match.NT_SubmitMoveBOT(time, move, 0)
  }
  #wait(least: number, more: number) {
    this.time += least + Math.floor(more * this.random())
  }

  /** Carries the cue ball to its place, perhaps after a look at another one. */
  place(pos: Point, other?: Point) {
    const { random } = this
    if (random() > 0.5 && other) {
      this.#submit({ op: 'cuePos', pos: other })
      this.#wait(1000, 1000)
    }
    const { steps, dx, dy } = this.#approach(pos)
    for (let left = steps - 1; left >= 0; left--) {
      this.#submit({ op: 'cuePos', pos: [pos[0] + dx * left, pos[1] + dy * left, pos[2]] })
      this.#wait(300, 300)
    }
    this.time += 1000
    this.#submit({ op: 'cuePos', pos, placeEnd: 1 })
    this.#submit({ op: 'cuePosDone', pos })
  }
  #approach([x, y]: Point) {
    const { random } = this
    const { minX, maxX, minY, maxY } = AROUND
    for (let tries = 0; tries < 500; tries++) {
      const steps = Math.floor(2 + 5 * random())
      const angle = 2 * Math.PI * random()
      const step = 0.5 + 0.5 * random()
      const [dx, dy] = [Math.cos(angle) * step, Math.sin(angle) * step]
      const [farX, farY] = [x + dx * steps, y + dy * steps]
      if (farX >= minX && farX <= maxX && farY >= minY && farY <= maxY) return { steps, dx, dy }
    }
    return { steps: 2, dx: 0, dy: 0 }
  }

  /** Turns the aim from one angle to another. Without `exact` it ends only near it. */
  genAimMove(from: number, to: number, exact: 0 | 1) {
    const { random } = this
    const goal = exact ? to : to + 0.2 * random() - 0.1
    const angY = 0.6 + 0.5 * random()
    const endY = 0.6 + 0.5 * random()
    const moves = 2 + 3 * random()
    for (let i = 0; i < moves; i++) {
      const part = i / (moves - 1)
      this.#submit({
        op: 'cueAim',
        angZ: from + (goal - from) * part,
        angY: angY + (endY - angY) * part,
        dist: 27,
      })
      this.#wait(300, 100)
    }
  }

  /** Draws the cue back. */
  genAimPow(speed: number) {
    this.#submit({ op: 'hitPowBegin', type: 'key', pow: 0 })
    this.time += 20
    const moves = 2 + 3 * this.random()
    for (let i = 0; i < moves; i++) {
      const pow = Math.floor((((speed / (moves - 1)) * i) / FULL_SPEED) * FULL_BAR)
      this.#submit({ op: 'hitPow', type: 'fx', pow })
      this.#wait(100, 100)
    }
  }

  /** Brings the camera behind the final aim. */
  settle(angZ: number) {
    const angY = 0.7 + 0.2 * this.random()
    this.time += 500
    this.#submit({ op: 'cueAim', angZ, angY, dist: 10 + angY * 20 })
  }

  /** Strikes, and then calls the pocket if one must be called. */
  shoot(speed: Point, hole: number | null) {
    this.#wait(3500, 3000)
    this.#submit({ op: 'shootCue', speed, trq: [0, 0, 0] })
    if (hole === null) return
    this.#wait(1000, 1000)
    this.#submit({ op: 'chooseHole', hole })
    this.#wait(500, 500)
    this.#submit({ op: 'chooseHoleDone', hole })
  }
}
