import type { StageInfoClass } from '../../story/defs.ts'
import { LayoutStageInfo } from './layoutStageInfo.ts'

const MAXIMUM = 147
/** Undos of a layout that names no number. */
const UNDOS = 3

/** What the stars ask of the 147 rules. */
interface Frame {
  playerScores: readonly number[]
  /** Undos that are left. */
  undoCount: number
  /** The undos were refilled. */
  hasResetUndo?: unknown
}

/** Start record class of a campaign of 147 positions; "147Edit" is the snooker editor's test play. */
export const snookerStageInfo = (groupId: number, mode: '147' | '147Edit' = '147') =>
  class extends LayoutStageInfo<{ undoCount?: number }> {
    readonly mode = mode
    readonly groupId = groupId
    protected readonly starTips = (['147星星条件1', '147星星条件2', '147星星条件3'] as const).map(
      key => this.page.cssLib.txt.storyGameTips[key],
    )
    /** Set by the game screen. */
    logic?: Frame

    getWinStar(): [0 | 1, 0 | 1] {
      const { logic } = this
      if (!logic) return [0, 0]
      const { undoCount = UNDOS } = this.rule
      const noUndo = undoCount > 0 && logic.undoCount >= undoCount && !logic.hasResetUndo
      return [logic.playerScores[0] >= MAXIMUM ? 1 : 0, noUndo ? 1 : 0]
    }
  } satisfies StageInfoClass
