import type { Handle, Page } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { GameState, Ixo } from '../ixo.ts'
import { type Ball, onTable, type RuleLogic } from '../rules/types.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import type { Point } from './vectors.ts'

/** A path counts as clear when at least this fraction of it is free. */
const FREE = 0.999

/**
 * A search of the computer. It does a small piece of work in each tick, so that the game goes on meanwhile, and hands
 * what it has found to the player that it works for.
 */
export class aiBase<P = unknown> {
  readonly gameEnv: GameEnv
  readonly appEnv: AppEnv
  readonly ixo: Ixo
  /**
   * Next step of the running phase, which returns 1 when the search is over. `azBall` is the index of the entry it
   * looks at.
   */
  phaseFunc: () => 0 | 1 = () => 1
  azBall = 0
  #timer: Handle = 0
  /** The state that was running when the search began. The search ends with it. */
  #state: GameState | null = null

  constructor(
    readonly logic: RuleLogic,
    readonly player: P,
  ) {
    this.gameEnv = logic.gameEnv
    this.ixo = logic.ixo
    this.appEnv = logic.gameEnv.appEnv
  }

  startAI() {}

  /** Begins the search in the next tick, and drops one that is still running. */
  protected start() {
    this.stop()
    this.#state = this.ixo.curState
    this.#goOn()
  }
  stop() {
    this.appEnv.form.clearTimeout(this.#timer)
  }
  #goOn() {
    this.#timer = this.appEnv.form.setFrameout(0, this.updateAI, this)
  }
  /** Does one step, unless the module was freed or its state has changed: then nobody waits for the result. */
  updateAI() {
    const { ixo } = this
    if (ixo.deadOut || ixo.curState !== this.#state) return
    if (!this.phaseFunc()) this.#goOn()
  }

  /** The next entry of the list that the running phase goes through. */
  protected next<T>(list: readonly T[]): T | undefined {
    return list[this.azBall++]
  }
  protected log(text: string, what?: unknown) {
    const { tqz } = this.ixo.page
    tqz.DBOut(what === undefined ? text : text + tqz.toJSON(what))
  }

  protected get ballSize() {
    return this.logic.ballSize || 1.1
  }
  protected ballsOf(numbers: readonly number[]): Ball[] {
    return numbers.map(n => this.logic.balls[n]).filter(onTable)
  }

  /** Ray test: fraction of the path that a ball rolls before it hits another ball, or also a cushion. */
  protected freeFraction(ball: Ball, from: Point, to: Point, cushions?: 'cushions') {
    const { DynamicObj, Static } = this.gameEnv.cldGrp
    return ball.rayTest(from, to, DynamicObj, cushions ? DynamicObj | Static : DynamicObj)
  }
  protected isFree(ball: Ball, from: Point, to: Point, cushions?: 'cushions') {
    return this.freeFraction(ball, from, to, cushions) > FREE
  }
  /** Excludes balls from ray tests while `test` runs. */
  protected ignoring<T>(balls: readonly Ball[], test: () => T): T {
    for (const ball of balls) ball.startTest()
    try {
      return test()
    } finally {
      for (const ball of balls) ball.endTest()
    }
  }
}

declare module '#host/types.ts' {
  interface Page {
    aiBase?: typeof aiBase
  }
}
export default (_ixo: Ixo, page: Page) => {
  page.aiBase ??= aiBase
}
