/*
 * Builds the stage class for one group of coin tables: it checks the layout, picks the texts, and
 * turns the game's events into talk and stars. The `OnUser...` methods show a line and, on a
 * passed turn or a foul, set `missShoot`, which `getWinStar` reads at the end. `logic` supplies
 * the state of the shot and may be unset, so it is read with `?.` throughout.
 */
import type { Page } from '#host/types.ts'
import type { CoinStage, SoloRules, StageScreen, TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { AppTexts } from '#pool/txt/app.ts'
import type { StageInfoClass } from '../../story/defs.ts'
import { type CoinLayout, faultOfLayout } from '../coinLayout.ts'
import { sayOne } from '../talk.ts'
import { LayoutStageInfo } from './layoutStageInfo.ts'

const talksOf = (tips: AppTexts['storyGameTips']): CoinStage['talks'] => ({
  userTurnC: [tips.吃金币提示],
  userTurn: [tips.连击提示1, tips.大力提示],
  userDrop: [tips.连击提示2],
  userFoulC: [tips.犯规提示1],
  userFoul: [tips.犯规提示2],
  userWin: [tips.赢球提示],
  aiWin: [tips.输球提示],
  userBomb: [tips.炸弹提示],
})

/** Start record class of a campaign of coin tables. Stars are for all coins, and for no shot without points. */
export const coinStageInfo = (groupId: number, fixedTips?: AppTexts['storyGameTips']) =>
  class extends LayoutStageInfo<CoinLayout> implements CoinStage {
    readonly mode = 'Vov'
    readonly groupId = groupId
    /**
     * Stays above `talks` and `starTips`, which read it; fields are set after `super` returns,
     * when `page` is available.
     */
    readonly #tips = fixedTips ?? this.page.cssLib.txt.storyGameTips
    readonly talks = talksOf(this.#tips)
    protected readonly starTips = [this.#tips.星星条件1, this.#tips.星星条件2, this.#tips.星星条件3]
    protected override readonly starTipAlpha = 0.7
    missShoot: 0 | 1 = 0
    /** Set by the game screen. */
    ui?: StageScreen
    logic?: SoloRules

    /**
     * The layout is checked before `super`, so a faulty one fails with its code name and no record
     * is built.
     */
    constructor(codeName: string, rule: object, page: Page) {
      const fault = faultOfLayout(rule)
      if (fault) throw new Error(`the layout "${codeName}" cannot be played: ${fault}`)
      super(codeName, rule, page)
    }

    resetGame() {
      this.missShoot = 0
    }
    getPlayTip({ ixo }: StageScreen) {
      const { isOST, balls } = this.rule
      const txt = ixo.txtLib.ZUVOziv
      if (!isOST) return ''
      return balls?.length === 2 ? txt.残影关一球提示 : txt.残影关提示
    }
    showTalk(lines: TalkKey | readonly string[]) {
      sayOne(this, lines, this.page)
    }

    OnUserDrop() {
      this.showTalk('userDrop')
    }
    OnUserTurn() {
      this.missShoot = 1
      this.showTalk(this.logic?.shotCoin ? 'userTurnC' : 'userTurn')
    }
    /**
     * Without `pickUpCue`, or without `logic`, the foul gets the `userBomb` lines.
     */
    OnUserFoul() {
      this.missShoot = 1
      const { logic } = this
      if (!logic?.newRndVO.pickUpCue) this.showTalk('userBomb')
      else this.showTalk(logic.shotCoin ? 'userFoulC' : 'userFoul')
    }

    checkWin() {
      return 1 as const
    }
    /**
     * One miss lasts until `resetGame`: all coins with one miss gives [1, 0].
     */
    getWinStar(): [0 | 1, 0 | 1] {
      return [this.logic?.playerBages[0].allCoins ? 1 : 0, this.missShoot ? 0 : 1]
    }
  } satisfies StageInfoClass
