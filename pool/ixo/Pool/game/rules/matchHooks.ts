import type { Bages } from './types.ts'

/** The start of a turn to which an undo can lead back. Rules keep more in it. */
export interface UndoPoint {
  placeCue?: 0 | 1
  pickUpCue?: 0 | 1
}

/** What game screens, the result and the badges ask of the rules. `Logic` has the defaults. */
export interface MatchHooks {
  /** Each player gets a group of balls, and a ball bar of his own. */
  readonly hasGroups: boolean
  /** The table has blue target balls in place of blocks. */
  readonly hasBlueBalls: boolean
  /** The balls in the ball bar that both players share. */
  barBalls(): number[]
  /** Score pop-ups for the judged shot, which follow the usual ones. */
  extraPopups(): string[]

  /** Whether a win earns the third star. The first is for the win, the second for a game without a foul. */
  earnsThirdStar(bages: Bages): boolean
  /** `maxCueScore` is the score of a break, and earns badges. */
  readonly countsBreaks: boolean
  /** Heading of a stage's result. Stages count from 1. */
  stageTitle(stage: number): string
  /** Number of won stages after which the player is offered push reminders. */
  readonly winsBeforeReminder: number

  /** The turn to which an undo leads, or null. `curUndoVO` is the start of the running turn. */
  undoVO: UndoPoint | null
  curUndoVO: UndoPoint | null
  /** Number of undos left, as the undo button shows it. */
  undoCount: number
  undoGame(): void
  /** For level designers on a desktop: the chat button undoes, a tap on a player calls `saveRoundToFile`. */
  readonly hasDesktopTools: boolean
  saveRoundToFile(): void
}
