import type { Page } from '#host/types.ts'
import type { MiniGameRules, MiniGameStage, MiniGameUI } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import type { StageInfo } from '../../story/defs.ts'
import { endTalks, type Host, hostUser, sayOf } from '../characters/cast.ts'
import { CharacterStage, type StarPlan } from '../characters/characterStage.ts'

type Flag = 0 | 1

/** What differs between mini-game stages, in the player's language. */
export interface MiniStagePlan<Rule> {
  codeName: string
  mode: string
  host: Host
  rule: Rule
  /** What wins the stage, and the conditions of the two other stars; none for a game without an end. */
  stars?: StarPlan<MiniGameRules>
  /** What the character says, beside his two lines at the end. */
  talks?: MiniGameStage['talks']
  /** 0: the game keeps no best score. */
  hiScore?: Flag
  showTime?: Flag
  showCoin?: 0 | 1 | 2
  /** The stage ends when this many balls have dropped. */
  overBallNum?: number
  overCoinNum?: number
  /** A foul does not lose the stage. */
  forgivesFouls?: boolean
}

/** ms from the event that ends a stage to its result. */
export const END_DELAY = 1000

/** The start record of a mini-game stage. It keeps nothing of a game, so it can be played again. */
export class MiniStage<Rule extends MiniGameStage['rule']>
  extends CharacterStage<MiniGameRules>
  implements MiniGameStage, StageInfo
{
  readonly codeName: string
  readonly mode: string
  readonly rule: Rule
  readonly aiUser
  readonly infoUser: string
  readonly talks: NonNullable<MiniGameStage['talks']>
  readonly showTime
  readonly showCoin
  readonly hiScore: Flag
  readonly exStarInfo: Flag
  protected readonly stars
  declare ui?: MiniGameUI

  constructor(
    page: Page,
    protected readonly plan: MiniStagePlan<Rule>,
  ) {
    super(page)
    this.stars = plan.stars
    this.codeName = plan.codeName
    this.mode = plan.mode
    this.rule = plan.rule
    this.aiUser = hostUser(page, plan.host)
    this.infoUser = this.aiUser.userId
    this.hiScore = plan.hiScore ?? 1
    this.showTime = plan.showTime
    this.showCoin = plan.showCoin
    this.exStarInfo = plan.stars ? 1 : 0
    this.talks = {
      ...endTalks(sayOf(page)),
      ...plan.talks,
    }
  }

  OnUserFoul() {
    if (!this.plan.forgivesFouls) this.endSoon(true)
  }
  OnUserDrop() {
    this.#endAt(this.plan.overBallNum, this.logic?.curBallDropped)
  }
  OnUserCoin() {
    this.#endAt(this.plan.overCoinNum, this.logic?.curCoin)
  }
  #endAt(limit = 0, count = 0) {
    if (limit > 0 && count >= limit) this.endSoon(false)
  }
  protected endSoon(lost: boolean) {
    const { ui } = this
    ui?.ixo.ixoForm.setTimeout(END_DELAY, () => ui.showOverState({}, lost, lost), this)
  }
}
