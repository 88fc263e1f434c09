import type { ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import { arEnvOf } from '../../game/ar/game_env_ar.ts'
import type { Ixo } from '../../game/ixo.ts'
import { roundButton } from '../aim/buttons.ts'
import { standpointItems } from '../ar/controls.ts'
import { Standpoint } from '../ar/standpoint.ts'
import { PushState } from './pushState.ts'

/** How far below the device the bolt starts, so that it is seen. */
const BELOW_DEVICE = 1.5

/** A tap stage on a real surface: a button fires the bolt from where the player stands. */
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
        // Timing matters, so it acts when pressed.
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

  /** The button is there while the cue ball is in sight. */
  updateCam() {
    const { device, uiBox } = this
    device.update()
    const inSight = device.sightOf(this.logic.cueBall.getPos()) === 'good'
    uiBox.requireItem('BtnARShock').setDisplay(inSight)
    uiBox.requireItem('HudDisTip').setDisplay(!inSight)
  }
  /** Touches of the table are left to the walk in a drawn room. */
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
