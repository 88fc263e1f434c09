import type { HitType } from '../rules/types.ts'
import type { Point } from './vectors.ts'

/** Kinds of shots, in the order in which the computer looks for them. */
export type AimPhase = 'AimHole' | 'IdrtScore' | 'AimIdrt' | 'AimTouch' | 'AimReflect' | 'AimRnd'

/** Which shots a search may propose besides the plain ones. */
export interface BotInfo {
  /** The ball that is met first pots another one. */
  idrt?: number
  /** Off one cushion. */
  rct?: number
}

/** A pocket that a ball can reach. */
export interface HoleVO {
  tgtBall: number
  /** 0 to 5 */
  hole: number
  /** The point that the ball is rolled to, how far it is, and the direction. */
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

/** A proposed aim. What only some kinds of shots have may be missing. */
export interface AimVO {
  /** The ball that is met first; 0 for a stroke at nothing. */
  ball: number
  /** Direction of the cue ball, and the azimuth of a camera behind it. */
  aimDit: Point
  aimAng: number
  /** How far the stroke has to carry. */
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
  /** Of a touch: 1 when all of the ball can be met, else 0.5. */
  scoreClear?: number
}

/** A proposed place for the cue ball. */
export interface CuePosVO {
  cuePos: Point
  /** The ball that it is to play at, -1 for none in particular. */
  tgtBall: number
  /** Its pocket, -1 for none. */
  hole: number
  score: number
  scoreDit: number
  scoreRng: number
  holeDit?: Point
  /** The pocket's place. */
  pos?: Point
}

/** For whom a search works: the computer, a player with an adviser, or the table editor. */
export interface AimSeeker {
  readonly hitBallType: HitType
  /** Best first, never empty. */
  setAIAim(aims: AimVO[], phase: AimPhase): void
}
export interface PlaceSeeker {
  readonly hitBallType: HitType
  /** Best first, never empty. */
  setAIPlace(places: CuePosVO[]): void
}

/** Where the running state lets the cue ball be placed. */
export interface PlaceBounds {
  tabMinX: number
  tabMaxX: number
  tabMinY: number
  tabMaxY: number
  /** Squared distance that it keeps from other balls. */
  testBallR2: number
}

/** A computer player that aims for the player when he asks. */
export interface Adviser {
  user: { userId: string; photo?: string }
  /** `useNum`: in how many turns it helps. `dizzy`: how far its aim may be off, radians. */
  def: BotInfo & { useNum: number; dizzy?: number }
  isResting?: 0 | 1
  /** Nobody is engaged: `storyUser` speaks instead. */
  isEmpty?: 0 | 1
  storyUser?: { pic: string; talk: string }
}
