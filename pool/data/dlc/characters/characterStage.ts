import type { Page } from '#host/types.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import type { StageRecord, StageScreen, Stars, TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { GameEnv } from '#pool/ixo/Pool/game/table/gameEnv.ts'
import { sayOne } from '../talk.ts'
import { sayOf } from './cast.ts'
import { lightFires } from './fire.ts'
import { type StarCondition, starInfo } from './starInfo.ts'

/** What wins a stage, and the conditions of its two other stars. */
export type StarPlan<Rules> = readonly [
  win: string,
  second: StarCondition<Rules>,
  third: StarCondition<Rules>,
]

/** Base of the start records of all stages with a character: his talk, the stars, the fire in the room. */
export abstract class CharacterStage<Rules extends RuleLogic> {
  /** Set by the game screen. */
  ui?: StageScreen
  logic?: Rules
  abstract readonly talks: NonNullable<StageRecord['talks']>
  /** Missing for a game without an end. */
  protected abstract readonly stars: StarPlan<Rules> | undefined

  /** Title of the campaign. */
  name: string

  constructor(protected readonly page: Page) {
    this.name = sayOf(page)('razad', 'razad', 'rurod')
  }

  getWinStar(): Stars {
    const { logic, ui } = this
    const [, second, third] = this.stars ?? []
    const flag = (star?: StarCondition<Rules>) => (logic && star?.isMet(logic, ui?.getTime() ?? 0) ? 1 : 0)
    return [flag(second), flag(third)]
  }
  getStarInfo(flags: readonly number[] = this.getWinStar()) {
    if (!this.stars) return null
    const [win, second, third] = this.stars
    return starInfo(sayOf(this.page), [win, second.text, third.text], flags)
  }

  showTalk(lines: TalkKey | readonly string[]) {
    sayOne(this, lines, this.page)
  }

  OnGameEnvLoaded(env: GameEnv) {
    lightFires(env)
  }
}
