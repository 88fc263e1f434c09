import type { ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { startSway } from '../aim/tipLayout.ts'
import type { PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { topLine } from '../story/layout.ts'
import { PushState } from './pushState.ts'

/** Time for which the first line is shown, and time between two readings of the accelerometer; ms. */
const LINE_TIME = 1000
const NEXT_READING = 100

/** The state of a gravity stage. A line asks the player to lay the device flat; test editions then show its angles. */
class stGrvGame extends PushState {
  readonly name = 'stGrvGame'
  #layTipTimer: Handle = 0

  protected items(): ItemDesc[] {
    const { scrH, txtSize } = this.ixo.cssLib
    const line = topLine('LayTip', scrH / 2, txtSize.big, { shader: 'shader://FontShdow2' })
    return [{ ...line, anis: [{ type: 'tmfx', id: 'AdMove', mode: 'pos' }] }]
  }
  override enter(before: GameState | null, vo: PlayEnterVO) {
    super.enter(before, vo)
    startSway(this.uiBox.requireItem('LayTip'), [0, 0], [0, 10])
    this.uiBox.requireItem('LayTip').setDisplay(1)
    this.#showLayTip(this.ixo.txtLib.放平提示, LINE_TIME)
  }
  override leave() {
    super.leave()
    this.ixo.ixoForm.clearTimeout(this.#layTipTimer)
  }

  adjustLayTip() {
    const { appEnv, page } = this.ixo
    if (!appEnv.bTest) {
      this.uiBox.requireItem('LayTip').setDisplay(0)
      return
    }
    const values = page.tqz.System.getAccelerometer()
    this.#showLayTip(`ACC: ${values.map(value => value.toFixed(2)).join(', ')}`, NEXT_READING)
  }
  #showLayTip(text: string, ms: number) {
    this.uiBox.requireItem('LayTip').setText(text)
    this.#layTipTimer = this.ixo.ixoForm.setTimeout(ms, this.adjustLayTip, this)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stGrvGame: stGrvGame
  }
}
export default (ixo: Ixo) => ixo.addState('stGrvGame', new stGrvGame(ixo))
