import type { TextRun } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { StageInfo } from '../../story/defs.ts'

type Flag = 0 | 1

/** What the start records of all layout stages share: coin tables and snooker positions. */
export abstract class LayoutStageInfo<Rule extends object> implements StageInfo {
  abstract readonly mode: string
  /** Number of the campaign in usage events. */
  abstract readonly groupId: number
  /** The character who speaks in the game's menu. */
  readonly infoUser = 'Ch5'
  readonly hiScore = 1
  readonly showCoin = 1
  /** The conditions of the three stars. */
  protected abstract readonly starTips: readonly string[]
  protected readonly starTipAlpha: number = 1

  constructor(
    readonly codeName: string,
    readonly rule: Rule,
    protected readonly page: Page,
  ) {}

  /** A layout may mark itself as a lesson. Uncalled. */
  get demoMode(): unknown {
    return Reflect.get(this.rule, 'demo_mode') ?? null
  }

  abstract getWinStar(): [Flag, Flag]

  getStarInfo(): TextRun[] {
    return this.starTips.flatMap(tip => [
      {
        obj: { type: 'image', spl: 'images/uixs.spl', image: 'img40_stagestar' },
        ow: 32,
        oh: 36,
        dw: 36,
        ox: -5,
      },
      { t: `: ${tip}`, av: 1, l_end: 1, font_size: 36, color: [1, 1, 1, this.starTipAlpha] },
    ])
  }
}
