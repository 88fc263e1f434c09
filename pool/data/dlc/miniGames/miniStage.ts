import type { Page } from '#host/types.ts'
import type { MiniGameRules, MiniGameStage, MiniGameUI } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import type { TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { GameEnv } from '#pool/ixo/Pool/game/table/gameEnv.ts'
import type { Say } from '#pool/txt/language.ts'
import type { StageInfo } from '../../story/defs.ts'
import { type Host, hostUser, sayOf } from '../characters/cast.ts'
import { lightFires } from '../characters/fire.ts'
import { starInfo } from '../characters/starInfo.ts'

type Flag = 0 | 1

export interface StarCondition {
  text: string
  /** `time`: the stage's clock, ms. */
  isMet(logic: MiniGameRules, time: number): boolean
}

/** What tells one mini-game stage from another, in the player's language. */
export interface MiniStagePlan<Rule> {
  codeName: string
  mode: string
  host: Host
  rule: Rule
  /** What wins the stage, and the conditions of the two other stars; none for a game without an end. */
  stars?: readonly [win: string, second: StarCondition, third: StarCondition]
  /** Beside the two lines of the end. */
  talks?: MiniGameStage['talks']
  showTime?: Flag
  showCoin?: 0 | 1 | 2
  /** The stage ends when so many balls have dropped, or coins were taken. */
  overBallNum?: number
  overCoinNum?: number
}

/** ms from the event that ends a stage to its result. */
const END_DELAY = 1000

export const scoreStar = (t: Say, least: number): StarCondition => ({
  text: t(`玩家得分不少于${least}分。`, `Get a ${least} or even higher score.`, `玩家得分不少於${least}分。`),
  isMet: logic => logic.curScore >= least,
})
/** The last second counts whole, as the clock shows it. */
export const timeStar = (t: Say, seconds: number): StarCondition => ({
  text: t(
    `总计用时不超过${seconds}秒。`,
    `Finish the game in ${seconds} seconds.`,
    `總計用時不超過${seconds}秒。`,
  ),
  isMet: (_, time) => time < (seconds + 1) * 1000,
})

/** The start record of a mini-game stage. It keeps nothing of a game, so it can be played again. */
export class MiniStage<Rule extends MiniGameStage['rule']> implements MiniGameStage, StageInfo {
  readonly codeName: string
  readonly mode: string
  readonly rule: Rule
  readonly aiUser
  readonly infoUser: string
  readonly talks: NonNullable<MiniGameStage['talks']>
  readonly showTime
  readonly showCoin
  readonly hiScore = 1
  readonly exStarInfo: Flag
  ui?: MiniGameUI
  logic?: MiniGameRules

  constructor(
    protected readonly page: Page,
    protected readonly plan: MiniStagePlan<Rule>,
  ) {
    const t = sayOf(page)
    this.codeName = plan.codeName
    this.mode = plan.mode
    this.rule = plan.rule
    this.aiUser = hostUser(page, plan.host)
    this.infoUser = this.aiUser.userId
    this.showTime = plan.showTime
    this.showCoin = plan.showCoin
    this.exStarInfo = plan.stars ? 1 : 0
    this.talks = {
      userWin: [t('技术不错哦，继续加油！', 'Well done! Keep it up!', '技術不錯哦，繼續加油！')],
      aiWin: [
        t(
          '技术还需要提高哦，继续加油！',
          'You need practice more to become a master.',
          '技術還需要提高哦，繼續加油！',
        ),
      ],
      ...plan.talks,
    }
  }

  getWinStar(): [Flag, Flag] {
    const { logic, ui } = this
    const [, second, third] = this.plan.stars ?? []
    const flag = (star?: StarCondition) => (logic && ui && star?.isMet(logic, ui.getTime()) ? 1 : 0)
    return [flag(second), flag(third)]
  }
  getStarInfo(flags: readonly number[] = this.getWinStar()) {
    if (!this.plan.stars) return null
    const [win, second, third] = this.plan.stars
    return starInfo(sayOf(this.page), [win, second.text, third.text], flags)
  }

  /** The character says one of the lines under this key, if there is any. */
  showTalk(key: TalkKey) {
    const lines = this.talks[key] ?? []
    if (lines.length) this.ui?.showTalk(lines[Math.floor(this.page.tqz.random() * lines.length)])
  }

  OnGameEnvLoaded(env: GameEnv) {
    lightFires(env)
  }
  OnUserFoul() {
    this.endSoon(true)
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
