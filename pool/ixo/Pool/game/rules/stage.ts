import type { Quat, V3 } from '#host/scene/types.ts'
import type { HitType, RuleLogic, ShotLog } from './types.ts'

/** Where a stage wants a ball: at a point, or anywhere in a rectangle. */
export interface SpotVO {
  pos?: V3
  /** Largest random distance from `pos`. Without `pos`, any value above 0 asks for a free place. */
  rndPos?: number
  minX?: number
  minY?: number
  posW?: number
  posH?: number
}

/** The part of a game's rule that the logic reads. */
export interface StageRule {
  /** Strength of the computer; 0 for two people. */
  ai?: number
  /** How far the computer may miss its aim, radians. */
  dizzy?: number
  codeName?: string
  /** Places of the balls, by their numbers. */
  balls?: readonly (SpotVO | null | undefined)[]
  initBalls?: readonly (SpotVO | null | undefined)[]
  seed?: number
  lgcState?: number
  user_hit_type?: HitType
  ai_hit_type?: HitType
  /** State after the break, whatever the break has led to. The two types that follow come with it. */
  breakHitState?: number
  breakUserType?: HitType
  breakAIType?: HitType
}

/** What a listener says of a shot: `legal` 0 makes it a foul, `endGame` 1 ends the game. */
export interface Checker {
  legal: 0 | 1
  endGame: 0 | 1
}

/** Callbacks through which a start record follows the game. */
export interface LogicListener {
  rule?: StageRule | null
  /** The rules of the game it listens to. */
  logic?: RuleLogic
  /** An 8 that is potted too early is put back on the table, and the game goes on. */
  keep8Ball?: 0 | 1
  startCheckLog?(logic: RuleLogic, logs: readonly ShotLog[], checker: Checker): void
  checkLog?(logic: RuleLogic, log: ShotLog, checker: Checker): void
  /** Called when the turn passes to player 0 after a shot without a foul; `OnAITurn` when it passes to player 1. */
  OnUserTurn?(): void
  OnAITurn?(): void
  /** Called when player 0 has potted a ball and goes on; `OnAIDrop` when player 1 has. */
  OnUserDrop?(score?: number): void
  OnAIDrop?(): void
  OnUserFoul?(): void
  OnAIFoul?(): void
  /** Called when both players have got their groups. `type` is that of player 0. */
  OnHitType?(logic: RuleLogic, type: HitType): void
}

/** A table as editors and lessons store it. */
export interface LayoutVO {
  balls?: { ballId: number; pos: V3; rotq?: Quat }[]
  coins?: { coinId: number; pos: V3; rotq?: Quat }[]
}
