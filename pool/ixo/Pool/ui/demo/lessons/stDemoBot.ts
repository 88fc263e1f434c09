import type { Ixo } from '../../../game/ixo.ts'
import { AdviserKey } from '../../aim/adviser.ts'
import { LESSON_SPEED, Lesson, type LessonTable } from './lesson.ts'

/** The lesson about the adviser: the 8 is hidden behind a row of balls, and the adviser finds a way around them. */
class stDemoBot extends Lesson {
  readonly name = 'stDemoBot'
  protected readonly table: LessonTable = {
    0: [41.5, 47],
    8: [34.5, 57.5],
    9: [39.5, 50],
    10: [39.5, 48.5],
    11: [49.5, 50],
    12: [39.5, 53],
    13: [39.5, 51.5],
  }
  protected override readonly tipPlace = 'head'
  adviser: AdviserKey | null = null
  #isAimed = false

  protected override resetCam() {
    super.resetCam()
    this.camAngleZ = Math.PI / 2
    this.camDist = 42
    this.camLow = 5
    this.followAim()
  }
  protected begin() {
    const { boxCue, btnBox, btnMaster, btnJump } = this.uiBox
    const user = { userId: 'AIBot', photo: this.page.genPageURL('ixo/Pool/images/Story/Ch15_64.png') }
    this.adviser = new AdviserKey(this, { user, def: { idrt: 1, rct: 1, useNum: 10 } }, () => this.#drawCue())
    const { btnBot } = this.adviser
    // All controls are shown as in a game, but only the adviser's button works.
    for (const box of [boxCue, btnBox]) box.setUIEvent(0)
    for (const control of [boxCue, btnMaster, btnJump, btnBot]) control.fadeIn(20)
    this.hints.showTap(btnBot)
    this.showTip('军师提示1')
  }
  #drawCue() {
    if (this.#isAimed) return
    this.#isAimed = true
    this.adviser?.btnBot.setUIEvent(0)
    this.hints.hideTap()
    this.showAim()
    this.power.start()
  }
  protected speedOf() {
    return LESSON_SPEED
  }
  override leave() {
    super.leave()
    this.adviser?.show(false)
  }
}

declare module '../../../game/ixo.ts' {
  interface Ixo {
    stDemoBot: stDemoBot
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoBot', new stDemoBot(ixo))
