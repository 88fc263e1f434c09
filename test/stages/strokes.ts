/*
 * Makes up random strokes for the line searches and derives new ones from those that did well.
 * Both ways end in `#allowed`, which bends a stroke to the stage's aim rule and rounds its
 * numbers. Chance comes only from the `random` passed in, so a seeded source gives the same
 * strokes again.
 */
import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import { LOWEST, STEEPEST_JUMP } from '#pool/ixo/Pool/ui/aim/steering.ts'
import type { CueStroke } from '../table/shotRun.ts'
import { POCKETS, type Point } from './bareTable.ts'

const WEAKEST = 0.08
/**
 * Distance between the centres of two touching balls.
 */
const BALL = 1.1

const round = (n: number, digits: number) => Number(n.toFixed(digits))
const clamp = (n: number, min: number, max: number) => Math.min(max, Math.max(min, n))
const angleTo = (from: Point, to: Point) => Math.atan2(to[1] - from[1], to[0] - from[0])

/** Invents strokes within what a stage lets a player do. */
export class Strokes {
  constructor(
    readonly rule: AimRule,
    readonly random: () => number,
    /** Jumps are tried only where something is in the way. */
    readonly hasObstacles: boolean,
  ) {}

  #pick<T>(list: readonly T[]) {
    return list[Math.floor(this.random() * list.length)]
  }
  /** From -1 to 1, mostly near 0. */
  #noise() {
    return this.random() + this.random() - 1
  }

  /** Mostly an attempt at a pot; else any hit on a ball, or any direction. */
  invent(cue: Point, targets: readonly Point[]): CueStroke {
    const { random } = this
    const ball = this.#pick(targets)
    const kind = random()
    // Points from the pocket through the ball to its far side: with the pocket at (66, 50) and the
    // ball at (50, 50) the contact is (48.9, 50).
    const away =
      kind < 0.5 ? angleTo(this.#pick(POCKETS), ball) + 0.03 * this.#noise() : 2 * Math.PI * random()
    const contact: Point = [ball[0] + BALL * Math.cos(away), ball[1] + BALL * Math.sin(away)]
    return this.#allowed({
      angle: kind < 0.8 ? angleTo(cue, contact) : away,
      power: WEAKEST + random(),
      ...(random() < 0.6 && { spin: [this.#noise(), 2 * random() - 1] }),
      ...(this.hasObstacles && random() < 0.4 && { elevation: LOWEST + random() * (STEEPEST_JUMP - LOWEST) }),
    })
  }

  /** Changes some of its numbers, by a little or a lot. */
  vary({ angle, power, spin: [x, y] = [0, 0], elevation }: CueStroke): CueStroke {
    // Runs from 1 down to 0.03, evenly over the orders of size: a draw of 0.5 gives about 0.17, so
    // power then moves by 0.1 at most.
    const scale = 0.03 ** this.random()
    const change = (most: number) => (this.random() < 0.6 ? most * scale * this.#noise() : 0)
    return this.#allowed({
      angle: angle + change(0.08),
      power: power + change(0.6),
      spin: [x + change(1.2), y + change(1.2)],
      ...(elevation && { elevation: elevation + change(0.4) }),
    })
  }

  #allowed({ angle, power, spin, elevation }: CueStroke): CueStroke {
    const { powerGuide, lockJump, lockSpin, cuePosGuide } = this.rule
    const stroke = { angle: round(angle, 5), power: powerGuide || round(clamp(power, WEAKEST, 1), 3) }
    // A jump goes first and drops any spin.
    if (elevation && !lockJump)
      return { ...stroke, elevation: round(clamp(elevation, LOWEST, STEEPEST_JUMP), 3) }
    if (Array.isArray(cuePosGuide)) return { ...stroke, spin: [cuePosGuide[0], cuePosGuide[1]] }
    if (!spin || lockSpin) return stroke
    // Keeps the spin within a circle of 1, with 0.01 to spare for rounding: (1, 1) becomes (0.7,
    // 0.7).
    const size = Math.max(1, Math.hypot(...spin) + 0.01)
    return { ...stroke, spin: [round(spin[0] / size, 2), round(spin[1] / size, 2)] }
  }
}
