import { CUE_REST } from '../../aim/powerBarLayout.ts'
import { cueOffset, FULL_POWER, gaugeOf } from '../../aim/stroke.ts'
import type { Lesson } from './lesson.ts'

interface PowerGoal {
  /** Shortest pull that plays the stroke. */
  least: number
  tip: '力度提示' | '力度提示5'
  /** How much further the cue moves than the finger. */
  factor: number
}
const STRONG_PULL: PowerGoal = { least: 230, tip: '力度提示', factor: 1 }

/** The last step of every lesson: the player pulls the cue far enough on its bar, and releases it. */
export class PowerStep {
  #goal = STRONG_PULL

  constructor(readonly lesson: Lesson) {}

  get #pull() {
    return this.lesson.uiBox.dragBar.getPos()[0] - CUE_REST[0]
  }

  start(goal = STRONG_PULL) {
    const { boxCue, dragBox, dragBar } = this.lesson.uiBox
    this.#goal = goal
    dragBox.setDragObj(dragBar)
    dragBox.setFactorXX(goal.factor)
    dragBox.setFactorYY(0)
    dragBox.setMinDeltaX(0)
    dragBox.setMaxDeltaX(FULL_POWER)
    boxCue.setUIEvent(1)
    if (!boxCue.getDisplay()) boxCue.fadeIn(20)
    this.#ask(goal.tip)
  }
  #ask(tip: PowerGoal['tip']) {
    const { lesson } = this
    // The power bar may still be sliding in, so its final place is computed.
    const { scrW, scrH, uiBottomGap } = lesson.ixo.cssLib
    lesson.hints.pointAtLane([scrW / 2 + 60, scrH - 76 - uiBottomGap], 500, 130, 'right')
    lesson.showTip(tip)
  }

  OnPowerDragStart() {
    const { uiBox } = this.lesson
    uiBox.barPow.setValue(0)
    this.#showGauge(true)
  }
  OnPowerDraging() {
    const { lesson } = this
    const pull = this.#pull
    lesson.uiBox.barPow.setValue(gaugeOf(pull))
    lesson.gameEnv.aimObj.setCuePullPos(cueOffset(pull), 0)
    lesson.hints.stopPointing()
    lesson.showTip(pull >= this.#goal.least ? '力度提示3' : '力度提示4')
  }
  OnPowerDragEnd() {
    const { lesson } = this
    const { boxCue, dragBar } = lesson.uiBox
    if (this.#pull >= this.#goal.least) {
      boxCue.setUIEvent(0)
      lesson.strike(this.#pull)
      return
    }
    dragBar.setPos(CUE_REST)
    lesson.gameEnv.aimObj.setCuePullPos(cueOffset(0), 0)
    this.#showGauge(false)
    this.#ask('力度提示5')
  }

  /** Shows the power gauge instead of the other controls, or the controls again. */
  #showGauge(on: boolean) {
    const { uiBox, hasRuler } = this.lesson
    const others = hasRuler ? [uiBox.btnBox, uiBox.boxRuler] : [uiBox.btnBox]
    for (const box of on ? others : [uiBox.boxPow]) box.fadeOut(10)
    for (const box of on ? [uiBox.boxPow] : others) box.fadeIn(10)
  }
}
