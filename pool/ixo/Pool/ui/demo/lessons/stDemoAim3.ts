/*
 * Runs the jump lesson as a chain of waits: begin offers the jump button, its press switches to
 * the jump view with a raised cue, and an aim near enough to the target azimuth hands over to the
 * power step. speedOf then turns the pull into the speed of the stroke.
 */
import type { Ixo } from '../../../game/ixo.ts'
import { MOD_JUMP } from '../../aim/camera.ts'
import { speedOfPull } from '../../aim/stroke.ts'
import { RAISED_CUE, RAISED_CUE_ALPHA } from '../../aim/views.ts'
import { awaitAim } from './gestures.ts'
import { Lesson, type LessonTable } from './lesson.ts'

/** The lesson about jump shots: the cue ball must jump over the five balls around it to hit the 8. */
class stDemoAim3 extends Lesson {
  readonly name = 'stDemoAim3'
  protected readonly table: LessonTable = {
    0: [35, 43],
    8: [65.5, 57.5],
    9: [34.5, 47],
    10: [36, 46.5],
    11: [39, 42.5],
    12: [38.5, 44],
    13: [37.5, 45.5],
  }

  protected begin() {
    const { btnJump } = this.uiBox
    btnJump.fadeIn(20)
    this.hints.showTap(btnJump)
    this.showTip('跳球提示1', 'head')
  }
  protected override OnJumpButton() {
    // The mode changes before the button has faded out, so a second press during the fade stops
    // here and doesn't start another wait for the aim.
    if (this.camMode === MOD_JUMP) return
    const { btnJump, jumpMark, btnCuePos } = this.uiBox
    this.camMode = MOD_JUMP
    jumpMark.setDisplay(1)
    btnCuePos.setEnable(0)
    btnJump.fadeOut(10)
    this.hints.hideTap()
    this.showAim(RAISED_CUE, RAISED_CUE_ALPHA)
    this.showTip('跳球提示2')
    const isFine = (y: number) => this.isBelowCueBall(y)
    const dragPerRadian = (y: number) => (isFine(y) ? 500 : 100)
    awaitAim(this, { azimuth: -2.707, range: 0.1, dragPerRadian, keepsHint: isFine }, () =>
      this.power.start(),
    )
  }
  protected speedOf(pull: number) {
    return speedOfPull(pull)
  }
}

declare module '../../../game/ixo.ts' {
  interface Ixo {
    stDemoAim3: stDemoAim3
  }
}
export default (ixo: Ixo) => ixo.addState('stDemoAim3', new stDemoAim3(ixo))
