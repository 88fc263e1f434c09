import type { Bages } from './types.ts'

/** How the turn began to which an undo leads back. Rules keep more in it. */
export interface UndoPoint {
  placeCue?: 0 | 1
  pickUpCue?: 0 | 1
}

/** What game screens, the result and the badges ask of the rules. `Logic` has the defaults. */
export interface MatchHooks {
  /** Players get a group of balls each, and with it a ball bar of their own. */
  readonly hasGroups: boolean
  /** The table has blue target balls in place of blocks. */
  readonly hasBlueBalls: boolean
  /** The balls in the bar that both players share. */
  barBalls(): number[]
  /** Score pop-ups of the judged shot that follow the usual ones. */
  extraPopups(): string[]

  /** A win gives the first star, no foul the second. */
  earnsThirdStar(bages: Bages): boolean
  /** `maxCueScore` is the score of a break, and earns badges. */
  readonly countsBreaks: boolean
  /** Heading of the result of a stage, counted from 1. */
  stageTitle(stage: number): string
  /** Won stages after which the player is offered push reminders. */
  readonly winsBeforeReminder: number

  /** Where an undo leads, and the start of the running turn; null where there is no undo. */
  undoVO: UndoPoint | null
  curUndoVO: UndoPoint | null
  /** Shown on the undo button. */
  undoCount: number
  undoGame(): void
  /** For level designers on a desktop: the chat button undoes, a tap on a player calls `saveRoundToFile`. */
  readonly hasDesktopTools: boolean
  saveRoundToFile(): void
}
