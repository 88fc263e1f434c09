import type { V3 } from '#host/scene/types.ts'
import { SoloLogic } from '../solo/soloLogic.ts'
import type { MiniGameRules } from '../story/miniGameStage.ts'
import type { PuzzleRule, PuzzleStage } from './puzzleStage.ts'

/** Base of the rules of the puzzles: games for one without a cue ball, turns or pockets. */
export abstract class PuzzleLogic extends SoloLogic implements MiniGameRules {
  declare listener: PuzzleStage | null
  gameEnd: 0 | 1 | 2 = 0
  readonly curBallDropped = 0

  protected get rule(): PuzzleRule {
    return this.listener?.rule ?? {}
  }
  protected abstract override layTable(): void
  override initRound0() {
    this.layTable()
    this.curState = 0
    this.begin({ tabMaxX: 42, showLine: 1 })
  }
  override logAimStart() {}

  /** A random whole number below `count`. It uses no seed, so that no two games are alike. */
  protected draw(count: number) {
    return Math.floor(this.page.tqz.random() * count)
  }
  /** Calls `step` after some ticks, unless the game has closed by then. */
  protected after(ticks: number, step: () => void) {
    this.ixo.ixoForm.setFrameout(ticks, step, this)
  }
  /** Id of an effect in the scene. */
  protected effect({ name }: { name: string }) {
    return this.gameEnv.effects.getEffectDef(name)
  }
  protected playEffect(def: { name: string }, from: V3, to = from) {
    this.gameEnv.effects.addEffect(this.effect(def), from, to)
  }
}
