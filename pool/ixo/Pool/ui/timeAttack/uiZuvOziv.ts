import type { TimeAttack } from '../../game/coinTable/Vov_TimeAttack.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { uiVovStory } from '../coinTable/uiVovStory.ts'
import { stageBest, TOP_SCORE } from '../story/bestScore.ts'
import { MOST_EXTRA_SECONDS } from '../story/scoreScreen.ts'

/** An older time attack: every pot of a run adds a second, and the game ends in a message. No menu opens it. */
export class uiZuvOziv extends uiVovStory {
  declare startVO: TimeAttack
  protected override readonly initDelay = 20
  #hasBegun = false

  protected override scoreText(score: number) {
    return this.ixo.txtLib.回合得分(this.ixo.lgcVov.curTabSet + 1, score)
  }
  protected override bestScore() {
    return stageBest(this.appEnv, TOP_SCORE)
  }
  override showMenu() {
    this.askQuit()
  }

  protected override enterPlay(turn?: AimEnterVO) {
    const { showRules, infoUser, ruleInfo } = this.startVO
    const isFirst = !this.#hasBegun
    this.#hasBegun = true
    if (!isFirst) super.enterPlay(turn)
    else if (!showRules) super.enterPlay({ placeCue: 1, pickUp: 0 })
    else {
      const talk = { codeName: infoUser ?? '', talk: ruleInfo, btn1: '确定' } as const
      this.appEnv.showPmt(this.appEnv.dlgTalk, { ...talk, func: () => this.enterPlay({}), funcObj: this })
    }
  }

  protected override queueAwards({ gameEnd, shotScore: points = 0 }: RndVO) {
    if (gameEnd) return
    const run = this.logic.curCombo
    const seconds = Math.min(run, MOST_EXTRA_SECONDS)
    if (points) this.queue.add({ text: points > 0 ? `+${points}` : String(points), points, red: points < 0 })
    if (run > 0) this.queue.add({ text: this.ixo.txtLib.ZUVOziv.时间奖励(run, seconds), seconds })
  }

  override showOverState() {
    this.freeze()
    this.item('HudTime').setDisplay(0)
    this.item('HudTimeOut').setDisplay(0)
    this.ixo.switchState(this.ixo.stOverVOV, 0, this.logic.newRndVO)
  }
  protected override closeScreen() {
    this.startVO.roomUI?.loadInfo?.()
    super.closeScreen()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiZuvOziv
}
