import type { V3 } from '#host/scene/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { orbit, TABLE_CENTRE } from '../aim/camera.ts'
import type { ShootVO } from '../aim/types.ts'
import { DISTANCE, sideOfCamera, stShootRun } from '../shot/stShootRun.ts'
import { aimFilmView } from './filmView.ts'

/** Point above the table at which the camera looks, so that the table appears below a close-up. */
const ABOVE_TABLE: V3 = [50, 50, 7]

/** The state that plays the stroke for a video of a round. It runs as in the game, but is not judged again. */
class stShootRunVCR extends stShootRun {
  override readonly name = 'stShootRunVCR'
  #side = 0

  protected override get inset() {
    const box = this.ixo.uiGameUI.vcrBox
    return { camBox: box?.requireItem('VcrCamBox'), camImg: box?.requireObj('VcrCamImg') }
  }

  override enter(before: GameState | null, shootVO: ShootVO) {
    this.#side = sideOfCamera(this.ixo.stage)
    super.enter(before, shootVO)
    this.ixo.stAimRP.showSpeedBtn(0)
    if (this.ixo.gameEnv.hintCamHole < 0) this.#lookAt(TABLE_CENTRE, Math.PI / 3)
    else this.#lookAt(ABOVE_TABLE, Math.PI / 6)
  }
  #lookAt(target: V3, elevation: number) {
    aimFilmView(this.ixo, orbit(target, DISTANCE, this.#side, elevation), target)
  }

  protected override judge() {
    this.ixo.uiGameUI.endVCR()
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stShootRunVCR: stShootRunVCR
  }
}
export default (ixo: Ixo) => ixo.addState('stShootRunVCR', new stShootRunVCR(ixo))
