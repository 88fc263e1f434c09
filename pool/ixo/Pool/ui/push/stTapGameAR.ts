import type { ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import { arEnvOf } from '../../game/ar/game_env_ar.ts'
import type { Ixo } from '../../game/ixo.ts'
import { roundButton } from '../aim/buttons.ts'
import { standpointItems } from '../ar/controls.ts'
import { Standpoint } from '../ar/standpoint.ts'
import { PushState } from './pushState.ts'

/** Distance below the device at which the bolt starts, so that the player can see it. */
const BELOW_DEVICE = 1.5

/** The state of a tap stage in AR. A button fires the bolt from where the player stands. */
class stTapGameAR extends PushState {
  readonly name = 'stTapGame'
  readonly env = arEnvOf(this.ixo)
  readonly device = new Standpoint(this.env)
  #arTimer: Handle = 0

  protected items(): ItemDesc[] {
    const css = this.ixo.cssLib
    return [
      roundButton('BtnARShock', 'btn_shock', () => {}, {
        pos: ['FW/2', `FH-${100 + css.uiBottomGap}`],
        w: 120,
        h: 120,
        down_scale: 0.95,
        audio_down: undefined,
        state_up: { type: 'image', spl: PZGM, image: 'btn_shock', color: [1, 1, 1, 0.8] },
        state_disabled: undefined,
        // The button reacts when it is pressed, not when it is released, since timing matters.
        OnClick: msg => msg === 0 && this.shockCue(),
      }),
      ...standpointItems(css, () => this.env.ar.realign()),
    ]
  }
  override resetCam() {
    const { uiBox, ixo } = this
    uiBox.requireObj('TxtDisTip').setText(ixo.txtLib.ARGame.提示对准)
    uiBox.requireItem('BoxResetAR').fadeIn(10)
    this.#arTimer = ixo.page.tqz.setInterval(0, this.updateCam, this)
    this.updateCam()
  }
  override leave() {
    super.leave()
    this.ixo.page.tqz.clearTimeout(this.#arTimer)
  }

  /** Shows the button only while the player can see the cue ball. */
  updateCam() {
    const { device, uiBox } = this
    device.update()
    const inSight = device.sightOf(this.logic.cueBall.getPos()) === 'good'
    uiBox.requireItem('BtnARShock').setDisplay(inSight)
    uiBox.requireItem('HudDisTip').setDisplay(!inSight)
  }
  /** Leaves touches of the table to the host. In a room without AR, they move the player. */
  override OnGndTouch() {
    return 0 as const
  }
  shockCue() {
    const [x, y, z] = this.device.camPos
    this.ixo.page.tqz.DBOut(`Shock from: ${x}, ${y}, ${z}`)
    this.strike([x, y, z - BELOW_DEVICE])
  }
}

export default (ixo: Ixo) => ixo.addState('stTapGame', new stTapGameAR(ixo))
