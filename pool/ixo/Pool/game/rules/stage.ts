import type { Quat, V3 } from '#host/scene/types.ts'
import type { HitType, RuleLogic, ShotLog } from './types.ts'

/** Where a stage wants a ball: at a point, or anywhere in a rectangle. */
export interface SpotVO {
  pos?: V3
  /** How far from the point at most, or above 0 for any free spot. */
  rndPos?: number
  minX?: number
  minY?: number
  posW?: number
  posH?: number
}

/** The part of a game's rule that the logic reads. */
export interface StageRule {
  /** Strength of the computer; 0: two people. */
  ai?: number
  /** How far the computer may miss its aim, radians. */
  dizzy?: number
  codeName?: string
  /** By ball number. */
  balls?: readonly (SpotVO | null | undefined)[]
  initBalls?: readonly (SpotVO | null | undefined)[]
  seed?: number
  lgcState?: number
  user_hit_type?: HitType
  ai_hit_type?: HitType
  /** State and types after the break, whatever it led to. */
  breakHitState?: number
  breakUserType?: HitType
  breakAIType?: HitType
}

/** A listener's own verdict on a shot: `legal` 0 makes it a foul, `endGame` 1 ends the game. */
export interface Checker {
  legal: 0 | 1
  endGame: 0 | 1
}

/** Callbacks through which a start record follows the game. */
export interface LogicListener {
  rule?: StageRule | null
  /** The rules of the game it listens to. */
  logic?: RuleLogic
  /** An 8 that falls too early comes back. */
  keep8Ball?: 0 | 1
  startCheckLog?(logic: RuleLogic, logs: readonly ShotLog[], checker: Checker): void
  checkLog?(logic: RuleLogic, log: ShotLog, checker: Checker): void
  /** The turn passes to player 0, or to player 1, after a shot without a foul. */
  OnUserTurn?(): void
  OnAITurn?(): void
  /** Player 0, or player 1, has potted and goes on. */
  OnUserDrop?(score?: number): void
  OnAIDrop?(): void
  OnUserFoul?(): void
  OnAIFoul?(): void
  /** Both players have their groups; the type is player 0's. */
  OnHitType?(logic: RuleLogic, type: HitType): void
}

/** A table as editors and lessons keep it. */
export interface LayoutVO {
  balls?: { ballId: number; pos: V3; rotq?: Quat }[]
  coins?: { coinId: number; pos: V3; rotq?: Quat }[]
}
