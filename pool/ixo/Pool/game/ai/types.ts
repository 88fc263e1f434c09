import type { HitType } from '../rules/types.ts'
import type { Point } from './vectors.ts'

/** Kinds of shots, in the order in which the computer looks for them. */
export type AimPhase = 'AimHole' | 'IdrtScore' | 'AimIdrt' | 'AimTouch' | 'AimReflect' | 'AimRnd'

/** Kinds of shots that a search may propose, beside direct pots and touches. */
export interface BotInfo {
  /** Combinations: the ball that is hit first pots another one. */
  idrt?: number
  /** Shots off one cushion. */
  rct?: number
}

/** A pocket that a ball can reach. */
export interface HoleVO {
  tgtBall: number
  /** Number of the pocket, 0 to 5. */
  hole: number
  /** The point to which the ball is rolled. `holeRng` and `holeDit` are the distance and the direction. */
  holePos: Point
  holeRng: number
  holeDit: Point
  score: number
  /** 1 when the ball runs straight into the mouth, below 0 when it comes from behind. */
  scoreDit: number
  scoreRng: number
  /** The ball lies in the pocket's mouth. */
  nearHole?: 1
}

/** A proposed aim. Fields that its kind of shot does not need are missing. */
export interface AimVO {
  /** The ball that is hit first; 0 for a stroke at random. */
  ball: number
  /** Direction of the cue ball. `aimAng` is the azimuth of a camera behind it. */
  aimDit: Point
  aimAng: number
  /** Distance that the stroke has to carry. */
  powRng: number
  score?: number

  /** Ball that a direct pot plays at. */
  tgtBall?: number
  /** Pocket of a pot. */
  hole?: number

  /** Factors of the score, and the positions it was computed from. */
  scoreHoleRng?: number
  scoreAng?: number
  /** Cosine of the cut. */
  hitDot?: number
  holeRng?: number
  holeDit?: Point
  cuePos?: Point
  ballPos?: Point
  hitRng?: number
  scoreHitRng?: number
  /** For a touch: 1 when the whole ball can be hit, else 0.5. */
  scoreClear?: number
}

/** A proposed place for the cue ball. */
export interface CuePosVO {
  cuePos: Point
  /** The ball that can be played from here; -1 for none in particular. */
  tgtBall: number
  /** The pocket for that ball; -1 for none. */
  hole: number
  score: number
  scoreDit: number
  scoreRng: number
  holeDit?: Point
  /** Position of the pocket. */
  pos?: Point
}

/** For whom a search works: the computer, a player with an adviser, or the table editor. */
export interface AimSeeker {
  readonly hitBallType: HitType
  /** `aims` is never empty, and begins with the best one. */
  setAIAim(aims: AimVO[], phase: AimPhase): void
}
export interface PlaceSeeker {
  readonly hitBallType: HitType
  /** `places` is never empty, and begins with the best one. */
  setAIPlace(places: CuePosVO[]): void
}

/** Where the running state lets the cue ball be placed. */
export interface PlaceBounds {
  tabMinX: number
  tabMaxX: number
  tabMinY: number
  tabMaxY: number
  /** Squared distance that the cue ball keeps from other balls. */
  testBallR2: number
}

/** A computer player that aims for the player when he asks. */
export interface Adviser {
  user: { userId: string; photo?: string }
  /** `useNum`: in how many turns it helps. `dizzy`: how far its aim may be off, radians. */
  def: BotInfo & { useNum: number; dizzy?: number }
  isResting?: 0 | 1
  /** 1 when the player has no adviser: then `storyUser` speaks instead. */
  isEmpty?: 0 | 1
  storyUser?: { pic: string; talk: string }
}
