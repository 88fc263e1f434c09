/*
 * Adapts the table editor to snooker by overriding hooks of the base editor, and registers it
 * under the same state name. The base refresh calls highlight and ballRows, so the pulse and the
 * extra button follow the selection.
 */
import type { Ani3D, V3 } from '#host/scene/types.ts'
import type { lgcEditSnooker } from '../../game/editor/lgc_edit_snooker.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball } from '../../game/rules/types.ts'
import { startPulse } from '../../game/scenes/coinProps.ts'
import { On, pointsOf } from '../../game/snooker/table.ts'
import type { Row } from './objectPanel.ts'
import { stEditTab } from './stEditTab.ts'

interface PulsingBall extends Ball {
  ani?: Ani3D
}

/** The snooker editor. Red balls look the same, so the selected ball pulses. A colour can be put back on its spot. */
class stEditTabSnk extends stEditTab {
  declare readonly logic: lgcEditSnooker
  override readonly demoName = 'Zell147Edit'
  override readonly digits = 1
  #pulsing: PulsingBall | null = null

  protected override defaults() {
    return { ...super.defaults(), limitGemNum: 100, lgcState: On.red }
  }
  override ballImage(n: number) {
    return n ? `img_ballsnk_0${pointsOf(n)}` : 'img_ball_00'
  }
  override nameOf(fileName: string) {
    return fileName.replace(/\.[^.]*$/, '')
  }

  /**
   * Runs on each refresh, also during a drag, so an unchanged ball returns early and its pulse is
   * not restarted. The old ball is set back to scale 1, since its pulse can be stopped at another
   * size.
   */
  protected override highlight() {
    super.highlight()
    const ball: PulsingBall | null = this.ball
    if (ball === this.#pulsing) return
    const old = this.#pulsing?.deadOut ? undefined : this.#pulsing?.ani
    old?.setFilter(0)
    old?.stop()
    old?.setCurValue([1, 1, 1])
    this.#pulsing = ball
    if (!ball) return
    ball.ani ??= ball.getBodyNode()?.newAni({ type: 'tmfx', mode: 'scale' })
    startPulse(ball.ani)
  }
  protected override ballRows(ball: Ball): Row[] {
    const rows = super.ballRows(ball)
    const home = this.logic.initPos.get(ball.ballIdx)
    if (!home) return rows
    return [
      ...rows,
      [
        {
          kind: 'button',
          id: 'resetPos',
          title: this.ixo.txtLib.重置,
          // Skips the rounding below, which could shift the ball off its exact spot. The base
          // method still tests the fit, so an occupied spot changes nothing.
          click: () => super.dragBall(ball, home),
        },
      ],
    ]
  }
  /**
   * Rounds before the fit is tested, so the tested position is also the stored one: 45.27 becomes
   * 45.3.
   */
  protected override dragBall(ball: Ball, to: V3) {
    super.dragBall(
      ball,
      to.map(n => Math.round(n * 10) / 10),
    )
  }
}

export default (ixo: Ixo) => ixo.addState('stEditTab', new stEditTabSnk(ixo, ixo.lgcEditSnooker))
