import { asPosition } from '#pool/ixo/Pool/game/snooker/saves.ts'
import { MAXIMUM, UNDOS } from '#pool/ixo/Pool/game/snooker/table.ts'
import type { AppTexts } from '#pool/txt/app.ts'
import type { StageInfoClass } from '../../story/defs.ts'
import { LayoutStageInfo } from './layoutStageInfo.ts'

/** What the conditions of the stars read of the 147 rules. */
interface Frame {
  playerScores: readonly number[]
  /** Undos that are left. */
  undoCount: number
  /** The undos were refilled. */
  hasResetUndo?: unknown
}

/** Start record class of a campaign of 147 positions; "147Edit" is the snooker editor's test play. */
export const snookerStageInfo = (
  groupId: number,
  mode: '147' | '147Edit' = '147',
  fixedTips?: AppTexts['storyGameTips'],
) =>
  class extends LayoutStageInfo<{ undoCount?: number }> {
    readonly mode = mode
    readonly groupId = groupId
    protected readonly starTips = (['147星星条件1', '147星星条件2', '147星星条件3'] as const).map(
      key => (fixedTips ?? this.page.cssLib.txt.storyGameTips)[key],
    )
    /** Set by the game screen. */
    logic?: Frame
    #saved: unknown = null

    /** The position to resume. One that is damaged counts as none. */
    get saved() {
      return this.#saved
    }
    set saved(position: unknown) {
      this.#saved = asPosition(position)
    }

    getWinStar(): [0 | 1, 0 | 1] {
      const { logic } = this
      if (!logic) return [0, 0]
      const { undoCount = UNDOS } = this.rule
      const noUndo = undoCount > 0 && logic.undoCount >= undoCount && !logic.hasResetUndo
      return [logic.playerScores[0] >= MAXIMUM ? 1 : 0, noUndo ? 1 : 0]
    }
  } satisfies StageInfoClass
