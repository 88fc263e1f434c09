import type { Ixo } from '../../../game/ixo.ts'
import { labelRuler } from '../../aim/tipLayout.ts'
import { awaitAim } from './gestures.ts'
import { LESSON_SPEED, Lesson, type LessonTable } from './lesson.ts'

/** Heights above the bottom of the page: up to where a press counts as on the ruler, and the ruler's middle. */
const RULER_TOP = 260
const RULER_MIDDLE = 181

/** The first lesson: aim roughly on the table and finely on the ruler, then pull the cue. */
class stDemoAim extends Lesson {
  readonly name = 'stDemoAim'
  protected readonly table: LessonTable = {
    0: [44.6622314453125, 50.54509353637695],
    8: [61.67497253417969, 56.866127014160156],
  }
  override readonly hasRuler = true
  protected override readonly showsCuePath = false

  override init(ixo: Ixo) {
    super.init(ixo)
    labelRuler(ixo, this.uiBox.boxRuler)
  }

  protected begin() {
    const { scrW, scrH } = this.ixo.cssLib
    this.uiBox.boxRuler.setDisplay(1)
    this.showAim()
    this.hints.pointAtLane([scrW / 2, scrH / 2 - 100], 500, 200)
    this.showTip('瞄准提示1')
    const dragPerRadian = (y: number) => (this.isBelowCueBall(y) ? null : 100)
    awaitAim(this, { azimuth: -2.82, range: 0.1, dragPerRadian }, () => this.#aimFinely())
  }
  #aimFinely() {
    const { scrW, scrH, uiBottomGap } = this.ixo.cssLib
    const foot = scrH - uiBottomGap
    this.appEnv.createUserFBLogVO('NextDemo', { stage: 0 })
    this.hints.pointAtLane([scrW / 2, foot - RULER_MIDDLE], 620, 180)
    this.showTip('瞄准提示2', 'head')
    const dragPerRadian = (y: number) => (y > foot - RULER_TOP ? 3000 : null)
    awaitAim(this, { azimuth: -2.7773, range: 0.005, dragPerRadian }, () => this.#drawCue())
  }
  #drawCue() {
    this.appEnv.createUserFBLogVO('NextDemo', { stage: 1 })
    this.power.start({ least: 160, tip: '力度提示5', factor: 2 })
  }
  protected speedOf() {
    return LESSON_SPEED
  }
}

declare module '../../../game/ixo.ts' {
  interface Ixo {
    stDemoAim: stDemoAim
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoAim', new stDemoAim(ixo))
