import type { V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { handLook, startSway } from '../aim/tipLayout.ts'
import type { PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { PushState } from './pushState.ts'

/** Until the hand shows, ms. */
const TIP_DELAY = 1000

/** A tap stage is played. With `placeCue`, a ring and a hand point out the cue ball until the first tap. */
export class stTapGame extends PushState {
  readonly name = 'stTapGame'
  #tapTipTimer: Handle = 0

  protected items() {
    return [{ ...handLook({ hand: 'slide' }), id: 'TapTip' }]
  }
  override enter(before: GameState | null, vo: PlayEnterVO) {
    super.enter(before, vo)
    if (!vo.placeCue) return
    const { gameEnv, ixoForm } = this.ixo
    gameEnv.placeCueObj.setPos(this.logic.cueBall.getPos())
    gameEnv.placeCueObj.setDisplay(1)
    this.#tapTipTimer = ixoForm.setTimeout(TIP_DELAY, this.showTapTip, this)
  }
  override leave() {
    super.leave()
    this.hideTapTip()
  }
  protected override strike(from: V3) {
    super.strike(from)
    this.hideTapTip()
  }

  showTapTip() {
    const { gameEnv, appEnv } = this.ixo
    const tip = this.uiBox.requireItem('TapTip')
    const point = [...this.logic.cueBall.getPos()]
    gameEnv.stage.getMajorView().getCamera().space2Screen(point)
    tip.setPos(appEnv.scrSize.map((size, axis) => size * point[axis]))
    tip.setDisplay(1)
    startSway(tip, [0, 0], [0, 10])
  }
  hideTapTip() {
    const { gameEnv, ixoForm } = this.ixo
    ixoForm.clearTimeout(this.#tapTipTimer)
    gameEnv.placeCueObj.setDisplay(0)
    this.uiBox.requireItem('TapTip').setDisplay(0)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stTapGame: PushState
  }
}
export default (ixo: Ixo) => ixo.addState('stTapGame', new stTapGame(ixo))
