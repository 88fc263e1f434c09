/*
 * Adapts the story version of the time attack to a stand-alone game with a random seed and its own
 * HUD. `enterPlay` puts the rules before the first turn if asked to, and `queueAwards` turns each
 * shot into points and seconds for the queue. At the end `showOverState` stops play and hands over
 * to the state `stOverVOV`, which tells the score and then calls `closeGame`.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import type { TimeAttack, TimeAttackStart } from '../../game/coinTable/Vov_TimeAttack.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { AimEnterVO } from '../aim/types.ts'
import { uiVovStory } from '../coinTable/uiVovStory.ts'
import { topScore } from '../story/bestScore.ts'
import { topLine } from '../story/layout.ts'
import { MOST_EXTRA_SECONDS } from '../story/scoreScreen.ts'

/** An older time attack. Each ball potted in a row adds a second, and a message ends the game. No menu opens it. */
class uiZuvOziv extends uiVovStory {
  /**
   * `declare` narrows the type without creating a field. A real field would be initialised after
   * the parent constructor and could wipe the value stored there.
   */
  declare startVO: TimeAttack
  protected override readonly initDelay = 20
  protected override readonly logName = 'Quick'
  #hasBegun = false

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: TimeAttackStart) {
    // A whole number from 0 to 65535; a random 0.5 gives 32768. It uses the parameter `ixo`
    // because `this` is not available before `super`.
    const roundSeed = Math.floor(ixo.page.tqz.random() * 65_536)
    // A rule from the caller replaces the default as a whole; the two are not merged.
    super(ixo, appEnv, { ...startVO, rule: startVO.rule ?? { aimAid: 2, roundSeed, roundNum: 2 } })
  }
  protected override get logMode() {
    return 'Offline'
  }

  /** The player's picture and name take the place of the restart button. */
  protected override topItems(): ItemDesc[] {
    const name = { ...topLine('UserName', 0, 20), pos: [50, 100], w: 96 }
    // This score contains words, but the usual font has only digits.
    const others = super.topItems().filter(item => item.id !== 'HudScore')
    // The parent's `HudScore` was filtered out above, so that the id occurs once in the bar.
    return [
      topLine('HudScore', 44, 40, { style: 'b' }),
      ...others,
      this.ixo.cssLib.boxUserR([50, 50], 'UserPic', 64),
      name,
    ]
  }
  protected override menuImage() {
    return 'btn_back'
  }
  protected override showStage() {
    const user = this.ownUser()
    super.showStage()
    this.item('BtnReset').setDisplay(0)
    this.uiBox.requireItem<RoundUserBox>('UserPic').setUser(user)
    this.item('UserName').setText(user.userName)
    if (!this.startVO.timeLimit) this.clock.reset({ showTime: 1 })
  }
  override hideButtons() {
    super.hideButtons()
    // Follows `super` because the base class shows the speed button there.
    this.item('BtnSpeed').setDisplay(0)
  }

  protected override scoreText(score: number) {
    // Sets count from 0 in the logic, so set 0 is shown as round 1.
    return this.ixo.txtLib.回合得分(this.ixo.lgcVov.curTabSet + 1, score)
  }
  protected override bestScore() {
    return topScore(this.appEnv)
  }
  override showMenu() {
    this.askQuit()
  }

  protected override enterPlay(turn?: AimEnterVO) {
    const isFirst = !this.#hasBegun
    // Set before the rules open, so that the call made when they close goes straight on to `super`
    // and does not open them again.
    this.#hasBegun = true
    if (!isFirst) super.enterPlay(turn)
    else if (this.startVO.showRules) this.showChat(() => this.enterPlay({}))
    else super.enterPlay({ placeCue: 1, pickUp: 0 })
  }

  protected override queueAwards({ gameEnd, shotScore: points = 0 }: RndVO) {
    // Seconds are paid even without a time limit, when the clock counts up.
    if (gameEnd && !this.startVO.timeLimit) this.payTimeLeft()
    // The shot that ends the game queues neither points nor seconds of its own.
    if (gameEnd) return
    const run = this.logic.curCombo
    // The seconds equal the run up to a cap: a run of 3 pays 3 unless the cap is lower. The text
    // is given both numbers.
    const seconds = Math.min(run, MOST_EXTRA_SECONDS)
    if (points > 0) this.queue.add({ text: `+${points}`, points })
    // A negative number brings its own sign, so -4 reads "-4", while a gain needs the "+" added. A
    // shot worth 0 queues no points.
    if (points < 0) this.queue.add({ text: String(points), points, red: true, color: [1, 0, 0, 1] })
    if (run > 0) this.queue.add({ text: this.ixo.txtLib.ZUVOziv.时间奖励(run, seconds), seconds })
  }

  override showOverState() {
    this.freeze()
    this.item('HudTime').setDisplay(0)
    this.item('HudTimeOut').setDisplay(0)
    this.ixo.switchState(this.ixo.stOverVOV, 0, this.logic.newRndVO)
  }
  protected override closeScreen() {
    // The room is optional, and so is its method; both are tried before the screen goes.
    this.startVO.roomUI?.loadInfo?.()
    super.closeScreen()
  }
}

export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiZuvOziv
}
