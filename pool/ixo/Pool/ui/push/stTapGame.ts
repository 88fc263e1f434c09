import type { Item } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { addPlaceTip, showPlaceTip } from '../aim/tipLayout.ts'
import type { PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { PushState } from './pushState.ts'

/** Delay before the hand appears, ms. */
const TIP_DELAY = 1000

/** The state of a tap stage. With `placeCue`, a ring and a hand show where the cue ball is, until the first tap. */
class stTapGame extends PushState {
  readonly name = 'stTapGame'
  /** Set by `init`. */
  #tapTip!: Item
  #tapTipTimer: Handle = 0

  protected items() {
    return []
  }
  override init() {
    super.init()
    this.#tapTip = addPlaceTip(this.ixo, this.uiBox)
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
    showPlaceTip(this.ixo, this.#tapTip)
  }
  hideTapTip() {
    const { gameEnv, ixoForm } = this.ixo
    ixoForm.clearTimeout(this.#tapTipTimer)
    gameEnv.placeCueObj.setDisplay(0)
    if (this.#tapTip.getDisplay()) this.#tapTip.fadeOut(10)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stTapGame: PushState
  }
}
export default (ixo: Ixo) => ixo.addState('stTapGame', new stTapGame(ixo))
